import { type Person, signedInPerson } from '@/designs/company/departments'
import { GetWycsByCsmcFv } from '@/designs/company/valueLists'
import { useLoading } from '@/designs/page/loading'
import { allRows } from '@/service/call'
import { session } from '@/service/session'
import { dayOf, today } from '@/utils/dates'
import { given, linesOf } from '@/utils/util'
import type { StoredReminder } from './reminders'

export const scopes = ['本人', '本组', '本部', '本公司', '本集团', '所有']

/** What the forms of a reminder fill in, whether it stands alone or comes with a follow-up. */
export const newReminder = () => ({
  /** Type, only of a reminder that stands alone. */
  strTxlx: '',
  strTxnr: '',
  strTxsj: today(),
  strTxfw: '本人',
  /** "1" = comes again every `strJgsz` `strJgdw`; empty until the user has chosen. */
  strSfzqtx: '',
  strJgsz: '0',
  strJgdw: '天',
  /** Who is reminded, unless the user chooses somebody. */
  start: signedInPerson(),
  chosen: undefined as Person | undefined,
  /** It has been handled, as stored and as the user says; whether the user said so at all; and by whom. */
  wasHandled: false,
  handled: false,
  handledTouched: false,
  handler: { clbmmc: '', clrmc: '', clsj: '' },
  /** Whoever marks it as handled takes it over, unless somebody has been chosen. */
  handlerTakesOver: false,
})
export type ReminderDraft = ReturnType<typeof newReminder>

export function storedReminder(sent: StoredReminder): ReminderDraft {
  const row = given(sent)
  return {
    ...newReminder(),
    strTxlx: row.txlx ?? '',
    strTxnr: linesOf(sent.txnr),
    strTxsj: dayOf(row.txsj),
    strTxfw: row.txfw ?? '',
    strSfzqtx: String(Number(row.sfzqtx ?? 0)),
    strJgsz: row.jgsz ?? '',
    strJgdw: row.jgdw || '天',
    start: {
      bmbh: row.txbmbh ?? '',
      bmmc: row.txbmmc ?? '',
      ygbh: row.txrbh ?? '',
      ygxm: row.txrmc ?? '',
    },
    wasHandled: Number(row.sfcl) === 1,
    handled: Number(row.sfcl) === 1,
    handler: { clbmmc: row.clbmmc ?? '', clrmc: row.clrmc ?? '', clsj: dayOf(row.clsj) },
  }
}

export function remindedPerson({ chosen, start, ...reminder }: ReminderDraft) {
  const takenOver = reminder.handlerTakesOver && reminder.handled && !reminder.wasHandled
  return chosen ?? (takenOver ? signedInPerson() : start)
}

/** Who has handled it: as stored, or the user today, also where the mark was taken away and set again. */
export const handlerOf = ({ wasHandled, handledTouched, handler }: ReminderDraft) =>
  wasHandled && !handledTouched ? handler : { clbmmc: session.dlbmmc, clrmc: session.dlygxm, clsj: today() }

export const repeats = ({ strSfzqtx }: ReminderDraft) => strSfzqtx === '1'

/** The types of reminders. They come only to who may write one: others are `refused`. */
export const useReminderTypes = (refused: () => void) =>
  useLoading(async () => {
    const reply = await GetWycsByCsmcFv('提醒类型')
    if (reply.code === '1001') refused()
    return allRows(reply, ({ mc }) => mc)
  })

/** Why a reminder that stands alone can't be saved. */
export function reminderFault(reminder: ReminderDraft) {
  if (!reminder.strTxlx) return '请选择提醒类型'
  if (!reminder.strTxsj) return '请选择提醒时间'
  if (!reminder.strTxnr) return '请输入提醒内容'
  if (repeats(reminder) && !reminder.strJgsz) return '请输入重复周期！'
}

/** What requests say of a reminder. */
export function reminderFields(reminder: ReminderDraft) {
  const { strTxnr, strTxsj, strTxfw, strJgsz, strJgdw } = reminder
  const { bmbh, ygbh } = remindedPerson(reminder)
  return {
    strTxnr,
    strTxsj,
    strTxfw,
    strTxbmbh: bmbh,
    strTxrbh: ygbh,
    ...(repeats(reminder) ? { strSfzqtx: 1, strJgsz, strJgdw } : { strSfzqtx: 0, strJgsz: 0, strJgdw: '' }),
  }
}

/** The same for a new follow-up, which may come without one. */
export function newFollowUpReminder(sftx: boolean, reminder: ReminderDraft) {
  const { strSfzqtx, strJgdw, chosen } = reminder
  const fields = { ...reminderFields(reminder), strSfzqtx }
  if (sftx) return { ...fields, sftx: 1, strJgdw }
  return {
    ...fields,
    sftx: 0,
    strTxsj: '',
    strTxfw: '',
    strJgsz: 0,
    strJgdw: '',
    strTxbmbh: chosen?.bmbh ?? '',
    strTxrbh: chosen?.ygbh ?? '',
  }
}
