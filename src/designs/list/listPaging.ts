import { onUnmounted, shallowReactive } from 'vue'
import { usePage } from '@/framework/pages'
import { noReply, type Reply, rowsOf } from '@/service/call'

/** A list that grows page by page, as `ListPage` shows it. */
export interface ListPaging<Row> {
  /** The rows, in the pages in which they came. */
  readonly pages: readonly Row[][]
  /** Rows of the whole filter, as the last reply counted them. */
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
  /** The user has scrolled to the end. */
  reachedEnd(): void
  /** True when another page follows and none is under way. */
  readonly hasMore: boolean
}

export interface PagingOptions<Item, Row, More> {
  /** Asks for one page, from 1 on. A list with a cursor finds it in the reply to the page before. */
  load(pageNo: number, before?: Reply<Item[], More>): Promise<Reply<Item[], More>>
  /** Makes a row of the reply ready to be shown; `position` counts from 0 over all pages. */
  prepareRow?(item: Item, position: number): Row
  /** Rows in a full page; after a full page another one follows. */
  pageSize?: number
  /** Where the service says itself whether another page follows. */
  hasNext?(reply: Reply<Item[], More>): boolean
  /** Milliseconds between the end of the list and the question for the next page. */
  pause?: number
  /** Sees every reply before its rows, for further totals. */
  received?(reply: Reply<Item[], More>): void
  /**
   * Without the right to see the list: the message, if any, and whether rows already shown go.
   * False where a refusal counts as an empty list.
   */
  noRight?: { text?: string; empties?: boolean } | false
  /** What an empty list says. */
  empty?: string | ((reply: Reply) => string)
}

/** For `hasNext` of the lists whose service says itself whether another page follows. */
export const byNextpage = ({ nextpage }: Reply) => String(nextpage) === '1'

export function useListPaging<Item, Row = Item, More = object>({
  load,
  prepareRow = item => item as unknown as Row,
  pageSize = 10,
  hasNext = ({ count }) => Number(count) === pageSize,
  pause = 1000,
  received = () => {},
  noRight = {},
  empty = '暂无数据',
}: PagingOptions<Item, Row, More>): ListPaging<Row> {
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
  let answered = false
  let before: Reply<Item[], More> | undefined
  // Nothing is asked for a page that has gone.
  onUnmounted(() => latest++)

  async function ask() {
    const question = ++latest
    const reply = await load(list.pages.length + 1, before)
    if (question !== latest) return
    list.loading = list.loadingMore = false
    list.failed = reply.code === noReply
    if (list.failed) {
      list.msgflg = list.pages.length ? '' : reply.message
      return
    }

    answered = true
    before = reply
    received(reply)
    list.zjcount = reply.zjcount ?? 0
    const rows = reply.code === '1000' ? rowsOf(reply as Reply<Item[]>) : []
    list.hasMore = reply.code === '1000' && hasNext(reply)
    if (reply.code === '1001' && noRight) {
      const { text = '该用户没有查看权限', empties } = noRight
      if (empties) list.pages = []
      list.msgflg = '暂无权限'
      if (text && page.onTop) page.say(text)
    } else if (rows.length || list.hasMore) {
      const shown = list.pages.reduce((sum, { length }) => sum + length, 0)
      list.pages = [...list.pages, rows.map((row, index) => prepareRow(row, shown + index))]
      list.msgflg = ''
    } else {
      list.msgflg = list.pages.length ? '' : typeof empty === 'string' ? empty : empty(reply)
    }
  }

  function reset() {
    before = undefined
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
    if (list.loading || list.loadingMore || !list.pages.length) return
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
