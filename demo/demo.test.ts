import { beforeEach, expect, test } from 'vitest'
import { demoAccounts } from './accounts.ts'
import { openCipher } from './cipher.ts'
import { openDemo, type Demo } from './index.ts'

const cipherKey = 'a-key-of-32-letters-for-the-test'
const { encipher, decipher } = openCipher(cipherKey)
let demo: Demo
let reports: string[]

beforeEach(() => {
  reports = []
  demo = openDemo({ cipherKey, report: sentence => reports.push(sentence) })
})

const post = (path: string, fields: Record<string, string>) =>
  demo.app.request(path, { method: 'POST', body: new URLSearchParams(fields) })

async function ask(operation: string, fields: Record<string, string>) {
  const reply = await post(`/PhoneService.asmx/${operation}`, fields)
  expect(reply.status, await reply.clone().text()).toBe(200)
  return (await reply.json()).returnModel
}

async function logIn(name: string) {
  const account = demoAccounts.find(one => one.name === name)!
  const reply = await post('/PhoneService.asmx/Login_MiniProgrameAppFv', {
    userName: encipher(account.phone),
    strPassword: encipher(account.password),
  })
  const { code, value } = JSON.parse(decipher(await reply.text())).returnModel
  expect(code).toBe('1000')
  return { ...value, login: { lj: value.conn, strToken: value.xcxtoken } }
}

test('every named account signs in, and the request log keeps no credentials', async () => {
  for (const { name } of demoAccounts) expect((await logIn(name)).ygxm).toBe(name)
  expect(demo.calls.map(call => call.fields)).toEqual(demoAccounts.map(() => ({})))
})

test('a login counts only in its own company', async () => {
  const [main, other] = demo.companies
  const { login } = await logIn('王敏')
  expect((await ask('GetYgxxxqFv', login)).value[0].ygxm).toBe('王敏')
  expect((await ask('GetYgxxxqFv', { ...login, lj: other.conn })).code).toBe('0003')
  expect((await ask('GetListQyygbmbFv', { lj: other.conn })).value).not.toContainEqual(
    expect.objectContaining({ bmmc: main.departments[0]!.bmmc }),
  )
})

test.each([
  ['an unknown operation', 'GetNothingFv', {}, 404, 'GetNothingFv'],
  ['a missing field', 'GetYgxxxqFv', { lj: 'demo-yunshan' }, 400, 'strToken'],
  [
    'a text that was never a token',
    'GetYgxxxqFv',
    { lj: 'demo-yunshan', strToken: 'undefined' },
    400,
    'strToken',
  ],
  ['a company that does not exist', 'GetListQyygbmbFv', { lj: 'x' }, 400, '"x"'],
  ['an upload to the wrong host', 'ModifyYgxxFv', {}, 404, 'filehost'],
])('%s is answered with a sentence for the developer', async (_, operation, fields, status, word) => {
  const reply = await post(`/PhoneService.asmx/${operation}`, fields)
  expect(reply.status).toBe(status)
  expect(await reply.text()).toContain(word)
  expect(reports).toEqual([expect.stringContaining(word)])
})

test('an ended login is refused, and a demanded renewal stays until it is acknowledged', async () => {
  const [company] = demo.companies
  const check = { strXcxid: '', strDbid: '' }
  const first = await logIn('王敏')
  company.sessions[0]!.renew = true
  const second = await logIn('王敏')
  expect((await ask('GetEditionAndSxMessageFv_V1', { ...second.login, ...check })).value).toMatch(/&&1$/)
  await ask('UpdateSxMessageFv', { ...second.login, ...check })
  expect((await ask('GetEditionAndSxMessageFv_V1', { ...second.login, ...check })).value).toMatch(/&&0$/)

  company.sessions.length = 0
  expect((await ask('GetEditionAndSxMessageFv_V1', { ...first.login, ...check })).code).not.toBe('1000')
})

test('calls can be let through, refused, garbled and lost', async () => {
  const tree = { lj: demo.companies[0].conn }
  demo.interrupt('GetListQyygbmbFv', { after: 1, refuse: { code: '0003', message: '稍后再试' } })
  demo.interrupt('GetListQyygbmbFv', { drop: true })
  expect((await ask('GetListQyygbmbFv', tree)).code).toBe('1000')
  expect((await ask('GetListQyygbmbFv', tree)).message).toBe('稍后再试')
  await expect(post('/PhoneService.asmx/GetListQyygbmbFv', tree)).rejects.toThrow('Failed to fetch')
  expect((await ask('GetListQyygbmbFv', tree)).code).toBe('1000')
  demo.interrupt('GetListQyygbmbFv', { body: '<html>' })
  expect(await (await post('/PhoneService.asmx/GetListQyygbmbFv', tree)).text()).toBe('<html>')
})
