import { serviceCall } from '@/service/call'
import { session } from '@/service/session'

// These operations spell the token's field otherwise.
const reader = () => ({ lj: session.conn, token: session.token })

export interface MailRow {
  id: string
  /** Subject, body (HTML) and time of sending. */
  bt: string
  nr: string
  fssj: string
  /** The sender's name, photo and department. */
  fsygxm: string
  fsygtp: string
  fsbmmc: string
  /** The recipient's name, department, its number, and employee number. */
  jsygxm: string
  jsbmmc: string
  jsbmbh: string
  jsrbh: string
  /** 1 = read. */
  sfyd: string
}

/** The latest mails in the user's inbox. */
export const GetQyxxListFv = () =>
  serviceCall<MailRow[]>('GetQyxxListFv', {
    ...reader(),
    lx: 2,
    bmbh: session.dlbmbh,
    ygbh: session.dlygbh,
    kssj: '',
    jssj: '',
    yjzt: '',
    gjz: '',
    PageNo: 1,
    PageSize: 4,
  })
