import { type LinkedObject, objectName } from '@/designs/company/linkedObject'
import type { Query } from '@/framework/pages'
import { fileHostCall, type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { dayOf, isBefore, shortTime, today } from '@/utils/dates'
import { given } from '@/utils/util'
import type { TaskFilters } from './taskFilters'

/** Work that the service makes from a template for one employee. Flags are "1" or "0". */
export interface SmartTask extends LinkedObject {
  id: string
  /** Name, and description, which may hold markup. */
  rwmc?: string
  rwsm?: string
  /** Who is to do it, from which day, and until when. */
  zxbmbh?: string
  zxrbh?: string
  zxbmmc?: string
  zxrmc?: string
  zxrq?: string
  zxqxrq?: string
  /** "0" open, "1" done, "2" not done; who said so, when, and what there was to tell. */
  zxzt?: string
  wcbmmc?: string
  wcrmc?: string
  wcsj?: string
  wcqkfk?: string
  /** The stars of its comment, "0" to "5", and the comment. */
  rwwcpx?: string
  dpnr?: string
  /** Whether all colleagues may see it. */
  sfgk?: string
  /** Whether pictures and files are asked for (any value but "0"), and how many there are. */
  xsctp?: string
  xscwj?: string
  tpcounts?: string
  wjcounts?: string
  /** Name of the object's kind, of a record that of its form. */
  gldxlx?: string
}

/** One page of the tasks that the user may see. */
export const GetZnRwxxListFv_V2 = (filters: TaskFilters, PageNo: number) =>
  serviceCall<SmartTask[]>('GetZnRwxxListFv_V2', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

/** One page of the tasks of the object that a page was opened with. */
export const GetZnRwxxListByBdlbFv = ({ strBdlb, strBdbh }: Query, PageNo: number) =>
  serviceCall<SmartTask[]>('GetZnRwxxListByBdlbFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    PageNo,
    PageSize: 10,
  })

/** One task, for the forms that change it. */
export const GetZnRwxxByIdFv = (strRwid: string) =>
  serviceCall<SmartTask[]>('GetZnRwxxByIdFv', { ...loginFields(), strRwid, PageNo: 1, PageSize: 1 })

/**
 * `strCzlx` 1 comments on a task, 2 deletes it, 3 handles it or several, their ids joined by ",". What isn't given goes
 * empty. The reply to 3 has the number under which pictures of all of them are sent.
 */
export function ModifyZnRwxxFv(strCzlx: 1 | 2 | 3, fields: RequestFields & { strRwid: string }) {
  const { strRwid, strRwwcpx, strDpnr, strZxzt, strWcqkfk } = fields
  const call = strCzlx === 2 ? fileHostCall : serviceCall
  return call<string>('ModifyZnRwxxFv', {
    ...loginFields(),
    strRwid,
    strRwwcpx,
    strDpnr,
    strCzlx,
    strZxzt,
    strWcqkfk,
  })
}

/** Changes what a task is called and asks for. */
export const UpdateZnRwxxFv = (strRwid: string, task: RequestFields) =>
  serviceCall('UpdateZnRwxxFv', { ...loginFields(), strRwid, ...task })

/** Whether a task is done or can still be done; one that is due today can. */
function stateOf({ zxzt, zxqxrq }: SmartTask) {
  if (zxzt === '0') return isBefore(dayOf(zxqxrq), today()) ? '已过期' : '待处理'
  return { 1: '已完成', 2: '未完成' }[zxzt ?? ''] ?? ''
}

/** Asked for by any value but "0", and not there yet. */
const isMissing = (wanted: string | undefined, count: string | undefined) =>
  !!wanted && wanted !== '0' && !Number(count)

/** A task ready to be shown. */
export function taskRow(sent: SmartTask) {
  const task = given(sent)
  return {
    ...task,
    object: { ...task, gldxnr: objectName(sent.gldxnr, task.gldxlx) },
    state: stateOf(task),
    zxrq: dayOf(task.zxrq),
    zxqxrq: dayOf(task.zxqxrq),
    wcsj: shortTime(task.wcsj),
    wanted: [task.xsctp === '1' && '需传图片', task.xscwj === '1' && '需传文件'].filter(Boolean).join(' '),
    needsPictures: isMissing(task.xsctp, task.tpcounts),
    needsFiles: isMissing(task.xscwj, task.wjcounts),
  }
}
export type TaskRow = ReturnType<typeof taskRow>
