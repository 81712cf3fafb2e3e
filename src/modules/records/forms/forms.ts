import type { FieldSettings } from '@/designs/configured-form/fieldSettings'
import { type StoredValue, storedValue } from '@/designs/configured-form/storedValue'
import { type Reply, type RequestFields, rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

/** The fields of a form; one with automatic numbers begins with the next of them. */
export async function GetZnjlLrszFv_V1(strBdid: string): Promise<Reply<FieldSettings[]>> {
  const reply = await serviceCall<FieldSettings[]>('GetZnjlLrszFv_V1', { ...loginFields(), strBdid })
  return {
    ...reply,
    value: rowsOf(reply).map(field => ({ ...field, mrz: field.zzbhzdname || field.mrz })),
  }
}

/** A new number for a field that is known by the one that it began with. */
export const GetZnjlBhFv = (strBdid: string, { zzbhzdname, bhqsgs, qz }: FieldSettings) =>
  serviceCall<string>('GetZnjlBhFv', {
    ...loginFields(),
    strBdid,
    strBhzdmc: zzbhzdname,
    strSzcd: bhqsgs,
    strQz: qz,
  })

/** Does another record of the form have this value? "0002": it does, as `message` says. */
export const ZnjlZdValueSfcfFv = (strBdid: string, strZdname: string, strZdValue: string) =>
  serviceCall('ZnjlZdValueSfcfFv', { ...loginFields(), strBdid, strZdname, strZdValue })

/** Adds a record; `value` is its id and whether its form keeps follow-ups and reminders, joined by ",". */
export const AddZnjlFv_V1 = (fields: RequestFields) =>
  serviceCall<string>('AddZnjlFv_V1', { ...loginFields(), ...fields })

/** A field with what a record holds in it. */
interface StoredField extends FieldSettings, StoredValue {
  txfs: string
  /** What else a form may list beside its fields. */
  gllx?: string
}

const storedFields = (operation: string) => async (strJlid: string, strBdid: string) => {
  const reply = await serviceCall<StoredField[]>(operation, { ...loginFields(), strJlid, strBdid })
  const fields = rowsOf(reply).filter(({ gllx }) => !gllx || gllx === '填写项')
  return { ...reply, value: fields.map(field => ({ ...field, value: storedValue(field) })) }
}

/** The fields of a record with their values; the second also says which of them may be changed by themselves. */
export const GetZnjlZdByIdFv = storedFields('GetZnjlZdByIdFv')
export const GetZnjlZdByIdFv_V1 = storedFields('GetZnjlZdByIdFv_V1')

/** Both change only the fields that they are sent. */
export const UpdateZnjlFv_V1 = (fields: RequestFields) =>
  serviceCall('UpdateZnjlFv_V1', { ...loginFields(), ...fields })
export const UpdateBfZnjlFv = (fields: RequestFields) =>
  serviceCall('UpdateBfZnjlFv', { ...loginFields(), ...fields })
