import { getCurrentInstance } from 'vue'
import { usePage } from '@/framework/pages'
import { endsLook, noReply, nothing, outcomeText, type Reply, rowsOf } from '@/service/call'
import { rememberUser, session } from '@/service/session'
import { now, readTime } from '@/utils/dates'
import type { TextLike } from '@/utils/util'
import { useResubmitGuard } from './resubmitGuard'

interface Adding<Fields, Row> {
  save(fields: Fields): Promise<Reply<string>>
  /** The latest of what the service has, or what looks like `sent` among it. */
  latest(sent: Fields): Promise<Reply<Row[]>>
  /** Is a row what was sent then? */
  isSame(row: Row, fields: Fields, time: number): boolean
  /** The row's id, where it isn't `id`. */
  idOf?(row: Row): string
}

/**
 * What this app has added, since the same may be entered once more: its ids, or where the service doesn't tell them what
 * was sent. Things of two kinds may have the same id, so each form's component has a set of its own, and so may those of
 * two companies.
 */
export const addedHere = new Map<unknown, Set<string>>()
let company = ''

/** Was a row entered after this moment? The clocks of phone and service may differ by some minutes. */
export const isSince = (entered: TextLike, time: number) => Number(readTime(entered)) > time - 600_000

/**
 * Adds something, and never twice. A save without a reply may have arrived all the same: the next one first looks
 * whether it did, and goes on with what it finds. If the form has been changed in between, the user decides:
 *
 *   const add = useAddOnce({ save: AddDkxx, latest: …, isSame: … })
 *   const { sending, submit } = useSave({ save: () => add({ … }), … })
 */
export function useAddOnce<Fields, Row>({
  save,
  latest,
  isSame,
  idOf = ({ id }: Row & { id?: string }) => id ?? '',
}: Adding<Fields, Row>) {
  const page = usePage()
  const guard = useResubmitGuard()
  const isSameUser = rememberUser()
  const form = getCurrentInstance()!.type
  if (company !== session.dbid) addedHere.clear()
  company = session.dbid
  const added = addedHere.get(form) ?? new Set()
  addedHere.set(form, added)
  let lost: { fields: Fields; time: number } | undefined

  /** Whoever has signed out meanwhile may have been followed by somebody else, in whose name nothing goes on. */
  const look = async (sent: Fields) => {
    const reply = await latest(sent)
    return isSameUser() ? reply : nothing
  }

  async function findOrSave(fields: Fields): Promise<Reply<string>> {
    if (lost) {
      const { value, ...reply } = await look(lost.fields)
      // Not under its own code: the page would take that for one of the save.
      if (!endsLook(reply)) return { code: noReply, message: outcomeText(reply) }
      const { fields: sent, time } = lost
      const found = rowsOf({ value }).find(row => !added.has(idOf(row)) && isSame(row, sent, time))
      // What isn't found is looked for again unless it is stored now: both may be refused, after a login that has ended.
      if (found) lost = undefined
      const unchanged = JSON.stringify(fields) === JSON.stringify(sent)
      if (found && (unchanged || !(await wantsAnother())))
        return { code: '1000', message: '', value: idOf(found) }
    }

    const time = Number(now())
    if (added.has(JSON.stringify(fields))) {
      // Should this one get lost, the former isn't to be taken for it.
      const { value, ...reply } = await look(fields)
      if (reply.code === noReply) return reply
      for (const row of rowsOf({ value })) if (isSame(row, fields, time)) added.add(idOf(row))
    }
    const reply = await save(fields)
    if (reply.code === noReply) lost = { fields, time }
    else if (reply.code === '1000') lost = undefined
    return reply
  }

  const wantsAnother = () =>
    page.ask('网络中断前提交的内容已经保存。是否把修改后的内容再新增一条?', '', '再新增一条', '不新增')

  /** The service's answer, with the id where it gives one; nothing while another save is under way. */
  return async (fields: Fields) => {
    const reply = await guard.send(() => findOrSave(fields))
    if (reply?.code === '1000') added.add(String(reply.value || JSON.stringify(fields)))
    return reply
  }
}
