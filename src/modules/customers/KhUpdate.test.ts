/*
 * Drives the customer form the way a user would: the list, the detail and the form are stacked,
 * then a test taps, types and checks what was saved and which pages are left. openForm takes a
 * callback that changes the demo data or plants a failing answer before the detail and the form
 * are opened. The customer it hands back is the demo company's own record, so expectations on it
 * read what a save has really stored.
 */
import { expect, test } from 'vitest'
import { openPage, stack, userGoesBack } from '@/framework/pages'
import { openApp, page, pass, see, tap, type } from '@/testing/app'

/** Opens the form on the first customer, above its detail. */
async function openForm(prepare: (demo: Awaited<ReturnType<typeof openApp>>['demo']) => unknown = () => {}) {
  let strKyid = ''
  const app = await openApp({
    at: '/pages/Khxx/KhxxList/KhxxList',
    prepare(demo) {
      strKyid = demo.companies[0].customers[0]!.id
      prepare(demo)
    },
  })
  openPage('/pages/Khxx/KhxxDetail/KhxxDetail', { strKyid })
  await see('客户详情')
  openPage('/pages/Khxx/KhUpdate/KhUpdate', { strKyid })
  return { ...app, customer: app.company.customers[0]! }
}

test.each([
  ['refused', { refuse: { code: '1001', message: '没有查看权限' } }, '没有查看权限'],
  ['lost', { drop: true as const }, '网络请求失败，请重试'],
  ['empty', { refuse: { code: '1000' } }, '加载失败'],
])('a %s record can be asked for again, and not be overwritten', async (_, how, text) => {
  // The list at the bottom of the stack asks GetKhxxListFv as well; the count in `after` aims the
  // failure at the form's own question.
  const { customer } = await openForm(demo => demo.interrupt('GetKhxxListFv', { after: 1, ...how }))
  await see(text)
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('客户名称')
  expect(page().getByLabelText<HTMLInputElement>('客户名称').value).toBe(customer.khmc)
})

test('an unchanged form leaves the customer as it was', async () => {
  // Two cities, as another client may have stored them: the form has one for both once another is chosen.
  const { customer } = await openForm(({ companies }) => (companies[0].customers[0]!.gzcs = '宁波市'))
  await see('客户名称')
  // Saving changes this very object, so without the copy it would be compared with itself.
  const before = { ...customer }
  await tap('提交')
  await see('修改客户成功')
  // A save may write who changed the record and when, so xgsj and xgrbh are exempt.
  for (const [name, value] of Object.entries(before))
    if (!['xgsj', 'xgrbh'].includes(name)) expect([name, customer[name]]).toEqual([name, value])
})

test('a place is chosen within the one that the form shows above it', async () => {
  const { customer } = await openForm(({ companies }) => (companies[0].customers[0]!.gzcs = '宁波市'))
  await see('客户名称')
  await tap('区县')
  await tap('滨江区')
  await see('客户名称')
  await tap('提交')
  await see('修改客户成功')
  expect(customer).toMatchObject({ cs: '杭州市', qx: '滨江区', pq: '', gzcs: '宁波市' })
})

test('two taps save once and go back once, and the customer below is up to date', async () => {
  const { asked } = await openForm()
  await type('客户名称', '李建国(新)')
  await Promise.all([tap('提交'), tap('提交')])
  await see('修改客户成功')
  await tap('提交')
  await pass(1500)
  expect(asked('UpdateKhxxFv_V1')).toHaveLength(1)
  // List, detail and form make three pages, and one return leaves two. A return for the second or
  // third tap would have closed the detail as well.
  expect(stack).toHaveLength(2)
  await see('李建国(新)')
})

test('the customer below is up to date too when its user has already gone back', async () => {
  const { demo } = await openForm()
  await type('客户名称', '李建国(新)')
  // The save is still unanswered when the user leaves. Its answer must refresh the detail, yet not
  // go back a second time, which would leave one page instead of two.
  demo.interrupt('UpdateKhxxFv_V1', { delay: 300 })
  await tap('提交')
  userGoesBack()
  await see('李建国(新)')
  await pass(1500)
  expect(stack).toHaveLength(2)
})

test('a failed save keeps what was typed and can be sent again', async () => {
  const { demo, customer } = await openForm()
  await type('客户名称', '李建国(新)')
  // The interruption is used up by one call, so the second tap reaches the service.
  demo.interrupt('UpdateKhxxFv_V1', { drop: true })
  await tap('提交')
  await see('操作失败!')
  await tap('提交')
  await see('修改客户成功')
  expect(customer.khmc).toBe('李建国(新)')
})
