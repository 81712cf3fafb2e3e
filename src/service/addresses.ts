import { globalData } from '@/globalData'
import { session } from './session'

/** A static picture or page on the service's own host: staticFile('/fvxcxtp/common/headimg.png'). */
export const staticFile = (path: string) => new URL(globalData.dataurl).origin + path

/** What a page or the service wrote as an address, in full: only a path lies under the base. */
export function fullAddress(base: string, address: string) {
  if (/^[a-z][a-z+.-]*:/i.test(address)) return address
  return address.startsWith('//') ? `https:${address}` : base + address
}

/** Address of what the service names by its path under a base; empty when there is none. */
export const addressUnder = (base: string, path: string | undefined) =>
  !path || path === '暂无' ? '' : fullAddress(base, path)

/** Address of a picture that the service names by its path; empty when there is none. */
export const picture = (path: string | undefined) => addressUnder(session.webname, path)

/** The same for pictures and files that lie on the company's file host. */
export const hostedFile = (path: string | undefined) => addressUnder(session.webname2, path)

/** The same for call recordings. */
export const recording = (path: string | undefined) => addressUnder(globalData.vediourl, path)

/** One company's pictures lie in a folder of another name than its lists say. */
export const movedPicture = (path: string | undefined) =>
  session.dbid === '10858' ? path?.replace('/uploads', '/uploads_dmw') : path
