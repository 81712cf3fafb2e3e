import { shallowReactive } from 'vue'
import { type Reply, rowsOf } from '@/service/call'

/** Rows to choose from that come whole in one reply, and how asking for them went. */
export interface OptionRows<Row> {
  readonly rows: readonly Row[]
  /** What the user reads for each row. */
  readonly names: readonly string[]
  /** The service has answered: what is shown is what there is. */
  readonly arrived: boolean
  readonly loading: boolean
  /** What stands in the place of rows. */
  readonly notice: string
  /** The question can be asked again. */
  readonly failed: boolean
  /** Only the reply to the latest question counts. */
  load(ask: () => Promise<Reply<Row[]>>): Promise<void>
  retry(): void
  /** Forgets the rows and any question under way; says why there are none. */
  clear(notice?: string): void
}

export function useOptionRows<Row>(
  nameOf: (row: Row) => string | undefined,
  { empty = '暂无数据' } = {},
): OptionRows<Row> {
  let question: { ask(): Promise<Reply<Row[]>> } | undefined
  const none = { arrived: false, loading: false, notice: '', failed: false }
  const options = shallowReactive({
    ...none,
    rows: [] as readonly Row[],
    names: [] as readonly string[],
    load,
    retry,
    clear,
  })

  async function load(ask: () => Promise<Reply<Row[]>>) {
    clear()
    options.loading = true
    const asked = (question = { ask })
    const reply = await ask()
    if (question !== asked) return
    const rows = rowsOf(reply)
    const failed = !rows.length && !['1000', '0001'].includes(reply.code)
    Object.assign(options, {
      rows,
      names: rows.map(row => nameOf(row) ?? ''),
      failed,
      loading: false,
      arrived: reply.code === '1000',
      notice: rows.length ? '' : (failed && reply.message) || empty,
    })
  }

  function retry() {
    if (question) load(question.ask)
  }

  function clear(notice = '') {
    question = undefined
    Object.assign(options, none, { rows: [], names: [], notice })
  }

  return options
}
