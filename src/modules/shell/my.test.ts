/*
 * Checks the user's own page, placed above the home page so that effects on the page below can be
 * seen. Most of it concerns what remains in `storage`: logging out blanks the login's fields but
 * spares what the next login needs, whereas 清除缓存 signs in first and empties the store only once
 * the service has answered.
 */
import { expect, test } from 'vitest'
import { stack } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { openApp, page, pass, see, tap, visibleText } from '@/testing/app'

/**
 * The options are spread last, so a test can override the page or what lies beneath it.
 */
const open = (options: Parameters<typeof openApp>[0] = {}) =>
  openApp({ at: '/pages/my/my', above: '/pages/index/index', ...options })
const paths = () => stack.map(({ route }) => route.path)

test('the counters lead to their lists, the mails to the unread ones', async () => {
  const { company } = await open()
  // The expected number is computed from the demo data: mails addressed to the signed-in employee
  // whose `sfyd` isn't 1.
  const unread = company.mails.filter(mail => mail.jsrbh === company.employees[0]!.id && mail.sfyd !== '1')
  await expect.poll(visibleText).toMatch(RegExp(`${unread.length}\\s*未读邮件`))
  await tap(/未读邮件/)
  expect(stack.at(-1)!.query).toEqual({ strGjzlx2: '3' })
})

test('while the app is under review, nothing can be changed here', async () => {
  await open({ prepare: () => storage.set('IsShwzh', '1') })
  await see('我的微站')
  for (const name of ['签到', '修改信息', '修改密码', '我的名片']) expect(page().queryByText(name)).toBeNull()
})

test('logging out leaves only the login page, and what the next login needs', async () => {
  await open()
  storage.set('savedPhone', '13800000001')
  // Taken before logging out, and compared as pairs of key and value so that a failure names the
  // key.
  const kept = ['conn', 'webname2', 'dbid', 'strDbid', 'IsShwzh', 'xcxBh', 'savedPhone'].map(
    key => [key, storage.get(key)] as const,
  )
  await tap('退出登录')
  await see('确认退出登陆吗？')
  await tap('确定')
  expect(paths()).toEqual(['pages/login/login'])
  for (const [key, value] of kept) expect([key, storage.get(key)]).toEqual([key, value])
  for (const key of ['token', 'tokensj', 'webname', 'dlbmbh', 'dlygbh', 'dlygxm', 'dlygdh'])
    expect([key, storage.get(key)]).toEqual([key, ''])
  expect(storage.get('isout')).toBe('退出')
})

test('清除缓存 signs in again and empties the store', async () => {
  await open()
  const former = storage.get('token')
  storage.set('ygdepartlist', ['one'])
  storage.set('ygdepartlistdbid', '1')
  storage.set('savedPhone', '13800000001')
  await tap('清除缓存')
  await see('清理完毕!')
  expect(storage.get('token')).toMatch(/^[0-9a-f]{32}$/)
  expect(storage.get('token')).not.toBe(former)
  // The department list and the company it belongs to outlive the emptying, while the remembered
  // phone number doesn't.
  expect(storage.get('ygdepartlist')).toEqual(['one'])
  expect(storage.get('ygdepartlistdbid')).toBe('1')
  expect(storage.get('savedPhone')).toBeUndefined()
  // Marks the home page below, so that it loads again when the user returns to it.
  expect(stack[0]!.fields.onloadsx).toBe(1)
})

test('清除缓存 without a connection changes nothing and says so', async () => {
  const { demo } = await open()
  const former = storage.get('token')
  demo.interrupt('Login_MiniProgrameAppFv', { drop: true })
  await tap('清除缓存')
  await see('网络请求失败，请重试')
  expect(page().queryByText('缓存清除中,请稍等...')).toBeNull()
  // The old token must survive: had the store been emptied before the login succeeded, a lost
  // connection would sign the user out.
  expect(storage.get('token')).toBe(former)
})

test('清除缓存 ends at the login page when the service refuses the login', async () => {
  const { company } = await open()
  // Changes the password at the service only, so the credentials kept on the phone are now
  // refused.
  company.employees[0]!.password = 'changed'
  await tap('清除缓存')
  await see('手机号或密码不正确')
  await pass(1500)
  expect(paths()).toEqual(['pages/login/login'])
  // Undefined, not the empty text that logging out leaves: here the store itself has been emptied.
  expect(storage.get('token')).toBeUndefined()
})
