import { rowsOf, serviceCall } from '@/service/call'
import { session } from '@/service/session'

/** The values of a list that the company maintains ("跟进方式", "客户状态"…), in its order; none when there is no such list. */
export async function GetWycsByCsmcFv(strsmc: string) {
  const reply = await serviceCall<{ mc: string }[]>('GetWycsByCsmcFv', { strLj: session.conn, strsmc })
  return rowsOf(reply).map(({ mc }) => mc)
}
