import { type MaybeRefOrGetter, onUnmounted, shallowReactive, toValue } from 'vue'
import { usePage } from '@/framework/pages'
import { noReply, type Reply, rowsIn } from '@/service/call'
import { isOn } from '@/utils/flag'
import { log } from '@/utils/log'

/** A list that grows page by page, as `ListPage` shows it. */
export interface ListPaging<Row> {
  /** The rows, in the pages in which they came. */
  readonly pages: readonly Row[][]
  /** Rows of the whole filter, as the last reply with rows counted them. */
  readonly zjcount: number | string
  /** What stands in the place of rows: nothing found, no right, no connection. */
  readonly msgflg: string
  /** The latest question got no answer. */
  readonly failed: boolean
  /** The first page is under way, or a further one. */
  readonly loading: boolean
  readonly loadingMore: boolean
  /** Asks for the first page again. Replies to earlier questions no longer count. */
  reset(): void
  /** Asks again after a failure. */
  retry(): void
  /** Shows something else in the place of a row. */
  replace(row: Row, changed: Row): void
  /** The user comes near the end of the rows, or has reached it where no further page follows. */
  reachedEnd(): void
  /** True when another page follows and none is under way. */
  readonly hasMore: boolean
}

export interface PagingOptions<Item, Row, More, Filters> {
  /**
   * What the rows are asked for by. `load` gets a copy from the time of the first page: what is typed or chosen since
   * then counts from the next `reset` on.
   */
  filters?: MaybeRefOrGetter<Filters>
  /** What the first page waits for, such as filters of the company's own. A reply stands for the list's: it has failed. */
  ready?(): Promise<Reply | void>
  /** Asks for one page, from 1 on. */
  load(filters: Filters, pageNo: number): Promise<Reply<Item[], More>>
  /** Makes a row of the reply ready to be shown; `position` counts from 0 over all pages. */
  prepareRow?(item: Item, position: number): Row
  /** Does another page follow? Without this it does after a full one, of 10 rows. */
  hasNext?(reply: Reply<Item[], More>): boolean
  /** The list comes in one reply, and its end says nothing. */
  whole?: boolean
  /** Milliseconds between coming near the end of the list and the question for the next page. */
  pause?: number
  /** Sees each reply that counts for the totals, before its rows: the first one, and those that bring more. */
  received?(reply: Reply<Item[], More>): void
  /**
   * Without the right to see the list: the message, if any, and whether rows already shown go.
   * False where a refusal counts as an empty list.
   */
  noRight?: { text?: string; empties?: boolean } | false
  /** What an empty list says. */
  empty?: string | ((reply: Reply) => string)
  /** "重试" asks for the list alone, even if it never came; else the page starts anew, with all that it had asked for. */
  retriesAlone?: boolean
}

/** For `hasNext` of the lists whose service says itself whether another page follows. */
export const byNextpage = ({ nextpage }: Reply) => isOn(nextpage)

/** For `empty` of the lists that say the service's own reason, unless that tells of a success. */
export const emptyText = ({ code, message }: Partial<Reply>) => (code !== '1000' && message) || '暂无数据'

export function useListPaging<Item, Row = Item, More = object, Filters extends object = object>({
  filters = {} as Filters,
  ready,
  load,
  prepareRow = item => item as unknown as Row,
  whole = false,
  hasNext = ({ count }) => !whole && Number(count) === 10,
  pause = 1000,
  received = () => {},
  noRight = {},
  empty = '暂无数据',
  retriesAlone = false,
}: PagingOptions<Item, Row, More, Filters>): ListPaging<Row> {
  const page = usePage()
  const list = shallowReactive({
    pages: [] as Row[][],
    zjcount: 0 as number | string,
    msgflg: '',
    failed: false,
    loading: false,
    loadingMore: false,
    hasMore: false,
    reset,
    retry,
    replace,
    reachedEnd,
  })
  let latest = 0
  let answered = retriesAlone
  let asked = {} as Filters
  // Nothing is asked for a page that has gone: no question is the latest any more.
  onUnmounted(() => (latest = NaN))

  /** A row that can't be made ready is missing, and doesn't take the others with it. */
  function prepared(items: Item[]) {
    const shown = list.pages.reduce((sum, { length }) => sum + length, 0)
    return items.flatMap((item, index) => {
      try {
        return [prepareRow(item, shown + index)]
      } catch (error) {
        log('error', 'A row of a list is left out:', error)
        return []
      }
    })
  }

  async function ask() {
    const question = ++latest
    let failure: Reply | void = undefined
    if (!list.pages.length) {
      if (ready) failure = await ready()
      if (question !== latest) return
      asked = { ...toValue(filters) }
    }
    const reply = (failure ?? (await load(asked, list.pages.length + 1))) as Reply<Item[], More>
    if (question !== latest) return
    list.loading = list.loadingMore = false
    list.failed = reply.code === noReply
    if (list.failed) {
      list.msgflg = list.pages.length ? '' : reply.message
      return
    }

    answered = true
    const items = rowsIn(reply)
    if (items.length || !list.pages.length) {
      received(reply)
      // Some replies don't count; then rows have no total.
      list.zjcount = reply.zjcount ?? (items.length ? '' : 0)
    }
    list.hasMore = reply.code === '1000' && hasNext(reply)
    if (reply.code === '1001' && noRight) {
      const { text = '该用户没有查看权限', empties } = noRight
      if (empties) list.pages = []
      list.msgflg = '暂无权限'
      if (text && page.onTop) page.say(text)
    } else if (items.length || list.hasMore) {
      list.pages = [...list.pages, prepared(items)]
      list.msgflg = ''
    } else {
      list.msgflg = list.pages.length ? '' : typeof empty === 'string' ? empty : empty(reply)
    }
  }

  function reset() {
    Object.assign(list, {
      pages: [],
      msgflg: '',
      failed: false,
      loading: true,
      loadingMore: false,
      hasMore: false,
    })
    ask()
  }

  function retry() {
    if (list.pages.length) reachedEnd()
    else if (answered) reset()
    // Whatever else the page has asked for got lost too, such as the choices of its filters.
    else page.reload()
  }

  function replace(row: Row, changed: Row) {
    list.pages = list.pages.map(rows =>
      rows.includes(row) ? rows.map(one => (one === row ? changed : one)) : rows,
    )
  }

  function reachedEnd() {
    if (list.loading || list.loadingMore || !list.pages.length || (whole && !list.hasMore)) return
    list.loadingMore = true
    list.failed = false
    const question = latest
    setTimeout(() => {
      if (question !== latest) return
      if (list.hasMore) return ask()
      list.loadingMore = false
      if (page.onTop) page.say('已经全部加载完毕')
    }, pause)
  }

  return list
}
