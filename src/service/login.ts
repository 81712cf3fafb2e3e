import { keptCredentials } from '@/phone/credentials'
import { storage } from '@/phone/storage'
import { log } from '@/utils/log'
import { encipheredCall, noReply, readReply, type Reply } from './call'
import { Encrypt } from './cipher'
import { beginSession, type LoginResult } from './session'

/**
 * Signs an employee in and, when the service accepts it, begins the session. A reply that has been overtaken by
 * another login or by signing out counts as none.
 */
export async function Login_MiniProgrameAppFv(userName: string, password: string) {
  const operation = 'Login_MiniProgrameAppFv'
  const accept = beginSession()
  const enciphered = await Promise.all([Encrypt(userName), Encrypt(password)]).catch(error =>
    log('error', 'Browsers encipher only at https addresses and on localhost', error),
  )
  if (!enciphered) return readReply<LoginResult>(operation, undefined)
  const [name, strPassword] = enciphered
  const reply = await encipheredCall<LoginResult>(operation, { userName: name, strPassword })
  const counts = reply.code !== '1000' || (reply.value && accept(reply.value))
  return counts ? reply : readReply<LoginResult>(operation, undefined)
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
  // Without credentials nobody can be signed in, and whoever has signed out, if only in another window, stays so: the
  // login page then asks for them.
  if (!kept || storage.get('isout')) return { code: '0001', message: '登录信息已失效,请重新登录' }
  const reply = await Login_MiniProgrameAppFv(kept.userName, kept.userPassword)
  if (reply.code === noReply) log('warn', 'The login could not be renewed')
  return reply
}
