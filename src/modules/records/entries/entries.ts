import { subList } from '@/designs/list/subList'
import { moduleRight, recordRight } from '@/designs/page/rightCheck'
import { openPage, type Query } from '@/framework/pages'
import { picture } from '@/service/addresses'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { timeOf } from '@/utils/dates'
import { cut, delHtmlTag, given } from '@/utils/util'

/** A note in the running log of a record. */
interface RecordEntry {
  id: string
  /** Category, and the text, which may be HTML. */
  dtfl?: string
  dtxq?: string
  djsj?: string
  /** Who wrote it: name, department and photo. */
  djrmc?: string
  djbmmc?: string
  ygtp?: string
  /** Whom it belongs to: numbers of department and employee. */
  djbmbh2: string
  djrbh2: string
}

/** One page of a record's entries. */
export const GetZnjlDtxxByIdFv = ({ strBdlb, strBdbh }: Query, PageNo: number) =>
  serviceCall<RecordEntry[]>('GetZnjlDtxxByIdFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    PageNo,
    PageSize: 10,
  })

/** One entry, for editing. */
export const GetDtxxByIdFv = (strDtid: string) =>
  serviceCall<RecordEntry[]>('GetDtxxByIdFv', { ...loginFields(), strDtid, PageNo: 1, PageSize: 1 })

/** `Czlx` 1 adds an entry to a record, 2 changes and 3 deletes the entry `strDtid`. */
export const ModifyDtxxFv = (Czlx: 1 | 2 | 3, { strBdlb, strBdbh }: Query, strDtid: string, strDtxq = '') =>
  serviceCall<string>('ModifyDtxxFv', { ...loginFields(), Czlx, strDtid, strBdlb, strBdbh, strDtxq })

/** An entry ready to be shown. */
function entryRow(sent: RecordEntry) {
  const entry = given(sent)
  return {
    ...entry,
    text: delHtmlTag(sent.dtxq),
    time: timeOf(entry.djsj),
    photo: picture(entry.ygtp),
    djrmc: cut(entry.djrmc, 5),
    djbmmc: cut(entry.djbmmc, 13),
  }
}

export function recordEntries(record: Query) {
  const { strBdlb, strBdbh } = record
  const right = (action: string, { djbmbh2: bmbh, djrbh2: ygbh }: RecordEntry) =>
    recordRight('动态信息', action, { bmbh, ygbh })
  return subList({
    filters: record,
    load: GetZnjlDtxxByIdFv,
    prepareRow: entryRow,
    add: {
      right: () => moduleRight('动态信息', '新增', '该用户没有新增动态权限'),
      open: () => openPage('/packageC/pages/Znbd/ZnjlDtxxAdd/ZnjlDtxxAdd', { strBdlb, strBdbh }),
    },
    actions: [
      {
        label: '编辑',
        icon: 'yellowedit2',
        atHead: true,
        right: row => right('修改', row),
        open: ({ id: strDtid }) =>
          openPage('/packageC/pages/Znbd/ZnjlDtxxUpdate/ZnjlDtxxUpdate', { strDtid, strBdlb, strBdbh }),
      },
      {
        label: '删除',
        icon: 'gzq_sc',
        ask: ' 是否删除动态信息?',
        right: row => right('删除', row),
        request: ({ id }) => ModifyDtxxFv(3, record, id),
        done: ['删除动态成功', 500],
        failed: { '0001': '删除动态失败' },
        tellsBelow: 1,
      },
    ],
  })
}
