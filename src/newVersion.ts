import { Page, stack } from './framework/pages'
import { getText } from './phone/http'
import { native } from './phone/platform'
import { log } from './utils/log'

/** The code that a page is made of; its names change with each version. */
const codeOf = (page: Document) =>
  [...page.querySelectorAll('script[src]')].map(script => script.getAttribute('src')).join()

/**
 * In a browser a new version is ready as soon as the server has it; whoever comes back to the app is asked once
 * whether to restart with it, but not in the middle of something: a restart would throw away what was typed.
 * The installed app brings its pages along and gets new ones with its next package.
 */
export function watchForNewVersion() {
  if (native) return
  let known = codeOf(document)

  document.addEventListener('visibilitychange', async () => {
    if (document.visibilityState !== 'visible') return
    try {
      const html = await getText(location.pathname)
      const latest = codeOf(new DOMParser().parseFromString(html, 'text/html'))
      const ready = !!latest && latest !== known
      log('log', 'Looked for a new version:', ready)
      if (!ready || stack.some(({ closers }) => closers.length)) return
      known = latest
      const page = new Page(stack.at(-1)!, {})
      if (await page.ask('新版本已经准备好，是否重启应用？', '更新提示')) location.reload()
    } catch {
      // Offline; the next return looks again.
    }
  })
}
