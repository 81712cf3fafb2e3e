/*
 * Plays leaves and outings through the app, from the list to the form and back. The tests prepare
 * the demo company, act by the texts on the screen, and check the fields that were sent, as
 * `asked` returns them, or what the company then holds. `leaves` and `outings` cut the data down
 * to a single record, so that a button such as 编辑 has one match. The fields come back as text, so
 * a `Czlx` of 1 is compared as '1'.
 */
import { expect, test } from 'vitest'
import { openApp, page, pass, see, tap, type } from '@/testing/app'
import type { Company } from '../../../demo/company'
import { at, day } from '../../../demo/dates'
import { leaveRow } from './leaves'
import { outingRow } from './outings'

/* Leaves and outings. */

const folder = '/packageA/pages/AttendanceManagement'
const open = (name: string, more: Parameters<typeof openApp>[0] = {}) =>
  openApp({ at: `${folder}/${name}/${name}`, ...more })
/**
 * A panel can lie under a dialog with the same button; the last one in the page is taken for the
 * one on top.
 */
const confirm = () => page().getAllByRole('button', { name: '确定' }).at(-1)!.click()

/**
 * The change is written over the company's own first leave, so fields that aren't named keep their
 * demo values.
 */
const leaves =
  (change: Partial<Company['leaves'][number]>) =>
  ({ companies: [company] }: { companies: Company[] }) => {
    company!.leaves = [Object.assign(company!.leaves[0]!, change)]
  }

test('a leave is asked for, approved, and the approval taken back', async () => {
  const { company, asked } = await open('LeaveList', {
    as: '李建华',
    prepare: ({ companies: [company] }) => (company.leaves = []),
  })
  await see('暂无数据!')
  expect(asked('GetQjglListFv')[0]).toMatchObject({ rqlx: '', kssj: '', jssj: '', strbmbh: '', strygbh: '' })
  await tap('新增')
  await see('事假')
  await tap('全天')
  await tap('半天')
  await tap('提交')
  await see('请假添加成功!')
  expect(asked('ModifyQjglFv')[0]).toMatchObject({
    Czlx: '1',
    strJqid: '',
    strJqlx: '事假',
    strKssj: day(),
    strJssj: day(),
    strJqsd: '半天',
    strYgbh: '102',
  })
  await pass(600)
  await see('待审核')

  for (const [action, state] of [
    ['审核', '已审核'],
    ['取消审核', '待审核'],
  ] as const) {
    await tap(action)
    await see(`是否${action}信息?`)
    confirm()
    await see(`${action}成功!`)
    await pass(1600)
    await see(state)
  }
  // The leave already waits for approval again, so taking the approval back a second time changes
  // nothing and is reported as failed; the leave itself stays.
  await tap('取消审核')
  await see('是否取消审核信息?')
  confirm()
  await see('取消审核失败!')
  expect(company.leaves).toHaveLength(1)
})

test('a changed leave has one day, and keeps a long text', async () => {
  const { company, asked } = await open('LeaveList', { prepare: leaves({ bz: '一\r\n二', jrsd: '半天' }) })
  await tap('编辑')
  await see('半天')
  await tap('提交')
  await see('请假修改成功!')
  const [leave] = company.leaves
  // A stored leave has a single day, so the end goes out empty, and the line break inside the note
  // has to survive the form as it was stored.
  expect(asked('ModifyQjglFv')[0]).toMatchObject({
    Czlx: '2',
    strJqid: leave!.id,
    strKssj: leave!.jrrq,
    strJssj: '',
    strBz: '一\r\n二',
  })
})

test('a leave that could not be read can’t be saved over', async () => {
  await open('LeaveUpdate', { prepare: demo => demo.interrupt('GetQjglByIdFv', { drop: true }) })
  await see('网络请求失败，请重试')
  expect(page().queryByText('提交')).toBeNull()
})

// The user sees the same message either way and submits again. That second try has to end in
// success with one leave, whether or not the first had already stored it.
test.each(['drop', 'loseAnswer'] as const)(
  'after a lost connection (%s) a leave is there once',
  async how => {
    const { demo, company } = await open('LeaveListAdd', {
      prepare: ({ companies: [company] }) => (company.leaves = []),
    })
    await see('事假')
    demo.interrupt('ModifyQjglFv', { [how]: true })
    await tap('提交')
    await see('网络请求失败，请重试')
    await tap('提交')
    await see('请假添加成功!')
    expect(company.leaves).toHaveLength(1)
  },
)

test.each([
  ['LeaveListAdd', 'GetQjglxFv', '假期类型'],
  ['OutgoingAdd', 'GetWycsByCsmcFv', '外出类型'],
])('a company without types (%s) has none, which is no failure', async (name, operation, types) => {
  await open(name, { prepare: demo => demo.interrupt(operation, { refuse: { code: '0001' } }) })
  await see(`请选择${types}`)
  await tap('提交')
  // The exclamation mark tells the warning from the placeholder, which has the same words; its two
  // widths are both accepted.
  await see(new RegExp(`^请选择${types}[!！]$`))
})

test('leaves by their dates: a kind loads at once, the range from "确定" on', async () => {
  const { asked } = await open('LeaveList')
  await see(/^共\d+条记录$/)
  await tap('日期')
  await tap('请假时间')
  await expect.poll(() => asked('GetQjglListFv').at(-1)).toMatchObject({ rqlx: '1', kssj: '', jssj: '' })
  confirm()
  // The range opens on the first of the month up to today: on 17 May 2024 it is 2024-05-01 to
  // 2024-05-17.
  await expect
    .poll(() => asked('GetQjglListFv').at(-1))
    .toMatchObject({ rqlx: '1', kssj: `${day().slice(0, 8)}01`, jssj: day() })
  await tap('日期')
  page().getAllByRole('button', { name: '全部' }).at(-1)!.click()
  await expect.poll(() => asked('GetQjglListFv').at(-1)).toMatchObject({ rqlx: '', kssj: '', jssj: '' })
})

test('who may not approve leaves is told so, and in review nobody is offered it', async () => {
  const { company } = await open('LeaveList', { prepare: leaves({}) })
  await tap('审核')
  await see('该用户没有审核权限')
  await tap('取消审核')
  await see('该用户没有取消审核权限')
  expect(company.leaves[0]!.sfsh).toBe('0')

  for (const name of ['LeaveList', 'OutgoingManagement']) {
    await open(name, { prepare: () => localStorage.setItem('IsShwzh', JSON.stringify('1')) })
    // An empty list would lack 编辑 and 删除 anyway, so the count has to be above 0 for their absence
    // to prove something.
    await see(/^共[1-9]\d*条记录$/)
    for (const action of ['新增', '编辑', '删除'])
      expect(page().queryByRole('button', { name: action })).toBeNull()
  }
  // Who is back may say so all the same.
  expect(page().getAllByRole('button', { name: '返回' })).toHaveLength(1)
})

const outings =
  (change: Partial<Company['outings'][number]>) =>
  ({ companies: [company] }: { companies: Company[] }) => {
    company!.outings = [Object.assign(company!.outings[0]!, change)]
  }

test('somebody visits a customer and comes back', async () => {
  const { company, asked } = await open('OutgoingManagement', {
    prepare: ({ companies: [company] }) => (company.outings = []),
  })
  await tap('新增')
  await see('选择客户')
  await tap('提交')
  await see('请选择客户名称!')
  await tap('点击选择客户名称')
  await tap('李建国')
  await tap('外出日期')
  await tap('上午')
  await tap('7')
  await tap('05')
  confirm()
  await see(/ 07:05:/)
  await tap('提交')
  await see('外出新增成功!')
  const [sent] = asked('ModifyWcglFv')
  // The wheels' time has a day without leading zeros, then two spaces, and the seconds of the
  // moment. On 3 May 2024 it begins with 2024-5-3, and the pattern leaves the seconds open.
  const today = day().split('-').map(Number).join('-')
  expect(sent!.strWcsj).toMatch(new RegExp(`^${today}  07:05:\\d\\d$`))
  expect(sent).toMatchObject({ Czlx: '1', strKhid: '201', strKhmc: '李建国', strSffh: '', strFhsj: '' })
  await pass(600)
  await see('李建国')

  page().getAllByRole('button', { name: '返回' }).at(-1)!.click()
  await see('是否已返回?')
  confirm()
  await see('添加返回时间成功!')
  expect(company.outings[0]!.fhsj).not.toBe('')
})

test('the word for nothing is neither a time of return nor half a day', () => {
  // `given` clears 暂无 before the row is worked out; left in, it would pass for a time of return
  // and hide the button.
  expect(outingRow({ id: '1', wcsj: at(0, '09:00'), fhsj: '暂无' }).mayReturn).toBe(true)
  expect(outingRow({ id: '1', wcsj: at(0, '09:00'), fhsj: at(0, '10:00') }).mayReturn).toBe(false)
  expect(leaveRow({ id: '1', jrlx: '事假', jrsd: '暂无' }).kind).toBe('事假')
})

test('another type than a visit has no customer', async () => {
  const { asked } = await open('OutgoingManagement', { prepare: outings({}) })
  await tap('编辑')
  await see('李建国')
  await tap('外出类型')
  await tap('办证')
  await tap('是否返回')
  await tap('是')
  await tap('提交')
  await see('外出修改成功!')
  // With another type `outingFields` empties the customer, though the form was filled with one.
  // The untouched start goes back with its leading zeros and not in the form of the wheels.
  expect(asked('ModifyWcglFv')).toMatchObject([
    {
      Czlx: '2',
      strWclx: '办证',
      strWcsj: `${day()} 09:00:00`,
      strKhid: '',
      strKhmc: '',
      strSffh: '1',
      strFhsj: expect.stringMatching(new RegExp(`^${day()} `)),
    },
  ])
})

test('what was no visit has no customer when it becomes one', async () => {
  const { demo, asked } = await open('OutgoingManagement', { prepare: outings({ wclx: '办证' }) })
  // The stored outing says 暂无 where it has no customer. Taken for an id, that word would let the
  // visit through without anybody chosen.
  const stored = { id: '1', wclx: '办证', wcsj: at(0, '09:00'), wcygbh: '101', khid: '暂无', khmc: '暂无' }
  demo.interrupt('GetWcglByIdFv', {
    body: JSON.stringify({ returnModel: { code: '1000', value: [stored] } }),
  })
  await tap('编辑')
  await tap('外出类型')
  await tap('拜访')
  await tap('提交')
  await see('请选择客户名称!')
  expect(asked('ModifyWcglFv')).toEqual([])
})

test('how long an outing took, and what is no longer said of an earlier one', async () => {
  const { asked } = await open('OutgoingManagement', {
    prepare: outings({ wcsj: at(-3, '09:00'), fhsj: `${day(-2)}T11:30:15`, sffh: '1' }),
  })
  // From 09:00 to 11:30:15 on the next day is 24 hours and 2:30:15; the hours run on past 24
  // instead of starting again.
  await see('26:30:15')
  expect(page().queryByRole('button', { name: '返回' })).toBeNull()
  await tap('编辑')
  await see(`${day(-2)} 11:30:15`)
  expect(page().queryByText('是否返回')).toBeNull()
  expect(page().queryByText('无返回')).toBeNull()
  await tap('提交')
  await see('外出修改成功!')
  // The return is kept though the form no longer offers to change it; the T of the stored time has
  // become a space.
  expect(asked('ModifyWcglFv')).toMatchObject([{ strSffh: '1', strFhsj: `${day(-2)} 11:30:15` }])
})

test('whoever never came back from an earlier outing can no longer say so', async () => {
  await open('OutgoingManagement', { prepare: outings({ wcsj: at(-3, '09:00'), fhsj: '', sffh: '0' }) })
  await tap('编辑')
  await see('无返回')
  expect(page().queryByText('是否返回')).toBeNull()
})

test('an outing that was lost on its way is added once', async () => {
  const { demo, company } = await open('OutgoingAdd', {
    prepare: ({ companies: [company] }) => (company.outings = []),
  })
  await see('拜访')
  await tap('外出类型')
  // 办证 needs no customer, so the submit isn't held up by that question and reaches the service.
  await tap('办证')
  await type('外出备注', '取证')
  demo.interrupt('ModifyWcglFv', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await pass(500)
  await tap('提交')
  await see('外出新增成功!')
  expect(company.outings).toHaveLength(1)
})
