/*
 * The fields that a company sets up for its forms: how replies describe them, what the first rows hold in
 * them, and how a save sends their values.
 */
import type { Company } from './company.ts'
import { day } from './dates.ts'
import { Misuse } from './operations.ts'
import type { Estate } from './subjects/places.ts'
import { departmentName, type Employee } from './subjects/staff.ts'

export interface Field {
  /** What the form calls the field, and the name under which a row holds its value. */
  label: string
  name: string
  /** The kind of input; of a link it is the name of the form whose records can be chosen. */
  txfs: string
  /** "1" = required. */
  sfbt: string
  dw: string
  mrz: string
  /** The value list that it offers. */
  csxzmc: string
  /** The range that it offers, such as "50~200~10". */
  xzcs: string
  /** The options that it offers itself; with `several` more than one can be chosen. */
  options: string[]
  several: boolean
  /** The form whose records it links to. */
  nbdid: string
  /** "1" = its value is compared with that of other records while it is entered. */
  sfpc: string
  /** "1" = it may be changed by those who may change a record only in part. */
  sfxg: string
  /** What the automatic numbers of the field begin with; `typed` ones can be changed. */
  numbered?: { prefix: string; typed?: true }
  /** What rows hold at first, in turn. */
  examples: string[]
}

type More = Partial<Omit<Field, 'options' | 'examples'>> & { options?: string; examples?: string }

/** A field; `options` and `examples` are separated by blanks. */
export const field = (label: string, name: string, txfs: string, more: More = {}): Field => ({
  label,
  name,
  txfs,
  sfbt: '0',
  dw: '',
  mrz: '',
  csxzmc: '',
  xzcs: '',
  several: false,
  nbdid: '',
  sfpc: '0',
  sfxg: '0',
  ...more,
  options: more.options?.split(' ') ?? [],
  examples: more.examples?.split(' ') ?? [],
})

const longTexts = ['大文本', '富文本']
const regionLevels = ['', '省份', '城市', '区县', '片区']

const common = (field: Field, i: number) => ({
  id: String(i + 1),
  pxbh: String(i + 1),
  txfs: field.txfs,
  kdl: longTexts.includes(field.txfs) ? 'width_textarea' : field.several ? 'width_check_k' : 'width_input_k',
  csxzmc: field.csxzmc,
  dw: field.dw,
  sfbt: field.sfbt,
  sfqt: field.nbdid ? '1' : '0',
  strDefaultSf: field.txfs === '区县' ? '浙江省' : '',
  strDefaultCs: field.txfs.startsWith('区县') ? '杭州市' : '',
})

const choices = (field: Field) => ({
  nbdid: field.nbdid,
  mrz: field.mrz || null,
  xzcs: field.xzcs || (field.options.length ? '1' : null),
  selectxx: field.options.map(option => `${option},`).join(''),
  sfcslx: regionLevels.includes(field.txfs) ? String(regionLevels.indexOf(field.txfs)) : '',
})

/** The main block of the customer and contact forms, as replies describe it. */
export const mainBlock = (fields: Field[]) =>
  described(fields, (field, i) => ({
    ...common(field, i),
    ...choices(field),
    xmmc: field.label,
    zdmc: field.name,
    zdbs: '',
    btxts: field.label,
    lrlx: '1',
    ysl: '',
    sfhh: '0',
    sfxs: '1',
  }))

/** Their supplementary block. */
export const supplementaryBlock = (fields: Field[]) =>
  described(fields, (field, i) => ({
    ...common(field, i),
    zdmc: field.label,
    zdbs: field.name,
    btxts: field.label,
    lrlx: '2',
    sfhh: '0',
  }))

/** The fields of a form of records, whose labels are their names. */
export const singleBlock = (fields: Field[]) =>
  described(fields, (field, i) => ({
    ...common(field, i),
    ...choices(field),
    zdmc: field.name,
    gllx: '填写项',
    sfhz: '0',
    sfpc: field.sfpc,
  }))

/** No fields come as an empty text. */
const described = (fields: Field[], describe: (field: Field, i: number) => object) =>
  fields.length ? fields.map(describe) : ''

export const turn = <Value>(values: Value[], i: number) => values[i % values.length]!

interface Sample {
  row: number
  /** Where the row's places lie, and another estate. */
  estate: Estate
  other: Estate
  person: Employee
  company: Company
}

const each = (...names: string[]) => [...new Set(names)].map(name => `${name};`).join('')

const samples: Record<string, (sample: Sample) => string> = {
  省份: ({ estate }) => estate.sf,
  城市: ({ estate }) => estate.cs,
  区县: ({ estate }) => estate.qx,
  片区: ({ estate }) => estate.pq,
  小区选择: ({ estate }) => estate.xqmc,
  栋座选择: ({ row }) => `${(row % 6) + 1}幢`,
  单元选择: ({ row }) => `${(row % 2) + 1}单元`,
  房号选择: ({ row }) => `${(row % 6) + 1}02`,
  小区多选: ({ estate, other }) => `${estate.xqmc};${other.xqmc}`,
  区县多选: ({ estate, other }) => each(estate.qx, other.qx),
  片区多选: ({ estate, other }) => each(estate.pq, other.pq),
  部门名称: ({ company, person }) => departmentName(company, person.bmbh),
  员工名称: ({ person }) => person.ygxm,
  选择是否: ({ row }) => turn(['是', '否'], row),
  选择有无: ({ row }) => turn(['有', '无'], row),
  日期: ({ row }) => day(-row * 11 - 20),
}

/** A believable value for each field; the places of one row belong together. */
export function exampleValues(company: Company, fields: Field[], row: number): Record<string, string> {
  const [estate, other] = [turn(company.estates, row * 5), turn(company.estates, row * 5 + 7)]
  const sample = { row, estate, other, company, person: turn(company.employees, row * 3) }
  const values: Record<string, string> = {}
  for (const [i, { name, txfs, options, several, csxzmc, examples }] of fields.entries()) {
    const choice = csxzmc ? company.valueLists[csxzmc]! : options
    if (name === '地址') values[name] = estate.dz
    else if (examples.length) values[name] = turn(examples, row + i)
    else if (!choice.length) values[name] = samples[txfs]?.(sample) ?? ''
    else if (several || txfs === '多选录入') values[name] = [row, row + 1].map(k => turn(choice, k)).join(';')
    else values[name] = turn(choice, row + i)
  }
  return values
}

/**
 * The values that a save sends by field name. Names and values come in chunks of ten, each after the first
 * beginning with the separator; `part` is "" for the main block and "bc" for the supplementary one.
 */
export function sentValues(
  sent: Record<string, string>,
  part: '' | 'bc',
  chunks: number,
  fields: Field[],
): Record<string, string> {
  const whole = (key: string) =>
    Array.from({ length: chunks }, (_, i) => sent[`${key}${part}${i}`] ?? '').join('')
  return pairs(whole('strMparameter'), whole('strMpdata'), fields)
}

/** The values by field name, of the names and values as they were joined. */
export function pairs(names: string, values: string, fields: Pick<Field, 'name'>[]): Record<string, string> {
  if (!names) return {}
  const [keys, texts] = [names.split(',@,'), values.split(',@,')]
  if (keys.length !== texts.length)
    throw new Misuse(`The save has ${keys.length} field names but ${texts.length} values`)
  const unknown = keys.find(key => !fields.some(field => field.name === key))
  if (unknown !== undefined) throw new Misuse(`The form has no field "${unknown}"`)
  return Object.fromEntries(keys.map((key, i) => [key, texts[i]!]))
}

/** Where a row holds the id of the record or customer that a field links to. */
export const linkId = (name: string) => `${name}id`

export const isLink = (field: Field) => !!field.nbdid || field.txfs === '客户选择'

/**
 * Writes sent values into a row. A link arrives as its text, "&" and the id; without an id the stored one stays
 * as long as the text does.
 */
export function writeValues(
  row: Record<string, string>,
  values: Record<string, string>,
  fields: Field[],
  linksCarryIds = true,
) {
  for (const [name, value] of Object.entries(values)) {
    if (!isLink(fields.find(field => field.name === name)!)) {
      row[name] = value
      continue
    }
    const end = linksCarryIds ? value.lastIndexOf('&') : value.length
    if (value && end < 0)
      throw new Misuse(`"${name}" links to a record, its value must end in "&" and the id`)
    const [text, id] = [value.slice(0, Math.max(end, 0)), value.slice(end + 1)]
    if (id || text !== row[name]) row[linkId(name)] = id
    row[name] = text
  }
}

/** The names of all chunks of a save, for the operation that takes them. */
export const chunkNames = <Part extends '' | 'bc'>(part: Part, chunks: number) =>
  Array.from({ length: chunks }, (_, i) => [`strMparameter${part}${i}`, `strMpdata${part}${i}`]).flat() as (
    `strMparameter${Part}${number}` | `strMpdata${Part}${number}`
  )[]
