/*
 * Posts one operation's fields as a URL-encoded form and hands back what `postForm` resolves to. A
 * failure is logged as a warning and comes out as undefined, so callers have to take undefined for
 * no reply.
 */
import { globalData } from '@/globalData'
import { postForm } from '@/phone/http'
import { log } from '@/utils/log'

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
export async function send(operation: string, fields: RequestFields, base = globalData.dataurl) {
  const form = new URLSearchParams()
  // Null and undefined still send their field, as empty text: { a: undefined, b: 0 } goes out as
  // a=&b=0.
  for (const [name, value] of Object.entries(fields)) form.append(name, String(value ?? ''))
  const type = 'application/x-www-form-urlencoded' + (operationsInUtf8.has(operation) ? ';charset=utf-8' : '')
  try {
    // Without `await` here, a rejection would bypass the catch below and reach the caller.
    return await postForm(`${base}/${operation}`, form, type)
  } catch (error) {
    log('warn', operation, error)
  }
}
