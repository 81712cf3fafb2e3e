/*
 * Edits a stored contact in a form opened above its customer's detail, as in use. openForm hands
 * back the demo's own contact object, so a test reads the stored result directly from it after a
 * save. The tests cover loading that fails, fields that must stay untouched, places that depend on
 * each other, and the detail being refreshed by a save that ends late.
 */
import { expect, test } from 'vitest'
import { openPage, userGoesBack } from '@/framework/pages'
import { openApp, opened, page, pass, see, tap, type } from '@/testing/app'

type Prepare = NonNullable<Parameters<typeof openApp>[0]>['prepare']

/** Opens the form on the first contact of the first customer, above its detail. */
async function openForm(prepare?: Prepare) {
  const address = { strBdlb: '6', strBdbh: '201' }
  const app = await openApp({
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: '/pages/Khxx/KhxxDetail/KhxxDetail',
    query: { strKyid: '201' },
    prepare,
  })
  // The detail has to be there before the form is opened on top of it, since the tests go back to
  // it and check what it then shows.
  await see('联系人信息')
  const contact = app.company.contacts.find(({ bdbh }) => bdbh === '201')!
  openPage('/packageB/pages/Khxx/LxrUpdate/LxrUpdate', { strId: contact.id, ...address })
  return { ...app, contact }
}

test.each([
  ['refused', { refuse: { code: '1001', message: '没有查看权限' } }, '没有查看权限'],
  ['lost', { drop: true as const }, '网络请求失败，请重试'],
  ['empty', { refuse: { code: '1000' } }, '加载失败'],
])('a %s contact can be asked for again, and not be overwritten', async (_, how, text) => {
  const { contact } = await openForm(demo => demo.interrupt('GetLxrByIdFv', how))
  await see(text)
  // Without the loaded contact there is no button to submit with, so an empty form can't replace
  // the stored fields.
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('联系人姓名')
  expect(page().getByLabelText<HTMLInputElement>('联系人姓名').value).toBe(contact.lxrmc)
})

test('an unchanged form leaves the contact as it was, and two taps send it once', async () => {
  // Places that the defaults and the other block would change.
  const { contact, asked } = await openForm(({ companies }) =>
    Object.assign(companies[0].contacts[0]!, { sf: '江苏省', cs: '南京市', qx: '建邺区', jgsf: '' }),
  )
  await see('职业')
  // Two fields are expected to differ from the stored contact: `mxfy` comes out empty and the
  // birthday is cut to its ten characters of date.
  const before: Record<string, string> = { ...contact, mxfy: '', sr: contact.sr!.slice(0, 10) }
  await Promise.all([tap('提交'), tap('提交')])
  await expect.poll(() => opened()[0]).toBe('KhxxDetail')
  await pass(1500)
  expect(opened()[0]).toBe('KhxxDetail')
  expect(asked('UpdateLxrFv')).toHaveLength(1)
  // Name and value are compared as a pair, so that a failure tells which field changed.
  for (const [name, value] of Object.entries(before)) expect([name, contact[name]]).toEqual([name, value])
})

test('a place that one field lacks is no place of another, until one is chosen', async () => {
  const { contact } = await openForm(({ companies }) =>
    Object.assign(companies[0].contacts[0]!, { sf: '江苏省', cs: '南京市', jgsf: '' }),
  )
  await tap('籍贯省份')
  await see('上海市')
  userGoesBack()
  // The cities offered belong to the stored `sf`, 江苏省, while the empty `jgsf` still shows its
  // prompt; looking at the lists must change neither.
  await tap('城市')
  await see('苏州市')
  userGoesBack()
  await see('请选择籍贯省份')
  await tap('籍贯省份')
  await tap('浙江省')
  await see('请选择城市')
  await tap('提交')
  // Choosing 浙江省 for `jgsf` also sets `sf`, and the city of the former province is emptied because
  // it no longer belongs there.
  await expect.poll(() => contact).toMatchObject({ sf: '浙江省', jgsf: '浙江省', cs: '' })
})

test('an emptied field is emptied, and a refused save keeps what was typed', async () => {
  const { contact, company } = await openForm()
  await type('职业', '')
  await type('手机号码', company.contacts[1]!.sjhm)
  await tap('提交')
  await see('该手机号码已存在，不能重复保存')
  await type('手机号码', '13712345678')
  await tap('提交')
  await expect.poll(() => contact.sjhm).toBe('13712345678')
  // An emptied field has to be sent as empty text; left out of the request it would keep its old
  // value.
  expect(contact.zy).toBe('')
})

test('the customer shows the change also when its user has already gone back', async () => {
  const { demo } = await openForm()
  await type('称谓', '大哥')
  demo.interrupt('UpdateLxrFv', { delay: 300 })
  await tap('提交')
  userGoesBack()
  // The detail builds this from the first character of the name and the new form of address, so
  // seeing it proves that the detail was loaded again after the save.
  await see('李大哥')
  await pass(1500)
  expect(opened()[0]).toBe('KhxxDetail')
})
