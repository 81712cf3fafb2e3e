import { type RightQuestion, useRightCheck } from '@/designs/page/rightCheck'
import { usePage } from '@/framework/pages'
import { outcomeOf, type Outcomes, type Reply } from '@/service/call'

/** Something that can be done with a row of a list: it opens a page or sends a request, if need be after a question. */
export interface RowAction<Row> {
  label: string
  /** Name of its picture. */
  icon?: string
  colour?: string
  /** Stands in the row's head, as a picture alone. */
  atHead?: boolean
  /** Stands beside the picture, such as how many have done it; and a red dot for something new. */
  count?(row: Row): string | number | undefined
  news?(row: Row): boolean
  /** Rows that don't offer it. */
  visible?(row: Row): boolean
  /** What the service is asked first; nothing where everyone may. */
  right?(row: Row): RightQuestion | undefined
  /** What the user has to confirm. */
  ask?: string

  open?(row: Row): void

  request?(row: Row): Promise<Reply>
  /** What is said when it is done, and for how long; and when it isn't. */
  done?: [text: string, ms?: number]
  failed?: Outcomes
  /** Milliseconds from the success to the new load of the list. */
  reloadsAfter?: number
  /** The `onloadsx` for the page below, which shows the same data. */
  tellsBelow?: number
}

export interface RowActions<Row> {
  actions: RowAction<Row>[]
  run(action: RowAction<Row>, row: Row): Promise<void>
}

/**
 * The actions of a list's rows, as `RowActions.vue` offers them. After a request that changed something, `reload`
 * loads the list again.
 */
export function useRowActions<Row>(reload: () => void, actions: RowAction<Row>[]): RowActions<Row> {
  const page = usePage()
  const may = useRightCheck()

  return {
    actions,

    async run({ right, ask, open, request, done, failed, reloadsAfter = 0, tellsBelow }, row) {
      const question = right?.(row)
      if (question && !(await may(question))) return
      if (ask && !(await page.ask(ask))) return
      if (open) return open(row)
      if (!request) return

      const reply = await page.during('加载中...', request(row))
      if (reply.code !== '1000') return void page.say(...outcomeOf(reply, failed))
      if (tellsBelow) page.tellBelow({ onloadsx: tellsBelow })
      if (done) page.say(...done)
      setTimeout(reload, reloadsAfter)
    },
  }
}
