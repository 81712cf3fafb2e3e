import { globalData } from '@/globalData'
import { postForm } from '@/phone/http'
import { log } from '@/utils/log'
import { Decrypt } from './cipher'
import { session } from './session'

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

const nothing = { code: noReply, message: '网络请求失败，请重试' }

export type RequestFields = Record<string, string | number | undefined>

const operationsInUtf8 = new Set(
  (
    'CheckLoginQzgjFv CheckMkczqx CheckMkczqxFv GetAibjFv GetAilljlXqNrByDbidFv GetAppMkpzByYgbhXcXFv_V1 ' +
    'GetAppMkpzXcXFv_V2 GetBmListFv GetCurrentJsFujiaFv GetEditionAndSxMessageFv_V1 GetGgtzListFv ' +
    'GetGgtzXqNrFv GetGgwgllistXqFv getGzqListXqFv getGzqListXxFv getGzqXbFv GetHbListFv GetHbZtListFv ' +
    'GetKqglByIdFv GetKyOpCanDoFv GetMdmpListFv GetMenuMessageFv GetMpmbListFv GetMywebFvApp GetPbztListFv ' +
    'GetPopedomSubMkqxFv GetQjglByIdFv GetQjglListFv GetQyxxListFv GetQyxxxxByIDFv GetRcjhListFv ' +
    'GetTxlListFv GetWcglByIdFv GetWcglListFv GetXwtkFv GetYgxxxqFv getZnjlGzqListXxFv GetZnjlRcxxByIdFv ' +
    'GetZskListFv GetZskxxNrByIDFv UpdateQyxxSfydFv UpdateSxMessageFv UpdateXwtkFv'
  ).split(' '),
)

/** Sends one operation. Never fails, never repeats. */
async function send(operation: string, fields: RequestFields, base = globalData.dataurl) {
  const form = new URLSearchParams()
  for (const [name, value] of Object.entries(fields)) form.append(name, String(value ?? ''))
  const type = 'application/x-www-form-urlencoded' + (operationsInUtf8.has(operation) ? ';charset=utf-8' : '')
  try {
    return await postForm(`${base}/${operation}`, form, type)
  } catch (error) {
    log('warn', operation, error)
  }
}

/** For operations that answer with a bare text: gives it back, or undefined when none came, or only a server's error. */
export async function plainCall(operation: string, fields: RequestFields) {
  const answer = await send(operation, fields)
  if (answer?.ok) return answer.body
  if (answer) log('warn', operation, 'answered with an error')
}

/** The same for HTML that a page shows, such as an answer. A refusal is a reply of its own, and no text to show. */
export async function htmlCall(operation: string, fields: RequestFields): Promise<Reply<string>> {
  const body = await plainCall(operation, fields)
  if (body === undefined) return nothing
  if (/^\s*{\s*"returnModel"/.test(body)) return readReply<string>(operation, body)
  return { code: '1000', message: '', value: body }
}

/** Where an HTML text stands that comes inside an object. */
const htmlMembers = ['content', 'data', 'html', 'result', 'nr', 'body']

/** The same for operations whose HTML may come inside an object, such as that of a mail. */
export async function packedHtmlCall(operation: string, fields: RequestFields): Promise<Reply<string>> {
  const reply = await htmlCall(operation, fields)
  if (!/^\s*{/.test(reply.value ?? '')) return reply
  try {
    const packed = JSON.parse(reply.value!) as Record<string, unknown>
    const value = htmlMembers.map(name => packed[name]).find(text => text && typeof text === 'string')
    return { ...reply, value: (value ?? '') as string }
  } catch {
    // A text that begins with a brace.
    return reply
  }
}

/** Sends one operation to the company's service and reads its reply. */
export async function serviceCall<Value = unknown, More = object>(
  operation: string,
  fields: RequestFields,
  base?: string,
) {
  return readReply<Value, More>(operation, (await send(operation, fields, base))?.body)
}

/** The same for operations that own files: they are answered by the company's file host. */
export const fileHostCall = <Value = unknown, More = object>(operation: string, fields: RequestFields) =>
  serviceCall<Value, More>(operation, fields, `${session.webname2}/PhoneService.asmx`)

/** The same for the few operations whose replies come enciphered. */
export async function encipheredCall<Value = unknown, More = object>(
  operation: string,
  fields: RequestFields,
) {
  const body = (await send(operation, fields))?.body
  // What can't be deciphered can't be read either.
  return readReply<Value, More>(operation, body && (await Decrypt(body).catch(() => '')))
}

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

/** For operations that say by any other code that there is nothing: they fail only without an answer. */
export const answered = <Value>({ code, message }: Reply, value: Value): Reply<Value> =>
  code === noReply ? { code, message } : { code: '1000', message: '', value }

/** What to tell the user about an outcome that has no text of its own. */
export const outcomeText = (reply: Reply) => reply.message || '操作失败,请重新操作'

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

/** The reply about a single row, made ready for its page; without a row it has no value. */
export function singleRow<Row, Value>(reply: Reply<Row[]>, prepare: (row: Row) => Value): Reply<Value> {
  const [row] = rowsOf(reply)
  return { ...reply, value: row && prepare(row) }
}
