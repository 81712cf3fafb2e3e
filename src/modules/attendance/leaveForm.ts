import { type Person, signedInPerson } from '@/designs/company/departments'
import { dayOf, today } from '@/utils/dates'
import type { Leave } from './leaves'

/** What both forms of a leave fill in. */
export const newLeave = () => ({
  strJqlx: '',
  /** First and last day; a stored leave has just one. */
  strKssj: today(),
  strJssj: today(),
  strJqsd: '全天',
  person: signedInPerson(),
  strBz: '',
})
export type LeaveDraft = ReturnType<typeof newLeave>

export function storedLeave(leave: Leave): LeaveDraft {
  const { bmbh = '', bmmc = '', ygbh = '', ygxm = '' } = leave
  const person: Person = { bmbh, bmmc, ygbh, ygxm }
  return {
    strJqlx: leave.jrlx ?? '',
    strKssj: dayOf(leave.jrrq),
    strJssj: '',
    strJqsd: leave.jrsd ?? '',
    person,
    strBz: leave.bz ?? '',
  }
}

export const leaveFields = ({ person, ...draft }: LeaveDraft) => ({
  ...draft,
  strBmbh: person.bmbh,
  strYgbh: person.ygbh,
})
