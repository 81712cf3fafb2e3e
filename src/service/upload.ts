import { uploadFile } from '@/phone/http'
import { log } from '@/utils/log'
import { readReply } from './call'
import { loginFields, session } from './session'

export type UploadProgress = (percent: number) => void

/** Sends one file to an operation of the company's file host. Never fails, never repeats. */
export async function uploadCall<Value = string>(
  operation: string,
  file: File,
  fields: Record<string, string> = {},
  progress?: UploadProgress,
) {
  const login = { strDbid: session.dbid, ...loginFields() }
  const address = `${session.webname2}/PhoneService.asmx/${operation}`
  const body = await uploadFile(address, file, { ...login, ...fields }, progress).catch(error => {
    log('warn', operation, error)
    return undefined
  })
  return readReply<Value>(operation, body)
}

/** What a picture belongs to: the category and id of its record, its caption, and where it was taken. */
export interface PictureOwner {
  strBdlb: string
  strBdbh: string
  strTpmc: string
  strBz?: string
  strDdmc?: string
  strDddz?: string
  strJingdu?: string
  strWeidu?: string
}

/** Stores one picture of a record. "1001": without the right to do so. */
export const AddImageForAndroidFv = (file: File, owner: PictureOwner, progress?: UploadProgress) =>
  uploadCall(
    'AddImageForAndroidFv',
    file,
    {
      strYgbh: session.dlygbh,
      strBmbh: session.dlbmbh,
      strBz: '',
      strDdmc: '',
      strDddz: '',
      strJingdu: '',
      strWeidu: '',
      ...owner,
    },
    progress,
  )
