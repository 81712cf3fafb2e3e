import { getCurrentInstance } from 'vue'
import { usePage } from '@/framework/pages'
import { endsLook, noReply, nothing, outcomeText, type Reply, rowsOf } from '@/service/call'
import { rememberUser, session } from '@/service/session'
import { clockOf, now, readTime } from '@/utils/dates'
import { given, type TextLike } from '@/utils/util'
import { useResubmitGuard } from './resubmitGuard'

interface Adding<Fields, Row> {
  save(fields: Fields): Promise<Reply<string>>
  /** The latest of what the service has, or what looks like `sent` among it. */
  latest(sent: Fields): Promise<Reply<Row[]>>
  /** Is a row what was sent then? */
  isSame(row: Row, sent: Fields): boolean
  /** When a row was stored, where the rows tell. */
  storedAt?(row: Row): TextLike
  /** The rows tell too little of what was sent to know it again: whether it is there is for the user to say. */
  isUnsure?(sent: Fields): boolean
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

/** The user closed a question that had to be answered before anything could be sent. */
const undecided: Reply<string> = { ...nothing }

/**
 * Adds something, and never twice. A save without a reply may have arrived all the same: the next one first looks
 * whether it did, and goes on with what it finds. Where that is not certain, or the form has been changed in between,
 * the user decides:
 *
 *   const add = useAddOnce({ save: AddDkxx, latest: …, isSame: … })
 *   const { sending, submit } = useSave({ save: () => add({ … }), … })
 */
export function useAddOnce<Fields, Row extends object>({
  save,
  latest,
  isSame,
  storedAt,
  isUnsure = () => false,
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

  /**
   * What the service has of what was sent then, the latest first. Whoever has signed out meanwhile may have been followed
   * by somebody else, in whose name nothing goes on.
   */
  async function look(sent: Fields, time: number) {
    const { value, ...reply } = await latest(sent)
    if (!isSameUser()) return { reply: nothing, rows: [] }
    const rows = rowsOf({ value })
      .filter(row => !storedAt || isSince(storedAt(row), time))
      // The service may say "暂无" where nothing was entered; somebody may also have written that.
      .filter(row => isSame(row, sent) || isSame(given(row), sent))
    if (storedAt) rows.sort((a, b) => Number(readTime(storedAt(b))) - Number(readTime(storedAt(a))))
    return { reply, rows }
  }

  async function findOrSave(fields: Fields): Promise<Reply<string>> {
    if (lost) {
      const { reply, rows } = await look(lost.fields, lost.time)
      // Not under its own code: the page would take that for one of the save.
      if (reply.code === noReply) return { code: noReply, message: outcomeText(reply) }
      const found = rows.find(row => !added.has(idOf(row)))
      if (!endsLook(reply)) {
        if (!(await page.ask(unknown, '', '再提交'))) return undecided
      } else if (found) {
        const isChanged = JSON.stringify(fields) !== JSON.stringify(lost.fields)
        const isCertain = !isUnsure(lost.fields) && !isChanged
        const isIt =
          isCertain || (await page.ask(whetherIt(storedAt?.(found), isChanged), '', '不新增', '再新增一条'))
        if (isIt === undefined) return undecided
        // What isn't found is looked for again unless it is stored now: both may be refused, after a login that has ended.
        lost = undefined
        if (isIt) return { code: '1000', message: '', value: idOf(found) }
        added.add(idOf(found))
      }
    }

    const time = Number(now())
    if (added.has(JSON.stringify(fields))) {
      // Should this one get lost, the former isn't to be taken for it.
      const { reply, rows } = await look(fields, time)
      if (reply.code === noReply) return reply
      for (const row of rows) added.add(idOf(row))
    }
    const reply = await save(fields)
    if (reply.code === noReply) lost = { fields, time }
    else if (reply.code === '1000') lost = undefined
    return reply
  }

  /** The service's answer, with the id where it gives one; nothing while another save is under way, or undecided. */
  return async (fields: Fields) => {
    const reply = await guard.send(() => findOrSave(fields))
    if (reply?.code === '1000') added.add(String(reply.value || JSON.stringify(fields)))
    return reply === undecided ? undefined : reply
  }
}

const unknown = '上次提交没有收到回复，也查不到是否已经保存。是否再提交一次?'
const whetherIt = (time: TextLike, isChanged: boolean) =>
  `上次提交没有收到回复，${clockOf(time)}保存的一条看来就是它${isChanged ? '，但不含之后的修改' : ''}。是否再新增一条?`
