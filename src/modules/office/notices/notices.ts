import { htmlCall, serviceCall } from '@/service/call'
import { session } from '@/service/session'

// These operations spell the token's field otherwise.
const reader = () => ({ lj: session.conn, token: session.token })

export interface NoticeRow {
  id: string
  /** Title, and time of registration. */
  bt: string
  djsj: string
  /** The author's photo, department and name. */
  djygtp: string
  djbmmc: string
  djygxm: string
  /** Kind, and whether it is pinned. */
  lb: string
  sfzd: string
  /** Excerpt of the body, which arrives after the row. */
  nr: string
}

/** The latest notices. */
export const GetGgtzListFv = () =>
  serviceCall<NoticeRow[]>('GetGgtzListFv', {
    ...reader(),
    lb: '',
    fl: '',
    gjzlx: '',
    gjz: '',
    rqlx: '',
    kssj: '',
    jssj: '',
    bmbh: '',
    PageNo: 1,
    PageSize: 2,
  })

/** The body of a notice, as HTML. */
export const GetXwggXqNr = (strId: string) => htmlCall('GetXwggXqNr', { ...reader(), strLx: 'xwgg', strId })
