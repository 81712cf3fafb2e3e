/*
 * Manages the pictures and the attachments of one task: shows what is stored, sends what the user
 * adds under a theme, and deletes everything at once. `useTaskPictures` and `useTaskFiles` supply
 * the operations, and `useSection` joins them to the same loading, asking and reporting. After
 * each sending or emptying that succeeds, the stored rows load again and the page below is told
 * through `onloadsx`.
 */
import { reactive } from 'vue'
import { useAddedFiles } from '@/designs/media/addedFiles'
import { storedAttachment } from '@/designs/media/attachments'
import { useFileUploads } from '@/designs/media/fileUploads'
import { storedPicture } from '@/designs/media/storedPictures'
import { GetTpztByIdFv, noTheme } from '@/designs/media/themes'
import { useUploads } from '@/designs/media/uploader'
import { useLoading } from '@/designs/page/loading'
import { usePage } from '@/framework/pages'
import { allRows, fileHostCall, noReply, outcomeText, type Reply, rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { AddImageForAndroidFv_V2, type UploadProgress } from '@/service/upload'
import { cleanText } from '@/utils/util'

/** The category of smart tasks. */
const strBdlb = '25'

/** What is stored of a task, by the operation that reads it. */
export const ofTask = <Row>(operation: string, strRwid: string) =>
  serviceCall<Row[]>(operation, { ...loginFields(), strRwid })

interface Section<Row, Shown> {
  /** What its texts call it. */
  noun: '图片' | '附件'
  load(): Promise<Reply<Row[]>>
  show(row: Row): Shown
  /**
   * For files, undefined means that no reply came, which differs from a list that holds only
   * `noTheme`.
   */
  themes(): Promise<string[] | undefined>
  uploads: ReturnType<typeof useUploads>
  send(file: File, theme: string, progress: UploadProgress): Promise<Reply>
  /** Deletes everything at once. */
  empty(): Promise<Reply>
  /** How long the user reads that this failed. */
  failedFor: number
}

/** The pictures or files of a task: what is stored, and what the user picks for it. */
function useSection<Row, Shown>({ noun, uploads, failedFor, ...section }: Section<Row, Shown>) {
  const page = usePage()
  const stored = useLoading(async () => allRows(await section.load(), section.show))
  stored.load({ quietly: true })

  function changed() {
    stored.load({ quietly: true })
    page.tellBelow({ onloadsx: 1 })
  }

  // `section` also holds an `empty`, the bare request. The one below is written after the spread,
  // so users of the section get the one that asks first.
  return reactive({
    ...useAddedFiles({ noun, uploads, sent: changed, ...section }),
    stored,

    async empty() {
      if (!(await page.ask(`确定删除相关${noun}吗？`))) return
      const reply = await page.during('加载中...', section.empty())
      // Any code but "1000" ends here, with the stored rows left as they are and the page below
      // not told. "0001" has a text of its own, the others get theirs from `outcomeText`.
      if (reply.code !== '1000')
        return page.say(reply.code === '0001' ? `任务${noun}删除失败` : outcomeText(reply), failedFor)
      changed()
      page.say(`任务${noun}删除成功`, 500)
    },
  })
}

export function useTaskPictures(strBdbh: string) {
  return useSection({
    noun: '图片',
    // The same task id goes out as `strRwid` when reading, but as `strBdbh` together with category
    // "25" when sending or deleting.
    load: () => ofTask<{ tplj?: string; tpmc?: string }>('GetZnrwTpxxByIdFv', strBdbh),
    show: ({ tplj, tpmc }) => ({ ...storedPicture(tplj), theme: cleanText(tpmc) }),
    themes: () => GetTpztByIdFv(strBdlb, strBdbh),
    uploads: useUploads({ progress: percent => `文件图片上传进度${percent}%` }),
    send: (file, strTpmc, progress) =>
      AddImageForAndroidFv_V2(file, { strBdlb, strBdbh, strTpmc, strQdlx: '1' }, progress),
    empty: () => fileHostCall('DeleteTpFv', { ...loginFields(), strBdlb, strBdbh }),
    failedFor: 1500,
  })
}

export function useTaskFiles(strBdbh: string) {
  const { uploads, send } = useFileUploads({ max: 4, replaces: true })

  return useSection({
    noun: '附件',
    load: () => ofTask<{ wjlj?: string }>('GetZnrwwjxxByIdFv', strBdbh),
    show: ({ wjlj }) => storedAttachment(wjlj),
    // Rows named A and B give `noTheme`, A, B, so going without a theme is offered first.
    async themes() {
      const fields = { ...loginFields(), strBdbh, strBdlb }
      const reply = await serviceCall<{ mc: string }[]>('GetFjztByIdFv', fields)
      return reply.code === noReply ? undefined : [noTheme, ...rowsOf(reply).map(({ mc }) => mc)]
    },
    uploads,
    send: (file, theme, progress) => send(file, { strBdlb, strBdbh }, theme, progress),
    empty: () => fileHostCall('DeleteFjFv', { ...loginFields(), strBdlb, strBdbh }),
    failedFor: 500,
  })
}

export type TaskMedia = ReturnType<typeof useTaskPictures> | ReturnType<typeof useTaskFiles>
