import type { LatestFollowUp } from '@/designs/detail/latestFollowUps'
import { allRows, answered, type Reply, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { given } from '@/utils/util'

/** A company in the service's directory of registered enterprises. */
export interface Enterprise {
  id: string
  /** District, name and legal representative. */
  qx?: string
  qymc?: string
  fddbr?: string
  /** Phone, and the one that is shown in its place. */
  dh?: string
  dh2?: string
  /** When it was founded, its industry and registered capital. */
  clrq?: string
  schy?: string
  zczb?: string
}

/** The same with what only its own page shows. */
interface EnterpriseDetail extends Enterprise {
  qydz?: string
  qylx?: string
  yx?: string
  wz?: string
  /** Organisation code, registration number and tax number. */
  zzjgdm?: string
  zch?: string
  nsrsbh?: string
}

export const enterpriseFilters = () => ({
  /** City and area. */
  strSzcs: '',
  strPq: '',
  /** Code of the age, and industry. */
  strClnx: '',
  strSchy: '',
  /** Has an e-mail address, a website: "1" or "0". */
  strYwyx: '',
  strYwwz: '',
  /** Least and most registered capital. */
  strZj1: '',
  strZj2: '',
  strGjz: '',
  strGjzlx: 'qymc',
})

export const GetQymcListFv = (filters: ReturnType<typeof enterpriseFilters>, PageNo: number) =>
  serviceCall<Enterprise[]>('GetQymcListFv', {
    ...loginFields(),
    ...filters,
    PageNo,
    PageSize: 10,
    strDbid: session.dbid,
  })

interface Area {
  mc2: string
}
const areaNames = (value?: Area[]) => rowsOf({ value }).map(({ mc2 }) => mc2)

/** What can be chosen from at first: the default city with its areas, and the industries. */
export async function GetQymcSearchFv() {
  const reply = await serviceCall<unknown, { value1: string; value3: Area[]; value4: { mc: string }[] }>(
    'GetQymcSearchFv',
    loginFields(),
  )
  const { code, message, value1: city = '', value3, value4 } = reply
  if (code !== '1000') return { code, message }
  const industries = rowsOf({ value: value4 }).map(({ mc }) => mc)
  return { code, message, value: { city, areas: areaNames(value3), industries } }
}

/** The cities whose names hold a text. */
export async function GetQymcCitySearchFv(strGjz: string): Promise<Reply<string[]>> {
  const reply = await serviceCall<{ mc: string }[]>('GetQymcCitySearchFv', { ...loginFields(), strGjz })
  return allRows(reply, ({ mc }) => mc)
}

/** The areas of a city. */
export async function GetQymcSearchPqFv(strSzcs: string): Promise<Reply<string[]>> {
  const reply = await serviceCall<Area[]>('GetQymcSearchPqFv', { ...loginFields(), strSzcs })
  return answered(reply, areaNames(reply.value))
}

export async function GetQymcXqFv(strId: string): Promise<Reply<EnterpriseDetail>> {
  const reply = await serviceCall<EnterpriseDetail[]>('GetQymcXqFv', { ...loginFields(), strId })
  return { ...reply, value: rowsOf(reply).map(given)[0] }
}

/** A company's phones and e-mail address. The service counts who asks for them, and may refuse. */
export const GetQymcCkDhFv = (strId: string) =>
  serviceCall<{ dh?: string; gddh?: string; yx?: string }[]>('GetQymcCkDhFv', {
    ...loginFields(),
    strId,
    strDbid: session.dbid,
  })

/** The latest three follow-ups on a company. */
export async function GetQymcGjxxByIdFv(strBdlb: string, strBdbh: string): Promise<Reply<LatestFollowUp[]>> {
  const fields = { ...loginFields(), strBdlb, strBdbh, PageNo: 1, PageSize: 3 }
  const reply = await serviceCall<LatestFollowUp[]>('GetQymcGjxxByIdFv', fields)
  return answered(reply, rowsOf(reply))
}
