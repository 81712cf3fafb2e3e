import { reactive } from 'vue'
import { useSave } from '@/designs/form/save'
import { useLoading } from '@/designs/page/loading'
import { useLoginGuard } from '@/designs/page/loginGuard'
import { usePage } from '@/framework/pages'
import { type Reply, singleRow } from '@/service/call'
import { given } from '@/utils/util'
import { GetZnRwxxByIdFv, type SmartTask } from './smartTasks'

interface TaskForm<Draft> {
  /** What is filled in, as the task has it now. */
  read(task: SmartTask): Draft
  /** Why it can't be saved. */
  fault?(draft: Draft): string | undefined
  save(strRwid: string, draft: Draft): Promise<Reply>
  done: string
  failed: string
  /** How long the user reads why something went wrong. */
  ms?: number
}

/** A form that changes the one task that its page was opened with. */
export function useTaskForm<Draft extends object>({
  read,
  fault,
  save,
  done,
  failed,
  ms = 2000,
}: TaskForm<Draft>) {
  const page = usePage()
  const { strRwid = '' } = page.query

  const task = useLoading(async () =>
    singleRow(await GetZnRwxxByIdFv(strRwid), task => reactive(read(given(task))) as Draft),
  )
  if (useLoginGuard()) task.load()

  const { sending, submit } = useSave({
    fault: () => fault?.(task.value!),
    save: () => save(strRwid, task.value!),
    failed: { '0001': failed },
    ms,
    done: [done, 500],
  })

  return { task, sending, submit }
}
