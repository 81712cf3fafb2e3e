import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { GetTimeStr } from '@/utils/util'
import { type SmartTask, taskRow } from './smartTasks'

/** A task with everything that its own page shows. */
export interface TaskDetail extends SmartTask {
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

const person = (department = '', name = '') => `${department} ${name}`.trim()

/** The cards of a task's page; in each, what is false has no line. */
export function cardsOf(task: TaskDetail) {
  const { zxrq, zxqxrq, wcsj } = taskRow(task)
  const { wcrmc, wcqkfk, dprmc, dpnr } = task
  const dpsj = GetTimeStr(task.dpsj, 2, 16)
  return {
    task: {
      关联对象: !!task.gldxnr && task.gldxnr,
      任务模板: !!task.mbmc && task.mbmc,
      任务名称: !!task.rwmc && task.rwmc,
      任务状态: '',
      执行人: person(task.zxbmmc, task.zxrmc),
      执行日期: zxrq === zxqxrq ? zxrq : `${zxrq} 至 ${zxqxrq}`,
      周期计划: task.cfrw === '1' ? `每${task.jgsz}${task.jgdw}执行一次` : '一次性任务',
      任务时效: task.yxts
        ? `${GetTimeStr(task.strfprq, 0, 10)} 至 ${GetTimeStr(task.strendrq, 0, 10)}`
        : '长期有效',
      是否公开: task.sfgk === '1' ? '是' : '否',
      图文上传: [task.xsctp === '1' && '需上传图片', task.xscwj === '1' && '需上传文件']
        .filter(Boolean)
        .join(' '),
      任务说明: !!task.rwsm && task.rwsm,
    },
    handling: !!(wcrmc || wcqkfk) && {
      处理人: !!wcrmc && person(task.wcbmmc, wcrmc),
      处理时间: !!wcsj && wcsj,
      情况反馈: !!wcqkfk && wcqkfk,
    },
    comment: !!(dprmc && dpnr) && {
      点评人: person(task.dpbmmc, dprmc),
      点评时间: !!dpsj && dpsj,
      点评内容: dpnr,
    },
  }
}
