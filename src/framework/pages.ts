import {
  getCurrentScope,
  hasInjectionContext,
  inject,
  type InjectionKey,
  onScopeDispose,
  onUnmounted,
  reactive,
  ref,
  shallowReactive,
  watch,
} from 'vue'
import { log } from '@/utils/log'
import { decoded } from '@/utils/webAddress'
import { mirrorInHistory } from './history'
import { type Route, routeAt } from './views'

export type Query = Readonly<Record<string, string | undefined>>
type Fields = Record<string, unknown>
type Moment = 'show' | 'hide' | 'pullDown' | 'barMenu'

/** One page on the stack. The same route can be open twice, so a page is known by its place, not by its path. */
export class OpenPage {
  private static count = 0
  readonly key = ++OpenPage.count
  /** What the bar shows; a page may change it at any time. */
  readonly bar: { title: string; colour: string }
  /** The fields that other pages may read and write. */
  fields: Fields = reactive({})
  /** What lies over the page: a short message, a question that waits for its answer, layers that cover it while work is under way. */
  readonly over = shallowReactive<{
    message?: { text: string; mark: string }
    question?: { title: string; text: string; yes: string; no: string; answer(yes?: boolean): void }
    waiting: readonly { text: string }[]
  }>({ waiting: [] })
  /** What the way back closes before it leaves the page, the latest last. */
  readonly closers: (() => void)[] = []
  /** The page that it was opened on. */
  below?: OpenPage
  /** Ends with the page. */
  readonly leaving = new AbortController()
  /** How often the page has been loaded anew, see `reload`. */
  readonly reloads = ref(0)
  private readonly hooks: Partial<Record<Moment, (() => void)[]>> = {}
  private loaded = false

  constructor(
    readonly route: Route,
    readonly query: Query,
  ) {
    this.bar = reactive({ title: route.title, colour: route.bar })
  }

  get onTop() {
    return stack.at(-1) === this
  }

  on(moment: Moment, handler: () => void) {
    this.hooks[moment] = [...(this.hooks[moment] ?? []), handler]
    // A part of the page that has gone hears no more.
    if (getCurrentScope())
      onScopeDispose(() => (this.hooks[moment] = this.hooks[moment]!.filter(other => other !== handler)))
  }

  has(moment: Moment) {
    return !!this.hooks[moment]?.length
  }

  happens(moment: Moment) {
    // A page whose code is still on its way is shown once it has loaded.
    if (this.loaded) this.hooks[moment]?.forEach(handler => handler())
  }

  hasLoaded() {
    this.loaded = true
    if (this.onTop) this.happens('show')
  }
}

/** The pages that are open, the visible one last. */
export const stack = shallowReactive<OpenPage[]>([])

/** Leaves `kept` pages and puts the new one, if any, on top. */
function change(kept: number, opened?: OpenPage) {
  const before = stack.at(-1)
  if (opened) opened.below = stack[kept - 1]
  const left = stack.splice(kept, stack.length, ...(opened ? [opened] : []))
  for (const page of left) page.leaving.abort()
  const after = stack.at(-1)
  if (before === after) return
  wayBackChanged()
  if (before && stack.includes(before)) before.happens('hide')
  if (after !== opened) after?.happens('show')
}

// Whoever leaves the app leaves the visible page, and comes back to it.
document.addEventListener('visibilitychange', () =>
  stack.at(-1)?.happens(document.visibilityState === 'visible' ? 'show' : 'hide'),
)

/** Unlike a form's text, a query that comes whole from the service means "+" by "+", and may hold a bare "%". */
const readQuery = (text = ''): Record<string, string> =>
  Object.fromEntries(
    [...text.matchAll(/([^&=]+)=?([^&]*)/g)].map(([, name, value]) => [name, decoded(value!)]),
  )

function pageAt(address: string, query: Record<string, unknown>) {
  const [path = '', ownQuery] = address.replace(/^\//, '').split(/\?(.*)/s)
  const route = routeAt(path)
  if (!route) {
    log('error', `There is no page ${path}`)
    // An older app doesn't know what the service offers now, and a link may have been cut off.
    const shown = stack.at(-1)
    if (shown) new Page(shown, {}).say('页面不存在，请更新应用或检查链接', 3000)
    return
  }
  const all = readQuery(ownQuery)
  for (const [key, value] of Object.entries(query)) all[key] = String(value ?? '')
  return new OpenPage(route, all)
}

/**
 * Opens a page on top of the present one. Every value of `query` reaches the page as it is;
 * an address that already carries a query, as the service sends some, is opened as it stands.
 */
export function openPage(address: string, query: Record<string, unknown> = {}) {
  const page = pageAt(address, query)
  if (page) change(stack.length, page)
}

/** Opens a page in the place of the visible one. */
export function replacePage(address: string, query: Record<string, unknown> = {}) {
  const page = pageAt(address, query)
  if (page) change(stack.length - 1, page)
}

/** Opens a page as the only one. */
export function relaunch(address: string, query: Record<string, unknown> = {}) {
  const page = pageAt(address, query)
  if (page) change(0, page)
}

/** Goes back `count` pages, at most to the first. */
export function goBack(count = 1) {
  change(Math.max(1, stack.length - count))
}

/** The page of the component that is being set up, which may no longer be the visible one. */
const ownPage = () => (hasInjectionContext() ? inject(openPageKey, undefined) : undefined)

/**
 * While something lies over a page (a gallery, a panel), the way back closes it first.
 * Returns what to call once it is closed.
 */
export function backCloses(close: () => void, page = ownPage() ?? stack.at(-1)) {
  const closers = page?.closers ?? []
  closers.push(close)
  wayBackChanged()
  return () => {
    const at = closers.indexOf(close)
    if (at < 0) return
    closers.splice(at, 1)
    wayBackChanged()
  }
}

/** The same for something that opens and closes within a component: while `isOpen`, the way back calls `close`. */
export function useBackCloses(isOpen: () => boolean, close: () => void) {
  const page = ownPage()
  let closed = () => {}
  watch(isOpen, open => {
    closed()
    closed = open ? backCloses(close, page) : () => {}
  })
  onUnmounted(() => closed())
}

/** How often a page has gone back by itself, as forms do once they are saved, and pickers under the tap that chooses. */
export const ownReturns = ref(0)

/** The way back that the bar's arrow, the browser and the phone's back key share. False: there is nothing to go back to. */
export function userGoesBack() {
  const close = stack.at(-1)?.closers.pop()
  if (close) close()
  else if (stack.length > 1) goBack()
  else return false
  wayBackChanged()
  return true
}

const history = mirrorInHistory(userGoesBack)

/** Each page but the first is a step on the way back, and so is whatever lies over one. */
function wayBackChanged() {
  history.follow(stack.reduce((steps, page) => steps + 1 + page.closers.length, -1))
}

/** What a page's own component asks of the framework. */
export class Page<Own extends object> {
  constructor(
    private readonly open: OpenPage,
    readonly fields: Own,
  ) {}

  /** The exact texts that the page was opened with. */
  get query() {
    return this.open.query
  }

  /** Where the page is opened, for a view that several pages share. */
  get path() {
    return this.open.route.path
  }

  /** Runs each time the page is shown, the first time too. */
  onShow(handler: () => void) {
    this.open.on('show', handler)
  }

  onHide(handler: () => void) {
    this.open.on('hide', handler)
  }

  /** The user pulled the page down to load it again. */
  onPullDown(handler: () => void) {
    this.open.on('pullDown', handler)
  }

  /** The menu button in the bar was tapped. */
  onBarMenu(handler: () => void) {
    this.open.on('barMenu', handler)
  }

  /** Loads the page as if it had just been opened: for a start that failed, whatever it had asked for. */
  reload() {
    this.open.reloads.value++
  }

  setTitle(title: string) {
    this.open.bar.title = title
  }

  setBarColour(colour: string) {
    this.open.bar.colour = colour
  }

  /** Breaks off what nobody waits for any more once the page has been left for good, such as a download. */
  get leaving() {
    return this.open.leaving.signal
  }

  /** True while the page is the visible one. */
  get onTop() {
    return this.open.onTop
  }

  /** True while the visible page is the one that was opened from this page: only then its answers are meant for this page. */
  get isOpener() {
    return stack.at(-2) === this.open
  }

  /** Does something later, unless the page has been left or covered by then. */
  after(ms: number, action: () => void) {
    setTimeout(() => this.open.onTop && action(), ms)
  }

  /**
   * Shows a short message under a mark: "i" for information, "!" for an error, "✓" for a success, or none.
   * What awaits it goes on only if the page is still the visible one when the message ends.
   */
  say(message: string, ms = 1500, mark: 'i' | '!' | '✓' | '' = 'i') {
    const { open } = this
    const shown = (open.over.message = { text: message, mark })
    return new Promise<void>(resolve => {
      setTimeout(() => {
        if (open.over.message === shown) open.over.message = undefined
        if (open.onTop) resolve()
      }, ms)
    })
  }

  /** Takes the message away, for what is to be seen in its place. */
  hush() {
    this.open.over.message = undefined
  }

  /**
   * Asks "取消" or "确定", or other words. The dim layer and the way back give no answer, which mostly means no. An empty
   * `no` leaves just one button.
   */
  ask(text: string, title = '', yes = '确定', no = '取消') {
    return new Promise<boolean | undefined>(resolve => {
      const { over } = this.open
      over.question?.answer()
      const answer = (yes?: boolean) => {
        over.question = undefined
        closed()
        resolve(yes)
      }
      const closed = backCloses(answer, this.open)
      over.question = { title, text, yes, no, answer }
    })
  }

  /** Covers the page while something is under way, whatever its outcome. */
  async during<Result>(text: string, work: Promise<Result>) {
    const { over } = this.open
    const layer = { text }
    over.waiting = [...over.waiting, layer]
    try {
      return await work
    } finally {
      over.waiting = over.waiting.filter(other => other !== layer)
    }
  }

  /** Writes into the fields of the page `depth` below this one, also when the user has already gone back to it. */
  tellBelow(fields: Fields, depth = 1) {
    let page: OpenPage | undefined = this.open
    for (let step = 0; step < depth; step++) page = page?.below
    if (page) Object.assign(page.fields, fields)
  }

  /** Goes back from this page; does nothing when the user has already left it. */
  back(count = 1) {
    if (!this.open.onTop) return
    goBack(count)
    ownReturns.value++
  }
}

export const openPageKey: InjectionKey<OpenPage> = Symbol('open page')

/**
 * The page that the calling component belongs to. `fields` are what other pages may write or read;
 * everything else a page keeps is ordinary Vue. Loading is the component's setup, unloading its `onUnmounted`.
 */
export function usePage<Own extends object = object>(fields?: Own): Page<Own> {
  const open = inject(openPageKey)
  if (!open) throw new Error('usePage works only inside a page')
  for (const [name, value] of Object.entries(fields ?? {})) open.fields[name] ??= value
  return new Page(open, open.fields as Own)
}
