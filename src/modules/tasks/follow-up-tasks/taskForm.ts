import { type Person, signedInPerson } from '@/designs/company/departments'
import { valueNames } from '@/designs/company/valueLists'
import { storedText } from '@/designs/form/storedText'
import { useLoading } from '@/designs/page/loading'
import { dayOf, exactTime, today, tomorrow } from '@/utils/dates'
import type { FollowUpTask } from './followUpTasks'

export const useTaskTypes = () => useLoading(() => valueNames('任务类型'))

/** What both forms of a task fill in. */
export const newTask = () => ({
  assigner: signedInPerson(),
  executor: signedInPerson(),
  strZxqx: tomorrow(),
  strRwlx: '',
  description: storedText(),
})
export type TaskDraft = ReturnType<typeof newTask>

/** What requests say of it. */
export const taskFields = ({ assigner, executor, strZxqx, strRwlx, description }: TaskDraft) => ({
  strFpbmbh: assigner.bmbh,
  strFprbh: assigner.ygbh,
  strZxbmbh: executor.bmbh,
  strZxrbh: executor.ygbh,
  strZxqx,
  strRwlx,
  strRwsm: description.sent,
})

/** A task as it is changed. One that isn't done is offered as done by the user, today. */
export function storedTask(task: FollowUpTask) {
  const person = (role: 'fp' | 'zx' | 'wc'): Person => ({
    bmbh: task[`${role}bmbh`] ?? '',
    bmmc: task[`${role}bmmc`] ?? '',
    ygbh: task[`${role}rbh`] ?? '',
    ygxm: task[`${role}rmc`] ?? '',
  })
  const done = task.rwsfwc === '1'
  return {
    assigned: exactTime(task.fpsj),
    assigner: person('fp'),
    executor: person('zx'),
    strZxqx: dayOf(task.zxqx),
    strRwlx: task.rwlx ?? '',
    description: storedText(task.rwsm),
    strRwsfwc: done ? '1' : '0',
    completer: done ? person('wc') : signedInPerson(),
    strWcrqsj: done ? dayOf(task.wcrqsj) : today(),
  }
}
