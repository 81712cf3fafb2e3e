import type { Call } from '@/designs/calls'
import { serviceCall } from '@/service/call'
import { session } from '@/service/session'

/** One page of the calls with a customer. */
export const GetThjlByKyidFv = (strKyid: string, PageNo: number) =>
  serviceCall<Call[]>('GetThjlByKyidFv', {
    lj: session.conn,
    strToken: session.token,
    strKyid,
    PageNo,
    PageSize: 10,
  })
