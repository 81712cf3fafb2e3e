import type { LinkedObject } from '@/designs/company/linkedObject'
import { hostedFile } from '@/service/addresses'
import { serviceCall } from '@/service/call'
import { loginFields, session, unaskedLogin } from '@/service/session'
import { timeOf } from '@/utils/dates'
import { given } from '@/utils/util'

/** What an AI model wrote for an employee, kept as a note. */
interface AiNote extends LinkedObject {
  id: string
  /** Who made it: photo, name and department, and the numbers of both. */
  cjrtp?: string
  cjrmc?: string
  cjbmmc?: string
  cjrbh: string
  cjbmbh: string
  cjsj?: string
  /** The form of the record that it belongs to. */
  newbdmc?: string
  /** Model, title and description, and the title under which it is shared. */
  aimx?: string
  bt?: string
  ms?: string
  zfbt?: string
}

/** What notes are asked for by: an object, a keyword in one of their texts, a model, and a range of one of their dates. */
export const noteFilters = (some: { strGjzlx?: string; strBdlb?: string; strBdbh?: string }) => ({
  strBdlb: '',
  strBdbh: '',
  strGjz: '',
  strGjzlx: '',
  strAimx: '',
  strRqlx: '',
  strKssj: '',
  strJssj: '',
  ...some,
})

/** One page of notes. */
export const GetAibjFv = (filters: ReturnType<typeof noteFilters>, PageNo: number) =>
  serviceCall<AiNote[]>('GetAibjFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

export const DelAibjFv = (strId: string) =>
  serviceCall('DelAibjFv', { ...unaskedLogin(), lj: session.conn, strId })

/** A note ready to be shown. */
export function noteRow(sent: AiNote) {
  const note = given(sent)
  return {
    ...note,
    photo: hostedFile(note.cjrtp),
    time: timeOf(note.cjsj),
    sharedTitle: note.zfbt || note.bt || '',
  }
}
export type NoteRow = ReturnType<typeof noteRow>
