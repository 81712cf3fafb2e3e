import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { dayOf, shortTime } from '@/utils/dates'
import { given, plainText } from '@/utils/util'
import { type SmartTask, taskRow } from './smartTasks'

/** A task with everything that its own page shows. */
interface TaskDetail extends SmartTask {
  /** Name of its template. */
  mbmc?: string
  /** "1" = comes again every `jgsz` `jgdw`; without `yxts` there is no end to that. */
  cfrw?: string
  jgsz?: string
  jgdw?: string
  yxts?: string
  strfprq?: string
  strendrq?: string
  /** Who commented on it, and when. */
  dpbmmc?: string
  dprmc?: string
  dpsj?: string
  /** "True" = the user may handle it. */
  clqx?: string
}

export const GetZnRwxxByIdFv_V2 = (strRwid: string) =>
  serviceCall<TaskDetail[]>('GetZnRwxxByIdFv_V2', { ...loginFields(), strRwid, PageNo: 1, PageSize: 1 })

/** A task ready to be shown on its own page. */
export function taskDetail(sent: TaskDetail) {
  const task = given(sent)
  const row = taskRow(task)
  const { jgsz = '0', jgdw = '' } = task
  const [first, last] = [task.strfprq, task.strendrq].map(dayOf)
  return {
    ...task,
    ...row,
    rwsm: plainText(task.rwsm),
    days: [...new Set([row.zxrq, row.zxqxrq])].filter(Boolean).join(' 至 '),
    plan: task.cfrw === '1' ? `每${jgsz}${jgdw}执行一次` : '一次性任务',
    validity: task.yxts ? `${first} 至 ${last}` : '长期有效',
    dpsj: shortTime(task.dpsj),
  }
}
