import { addressUnder } from '@/service/addresses'
import { session } from '@/service/session'
import { settings } from '@/settings'

/** Address of a picture that posters and business cards are made from; empty when there is none. */
export const templatePicture = (path: string | undefined) =>
  addressUnder(`${settings.templateHost}/vtkerp2013/`, path)

/**
 * The picture of the QR code that leads customers to an employee, the signed-in one if nobody is named. `host` is
 * `shareWebHost` or, for the micro-site, `publicShareHost`.
 */
export const qrPicture = (host = settings.shareWebHost, ygid = session.dlygbh) =>
  `${host}/doruz/crmewm.aspx?${new URLSearchParams({ lx: '3', webappper: `webapp${session.dbid}`, ygid, v: '1' })}`
