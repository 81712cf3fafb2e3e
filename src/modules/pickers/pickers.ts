import { encipheredCall, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { GetTimeStr } from '@/utils/util'

/** A name out of a list of values or regions. */
export interface Named {
  mc: string
}

/** The values of a list that the company maintains. */
export const GetWycsByCsmc = (strsmc: string) =>
  serviceCall<Named[]>('GetWycsByCsmc', { lj: session.conn, strsmc, token: session.token })

/** The names of one region level (1 province, 2 city, 3 district, 4 area) within the chosen ones above it. */
export interface RegionQuestion {
  strLx: string
  strSf: string
  strCs: string
  strQx: string
}
export const GetSfxxFv = ({ strLx, strSf, strCs, strQx }: RegionQuestion) =>
  serviceCall<Named[]>('GetSfxxFv', { ...loginFields(), strLx, strSf, strCs, strQx })

/** The same within several regions, joined by ";". */
export const GetSfxxFv_V1 = ({ strLx, strSf, strCs, strQx }: RegionQuestion) =>
  serviceCall<Named[]>('GetSfxxFv_V1', { ...loginFields(), strLx, strSf, strCs, strQx })

/** `strLx` 1: the districts of the city `strCs`; 2: the areas of the districts `strCs`. */
export const GetQxpqDoubleFv = (strLx: string, strCs: string) =>
  serviceCall<Named[]>('GetQxpqDoubleFv', { ...loginFields(), strLx, strCs })

/** Departments by `bmmc` (`strLx` 1), employees by `ygxm` (2), or departments with their employees (3). */
export const GetListBmygFv = <Row>(strLx: '1' | '2' | '3', strBmid: string) =>
  serviceCall<Row[]>('GetListBmygFv', { lj: session.conn, strLx, strBmid })

/** A district or area. */
export interface Region {
  id: string
  mc: string
}

/** An estate with its address; found by name, also with its district and area. */
export interface Estate {
  lpmc: string
  wydz: string
  qx?: string
  pq?: string
}

interface EstateQuestion {
  strQx?: string
  strQxid?: string
  strPq?: string
  strPqid?: string
  strXqmc?: string
}

/** `strLx` 1 districts, 2 the areas of a district, 3 the estates of an area, 4 the estates whose name matches. */
export const GetQxPqXqFv = <Row>(
  strLx: 1 | 2 | 3 | 4,
  { strQx = '', strQxid = '', strPq = '', strPqid = '', strXqmc = '' }: EstateQuestion = {},
) => serviceCall<Row[]>('GetQxPqXqFv', { ...loginFields(), strLx, strQx, strQxid, strPq, strPqid, strXqmc })

/** `strLx` 1 the buildings of an estate, 2 the units of a building, 3 the rooms of a unit. */
export const GetDzDyFhFv = (strLx: string, strXqmc: string, strDzmc: string, strDymc: string) =>
  serviceCall<{ dzmc?: string; dymc?: string; fh?: string }[]>('GetDzDyFhFv', {
    ...loginFields(),
    strLx,
    strXqmc,
    strDzmc,
    strDymc,
    strFh: '',
  })

const customerFields = [
  ...(['id', 'khbh', 'khmc', 'zt', 'dj', 'ywlb', 'sf', 'cs', 'qx', 'pq'] as const),
  ...(['djbmmc', 'djrmc', 'whbmmc', 'whrmc'] as const),
]

/**
 * A customer to choose: id, number, name, status, grade, business, province, city, district and area; department and
 * name of who registered it and of who looks after it.
 */
export type Customer = Record<(typeof customerFields)[number], string> & { strKhid: string }

/** One page of the customers that the user may see. The filters of other pages stay empty here. */
export const GetKhxxByKhlxztFv = (strGjz: string, PageNo: number) =>
  encipheredCall<Partial<Customer>[]>('GetKhxxByKhlxztFv', {
    lj: session.conn,
    strKhzt: '',
    strKhdj: '',
    strYwfl: '',
    strKhly: '',
    strKhlx: '',
    strGsgm: '',
    strLx: '',
    strGjz,
    strBmbh: session.dlbmbh,
    strYgbh: session.dlygbh,
    strtoken: session.token,
    PageNo,
    PageSize: 10,
  })

export const customerRow = (customer: Partial<Customer>): Customer => ({
  ...(Object.fromEntries(customerFields.map(field => [field, customer[field] ?? ''])) as Customer),
  strKhid: customer.id ?? '',
})

/** The fields of a form's records that a keyword is looked for in, its date fields, and its fields for employees. */
type SearchSetting = 'GetZnjlSearchFv' | 'GetZnjlSearchRqFv' | 'GetZnjlSearchYhFv'
export const searchSetting = (operation: SearchSetting, strBdid: string) =>
  serviceCall<{ zdmc: string }[]>(operation, { ...loginFields(), strBdid })

/** A record of a form that the company configures. Beside these it has a text for each of its form's fields. */
export interface FormRecord {
  /** Both are the record's id; rows of other origin may have only one of them. */
  id?: string
  jlid?: string
  /** What a form shows once the record is chosen, and the fields that it takes over, followed by ";". */
  xzxscs?: string
  xzldtr?: string
  /** The fields that a list shows, joined by ",". */
  xcxlbxsx2?: string
  /** Picture; department and name of who registered it; times of that and of the latest follow-up. */
  tp?: string
  djbmmc?: string
  djrmc?: string
  djsj?: string
  zjgjsj?: string
  [field: string]: unknown
}

export const recordFilters = {
  /** Keyword and the field that it is looked for in. */
  strGjz: '',
  strGjzlx: '',
  /** Which of a record's people, their department and number. */
  strBmlx: '',
  strBmbh: '',
  strYgbh: '',
  /** Review state: 0 under review, 1 reviewed, 2 refused. */
  strShzt: '',
  /** Kind of date and its range. */
  strRqlx: '',
  strKssj: '',
  strJssj: '',
}

/** One page of a form's records. `strBdbh`: a record to leave out; `strLy`: the page that asks, where that matters. */
export const GetznjlSelectlistFv_V2 = (
  strBdid: string,
  filters: typeof recordFilters,
  PageNo: number,
  { strBdbh = '', strLy = '' } = {},
) =>
  serviceCall<FormRecord[]>('GetznjlSelectlistFv_V2', {
    ...loginFields(),
    strBdid,
    ...filters,
    strBdbh,
    PageNo,
    PageSize: 10,
    strLy,
  })

export type RecordRow = FormRecord & { blz1: string; djsj: string; zjgjsj: string }

const markers = ['数字数字', '小数小数', '@@&&@@']

/** A record ready to be shown: its fields on one line, without the marks that some values carry. */
export function recordRow(record: FormRecord): RecordRow {
  const texts = (record.xcxlbxsx2 ?? '')
    .split(',')
    .map(field => markers.reduce((text, marker) => text.replace(marker, ''), String(record[field] ?? '')))
  return {
    ...record,
    blz1: texts.filter(Boolean).join(' '),
    djsj: GetTimeStr(record.djsj, 0, 19),
    zjgjsj: GetTimeStr(record.zjgjsj, 0, 19),
  }
}

/** The forms whose records can be linked to those of form `strGlBdid`. */
export const GetznjlGldxBdidFv = (strGlBdid: string) =>
  serviceCall<{ myid: string; bdmc: string }[]>('GetznjlGldxBdidFv', { ...loginFields(), strGlBdid })
