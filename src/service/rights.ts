import { noReply, plainCall, serviceCall } from './call'
import { session } from './session'

/** The department and employee numbers of whoever is responsible for a record. */
export interface Owner {
  bmbh: string
  ygbh: string
}

/** What the service said: yes, no, or nothing because it could not be reached. */
export type Allowed = boolean | undefined

/** A web page in the place of the answer comes from a server on the way: it says nothing about rights. */
const saysTrue = (body: string | undefined): Allowed =>
  body === undefined || body.startsWith('<') ? undefined : body === 'True'

/** May the user do this in a module? The names are exact texts, a trailing blank included. */
export async function GetPopedomSubMkqxFv(strMkmc: string, strQxmc: string) {
  const fields = { lj: session.conn, strMkmc, strQxmc, strYgbh: session.dlygbh }
  return saysTrue(await plainCall('GetPopedomSubMkqxFv', fields))
}

const asUser = () => ({ strCurrent_bmbh: session.dlbmbh, strCurrent_ygbh: session.dlygbh })

const recordCheck =
  (operation: string) =>
  async (strMkmc: string, strQxmc: string, owner: Owner): Promise<Allowed> => {
    const fields = {
      lj: session.conn,
      strMkmc,
      strQxmc,
      strBmbh: owner.bmbh,
      strYgbh: owner.ygbh,
      ...asUser(),
    }
    const { code } = await serviceCall(operation, fields)
    return code === noReply ? undefined : code === '1000'
  }

/** May the user do this with a record of this owner? */
export const CheckMkczqxFv = recordCheck('CheckMkczqxFv')

/** The same question for playing call recordings and handling visitors' messages. */
export const CheckMkczqx = recordCheck('CheckMkczqx')

/** May the user do this ("新增跟进", "删除提醒"…) for a customer? */
export async function GetKyOpCanDoFv(strMkmc: string, strKyid: string) {
  return saysTrue(await plainCall('GetKyOpCanDoFv', { lj: session.conn, strMkmc, strKyid, ...asUser() }))
}
