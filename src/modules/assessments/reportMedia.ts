/*
 * Gives a report's page two lists of what is stored with an assessment, pictures and files, both
 * built by `useSection` from a record of texts, operation names and a `send`. `stored` holds the
 * rows as they are shown: `begin` fills it from rows already at hand, its own load asks the
 * service, and the `sent` callback loads it again quietly. A removal goes to the file host and
 * then takes the row out of `stored`. Both sections share the owner fields and one promise of the
 * themes.
 */
import { reactive } from 'vue'
import { useAddedFiles } from '@/designs/media/addedFiles'
import { useFileUploads } from '@/designs/media/fileUploads'
import { GetTpztByIdFv } from '@/designs/media/themes'
import { useUploads } from '@/designs/media/uploader'
import { type Loading, useLoading } from '@/designs/page/loading'
import { usePage } from '@/framework/pages'
import { answered, fileHostCall, outcomeOf, type Reply, rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { AddImageForAndroidFv_V2, type UploadProgress } from '@/service/upload'
import { type FileRow, type PictureRow, shownFiles, shownPictures } from './media'

interface Section<Row, Shown> {
  noun: '图片' | '附件'
  /** What other texts call them. */
  asked: '图片' | '文件'
  read: string
  show(rows: Row[]): Shown[]
  deletion: string
  themes(): Promise<string[] | undefined>
  uploads: ReturnType<typeof useUploads>
  send(file: File, theme: string, progress: UploadProgress): Promise<Reply>
}

/** The pictures or files of an assessment. They are stored and deleted at once, whatever becomes of the report. */
function useSection<Row, Shown extends { id: string }>(
  strBdbh: string,
  { noun, asked, read, show, deletion, ...adding }: Section<Row, Shown>,
) {
  const page = usePage()
  const load = () => serviceCall<Row[]>(read, { ...loginFields(), strBdlb: '31', strBdbh })
  const stored: Loading<Shown[]> = useLoading(async () => {
    const reply = await load()
    // A refused read hands on the rows that are already there, or an empty list before the first
    // load, so a failed quiet reload doesn't empty the section.
    return answered(reply, reply.code === '1000' ? show(rowsOf(reply)) : (stored.value ?? []))
  })

  return reactive({
    ...useAddedFiles({ noun, asked, load, sent: () => stored.load({ quietly: true }), ...adding }),
    stored,

    /** Takes over what has come with the assessment. */
    begin(rows: Row[] | undefined) {
      stored.value = show(rowsOf({ value: rows }))
    },

    async remove({ id: strId }: Shown) {
      if (!(await page.ask(`是否删除此${noun}？`))) return
      const reply = await page.during('加载中...', fileHostCall(deletion, { ...loginFields(), strId }))
      const outcomes = { '1000': `${asked}资料删除成功`, '0001': `${asked}资料删除失败` }
      page.say(...outcomeOf(reply, outcomes))
      // The row leaves the list without another read, and on no other code than 1000, so a picture
      // or file that the service kept stays visible.
      if (reply.code === '1000') stored.value = stored.value?.filter(({ id }) => id !== strId)
    },
  })
}

export function useReportMedia(strBdbh: string) {
  const owner = { strBdlb: '31', strBdbh }
  const { uploads, send } = useFileUploads({ max: 4, replaces: true }, { typed: false })

  /** Pictures and files share their themes. */
  let asking: ReturnType<typeof GetTpztByIdFv> | undefined
  // The promise itself is kept, so when pictures and files both ask before the answer is in, one
  // request serves both. An answer without themes is forgotten, and the next call asks again.
  const themes = () =>
    (asking ??= GetTpztByIdFv('31', strBdbh).then(found => {
      if (!found) asking = undefined
      return found
    }))

  return {
    pictures: useSection<PictureRow, ReturnType<typeof shownPictures>[number]>(strBdbh, {
      noun: '图片',
      asked: '图片',
      read: 'GetTpxxByBdlbBdbhFv',
      show: shownPictures,
      deletion: 'DeleteTpByIdFv',
      themes,
      uploads: useUploads(),
      send: (file, strTpmc, progress) =>
        AddImageForAndroidFv_V2(file, { ...owner, strTpmc, strQdlx: '1' }, progress),
    }),
    files: useSection<FileRow, ReturnType<typeof shownFiles>[number]>(strBdbh, {
      noun: '附件',
      asked: '文件',
      read: 'GetWjxxByBdlbBdbhFv',
      show: shownFiles,
      deletion: 'DeleteFjByIdFv',
      themes,
      uploads,
      send: (file, theme, progress) => send(file, owner, theme, progress),
    }),
  }
}
