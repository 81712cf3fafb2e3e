import { reactive } from 'vue'
import { useResubmitGuard } from '@/designs/form/resubmitGuard'
import { useDetail } from '@/designs/page/detail'
import { useLoginGuard } from '@/designs/page/loginGuard'
import { usePage } from '@/framework/pages'
import { outcomeText, type Reply, rowsOf } from '@/service/call'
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
  const { sending, send } = useResubmitGuard()

  const detail = useDetail(async (): Promise<Reply<Draft>> => {
    const reply = await GetZnRwxxByIdFv(strRwid)
    const [task] = rowsOf(reply)
    return { ...reply, value: task && (reactive(read(task)) as Draft) }
  })
  if (useLoginGuard()) detail.load()

  async function submit() {
    const draft = detail.value!
    const wrong = fault?.(draft)
    if (wrong) return page.say(wrong, ms)
    const reply = await send(() => page.during('数据提交中,请稍等', save(strRwid, draft)))
    if (!reply) return
    if (reply.code !== '1000') return page.say(reply.code === '0001' ? failed : outcomeText(reply), ms)
    page.tellBelow({ onloadsx: 1 })
    await page.say(done, 500)
    page.back()
  }

  return { detail, sending, submit }
}
