import { picture } from '@/service/addresses'
import { serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { dayOf, timeOf, today } from '@/utils/dates'
import { cleanText } from '@/utils/util'

/** One device on which an employee uses the app. */
interface UsageRow {
  ID: string
  /** The employee's name, department and photo. */
  ygmc?: string
  bmmc?: string
  ygtp?: string
  /** Time of the last activity, host name and source address. */
  zjhdsj?: string
  zjmc?: string
  lyip?: string
}

export const usageFilters = () => ({
  /** Minutes since the last activity, or "今日使用" and "3日使用". */
  strZjhdsj: '',
  strBmbh: '',
  strGjz: '',
  strGjzlx: 'mac',
})

export const GetSytjxxByIdFv = (filters: ReturnType<typeof usageFilters>, PageNo: number) =>
  serviceCall<UsageRow[]>('GetSytjxxByIdFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

export const DeleteSytjById = (strId: string) => serviceCall('DeleteSytjById', { ...loginFields(), strId })

export const usageRow = ({ ID, ygmc, bmmc, ygtp, zjhdsj, zjmc, lyip }: UsageRow) => ({
  ID,
  ygmc: cleanText(ygmc),
  bmmc: cleanText(bmmc),
  ygtp: picture(ygtp),
  zjmc: cleanText(zjmc),
  lyip: cleanText(lyip),
  zjhdsj: timeOf(zjhdsj),
  today: dayOf(zjhdsj) === today(),
})

/** A department of the company, and the one above it; 0 at the top. */
interface DepartmentRow {
  id: string
  mc: string
  sjbmbh: string
}

export const GetBmListFv = () => serviceCall<DepartmentRow[]>('GetBmListFv', { lj: session.conn })

/** The departments in the order of their tree, each with its level; more than eight levels are not shown. */
export function departmentTree(
  rows: DepartmentRow[],
  above = '0',
  level = 1,
): (DepartmentRow & { level: number })[] {
  if (level > 8) return []
  return rows
    .filter(({ id, sjbmbh }) => sjbmbh === above && id !== '0')
    .flatMap(row => [{ ...row, level }, ...departmentTree(rows, row.id, level + 1)])
}
