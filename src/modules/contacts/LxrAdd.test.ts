/*
 * Fills in the form of a new contact and compares what is sent and stored with what was typed or
 * chosen. The form lies above the customer list, so a finished save is recognised by the list
 * being on top again. openForm adds `saves`, the save requests sent so far, which shows whether a
 * second tap sent anything. Delayed, lost and refused replies then test the form's behaviour
 * around a save.
 */
import { expect, test } from 'vitest'
import { userGoesBack } from '@/framework/pages'
import { openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import { field } from '../../../demo/formFields'

type Prepare = NonNullable<Parameters<typeof openApp>[0]>['prepare']

/** Opens the form for the first customer, above its list. */
async function openForm(prepare?: Prepare) {
  const app = await openApp({
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: '/packageB/pages/Khxx/LxrAdd/LxrAdd',
    query: { strBdlb: '6', strBdbh: '201' },
    prepare,
  })
  return { ...app, saves: () => app.asked('AddLxrFv') }
}

/**
 * Waits for the form's first label after the last tap, since a choice may lead through other pages
 * or pickers and the next row can be tapped only once the form is back.
 */
async function choose(row: string, ...taps: string[]) {
  for (const words of [row, ...taps]) await tap(words)
  await see('联系人姓名')
}

async function fillRequired(phone = '13712345678') {
  await type('联系人姓名', '赵一鸣')
  await type('手机号码', phone)
}

test('what was entered is stored as text, in both blocks, and nothing for what stayed empty', async () => {
  const { company, saves } = await openForm()
  await fillRequired()
  await type('身份证号码', '33010119800101001X')
  await type('年龄', '41')
  await type('生日', '1985-03-04')
  await choose('与客户关系', '配偶')
  await choose('预算范围', '100', '200', '确定')
  await choose('推荐人', '张志远')
  // The option's full text is tapped, but only its first three parts, estate, building and room,
  // are stored in `mxfy`.
  await choose('名下房源', '翠湖花园 6幢 1202 四室两厅 143.2㎡ 296万元')
  await type('职业', '教师')
  await tap('提交')
  await expect.poll(opened).toEqual(['KhxxList', {}])

  // The new contact is the last of the company's list. Its `lxrcw`, `sf` and `jgsf` were not
  // entered here; they come from the form's own defaults.
  const contact = company.contacts.at(-1)!
  expect(contact).toMatchObject({
    bdlb: '6',
    bdbh: '201',
    lxrmc: '赵一鸣',
    sjhm: '13712345678',
    lxrcw: '先生',
    nl: '41',
    身份证号码: '33010119800101001X',
    sr: '1985-03-04',
    gx: '配偶',
    ysfw: '100~200',
    tjr: '张志远',
    mxfy: '翠湖花园 6幢 1202',
    zy: '教师',
    sf: '浙江省',
    jgsf: '浙江省',
  })
  // Looks at the raw parameter text, because fields that were sent empty could not be told from
  // fields left out by looking at the stored contact.
  expect(saves()[0]!.strMparameter).not.toMatch(/gtyd|ywwx/)
})

test('"查 重" shows the customers at the same address', async () => {
  const { company } = await openForm()
  const { khmc, qx, pq, xqmc } = company.customers[0]!
  await choose('居住小区', qx!, pq!, xqmc!, '确定')
  await tap('查 重')
  await see(/判重条件/)
  await tap(new RegExp(khmc))
  await see(xqmc!)
})

test('a refused contact can be corrected at once, and quick taps send one', async () => {
  const { company, demo, saves } = await openForm()
  await fillRequired(company.contacts[0]!.sjhm)
  // The delay keeps the first save under way while the second tap arrives; that tap gets the
  // notice to wait instead of a request of its own.
  demo.interrupt('AddLxrFv', { delay: 200 })
  await Promise.all([tap('提交'), tap('提交')])
  await see('数据提交中,请稍等')
  await see('该手机号码已存在，不能重复保存')
  expect(saves()).toHaveLength(1)
  await type('手机号码', '13712345678')
  await tap('提交')
  await expect.poll(opened).toEqual(['KhxxList', {}])
})

test('after a save without a reply the next one waits, and the user learns why', async () => {
  const { demo, saves } = await openForm()
  await fillRequired()
  demo.interrupt('AddLxrFv', { drop: true })
  await tap('提交')
  await see('新增联系人失败')
  // Ten seconds are not enough to free the form after a lost reply: the contact may have been
  // stored, and sending again could add it twice. After a further 180 seconds the save goes
  // through.
  await pass(10_000)
  await tap('提交')
  await see(/没有收到结果/)
  expect(saves()).toHaveLength(1)
  await pass(180_000)
  await tap('提交')
  await expect.poll(opened).toEqual(['KhxxList', {}])
})

test.each([
  ['GetLxrLrszFv', { drop: true as const }, '网络请求失败，请重试'],
  ['GetLxrLrszFv', { refuse: { code: '0001', message: '稍后再试' } }, '稍后再试'],
  ['GetLxrBcxxszFv', { refuse: { code: '1001' } }, '操作失败,请重新操作'],
])(
  'without the fields of %s nothing is sent, and they can be asked for again',
  async (operation, how, text) => {
    // Two requests fail, so the fields are still lacking after 提交 was tapped, and only 重试 brings
    // them.
    const { saves } = await openForm(demo => demo.interrupt(operation, { ...how, times: 2 }))
    await see(text)
    await tap('提交')
    // The text has to stand there twice: the tap on 提交 adds a second one to that already shown.
    await expect.poll(() => page().getAllByText(text)).toHaveLength(2)
    await tap('重试')
    await see('职业')
    expect(saves()).toEqual([])
  },
)

test('fields beyond the chunks are saved too', async () => {
  // Adds 45 fields with default values to the main block; the first and the last must both arrive,
  // so nothing may be cut off at the end.
  const { company } = await openForm(({ companies }) => {
    for (let i = 1; i <= 45; i++)
      companies[0].contactForm.main.push(field(`附加${i}`, `fj${i}`, '文本', { mrz: `值${i}` }))
  })
  await fillRequired()
  await tap('提交')
  await expect.poll(opened).toEqual(['KhxxList', {}])
  expect(company.contacts.at(-1)).toMatchObject({ fj1: '值1', fj45: '值45' })
})

test('a save that ends after its user has gone back takes nobody further back', async () => {
  const { demo, company } = await openForm()
  const { length } = company.contacts
  await fillRequired()
  demo.interrupt('AddLxrFv', { delay: 300 })
  await tap('提交')
  userGoesBack()
  // The save finishes in the background after the form is gone. Its success must not go back a
  // page again, which would close the list too.
  await expect.poll(() => company.contacts.length).toBe(length + 1)
  await pass(1500)
  expect(opened()).toEqual(['KhxxList', {}])
})
