import { serviceCall, singleRow } from '@/service/call'
import { loginFields } from '@/service/session'
import { shortTime } from '@/utils/dates'
import { given, linesOf } from '@/utils/util'

/** What a visitor wants from the company. */
export interface VisitorMessage {
  id: string
  /** When it was left, by whom, and the visitor's telephone and text. */
  lysj?: string
  xm?: string
  sj?: string
  nr?: string
  /** Department, number and name of the employee whom it belongs to; "0" or nothing: it is nobody's. */
  ssbmbh?: string
  ssrbh?: string
  ssrmc?: string
  /** "1" = handled, when and how. */
  sfcl?: string
  clsj?: string
  clxq?: string
  /** Who handled it: the name in lists, and what the message itself says. */
  cjrmc?: string
  clbmbh?: string
  clbmmc?: string
  clrbh?: string
  clrmc?: string
}

export const messageFilters = () => ({
  strClzt: '',
  strRqlx: '',
  strKssj: '',
  strJssj: '',
  strBmbh: '',
  strYgbh: '',
  strGjz: '',
})

export const GetXqlyListFv = (filters: ReturnType<typeof messageFilters>, PageNo: number) =>
  serviceCall<VisitorMessage[]>('GetXqlyListFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

/** A message without the service's word for nothing, which its visitor may have written all the same. */
export const messageRow = (sent: VisitorMessage): VisitorMessage => ({ ...given(sent), nr: sent.nr })

export async function GetXqlyByIdFv(strLyid: string) {
  const reply = await serviceCall<VisitorMessage[]>('GetXqlyByIdFv', { ...loginFields(), strLyid })
  return singleRow(reply, messageRow)
}

/** Who handled a message, when and how; without a handler it counts as open. */
export const noHandling = { strClbmbh: '', strClrbh: '', strClrqsj: '', strClxq: '', strSfcl: '' }

/** `Czlx` 1 deletes a message, 2 stores how it was handled. */
export const ModifyLyxxFv = (Czlx: 1 | 2, strLyid: string, handling = noHandling) =>
  serviceCall('ModifyLyxxFv', { ...loginFields(), Czlx, strLyid, ...handling })

/** What a row of the list tells, by its labels. */
export const messageLines = (row: VisitorMessage): Record<string, string | undefined> => ({
  留言时间: shortTime(row.lysj),
  姓名: row.xm,
  电话: row.sj,
  留言内容: linesOf(row.nr),
  所属员工: row.ssrmc,
  是否处理: row.sfcl === '1' ? '已处理' : '未处理',
  处理详情: linesOf(row.clxq),
  处理人: row.cjrmc,
  处理时间: shortTime(row.clsj),
})
