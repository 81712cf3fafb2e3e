import type { Department } from '@/designs/departments'
import { EventBus } from '@/framework/EventBus'
import type { Page } from '@/framework/pages'
import { serviceCall, type RequestFields } from '@/service/call'
import { session } from '@/service/session'

const change = (operation: string) => (fields: RequestFields) =>
  serviceCall<string>(operation, {
    ...{ lj: session.conn, strToken: session.token, ...fields },
    ...{ strMacdz: '', strZjmc: '' },
  })

/** Makes an employee the registrant or the maintainer of an object. "0002": there is no such object. */
export const ModifyDjrByBdlbBdbhFv = change('ModifyDjrByBdlbBdbhFv')
export const ModifyWhrByBdlbBdbhFv = change('ModifyWhrByBdlbBdbhFv')

/** Gives a customer another status. The text for the user stands in `value`, whatever the code. */
export const UpdateKyztByIDFv = change('UpdateKyztByIDFv')

/** Applies for an object to be locked for an employee until a date. */
export const SqfpByBdlbBdbhFv = change('SqfpByBdlbBdbhFv')

/** The departments with their employees, for the pages that hand something over and for the calls. */
export const GetListQyygbmb = () => serviceCall<Department[]>('GetListQyygbmb', { lj: session.conn })

/** The customer below shows what was changed: when its user comes back or, if that has happened already, at once. */
export function refreshCustomer(page: Page<object>) {
  if (page.onTop) page.tellBelow({ onloadsx: 1 })
  else EventBus.$emit('customerUpdated', { refresh: true })
}
