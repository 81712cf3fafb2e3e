/** Where replies about records keep the value of a field: in one of five members, by its kind. */
import { dayOf } from '@/utils/dates'
export interface StoredValue {
  txfs?: string
  valuestr?: string
  valuetext?: string
  /** A number, or the id of the record or customer that the field links to. */
  valuefloatint?: string
  valuedate?: string
  /** What is shown of a linked record. */
  gldxnr?: string
}

/** The value of a field as text. */
export function storedValue({ txfs = '', ...field }: StoredValue): string {
  const { gldxnr, valuestr, valuetext, valuefloatint: number, valuedate } = field
  // Elsewhere a 0 only says that there is no number.
  const isNumber = ['数字', '小数'].includes(txfs) || Number(number) !== 0
  return gldxnr || valuestr || valuetext || (isNumber && number) || dayOf(valuedate)
}
