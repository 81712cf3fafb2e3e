import type { FieldSettings, StoredRecord } from '@/designs/configured-form/fieldSettings'
import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'

/** The fields of the contact form's main block, and of the supplementary one. */
const GetLxrLrszFv = () => serviceCall<FieldSettings[]>('GetLxrLrszFv', loginFields())
const GetLxrBcxxszFv = () => serviceCall<FieldSettings[]>('GetLxrBcxxszFv', loginFields())

/** What the form of a new contact and that of a stored one have in common. */
export const contactForm = {
  strYmlx: 'lxradd',
  settings: [GetLxrLrszFv, GetLxrBcxxszFv],
  // Without its fields a contact would be saved without name and phone.
  settingsCodes: ['1000'],
  chunks: 4,
  whole: true,
  duplicates: { strYmlx: 'lxraddCc' },
  linkOf: ({ khvalue }: { khvalue: string }) => khvalue,
} as const

/** One contact as stored, the only one of a list. */
export const GetLxrByIdFv = (strid: string) =>
  serviceCall<StoredRecord[]>('GetLxrByIdFv', { lj: session.conn, token: session.token, strid })

/** Adds a contact to an object. "0003": the phone is known already. */
export const AddLxrFv = (fields: RequestFields) => serviceCall('AddLxrFv', { ...loginFields(), ...fields })

/** Changes the fields that it is sent. */
export const UpdateLxrFv = (fields: RequestFields) =>
  serviceCall('UpdateLxrFv', { ...loginFields(), ...fields })
