import type { FieldSettings } from '@/designs/configured-form/fieldSettings'
import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { GetKhxxBcxxszFv } from './customerDetail'

/** The fields of the customer form's main block, with their options and defaults. */
const GetKhxxLrszFv_V1 = () => serviceCall<FieldSettings[]>('GetKhxxLrszFv_V1', loginFields())

/** What the form of a new customer and that of a stored one have in common. */
export const customerForm = {
  strYmlx: 'khxxadd',
  settings: [GetKhxxLrszFv_V1, GetKhxxBcxxszFv],
  chunks: 5,
  duplicates: { strYmlx: 'khxxaddCc' },
} as const

/** Adds a customer; `value` is its id. "0002": it exists, `value` then says which one, see `duplicateOf`. */
export const AddKhxxFv_V1 = (fields: RequestFields) =>
  serviceCall<string>('AddKhxxFv_V1', { ...loginFields(), ...fields })

/** Changes the fields that it is sent. */
export const UpdateKhxxFv_V1 = (fields: RequestFields) =>
  serviceCall('UpdateKhxxFv_V1', { ...loginFields(), ...fields })

/** The customer that a new one would repeat: its id, what both have, and whether the user may open it. */
export function duplicateOf(value = '') {
  const [, id = '', text = '', ckxqqx] = /^(.*?);(.*);(.*)$/s.exec(value) ?? []
  return { id, text, mayOpen: ckxqqx === 'True' }
}
