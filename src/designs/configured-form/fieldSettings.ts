import { dayOf } from '@/utils/dates'
import { given, missingLinks } from '@/utils/util'
import type { FormRow } from './formRows'
import { controlOf, heldPlace, type InputKinds, noPlaces, shownPlace } from './inputKinds'

/**
 * A field of a form as the company has set it up; `FormRow` says what each setting means. Supplementary blocks use
 * other names: there `zdmc` is the label, and `zdbs` the name in records and requests.
 */
export interface FieldSettings {
  id?: string
  xmmc?: string
  zdmc: string
  zdbs?: string
  txfs?: string
  sfqt?: string
  nbdid?: string
  sfbt?: string
  btxts?: string
  dw?: string
  kdl?: string
  csxzmc?: string
  xzcs?: string
  /** The options, joined with ",". */
  selectxx?: string
  sfcslx?: string
  strDefaultSf?: string
  strDefaultCs?: string
  /** Default value. */
  mrz?: string
  /** "1": the value may not stand in another record; it may be changed by those who may change only a part. */
  sfpc?: string
  sfxg?: string
  /** Automatic numbers: the first one, "1" when it can't be typed, how many digits it has, what it begins with. */
  zzbhzdname?: string
  bhsfzd?: string
  bhqsgs?: string
  qz?: string

  /** What the record holds, where one reply brings that too. Without it the field is a new one. */
  value?: string
  /** The id of the linked record; each form knows it under one of these names. */
  valuefloatint?: string
  gldxid?: string
}

/** A stored record: the values of the form's fields, by name. */
export type StoredRecord = Record<string, unknown>

const text = (value: unknown) => String(value ?? '')

function mainRow(field: FieldSettings): FormRow {
  const { zdmc, xmmc = zdmc } = field
  const options = (field.selectxx ?? '').replace(/,$/, '')
  return {
    xmmc,
    zdmc,
    id: field.id ?? '',
    txfs: field.txfs ?? '',
    sfqt: field.sfqt ?? '',
    nbdid: field.nbdid ?? '',
    sfbt: field.sfbt ?? '',
    btxts: field.btxts || xmmc,
    dw: field.dw ?? '',
    kdl: field.kdl ?? '',
    csxzmc: field.csxzmc ?? '',
    xzcs: field.xzcs ?? '',
    selectlist: options ? options.split(',') : [],
    sfcslx: field.sfcslx ?? '',
    strDefaultSf: field.strDefaultSf ?? '',
    strDefaultCs: field.strDefaultCs ?? '',
    khvalue: '',
    valuefloatint: field.valuefloatint ?? '',
    gldxid: field.gldxid ?? '',
    settings: field,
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

/** What a record holds in a field, as the form shows it. */
function shownValue(value: string, { sfqt, txfs }: FieldSettings) {
  const isLink = sfqt === '1' || txfs?.includes('客户选择')
  if (isLink && missingLinks.includes(value.trim())) return ''
  return txfs === '日期' ? dayOf(value) : value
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
    fields.map(({ value, ...sent }) => {
      // A unit, a prompt or a default may be missing in words. What a record holds stays as it is.
      const field: FieldSettings = { ...given(sent), value }
      const row = block ? supplementaryRow(field) : mainRow(field)
      const stored = record ? text(record[row.zdmc]) : field.value
      if (stored !== undefined) row.khvalue = shownValue(stored, field)
      else if (defaults && !block) row.khvalue = field.mrz ?? ''

      const place = heldPlace(controlOf(row, kinds))
      if (place && row.khvalue) places[place] = row.khvalue

      // What a record holds stays as it is; there the defaults only help to choose the district.
      const isNew = stored === undefined
      if (row.txfs === '区县' && (!isNew || defaults)) {
        if (isNew || !offered.has('省份')) places.strSf = row.strDefaultSf || places.strSf
        if (isNew || !offered.has('城市')) places.strCs = row.strDefaultCs || places.strCs
      }
      return row
    }),
  )
  // In a new one all fields of a place show the same.
  for (const row of blocks.flat()) {
    const place = shownPlace(controlOf(row, kinds))
    if (place && !record && row.settings.value === undefined) row.khvalue = places[place]
  }
  return { blocks, places }
}
