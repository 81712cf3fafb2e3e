import type { Query } from '@/framework/pages'
import { picture } from '@/service/addresses'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { dayOf, timeOf } from '@/utils/dates'
import { delHtmlTag, given } from '@/utils/util'
import { entryRow, type LinkedEntry, startFilters } from './finance'

interface Payment extends LinkedEntry {
  id: string
  /** When it was entered, and its voucher's number. */
  djsj?: string
  pzbh?: string
  /** What was paid, how much, why, how and to whom; and a remark. */
  fkxm?: string
  fkje?: string
  fkyy?: string
  zffs?: string
  fkbz?: string
  skfmc?: string
  /** The payer's names, photo and numbers of department and employee; and when. */
  fkrmc?: string
  fkbmmc?: string
  fkrzstp?: string
  fkbmbh?: string
  fkrbh?: string
  fksj?: string
}

export const paymentFilters = () => ({
  ...startFilters(),
  strGjzlx: 'fkxm',
  /** Lowest and highest amount. */
  strGjz2: '',
  strGjz3: '',
  /** Way of paying, and reason. */
  strZffs: '',
  strFkyy: '',
})

/** One page of the payments that the user may see. */
export const GetFkglListFv = (filters: ReturnType<typeof paymentFilters>, PageNo: number) =>
  serviceCall<Payment[], { je: string }>('GetFkglListFv', {
    ...loginFields(),
    ...filters,
    PageNo,
    PageSize: 10,
  })

/** One page of those of a customer or record. */
export const GetFkglListByBdlbFv = ({ strBdlb, strBdbh }: Query, PageNo: number) =>
  serviceCall<Payment[]>('GetFkglListByBdlbFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    PageNo,
    PageSize: 10,
  })

/** `Czlx` 1 approves a payment, 2 takes that back. */
export const ModifyFkxxFv = (Czlx: 1 | 2, strId: string) =>
  serviceCall('ModifyFkxxFv', { ...loginFields(), Czlx, strId })

/** A payment ready to be shown. */
export function paymentRow(sent: Payment) {
  const payment = given(sent)
  return {
    ...payment,
    ...entryRow(payment, {
      photo: picture(payment.fkrzstp),
      name: payment.fkrmc,
      department: payment.fkbmmc,
      time: dayOf(payment.fksj),
    }),
    djsj: timeOf(payment.djsj),
    fkyy: delHtmlTag(payment.fkyy),
    fkbz: delHtmlTag(payment.fkbz),
  }
}
export type PaymentRow = ReturnType<typeof paymentRow>
