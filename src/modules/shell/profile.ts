import { serviceCall } from '@/service/call'
import { session } from '@/service/session'
import { uploadCall, type UploadProgress } from '@/service/upload'

const user = () => ({ lj: session.conn, strToken: session.token })

/** The user's own record: name, number, and the paths of photo, qualification certificate and WeChat code. */
export interface Profile {
  ygxm: string
  ygbh: string
  zstp: string | null
  cyzgzzp: string | null
  wxewm: string | null
}

export const GetYgxxxqFv = () => serviceCall<Profile[]>('GetYgxxxqFv', user())

/** Replaces a picture of the user's: 0 the photo, 1 the certificate, 2 the code. Gives its path. */
export const ModifyYgxxFv = (file: File, strTplx: number, progress: UploadProgress) =>
  uploadCall('ModifyYgxxFv', file, { strTplx: String(strTplx) }, progress)

export const ModifyYgMmFv = (strYMm: string, strXMm: string) =>
  serviceCall('ModifyYgMmFv', { ...user(), strYMm, strXMm, strDbid: session.dbid })
