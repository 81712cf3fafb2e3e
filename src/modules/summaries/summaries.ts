import { useLoading } from '@/designs/page/loading'
import { recordRight } from '@/designs/page/rightCheck'
import { packedHtmlCall, type RequestFields, rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { firstOfMonth, today } from '@/utils/dates'
import { given } from '@/utils/util'

/** What an employee writes about the work done, for a superior to review. */
export interface Summary {
  ID: string
  /** Title, content, and what the assistant has gathered. */
  bt?: string
  gznr?: string
  ainr?: string
  /** Name of the template; the content of such a summary is changed on a computer. */
  mbmc?: string
  /** Who wrote it and when: numbers and names of department and employee, and the photo. */
  djbmbh?: string
  djbmmc?: string
  djrbh?: string
  djrmc?: string
  djrtp?: string
  djsj?: string
  /** The stars of the review, "1" to "5"; anything else: there is none yet. */
  zjpx?: string
  /** The review, whose it is, and when. */
  dpnr?: string
  dpbmmc?: string
  dprmc?: string
  dpsj?: string
}

/** The filters of the list as they stand when it opens. */
export const summaryFilters = () => ({
  /** Stars of the review, "0" = none yet. */
  strDpzt: '',
  /** Kind of date ("djsj" writing, "dpsj" review) and range. */
  strRqlx: '',
  strKssj: firstOfMonth(),
  strJssj: today(),
  /** Department and number of the author. */
  strDjbmbh: '',
  strDjrbh: '',
  /** Keyword and searched field. */
  strGjz: '',
  strGjzlx: 'bt',
})

/** One page of the summaries that the user may see. */
export const GetGzzjListFv = (filters: ReturnType<typeof summaryFilters>, PageNo: number) =>
  serviceCall<Summary[]>('GetGzzjListFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

const GetGzzjByIdFv = (strId: string) => serviceCall<Summary[]>('GetGzzjByIdFv', { ...loginFields(), strId })

/** What a summary says, as HTML; with that of its template, if it has one. */
export const GetGzzjXqByIdFv = (strId: string) =>
  packedHtmlCall('GetGzzjXqByIdFv', { ...loginFields(), strId })

/** `strCzlx` 1 adds a summary, 2 changes, 3 reviews, 4 deletes the summary `strGzzjid`; what isn't among the `fields` goes empty. */
export const AddOrUpdateDpgzzjFv = (strCzlx: 1 | 2 | 3 | 4, fields: RequestFields) =>
  serviceCall<string>('AddOrUpdateDpgzzjFv', {
    ...loginFields(),
    strGzzjid: '',
    strBt: '',
    strGznr: '',
    strZjpx: '',
    strDpnr: '',
    ...fields,
    strCzlx,
  })

/** A summary without what the service calls "暂无"; its author's own words stay. */
export const summaryRow = (sent: Summary): Summary => ({ ...given(sent), bt: sent.bt, gznr: sent.gznr })

/** How many stars a review gave; empty for none. */
export const starsOf = ({ zjpx = '' }: Summary) => (/^[1-5]$/.test(zjpx) ? zjpx : '')

/** May the user do this with a summary of this author? */
export const summaryRight = (action: string, { djbmbh = '', djrbh = '' }: Summary) =>
  recordRight('工作总结', action, { bmbh: djbmbh, ygbh: djrbh }, `该用户没有${action}总结权限`)

/** One summary; a page takes over what it needs of it each time it is read. */
export const useSummary = (strZjid: string, read: (summary: Summary) => void) =>
  useLoading(async () => {
    const reply = await GetGzzjByIdFv(strZjid)
    const value = rowsOf(reply).map(summaryRow).at(-1)
    if (value) read(value)
    return { ...reply, value }
  })

/** Why a summary can't be saved. What comes from a template isn't written here. */
export function summaryFault({ strBt, strGznr }: { strBt: string; strGznr: string }, stored?: Summary) {
  if (!strBt) return '请输入标题!'
  if (!strGznr && !stored?.mbmc) return '请输入工作内容'
}
