import { all } from '@/designs/company/valueLists'
import type { DateTab, StaffTab } from '@/designs/filters/filters'

/** The filters of leaves and outings as their lists open: kind of date and range, department and employee. */
export const listFilters = { rqlx: '', kssj: '', jssj: '', strbmbh: '', strygbh: '' }

export const staffTab = (label: string): StaffTab => ({
  panel: 'staff',
  label,
  fields: { department: 'strbmbh', employee: 'strygbh' },
})

/** The first of the two dates is that of the event itself. */
export const dateTab = (...kinds: [string, string]): DateTab => ({
  panel: 'date',
  label: '日期',
  kinds: [all, ...kinds.map((label, place) => ({ label, value: String(place + 1) }))],
  fields: { kind: 'rqlx', start: 'kssj', end: 'jssj' },
  kindApplies: true,
})
