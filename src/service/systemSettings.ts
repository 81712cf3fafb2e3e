import { given } from '@/utils/util'
import { rowsIn, serviceCall } from './call'
import { loginFields, session } from './session'

const company = () => ({ ...loginFields(), strDbid: session.dbid })

/** Texts of the company's settings, in the order of the names; empty where nothing is set or could be read. */
export async function GetSysteminiFv(...names: string[]) {
  const fields = { ...company(), strCsmc: names.join(',') }
  const reply = await serviceCall<{ csnr?: string }[]>('GetSysteminiFv', fields)
  const rows = rowsIn(reply).map(given)
  return names.map((_, place) => rows[place]?.csnr ?? '')
}

/** Changes one setting. "1001": without the right to do so. */
export const ModifySysteminiFv = (strCsmc: string, strCsnr: string) =>
  serviceCall('ModifySysteminiFv', { ...company(), strCsmc, strCsnr })
