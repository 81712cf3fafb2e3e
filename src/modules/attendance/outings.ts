import type { LinkedObject } from '@/designs/company/linkedObject'
import { picture } from '@/service/addresses'
import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields, readerFields } from '@/service/session'
import { dayOf, exactTime, shortTime, today } from '@/utils/dates'
import { given, linesOf, TimeDifference } from '@/utils/util'
import type { listFilters } from './listFilters'

/** Somebody is out of the office; of the type "拜访", at a customer's. */
export interface Outing {
  id: string
  wclx?: string
  /** Who it is: numbers, names and photo. */
  wcbmbh?: string
  wcygbh?: string
  wcbmmc?: string
  wcygxm?: string
  wczstp?: string
  /** Since when, until when; and "1" = back. */
  wcsj?: string
  fhsj?: string
  sffh?: string
  /** The customer's id, number and name. */
  khid?: string
  khbh?: string
  khmc?: string
  bz?: string
}

/** One page of the outings that the user may see; `rqlx` "1": by their begin, "2": by their end. */
export const GetWcglListFv = (filters: typeof listFilters, PageNo: number) =>
  serviceCall<Outing[]>('GetWcglListFv', { ...readerFields(), ...filters, PageNo, PageSize: 10 })

/** One outing, for editing. */
export const GetWcglByIdFv = (strWcid: string) =>
  serviceCall<Outing[]>('GetWcglByIdFv', { ...loginFields(), strWcid })

/**
 * `Czlx` 1 adds an outing; of the outing `strWcid` 2 changes it, 3 notes that its person is back, 4 deletes it. What isn't
 * given goes empty.
 */
export const ModifyWcglFv = (Czlx: 1 | 2 | 3 | 4, fields: RequestFields) =>
  serviceCall<string>('ModifyWcglFv', {
    ...loginFields(),
    Czlx,
    strWcid: '',
    strWclx: '',
    strWcsj: '',
    strBmbh: '',
    strYgbh: '',
    strKhid: '',
    strKhbh: '',
    strKhmc: '',
    strBz: '',
    strSffh: '',
    strFhsj: '',
    ...fields,
  })

/** An outing ready to be shown. */
export function outingRow(sent: Outing) {
  const outing = given(sent)
  return {
    ...outing,
    photo: picture(outing.wczstp),
    wcsj: shortTime(outing.wcsj),
    fhsj: shortTime(outing.fhsj),
    took: TimeDifference(exactTime(outing.wcsj), exactTime(outing.fhsj)),
    /** Only the outing of today can still be ended from the list. */
    mayReturn: !outing.fhsj && dayOf(outing.wcsj) === today(),
    customer: (name = ''): LinkedObject => ({ bdlb: '6', bdbh: outing.khid ?? '', gldxnr: name }),
    bz: linesOf(outing.bz),
  }
}
export type OutingRow = ReturnType<typeof outingRow>
