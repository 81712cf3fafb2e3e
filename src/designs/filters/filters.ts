import type { Department } from '@/designs/company/departments'
import type { Option } from '@/designs/company/valueLists'
import type { Reply } from '@/service/call'

/** The request fields of a list that its filters write. */
export type Filters = Record<string, string>

/**
 * The panels that open under a list's tabs. Each writes the request fields that it names the moment a choice is made;
 * some choices load the list at once, others count from the next load on. A tab that filters is coloured.
 */
export type FilterTab = StaffTab | DateTab | ChoiceTab | MoreTab | OwnTab

export interface StaffTab {
  panel: 'staff'
  /** The tab then names the chosen employee or department. */
  label: string
  /** What it reads as long as the list shows the people that it opened with. */
  caption?: string
  /** What it reads once "全部" was chosen, if not the same as before. */
  everyone?: string
  /** Where the departments come from, if not from `departmentTree`. */
  ask?: () => Promise<Reply<Department[]>>
  /** Which of a row's people the choice is about, where the list asks that. */
  kinds?: Option[]
  /** Request fields for kind, department and employee; without the last one departments are chosen alone. */
  fields?: { kind?: string; department: string; employee?: string }
  /** "全部" is marked until somebody is chosen, whomever the list opens with. */
  marksAll?: boolean
  /** Every kind loads the list, not only "全部"; the panel then stays open. */
  kindApplies?: boolean
  /** So does every department. */
  departmentApplies?: boolean
}

export const staffFields = ({ fields }: StaffTab) =>
  fields ?? { kind: 'strBmlx', department: 'strBmbh', employee: 'strYgbh' }

export interface DateTab {
  panel: 'date'
  label: string
  kinds: Option[]
  /** Request fields for kind, start and end. */
  fields?: { kind: string; start: string; end: string }
  /** "全部" is marked until a kind is chosen, whatever the list opens with. */
  marksAll?: boolean
  /** "全部" leaves the applied range as it was. */
  keepsRange?: boolean
  /** "全部" empties the dates that the panel offers. */
  emptiesOffer?: boolean
  /** Every kind loads the list, not only "全部"; the panel then stays open. */
  kindApplies?: boolean
  /** A date counts as soon as it is chosen, without "确定"; the panel offers what is applied. */
  atOnce?: boolean
}

export const dateFields = ({ fields }: DateTab) =>
  fields ?? { kind: 'strRqlx', start: 'strKssj', end: 'strJssj' }

export interface ChoiceTab {
  panel: 'choice'
  label: string
  field: string
  options: Option[]
  /** What stands over the choices; the tab's label. */
  title?: string
  /** The value that is marked until one is chosen. */
  marked?: string
  /** The tab shows what was chosen; as a function gives it, then also after "全部". */
  namesChoice?: boolean | ((label: string) => string)
}

export interface MoreTab {
  panel: 'more'
  label: string
  /** From the top. A text names the slot in which the page draws a section of its own. */
  groups: (FilterGroup | string)[]
  /** What the page's own sections do first on "确定", which ends there after false, and on "重置". */
  confirm?(): boolean | void
  reset?(): void
  /** Do the page's own sections filter? */
  filtering?(): boolean
  /** A tap beside it leaves it open, also where that closes the other panels. */
  staysOpen?: boolean
}

/** Choices in the "更多" panel: one, or several joined by ";". */
export interface FilterGroup {
  title: string
  hint?: string
  field: string
  options: Option[]
  several?: boolean
  /** Each choice has a line of its own, for long names. */
  lines?: boolean
  /** No ";" follows the last of several. */
  endsBare?: boolean
  /** What "重置" returns to, if not to nothing. */
  start?: string
  /** The choice counts only from "确定" on. */
  waits?: boolean
  /**
   * The choice's own value list is offered too; of its values several can be taken, each sent followed by ";".
   * `none` stands there while there is nothing to offer.
   */
  values?: { field: string; hint?: string; none?: string }
}

/** A panel that the page draws itself, in the slot of this name. */
export interface OwnTab {
  panel: 'own'
  label: string
  slot: string
  filtering?(): boolean
}

/** What the search field searches in, and for what. */
export interface Search {
  kinds?: Option[]
  /** Request fields for the searched field and the keyword. */
  fields?: { kind?: string; word: string }
  /** What the empty field reads; else "请输入", the kind and `suffix`. */
  prompt?: string
  suffix?: string
  /** A kind loads the list. */
  kindApplies?: boolean
  /** Each keystroke loads the list, so there is no "搜索" unless the page wants it all the same. */
  atOnce?: boolean | 'withButton'
  /** What a second button reads, which empties the keyword and loads the list. */
  clear?: string
  /** The keyboard's key only ends the typing, it doesn't search. */
  keyEndsTyping?: boolean
  /** An open panel stays open meanwhile. */
  leavesPanels?: boolean
}

/** Does what was chosen under a tab narrow the list? */
export function isFiltering(tab: FilterTab, filters: Filters): boolean {
  switch (tab.panel) {
    case 'staff': {
      const { department, employee = '' } = staffFields(tab)
      return !!(filters[department] || filters[employee])
    }
    case 'date':
      return !!filters[dateFields(tab).kind]
    case 'choice':
      return !!filters[tab.field]
    case 'more':
      return (
        !!tab.filtering?.() ||
        tab.groups.some(
          group => typeof group !== 'string' && (filters[group.field] ?? '') !== (group.start ?? ''),
        )
      )
    case 'own':
      return !!tab.filtering?.()
  }
}

/**
 * What a tab reads; `start` holds the filters that the list opened with, and `choseEveryone` tells whether the user has
 * chosen "全部" since.
 */
export function labelOf(
  tab: FilterTab,
  filters: Filters,
  start: Filters,
  departments: readonly Department[],
  choseEveryone: boolean,
) {
  if (tab.panel === 'choice' && tab.namesChoice && filters[tab.field])
    return tab.options.find(({ value }) => value === filters[tab.field])?.label ?? tab.label
  if (tab.panel !== 'staff') return tab.label

  const { kind = '', department, employee = '' } = staffFields(tab)
  if (choseEveryone && tab.everyone && !isFiltering(tab, filters)) return tab.everyone
  if ([department, employee].every(field => filters[field] === start[field])) return tab.caption ?? tab.label
  const chosen = departments.find(({ id }) => id === filters[department])
  const person = chosen?.ygxx.find(({ id }) => id === filters[employee])
  return person?.ygxm ?? chosen?.bmmc ?? (filters[kind] === '' ? '员工' : tab.label)
}
