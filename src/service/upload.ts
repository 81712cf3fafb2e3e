import { largestUpload, uploadFile } from '@/phone/http'
import { log } from '@/utils/log'
import { asUser } from './login'
import { noReply, readReply, type Reply } from './reply'
import { loginFields, session } from './session'

export type UploadProgress = (percent: number) => void

/** Sends one file to an operation of the company's file host, or of another `host`. Never fails, never repeats. */
export async function uploadCall<Value = string>(
  operation: string,
  file: File,
  fields: Record<string, string> = {},
  progress?: UploadProgress,
  host = session.webname2,
): Promise<Reply<Value>> {
  if (file.size > largestUpload) {
    const limit = Math.floor(largestUpload / 1024 / 1024)
    return { code: noReply, message: `手机应用最大可上传${limit}MB的文件，请用浏览器上传` }
  }
  const login = { strDbid: session.dbid, ...loginFields() }
  const address = `${host}/PhoneService.asmx/${operation}`
  return asUser(operation, { ...login, ...fields }, async fields => {
    const body = await uploadFile(address, file, fields, progress).catch(error => {
      log('warn', operation, error)
      return undefined
    })
    return readReply<Value>(operation, body)
  })
}

/** The object that a file belongs to, by its category and id. */
interface Owner {
  strBdlb: string
  strBdbh: string
}

/** What a picture belongs to, its caption, and where it was taken. */
export interface PictureOwner extends Owner {
  strTpmc: string
  strBz?: string
  strDdmc?: string
  strDddz?: string
  strJingdu?: string
  strWeidu?: string
}

const uploader = () => ({ strYgbh: session.dlygbh, strBmbh: session.dlbmbh })

/** What a picture is sent with. */
export const pictureFields = (owner: PictureOwner) => ({
  ...uploader(),
  strBz: '',
  strDdmc: '',
  strDddz: '',
  strJingdu: '',
  strWeidu: '',
  ...owner,
})

/** Stores one picture of a record. "1001": without the right to do so. */
export const AddImageForAndroidFv = (
  file: File,
  owner: PictureOwner,
  progress?: UploadProgress,
  host?: string,
) => uploadCall('AddImageForAndroidFv', file, pictureFields(owner), progress, host)

/** The same; `strQdlx` is "1" for tasks and assessments, "2" for viewings and visits. */
export const AddImageForAndroidFv_V2 = (
  file: File,
  owner: PictureOwner & { strQdlx: '1' | '2' },
  progress?: UploadProgress,
) => uploadCall('AddImageForAndroidFv_V2', file, pictureFields(owner), progress)

/** What people enter about a floor plan; its numbers of rooms, halls and baths are empty or "1" to "10". */
export interface FloorPlanFields {
  strTpmc: string
  strBz: string
  strMj: string
  strCx: string
  strJs: string
  strJt: string
  strJw: string
}

/** Stores one floor plan of a record. "1001": without the right to do so. */
export const AddImageForAndroidHxtFv = (
  file: File,
  plan: Owner & FloorPlanFields,
  progress?: UploadProgress,
) => uploadCall('AddImageForAndroidHxtFv', file, { ...uploader(), ...plan }, progress)

/** Stores one attachment of any kind: its title, remark and type, and its size in KB where the page gives it. */
export const AddFileForAndroidFv_V1 = (
  file: File,
  attachment: Owner & { strTpmc: string; strLx: string; strBz?: string; strWjdx?: string },
  progress?: UploadProgress,
) =>
  uploadCall(
    'AddFileForAndroidFv_V1',
    file,
    { ...uploader(), strBz: '', strWjdx: '', ...attachment },
    progress,
  )

/** Stores one video among an object's attachments, under a theme or none. */
export const AddFjVideoForAndroidFv = (
  file: File,
  video: Owner & { strSplx: string },
  progress?: UploadProgress,
) => uploadCall('AddFjVideoForAndroidFv', file, { ...uploader(), strDkh: '', ...video }, progress)

/** Stores one video of a record; its orientation is in degrees. */
export const AddVideoForAndroidFv = (
  file: File,
  video: Owner & { strSplx: string; strPlat: string; strIsPortrait: string; strOrientation: string },
  progress?: UploadProgress,
) => uploadCall('AddVideoForAndroidFv', file, { ...uploader(), strDkh: '', ...video }, progress)
