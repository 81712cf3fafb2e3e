import { serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { uploadCall, type UploadProgress } from '@/service/upload'

/** Replaces a picture of the user's: 0 the photo, 1 the certificate, 2 the code. Gives its path. */
export const ModifyYgxxFv = (file: File, strTplx: number, progress: UploadProgress) =>
  uploadCall('ModifyYgxxFv', file, { strTplx: String(strTplx) }, progress)

export const ModifyYgMmFv = (strYMm: string, strXMm: string) =>
  serviceCall('ModifyYgMmFv', { ...loginFields(), strYMm, strXMm, strDbid: session.dbid })
