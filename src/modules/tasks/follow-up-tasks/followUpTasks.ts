import type { LinkedObject } from '@/designs/company/linkedObject'
import type { Query } from '@/framework/pages'
import { picture } from '@/service/addresses'
import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { dayOf, today } from '@/utils/dates'
import { cut, delHtmlTag, given, TimeDifference } from '@/utils/util'

/** Work on a customer or a record that one employee gives to another. */
export interface FollowUpTask {
  ID: string
  /** Who gave it: department and number, names, photo; and when. */
  fpbmbh?: string
  fprbh?: string
  fpbmmc?: string
  fprmc?: string
  fpygtp?: string
  fpsj?: string
  /** Who is to do it. */
  zxbmbh?: string
  zxrbh?: string
  zxbmmc?: string
  zxrmc?: string
  /** Deadline, type, and description, which may hold markup. */
  zxqx?: string
  rwlx?: string
  rwsm?: string
  /** "1" = done, by whom and when. */
  rwsfwc?: string
  wcbmbh?: string
  wcrbh?: string
  wcbmmc?: string
  wcrmc?: string
  wcrqsj?: string
  /** Category and number of its object, the object's name and that of its kind, and what opens a record. */
  gjlx: string
  gjbh: string
  gldxnr?: string
  gldxlx?: string
  newbdid?: string
  newsfygj?: string
  newsfytx?: string
  /** "True" = the user may change it, or handle it. */
  xgqx?: string
  clqx?: string
  /** Department and number of the record's owner, among the tasks of one record. */
  djbmbh2?: string
  djrbh2?: string
}

/**
 * `Czlx` 1 adds a task, 2 changes, 3 deletes, 4 handles the task `strRwid`, 5 takes the handling back. What isn't given
 * goes empty.
 */
export const ModifyRwxxFv = (Czlx: 1 | 2 | 3 | 4 | 5, fields: RequestFields) =>
  serviceCall<string>('ModifyRwxxFv', {
    ...loginFields(),
    Czlx,
    strBdlb: '',
    strBdbh: '',
    strRwid: '',
    strFpbmbh: '',
    strFprbh: '',
    strZxbmbh: '',
    strZxrbh: '',
    strZxqx: '',
    strRwlx: '',
    strRwsm: '',
    strRwsfwc: '',
    strWcbmbh: '',
    strWcrbh: '',
    strWcrqsj: '',
    ...fields,
  })

/** The filters of the list of all tasks as they stand when it opens. */
export const taskFilters = () => ({
  /** Searched field and keyword. */
  strGjzlx: 'rwsm',
  strGjz: '',
  /** Which of a task's people ("fp" the assigner, "zx" the executor), their department and number. */
  strBmlx: '',
  strBmbh: '',
  strYgbh: '',
  /** Kind of date ("fpsj" assignment, "zxqx" deadline, "wcrqsj" completion) and range. */
  strRqlx: '',
  strKssj: today(),
  strJssj: today(),
  /** "1" done, "0" not; category of the object; type. */
  strWczt: '',
  strGjlx: '',
  strRwlx: '',
})

/** One page of the tasks that the user may see. */
export const GetRwxxListFv = (filters: ReturnType<typeof taskFilters>, PageNo: number) =>
  serviceCall<FollowUpTask[]>('GetRwxxListFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

const tasksOf =
  (operation: string) =>
  ({ strBdlb, strBdbh }: Query, PageNo: number, PageSize = 10) =>
    serviceCall<FollowUpTask[]>(operation, { ...loginFields(), strBdlb, strBdbh, PageNo, PageSize })

/** One page of the tasks of the customer that a page was opened with. */
export const GetRwxxByKyidFv = tasksOf('GetRwxxByKyidFv')

/** The same for a record. */
export const GetZnjlRwxxByIdFv = tasksOf('GetZnjlRwxxByIdFv')

/** One task, for editing. */
export const GetRwxxByIdFv = (strRwid: string) =>
  serviceCall<FollowUpTask[]>('GetRwxxByIdFv', { ...loginFields(), strRwid, PageNo: 1, PageSize: 1 })

/** Done, still to be done, or overdue, as its row says it. */
const states = {
  已完成: { icon: 'ysj', colour: '#ff6f61' },
  未完成: { icon: 'wsj', colour: '#c9caca' },
  已过期: { icon: 'ygq', colour: '#fdbb10' },
}

/** A task that is due today counts as overdue, and so does one without a deadline. */
const isOverdue = (deadline: string) => !TimeDifference(today(), deadline)

interface Differences {
  /** Characters up to which the assigner's department is shown whole. */
  department?: number
  /** Tells what is overdue from what is still to be done. */
  expires?: boolean
}

/** A task ready to be shown. */
export function taskRow(sent: FollowUpTask, { department = 13, expires = false }: Differences = {}) {
  const task = given(sent)
  const zxqx = dayOf(task.zxqx)
  const state = task.rwsfwc === '1' ? '已完成' : expires && isOverdue(zxqx) ? '已过期' : '未完成'
  const object: LinkedObject = {
    bdlb: task.gjlx,
    bdbh: task.gjbh,
    gldxnr: task.gldxnr,
    newbdid: task.newbdid,
    sfygj: task.newsfygj,
    sfytx: task.newsfytx,
  }
  return {
    ...task,
    object,
    state: { text: state, ...states[state] },
    photo: picture(task.fpygtp),
    fpsj: dayOf(task.fpsj),
    fprmc: cut(task.fprmc, 5),
    fpbmmc: cut(task.fpbmmc, department),
    zxrmc: cut(task.zxrmc, 5),
    zxbmmc: cut(task.zxbmmc, 13),
    zxqx,
    rwsm: delHtmlTag(task.rwsm),
    wcrmc: cut(task.wcrmc, 5),
    wcrqsj: dayOf(task.wcrqsj),
  }
}
export type TaskRow = ReturnType<typeof taskRow>
