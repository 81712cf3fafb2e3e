import { type RightQuestion, useRightCheck } from '@/designs/page/rightCheck'
import { usePage } from '@/framework/pages'
import { outcomeText, type Reply } from '@/service/call'

/** Something that can be done with a row of a list: it opens a page, or asks and then sends a request. */
export interface RowAction<Row> {
  label: string
  /** Name of its picture. */
  icon: string
  colour?: string
  /** Stands in the row's head, as a picture alone. */
  atHead?: boolean
  /** Rows that don't offer it. */
  visible?(row: Row): boolean
  /** What the service is asked first; nothing where everyone may. */
  right?(row: Row): RightQuestion | undefined

  open?(row: Row): void

  ask?: string
  request?(row: Row): Promise<Reply>
  /** What is said after "1000" and after "0001", and for how long. */
  done?: [text: string, ms?: number]
  failed?: [text: string, ms?: number]
  /** Milliseconds from the success to the new load of the list. */
  reloadsAfter?: number
  /** The page below shows the same data and loads again too. */
  tellsBelow?: boolean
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

    async run({ right, open, ask, request, done, failed, reloadsAfter = 0, tellsBelow }, row) {
      const question = right?.(row)
      if (question && !(await may(...question))) return
      if (open) return open(row)
      if (!request || (ask && !(await page.ask(ask)))) return

      const reply = await page.during('加载中...', request(row))
      if (reply.code === '0001' && failed) return void page.say(...failed)
      if (reply.code !== '1000') return void page.say(outcomeText(reply))
      if (tellsBelow) page.tellBelow({ onloadsx: 1 })
      if (done) page.say(...done)
      setTimeout(reload, reloadsAfter)
    },
  }
}
