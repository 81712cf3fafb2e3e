import { type Person, signedInPerson } from '@/designs/company/departments'
import { usePage } from '@/framework/pages'
import { clockOf, clockText, dateText, dayOf, readTime, timeOf, today } from '@/utils/dates'
import { isOn } from '@/utils/flag'
import { cut, given } from '@/utils/util'
import { isDone, type Plan, type PlanTab } from './plans'

/** What both forms of a plan fill in. */
export const newPlan = () => ({
  date: today(),
  /** Hour and minute, each of two digits. */
  sreSj1: '08',
  sreSj2: '00',
  /** "1" = comes again every `strGgsz` `strGgdw`. */
  sfzqrc: '0',
  strGgsz: '0',
  strGgdw: '天',
  employee: signedInPerson(),
  strNr: '',
  /** "1" = done. */
  strSfwc: '0',
  /** Start and end as stored, where the end is the later one; and the count of a plan that repeats already. */
  span: undefined as { start: Date; end: Date } | undefined,
  storedCount: undefined as string | undefined,
})
export type PlanDraft = ReturnType<typeof newPlan>

/** A plan as it is changed; of a repeating one on the `day` that the user has seen in a list by day. */
export function storedPlan(sent: Plan, tab: PlanTab, day = ''): PlanDraft {
  const plan = given(sent)
  const { kssj, jssj, jgsz = '', djmdbh = '', djbmmc = '', djrbh = '' } = plan
  const [start, end] = [kssj, jssj].map(time => readTime(timeOf(time)))
  const repeats = isOn(plan.sfzqrc)
  const date = (repeats && day) || dayOf(kssj)
  const employee: Person = { bmbh: djmdbh, bmmc: djbmmc, ygbh: djrbh, ygxm: cut(plan.djrmc, 14) }
  return {
    date,
    sreSj1: clockOf(kssj).slice(0, 2),
    sreSj2: clockOf(kssj).slice(3),
    sfzqrc: repeats ? '1' : '0',
    strGgsz: jgsz,
    strGgdw: plan.jgdw ?? '',
    employee,
    strNr: sent.nr ?? '',
    strSfwc: isDone(plan, tab, date) ? '1' : '0',
    span: start && end && end > start ? { start, end } : undefined,
    storedCount: repeats ? jgsz : undefined,
  }
}

/** Why a plan can't be saved. */
export function planFault(plan: PlanDraft) {
  const { date, sreSj1, sreSj2, sfzqrc, strGgsz, strGgdw, storedCount, strNr } = plan
  if (!date) return '请选择日程日期'
  if (!sreSj1) return '请选择时'
  if (!sreSj2) return '请选择分钟'
  if (sfzqrc === '1' && strGgsz !== storedCount) {
    if (!/^0*[1-9]\d*$/.test(strGgsz)) return '请输入执行间隔'
    if (!strGgdw) return '请选择间隔周期'
  }
  if (!strNr) return '请输入日程内容'
}

/** What requests say of a plan. A later end moves with the start. */
export function planFields(plan: PlanDraft) {
  const { date, sreSj1, sreSj2, sfzqrc, strGgsz, strGgdw, employee, strNr, strSfwc, span } = plan
  const strKssj = `${date} ${sreSj1}:${sreSj2}`
  const end = span && new Date(Number(readTime(strKssj)) + Number(span.end) - Number(span.start))
  return {
    strSfwc,
    strKssj,
    strJssj: end ? `${dateText(end)} ${clockText(end).slice(0, 5)}` : strKssj,
    strBmbh: employee.bmbh,
    stYgbh: employee.ygbh,
    strNr,
    sfzqrc,
    strGgsz,
    strGgdw,
  }
}

/**
 * Says that a plan is new or has changed: to the list below, with the tab that it was left at, and to the two pages under
 * it, among them the home page, which counts plans.
 */
export function usePlanChanged() {
  const page = usePage()
  const { currentTab } = page.query
  return () => {
    page.tellBelow({ onloadsx: 1, currentTab })
    page.tellBelow({ onloadsx: 1 }, 2)
    page.tellBelow({ onloadsx: 1 }, 3)
  }
}
