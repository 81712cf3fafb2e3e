import { openLinked } from '@/designs/company/linkedObject'
import { type FormRecord, openRecord, type RecordRow, recordRow } from '@/designs/records/records'
import { listOf } from '@/service/call'
import { given } from '@/utils/util'

/** A customer that a report is about; status and its colour, kind of business. */
export interface LinkedCustomer {
  id: string
  khbh?: string
  khmc?: string
  zt?: string
  blz4?: string
  ywlb?: string
  cs?: string
  whrmc?: string
  whbmmc?: string
}

/** A customer or record that a report is about, as `LinkedRows.vue` shows it. */
export interface LinkedRow {
  /** Texts that lead to it. */
  names: string[]
  state?: string
  colour?: string
  notes?: string
  owner: string
  open(): void
}

const joined = (texts: (string | undefined)[], joint: string) => texts.filter(Boolean).join(joint)

export const customerRows = (customers: readonly LinkedCustomer[]) =>
  customers.map(given).map(({ id, khbh = '', khmc = '', zt, blz4, ywlb, cs, whbmmc, whrmc }): LinkedRow => ({
    names: [khbh, khmc].filter(Boolean),
    state: zt,
    colour: blz4,
    notes: joined([ywlb, cs], ' '),
    owner: joined([whbmmc, whrmc], '-'),
    open: () => openLinked({ bdlb: '6', bdbh: id }),
  }))

/** Records as the service lists them with an assessment. */
export const storedRecords = (records: FormRecord[] | undefined) =>
  listOf(records)
    .map(given)
    .map(record => recordRow(record, record.xcxlbxsx))

/** Records of one form; those that were chosen on the phone don't know what it keeps. */
export function recordRows(
  records: readonly RecordRow[],
  { bdid, bdmc = '' }: { bdid?: string; bdmc?: string },
) {
  const { sfygj, sfytx } = records.find(record => record.sfygj) ?? {}
  return records.map((record): LinkedRow => ({
    names: [record.blz1].filter(Boolean),
    owner: joined([record.djbmmc, record.djrmc], '-'),
    open: () => openRecord({ jlid: record.jlid || record.id, bdid: bdid || record.bdid, sfygj, sfytx }, bdmc),
  }))
}
