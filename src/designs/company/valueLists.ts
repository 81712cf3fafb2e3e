import { reactive } from 'vue'
import { idle } from '@/framework/firstPicture'
import { allRows, rowsOf, serviceCall } from '@/service/call'
import { session } from '@/service/session'
import { cut } from '@/utils/util'

/** One choice of a panel, and what is sent for it. */
export interface Option {
  label: string
  value: string
  /** The values that belong to the choice: the name of the company's list of them, or they themselves. */
  list?: string | Option[]
  /** Those of them that are taken at first, each followed by ";". */
  taken?: string
}

/** The choice that filters nothing. */
export const all: Option = { label: '全部', value: '' }

/** Choices by their labels, after "全部". */
export const choices = (values: Record<string, string>): Option[] => [
  all,
  ...Object.entries(values).map(([label, value]) => ({ label, value })),
]

/** Choices that are sent as they read. */
export const namedOptions = (names: readonly string[]): Option[] =>
  names.map(name => ({ label: name, value: name }))

/** The choices that the service offers, after "全部"; none when it offers none. */
export const withAll = (options: Option[]) => (options.length ? [all, ...options] : [])

/**
 * The choices of a filter that the service offers. They can wait until the list's own rows are there. They follow those
 * that are `known` from the start, else "全部".
 */
export function offeredOptions(ask: () => Promise<Option[]>, known?: Option[]) {
  const options = reactive([...(known ?? [])])
  const offer = async () => {
    await idle()
    const found = await ask()
    options.push(...(known ? found : withAll(found)))
  }
  if (session.token) offer()
  return options
}

/** The values of a list that the company maintains ("跟进方式", "客户状态"…), in its order. */
export const GetWycsByCsmcFv = (strsmc: string) =>
  serviceCall<{ mc: string }[]>('GetWycsByCsmcFv', { strLj: session.conn, strsmc })

/** Their names, for a field; none when there is no such list. */
export const valueNames = async (strsmc: string) => allRows(await GetWycsByCsmcFv(strsmc), ({ mc }) => mc)

/** The same as choices of a filter. Names of more than `over` characters are cut. */
export const valueOptions = (strsmc: string, over = Infinity) =>
  offeredOptions(async () =>
    rowsOf(await GetWycsByCsmcFv(strsmc)).map(({ mc }) => ({ label: cut(mc, over, 5), value: mc })),
  )

/** The values as they apply to one object. */
export async function GetWycsByCsmcBdlbFv(strsmc: string, strbdlb: string, strbdbh: string) {
  const fields = { strLj: session.conn, strsmc, strbdlb, strbdbh }
  const reply = await serviceCall<{ mc: string }[]>('GetWycsByCsmcBdlbFv', fields)
  return allRows(reply, ({ mc }) => mc)
}
