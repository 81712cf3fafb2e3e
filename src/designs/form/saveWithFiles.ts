import { ref } from 'vue'
import { usePage } from '@/framework/pages'
import { outcomeText, type Reply } from '@/service/call'

interface Saving {
  /** Saves the record, whose id is the reply's value; nothing when it can't be sent, which the user has been told. */
  save(): Promise<Reply | undefined>
  /** What is said after "0001", and for how long. */
  failed?: [text: string, ms?: number]
  /** It exists, though its files may still be on their way: the page below shows it from now on. */
  stored?(id: string): void
  /** Sends the files that the service hasn't got yet. True when it has them all. */
  sendFiles(id: string): Promise<boolean>
  /** Everything is stored. */
  done(id: string): void
}

/**
 * A form whose record comes with files. The record is saved once; from then on a further "提交" sends only the files
 * that are missing, and until they are stored `incomplete` locks all other fields:
 *
 *   const pictures = useUploads()
 *   const { sending, incomplete, submit } = useSaveWithFiles({
 *     save: AddDkxx,
 *     sendFiles: id => pictures.store(({ file }, progress) => AddImageForAndroidFv(file, …, progress)),
 *     done: () => page.say('新增带看成功', 500).then(() => page.back()),
 *   })
 *
 *   <FormPage :sending @submit="submit">
 *     <fieldset class="form-part" :disabled="incomplete">…</fieldset>
 *     <PictureField label="带看图片" :pictures :incomplete />
 */
export function useSaveWithFiles({ save, failed, stored, sendFiles, done }: Saving) {
  const page = usePage()
  const sending = ref(false)
  const incomplete = ref(false)
  let id: string | undefined

  async function saveOnce() {
    const reply = await save()
    if (!reply) return
    if (reply.code === '0001' && failed) return void page.say(...failed)
    if (reply.code !== '1000') return void page.say(outcomeText(reply))
    id = String(reply.value ?? '')
    if (stored) stored(id)
    else page.tellBelow({ onloadsx: 1 })
  }

  async function send() {
    if (id === undefined) await saveOnce()
    if (id === undefined) return
    incomplete.value = !(await page.during('数据上传中,请稍等...', sendFiles(id)))
    if (!incomplete.value) done(id)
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
