import type { Query } from '@/framework/pages'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

/** A process that the company has set up, and that can be started on its objects. */
export interface Scheme {
  id: string
  famc?: string
}

export const GetLcjdLxListFv = () => serviceCall<Scheme[]>('GetLcjdLxListFv', loginFields())

export const AddLcjdFv = (strFaid: string, { strBdlb, strBdbh }: Query) =>
  serviceCall('AddLcjdFv', { ...loginFields(), strFaid, strBdlb, strBdbh })
