import { rowsOf, serviceCall } from '@/service/call'
import { session } from '@/service/session'

/** The values of a list that the company maintains ("跟进方式", "客户状态"…), in its order; none when there is no such list. */
export const GetWycsByCsmcFv = async (strsmc: string) => rowsOf(await valueList(strsmc)).map(({ mc }) => mc)

/** The same for pages that show nothing else, and so must tell when nothing came. */
export const valueList = (strsmc: string) =>
  serviceCall<{ mc: string }[]>('GetWycsByCsmcFv', { strLj: session.conn, strsmc })
