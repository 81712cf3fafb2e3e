import { recordRight } from '@/designs/page/rightCheck'
import type { FormRecord } from '@/designs/records/records'
import { fileHostCall, type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { dayOf, isBefore, timeOf, today } from '@/utils/dates'
import { given } from '@/utils/util'
import type { LinkedCustomer } from './linkedRows'
import type { FileRow, PictureRow } from './media'

/** A target that the company has set for an employee over a period. Flags are "1" or "0". */
interface Assessment {
  /** Its name and that of its template. */
  lhmc?: string
  mbmc?: string
  /** What is counted ("直接汇报": nothing, there is only the employee's word), and among what. */
  lhxm?: string
  strfwms?: string
  tjfw?: string
  /** Target, unit, and what the target is for. */
  khmb?: string
  dw?: string
  strkhlx?: string
  ksrq?: string
  jsrq?: string
  /** Whose target it is: numbers and names of employee and department, and the photo. */
  khrbh?: string
  khrmc?: string
  khbmbh?: string
  khbmmc?: string
  khrzstp?: string
  /** "0" not reported, "1" met, "2" missed; the value and the text of the report, and when. */
  hbzt?: string
  khhbz?: string
  khqkhb?: string
  khhbsj?: string
  /** What the service has counted itself, in four parts joined by ";", unless `sfzdtj` is "0". */
  zdtj?: string
  sfzdtj?: string
  /** The stars of its review, "0" to "5", and the review. Without one there is no text here, not even "0". */
  lhwcpx?: string
  dpnr?: string
}

/** One in the list. */
export interface ListedAssessment extends Assessment {
  id: string
  /** In percent. */
  fwcd?: string
  /** "True" = the user may report it. */
  fclqx?: string
}

/** One with all that belongs to it. */
export interface WholeAssessment extends Assessment {
  /** The customers and records that its report is about. */
  khlist?: LinkedCustomer[]
  bdlist?: FormRecord[]
  /** Its pictures and files. */
  tplist?: PictureRow[]
  wjlist?: FileRow[]
}

/** The filters of the list as they stand when it opens. */
export const assessmentFilters = () => ({
  /** Kind of date ("dqhb" due now, "ksrq" first day, "jsrq" last day, "cjsj" entry, "dpsj" review) and range. */
  strRqlx: '',
  strKssj: '',
  strJssj: '',
  /** Which of its people ("kh" whose target it is, "dp" who reviewed it), their department and number. */
  strBmlx: 'kh',
  strBmbh: '',
  strYgbh: '',
  /** Keyword and searched field. */
  strGjz: '',
  strGjzlx: 'mbmc',
  /** State of the report, "3" = the period is over without one. */
  strSfhb: '',
  /** Among what is counted. */
  strTjfw: '',
})

/** One page of the assessments that the user may see; `je` counts all that the filters find, by their states. */
export const GetLhxxListFv = (filters: ReturnType<typeof assessmentFilters>, PageNo: number) =>
  serviceCall<ListedAssessment[], { je: string }>('GetLhxxListFv', {
    ...loginFields(),
    ...filters,
    PageNo,
    PageSize: 10,
  })

export const readOne =
  <Row>(operation: string) =>
  (strLhid: string) =>
    serviceCall<Row[]>(operation, { ...loginFields(), strLhid })

/** The review of one. */
export const GetLhxxSByIdFv = readOne<Pick<Assessment, 'lhwcpx' | 'dpnr'>>('GetLhxxSByIdFv')

/** `Czlx` 1 reports, 2 reviews, 3 deletes the assessment `strId`; what isn't given goes empty. */
export function ModifyLhjlFv(Czlx: 1 | 2 | 3, strId: string, fields: RequestFields = {}) {
  const call = Czlx === 3 ? fileHostCall : serviceCall
  return call('ModifyLhjlFv', {
    ...loginFields(),
    Czlx,
    strBdlb: '31',
    strBdbh: '',
    strId,
    strHbzt: '',
    strKhhbz: '',
    strKhqkhb: '',
    strLhwcpx: '',
    strDpnr: '',
    ...fields,
  })
}

/** May the user do this with an assessment of this employee? */
export const assessmentRight = (action: string, { khbmbh = '', khrbh = '' }: Assessment) =>
  recordRight('我的量化', action, { bmbh: khbmbh, ygbh: khrbh })

/** One that ends today can still be reported. */
function stateOf({ hbzt = '', jsrq }: Assessment) {
  if (hbzt === '0') return isBefore(dayOf(jsrq), today()) ? '已过期' : '未汇报'
  return { 1: '已达标', 2: '未达标' }[hbzt] ?? ''
}

/** What the service has counted; of its parts only the first and the last are meant for people. */
function countOf({ zdtj, sfzdtj }: Assessment) {
  if (!zdtj) return { label: sfzdtj === '0' ? '-' : '0' }
  const [label = '', , , value = ''] = zdtj.replace(/\s/g, '').split(';')
  return { label, value }
}

/** An assessment with the texts that all pages make of it. */
export function shownAssessment<One extends Assessment>(sent: One) {
  const one = given(sent)
  const { lhmc = '', lhxm = '', strfwms = '', khmb = '', dw = '', strkhlx = '' } = one
  const [start, end] = [dayOf(one.ksrq), dayOf(one.jsrq)]
  const oneDay = start === end
  const period = start && end && (oneDay ? start : `${start} 至 ${end}`)
  const counted = lhxm === '直接汇报' ? lhmc : `${strfwms} ${lhxm}`
  return {
    ...one,
    state: stateOf(one),
    target: khmb + dw + (strkhlx && `/${strkhlx}`),
    period,
    /** What counts for the target. */
    condition: period && `${period}${oneDay ? '' : '期间'} 的 ${counted}`,
    count: countOf(one),
    khhbsj: timeOf(one.khhbsj),
  }
}
export type AssessmentRow = ReturnType<typeof shownAssessment<ListedAssessment>>
