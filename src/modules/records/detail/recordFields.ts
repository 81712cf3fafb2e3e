import { storedValue } from '@/designs/configured-form/storedValue'
import { isLongText, type ShownField, sizeOf } from '@/designs/detail/fields'
import { isOn } from '@/utils/flag'
import { cleanText } from '@/utils/util'
import type { RecordField } from './detail'

/** A field of a record ready to be shown. */
export interface ShownRecordField extends ShownField {
  unit: string
  /** Only some may see the value; the mark that reveals all such values stands at the first of them. */
  confidential: boolean
  reveals: boolean
  /** The value is a phone number; it can be called through the switchboard. */
  phone: boolean
  switched: boolean
  /** The customer that the record names. */
  customer: string
}

const phone = /^(1[3-9]\d{9}|([0+]\d{2,3}-)?0\d{2,3}-\d{7,8}(-\d{3,})?)$/

/** A text that was typed as HTML: tabs are narrow, and paragraphs stand one empty line apart. */
const plainParagraphs = (text: string) =>
  text.replace(/\t+/g, tabs => ' '.repeat(Math.ceil(tabs.length / 8))).replace(/\r?\n\s*/g, '\n\n')

const textOf = (field: RecordField) => cleanText(storedValue(field))

export function shownFields(fields: readonly RecordField[]): ShownRecordField[] {
  const filled = fields
    .filter(({ gllx }) => !gllx || gllx === '填写项')
    // An empty long text isn't shown.
    .filter(field => !isLongText(field) || textOf(field))
  const isConfidential = ({ sfyc }: RecordField) => String(sfyc) !== '0'
  const first = filled.find(isConfidential)

  return filled.map(field => {
    const { zdmc: label = '', dw, gldxnr, valuefloatint, Sfhtml } = field
    const text = textOf(field)
    const size = sizeOf(field, label, text)
    return {
      label,
      value: isOn(Sfhtml) ? plainParagraphs(text) : text,
      // A call through the switchboard needs a control of its own.
      size: size === 'half' && isOn(field.sfyyh) ? 'line' : size,
      unit: cleanText(dw),
      confidential: isConfidential(field),
      reveals: field === first && isOn(field.bckbm),
      phone: !gldxnr && phone.test(text),
      switched: isOn(field.sfyyh) && !!text,
      customer: label === '客户名称' && text && Number(valuefloatint) ? String(valuefloatint) : '',
    }
  })
}

/** The fields of a record read anew, which lack what only the first reply told about them. */
export const withRights = (fields: RecordField[], before: readonly RecordField[]) =>
  fields.map(field => {
    const { bckbm, sfyyh, Sfhtml } = before.find(({ zdmc }) => zdmc === field.zdmc) ?? {}
    return { bckbm, sfyyh, Sfhtml, ...field }
  })
