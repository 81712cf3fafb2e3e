import { log } from '@/utils/log'
import { Decrypt } from './cipher'

/** The code of a call to which nothing came back that could be read. */
export const noReply = 'noReply'

/**
 * How a call ended. `code` is "1000" for success, "1001" without the right, another four digits as the operation says,
 * or `noReply`; `message` is then fit to be shown.
 */
export type Reply<Value = unknown, More = object> = {
  code: string
  message: string
  value?: Value
  /** Rows in this page, rows in all pages, "1" when another page follows. */
  count?: string
  zjcount?: string
  nextpage?: string
} & Partial<More>

/** Without a reply nobody knows what the service has done. */
export const nothing: Reply<never> = { code: noReply, message: '网络请求失败，请重试' }

/**
 * Operations differ in what they send as a number or as text, and as null or not at all. Pages see only texts, and
 * nothing where nothing is.
 */
function texts(sent: unknown): unknown {
  if (typeof sent === 'number') return String(sent)
  if (Array.isArray(sent)) return sent.filter(one => one !== null).map(texts)
  if (typeof sent !== 'object' || !sent) return sent
  const record: Record<string, unknown> = {}
  for (const [name, member] of Object.entries(sent)) if (member !== null) record[name] = texts(member)
  return record
}

/** Reads a reply's body. What can't be read counts as no reply; its text is not logged, it may hold a login. */
export function readReply<Value, More = object>(
  operation: string,
  body: string | undefined,
): Reply<Value, More> {
  if (body !== undefined) {
    try {
      const { returnModel } = texts(JSON.parse(body)) as { returnModel: Reply<Value, More> }
      // One operation sends the list itself.
      if (Array.isArray(returnModel)) return { code: '1000', message: '', value: returnModel } as never
      return {
        ...returnModel,
        code: returnModel.code ?? '',
        message: returnModel.message ?? '',
      }
    } catch {
      log('warn', operation, 'answered something that is no reply')
    }
  }
  return nothing as Reply<Value, More>
}

/** The same for the few operations whose replies come enciphered. What can't be deciphered can't be read either. */
export const readEnciphered = async <Value, More = object>(operation: string, body: string | undefined) =>
  readReply<Value, More>(operation, body && (await Decrypt(body).catch(() => '')))

/** For operations that say by any other code that there is nothing: they fail only without an answer. */
export const answered = <Value>({ code, message }: Reply, value: Value): Reply<Value> =>
  code === noReply ? { code, message } : { code: '1000', message: '', value }

/**
 * May what got no reply be sent again, if this look for it hasn't found it? Only after rows, "0001" for none, or "1001":
 * whoever may not look must still be able to send. After any other reply nobody knows.
 */
export const endsLook = ({ code }: Reply) => ['1000', '0001', '1001'].includes(code)

/** What to tell the user about an outcome that has no text of its own. */
export const outcomeText = (reply: Reply) => reply.message || '操作失败,请重新操作'

/**
 * What is said by the code of a reply, and for how long: `{ '0001': '删除失败' }`. `other` stands for all replies whose
 * code isn't named. Without a text the service's own words are shown.
 */
export type Outcomes = Record<string, string | [text: string, ms?: number]>

export function outcomeOf(reply: Reply, texts: Outcomes = {}): [text: string, ms?: number] {
  const said = texts[reply.code] ?? (reply.code === noReply ? '' : (texts.other ?? ''))
  const [text, ms] = typeof said === 'string' ? [said] : said
  return [text || outcomeText(reply), ms]
}

/** A list inside a row. For an empty one some operations send an empty text. */
export const listOf = <Row>(list: Row[] | undefined): Row[] => (Array.isArray(list) ? list : [])

/** The rows of a reply, or of a reply inside a row. */
export const rowsOf = <Row>(reply: { value?: Row[] } | undefined) => listOf(reply?.value)

/** The same where another code than "1000" means that there are none, whatever comes with it. */
export const rowsIn = <Row>(reply: { code?: string; value?: Row[] } | undefined) =>
  reply?.code === '1000' ? rowsOf(reply) : []

/** The reply about one row of a list. */
export const rowById = <Row extends { id?: string }>(reply: Reply<Row[]>, id: string): Reply<Row> => ({
  ...reply,
  value: rowsOf(reply).find(row => row.id === id),
})

/** The reply with all its rows made ready. Having none is no failure. */
export const allRows = <Row, Value>(reply: Reply<Row[]>, prepare: (row: Row) => Value): Reply<Value[]> =>
  answered(
    reply,
    rowsOf(reply).map(row => prepare(row)),
  )

/** The reply about a single row, made ready for its page; without a row it has no value. */
export function singleRow<Row, Value>(reply: Reply<Row[]>, prepare: (row: Row) => Value): Reply<Value> {
  const [row] = rowsOf(reply)
  return { ...reply, value: row && prepare(row) }
}
