import { type InjectionKey, provide, ref } from 'vue'
import { usePage } from '@/framework/pages'
import { noReply, outcomeOf, type Outcomes, type Reply } from '@/service/call'

interface Saving {
  /** Why it can't be sent yet. */
  fault?(): string | undefined
  /** Sends it; nothing when that was kept back, which the user has been told. */
  save(): Promise<Reply | undefined>
  /** What is said when it isn't stored; and for how long, unless a text has a time of its own. */
  failed?: Outcomes
  ms?: number
  /**
   * Tells the pages that show it: once it is stored, when its files have followed, and also without an answer, since it
   * may be stored all the same. Without this the page below loads again.
   */
  changed?(): void
  /** What has to be done instead once it is stored for certain, under this id. */
  stored?(id: string): void
  /** Sends the files that the service hasn't got yet. True when it has them all. */
  sendFiles?(id: string): Promise<boolean>
  /** What is said at the end, before the way back; without a text the service's own words; or what happens instead. */
  done?: [text: string, ms?: number] | ((id: string, message: string) => unknown)
  /** The form stays open, and can be sent again. */
  stays?: boolean
}

/** How many entries were made in the form on a page, and how many of them are stored: the others can be lost. */
export const entriesKey: InjectionKey<{ made: number; stored: number }> = Symbol('entries')

/**
 * What "提交" does: one save at a time, every outcome is told, and what is stored is never sent again:
 *
 *   const { sending, submit } = useSave({
 *     fault: () => (text.value ? undefined : '请输入动态详情'),
 *     save: () => ModifyDtxxFv(…),
 *     failed: { '0001': '修改动态失败' },
 *     done: ['修改动态成功', 500],
 *   })
 *
 *   <FormPage :sending @submit="submit">
 *
 * A record may come with files, which belong to the id that its save has answered with. As long as some are missing,
 * `incomplete` locks the other fields, and a further "提交" sends only those:
 *
 *     sendFiles: id =>
 *       pictures.store(
 *         ({ file }, progress) => AddImageForAndroidFv(file, …, progress),
 *         () => GetDkxxByIdFv(id, …),
 *       ),
 *
 *   <fieldset class="form-part" :disabled="incomplete">…</fieldset>
 *   <PictureField label="带看图片" :pictures :incomplete />
 *
 * What may be added twice after a lost reply is saved through `useAddOnce`.
 */
export function useSave({
  fault,
  save,
  failed,
  ms,
  changed = reloadBelow(),
  stored,
  sendFiles,
  done = [''],
  stays,
}: Saving) {
  const page = usePage()
  const sending = ref(false)
  const incomplete = ref(false)
  /** The answer by which the record was stored. */
  let answer: Reply | undefined
  /** Tells the success and leaves the form; once more for whoever opened another page meanwhile. */
  let close: (() => unknown) | undefined
  page.onShow(() => close?.())
  const entries = { made: 0, stored: 0 }
  provide(entriesKey, entries)

  /** True once the record is stored. */
  async function saveOnce() {
    const wrong = fault?.()
    if (wrong) return void page.say(wrong, ms)
    const reply = await page.during('数据提交中,请稍等', save())
    if (!reply) return
    // Without a reply it may have been stored all the same.
    if (reply.code === noReply || (reply.code === '1000' && !stored)) changed()
    if (reply.code !== '1000') {
      const [text, own = ms] = outcomeOf(reply, failed)
      return void page.say(text, own)
    }
    answer = reply
    stored?.(idOf(reply))
    return true
  }

  async function send() {
    let { made } = entries
    // A stored record without missing files is on its way back.
    if (answer ? !incomplete.value : !(await saveOnce())) return
    const { message } = answer!
    const id = idOf(answer!)
    if (sendFiles) {
      // While they are on their way they can be lost.
      entries.stored = 0
      incomplete.value = !(await page.during('数据上传中,请稍等...', sendFiles(id)))
      // Pictures that were still made smaller have gone along.
      made = entries.made
      // Whoever went back before the end sees the record already, but without these files.
      if (!stored) changed()
    }
    entries.stored = made
    if (incomplete.value) return
    const end = () => (typeof done === 'function' ? done(id, message) : goBack(message, ...done))
    if (stays) answer = undefined
    else close = end
    end()
  }

  async function goBack(message: string, text: string, ms?: number) {
    await (text ? page.say(text, ms) : page.say(message || '操作成功', ms, '✓'))
    if (!stays) page.back()
  }

  return {
    sending,
    incomplete,
    async submit() {
      if (sending.value) return
      sending.value = true
      await send().finally(() => (sending.value = false))
    },
  }
}

function reloadBelow() {
  const page = usePage()
  return () => page.tellBelow({ onloadsx: 1 })
}

const idOf = ({ value }: Reply) => String(value ?? '')
