import { GetTimeStr } from '@/utils/util'

/** Where replies about records keep the value of a field: in one of five members, by its kind. */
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

/** What stands there for nothing: no value, no link, or a link to a record that has gone. */
const placeholders = ['暂无', '编号为空', '对象已删除']

const textOf = (value = '') => (placeholders.includes(value) ? '' : value)

/** The value of a field as text. */
export function storedText({ txfs, valuestr, valuetext, valuefloatint, valuedate, gldxnr }: StoredValue) {
  if (gldxnr) return textOf(gldxnr)
  // Only in fields for numbers 0 is one; elsewhere it links to nothing.
  const number = Number(valuefloatint) || ['数字', '小数'].includes(txfs ?? '') ? valuefloatint : ''
  return textOf(valuestr) || textOf(valuetext) || textOf(number) || GetTimeStr(valuedate, 0, 10)
}
