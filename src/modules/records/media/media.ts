import { subList } from '@/designs/list/subList'
import { storedAttachment } from '@/designs/media/attachments'
import { DeleteWjxxFv, usePictureDeletion } from '@/designs/media/storedPictures'
import { noTheme } from '@/designs/media/themes'
import { type Loading, useLoading } from '@/designs/page/loading'
import { useLoginGuard } from '@/designs/page/loginGuard'
import { moduleRight, recordRight } from '@/designs/page/rightCheck'
import { openPage, type Query, usePage } from '@/framework/pages'
import { answered, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import type { FloorPlanFields } from '@/service/upload'
import { exactTime } from '@/utils/dates'
import { type Flag, isOn } from '@/utils/flag'
import { given } from '@/utils/util'

/** The pictures, floor plans or videos of an object, and what the user may do with them. */
interface MediaList<Row> {
  rows: Row[]
  mayAdd: boolean
  mayDelete: boolean
}

/**
 * All of them, for the page that was opened for this object. The service names the user's rights whatever its code,
 * and an empty list may come without "1000".
 */
export function useMediaList<Stored extends object, Row>(
  operation: string,
  prepareRow: (stored: Stored) => Row,
) {
  const { strBdlb, strBdbh, strBdid } = usePage().query
  const ask = () =>
    serviceCall<Stored[], { xzqx: Flag; scqx: Flag }>(operation, {
      ...loginFields(),
      strBdbh,
      strBdlb,
      strBdid,
    })
  const list: Loading<MediaList<Row>> = useLoading(async () => {
    const reply = await ask()
    const found = reply.code === '1000' || reply.code === '0001'
    const rows = found ? rowsOf(reply).map(row => prepareRow(given(row))) : (list.value?.rows ?? [])
    return answered(reply, { rows, mayAdd: isOn(reply.xzqx), mayDelete: isOn(reply.scqx) })
  })
  if (useLoginGuard()) list.load()

  return Object.assign(list, {
    ask,

    /** Shows a row as it has become, or no longer. */
    replace(row: Row, ...become: Row[]) {
      const rows = list.value!.rows.flatMap(other => (other === row ? become : other))
      list.value = { ...list.value!, rows }
    },
  })
}

/** Deletes a picture of such a list after a question; the page below shows the same pictures. */
export function useRemoval<Row extends { id: string }>(
  list: { replace(row: Row): void },
  kind: 'picture' | 'floorPlan',
) {
  const page = usePage()
  const deleted = usePictureDeletion()
  return async (row: Row) => {
    if (!(await deleted(() => DeleteWjxxFv(kind, row.id)))) return
    list.replace(row)
    page.tellBelow({ onloadsx: 5 })
  }
}

/** Makes a picture the cover of its object ("1"), or ends that ("0"). */
export const SetTpfmFv = (strBdlb: string, strBdbh: string, strId: string, strSffm: '1' | '0') =>
  serviceCall('SetTpfmFv', { ...loginFields(), strId, strSffm, strBdlb, strBdbh })

/** Files a picture under another theme, or under none. */
export const UpdateTpxxFv = (strId: string, strTpmc: string) =>
  serviceCall('UpdateTpxxFv', { ...loginFields(), strId, strTpmc })

/** The orientations that the company offers for a record's floor plans. */
export async function GetHxtCxByIdFv(strBdlb: string, strBdbh: string) {
  const fields = { ...loginFields(), strBdbh, strBdlb }
  const reply = await serviceCall<{ mc?: string }[]>('GetHxtCxByIdFv', fields)
  const names = reply.code === '1000' ? [noTheme, ...rowsOf(reply).map(({ mc = '' }) => mc)] : []
  return answered(reply, names)
}

/** Changes a floor plan; `strSffm` is its cover mark as it was loaded, or "1" or "0" where it was switched. */
export const UpdateHxTpxxFv = (
  strBdlb: string,
  strBdbh: string,
  strId: string,
  plan: FloorPlanFields & { strSffm: string },
) => serviceCall('UpdateHxTpxxFv', { ...loginFields(), strId, ...plan, strBdlb, strBdbh })

/** Whether the company may store another video. */
export const SpLimitInfoFv = () => serviceCall('SpLimitInfoFv', { ...loginFields(), strDbid: session.dbid })

/** A file that was attached to a record. */
interface AttachmentItem {
  id: string
  /** Its name, size in KB and path. */
  wjmc?: string
  wjdx?: string
  wjlj?: string
  djsj?: string
  /** Who attached it: names and numbers of employee and department. */
  djrmc?: string
  djrbh: string
  djmdmc?: string
  djmdbh: string
}

export const GetZnjlwjxxByIdFv = (strJlid: string, strBdid: string, PageNo: number) =>
  serviceCall<AttachmentItem[]>('GetZnjlwjxxByIdFv', {
    ...loginFields(),
    strJlid,
    strBdid,
    PageNo,
    PageSize: 10,
  })

/** The files of the record that a page was opened with. */
export const recordAttachments = ({ strBdlb, strBdbh = '', strBdid = '', strBdmc = '' }: Query) =>
  subList({
    load: (_, pageNo) => GetZnjlwjxxByIdFv(strBdbh, strBdid, pageNo),
    hasNext: ({ count }) => Number(count) >= 10,
    prepareRow(sent: AttachmentItem) {
      const item = given(sent)
      return { ...item, djsj: exactTime(item.djsj), file: storedAttachment(item.wjlj) }
    },
    add: {
      right: () => moduleRight(strBdmc, '新增 ', `该用户没有新增${strBdmc}权限`),
      open: () =>
        openPage('/packageC/pages/Znbd/ZnjlFjAdd/ZnjlFjAdd', { strBdmc, strBdid, strBdbh, strBdlb }),
    },
    actions: [
      {
        label: '删除',
        icon: 'gzq_sc',
        ask: '是否删除此条信息?',
        right: ({ djmdbh, djrbh }) =>
          recordRight(strBdmc, '删除', { bmbh: djmdbh, ygbh: djrbh }, '该用户没有删除附件权限'),
        request: ({ id }) => DeleteWjxxFv('file', id),
        done: ['删除附件成功', 500],
        failed: { '0001': '删除附件失败' },
        tellsBelow: 6,
      },
    ],
  })
