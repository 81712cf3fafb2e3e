import { FieldValuePacking } from '@/designs/configured-form/FieldValuePacking'
import { recordFilters } from '@/designs/records/recordFilters'
import { type FormRecord, recordRow, shownTexts } from '@/designs/records/records'
import { fileHostCall, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { firstOfMonth, today } from '@/utils/dates'
import { GetStrData, GetStrDataZH, given } from '@/utils/util'

/** A record as the lists of its form tell it. */
export interface ListedRecord extends FormRecord {
  /** "1": its form's records can stand on the company's site; this one does; and since when. */
  wzsjsfxs?: string
  sfsj?: string
  wzsj?: string
}

/** A record as the form's main list gets it. */
export interface Znjl extends ListedRecord {
  /** "True": some fields are confidential; the user may see them. Their names, each between ";". */
  bHaveBm?: string
  bCkbm?: string
  strmgbmcs?: string
  /** The fields that carry a mark, and the marks' colours (1 red, else green). */
  Sjzdstr?: string
  Sjzdstr2?: string
  /** Tags and the numbers of their colours. */
  znjlbq?: string
  znjlbqCount?: string
  /** "1": one of the user's favourites. */
  sfsc?: string
  /** "True": the records belong to pools. This one's (0 private, 1 public), and the days until that changes. */
  bGsp?: string
  gp?: string
  syts?: string
}

/** The fields that a list shows, with the colours of their marks. */
function markedFields(record: Znjl) {
  const { bHaveBm, bCkbm, strmgbmcs = '' } = record
  const hidden = bHaveBm === 'True' && bCkbm !== 'True' ? strmgbmcs.split(';') : []
  const concealed = hidden.filter(name => record[name] !== undefined).map(name => [name, '***'])
  const marked = GetStrData(record.Sjzdstr).split(';')
  const colours = GetStrData(record.Sjzdstr2).split(';')
  return shownTexts({ ...record, ...Object.fromEntries(concealed) }, record.xcxlbxsx).map(
    ({ name, text }) => ({
      text,
      mark: marked.includes(name) ? (colours[marked.indexOf(name)] === '1' ? 'red' : 'green') : undefined,
    }),
  )
}

/** The tags with their colours, then the user's own mark. */
function tagsOf({ znjlbq, znjlbqCount, sfsc }: Znjl) {
  const colours = GetStrDataZH(znjlbqCount).split(',')
  const tags = GetStrDataZH(znjlbq)
    .split(',')
    .map((text, place) => ({ text, colour: colours[place] }))
  return [...tags, { text: sfsc === '1' ? '藏' : '' }].filter(({ text }) => text)
}

function poolOf({ bGsp, gp = '', syts }: Znjl) {
  if (bGsp !== 'True') return
  const days = syts ? `(${syts}天)` : ''
  const pools: Record<string, { name: string; colour: string }> = {
    0: { name: `私盘${days}`, colour: '#f96555' },
    1: { name: `公盘${days}`, colour: '#1989fa' },
  }
  return pools[gp] ?? { name: '淘宝池', colour: '#888' }
}

/** A record ready to be shown in the main list of its form. */
export function znjlRow(sent: Znjl) {
  const record = given(sent)
  return {
    ...record,
    ...recordRow(record, record.xcxlbxsx),
    fields: markedFields(record),
    tags: tagsOf(record),
    pool: poolOf(record),
  }
}

/** The same for the lists of records that belong or are suited to another one. */
export function listedRow(sent: ListedRecord) {
  const record = given(sent)
  return { ...record, ...recordRow(record, record.xcxlbxsx, ' | ') }
}

/** The filters of a form's main list as they stand when it opens, named as the request names them. */
export const listFilters = () => ({
  ...recordFilters,
  strBmlx: 'djrbh',
  strKssj: firstOfMonth(),
  strJssj: today(),
  ...moreFilters,
})

export const moreFilters = {
  /** A record that the wanted ones are linked to. */
  strBdbh: '',
  strBdlb: '',
  /** Keywords in several fields. */
  ...FieldValuePacking([], 4),
  /** On the company's site (1) or not (0); with these tags. */
  strSfsj: '',
  strBq: '',
  /** The condition that the list begins with: field, relation and values. */
  strLbmrxstjzd: '',
  strLbmrxstjzdgx: '',
  strLbmrxstjzdzjh: '',
  /** Ranges: fields, lowest and highest numbers. */
  strSzss: '',
  strMinsz: '',
  strMaxsz: '',
  /** A further condition and the values wanted in it. */
  strQttj: '',
  strQttjvalue: '',
  /** A kind of information, and whether the wanted records have it. */
  strGlxx: '关联信息',
  strGlyw: '不限',
  /** Provinces, cities, districts and areas. */
  strSf: '',
  strCs: '',
  strQx: '',
  strPq: '',
}

type ListFilters = ReturnType<typeof listFilters>

/** One page of a form's records. `strPcid` is what `value2` of the replies before it said. */
export function GetznjllistFv_V6(strBdid: string, filters: ListFilters, strPcid: string, PageNo: number) {
  const sent = Object.keys(listFilters()).map(name => [name, filters[name as keyof ListFilters]])
  return serviceCall<Znjl[], { value2: string }>('GetznjllistFv_V6', {
    ...loginFields(),
    strBdid,
    ...Object.fromEntries(sent),
    strPcid,
    PageNo,
    PageSize: 10,
  })
}

/** One page of the records that were entered under another object; its filters stay empty there. */
export const GetznjllistFv_V1 = (strBdid: string, strBdbh: string, PageNo: number) =>
  serviceCall<ListedRecord[]>('GetznjllistFv_V1', {
    ...loginFields(),
    strBdid,
    strBdbh,
    ...recordFilters,
    PageNo,
    PageSize: 10,
  })

/** One page of the records of form `strPpbdid` that suit a record; `ppd` says how well, in percent. */
export const GetznpplistFv = (strBdid: string, strJlid: string, strPpbdid: string, PageNo: number) =>
  serviceCall<(ListedRecord & { ppd?: string })[]>('GetznpplistFv', {
    ...loginFields(),
    strBdid,
    strJlid,
    strPpbdid,
    PageNo,
    PageSize: 10,
  })

export const DeleteZnjlByIdFv = (strBdbh: string | undefined, strBdid: string, strBdmc: string) =>
  fileHostCall('DeleteZnjlByIdFv', { ...loginFields(), strBdbh, strBdlb: '14', strBdid, strBdmc })
