import { keptCredentials } from '@/phone/credentials'
import { storage } from '@/phone/storage'
import { log } from '@/utils/log'
import { Encrypt } from './cipher'
import { noReply, nothing, outcomeText, readEnciphered, readReply, type Reply } from './reply'
import { type RequestFields, send } from './send'
import {
  beginSession,
  loginFields,
  type LoginResult,
  rememberUser,
  renewSession,
  session,
  wasReplaced,
} from './session'

/** Signs an employee in and, when the service accepts it, begins the session. */
export const Login_MiniProgrameAppFv = (userName: string, password: string) =>
  signIn(userName, password, beginSession())

/** A reply that has been overtaken by another login or by signing out counts as none. */
async function signIn(userName: string, password: string, accept: ReturnType<typeof beginSession>) {
  const enciphered = await Promise.all([Encrypt(userName), Encrypt(password)]).catch(error =>
    log('error', 'Browsers encipher only at https addresses and on localhost', error),
  )
  if (!enciphered) return nothing
  const [name, strPassword] = enciphered
  const operation = 'Login_MiniProgrameAppFv'
  const answer = await send(operation, { userName: name, strPassword })
  const reply = await readEnciphered<LoginResult>(operation, answer?.body)
  const { code, value } = reply
  const counts = code === '1000' ? value && accept(value) : accept()
  if (code === '1000') refusals.clear()
  else if (code !== noReply) refusals.set(`${userName} ${password}`, { reply, time: Date.now() })
  return counts ? reply : nothing
}

const ended = { code: '0001', message: '登录信息已失效,请重新登录' }

/**
 * What the service has refused since the latest login, by name and password. A service may lock the account of whoever
 * sends a wrong password again and again; but a refusal may also pass.
 */
const refusals = new Map<string, { reply: Reply<LoginResult>; time: number }>()

let renewal: { accept: ReturnType<typeof renewSession>; reply: Promise<Reply<LoginResult>> } | undefined

/** Signs in again with the kept credentials, without asking the user. Whoever asks meanwhile shares the same login. */
export function againlogin() {
  // Nobody waits for the login of somebody who has signed out.
  if (!renewal?.accept()) {
    const accept = renewSession()
    const own = (renewal = {
      accept,
      reply: renew(accept).finally(() => {
        if (renewal === own) renewal = undefined
      }),
    })
  }
  return renewal.reply
}

async function renew(accept: ReturnType<typeof renewSession>): Promise<Reply<LoginResult>> {
  const kept = await keptCredentials().catch(error =>
    log('warn', 'The kept credentials could not be read', error),
  )
  // Without credentials nobody can be signed in, and whoever has signed out, if only in another window, stays so: the
  // login page then asks for them. After somebody else's login the credentials are theirs.
  if (!kept || storage.get('isout') || wasReplaced()) return ended
  const refusal = refusals.get(`${kept.userName} ${kept.userPassword}`)
  if (refusal && Date.now() - refusal.time < 3_600_000) return refusal.reply
  const reply = await signIn(kept.userName, kept.userPassword, accept)
  if (reply.code === noReply) log('warn', 'The login could not be renewed')
  return reply
}

const client = () => ({ ...loginFields(), strXcxid: session.xcxBh, strDbid: session.dbid })

/** The state of the login: "1000" and the edition, "&&" and "1" when the login must be renewed; else it has ended. */
export async function GetEditionAndSxMessageFv_V1(): Promise<Reply<string>> {
  if (wasReplaced()) return ended
  const operation = 'GetEditionAndSxMessageFv_V1'
  return readReply<string>(operation, (await send(operation, client()))?.body)
}

/** The login has been renewed as demanded. */
export const UpdateSxMessageFv = () => send('UpdateSxMessageFv', client())

/** Shows the login page, with the reason: the login has ended, and only the user can renew it. */
let askForLogin: (reason: string) => void = () => {}
export const onLoginNeeded = (ask: typeof askForLogin) => void (askForLogin = ask)

const connFields = ['lj', 'strLj']
const tokenFields = ['strToken', 'token', 'strtoken']

/**
 * Asks the service in the user's name. Where the login has ended it is renewed without a word, and the service asked
 * again: what somebody has typed can always be sent.
 */
export async function asUser<Answer extends Reply, Fields extends RequestFields>(
  operation: string,
  fields: Fields,
  ask: (fields: Fields) => Promise<Answer>,
): Promise<Answer> {
  // Also where no token goes along: what another company has to offer is not to be chosen from.
  if (wasReplaced() && [...connFields, ...tokenFields].some(name => name in fields)) {
    askForLogin(ended.message)
    return unasked(operation, ended as Answer)
  }
  const tokenField = tokenFields.find(name => fields[name])
  if (!tokenField) return ask(fields)

  const isSameUser = rememberUser()
  const reply = await ask(fields)
  // No code and no wording tells that a login has ended: any refusal may mean it.
  const login = !['1000', noReply].includes(reply.code) && (await newLogin(fields[tokenField]))
  if (!login) return reply
  if (login === unknown) return isQuestion(operation) ? { ...reply, ...nothing } : reply
  if (login.code === '1000' && isSameUser() && !wasReplaced()) {
    const connection = connFields.filter(name => fields[name]).map(name => [name, session.conn])
    return ask({ ...fields, ...Object.fromEntries(connection), [tokenField]: session.token })
  }
  // The user may read it after having signed in again: how the login was refused is then no news.
  const reason = isQuestion(operation) && login.code !== noReply ? ended : login
  return unasked(operation, { ...reply, message: outcomeText(reason) })
}

/** A list that could not be asked for is no empty one: its page offers to load it again. */
const unasked = <Answer extends Reply>(operation: string, reply: Answer): Answer =>
  isQuestion(operation) ? { ...reply, code: noReply } : reply

/** Questions whose names don't say so. */
const otherQuestions = ['SpLimitInfoFv', 'ZnbqXqByBdlbBdbhFv', 'ZnjlCkbmFv', 'ZnjlZdValueSfcfFv']

/** One operation hands in an exam, in spite of its name. */
const isQuestion = (operation: string) =>
  otherQuestions.includes(operation) || (/^(get|check)/i.test(operation) && operation !== 'GetKstjFv')

/** The service didn't say whether the login has ended, so nobody knows what a refusal means. */
const unknown: Reply = { ...nothing }

/** How often a call has found its login ended. */
export let endedLogins = 0

/** What is being found out, by token: calls that are refused together share it. */
const inquiries = new Map<unknown, Promise<Reply | undefined>>()

/** The login in the place of one that has ended, or why there is none; nothing where it hasn't ended. */
function newLogin(token: unknown) {
  const inquiry = inquiries.get(token) ?? inquire(token).finally(() => inquiries.delete(token))
  inquiries.set(token, inquiry)
  return inquiry
}

async function inquire(token: unknown): Promise<Reply | undefined> {
  if (token === session.token) {
    const { code } = await GetEditionAndSxMessageFv_V1()
    if (code === '1000') return
    if (code === noReply) return unknown
  }
  // Another call may have found it out before.
  if (token !== session.token) return { code: '1000', message: '' }
  endedLogins++
  const reply = await againlogin()
  if (reply.code !== '1000' && reply.code !== noReply) askForLogin(outcomeText(reply))
  return reply
}
