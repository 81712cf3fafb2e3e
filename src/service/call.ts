import { log } from '@/utils/log'
import { asUser } from './login'
import { nothing, readEnciphered, readReply, type Reply } from './reply'
import { type RequestFields, send } from './send'
import { session } from './session'

export * from './reply'
export type { RequestFields } from './send'

/** For operations that answer with a bare text: gives it back, or undefined when none came, or only a server's error. */
export async function plainCall(operation: string, fields: RequestFields) {
  const reply = await asUser(operation, fields, async fields => {
    const answer = await send(operation, fields)
    if (answer?.ok) return plainReply(operation, answer.body)
    if (answer) log('warn', operation, 'answered with an error')
    return nothing
  })
  return reply.value
}

const isReply = (body: string) => /^\s*{\s*"returnModel"/.test(body)

/** Instead of its answer an operation may refuse as the others do, or say in a few words that the login has ended. */
const plainReply = (operation: string, value: string): Reply<string> => {
  if (isReply(value)) return { ...readReply(operation, value), value }
  const refused = value.length < 200 && /登[录陆]\S*失效/.test(value)
  return { code: refused ? '0003' : '1000', message: refused ? value : '', value }
}

/** The same for HTML that a page shows, such as an answer. A refusal is a reply of its own, and no text to show. */
export async function htmlCall(operation: string, fields: RequestFields): Promise<Reply<string>> {
  const body = await plainCall(operation, fields)
  if (body === undefined) return nothing
  if (isReply(body)) return readReply<string>(operation, body)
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
export function serviceCall<Value = unknown, More = object>(
  operation: string,
  fields: RequestFields,
  base?: string,
) {
  return asUser(operation, fields, async fields =>
    readReply<Value, More>(operation, (await send(operation, fields, base))?.body),
  )
}

/** The same for operations that own files: they are answered by the company's file host. */
export const fileHostCall = <Value = unknown, More = object>(operation: string, fields: RequestFields) =>
  serviceCall<Value, More>(operation, fields, `${session.webname2}/PhoneService.asmx`)

/** The same for the few operations whose replies come enciphered. */
export function encipheredCall<Value = unknown, More = object>(operation: string, fields: RequestFields) {
  return asUser(operation, fields, async fields =>
    readEnciphered<Value, More>(operation, (await send(operation, fields))?.body),
  )
}
