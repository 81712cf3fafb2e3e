/*
 * Drives the demo through form posts to its Hono app, without a socket. Each test gets a newly
 * opened demo with its own calls and interruptions. Where an operation needs a token, `logIn`
 * comes first: its `login` holds the credentials under the field names that most requests use,
 * ready to be spread into `ask`. `ask` accepts status 200 alone and parses JSON, so tests of error
 * statuses, lost connections and plain-text replies call `post` themselves.
 */
import { beforeEach, expect, test } from 'vitest'
import { demoAccounts } from './accounts.ts'
import { openCipher } from './cipher.ts'
import { type Demo, openDemo } from './index.ts'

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
  // The message is built even when the status is right, and a body can be read only once: without
  // the clone, `json()` below would fail.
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
  // The token is looked up only among the sessions of the company that `lj` names, so a valid
  // token with the other company's `lj` finds no user.
  expect((await ask('GetYgxxxqFv', { ...login, lj: other.conn })).code).toBe('0003')
  expect((await ask('GetListQyygbmbFv', { lj: other.conn })).value).not.toContainEqual(
    expect.objectContaining({ bmmc: main.departments[0]!.bmmc }),
  )
})

// The order of the checks matters here: operation, host, needed fields, company, then token. The
// last row therefore gets 404 although it sends no fields at all, and `undefined` is refused for
// its form, since a present text passes the test for missing fields.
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
  // The flag was set before this second login, so a new login alone doesn't clear it;
  // `UpdateSxMessageFv` does.
  expect((await ask('GetEditionAndSxMessageFv_V1', { ...second.login, ...check })).value).toMatch(/&&1$/)
  await ask('UpdateSxMessageFv', { ...second.login, ...check })
  expect((await ask('GetEditionAndSxMessageFv_V1', { ...second.login, ...check })).value).toMatch(/&&0$/)

  // With the sessions gone, the token still has the form of one, so it is answered with a refusal
  // in a normal reply, not with status 400 like the text `undefined`.
  company.sessions.length = 0
  expect((await ask('GetEditionAndSxMessageFv_V1', { ...first.login, ...check })).code).not.toBe('1000')
})

test('calls can be let through, refused, garbled and lost', async () => {
  const tree = { lj: demo.companies[0].conn }
  // Interruptions of one operation queue up, the oldest first. Call 1 lowers `after` from 1 to 0
  // and passes, call 2 is refused and uses up the entry, call 3 meets the drop, and call 4 finds
  // none left.
  demo.interrupt('GetListQyygbmbFv', { after: 1, refuse: { code: '0003', message: '稍后再试' } })
  demo.interrupt('GetListQyygbmbFv', { drop: true })
  expect((await ask('GetListQyygbmbFv', tree)).code).toBe('1000')
  expect((await ask('GetListQyygbmbFv', tree)).message).toBe('稍后再试')
  await expect(post('/PhoneService.asmx/GetListQyygbmbFv', tree)).rejects.toThrow('Failed to fetch')
  expect((await ask('GetListQyygbmbFv', tree)).code).toBe('1000')
  demo.interrupt('GetListQyygbmbFv', { body: '<html>' })
  expect(await (await post('/PhoneService.asmx/GetListQyygbmbFv', tree)).text()).toBe('<html>')
})

test('an uploaded photo is served back, full and small, from both addresses', async () => {
  const { login, webname, webname2, dbid } = await logIn('何静')
  const bytes = new Uint8Array([1, 2, 3])
  const body = new FormData()
  const fields: Record<string, string> = { ...login, strDbid: dbid, strTplx: '0' }
  for (const field in fields) body.append(field, fields[field]!)
  body.append('file', new File([bytes], 'me.png', { type: 'image/png' }))
  const reply = await demo.app.request(`${webname2}/PhoneService.asmx/ModifyYgxxFv`, { method: 'POST', body })
  const path: string = (await reply.json()).returnModel.value

  // The small picture and the `/uploads_dmw` path must give the same three bytes as the full one:
  // nothing is scaled down.
  const addresses = [
    webname + path,
    webname2 + path.replace('/pics/', '/pics/small/'),
    webname2 + path.replace('/uploads', '/uploads_dmw'),
  ]
  for (const address of addresses)
    expect(new Uint8Array(await (await demo.app.request(address)).arrayBuffer())).toEqual(bytes)
  expect((await ask('GetYgxxxqFv', login)).value[0].zstp).toBe(path)
})

// The blank after 新增 in the third row is part of the text that is sent; without it the row would
// test another name.
test.each([
  ['王敏', '客户管理', '新增', true],
  ['张磊', '客户管理', '新增', false],
  ['王敏', '房源', '新增 ', true],
  ['王敏', '面访管理', '审核', false],
  ['陈国栋', '使用统计', '删除', true],
])('%s and the right %s %s: %s', async (name, strMkmc, strQxmc, allowed) => {
  const { id, conn } = await logIn(name)
  const fields = { lj: conn, strMkmc, strQxmc, strYgbh: id }
  expect(await (await post('/PhoneService.asmx/GetPopedomSubMkqxFv', fields)).text()).toBe(
    allowed ? 'True' : 'False',
  )
})

test('a manager may change the records of the department, a saleswoman only her own', async () => {
  const [sales, manager, director] = demo.companies[0].employees
  const may = async (who: typeof sales, owner: typeof sales) => {
    const fields = { lj: 'demo-yunshan', strMkmc: '跟进信息', strQxmc: '删除' }
    const people = {
      strBmbh: owner!.bmbh,
      strYgbh: owner!.id,
      strCurrent_bmbh: who!.bmbh,
      strCurrent_ygbh: who!.id,
    }
    return (await ask('CheckMkczqxFv', { ...fields, ...people })).code === '1000'
  }
  expect([await may(sales, sales), await may(sales, manager)]).toEqual([true, false])
  expect([await may(manager, sales), await may(manager, director)]).toEqual([true, false])
})

test('an operation tests the right again, whoever asks', async () => {
  const [company] = demo.companies
  const { login } = await logIn('王敏')
  // The request names no employee, so the right is tested for the owner of the token. The refused
  // try must come first, as the row is gone after the permitted one.
  const strId = company.usages[0]!.ID
  expect((await ask('DeleteSytjById', { ...login, strId })).code).toBe('1001')
  expect((await ask('DeleteSytjById', { ...(await logIn('陈国栋')).login, strId })).code).toBe('1000')
  expect(company.usages.some(one => one.ID === strId)).toBe(false)
})

test('lists come in pages, and counters count the same rows', async () => {
  const { login, id, bmbh } = await logIn('王敏')
  const list = (PageNo: number) => {
    const filters = { lx: '2', bmbh, ygbh: id, kssj: '', jssj: '', yjzt: '0', gjz: '' }
    return ask('GetQyxxListFv', {
      lj: login.lj,
      token: login.strToken,
      ...filters,
      PageNo: `${PageNo}`,
      PageSize: '3',
    })
  }
  const unread = (await ask('GetMenuMessageFv', login)).qyxxvalue.txcount
  const first = await list(1)
  // `count` equals the page size of 3, so the seeded rows must fill the first page; `zjcount` has
  // to match the menu's counter in type as well as in value.
  expect([first.count, first.zjcount, first.nextpage]).toEqual([3, unread, 1])
  expect((await list(9)).code).toBe('0001')
})

test('a tile saved in the menu is on the home page and can be taken off again', async () => {
  const { login } = await logIn('王敏')
  const tiles = async () => (await ask('GetAppMkpzByYgbhXcXFv_V1', { ...login, strLy: 'index' })).value
  // `more` is spread last so that it can replace `strLx` and `ID`: as they stand they add a tile,
  // with `2` and an id they remove it.
  const change = (more: object) =>
    ask('AddOrDelXtmkpzFv', {
      ...login,
      strYjmkmc: 'OA',
      strMkmc: '通讯录',
      strBlz4: '',
      strLx: '1',
      ID: '',
      ...more,
    })
  const before = await tiles()
  await change({})
  const added = (await tiles()).at(-1)
  expect(added.mkmc).toBe('通讯录')
  await change({ strLx: '2', ID: added.id })
  // Comparing the whole list also catches a removal that took another tile or changed the order.
  expect(await tiles()).toEqual(before)
})
