import type { FormRow } from './formRows'
import { controlOf, type InputKinds, noPlaces } from './inputKinds'

type Text = string | null
type Flag = string | number | null

/**
 * A field of a form as the company has set it up; `FormRow` says what each setting means. Supplementary blocks use
 * other names: there `zdmc` is the label, and `zdbs` the name in records and requests.
 */
export interface FieldSettings {
  id?: Flag
  xmmc?: string
  zdmc: string
  zdbs?: string
  txfs: string
  sfqt?: Flag
  nbdid?: Flag
  sfbt?: Flag
  btxts?: Text
  dw?: Text
  kdl?: Text
  csxzmc?: Text
  xzcs?: Text
  /** The options, joined with ",". */
  selectxx?: Text
  sfcslx?: Flag
  strDefaultSf?: Text
  strDefaultCs?: Text
  /** Default value. */
  mrz?: Text
}

/** A stored record: the values of the form's fields, by name. */
export type StoredRecord = Record<string, unknown>

const text = (value: unknown) => String(value ?? '')

function mainRow(field: FieldSettings): FormRow {
  const options = text(field.selectxx).replace(/,$/, '')
  return {
    xmmc: text(field.xmmc ?? field.zdmc),
    zdmc: field.zdmc,
    id: text(field.id),
    txfs: field.txfs,
    sfqt: text(field.sfqt),
    nbdid: text(field.nbdid),
    sfbt: text(field.sfbt),
    btxts: text(field.btxts ?? field.zdmc),
    dw: text(field.dw),
    kdl: text(field.kdl),
    csxzmc: text(field.csxzmc),
    xzcs: text(field.xzcs),
    selectlist: options ? options.split(',') : [],
    sfcslx: text(field.sfcslx),
    strDefaultSf: text(field.strDefaultSf),
    strDefaultCs: text(field.strDefaultCs),
    khvalue: '',
    valuefloatint: '',
    gldxid: '',
  }
}

/** Supplementary fields have no options, ranges, linked records or defaults, whatever their settings say. */
const supplementaryRow = (field: FieldSettings) =>
  mainRow({
    ...field,
    xmmc: field.zdmc,
    zdmc: field.zdbs ?? field.zdmc,
    xzcs: '',
    selectxx: '',
    sfcslx: '',
    sfqt: '',
    nbdid: '',
  })

function storedValue(record: StoredRecord, name: string, { sfqt, txfs }: FieldSettings) {
  const value = text(record[name])
  if (text(sfqt) === '1' && ['编号为空', '对象已删除'].includes(value.trim())) return ''
  return txfs === '日期' ? value.slice(0, 10) : value
}

/**
 * The rows of a form, the main block first, and the places that it starts with: from a record, else from the defaults,
 * unless the form has none.
 */
export function startForm(
  settings: FieldSettings[][],
  from: { record?: StoredRecord; kinds?: InputKinds; defaults?: boolean } = {},
) {
  const { record, kinds, defaults = true } = from
  const places = { ...noPlaces }
  const offered = new Set(settings.flat().map(({ txfs }) => txfs))

  const blocks = settings.map((fields, block) =>
    fields.map(field => {
      const row = block ? supplementaryRow(field) : mainRow(field)
      if (record) row.khvalue = storedValue(record, row.zdmc, field)
      else if (defaults && !block) row.khvalue = text(field.mrz)

      const control = controlOf(row, kinds)
      const place = control.by === 'picker' && (control.place ?? control.copy)
      if (place && row.khvalue) places[place] = row.khvalue

      // What a record holds stays as it is; there the defaults only help to choose the district.
      if (row.txfs === '区县' && (record || defaults)) {
        if (!record || !offered.has('省份')) places.strSf = row.strDefaultSf || places.strSf
        if (!record || !offered.has('城市')) places.strCs = row.strDefaultCs || places.strCs
      }
      return row
    }),
  )
  return { blocks, places }
}
