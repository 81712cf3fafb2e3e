import { storedAttachment } from '@/designs/media/attachments'
import { storedPicture } from '@/designs/media/storedPictures'
import { listOf } from '@/service/call'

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
  listOf(rows).map(({ ID: id, tplj, tpmc = '' }) => {
    const { small } = storedPicture(tplj)
    return { id, small, full: small, theme: tpmc }
  })

export const shownFiles = (rows: FileRow[] | undefined) =>
  listOf(rows).map(({ id, wjlj }) => ({ id, ...storedAttachment(wjlj) }))
