import { choices } from '@/designs/company/valueLists'
import type { DateTab } from '@/designs/filters/filters'

/* What the lists of all appointments, viewings and visits have in common. */

/** The filters as they stand when the list opens. */
export const listFilters = {
  /** Kind of date and range. */
  strRqlx: '',
  strKssj: '',
  strJssj: '',
  /** Department and number of the person in question. */
  strBmbh: '',
  strYgbh: '',
  /** Keyword; `strGjzlx` is the field that it is looked for in. */
  strGjz: '',
}

/** `kinds`: the fields of the dates, by their names. */
export const dateTab = (kinds: Record<string, string>): DateTab => ({
  panel: 'date',
  label: '日期',
  kinds: choices(kinds),
  keepsRange: true,
  emptiesOffer: true,
})
