/*
 * Runs the demo service's operations for customers, contacts, follow-ups, calls and duplicate
 * checks as a client would call them. Each test signs in, which gives it `ask` for calls in that
 * employee's name and `company` for the tables behind the replies. Expected values are taken from
 * those tables or from what the test has just sent. Steps within a test build on one another,
 * since later calls read what earlier ones stored.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { day } from './dates.ts'
import { signIn } from './signIn.ts'

/**
 * The list's complete set of parameters with nothing narrowed down; tests spread it and override
 * single fields.
 */
const noFilters = {
  strbmlx: '',
  strbmbh: '',
  strygbh: '',
  strrqlx: '',
  kssj: '',
  jssj: '',
  strgsk: '',
  strqttj: '',
  strqttjxx: '',
  gjzlx: '',
  gjz: '',
  pxlx: 0,
  PageNo: 1,
  PageSize: 10,
  kyid: '',
}
const firstPage = { PageNo: 1, PageSize: 10 }

/** Field names and values as a form packs them, in chunks of ten under the keys of one block. */
function packed(values: Record<string, string>, chunks: number, part: '' | 'bc' = '') {
  // Every text but the very first carries the separator in front, so the chunks strung together
  // give the whole joined text. Twelve names in five chunks: ten in chunk 0, two in chunk 1, which
  // begins with `,@,`, and three empty ones. What exceeds ten times `chunks` is left out without
  // notice.
  const chunk = (texts: string[], i: number) =>
    texts
      .slice(i * 10, i * 10 + 10)
      .map((text, k) => (i || k ? `,@,${text}` : text))
      .join('')
  return Object.fromEntries(
    Array.from({ length: chunks }, (_, i) => [
      [`strMparameter${part}${i}`, chunk(Object.keys(values), i)],
      [`strMpdata${part}${i}`, chunk(Object.values(values), i)],
    ]).flat(),
  )
}

test('the list pages to its end', async () => {
  const { ask } = await signIn('王敏')
  const ids = new Set<string>()
  let page = await ask('GetKhxxListFv', noFilters)
  // Page 1 is already fetched, so the loop asks from page 2 on and ends with the first reply that
  // is not a success, the page after the last.
  for (let PageNo = 2; page.code === '1000'; PageNo++) {
    for (const { id } of page.value) ids.add(id)
    page = await ask('GetKhxxListFv', { ...noFilters, PageNo })
  }
  // That page is empty but still gives the total. Ids are gathered in a set, so a row repeated on
  // two pages or left out would make the numbers differ.
  expect(page).toMatchObject({ code: '0001', count: 0, zjcount: ids.size })
  expect(ids.size).toBeGreaterThan(35)
})

/**
 * Turns 2024-03-04 into 2024-3-4; a month or day such as 10 stays as it is.
 */
const unpadded = (date: string) => date.replace(/-0/g, '-')
// Each case pairs a filter with a test on a row that should pick the same customers. In the case
// with days the end is day -6 but rows are accepted up to day -5, because the last day counts in
// full, whatever the time.
test.each<[string, Partial<typeof noFilters>, (row: Record<string, string>) => boolean]>([
  ['a maintainer', { strbmlx: 'wh', strygbh: '102' }, row => row.whrmc === '李建华'],
  [
    'a department with those below it',
    { strbmlx: 'wh', strbmbh: '3' },
    row => /翠苑店|文新店/.test(row.whbmmc!),
  ],
  ['a kind', { strgsk: '1' }, row => row.gk === '1'],
  ['several states', { strqttj: 'zt', strqttjxx: '有效;暂缓;' }, row => /有效|暂缓/.test(row.zt!)],
  ['a keyword', { gjzlx: 'khmc', gjz: '李' }, row => row.khmc!.includes('李')],
  [
    'days without leading zeros',
    { strrqlx: 'djsj', kssj: unpadded(day(-20)), jssj: unpadded(day(-6)) },
    row => row.djsj! >= day(-20) && row.djsj! < day(-5),
  ],
])('the list can be filtered by %s', async (_, filter, isRight) => {
  // This employee has all rights, so the unfiltered list can serve as the whole to compare with.
  const { ask } = await signIn('陈国栋')
  const all = (await ask('GetKhxxListFv', { ...noFilters, PageSize: 1000 })).value
  const found = (await ask('GetKhxxListFv', { ...noFilters, ...filter, PageSize: 1000 })).value
  // Compares ids in sequence, so a filter must also keep the list's order.
  expect(found.map((row: { id: string }) => row.id)).toEqual(
    all.filter(isRight).map((row: { id: string }) => row.id),
  )
  // Without this, a filter and a row test that both match nothing would pass.
  expect(found.length).toBeGreaterThan(0)
})

test('who may do what on a customer follows its maintainer', async () => {
  const { ask, as, company } = await signIn('王敏')
  // The test needs a customer that 王敏 maintains and the trainee may not open, as the next two
  // calls confirm.
  const { id: kyid } = company.customers.find(one => one.gk === '0' && one.zt === '意向')!
  const trainee = await as('张磊')
  expect(await ask('GetKhxxListByIdFv', { kyid })).toMatchObject({ value: { ckdhqx: '1', bgwhrqx: '1' } })
  expect((await trainee('GetKhxxListByIdFv', { kyid })).code).toBe('1001')

  const to = { strBdlb: '6', strBdbh: kyid, strBmbh: '4', strMacdz: '', strZjmc: '' }
  // Someone without rights on the customer can't take it over; the same request from its
  // maintainer succeeds.
  expect((await trainee('ModifyWhrByBdlbBdbhFv', { ...to, strYgbh: '104' })).code).toBe('1001')
  expect((await ask('ModifyWhrByBdlbBdbhFv', { ...to, strYgbh: '104' })).code).toBe('1000')
  // The new maintainer can open the customer now, yet `ckdhqx` is still 0 for him: that right does
  // not come with the customer.
  expect(await trainee('GetKhxxListByIdFv', { kyid })).toMatchObject({
    value: { whrmc: '张磊', ckdhqx: '0' },
  })
  // The former maintainer can still read the customer but has lost both rights.
  expect(await ask('GetKhxxListByIdFv', { kyid })).toMatchObject({ value: { ckdhqx: '0', bgwhrqx: '0' } })
  const mayFollowUp = { strMkmc: '修改跟进', strKyid: kyid, strCurrent_bmbh: '4', strCurrent_ygbh: '101' }
  // This operation answers with bare text instead of an object with a code.
  expect(await ask('GetKyOpCanDoFv', mayFollowUp)).toBe('False')
})

test('a customer comes back as the form sent it, and an edit changes only what it sends', async () => {
  const { ask, company } = await signIn('王敏')
  const values: Record<string, string> = { khmc: '测试客户', dh: '13911110000', ywlb: '租房' }
  // Fills nine more fields of the form with values made from their names, so that a mixed-up pair
  // would show. With the three above and `jsr` that makes 13 names, which spill into the second
  // chunk.
  for (const { name } of company.customerForm.main.slice(3, 12)) values[name] = `${name}的值`
  const friend = company.customers[4]!
  // The introducer `jsr` travels as name and id joined by `&`; `gzdw` goes in the second block,
  // under the `bc` keys.
  const sent = {
    strGk: 1,
    strsjkhid: friend.id,
    ...packed({ ...values, jsr: `${friend.khmc}&${friend.id}` }, 5),
    ...packed({ gzdw: '市属医院' }, 5, 'bc'),
  }
  const { code, value: kyid } = await ask('AddKhxxFv_V1', sent)
  expect(code).toBe('1000')
  expect((await ask('GetKhxxListFv', noFilters)).value[0].id).toBe(kyid)
  const [stored] = (await ask('GetKhxxListFv', { ...noFilters, kyid })).value
  expect(stored).toMatchObject({ ...values, gk: '1' })

  // Sending the same customer again is refused, and the reply names the existing one by id and
  // phone number.
  expect(await ask('AddKhxxFv_V1', sent)).toMatchObject({ code: '0002', value: `${kyid};13911110000;True` })

  // An empty text that is sent clears its field, as with `wxh` and `strsjkhid`. Fields that are
  // not sent stay, and so does the introducer's id when nothing follows the `&`.
  const change = { ...packed({ wxh: '', jsr: `${friend.khmc}&` }, 5), ...packed({}, 5, 'bc'), strsjkhid: '' }
  expect((await ask('UpdateKhxxFv_V1', { ...change, strKyid: kyid })).code).toBe('1000')
  expect((await ask('GetKhxxListByIdFv', { kyid })).value).toMatchObject({
    ...values,
    wxh: '',
    gzdw: '市属医院',
    jsr: friend.khmc,
    jsrid: friend.id,
    sjkhbh: '',
  })
})

test('a contact is saved from the joined texts, also what stands in no chunk', async () => {
  const { ask, company, reports } = await signIn('王敏')
  // Together with name and phone number these make 47 fields, while four chunks hold 40. The last
  // seven therefore stand only in the joined texts.
  const extra = Array.from({ length: 45 }, (_, i) => `更多${i}`)
  company.contactForm.main.push(...extra.map(name => ({ ...company.contactForm.main[0]!, name })))
  const values = {
    lxrmc: '丁一',
    sjhm: '13922220000',
    ...Object.fromEntries(extra.map(name => [name, name])),
  }
  const joined = {
    strMparameter: Object.keys(values).join(',@,'),
    strMpdata: Object.values(values).join(',@,'),
    strMparameterbc: '',
    strMpdatabc: '',
    ...packed({}, 4, 'bc'),
  }
  const contact = { ...joined, ...packed(values, 4), strBdlb: 6, strBdbh: company.customers[0]!.id }
  expect((await ask('AddLxrFv', contact)).code).toBe('1000')
  expect(company.contacts.at(-1)).toMatchObject(values)
  // The second attempt is turned down because of the mobile number, which the first one has
  // stored.
  expect(await ask('AddLxrFv', contact)).toMatchObject({
    code: '0003',
    message: expect.stringContaining('手机'),
  })

  // Here the chunks say 丁二 and the joined texts 丁一. Such a contradiction is answered with a text
  // about the chunks and leaves one report.
  const other = packed({ ...values, lxrmc: '丁二' }, 4)
  expect(await ask('AddLxrFv', { ...contact, ...other })).toContain('chunks')
  expect(reports).toHaveLength(1)
})

/**
 * A follow-up with a reminder, as the form sends it. The reminder goes to employee 101 and,
 * through `strYgbhxx`, to 102 as well. The date is left without zeros on purpose, to be read back
 * in full form.
 */
const followUp = {
  Czlx: 1,
  strGjid: '',
  strGjfs: '电话',
  strGjnr: '约好周六看房',
  sftx: 1,
  strTxfw: '本人',
  strTxsj: '2024-3-4',
  strTxbmbh: '4',
  strTxrbh: '101',
  strTxnr: '准备资料',
  strBmcklx: '1',
  strGjbq: '学区需求;',
  strSfzqtx: '',
  strJgsz: 0,
  strJgdw: '',
  strSfcl: 0,
  strSfgxcl: 0,
  strDjsj: '',
  strYgbhxx: '102',
  ...packed({}, 6),
}

test('a follow-up with picture and reminder shows wherever it belongs, and lifts the demand for it', async () => {
  const { ask, company } = await signIn('王敏')
  const { bdbh: strBdbh } = company.actionDemands[0]!
  const gate = { strBdlb: 6, strBdbh, strGp: 0, strBmcklx: 1 }
  // The customer comes from the table of demands, so the gate is closed at first. The follow-up
  // opens it for its own `strBmcklx` 1, but not for 4.
  expect((await ask('GetDhYhQzgjFv', gate)).code).not.toBe('1000')

  const { value: id } = await ask('AddOrUpdateGjxxFv_V3', { ...followUp, strBdlb: 6, strBdbh })
  expect((await ask('GetDhYhQzgjFv', gate)).code).toBe('1000')
  expect((await ask('GetDhYhQzgjFv', { ...gate, strBmcklx: 4 })).code).not.toBe('1000')

  // The picture is attached to the follow-up's id, not to the customer's.
  const photo = { strYgbh: '101', strBmbh: '4', strBdlb: 26, strBdbh: id, strTpmc: '跟进图片' }
  const file = new File(['x'], 'a.png', { type: 'image/png' })
  const { value: tplj } = await ask('AddImageForAndroidFv', { ...photo, file }, '/filehost')
  const shown = { id, gjnr: '约好周六看房', gjrmc: '王敏', tplist: [{ tplj }] }
  const filters = {
    kssj: '',
    jssj: '',
    strbmbh: '',
    strygbh: '',
    gjfs: '',
    gjlx: '',
    lrfs: '',
    gjz: '',
    gjzlx: '',
  }
  // The same follow-up, picture included, has to appear in the customer's own list, in the list of
  // all follow-ups and in the customer's details.
  expect((await ask('GetGjxxByKyidFv', { strKyid: strBdbh, ...firstPage })).value[0]).toMatchObject(shown)
  expect((await ask('GetKygjListFv', { ...filters, ...firstPage })).value).toContainEqual(
    expect.objectContaining(shown),
  )
  expect((await ask('GetKhxxListByIdFv', { kyid: strBdbh })).value.kygj.value[0]).toMatchObject(shown)

  const reminders = (await ask('GetTxxxByKyidFv', { strKyid: strBdbh, PageNo: 1, PageSize: 100 })).value
  // Picks out this test's reminders by their text, as the customer may have others. One follow-up
  // has made two, one for each person.
  const written = reminders.filter((one: { txnr: string }) => one.txnr === '准备资料')
  expect(written.map((one: { txrmc: string }) => one.txrmc).sort()).toEqual(['李建华', '王敏'])
  expect(written[0]).toMatchObject({ txsj: '2024-03-04T00:00:00', sfcl: '0' })

  // An edit that leaves the customer empty must not detach the follow-up from it.
  const edit = { ...followUp, Czlx: 2, strGjid: id, strBdlb: '', strBdbh: '', strSfcl: 1 }
  await ask('AddOrUpdateGjxxFv', edit)
  const read = async () => (await ask('GetGjxxByIdFv', { strId: id, PageNo: 1, PageSize: 1 })).value[0]
  // `strSfcl` 1 has no effect as long as `strSfgxcl` is 0; only the next edit, which sets both,
  // marks the reminder as done and names who did it.
  expect(await read()).toMatchObject({ bdbh: strBdbh, sfcl: '0', txnr: '准备资料' })
  await ask('AddOrUpdateGjxxFv', { ...edit, strSfgxcl: 1 })
  expect(await read()).toMatchObject({ sfcl: '1', clrmc: '王敏' })
  await ask('AddOrUpdateGjxxFv', { ...edit, sftx: 0 })
  // Switching the reminder off with `sftx` 0 also empties its department.
  expect((await read()).txbmmc).toBeNull()
})

test('a privacy call needs the right signature and then stands among calls and follow-ups', async () => {
  const { ask, company } = await signIn('王敏')
  const { id: strBdbh, dh } = company.customers[0]!
  const [nonce, timeSign] = ['A1'.repeat(16), '20240304']
  // The signature is the base64 SHA-256 hash of nonce, time and secret in exactly this order.
  const sign = (secret: string) =>
    createHash('sha256')
      .update(nonce + timeSign + secret)
      .digest('base64')
  const call = { strBdlb: 6, strBdbh, nonce, timeSign, sfsx_hw: 1 }
  const numbers = { callerNbr: '+8613800000001', calleeNbr: `+86${dh}`, bindNbr: '+8617000001000' }
  // Everything but the secret is right here, so the refusal can only come from the signature.
  expect(await ask('NewCallBack_HwFv', { ...call, ...numbers, Digest: sign('other') })).not.toBe('Success')
  const Digest = sign('DemoCallAccountOneSecret0001')
  expect(await ask('NewCallBack_HwFv', { ...call, ...numbers, Digest })).toBe('Success')
  const calls = await ask('GetThjlByKyidFv', { strKyid: strBdbh, ...firstPage })
  // The number was sent with +86 in front and is stored without it, as the customer has it. The
  // end time is empty, as nothing has reported the call's end.
  expect(calls.value[0]).toMatchObject({ ygmc: '王敏', calleeNum: dh, endTime: '' })
  const { value } = await ask('GetKhxxListByIdFv', { kyid: strBdbh })
  // After the pinned one.
  expect(value.kygj.value[1]).toMatchObject({ gjfs: '隐号通话', endTime: '', gjnr: '' })
  expect(value.thrmc).toBe('王敏')
})

test('a duplicate check finds only records that match in every field, and never the edited one', async () => {
  const { ask, company } = await signIn('王敏')
  const flat = company.records[0]!
  const { 小区名称, 房号 } = flat.values
  // Field names and values are two lists joined by the same separator and matched by position.
  const search = {
    strBdid: flat.bdid,
    strGjzlx: '小区名称,@,房号',
    strGjz: `${小区名称},@,${房号}`,
    strBmlx: '',
    strBmbh: '',
    strYgbh: '',
    strShzt: '',
    strRqlx: '',
    strKssj: day(),
    strJssj: day(),
    strBdbh: '',
    strLy: '',
    ...firstPage,
  }
  // Also checks the length: the record itself is the one and only hit.
  expect((await ask('GetznjlSelectlistFv_V2', search)).value).toMatchObject([{ jlid: flat.id }])
  // Giving the record's own id as `strBdbh` leaves it out, so saving an edit does not report the
  // record as its own duplicate.
  expect((await ask('GetznjlSelectlistFv_V2', { ...search, strBdbh: flat.id })).code).toBe('0001')
  // One matching field of two is not enough.
  const other = { ...search, strGjz: `${小区名称},@,0000` }
  expect((await ask('GetznjlSelectlistFv_V2', other)).code).toBe('0001')
})
