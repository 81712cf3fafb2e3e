import { globalData } from '@/globalData'
import type { FieldSettings } from './fieldSettings'

/**
 * One field of a form that the company configures, and the value that the user builds in it. Forms have up to two
 * blocks, whose settings come under different names; a row always carries those of the main block.
 */
export interface FormRow {
  /** Label; the field's name in records and requests; its number of the settings. */
  xmmc: string
  zdmc: string
  id: string
  /** Kind of input. For a record of another form (`sfqt` "1") it is that form's name, and `nbdid` its id. */
  txfs: string
  sfqt: string
  nbdid: string
  /** "1": must be filled. Prompt, and unit shown behind the value. */
  sfbt: string
  btxts: string
  dw: string
  /** Layout class; "_check_" in it lets a text field take several of its options. */
  kdl: string
  /** Name of the value list that the option pickers load. */
  csxzmc: string
  /** Source of fixed options, for ranges their definition; and the options. */
  xzcs: string
  selectlist: string[]
  /** Level of a region field: 1 province, 2 city, 3 district, 4 area; and the province and city it starts from. */
  sfcslx: string
  strDefaultSf: string
  strDefaultCs: string
  /** The value. Of a chosen record it is the text; its id stands in the two fields below. */
  khvalue: string
  valuefloatint: string
  gldxid: string
  /** What the company has set up, for what only some forms know. */
  settings: FieldSettings
}

/**
 * The rows that the forms share with the picker pages: a form publishes the block whose row is to be filled before it
 * opens a picker, and the picker writes into that very row.
 */
export const rowArrays = {
  khxxadd: ['khxxLrList2', 'khxxBcList2'],
  khxxadd2: ['khxxLrList2', 'khxxBcList2'],
  lxradd: ['lxrLrList2', 'lxrBcList2'],
  znjladd: ['LrList2'],
  wdsqadd: ['SqLrList2'],
  znjlgjadd: ['GjLrList2'],
} as const

/** Which form opened a picker, as far as it fills rows. */
export type RowOpener = keyof typeof rowArrays
type RowArray = (typeof rowArrays)[RowOpener][number]

/** Which row a picker was opened for, as it stands in its query and in its answer. */
interface RowPlace {
  strYmlx?: string
  /** "1" the main block, "2" the supplementary one; forms with a single block leave it out. */
  listlx?: string
  preid?: string
}

/** Where the block is published that a picker was opened for; undefined when no form goes by that name. */
export function rowArrayOf({ strYmlx = '', listlx }: RowPlace): RowArray | undefined {
  const blocks: readonly RowArray[] = rowArrays[strYmlx as RowOpener] ?? []
  return blocks.length > 1 ? blocks[Number(listlx || 1) - 1] : blocks[0]
}

export function publishedRows(place: RowPlace): FormRow[] | undefined {
  const array = rowArrayOf(place)
  return array && globalData[array]
}

/** The row that a picker was opened for. */
export const publishedRow = (place: RowPlace): FormRow | undefined =>
  place.preid ? publishedRows(place)?.[Number(place.preid)] : undefined
