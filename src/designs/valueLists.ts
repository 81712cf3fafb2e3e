import { rowsOf, serviceCall } from '@/service/call'
import { session } from '@/service/session'
import type { Option } from './filters'

/** The values of a list that the company maintains ("跟进方式", "客户状态"…), in its order; none when there is no such list. */
export const GetWycsByCsmcFv = async (strsmc: string) => (await valueNames(strsmc)).value

/** The same as choices of a filter. */
export const valueOptions = async (strsmc: string): Promise<Option[]> =>
  (await GetWycsByCsmcFv(strsmc)).map(value => ({ label: value, value }))

/** The same for pages that show nothing else, and so must tell when nothing came. */
export const valueList = (strsmc: string) =>
  serviceCall<{ mc: string }[]>('GetWycsByCsmcFv', { strLj: session.conn, strsmc })

/** The same with the names alone. */
export async function valueNames(strsmc: string) {
  const reply = await valueList(strsmc)
  return { ...reply, value: rowsOf(reply).map(({ mc }) => mc) }
}
