import { keptCredentials } from '@/phone/credentials'
import { encipheredCall, noReply, readReply, type Reply } from './call'
import { log } from '@/utils/log'
import { storeSession, type LoginResult } from './session'

/** Signs an employee in and, when the service accepts it, begins the session. */
export async function Login_MiniProgrameAppFv(userName: string, password: string) {
  const { Encrypt } = await import('./cipher')
  const reply = await encipheredCall<LoginResult>('Login_MiniProgrameAppFv', {
    userName: Encrypt(userName),
    strPassword: Encrypt(password),
  })
  if (reply.code === '1000') {
    if (!reply.value) return readReply<LoginResult>('Login_MiniProgrameAppFv', undefined)
    storeSession(reply.value)
  }
  return reply
}

let renewal: Promise<Reply<LoginResult>> | undefined

/** Signs in again with the kept credentials, without asking the user. Whoever asks meanwhile shares the same login. */
export function againlogin() {
  return (renewal ??= renew().finally(() => (renewal = undefined)))
}

async function renew(): Promise<Reply<LoginResult>> {
  const kept = await keptCredentials().catch(error =>
    log('warn', 'The kept credentials could not be read', error),
  )
  // Without credentials nobody can be signed in; the login page then asks for them.
  if (!kept) return { code: '0001', message: '登录信息已失效,请重新登录' }
  const reply = await Login_MiniProgrameAppFv(kept.userName, kept.userPassword)
  if (reply.code === noReply) log('warn', 'The login could not be renewed')
  return reply
}
