/*
 * Covers signing in by hand, the silent renewal through `againlogin`, and what either leaves on
 * the phone. The form is filled through the interface, while the results are read from the page
 * stack, `session`, the kept credentials and the demo service's own records. Several tests depend
 * on order: they wait until a request has been recorded before they sign out, sign in again or let
 * time pass, because otherwise the race in question would not take place.
 */
import { expect, test, vi } from 'vitest'
import { relaunch, stack } from '@/framework/pages'
import { keepCredentials, keptCredentials } from '@/phone/credentials'
import { storage } from '@/phone/storage'
import { againlogin } from '@/service/login'
import { endSession, session } from '@/service/session'
import { settings } from '@/settings'
import { openApp, page, pass, see, tap, type } from '@/testing/app'
import { openCipher } from '../../../demo/cipher'

const openLogin = () => openApp({ as: '', at: '/pages/login/login' })

/**
 * Returns after the tap, not after the login, so callers have to wait for the outcome themselves.
 */
async function signIn(phone: string, password: string) {
  await type('手机号码', phone)
  await type('密码', password)
  await tap('提交')
}

test('signing in leaves only the home page open and keeps what renews the session', async () => {
  await openLogin()
  await signIn('13800000001', 'demo1234')
  await expect.poll(() => stack.map(({ route }) => route.path)).toEqual(['pages/index/index'])
  expect(session.dlygxm).toBe('王敏')
  expect(await keptCredentials()).toEqual({ userName: '13800000001', userPassword: 'demo1234' })

  // The key that they lie under can be used, but not read out.
  const opening = indexedDB.open('credentials')
  // The handler is set in the same turn as the request is made, so the success event can't fire
  // before somebody listens. The same holds for the read below.
  await new Promise(resolve => (opening.onsuccess = resolve))
  const asked = opening.result.transaction('credentials').objectStore('credentials').get('key')
  await new Promise(resolve => (asked.onsuccess = resolve))
  expect((asked.result as CryptoKey).extractable).toBe(false)
})

/**
 * A refusal with an empty message. It must be enciphered with the app's key to be read as a
 * refusal at all; plain text would end up in the case of the undecipherable reply.
 */
const silence = openCipher(settings.cipherKey).encipher('{"returnModel":{"code":"0001","message":""}}')

test.each([
  ['a number that is no mobile phone', '12345678901', 'demo1234', undefined, '请输入正确的手机号！'],
  ['no password', '13800000001', '', undefined, '密码不能为空!'],
  ['a wrong password', '13800000001', 'wrong', undefined, '手机号或密码不正确'],
  ['a refusal without a reason', '13800000001', 'demo1234', { body: silence }, '操作失败,请重新操作'],
  ['no connection', '13800000001', 'demo1234', { drop: true }, '网络请求失败，请重试'],
  ['an undecipherable reply', '13800000001', 'demo1234', { body: '<html>' }, '网络请求失败，请重试'],
] as const)('%s is explained, and the next try works', async (_, phone, password, fault, explanation) => {
  const { demo } = await openLogin()
  // Hits the first attempt only, which is why the second `signIn` can succeed without anything
  // being reset.
  if (fault) demo.interrupt('Login_MiniProgrameAppFv', fault)
  await signIn(phone, password)
  await see(explanation)
  expect(session.token).toBe('')
  // Credentials may be kept only after a successful login; otherwise a later renewal would keep
  // trying a refused password.
  expect(await keptCredentials()).toBeUndefined()

  await signIn('13800000001', 'demo1234')
  await expect.poll(() => stack[0]!.route.path).toBe('pages/index/index')
})

test('the phone number is remembered until the user says otherwise', async () => {
  const phoneField = () => page().getByLabelText<HTMLInputElement>('手机号码').value
  const reopen = async () => {
    // Waits for the login to finish first, as it opens the home page itself and would push aside a
    // login page opened too early.
    await expect.poll(() => stack[0]!.route.path).toBe('pages/index/index')
    relaunch('/pages/login/login')
    await see('提交')
  }
  await openLogin()
  await signIn('13800000001', 'demo1234')
  await reopen()
  expect(phoneField()).toBe('13800000001')

  // The box is ticked from the start, as the first half shows, so this tap unticks it. The next
  // login then also has to forget the number stored before.
  await tap('记住手机号')
  await signIn('13800000001', 'demo1234')
  await reopen()
  expect(phoneField()).toBe('')
})

test('a service that does not answer is given up after a minute', async () => {
  const { demo } = await openLogin()
  // Ten minutes, far beyond the limit, so that the message after 60 000 ms can only come from the
  // app giving up.
  demo.interrupt('Login_MiniProgrameAppFv', { delay: 600_000 })
  await signIn('13800000001', 'demo1234')
  // The minute runs from the request. Moving the clock before it was sent would leave part of the
  // limit still to come.
  await expect.poll(() => demo.calls).toHaveLength(1)
  await pass(60_000)
  await see('网络请求失败，请重试')
})

test('of two attempts only the later one counts, whichever is answered first', async () => {
  const { demo } = await openLogin()
  demo.interrupt('Login_MiniProgrameAppFv', { delay: 1000 })
  await signIn('13800000002', 'demo1234')
  // Makes sure that the delay is spent on the first number's request and not on the second's.
  await expect.poll(() => demo.calls).toHaveLength(1)
  await signIn('13800000001', 'demo1234')
  await expect.poll(() => session.dlygxm).toBe('王敏')
  await pass(1000)
  // Both logins succeeded at the service, so the late answer is a valid one and has to be dropped
  // by the app for being outdated.
  await expect.poll(() => demo.companies[0].sessions).toHaveLength(2)
  // Its answer still has to be deciphered.
  await new Promise(resolve => setTimeout(resolve, 100))
  expect(session.dlygxm).toBe('王敏')
})

test('who asks for a new login while one is under way shares it', async () => {
  const { asked } = await openApp({ at: '/pages/my/my' })
  const logins = () => asked('Login_MiniProgrameAppFv').length
  // `openApp` may have signed in itself, so only the increase counts: two callers, one request.
  const before = logins()
  const replies = await Promise.all([againlogin(), againlogin()])
  expect(replies.map(({ code }) => code)).toEqual(['1000', '1000'])
  expect(logins()).toBe(before + 1)
})

test('who signs out while a new login is under way stays signed out', async () => {
  const { demo, asked } = await openApp({ at: '/pages/my/my' })
  const { length } = asked('Login_MiniProgrameAppFv')
  demo.interrupt('Login_MiniProgrameAppFv', { delay: 300 })
  const renewed = againlogin()
  // The request must be on its way before the user signs out; only then is there an answer that
  // arrives too late.
  await expect.poll(() => asked('Login_MiniProgrameAppFv')).toHaveLength(length + 1)
  endSession()
  await pass(300)
  // The late success is reported as `noReply`, which `useKeptSession` treats as an unreachable
  // service and not as a refusal, and the token stays empty.
  expect([(await renewed).code, session.token]).toEqual(['noReply', ''])
})

test('a phone that stores no credentials never falls back to those of its former user', async () => {
  await openLogin()
  const newer = { userName: '13800000001', userPassword: 'demo1234' }
  await keepCredentials({ userName: '13800000002', userPassword: 'demo1234' })
  // Only the next opening of the database fails, which is the attempt to store the new
  // credentials. Later reads work again and could find the former user's entry, so the result must
  // still be the newer pair.
  vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    throw new Error('refused')
  })
  await signIn(newer.userName, newer.userPassword)
  await expect.poll(() => stack[0]!.route.path).toBe('pages/index/index')
  expect(await keptCredentials()).toEqual(newer)
})

test('a phone that refuses to store anything signs its user in all the same', async () => {
  await openLogin()
  const { localStorage } = globalThis
  vi.stubGlobal('localStorage', undefined)
  await signIn('13800000001', 'demo1234')
  await expect.poll(() => stack[0]!.route.path).toBe('pages/index/index')
  // Without any storage the session has to live in memory: name and token are there all the same.
  expect([session.dlygxm, session.token.length]).toEqual(['王敏', 32])
  storage.clear()
  vi.stubGlobal('localStorage', localStorage)
})
