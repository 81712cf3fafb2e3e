import type { Query } from '@/framework/pages'
import { picture } from '@/service/addresses'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { dayOf } from '@/utils/dates'
import { delHtmlTag, given } from '@/utils/util'
import { entryRow, type LinkedEntry, startFilters } from './finance'

export interface Receipt extends LinkedEntry {
  ID: string
  /** Number of the contract. */
  htbh?: string
  /** Who paid, how much, why and how; and a remark. */
  fkfmc?: string
  skje?: string
  skyy?: string
  fkfs?: string
  skbz?: string
  /** The receiver's names, photo and numbers of department and employee; and when. */
  skrmc?: string
  skbmmc?: string
  skrzstp?: string
  skmdbh?: string
  skrbh?: string
  sksj?: string
  /** How much of the performance is allocated, in percent; its amount, and what cost and performance come to. */
  fcbl?: string
  yjje?: string
  cbjeAndcyjje?: string
}

export const receiptFilters = () => ({
  ...startFilters(),
  strGjzlx: 'fkdw',
  /** Lowest and highest amount. */
  strGjz2: '',
  strGjz3: '',
  /** Way of paying, reason, and how much is allocated. */
  strFkfs: '',
  strSkyy: '',
  strYjfp: '',
})

/** One page of the receipts that the user may see. */
export const GetSkglListFv = (filters: ReturnType<typeof receiptFilters>, PageNo: number) =>
  serviceCall<Receipt[], { je: string }>('GetSkglListFv', {
    ...loginFields(),
    ...filters,
    PageNo,
    PageSize: 10,
  })

/** One page of those of a customer or record. */
export const GetSkglListByBdlbFv = ({ strBdlb, strBdbh }: Query, PageNo: number) =>
  serviceCall<Receipt[]>('GetSkglListByBdlbFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    PageNo,
    PageSize: 10,
  })

/** `Czlx` 1 approves a receipt, 2 takes that back. */
export const ModifySkxxFv = (Czlx: 1 | 2, strId: string) =>
  serviceCall('ModifySkxxFv', { ...loginFields(), Czlx, strId })

/** A receipt ready to be shown. */
export function receiptRow(sent: Receipt) {
  const receipt = given(sent)
  const { skrmc, skbmmc, skrzstp, sksj, yjje, cbjeAndcyjje } = receipt
  const whole = Number(receipt.fcbl) === 100
  return {
    ...receipt,
    ...entryRow(receipt, { photo: picture(skrzstp), name: skrmc, department: skbmmc, time: dayOf(sksj) }),
    skyy: delHtmlTag(receipt.skyy),
    skbz: delHtmlTag(receipt.skbz),
    whole,
    exceeds: whole && Number(cbjeAndcyjje) > Number(yjje ?? 0),
  }
}
export type ReceiptRow = ReturnType<typeof receiptRow>
