import type { LinkedObject } from '@/designs/company/linkedObject'
import type { RowAction } from '@/designs/list/rowActions'
import type { RightQuestion } from '@/designs/page/rightCheck'
import { openPage } from '@/framework/pages'
import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { dayOf, timeOf, today } from '@/utils/dates'
import { cut, given, linesOf } from '@/utils/util'

/** A dated note on a customer or a record, for one employee to act on. */
export interface Reminder extends LinkedObject {
  id: string
  /** Type, text and date. */
  txlx?: string
  txnr?: string
  txsj?: string
  /** Who is reminded: number and department's number, names; the photo under one of two names. */
  txrbh: string
  txbmbh: string
  txrmc?: string
  txbmmc?: string
  zstp?: string
  txygtp?: string
  /** Number and department of whoever wrote it, where the object is a record. */
  djrbh2?: string
  djbmbh2?: string
  /** Name of the object's kind, of a record that of its form. */
  gldxlx?: string
  /** "1" = handled, by whom and when. */
  sfcl?: string
  clrmc?: string
  clbmmc?: string
  clsj?: string
}

/** A reminder as it is read for editing. */
export interface StoredReminder extends Partial<Reminder> {
  /** Who besides the reminded person may see it. */
  txfw?: string
  /** "1" = comes again every `jgsz` `jgdw`. */
  sfzqtx?: string
  jgsz?: string
  jgdw?: string
}

/** The filters of the list of all reminders as they stand when it opens: the user's own that are due today. */
export const reminderFilters = () => ({
  /** Searched field and keyword. */
  gjzlx: 'khbh',
  gjz: '',
  /** Kind of date ("txsj" reminder, "clsj" handling) and range. */
  strrqlx: '',
  kssj: today(),
  jssj: today(),
  /** Which of a reminder's people ("tx" the reminded, "cl" the handler), their department and number. */
  strbmlx: 'tx',
  strbmbh: session.dlbmbh,
  strygbh: session.dlygbh,
  /** State: 0 due today, 1 overdue, 2 handled, 3 all; and what that says about being handled. */
  strClZtlx: '0',
  strSfcl: '0',
  /** Category of the object, type, handled or not, repeated or not. */
  strGjlx: '',
  strTxlx: '',
  strSfcl2: '',
  strSfzqtx: '',
})
export type ReminderFilters = ReturnType<typeof reminderFilters>

/** One page of the reminders that the user may see. */
export const GetKytxListFv_V3 = (filters: ReminderFilters, PageNo: number) =>
  serviceCall<Reminder[]>('GetKytxListFv_V3', {
    lj: session.conn,
    token: session.token,
    ...filters,
    PageNo,
    PageSize: 10,
  })

/** One page of a customer's reminders. */
export const GetTxxxByKyidFv = (strKyid: string, PageNo: number, PageSize = 10) =>
  serviceCall<Reminder[]>('GetTxxxByKyidFv', { ...loginFields(), strKyid, PageNo, PageSize })

/** The same for any object. */
export const GetZnjlTxxxByIdFv = (strBdlb: string, strBdbh: string, PageNo: number, PageSize = 10) =>
  serviceCall<Reminder[]>('GetZnjlTxxxByIdFv', { ...loginFields(), strBdlb, strBdbh, PageNo, PageSize })

/** `strSfcl` 1 marks a reminder as handled, 0 as pending again. */
const EditTxxxFv = (strTxid: string, strSfcl: 0 | 1) =>
  serviceCall('EditTxxxFv', { ...loginFields(), strTxid, strSfcl })

/** One reminder, for editing. */
export const GetTxxxByIdFv = (strId: string) =>
  serviceCall<StoredReminder[]>('GetTxxxByIdFv', { ...loginFields(), strId, PageNo: 1, PageSize: 1 })

/** Adds a reminder, and one for each of the employees `strYgbhxx`. */
export const ModifyTxxxFv_V1 = (fields: RequestFields) =>
  serviceCall<string>('ModifyTxxxFv_V1', { ...loginFields(), Czlx: 1, strTxid: '', strSfcl: 0, ...fields })

/** `Czlx` 2 changes, 3 deletes the reminder `strTxid`; what isn't given goes empty. */
export const ModifyTxxxFv = (Czlx: 2 | 3, fields: RequestFields) =>
  serviceCall('ModifyTxxxFv', {
    ...loginFields(),
    Czlx,
    strTxid: '',
    strBdlb: '',
    strBdbh: '',
    strTxlx: '',
    strTxnr: '',
    strTxfw: '',
    strTxsj: '',
    strTxbmbh: '',
    strTxrbh: '',
    strSfcl: '',
    strSfzqtx: '',
    strJgsz: '',
    strJgdw: '',
    ...fields,
  })

/** A reminder ready to be shown; `photo` is the address of the reminded person's. */
export function reminderRow(sent: Reminder, photo: string) {
  const reminder = given(sent)
  return {
    ...reminder,
    photo,
    txlx: reminder.txlx ?? '',
    txsj: dayOf(reminder.txsj),
    txrmc: cut(reminder.txrmc, 5),
    txbmmc: cut(reminder.txbmmc, 13),
    txnr: linesOf(sent.txnr),
    handled: Number(reminder.sfcl) > 0,
    clrmc: cut(reminder.clrmc, 5),
    clbmmc: cut(reminder.clbmmc, 6),
    clsj: timeOf(reminder.clsj),
  }
}
export type ReminderRow = ReturnType<typeof reminderRow>

/** Where the lists of reminders differ in what can be done with a row. */
export interface ReminderWays {
  /** The question before an action; nothing where everyone may. */
  right(action: '修改' | '删除' | '处理', row: ReminderRow): RightQuestion | undefined
  /** What the edit page gets besides the reminder's id. */
  edit?: Record<string, unknown>
  /** What the deletion names besides the reminder's id. */
  deletion(row: ReminderRow): RequestFields
  /** How long its success is shown, and what the page below is told then. */
  deletedFor?: number
  tellsBelow?: number
  /** The questions before handling a reminder and before taking that back. */
  handling?: [handle: string, undo: string]
  icons?: { delete: string; handle: string; handleColour: string }
  visible?(): boolean
}

/** Edit, delete, and handle or take that back. */
export const reminderActions = ({
  right,
  edit,
  deletion,
  deletedFor,
  tellsBelow,
  handling = [' 是否处理提醒信息?', ' 是否取消处理提醒信息?'],
  icons = { delete: 'gzq_sc', handle: 'clyellow', handleColour: 'var(--red)' },
  visible = () => true,
}: ReminderWays): RowAction<ReminderRow>[] => [
  {
    label: '编辑',
    icon: 'yellowedit2',
    atHead: true,
    visible,
    right: row => right('修改', row),
    open: ({ id }) => openPage('/packageB/pages/Khxx/KhtxUpdate/KhtxUpdate', { strid: id, ...edit }),
  },
  {
    label: '删除',
    icon: icons.delete,
    visible,
    right: row => right('删除', row),
    ask: ' 是否删除提醒信息?',
    request: row => ModifyTxxxFv(3, { strTxid: row.id, ...deletion(row) }),
    done: ['删除提醒成功', deletedFor],
    failed: { '0001': '删除提醒失败' },
    tellsBelow,
  },
  ...([1, 0] as const).map((strSfcl): RowAction<ReminderRow> => ({
    label: '处理',
    icon: icons.handle,
    colour: icons.handleColour,
    visible: row => visible() && row.handled !== (strSfcl === 1),
    right: row => right('处理', row),
    ask: handling[1 - strSfcl],
    request: ({ id }) => EditTxxxFv(id, strSfcl),
    done: ['处理提醒成功'],
    failed: { '0001': '处理提醒失败' },
  })),
]
