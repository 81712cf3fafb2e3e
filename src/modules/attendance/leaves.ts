import { movedPicture, picture } from '@/service/addresses'
import { allRows, type RequestFields, serviceCall } from '@/service/call'
import { loginFields, readerFields } from '@/service/session'
import { shortDay, shortTime } from '@/utils/dates'
import { given, linesOf } from '@/utils/util'
import type { listFilters } from './listFilters'

/** Somebody doesn't work on one day, or on half of it. */
export interface Leave {
  id: string
  jrrq?: string
  /** Who it is: numbers, names and photo. */
  bmbh?: string
  ygbh?: string
  bmmc?: string
  ygxm?: string
  zstp?: string
  /** Its type, and "全天" or "半天". */
  jrlx?: string
  jrsd?: string
  djsj?: string
  /** "1" = approved, and by whom. */
  sfsh?: string
  shbmmc?: string
  shygxm?: string
  bz?: string
}

/** One page of the leaves that the user may see; `rqlx` "1": by their day, "2": by that of their registration. */
export const GetQjglListFv = (filters: typeof listFilters, PageNo: number) =>
  serviceCall<Leave[]>('GetQjglListFv', { ...readerFields(), ...filters, PageNo, PageSize: 10 })

/** The names of the types. */
export async function GetQjglxFv() {
  const reply = await serviceCall<{ csmc: string }[]>('GetQjglxFv', readerFields())
  return allRows(reply, ({ csmc }) => csmc)
}

/** One leave, for editing. */
export const GetQjglByIdFv = (strJqid: string) =>
  serviceCall<Leave[]>('GetQjglByIdFv', { ...loginFields(), strJqid })

/**
 * `Czlx` 1 asks for leave; of the leave `strJqid` 2 changes it, 3 deletes it, 4 approves it, 5 takes that back. What
 * isn't given goes empty. "0002": there is one already, or the state is what it was.
 */
export const ModifyQjglFv = (Czlx: 1 | 2 | 3 | 4 | 5, fields: RequestFields) =>
  serviceCall<string>('ModifyQjglFv', {
    ...loginFields(),
    Czlx,
    strJqid: '',
    strJqlx: '',
    strKssj: '',
    strJssj: '',
    strJqsd: '',
    strBmbh: '',
    strYgbh: '',
    strBz: '',
    ...fields,
  })

/** A leave ready to be shown. */
export function leaveRow(sent: Leave) {
  const leave = given(sent)
  return {
    ...leave,
    photo: picture(movedPicture(leave.zstp)),
    jrrq: shortDay(leave.jrrq),
    djsj: shortTime(leave.djsj),
    kind: [leave.jrlx, leave.jrsd].filter(Boolean).join('-'),
    bz: leave.bz?.trim() && linesOf(leave.bz),
    approved: leave.sfsh === '1',
  }
}
export type LeaveRow = ReturnType<typeof leaveRow>
