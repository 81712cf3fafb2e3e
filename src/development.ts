/*
 * For who works on the app; the built one has none of it. The window's title names the file of the open page.
 * `#/path?query` in the address opens that page, and an edit that loads the app anew brings back the pages that were
 * open. Whoever isn't signed in does that first.
 */
import { watch } from 'vue'
import { openPage, type Query, relaunch, stack } from './framework/pages'
import { loadView } from './framework/views'
import { resumeSession, session } from './service/session'

type Pages = [path: string, query?: Query][]

const home = '/pages/index/index'
const key = 'open pages'

/** Says in the window's title in which file the visible page is written. */
export const nameOpenFile = () =>
  watch(
    () => stack.at(-1),
    async page => {
      if (!page) return
      const { __file = '' } = (await loadView(page.route)) as { __file?: string }
      if (page.onTop) document.title = __file.replace(/.*(?=src\/)/, '')
    },
    { immediate: true },
  )

/** False where the app begins as usual, with the login. */
export function reopenPages() {
  addEventListener('hashchange', () => location.reload())
  const pages = openBeforeEdit() ?? namedInAddress()
  if (!pages.length) return false
  if (session.token) {
    resumeSession()
    open(pages)
    return true
  }
  const stop = watch(
    () => stack.at(-1),
    () => {
      if (!session.token) return
      stop()
      open(pages)
    },
  )
  return false
}

function openBeforeEdit(): Pages | undefined {
  const text = sessionStorage.getItem(key)
  sessionStorage.removeItem(key)
  return text ? JSON.parse(text) : undefined
}

/** The page in the address, above the home page. */
function namedInAddress(): Pages {
  const address = location.hash.slice(1)
  if (!address.startsWith('/')) return []
  return address === home ? [[home]] : [[home], [address]]
}

function open([first, ...others]: Pages) {
  relaunch(...first!)
  for (const page of others) openPage(...page)
}

import.meta.hot?.on('vite:beforeFullReload', () => {
  if (session.token)
    sessionStorage.setItem(key, JSON.stringify(stack.map(({ route, query }) => [route.path, query])))
})
