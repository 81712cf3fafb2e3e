import { hostedFile } from '@/service/addresses'
import { fileHostCall, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { timeOf } from '@/utils/dates'
import { cleanText, given } from '@/utils/util'
import { type Entry, entryRow, startFilters } from './finance'

export interface Deal extends Entry {
  id: string
  /** Type and number of the contract. */
  htlx?: string
  htbh?: string
  /** The customer's id; the name is `gldxnr`. */
  khid?: string
  /** The electronic signature: "0" = there is none; "0" = its progress counts; that; and the signed contract. */
  tempsfcz?: string
  tempsfyx?: string
  temphtjd?: string
  htdz?: string
  /** Amount of the contract, received and outstanding. */
  htje?: string
  fysk?: string
  fwsk?: string
  /** Names, photo and numbers of whoever made it, and when it was entered. */
  cjrmc?: string
  cjbmmc?: string
  cjrzstp?: string
  cjbmbh?: string
  cjrbh?: string
  djsj?: string
}

export const dealFilters = () => ({
  ...startFilters(),
  strGjzlx: 'khmc',
  /** Which of a deal's people: "cj" who made it, "dj" who entered, "xg" who changed, "sh" who approved it. */
  strBmlx: 'cj',
  /** Type of contract, how much has been received, and the electronic signature. */
  strHtlx: '',
  strSkzk: '',
  strDzq: '',
})

/** One page of the deals that the user may see. */
export const GetCjglListFv = (filters: ReturnType<typeof dealFilters>, PageNo: number) =>
  fileHostCall<Deal[], { je: string }>('GetCjglListFv', {
    ...loginFields(),
    ...filters,
    PageNo,
    PageSize: 10,
  })

/** `Czlx` 1 approves a deal, 2 takes that back. */
export const ModifyCjxxFv = (Czlx: 1 | 2, strCjid: string) =>
  serviceCall('ModifyCjxxFv', { ...loginFields(), Czlx, strCjid })

/** How far the electronic signature is; nothing where that isn't known. */
export function signatureOf({ tempsfcz, tempsfyx, temphtjd }: Deal) {
  if (tempsfcz === '0') return 'none'
  if (tempsfyx === '0') return temphtjd === '已完成' ? 'signed' : 'open'
}

/** A deal ready to be shown. */
export function dealRow(sent: Deal) {
  const deal = given(sent)
  return {
    ...deal,
    ...entryRow(deal, {
      photo: hostedFile(deal.cjrzstp),
      name: deal.cjrmc,
      department: deal.cjbmmc,
      time: timeOf(deal.djsj),
    }),
    customer: { bdlb: deal.khid ? '6' : '', bdbh: deal.khid ?? '', gldxnr: cleanText(deal.gldxnr) },
    signature: signatureOf(deal),
    amounts: { 合同金额: deal.htje, 已收款: deal.fysk, 未收款: deal.fwsk },
  }
}
export type DealRow = ReturnType<typeof dealRow>
