import { computed, markRaw } from 'vue'
import { useBackCloses, usePage } from '@/framework/pages'
import type { Reply } from '@/service/call'
import type { UploadProgress } from '@/service/upload'
import { useThemes } from './themes'
import type { useUploads } from './uploader'

interface Adding {
  /** What its texts call the files. */
  noun: '图片' | '附件'
  /** What its question calls them, if not the same. */
  asked?: string
  themes(): Promise<string[] | undefined>
  /** Fewer themes than these are no choice. */
  least?: number
  uploads: ReturnType<typeof useUploads>
  send(file: File, theme: string, progress: UploadProgress): Promise<Reply>
  /** Reads what is stored. */
  load(): Promise<Reply>
  /** Some may be stored now; `complete` says whether all are. */
  sent(complete: boolean): void
}

/**
 * What the user adds to something that is stored already. It is picked under a theme, and lies over the page
 * (`PickedFiles`) until the service has it.
 */
export function useAddedFiles({ noun, asked = noun, uploads, send, load, sent, least = 2, ...ask }: Adding) {
  const page = usePage()
  const themes = useThemes(`选择${noun}主题`, ask.themes, least)
  let theme = ''

  const picking = computed(() => !!uploads.list.value.length)
  useBackCloses(() => picking.value, uploads.clear)

  return {
    uploads: markRaw(uploads),
    sending: uploads.sending,
    picking,

    async add() {
      if (themes.names.value.length >= least && !(await page.ask(`确定添加相关${asked}吗？`))) return
      const chosen = await themes.choose()
      if (chosen === undefined) return
      theme = chosen
      await uploads.pick()
    },

    async submit() {
      if (uploads.sending.value) return
      const all = uploads.store(({ file }, progress) => send(file, theme, progress), load)
      const complete = await page.during('数据提交中,请稍等', all)
      uploads.clearStored()
      sent(complete)
    },
  }
}
