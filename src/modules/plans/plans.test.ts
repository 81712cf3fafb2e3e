/*
 * Checks plans at two levels. Tables of literal plans go straight through `planRow`, `storedPlan`,
 * `planFields` and `monthCells`; the other tests run the app against a demo service. Those open a
 * page with `prepare` setting up the company's data first, act by visible text, and compare the
 * requests that `asked` has recorded with what the page shows. An interruption has to be set
 * before the tap that sends its request. Dates relative to today come from `day` and `at`, so that
 * plans fall into the lists by day.
 */
import { fireEvent } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Company } from '../../../demo/company'
import { at, day } from '../../../demo/dates'
import { monthCells } from './monthCells'
import { planFields, storedPlan } from './planForm'
import { type Plan, planRow, type PlanTab } from './plans'

const path = (name: string) => `/packageA/pages/Company/${name}/${name}`

/** Leaves the plans that the test gives, each the user's own and for today unless it says otherwise. */
const only =
  (...plans: Partial<Company['plans'][number]>[]) =>
  ({ companies: [company] }: { companies: [Company, ...Company[]] }) => {
    // Lends the fields that a test leaves out. It is looked up before the company's plans are
    // replaced, and the demo data must hold a plan with this text.
    const model = company.plans.find(({ nr }) => nr === '等客户定下签约时间')!
    company.plans = plans.map(plan => {
      // An empty start stays empty, as ?? fills in just a missing one. End and `oldkssj` follow
      // the start, so a plan ends when it begins and counts as having kept its hour, unless the
      // test says otherwise.
      const kssj = plan.kssj ?? at(0, '09:00')
      return { ...model, id: company.newId(), kssj, jssj: kssj, oldkssj: kssj, ...plan }
    })
  }

/**
 * Starts at the plans of today with the home page beneath, which a saved plan has to reach too.
 * Whatever else is given, such as `prepare`, goes on to `openApp`.
 */
const openList = ({ currentTab = '2', list = 'RcjhList', ...opening }: Record<string, unknown> = {}) =>
  openApp({ at: path(String(list)), query: { currentTab }, above: '/pages/index/index', ...opening })

/** The message over the page; an empty field may read the same. */
const says = (text: string) => expect.poll(() => page().queryByRole('status')?.textContent).toContain(text)

/**
 * Began 20 days ago and comes every day, so it stands in today's list and seven times in that of
 * the week.
 */
const daily = { nr: '晨会', kssj: at(-20, '08:30'), sfzqrc: '1', jgsz: '1' }

/**
 * Open by its own `sfwc`, so that in the lists by day "done" can come from `wcrqtext` alone.
 */
const repeating = { sfzqrc: '1', kssj: '2024-05-01T09:00:00', kssj2: '2024-05-01T09:00:00', sfwc: '0' }
// List 1 and one-off plans go by `sfwc`, the others by the noted days. For 2024-05-01 the pattern
// finds "2024-5-1", but not the start of "2024-5-10", where another digit follows. List 3 also
// compares the hours of `oldkssj` and `kssj`: 09:00 in another month still counts, 08:00 doesn't.
test.each<[string, Partial<Plan>, PlanTab, boolean]>([
  ['a one-off plan', { sfzqrc: '0', sfwc: '1', kssj: '2024-05-01T09:00:00' }, '2', true],
  ['the day with zeros', { ...repeating, wcrqtext: '2024-05-01;' }, '2', true],
  ['the day without zeros', { ...repeating, wcrqtext: '2024-4-30,2024-5-1' }, '2', true],
  ['only the 10th', { ...repeating, wcrqtext: '2024-5-10;' }, '2', false],
  ['among all plans', { ...repeating, wcrqtext: '2024-05-01;' }, '1', false],
  ['among all plans, ended', { ...repeating, sfwc: '1' }, '1', true],
  ['in the week', { ...repeating, wcrqtext: '2024-5-1', oldkssj: '2024-04-01T09:00:00' }, '3', true],
  [
    'at another hour then',
    { ...repeating, wcrqtext: '2024-5-1', oldkssj: '2024-05-01T08:00:00' },
    '3',
    false,
  ],
  ['without a day', { ...repeating, kssj2: undefined, wcrqtext: '2024-5-1' }, '3', false],
])('done: %s', (_, plan, tab, done) => {
  expect(planRow({ id: '1', ...plan }, tab).done).toBe(done)
})

// List 3 doesn't fall back on `kssj` when a row has no `kssj2`, so day and head stay empty. A
// missing repeat flag counts as set if there is an interval, while "0" switches it off. A name of
// 14 characters stays whole; one of 15 keeps 13 and gets dots. "暂无" counts as no value, so the day
// comes from `kssj`.
test.each<[Partial<Plan>, PlanTab, object]>([
  [{ kssj: '2024-05-01T09:00:00' }, '1', { head: '2024-05-01 09:00', when: '' }],
  [{ ...repeating, kssj2: '2024-05-03T09:00:00' }, '2', { day: '2024-05-03', head: '09:00' }],
  [{ ...repeating, kssj2: '2024-05-03T09:00:00' }, '3', { head: '星期五', when: '2024-05-03 09:00' }],
  [{ kssj: '2024-05-01T09:00:00' }, '3', { day: '', head: '' }],
  [{ sfzqrc: '1', jgsz: '3', jgdw: '天' }, '1', { repeats: '每3天执行一次', head: '' }],
  [{ jgsz: '3', jgdw: '天' }, '1', { repeats: '每3天执行一次' }],
  [{ sfzqrc: '0', jgsz: '3', jgdw: '天' }, '1', { repeats: '' }],
  [{ sfzqrc: '1', jgsz: '0', jgdw: '天' }, '1', { repeats: '' }],
  [
    { djrmc: '一二三四五六七八九十甲乙丙丁', djbmmc: '一二三四五六七八九十甲乙丙丁戊' },
    '1',
    { djrmc: '一二三四五六七八九十甲乙丙丁', djbmmc: '一二三四五六七八九十甲乙丙...' },
  ],
  [{ kssj: '2024-05-01T09:00:00', kssj2: '暂无', djrmc: '暂无' }, '1', { day: '2024-05-01', djrmc: '' }],
])('%o in list %s is shown as %o', (plan, tab, shown) => {
  expect(planRow({ id: '1', ...plan }, tab)).toMatchObject(shown)
})

// For a one-off plan the date is its start, and taking over the day from the list would move it on
// saving. For a repeating one the date names the day that is ticked off.
test('only a repeating plan is changed for the day that it was seen on', () => {
  const plan = { id: '1', kssj: '2024-05-01T09:00:00', jssj: '2024-05-03T18:00:00' }
  expect(storedPlan({ ...plan, sfzqrc: '0' }, '2', '2024-05-02').date).toBe('2024-05-01')
  expect(storedPlan({ ...plan, sfzqrc: '1' }, '2', '2024-05-02').date).toBe('2024-05-02')
})

test('a later end moves with the start', () => {
  const plan = storedPlan({ id: '1', kssj: '2024-05-01T09:00:00', jssj: '2024-05-02T10:30:00' }, '1')
  expect(planFields(plan)).toMatchObject({ strKssj: '2024-05-01 09:00', strJssj: '2024-05-02 10:30' })
  // Changes the draft as the form would and leaves `span` as it was read. The plan lasts 25.5
  // hours, so a start on May 31 at 10:00 ends on June 1 at 11:30.
  Object.assign(plan, { date: '2024-05-31', sreSj1: '10' })
  expect(planFields(plan)).toMatchObject({ strKssj: '2024-05-31 10:00', strJssj: '2024-06-01 11:30' })
})

test('a repeating plan is ticked off for one day and keeps the others', async () => {
  const { company, asked } = await openList({ prepare: only(daily) })
  await see(`${day()}共1条记录`)
  await tap('编辑')
  await see('每间隔')
  expect(opened()).toEqual(['RcjhUpdate', { strId: company.plans[0]!.id, currentTab: '2', datetxt: day() }])
  await tap('是否完成')
  await tap('已完成')
  await tap('提交')
  await see('修改日程成功')
  // The start that is sent names today, the day ticked off, together with the plan's own hour.
  expect(asked('AddOrUpdateRcjhFv')).toMatchObject([{ strSfwc: '1', strKssj: `${day()} 08:30`, sfzqrc: '1' }])
  // The form is still on top, the list is under it and the home page third from the top.
  expect(stack.at(-3)!.fields.onloadsx).toBe(1)
  await pass(1500)
  await see('已完成')

  await tap('周')
  await see('共7条记录')
  // Seven days from today on, less the one just ticked off.
  expect(page().getAllByText('未完成')).toHaveLength(6)
  await tap('全')
  // Ticking off today hasn't moved the stored start, which is still 20 days back.
  await see(`${at(-20, '08:30').slice(0, 10)} 08:30`)
  await see('共1条记录')
})

test('the month shows the days with plans, lists a chosen one, and turns once its marks are here', async () => {
  const { asked, demo } = await openList({ prepare: only({}, { kssj: at(1, '09:00') }) })
  const month = () => document.querySelector('.month-grid b')!.textContent
  const [year, number] = day().split('-').map(Number) as [number, number]
  // Counts from the first of the month, so that `Date` carries over the end of a year: December
  // and two months give February.
  const title = (months: number) => {
    const date = new Date(year, number - 1 + months)
    return `${date.getFullYear()}年${date.getMonth() + 1}月`
  }
  await expect.poll(() => page().getByLabelText(day()).style.color).toBe('var(--red)')
  const first = `${day().slice(0, 8)}01`
  await tap(first)
  // On the first of a month the tapped day is today itself, which has a plan; otherwise it has
  // none.
  await see(`${first}共${first === day() ? 1 : 0}条记录`)
  expect(asked('GetRcjhListFv').at(-1)).toMatchObject({ Lblx: '2', strKssj: first, strJssj: first })

  demo.interrupt('GetMonthRcjhListFv', { drop: true })
  await tap('下个月')
  await see('网络请求失败，请重试')
  expect(month()).toBe(title(0))
  // Delays the answer to the first tap alone. The second tap must count on from the month already
  // asked for, not from the one still shown, to end two months ahead.
  demo.interrupt('GetMonthRcjhListFv', { delay: 200 })
  await tap('下个月')
  await tap('下个月')
  await expect.poll(month).toBe(title(2))
  // The month between arrives too late to be shown.
  await pass(300)
  expect(month()).toBe(title(2))

  const grid = document.querySelector('.month-grid')!
  const touch = (clientX: number, clientY = 0) => ({ touches: [{ clientX, clientY }] })
  // From 100 the finger goes to 30 left, 30 right and 31 right of its start. The month expected
  // afterwards is one earlier, so a move to the right leads back.
  await fireEvent.touchStart(grid, touch(100))
  for (const [x, y] of [
    [70, 10],
    [130, 5],
    [131, 5],
  ] as const)
    await fireEvent.touchMove(grid, touch(x, y))
  await expect.poll(month).toBe(title(1))
  await gone('加载中...')
})

test('the tabs ask for their own days, and the filters of the first stay in force', async () => {
  const { asked } = await openList({ currentTab: '1' })
  await see('全部行程')
  await type('请输入日程内容', '晨会')
  await tap('计划状态')
  await tap('未完成')
  await tap('日期')
  await tap('行程日期')
  await type('请选择开始日期', '2024-03-04')
  await tap('周')
  await see(/^周行程/)
  await tap('今')
  await see('今日行程')
  // A second tap on the open tab must not ask again; the requests below end with a single one for
  // today.
  await tap('今')
  const sent = { strGjz: '晨会', strJhzt: '0', strRqlx: 'kssj', strBmbh: '', stYgbh: '' }
  // Leaves out the request made on opening. The lengths must agree too, so typing the text and
  // choosing the kind of date send nothing of their own. Today's list keeps the filters but puts
  // today in place of the chosen start.
  expect(asked('GetRcjhListFv').slice(1)).toMatchObject([
    { Lblx: '1', strGjz: '晨会', strJhzt: '0', strRqlx: '' },
    { ...sent, Lblx: '3', strKssj: '2024-03-04', strJssj: day() },
    { ...sent, Lblx: '2', strKssj: day(), strJssj: day() },
  ])
})

test('a new plan repeats only with an interval, and belongs to the object that it was opened for', async () => {
  const { company, asked } = await openApp({
    at: '/packageC/pages/Znbd/ZnjlRcxx/ZnjlRcxx',
    query: { strBdlb: '6', strBdbh: '201', strBdmc: '日程' },
    above: ['/pages/Khxx/KhxxList/KhxxList', '/pages/Khxx/KhxxDetail/KhxxDetail?strKyid=201'],
    prepare: only(),
  })
  await see('暂无数据')
  await tap('新增')
  await tap('提交')
  await see('请输入日程内容')
  await type('请输入日程内容', '复看翠湖花园')
  await tap('重复日程')
  await tap('是')
  await tap('提交')
  // A new draft has the count "0", which the check refuses, and already the unit "天", so the count
  // is what is missing.
  await see('请输入执行间隔')
  await type('执行间隔', '2')
  await tap('间隔周期')
  await tap('周')
  await tap('提交')
  await see('新增日程成功')
  // The list of its plans, the object's own page, and the one that it was opened from.
  expect(stack.slice(0, 3).map(({ fields }) => fields.onloadsx)).toEqual([1, 1, 1])
  expect(asked('GetPopedomSubMkqxFv')).toMatchObject([{ strMkmc: '日程', strQxmc: '新增' }])
  // Compares the whole request: numbers arrive as text, the end equals the start as a new plan has
  // no span, and the object's name isn't sent.
  expect(asked('AddOrUpdateRcjhFv_V1')).toEqual([
    {
      ...{ lj: company.conn, Czlx: '1', strId: '', strSfwc: '0', strBdlb: '6', strBdbh: '201' },
      ...{ strKssj: `${day()} 08:00`, strJssj: `${day()} 08:00`, strBmbh: '4', stYgbh: '101' },
      ...{ strNr: '复看翠湖花园', sfzqrc: '1', strGgsz: '2', strGgdw: '周' },
    },
  ])
  await pass(1500)
  await see('每2周执行一次')

  await tap('删除')
  await see('是否删除该条信息?')
  await tap('确定')
  await see('日程删除成功')
  // Matches `reloadsAfter` of the deletion; the list is read again after that second.
  await pass(1000)
  await see('暂无数据')
})

// With `loseAnswer` the service does its work though the page hears nothing of it. Either way
// submitting twice must leave one plan, not two.
test.each(['loseAnswer', 'drop'] as const)('a new plan is there once after a lost answer (%s)', async how => {
  const { company, demo } = await openList({ prepare: only() })
  await tap('新增')
  await see('日程时间')
  await type('请输入日程内容', '复看翠湖花园')
  demo.interrupt('AddOrUpdateRcjhFv_V1', { [how]: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('新增日程成功')
  expect(company.plans).toHaveLength(1)
})

test('a change whose answer was lost shows in the list', async () => {
  const { demo } = await openList({ prepare: only({}) })
  await tap('编辑')
  await see('日程时间')
  await type('请输入日程内容', '复看翠湖花园')
  demo.interrupt('AddOrUpdateRcjhFv', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  // The form is left without a success message, and still the list has to show the change.
  await tap('返回')
  await see('复看翠湖花园')
})

test.each([
  [{ drop: true }, '网络请求失败，请重试'],
  [{ refuse: { code: '1001' } }, '该用户没有修改权限'],
] as const)('a plan that could not be read (%o) can’t be saved until it has been', async (how, text) => {
  // Uses the list of all plans, since one without a start belongs to no day.
  const { demo, asked } = await openList({ prepare: only({ kssj: '', jgsz: '3' }), currentTab: '1' })
  demo.interrupt('GetRcjhByIdFv', how)
  await tap('编辑')
  await see(text)
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  // It has no start, and doesn't repeat although it has a count.
  await tap('提交')
  await says('请选择日程日期')
  expect(visibleText()).not.toContain('每间隔')
  await type('日程日期', '2024-03-04')
  await tap('提交')
  await says('请选择时')
  // Both attempts were stopped by `planFault`, first for the date and then for the hour, before a
  // request went out.
  expect(asked('AddOrUpdateRcjhFv')).toEqual([])
})

test('colleagues’ plans can’t be changed without the right, and under review none can', async () => {
  const { demo, asked } = await openList({ prepare: only({ djrbh2: '102' }) })
  await see('09:00')
  // Twice, as editing and deleting each ask for their right.
  demo.interrupt('CheckMkczqxFv', { refuse: { code: '1001' }, times: 2 })
  await tap('编辑')
  await see('该用户没有修改权限')
  await tap('删除')
  await see('该用户没有删除权限')
  expect(asked('CheckMkczqxFv')[0]).toMatchObject({ strMkmc: '日程计划', strBmbh: '4', strYgbh: '101' })

  await openList({ prepare: () => localStorage.setItem('IsShwzh', '"1"') })
  // Waits for the list first; before it is there, missing buttons would prove nothing.
  await see(/条记录$/)
  for (const action of ['新增', '编辑', '删除']) expect(page().queryByText(action)).toBeNull()
})

test('the strip of days lists today once, then the day that is tapped or reached in another month', async () => {
  // May 15, as months count from 0. A fixed date makes the last days below known: May 31 and June
  // 30.
  vi.setSystemTime(new Date(2026, 4, 15, 10))
  const { asked } = await openList({ list: 'RcjhList2', prepare: only({}) })
  await see('共1条记录')
  const days = () => asked('GetRcjhListFv').map(({ strKssj }) => strKssj)
  expect(days()).toEqual([day()])
  const strip = () => [...document.querySelectorAll<HTMLElement>('.strip button')]
  strip().at(-1)!.click()
  await expect.poll(days).toEqual(['2026-05-15', '2026-05-31'])
  // A shorter month ends before that day.
  await tap('下个月')
  await expect.poll(() => days().at(-1)).toBe('2026-06-30')
  await tap('全')
  await tap('今')
  await see('共1条记录')
  // Skips the requests for today, May 31, June 30 and the list of all plans. Coming back lists
  // today again, not the day last chosen.
  expect(days().slice(4)).toEqual([day()])
})

// February 2026 begins on a Sunday, so 28 days are filled up to 35. March 2025 needs 6 + 31 = 37
// places and gets no days after it. April 2025 takes 2 + 30 and 3 more.
test.each([
  [2026, 2, 0, 28, 7],
  [2025, 3, 6, 31, 0],
  [2025, 4, 2, 30, 3],
])('%i-%i has %i days before it, %i of its own and %i after it', (year, month, ...lengths) => {
  const cells = monthCells(year, month)
  expect(['pre', 'current', 'next'].map(kind => cells.filter(cell => cell.month === kind).length)).toEqual(
    lengths,
  )
  // The number of days before the month is also the weekday of its first: 2 gives "二".
  expect(cells.find(cell => cell.month === 'current')!.weekday).toBe('日一二三四五六'[lengths[0]])
})
