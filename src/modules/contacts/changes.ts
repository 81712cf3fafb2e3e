import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

const change = (operation: string) => (fields: RequestFields) =>
  serviceCall<string>(operation, {
    ...loginFields(),
    ...fields,
    strMacdz: '',
    strZjmc: '',
  })

/** Makes an employee the registrant or the maintainer of an object. "0002": there is no such object. */
export const ModifyDjrByBdlbBdbhFv = change('ModifyDjrByBdlbBdbhFv')
export const ModifyWhrByBdlbBdbhFv = change('ModifyWhrByBdlbBdbhFv')

/** Gives a customer another status. */
export async function UpdateKyztByIDFv(fields: RequestFields) {
  const reply = await change('UpdateKyztByIDFv')(fields)
  // The text for the user stands in `value`, whatever the code.
  return { ...reply, message: reply.value || reply.message }
}

/** Applies for an object to be locked for an employee until a date. */
export const SqfpByBdlbBdbhFv = change('SqfpByBdlbBdbhFv')
