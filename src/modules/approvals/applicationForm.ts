import type { FieldSettings } from '@/designs/configured-form/fieldSettings'
import type { FormRow } from '@/designs/configured-form/formRows'
import { allRows, type Reply, type RequestFields, rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { uploadCall, type UploadProgress } from '@/service/upload'
import { ownerOf } from './approvals'

/** What an application is made of: a field to be filled in, or a place for an attachment. */
interface Part extends FieldSettings {
  gllx?: string
  /** What a stored application holds in it. */
  zdvalue?: string
}

const isSlot = ({ gllx }: Part) => gllx === '申请时上传附件'

/** The types of application. */
export const GetWdsqLxListFv = () =>
  serviceCall<{ id: string; lcmc?: string }[]>('GetWdsqLxListFv', loginFields())

/** What an application of a type is made of. */
export async function GetWdsqGlzdFv(strId: string) {
  const reply = await serviceCall<Part[]>('GetWdsqGlzdFv', { ...loginFields(), strId, strSjLx: 1 })
  const parts = rowsOf(reply)
  return {
    ...reply,
    value: parts.filter(({ gllx }) => gllx === '申请时填写项'),
    slots: parts.filter(isSlot).map(({ zdmc: name, sfbt }) => ({
      name,
      required: sfbt === '1',
      kind: '',
      remark: '',
    })),
  }
}

/** The kinds of attachment. */
export async function GetSpsqFjlx() {
  const reply = await serviceCall<{ mc: string }[]>('GetSpsqFjlx', loginFields())
  return allRows(reply, ({ mc }) => mc)
}

/** Files an application; `value` is its id. */
export const AddWdsqFv = (fields: RequestFields) =>
  serviceCall<string>('AddWdsqFv', { ...loginFields(), ...fields })

/** Stores the attachment of a new application: its kind, the name of its place, and a remark. */
export const AddWjjlForAndroidFv = (
  file: File,
  applicationId: string,
  attachment: { strWjlx: string; strWjmc: string; strWjms: string },
  progress: UploadProgress,
) => uploadCall('AddWjjlForAndroidFv', file, { ...ownerOf(applicationId), ...attachment }, progress)

/** The fields of a stored application with their values. */
export async function GetSqjlZdByIdFv(strSqid: string): Promise<Reply<FieldSettings[]>> {
  const reply = await serviceCall<Part[]>('GetSqjlZdByIdFv', { ...loginFields(), strSqid })
  const fields = rowsOf(reply).filter(part => !isSlot(part))
  return { ...reply, value: fields.map(({ zdvalue: value = '', ...field }) => ({ ...field, value })) }
}

/** Changes the fields that it is sent. */
export const UpdateWdsqFv = (strSqid: string, fields: RequestFields) =>
  serviceCall('UpdateWdsqFv', { ...loginFields(), strSqid, ...fields })

/** What the forms of new and of stored applications have in common. */
export const applicationForm = {
  strYmlx: 'wdsqadd',
  settingsCodes: ['1000'],
  chunks: 4,
  duplicates: { strYmlx: 'WdsqaddCc' },
  linkOf: (row: FormRow) => row.gldxid,
} as const
