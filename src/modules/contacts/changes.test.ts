/*
 * Tests the pages that change a customer: who registered or maintains it, its status, and a
 * request to lock it. openChange puts a page above the customer list and returns the customer it
 * concerns. The tests go through missing and unchanged choices first, then send, and compare both
 * the request and the demo's stored data. Two taps at once and a further tap during the success
 * message check that a change is sent a single time.
 */
import { expect, test } from 'vitest'
import { gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'

/** Opens one of the pages for a customer of 王敏, above the customer's detail. */
async function openChange(name: string, query: object = {}, strKyid = '201') {
  const app = await openApp({
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: `/packageB/pages/Khxx/${name}/${name}`,
    query: { strBdlb: '6', strBdbh: strKyid, strKyid, ...query },
  })
  return { ...app, customer: app.company.customers.find(({ id }) => id === strKyid)! }
}

/** The message ends, and with it the page. */
async function goneBack() {
  await pass(1500)
  expect(opened()).toEqual(['KhxxList', {}])
}

/**
 * Picks the names from left to right and confirms; without names it confirms the picker as it
 * opens.
 */
async function choosePerson(label: string, ...names: string[]) {
  for (const name of [label, ...names, '确定']) await tap(name)
}

/**
 * The two pages differ only in these words: page name, role in the texts, prefix of the fields and
 * operation. One test therefore runs for both.
 */
const holders = [
  ['SetLrr', '登记人', 'djr', 'ModifyDjrByBdlbBdbhFv'],
  ['SetWhr', '维护人', 'whr', 'ModifyWhrByBdlbBdbhFv'],
] as const

test.each(holders)('%s hands the customer over, once', async (name, role, key, operation) => {
  // 刘洋 of 翠苑店 has a namesake in 江南店.
  const { customer, asked, company } = await openChange(name, { [`${key}mc`]: '刘洋', [`${key}bh`]: '105' })
  await see('刘洋')
  await tap('提交')
  // The same words may also stand in the row as its prompt, so the search is limited to the
  // message.
  await page().findByText(`请选择现${role}`, { selector: '[role=status]' })
  await choosePerson(`现${role}`, '翠苑店', '刘洋')
  await tap('提交')
  // The same person as before is refused and nothing is sent. The namesake in the other department
  // is accepted below, so the comparison can't rest on the name.
  await see(`现${role}与原${role}不可一致`)
  expect(asked(operation)).toEqual([])

  await choosePerson(`现${role}`, '江南店', '刘洋')
  await Promise.all([tap('提交'), tap('提交')])
  await see(`${role}修改成功`)
  // Tapped while the success is still being told; this must not send the change again.
  await tap('提交')
  await goneBack()
  const { id, bmbh } = company.employees.filter(({ ygxm }) => ygxm === '刘洋')[1]!
  expect(customer[`${key}bh`]).toBe(id)
  // Comparing with a list of one entry also proves that three taps led to one request.
  expect(asked(operation)).toMatchObject([{ strBmbh: bmbh, strYgbh: id }])
})

test('a department without employees leaves nobody chosen', async () => {
  const { company } = await openChange('SetWhr')
  // An employee counts for both departments that the record names, `bmbh` and `jzbmbh`, so the one
  // looked for appears in neither.
  const staffed = new Set(company.employees.flatMap(({ bmbh, jzbmbh }) => [bmbh, jzbmbh]))
  const empty = company.departments.find(({ id }) => !staffed.has(id))!
  await choosePerson('现维护人', empty.bmmc)
  await see('请选择现维护人')
})

test.each([
  [{ refuse: { code: '0001' } }, '维护人修改失败'],
  [{ refuse: { code: '0002' } }, '该编号对应的信息不存在'],
  [{ refuse: { code: '1001', message: '没有变更权限' } }, '没有变更权限'],
  [{ drop: true as const }, '网络请求失败，请重试'],
])('a failed change (%j) is said, and can be sent again', async (how, text) => {
  const { demo } = await openChange('SetWhr')
  await choosePerson('现维护人', '翠苑店', '李建华')
  // Only the next request fails. The second tap sends the same choice again, which shows that the
  // failure neither cleared the form nor kept it blocked.
  demo.interrupt('ModifyWhrByBdlbBdbhFv', how)
  await tap('提交')
  await see(text)
  await tap('提交')
  await see('维护人修改成功')
})

test('a new status needs a choice and a reason, and is sent once with what stands in the field', async () => {
  const { company, customer, asked } = await openChange('SetZt', { zt: '意向' })
  await tap('提交')
  await see('请选择现状态')
  await gone('加载中...')
  await tap('现状态')
  await tap('意向')
  await tap('提交')
  await see('现状态与原状态不可一致')
  await tap('现状态')
  await tap('已约看')
  await tap('提交')
  await see('请输入变更理由')

  // The input method has not finished, and the field keeps the focus.
  const reason = page().getByLabelText<HTMLTextAreaElement>('变更理由')
  // Sets the text as an unfinished input method leaves it: composition started, no end and no loss
  // of focus. The page must read the field itself when it submits, or the reason would be missing.
  reason.focus()
  reason.dispatchEvent(new Event('compositionstart'))
  reason.value = '周六看房'
  reason.dispatchEvent(new Event('input'))
  await Promise.all([tap('提交'), tap('提交')])
  await see('变更状态成功')
  await tap('提交')
  await goneBack()
  expect(customer.zt).toBe('已约看')
  expect(asked('UpdateKyztByIDFv')).toHaveLength(1)
  // The log has exactly one entry, with the old status, the new one and the reason.
  expect(company.statusLog).toMatchObject([{ yzt: '意向', zt: '已约看', bgly: '周六看房' }])
})

test('a refused status says the service’s text; without the statuses they can be asked for again', async () => {
  const { demo } = await openChange('SetZt')
  await see('现状态')
  demo.interrupt('UpdateKyztByIDFv', { refuse: { code: '0002' } })
  await tap('现状态')
  await tap('无效')
  await type('变更理由', '空号')
  await tap('提交')
  await see('操作失败,请重新操作')

  // Opens the app anew with the request for the statuses failing from the start, since the page
  // asks for them as it opens.
  await openApp({
    at: '/packageB/pages/Khxx/SetZt/SetZt',
    prepare: demo => demo.interrupt('GetWycsByCsmcFv', { drop: true }),
  })
  await tap('加载失败，点击重试')
  await see('已约看')
})

test('a seal is asked for, for the user or for who was confirmed', async () => {
  const { company, asked } = await openChange('Sqfp')
  await tap('提交')
  await see('请选择到期日期')
  await type('到期时间', '2026-03-04')
  await Promise.all([tap('提交'), tap('提交')])
  await see('操作成功!')
  await tap('提交')
  await goneBack()
  await see(/李建国/)
  // Going back after the request must not load the customer list again.
  expect(asked('GetKhxxListFv')).toHaveLength(1)
  const user = company.employees.find(({ ygxm }) => ygxm === '王敏')!
  // Nobody was picked, so the user is both applicant (`sqrbh`) and the employee it is locked for
  // (`fprbh`), and the request carries the user's department.
  const seal = { bdlb: '6', bdbh: '201', dqrq: '2026-03-04', fpyy: '', sqrbh: user.id }
  expect(company.sealRequests).toEqual([{ ...seal, fprbh: user.id }])
  expect(asked('SqfpByBdlbBdbhFv')).toMatchObject([{ strFpbmbh: user.bmbh }])
})

test('the first employee is the sealer once the untouched picker is confirmed', async () => {
  const { company, demo } = await openChange('Sqfp')
  await see('王敏')
  await type('到期时间', '2026-03-04')
  await type('锁定原因', '已交意向金')
  // No name is tapped: confirming takes the entry the picker stands on, the first employee, in
  // place of the user shown until then.
  await choosePerson('锁盘人')
  demo.interrupt('SqfpByBdlbBdbhFv', { refuse: { code: '0001' } })
  await tap('提交')
  await see('操作失败!')
  // Lets the message of the failure end before the next tap.
  await pass(1500)
  await tap('提交')
  await see('操作成功!')
  const director = company.employees.find(({ ygxm }) => ygxm === '陈国栋')!
  expect(company.sealRequests).toMatchObject([{ fprbh: director.id, fpyy: '已交意向金' }])
})

test('a department without employees, sent as an empty text, leaves the others to choose from', async () => {
  // A reply written out by hand, because `ygxx` has to be an empty text where a list is expected;
  // the ids are numbers here too.
  const company = JSON.stringify({
    returnModel: {
      code: '1000',
      value: [
        { id: 1, bmmc: '新店', ygxx: '' },
        { id: 2, bmmc: '老店', ygxx: [{ id: 3, ygxm: '周航' }] },
      ],
    },
  })
  await openApp({
    at: '/packageB/pages/Khxx/Sqfp/Sqfp',
    prepare: demo => demo.interrupt('GetListQyygbmb', { body: company }),
  })
  await tap('锁盘人')
  await tap('老店')
  await tap('周航')
  await tap('确定')
  await see('周航')
})
