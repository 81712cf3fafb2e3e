import type { Call } from '@/designs/calls/calls'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

/** The filters of the list of all calls as they stand when it opens. */
export const callFilters = () => ({
  /** How the call ended: "1" talked, "2" the employee, "3" the customer didn't answer. */
  strThjg: '',
  /** Kind of date ("djsj") and range. */
  strRqlx: '',
  strKssj: '',
  strJssj: '',
  /** Department and number of whoever dialled. */
  strBmbh: '',
  strYgbh: '',
  /** Searched field and keyword. */
  strGjzlx: 'khbh',
  strGjz: '',
})

/** One page of the company's calls. */
export const GetKyThjlListFv = (filters: ReturnType<typeof callFilters>, PageNo: number) =>
  serviceCall<Call[]>('GetKyThjlListFv', {
    ...loginFields(),
    ...filters,
    // Not every call has what can be searched for.
    strGjzlx: filters.strGjz && filters.strGjzlx,
    PageNo,
    PageSize: 10,
  })
