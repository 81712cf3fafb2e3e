import { type Reply, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { settings } from '@/settings'
import { given } from '@/utils/util'

/** A question to the assistant, with its answer. */
export interface AiChatRecord {
  id: string
  /** The record that it is about, and its form; empty for a question about nothing in particular. */
  bdbh?: string
  bdid?: string
  /** What the record is called: after the question, and as the title of its page; and that page's flags. */
  gjnr?: string
  glnr?: string
  sfygj?: string
  sfytx?: string
  aisjmc?: string
  /** The question, and the answer as HTML. */
  srsj?: string
  scsj?: string
  mxmc?: string
  /** Who asked, and when. */
  cjrbh?: string
  cjrmc?: string
  cjbmmc?: string
  cjsj?: string
}

/** What was asked about an object, the newest first; about none when both fields are empty. */
export async function GetDbWebChatListNbXqFv(strBdlb: string, strBdbh: string, PageNo: number) {
  const reply = await serviceCall<AiChatRecord[]>('GetDbWebChatListNbXqFv', {
    ...loginFields(),
    strLx: '1',
    strLy: 'doubao',
    strBdlb,
    strBdbh,
    PageNo,
    PageSize: 10,
  })
  // People may ask, and be told, the service's word for nothing.
  return { ...reply, value: rowsOf(reply).map(row => ({ ...given(row), srsj: row.srsj, scsj: row.scsj })) }
}

/** The question that the service composes out of a record; empty when there is nothing to ask. */
export const GetFsDataByIdFv = (strAisjid: string, strBdbh: string) =>
  serviceCall<string>('GetFsDataByIdFv', { ...loginFields(), strAisjid, strBdbh })

interface Question {
  strBdlb: string
  strBdbh: string
  strAisjid: string
  strAisjmc: string
  strFsdata: string
  strCjsj: string
}

/** Asks the assistant, which takes its time. Answers with HTML and the id of the stored record. */
export async function AddDbWebChatNbFv(question: Question): Promise<Reply<{ scsj: string; id: string }>> {
  const fields = { strDbid: session.dbid, ...loginFields(), ...question }
  const host = `${settings.aiQuestionHost}/PhoneService.asmx`
  const { value, ...reply } = await serviceCall<string>('AddDbWebChatNbFv', fields, host)
  const [scsj = '', id = ''] = String(value ?? '').split('@@@186@@@')
  return { ...reply, value: { scsj, id } }
}
