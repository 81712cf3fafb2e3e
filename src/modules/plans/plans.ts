import type { RowAction } from '@/designs/list/rowActions'
import type { RightQuestion } from '@/designs/page/rightCheck'
import { openPage, type Query } from '@/framework/pages'
import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { clockOf, dayOf, firstOfMonth, today } from '@/utils/dates'
import { isOn } from '@/utils/flag'
import { cut, getWeek, given, linesOf } from '@/utils/util'

/** Something that an employee is going to do, once or again and again. */
export interface Plan {
  id: string
  nr?: string
  /** Start and end. */
  kssj?: string
  jssj?: string
  /** The day that a row stands for, where a repeating plan has one for each. */
  kssj2?: string
  /** "1" = done. */
  sfwc?: string
  /** "1" = comes again every `jgsz` `jgdw`. */
  sfzqrc?: string
  jgsz?: string
  jgdw?: string
  /** The days on which a repeating plan was done, and the start that it had then. */
  wcrqtext?: string
  oldkssj?: string
  /** Whose plan it is: names, and numbers of employee and department. */
  djrmc?: string
  djbmmc?: string
  djrbh?: string
  djmdbh?: string
  /** Who answers for it among the plans of an object. */
  djrbh2?: string
  djbmbh2?: string
}

/** The list that a plan is seen in: "1" every plan once, "2" those of one day, "3" those of the week from today on. */
export type PlanTab = '1' | '2' | '3'

/** The filters of the lists as they stand when a page opens: this month up to today, or today alone. */
export const planFilters = (tab: PlanTab) => ({
  /** Kind of date ("kssj" start, "djsj" creation, "xgsj" last change) and range; the day that tab 2 shows. */
  strRqlx: '',
  strKssj: tab === '2' ? today() : firstOfMonth(),
  strJssj: today(),
  /** "1" = done, "0" = open. */
  strJhzt: '',
  strBmbh: '',
  stYgbh: '',
  strGjz: '',
})

/** One page of the plans that the user may see. */
export const GetRcjhListFv = (
  Lblx: PlanTab,
  filters: ReturnType<typeof planFilters>,
  PageNo: number,
  PageSize = 10,
) => serviceCall<Plan[]>('GetRcjhListFv', { ...loginFields(), Lblx, ...filters, PageNo, PageSize })

/** The days of a month (YYYY-MM) that have plans, as "20240501;20240503;". */
export const GetMonthRcjhListFv = (month: string) =>
  serviceCall<string>('GetMonthRcjhListFv', {
    ...loginFields(),
    strYear: month.slice(0, 4),
    strMonth: Number(month.slice(5)),
  })

/** One page of the plans of the object that a page was opened with. */
export const GetZnjlRcxxByIdFv = ({ strBdlb, strBdbh }: Query, PageNo: number, PageSize = 10) =>
  serviceCall<Plan[]>('GetZnjlRcxxByIdFv', { ...loginFields(), strBdlb, strBdbh, PageNo, PageSize })

/** One plan, for editing. */
export const GetRcjhByIdFv = (strId: string) =>
  serviceCall<Plan[]>('GetRcjhByIdFv', { ...loginFields(), strId })

/** Adds a plan, to an object if one is named. */
export const AddOrUpdateRcjhFv_V1 = (plan: RequestFields) =>
  serviceCall<string>('AddOrUpdateRcjhFv_V1', { ...loginFields(), Czlx: 1, strId: '', ...plan })

/** Changes a plan. Of a repeating one the start names the day that is done or not. */
export const AddOrUpdateRcjhFv = (strId: string, plan: RequestFields) =>
  serviceCall('AddOrUpdateRcjhFv', { ...loginFields(), Czlx: 2, strId, ...plan })

const DeleteRcjhFv = (strId: string) => serviceCall('DeleteRcjhFv', { ...loginFields(), strId })

/** Was a repeating plan done on this day (YYYY-MM-DD)? Days are noted with and without leading zeros. */
function wasDoneOn({ wcrqtext = '' }: Plan, day: string) {
  const [year, month, date] = day.split('-').map(Number)
  return !!day && new RegExp(`${year}-0?${month}-0?${date}(?!\\d)`).test(wcrqtext)
}

/** The lists by day know each day of a repeating plan; that of the week only as long as the plan keeps its hour. */
export function isDone(plan: Plan, tab: PlanTab, day: string) {
  if (tab === '1' || !isOn(plan.sfzqrc)) return isOn(plan.sfwc)
  return wasDoneOn(plan, day) && (tab === '2' || clockOf(plan.oldkssj) === clockOf(plan.kssj))
}

/** A plan ready to be shown in one of the lists. */
export function planRow(sent: Plan, tab: PlanTab) {
  const plan = given(sent)
  const { kssj, kssj2 } = plan
  const day = dayOf(tab === '3' ? kssj2 : kssj2 || kssj)
  const time = clockOf(kssj)
  const whole = `${day} ${time}`.trim()
  // The plans of an object may come without the flag.
  const repeats = isOn(plan.sfzqrc || '1') && Number(plan.jgsz ?? 0) !== 0
  return {
    ...plan,
    day,
    /** What its card begins with, and what stands below that. */
    head: { 1: whole, 2: time, 3: getWeek(day) }[tab],
    when: tab === '3' ? whole : '',
    done: isDone(plan, tab, day),
    nr: linesOf(sent.nr),
    repeats: repeats ? `每${plan.jgsz}${plan.jgdw ?? ''}执行一次` : '',
    djrmc: cut(plan.djrmc, 14),
    djbmmc: cut(plan.djbmmc, 14),
  }
}
export type PlanRow = ReturnType<typeof planRow>

interface PlanWays {
  right(action: '删除' | '修改', row: PlanRow): RightQuestion
  /** What the form is opened with besides the plan's id. */
  edit(row: PlanRow): Query
  visible?(): boolean
}

/** What can be done with a plan. */
export const planActions = ({ right, edit, visible }: PlanWays): RowAction<PlanRow>[] => [
  {
    label: '删除',
    icon: 'gzq_sc',
    visible,
    right: row => right('删除', row),
    ask: '是否删除该条信息?',
    request: ({ id }) => DeleteRcjhFv(id),
    done: ['日程删除成功', 1000],
    failed: { '0001': '日程删除失败' },
    reloadsAfter: 1000,
  },
  {
    label: '编辑',
    icon: 'bh_h',
    visible,
    right: row => right('修改', row),
    open: row => openPage('/packageA/pages/Company/RcjhUpdate/RcjhUpdate', { strId: row.id, ...edit(row) }),
  },
]
