import type { FormRow } from './formRows'

/** What stands between the names, and between the values, of a request. */
const separator = ',@,'

/** A field on its way into a request. */
export interface SentField {
  name: string
  value: string
  /** What the user calls it. */
  label: string
  /** The value isn't the stored one. */
  changed: boolean
}

export interface WalkRules {
  /** The values that the record held, row by row; a new one held none. */
  stored?: readonly string[]
  /** What the messages call a field. */
  nameOf(row: FormRow): string
  /** Required fields must be filled. */
  required: boolean
  /** Fields that are only shown are neither tested nor sent. */
  sends?(row: FormRow): boolean
  /** Optional fields that are sent even when they are empty. */
  sendsEmpty(row: FormRow): boolean
  /** How a chosen record is sent; without anything to send, none is chosen. */
  linkOf(row: FormRow): string
}

const typedKinds = ['文本', '数字', '小数', '大文本', '富文本']

/** Can a value be told from the next one? */
export const isWhole = (value: string) => (value + separator).indexOf(separator) === value.length

const isIdentityNumber = ({ zdmc }: FormRow) => zdmc.includes('身份证')
/** A keyboard of a computer has more than numbers, and what is none gets lost in the service. */
const isTypedNumber = ({ txfs, xzcs }: FormRow) => ['数字', '小数'].includes(txfs) && !xzcs

/** Does the field hold another record, or a customer? */
export const isLink = (row: FormRow) =>
  !isIdentityNumber(row) && (row.txfs.includes('客户选择') || row.sfqt === '1')

/** Goes through the fields of a block: what is to be sent, or why the first field that isn't right can't be sent. */
export function walkFields(rows: readonly FormRow[], rules: WalkRules): SentField[] | string {
  const { stored = [], nameOf, required, sends = () => true, sendsEmpty, linkOf } = rules
  const sent: SentField[] = []
  for (const [index, row] of rows.entries()) {
    if (!sends(row)) continue
    const shown = row.khvalue
    const value = shown && isLink(row) ? linkOf(row) : shown
    const name = nameOf(row)

    if (!value && required && row.sfbt === '1')
      return (typedKinds.includes(row.txfs) ? '请输入' : '请选择') + name
    if (!value && !sendsEmpty(row)) continue
    if (!isWhole(value)) return `${row.xmmc}不能包含“${separator}”`
    if (value && isIdentityNumber(row) && !/^(\d{15}|\d{17}[\dXx])$/.test(value)) return `${name}不正确`
    const changed = shown !== (stored[index] ?? '')
    if (changed && isTypedNumber(row) && Number.isNaN(Number(value))) return `${name}只能输入数字`
    sent.push({ name: row.zdmc, value, label: row.xmmc, changed })
  }
  return sent
}

/** How many fields a chunk holds; the filters of the records' list have smaller ones. */
const chunkSize = 10

/** How many fields of a block fit into a request. */
export const capacity = (chunks: number) => chunks * chunkSize

/**
 * The request fields of a block: names and values, ten to a chunk. Every chunk is always there, and each but the first
 * begins with the separator. `block` stands in the keys: none for the main block, "bc" for the supplementary one.
 */
export function FieldValuePacking(
  fields: readonly Pick<SentField, 'name' | 'value'>[],
  chunks: number,
  block = '',
  size = chunkSize,
) {
  return packChunks(fields, Array<number>(chunks).fill(size), { block })
}

/** The same with chunks of the `sizes` given, which are counted from `first` on. */
export function packChunks(
  fields: readonly Pick<SentField, 'name' | 'value'>[],
  sizes: readonly number[],
  { block = '', first = 0 } = {},
) {
  const packed: Record<string, string> = {}
  let start = 0
  for (const [chunk, size] of sizes.entries()) {
    const part = fields.slice(start, (start += size))
    const join = (texts: string[]) => (chunk && part.length ? separator : '') + texts.join(separator)
    packed[`strMparameter${block}${first + chunk}`] = join(part.map(({ name }) => name))
    packed[`strMpdata${block}${first + chunk}`] = join(part.map(({ value }) => value))
  }
  return packed
}

/** All fields of a block in one, for the requests that have that too. */
export const wholeBlock = (fields: readonly SentField[], block = '') => ({
  [`strMparameter${block}`]: fields.map(({ name }) => name).join(separator),
  [`strMpdata${block}`]: fields.map(({ value }) => value).join(separator),
})
