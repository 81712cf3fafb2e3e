import { namedOptions } from '@/designs/company/valueLists'
import { rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { timeOf } from '@/utils/dates'
import { cleanText, cut } from '@/utils/util'

/** A company that may need someone who sells. */
interface Company {
  /** Name, industry and address. */
  qymc?: string
  schy?: string
  qydz?: string
  /** Registered capital, and the day of the founding. */
  zczb?: string
  clrq?: string
  /** Legal representative. */
  fddbr?: string
  /** The phone, whole and as it shows at first. */
  dh?: string
  dh2?: string
}

/** The industries by which companies can be filtered. */
export const GetSchyFv = async () =>
  namedOptions(rowsOf(await serviceCall<{ mc: string }[]>('GetSchyFv', loginFields())).map(({ mc }) => mc))

export const companyFilters = () => ({
  strSchy: '',
  strClnx: '',
  strWz: '',
  strYx: '',
  strGjz: '',
  strGjzlx: 'qymc',
})

export const GetFjlbListFv = (filters: Record<string, string>, PageNo: number) =>
  serviceCall<Company[]>('GetFjlbListFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

/** A company ready to be shown. */
export const companyRow = (company: Company) => ({
  name: cleanText(company.qymc),
  industry: cleanText(company.schy),
  address: cleanText(company.qydz),
  capital: cleanText(company.zczb) || '-',
  founded: timeOf(cleanText(company.clrq)),
  person: cut(cleanText(company.fddbr), 3, 3),
  phone: cleanText(company.dh),
  maskedPhone: cleanText(company.dh2),
  /** The user has asked to see the phone. */
  revealed: false,
})
