import { type Option, valueNames } from '@/designs/company/valueLists'
import type { Place } from '@/designs/places/mapService'
import type { SignIn } from '@/designs/places/signIns'
import type { Query } from '@/framework/pages'
import { type Reply, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { pictureFields, type PictureOwner, uploadCall, type UploadProgress } from '@/service/upload'
import { today } from '@/utils/dates'

/** How often the user has signed in today. */
export const GetQdglCountFv = () =>
  serviceCall<string>('GetQdglCountFv', {
    ...loginFields(),
    strBmbh: session.dlbmbh,
    strYgbh: session.dlygbh,
    strQdrq: today(),
    strLx: '',
    strId: '',
  })

/** Whose sign-ins, and of which day (YYYY-MM-DD). */
interface DayOf {
  strBmbh: string
  strYgbh: string
  strQdrq: string
}

/** One page of them. "1001": without the right to see them. */
export const GetQdglListFv = ({ strBmbh, strYgbh, strQdrq }: DayOf, PageNo: number, PageSize = 10) =>
  serviceCall<SignIn[]>('GetQdglListFv', {
    ...loginFields(),
    strBmbh,
    strYgbh,
    strQdrq,
    PageNo,
    PageSize,
    strLx: '',
    strId: '',
  })

/** A single one, by its id. */
export const signInById = (strId: string) =>
  serviceCall<SignIn[]>('GetQdglListFv', {
    ...loginFields(),
    strBmbh: '',
    strYgbh: '',
    strQdrq: '',
    PageNo: 1,
    PageSize: 1,
    strLx: '',
    strId,
  })

/** One page of the sign-ins for the record that a page was opened with. */
export const GetZnjlQdxxByIdFv = ({ strBdbh, strBdlb, strBdid }: Query, PageNo: number) =>
  serviceCall<SignIn[]>('GetZnjlQdxxByIdFv', {
    ...loginFields(),
    strBdbh,
    strBdlb,
    strBdid,
    PageNo,
    PageSize: 10,
  })

/** Whose sign-ins the user may see: `value` is a department's number, or empty for everybody's. */
export const GetCkqdQx = () => serviceCall<string>('GetCkqdQx', { ...loginFields(), strYgbh: session.dlygbh })

/** The forms at whose records people sign in. */
const GetZnjlQdMenuFv = () => serviceCall<{ id: string; bdmc: string }[]>('GetZnjlQdMenuFv', loginFields())

/** The company's own types of sign-in, which are about a customer or nothing. */
export async function signInTypes(): Promise<Reply<Option[]>> {
  const types = await valueNames('签到类型')
  return { ...types, value: types.value?.map(label => ({ label, value: '' })) }
}

/** The forms whose records a sign-in can be about instead, with their ids. */
export const signInForms = async (): Promise<Option[]> =>
  rowsOf(await GetZnjlQdMenuFv()).map(({ id, bdmc }) => ({ label: bdmc, value: id }))

/** Where somebody signs in, as requests say it. */
export const placeFields = ({ title, address, longitude, latitude }: Place) => ({
  strDdmc: title,
  strDddz: address,
  strJingdu: String(longitude),
  strWeidu: String(latitude),
})

/** What a sign-in says: its remark, its type, and the object or records that it is about. */
export interface SignInFields {
  strBdlb: string
  strBdbh: string
  strLx: string
  strBz: string
}

const addition = (operation: string, place: Place, fields: SignInFields) =>
  serviceCall<string>(operation, {
    ...loginFields(),
    ...placeFields(place),
    strBmbh: session.dlbmbh,
    strYgbh: session.dlygbh,
    ...fields,
  })

/** Stores a sign-in at a record; `value` is its id. */
export const AddYgQdjlFv = (place: Place, fields: SignInFields) => addition('AddYgQdjlFv', place, fields)

/** The same for any sign-in; `strQdlx` is "2" at records of a form, else "1". */
export const AddYgQdjlFv_V2 = (place: Place, fields: SignInFields & { strQdlx: string }) =>
  addition('AddYgQdjlFv_V2', place, fields)

/** Stores a photo of a sign-in at a record. "1001": without the right to do so. */
export const AddImageForAndroidQdFv = (file: File, owner: PictureOwner, progress: UploadProgress) =>
  uploadCall('AddImageForAndroidQdFv', file, pictureFields(owner), progress)

/** The same for any sign-in. */
export const AddImageForAndroidQdFv_V1 = (
  file: File,
  owner: PictureOwner & { strQdlx: string },
  progress: UploadProgress,
) => uploadCall('AddImageForAndroidQdFv_V1', file, pictureFields(owner), progress)
