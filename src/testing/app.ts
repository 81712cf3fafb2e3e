import { cleanup, fireEvent, render, waitFor, within } from '@testing-library/vue'
import { afterEach, vi } from 'vitest'
import App from '@/App.vue'
import { addedHere } from '@/designs/form/addOnce'
import { openPage, stack } from '@/framework/pages'
import { allPages, loadView, routeAt } from '@/framework/views'
import { keepCredentials } from '@/phone/credentials'
import { Login_MiniProgrameAppFv } from '@/service/login'
import { endSession } from '@/service/session'
import { settings } from '@/settings'
import { openDemo } from '../../demo'
import { demoAccounts } from '../../demo/accounts'

interface Opening {
  /** Who signs in; empty: nobody. */
  as?: string
  /** The page to open, and what it is opened with. */
  at?: string
  query?: Record<string, unknown>
  /** The page below it, when the test goes back; or several, the lowest first. Each may carry a query: '/…/KhxxDetail?strKyid=201'. */
  above?: string | string[]
  /** Changes the company before the page opens. */
  prepare?: (demo: ReturnType<typeof openDemo>) => void
}

/** Requests that no correct client sends, as the demo company tells them. They fail a test that doesn't take them out. */
export const misuse: string[] = []
afterEach(() => {
  if (misuse.length) throw new Error(misuse.splice(0).join('\n'))
})

/** Opens the real app on a page, with a demo company of its own that answers without a network. */
export async function openApp({
  as = '王敏',
  at = '/pages/index/index',
  query,
  above = [],
  prepare,
}: Opening = {}) {
  cleanup()
  endSession()
  localStorage.clear()
  // Every company begins to count its records anew.
  addedHere.clear()
  vi.stubGlobal('indexedDB', new IDBFactory())
  const demo = openDemo({ cipherKey: settings.cipherKey, report: sentence => misuse.push(sentence) })
  vi.stubGlobal('fetch', async (address: string | URL, init?: RequestInit) =>
    demo.app.request(String(address), init),
  )
  vi.stubGlobal('XMLHttpRequest', uploadsTo(demo))

  if (as) {
    const account = demoAccounts.find(({ name }) => name === as)
    if (!account) throw new Error(`The demo company has no account for ${as}`)
    await Login_MiniProgrameAppFv(account.phone, account.password)
    await keepCredentials({ userName: account.phone, userPassword: account.password })
  }
  prepare?.(demo)
  // The code comes first, so that tests wait for the page alone.
  await allPages()
  const below = [above].flat()
  for (const address of [...below, at]) {
    const route = routeAt(address.slice(1).split('?')[0]!)
    if (route) await loadView(route)
  }
  stack.splice(0)
  for (const address of below) openPage(address)
  openPage(at, query)
  render(App)
  return {
    demo,
    company: demo.companies[0],
    /** What an operation was asked, each time. */
    asked: (operation: string) =>
      demo.calls.filter(call => call.operation === operation).map(({ fields }) => fields),
  }
}

/** The part of `XMLHttpRequest` that uploads use. */
const uploadsTo = (demo: ReturnType<typeof openDemo>) =>
  class {
    upload: { onprogress?: (event: { loaded: number; total: number }) => void } = {}
    onload?: () => void
    onerror?: () => void
    responseText = ''
    private address = ''

    open(_method: string, address: string) {
      this.address = address
    }

    async send(body: FormData) {
      this.upload.onprogress?.({ loaded: 1, total: 1 })
      try {
        const request = new Request(this.address, { method: 'POST' })
        // Written out and read again, it would lose its empty fields here.
        request.formData = async () => body
        const reply = await demo.app.request(request)
        this.responseText = await reply.text()
      } catch {
        return this.onerror?.()
      }
      this.onload?.()
    }
  }

/** What the user sees: the page on top of the others. */
export const page = () => within(document.querySelector<HTMLElement>('.page:last-of-type')!)

/** The page on top by its name, and what it was opened with. */
export function opened() {
  const { route, query } = stack.at(-1)!
  return [route.path.split('/').at(-1), { ...query }]
}

export const visibleText = () => document.querySelector<HTMLElement>('.page:last-of-type')!.textContent

type Words = string | RegExp

/** Waits until a text stands on the visible page. */
export const see = (text: Words) => waitFor(() => page().getByText(text))

/** What a list says above its rows when it has found these. */
export const found = (rows: unknown[]) => `共${rows.length}条记录`

/** Waits until a text has gone from the visible page. */
export const gone = (text: Words) =>
  waitFor(() => {
    if (page().queryByText(text)) throw new Error(`"${text}" is still there`)
  })

/** Taps a text, or a control by its accessible name, as soon as no work under way holds the page back. */
export async function tap(name: Words) {
  const target = await waitFor(() => {
    const found =
      page().queryAllByRole('button', { name })[0] ??
      page().queryAllByText(name)[0] ??
      page().queryAllByLabelText(name)[0]
    if (!found)
      throw new Error(`There is nothing to tap that reads "${name}" in: ${visibleText().slice(0, 1500)}`)
    if (stack.at(-1)!.over.waiting.length && found.closest('.content'))
      throw new Error(`"${name}" can't be tapped before the work under way has ended`)
    return found
  })
  await fireEvent.click(target)
}

/** Types into a field, found by its label or placeholder, in the place of what stood there. */
export async function type(field: Words, text: string) {
  const input = await waitFor(() => page().queryByPlaceholderText(field) ?? page().getByLabelText(field))
  await fireEvent.focus(input)
  await fireEvent.update(input, text)
  await fireEvent.blur(input)
}

/** Chooses files, or none, in the chooser that the app has opened. */
export async function choose(...files: File[]) {
  const input = await waitFor(() => {
    const found = document.querySelector<HTMLInputElement>('body > input[type=file]')
    if (!found) throw new Error('No file chooser is open')
    return found
  })
  Object.defineProperty(input, 'files', { value: files })
  await fireEvent(input, new Event(files.length ? 'change' : 'cancel'))
}

/** Lets time pass at once. */
export const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms)
