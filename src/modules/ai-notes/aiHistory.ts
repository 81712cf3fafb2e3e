import type { Query } from '@/framework/pages'
import { picture } from '@/service/addresses'
import { htmlCall, serviceCall } from '@/service/call'
import { loginFields, unaskedLogin } from '@/service/session'
import { exactTime } from '@/utils/dates'
import { cut, given } from '@/utils/util'

/** A stored conversation with the AI assistant. */
interface AiHistoryEntry {
  id: string
  /** Who asked: name, department and photo. */
  cjrmc?: string
  cjbmmc?: string
  cjrzst?: string
  cjsj?: string
  /** The model, and the conversation's name. */
  mxmc?: string
  aisjmc?: string
}

/** One page of an object's conversations. */
export const GetAilljlListFv = ({ strBdlb, strBdbh }: Query, PageNo: number) =>
  serviceCall<AiHistoryEntry[]>('GetAilljlListFv', {
    ...loginFields(),
    strBdbh,
    strBdlb,
    PageNo,
    PageSize: 10,
  })

/** The answer, as HTML. */
export const GetAilljlXqNrByDbidFv = ({ strDbid, strId }: Query) =>
  htmlCall('GetAilljlXqNrByDbidFv', { ...unaskedLogin(), strDbid, strId })

const modelNames: Record<string, string> = { doubao: '豆包', undefined: '' }
export const modelName = (mxmc = '') => modelNames[mxmc] ?? mxmc

export function historyRow(sent: AiHistoryEntry) {
  const entry = given(sent)
  return {
    ...entry,
    cjrmc: cut(entry.cjrmc, 5),
    cjbmmc: cut(entry.cjbmmc, 13),
    cjsj: exactTime(entry.cjsj),
    mxmc: modelName(entry.mxmc),
    photo: picture(entry.cjrzst),
  }
}
export type HistoryRow = ReturnType<typeof historyRow>
