import { idle } from '@/framework/firstPicture'
import { answered, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'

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

/** Fills the choices of a filter with those that the service offers. They can wait until the list's own rows are there. */
export const offerSoon = async (options: Option[], ask: () => Promise<Option[]>) => {
  await idle()
  options.push(...withAll(await ask()))
}

/** The values of a list that the company maintains ("跟进方式", "客户状态"…), in its order; none when there is no such list. */
export const GetWycsByCsmcFv = async (strsmc: string) => (await valueNames(strsmc)).value ?? []

/** The same as choices of a filter. */
export const valueOptions = async (strsmc: string) => namedOptions(await GetWycsByCsmcFv(strsmc))

/** The list as it is sent, for pages that say why there is none. */
export const valueList = (strsmc: string) =>
  serviceCall<{ mc: string }[]>('GetWycsByCsmcFv', { strLj: session.conn, strsmc })

/** Its names, for a field that must tell when no answer came. */
export async function valueNames(strsmc: string) {
  const reply = await valueList(strsmc)
  return answered(
    reply,
    rowsOf(reply).map(({ mc }) => mc),
  )
}

/** The values of a list as the exams ask for them. */
export async function GetWycsFv(strCsmc: string) {
  const reply = await serviceCall<{ mc: string }[]>('GetWycsFv', { ...loginFields(), strCsmc })
  return namedOptions(rowsOf(reply).map(({ mc }) => mc))
}

/** The values as they apply to one object. */
export async function GetWycsByCsmcBdlbFv(strsmc: string, strbdlb: string, strbdbh: string) {
  const fields = { strLj: session.conn, strsmc, strbdlb, strbdbh }
  const reply = await serviceCall<{ mc: string }[]>('GetWycsByCsmcBdlbFv', fields)
  return answered(
    reply,
    rowsOf(reply).map(({ mc }) => mc),
  )
}
