import type { Department } from '@/designs/company/departments'
import type { Option } from '@/designs/company/valueLists'
import type { Reply } from '@/service/call'

/** The request fields of a list that its filters write. */
export type Filters = Record<string, string>

/**
 * The panels that open under a list's tabs. Each writes the request fields that it names the moment a choice is made;
 * some choices load the list at once, others count from the next load on.
 */
export type FilterTab = StaffTab | DateTab | ChoiceTab | MoreTab | OwnTab

export interface StaffTab {
  panel: 'staff'
  label: string
  /** Where the departments come from, if not from `departmentTree`. */
  ask?: () => Promise<Reply<Department[]>>
  /** Which of a row's people the choice is about, where the list asks that. */
  kinds?: Option[]
  /** Request fields for kind, department and employee. */
  fields?: { kind: string; department: string; employee: string }
  /** Departments alone, without their employees. */
  departmentsOnly?: boolean
  /** Every kind loads the list, not only "全部"; the panel then stays open. */
  kindApplies?: boolean
}

export interface DateTab {
  panel: 'date'
  label: string
  kinds: Option[]
  /** Request fields for kind, start and end. */
  fields?: { kind: string; start: string; end: string }
  /** What the panel offers until the user changes it; the first of the month to today. */
  range?: [start: string, end: string]
  /** "全部" leaves the applied range as it was. */
  keepsRange?: boolean
  /** A date counts as soon as it is chosen, without "确定". */
  atOnce?: boolean
}

export interface ChoiceTab {
  panel: 'choice'
  label: string
  field: string
  options: Option[]
  /** What stands over the choices; the tab's label. */
  title?: string
  /** The tab shows what was chosen. */
  namesChoice?: boolean
  /** The choice counts only from the next load on. */
  stages?: boolean
}

export interface MoreTab {
  panel: 'more'
  label: string
  groups: FilterGroup[]
}

/** Choices in the "更多" panel: one, or several joined by ";". */
export interface FilterGroup {
  title: string
  hint?: string
  field: string
  options: Option[]
  several?: boolean
  /** The choice's own value list is offered too; of its values several can be taken, each sent followed by ";". */
  values?: { field: string; hint?: string }
}

/** A panel that the page draws itself, in the slot of this name. */
export interface OwnTab {
  panel: 'own'
  label: string
  slot: string
}

/** What the search field searches in, and for what. */
export interface Search {
  kinds: Option[]
  /** Request fields for the searched field and the keyword. */
  fields?: { kind: string; word: string }
  /** Stands behind the searched field in the prompt. */
  suffix?: string
  /** Each keystroke loads the list. */
  atOnce?: boolean
}
