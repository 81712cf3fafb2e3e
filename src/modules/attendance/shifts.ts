import { serviceCall } from '@/service/call'
import { loginFields, readerFields } from '@/service/session'

/** When a shift begins and ends: HH:mm:ss. */
export interface Shift {
  id: string
  kqmc?: string
  kssj?: string
  jssj?: string
}

/** One page of the company's shifts. */
export const GetBcsjListFv = (PageNo: number, PageSize = 10) =>
  serviceCall<Shift[]>('GetBcsjListFv', { ...readerFields(), PageNo, PageSize })

/** What the forms of a shift fill in. */
export const newShift = { strKqmc: '', strKssj: '', strJssj: '' }

/** `Czlx` 1 adds a shift, 2 changes the shift `strKqid`, 3 deletes it. "0002": there is one of this name. */
export const ModifyBcsjszFv = (Czlx: 1 | 2 | 3, strKqid = '', shift = newShift) =>
  serviceCall<string>('ModifyBcsjszFv', {
    ...loginFields(),
    Czlx,
    strKqid,
    strKqmc: shift.strKqmc,
    strKssj: shift.strKssj,
    strJssj: shift.strJssj,
  })
