import { storedAttachment } from '@/designs/media/attachments'
import { storedPicture } from '@/designs/media/storedPictures'
import { listOf } from '@/service/call'
import { given } from '@/utils/util'

/** A stored picture: its path and theme. */
export interface PictureRow {
  ID: string
  tplj?: string
  tpmc?: string
}

export interface FileRow {
  id: string
  wjlj?: string
}

/** The pictures of an assessment, which are seen in the size of lists even when they are large. */
export const shownPictures = (rows: PictureRow[] | undefined) =>
  listOf(rows).map(row => {
    const { ID: id, tplj, tpmc = '' } = given(row)
    const { small } = storedPicture(tplj)
    return { id, small, full: small, theme: tpmc }
  })

export const shownFiles = (rows: FileRow[] | undefined) =>
  listOf(rows).map(({ id, wjlj }) => ({ id, ...storedAttachment(wjlj) }))
