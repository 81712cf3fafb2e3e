import type { recordFilters } from '@/designs/records/recordFilters'
import type { FormRecord } from '@/designs/records/records'
import { encipheredCall, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { given } from '@/utils/util'

/** A name out of a list of values or regions. */
export interface Named {
  mc: string
}

/** The values of a list that the company maintains. */
export const GetWycsByCsmc = (strsmc: string) =>
  serviceCall<Named[]>('GetWycsByCsmc', { lj: session.conn, strsmc, token: session.token })

/** The roles that the company has defined. */
export const GetQXByCsmcFv = () => serviceCall<{ jsmc: string }[]>('GetQXByCsmcFv', { strLj: session.conn })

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

export interface ProvinceOrCity {
  ID: string
  mc: string
}

/** The provinces or, with the id of one, its cities. */
export const GetSfCityFv = (strSfid = '') =>
  serviceCall<ProvinceOrCity[]>('GetSfCityFv', { ...loginFields(), strSfid })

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
  wydz?: string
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
export const GetKhxxByKhlxztFv = ({ strGjz }: { strGjz: string }, PageNo: number) =>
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

export function customerRow(sent: Partial<Customer>): Customer {
  const customer = given(sent)
  return {
    ...(Object.fromEntries(customerFields.map(field => [field, customer[field] ?? ''])) as Customer),
    strKhid: customer.id ?? '',
  }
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

/** The forms whose records can be linked to those of form `strGlBdid`. */
export const GetznjlGldxBdidFv = (strGlBdid: string) =>
  serviceCall<{ myid: string; bdmc: string }[]>('GetznjlGldxBdidFv', { ...loginFields(), strGlBdid })
