/*
 * Opens the pages for follow-up tasks in the running app and checks both what the user reads and
 * what the demo service was asked or now holds. Most tests go through open, which lets them change
 * the demo company first; then they tap, wait for a text, and after that look at the requests or
 * at the company. Tests that disturb a request made while the page opens call openApp themselves.
 * The tests of taskRow need no app at all.
 */
import { expect, test } from 'vitest'
import { stack } from '@/framework/pages'
import { openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import { tomorrow } from '@/utils/dates'
import type { Demo } from '../../../../demo'
import type { Company } from '../../../../demo/company'
import { day } from '../../../../demo/dates'
import { taskRow } from './followUpTasks'

/**
 * In only, strBdbh also picks the demo task, by its gjbh, so the demo company needs a task for 201
 * and one for 301.
 */
const customer = { strBdlb: '6', strBdbh: '201' }
const record = { strBdlb: '14', strBdbh: '301' }

/**
 * Each key is the last part of its path, which is also what opened() gives first, so a test can
 * compare that with the name it opened.
 */
const pages = {
  KhrwSubList: { at: '/packageB/pages/Khxx/KhrwSubList/KhrwSubList', query: customer },
  ZnjlRwxx: {
    at: '/packageC/pages/Znbd/ZnjlRwxx/ZnjlRwxx',
    query: { ...record, strBdmc: '房源' },
  },
  ZnjlRwxxAdd: { at: '/packageC/pages/Znbd/ZnjlRwxxAdd/ZnjlRwxxAdd', query: customer },
  ZnjlRwxxUpdate: { at: '/packageC/pages/Znbd/ZnjlRwxxUpdate/ZnjlRwxxUpdate', query: customer },
  KhrwList: { at: '/packageB/pages/Khxx/KhrwList/KhrwList', query: {} },
}

interface Opening {
  as?: string
  /**
   * Laid over the query of the page itself, so a field given here wins.
   */
  query?: Record<string, unknown>
  prepare?(company: Company): void
}

const open = (name: keyof typeof pages, { as = '陈国栋', query, prepare }: Opening = {}) =>
  openApp({
    as,
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: pages[name].at,
    query: { ...pages[name].query, ...query },
    // Only the first company is handed on, so a test that has to interrupt a request beforehand
    // can't use this.
    prepare: ({ companies }) => prepare?.(companies[0]),
  })

/** Leaves a single task, changed for the test. */
const only =
  (object: typeof customer, change: Partial<Company['followUpTasks'][number]> = {}) =>
  (company: Company) => {
    const task = company.followUpTasks.find(({ gjbh }) => gjbh === object.strBdbh)!
    // The change comes last, so a test can set again what is emptied here.
    company.followUpTasks = [Object.assign(task, { rwsfwc: '0', wcrbh: '', wcrqsj: '' }, change)]
  }

// Being done is looked at first, so a deadline three days ago still leaves 已完成. With expires, an
// open task is 未完成 only if it is due after today: tomorrow counts, today and a missing deadline
// don't. Without expires the deadline plays no part. A missing rwsfwc means not done.
test.each([
  ['0', day(1), '未完成', '未完成'],
  ['0', day(), '已过期', '未完成'],
  ['0', undefined, '已过期', '未完成'],
  ['1', day(-3), '已完成', '已完成'],
  [undefined, '2031-1-6', '未完成', '未完成'],
])('a task done: %s, due: %s, is %s among all tasks and %s on its object', (rwsfwc, zxqx, all, own) => {
  const task = { ID: '1', gjlx: '6', gjbh: '2', rwsfwc, zxqx }
  expect(taskRow(task, { expires: true }).state.text).toBe(all)
  expect(taskRow(task).state.text).toBe(own)
})

test('long names are cut, and markup is left out', () => {
  const row = (length: number) => {
    const text = '一二三四五六七八九十甲乙丙丁'.slice(0, length)
    const people = { fprmc: text, zxrmc: text, wcrmc: text, fpbmmc: text, zxbmmc: text }
    return taskRow({ ID: '1', gjlx: '6', gjbh: '2', ...people, rwsm: '<p>a&nbsp;b</p>' }, { department: 6 })
  }
  // A text over its limit keeps one character less than the limit, then dots. The limit of 5 turns
  // six characters into four and dots; department 6 turns fourteen into five, and the fixed 13 for
  // the executor's department turns them into twelve.
  expect(row(5)).toMatchObject({ fprmc: '一二三四五', zxrmc: '一二三四五', rwsm: 'ab' })
  expect(row(6)).toMatchObject({ fprmc: '一二三四...', wcrmc: '一二三四...', fpbmmc: '一二三四五六' })
  expect(row(14)).toMatchObject({ fpbmmc: '一二三四五...', zxbmmc: '一二三四五六七八九十甲乙...' })
})

test.each(['KhrwSubList', 'ZnjlRwxx'] as const)('%s: a task is set, changed and deleted', async name => {
  const { strBdlb, strBdbh } = pages[name].query
  const { company, asked } = await open(name, { prepare: company => (company.followUpTasks = []) })
  await see('暂无数据')
  await tap('新增')
  await see('任务执行人')
  // The form gets category and number alone; the strBdmc of a record stays behind.
  expect(opened()).toEqual(['ZnjlRwxxAdd', { strBdlb, strBdbh }])
  await tap('提交')
  await see('请输入任务说明')
  await tap('任务执行人')
  await tap('翠苑店')
  await tap('刘洋')
  await tap('确定')
  await type('请输入任务说明', '带客户看房')
  await tap('提交')
  await see('新增任务成功')
  // An exact comparison, so the fields that go empty are covered too. The assigner is the
  // signed-in user, 103 of department 1; the executor is the one just chosen, 105 of department 4.
  expect(asked('ModifyRwxxFv').at(-1)).toEqual({
    Czlx: '1',
    strBdlb,
    strBdbh,
    lj: company.conn,
    strRwid: '',
    strFpbmbh: '1',
    strFprbh: '103',
    strZxbmbh: '4',
    strZxrbh: '105',
    strZxqx: tomorrow(),
    strRwlx: '回访',
    strRwsm: '带客户看房',
    strRwsfwc: '0',
    strWcbmbh: '',
    strWcrbh: '',
    strWcrqsj: '',
  })
  await pass(1500)
  await see('翠苑店-刘洋')

  await tap('编辑')
  await see('分配时间')
  await tap('是否完成')
  await tap('是')
  await tap('提交')
  await see('修改任务成功')
  await pass(500)
  await see('已完成')
  // Nobody entered who finished the task or when: storedTask offers the user and today for a task
  // that isn't done yet. The executor stays 105.
  expect(company.followUpTasks).toMatchObject([{ zxrbh: '105', wcrbh: '103', wcrqsj: day() }])

  await tap('删除')
  await see('是否删除任务信息?')
  await tap('确定')
  await see('删除任务成功')
  await see('暂无数据')
  // The list is last on the stack, so -2 is the page below it, which has to learn of the change.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
})

// The customer's list asks for 修改任务 and 删除任务, a record's for the bare 修改 and 删除, hence two
// wordings. When adding, both name 新增任务.
test.each([
  ['KhrwSubList', '该用户没有修改任务权限', '该用户没有删除任务权限'],
  ['ZnjlRwxx', '该用户没有修改权限', '该用户没有删除权限'],
] as const)('%s says which right is missing', async (name, edit, deletion) => {
  await open(name, {
    // These go to employees[2], who must be the one that open signs in, or nothing would be
    // refused.
    prepare: ({ employees, rights }) =>
      ['新增', '修改', '删除'].forEach(qxmc =>
        rights.push({ ygid: employees[2]!.id, mkmc: '*', qxmc, fw: '无' }),
      ),
  })
  for (const [button, refusal] of [
    ['新增', '该用户没有新增任务权限'],
    ['编辑', edit],
    ['删除', deletion],
  ] as const) {
    await tap(button)
    await see(refusal)
  }
  expect(opened()[0]).toBe(name)
})

test('a record’s tasks are its owner’s to change', async () => {
  const { asked, company } = await open('ZnjlRwxx', { prepare: only(record) })
  await tap('编辑')
  await see('分配时间')
  const { djrbh } = company.records[0]!
  // The owner comes from djrbh2 of the row and the module from strBdmc of the query. Arrays must
  // match in length, so a second question would fail the test.
  expect(asked('CheckMkczqxFv')).toMatchObject([{ strMkmc: '房源', strQxmc: '修改', strYgbh: djrbh }])
})

// The same refusal gives two texts, because recordTasks passes noRight: false to its list and
// customerTasks doesn't.
test.each([
  ['KhrwSubList', 'GetRwxxByKyidFv', '暂无权限'],
  ['ZnjlRwxx', 'GetZnjlRwxxByIdFv', '暂无数据'],
] as const)('%s: without the right to see the tasks it says so', async (name, operation, text) => {
  const prepare = (demo: Demo) => demo.interrupt(operation, { refuse: { code: '1001' } })
  await openApp({ ...pages[name], prepare })
  await see(text)
})

test('an open task is sent back as it came, with the user as who would have done it', async () => {
  const prepare = only(customer, { rwsm: '<b>回访</b>\r\n客户', rwlx: '自定', fpsj: `${day(-2)}T09:20:00` })
  const { company, asked } = await open('KhrwSubList', { prepare })
  // Read before saving, so that the request is compared with the people as they were.
  const { zxrbh, fprbh } = company.followUpTasks[0]!
  await tap('编辑')
  await see(`${day(-2)} 09:20:00`)
  await see('自定')
  // Shown without markup and with plain line breaks, yet the request below carries the stored
  // text, because nobody edited it.
  expect(await page().findByPlaceholderText('请输入任务说明')).toHaveProperty('value', '回访\n客户')
  await tap('提交')
  await see('修改任务成功')
  expect(asked('ModifyRwxxFv')).toMatchObject([
    {
      ...{ Czlx: '2', strFprbh: fprbh, strZxrbh: zxrbh, strRwlx: '自定', strRwsm: '<b>回访</b>\r\n客户' },
      ...{ strRwsfwc: '0', strWcrbh: '103', strWcrqsj: day() },
    },
  ])
})

test.each([
  ['ZnjlRwxxAdd', customer, 'loseAnswer'],
  ['ZnjlRwxxAdd', record, 'loseAnswer'],
  ['ZnjlRwxxAdd', record, 'drop'],
] as const)(
  'a new task without an answer is there once after the next try (%s %o %s)',
  async (name, query, how) => {
    const prepare = (company: Company) => (company.followUpTasks = [])
    const { demo, company } = await open(name, { query, prepare })
    await type('请输入任务说明', '带客户看房')
    demo.interrupt('ModifyRwxxFv', { [how]: true })
    await tap('提交')
    await see('网络请求失败，请重试')
    await tap('提交')
    await see('新增任务成功')
    // The list began empty, so a length of one shows that the second try added no duplicate.
    expect(company.followUpTasks).toHaveLength(1)
  },
)

test.each([
  ['are lost', { drop: true }, '加载失败，点击重试'],
  ['don’t exist', { refuse: { code: '0001' } }, '任务类型'],
] as const)('types that %s: a new task is saved with one if there is any', async (_, how, text) => {
  const prepare = (demo: Demo) => demo.interrupt('GetWycsByCsmcFv', how)
  const { asked } = await openApp({ ...pages.ZnjlRwxxAdd, prepare })
  await see(text)
  await type('请输入任务说明', '带客户看房')
  await tap('提交')
  await see('新增任务成功')
  // Types that got lost don't stop the save, which still names 回访; where the service has none, the
  // type goes empty.
  expect(asked('ModifyRwxxFv')).toMatchObject([{ strRwlx: 'drop' in how ? '回访' : '' }])
})

test('a task that could not be read can’t be saved until it has been', async () => {
  const { demo, company } = await open('KhrwSubList', { prepare: only(customer) })
  // Set only now, since it is the form and not the list that reads a single task.
  demo.interrupt('GetRwxxByIdFv', { drop: true })
  await tap('编辑')
  await see('网络请求失败，请重试')
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await tap('提交')
  await see('修改任务成功')
  // Had the form been saved without its stored description, this would be empty.
  expect(company.followUpTasks[0]!.rwsm).not.toBe('')
})

test('the list of all tasks handles one, takes that back and deletes it', async () => {
  const { company, asked } = await open('KhrwList', { prepare: only(customer) })
  await see('共1条记录')
  expect(asked('GetRwxxListFv')[0]).toMatchObject({
    ...{ strGjz: '', strGjzlx: 'rwsm', strBmlx: '', strBmbh: '', strYgbh: '', strWczt: '' },
    ...{ strRqlx: '', strKssj: day(), strJssj: day(), strGjlx: '', strRwlx: '' },
  })
  const task = company.followUpTasks[0]!
  // The deletion has no third entry, so done is undefined there and the state of the removed task
  // isn't looked at.
  for (const [action, question, done] of [
    ['处理', '是否处理任务信息?', '1'],
    ['取消处理', '是否取消处理任务信息?', '0'],
    ['删除', '是否删除任务信息?'],
  ] as const) {
    await tap(action)
    await see(question)
    await tap('确定')
    await see(`任务${action}成功`)
    if (done) expect(task).toMatchObject({ rwsfwc: done, wcrbh: done === '1' ? '103' : '' })
    await pass(500)
  }
  await see('暂无数据')
  expect(asked('ModifyRwxxFv').map(({ Czlx }) => Czlx)).toEqual(['4', '5', '3'])
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
})

test('who may neither change nor handle a task can’t open its form', async () => {
  await open('KhrwList', {
    prepare({ employees, rights }) {
      for (const qxmc of ['修改', '处理']) rights.push({ ygid: employees[2]!.id, mkmc: '*', qxmc, fw: '无' })
    },
  })
  await tap('编辑')
  await see('该用户没有修改任务权限')
  // Taking the handling back needs the same right as handling, so withdrawing 处理 blocks this
  // button as well.
  await tap('取消处理')
  await see('该用户没处理任务权限')
  expect(opened()[0]).toBe('KhrwList')
})
