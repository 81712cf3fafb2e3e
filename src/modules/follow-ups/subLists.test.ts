/*
 * Drives the pages that list follow-ups, reminders and calls the way a user does, against a demo
 * company whose data the tests can alter. `open` signs somebody in, lets `prepare` change that
 * data, puts the page above the customer list and waits for its first rows. The tests then tap
 * buttons and compare three things: what is shown, which requests went out, and the fields of the
 * page below. `stack.at(-2)` is that lower page: the list while a form is open, otherwise the page
 * under the list.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, openPage, stack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap } from '@/testing/app'
import type { Company } from '../../../demo/company'

const customer = { strBdlb: '6', strBdbh: '201' }
const record = { strBdlb: '14', strBdbh: '301' }

/**
 * `query` is added to what the page gets anyway, and `prepare` changes the demo data before the
 * page reads it.
 */
interface Opening {
  as?: string
  query?: Record<string, unknown>
  prepare?(company: Company): void
}

/** Opens one of the pages above a detail. */
async function open(name: string, { as = '陈国栋', query, prepare }: Opening = {}) {
  // The page's name decides everything else: names beginning with "Znjl" get the record and its
  // form's name, the others the customer. `strBdmc` "房源" is what turns up later in refusals such
  // as "该用户没有新增房源权限".
  const ofRecord = name.startsWith('Znjl')
  const folder = ofRecord ? '/packageC/pages/Znbd' : '/packageB/pages/Khxx'
  const app = await openApp({
    as,
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: `${folder}/${name}/${name}`,
    query: { ...(ofRecord ? { ...record, strBdmc: '房源' } : { ...customer, kybh: 'KH1' }), ...query },
    prepare: ({ companies }) => prepare?.(companies[0]),
  })
  // Rows are articles, and this fails when none appears, so a `prepare` has to leave at least one
  // row to show.
  await page().findAllByRole('article')
  return app
}

type Tab = '跟进' | '提醒' | undefined

/** The lists by page and tab, with where their forms are and what those are opened with. */
const lists: [page: string, tab: Tab, add: [string, object], edit: [string, object]][] = [
  [
    'KhgjSubList',
    '跟进',
    ['KhgjAdd', { ...customer, khbh: 'KH1', currentTab: '0' }],
    ['KhgjUpdate', { ...customer, currentTab: '0' }],
  ],
  [
    'KhgjSubList',
    '提醒',
    ['KhtxAdd', { ...customer, khbh: 'KH1', currentTab: '2' }],
    ['KhtxUpdate', { currentTab: '2' }],
  ],
  ['KhtxSubList', undefined, ['KhtxAdd', { ...customer, khbh: 'KH1' }], ['KhtxUpdate', {}]],
  [
    'ZnjlGjxx',
    '跟进',
    ['ZnjlGjxxAdd', { ...record, currentTab: '0' }],
    ['ZnjlGjxxUpdate', { ...record, currentTab: '0' }],
  ],
  [
    'ZnjlGjxx',
    '提醒',
    ['KhtxAdd', { ...record, currentTab: '1' }],
    ['KhtxUpdate', { ...record, currentTab: '1' }],
  ],
  ['ZnjlTxxx', undefined, ['KhtxAdd', record], ['KhtxUpdate', { ...record, currentTab: '0' }]],
]

// Each button is tried in turn on the same page, so the return from the first form must leave the
// list usable for the second.
test.each(lists)('%s %s leads to its forms, and loads again after them', async (name, tab, add, edit) => {
  const { demo } = await open(name)
  if (tab) await tap(tab)
  await gone('加载中...')
  const row = await page().findAllByLabelText('编辑')
  expect(row.length).toBeGreaterThan(3)
  for (const [button, [form, query]] of [
    ['新增', add],
    ['编辑', edit],
  ] as const) {
    await tap(button)
    // `toMatchObject` ignores what the table doesn't name, such as the `strid` that the edit forms
    // get as well.
    await expect.poll(opened).toMatchObject([form, query])
    const before = demo.calls.length
    // The tab is read from what the form was opened with, so this also proves that the form knows
    // the way back. Without tabs it is undefined and becomes empty.
    const { currentTab = '' } = opened()[1] as { currentTab?: string }
    // No form is filled in here. The test writes into the list's fields itself what makes the list
    // load again on return, which has to happen before `goBack`.
    Object.assign(stack.at(-2)!.fields, { onloadsx: 1, currentTab })
    goBack()
    await gone('加载中...')
    // Only requests since the button was tapped count, and page 1 among them shows that the list
    // started over. Numbers arrive in the demo service as text.
    await expect.poll(() => demo.calls.slice(before).some(({ fields }) => fields.PageNo === '1')).toBe(true)
    if (tab) expect(page().getByRole('tab', { selected: true }).textContent).toBe(tab)
  }
})

test.each([
  ['KhgjSubList', '跟进', '该用户没有新增跟进权限', '该用户没有修改跟进权限'],
  ['KhgjSubList', '提醒', '该用户没有新增提醒权限', '该用户没有修改提醒权限'],
  ['KhtxSubList', '', '用户没有新增提醒权限', '用户没有修改提醒权限'],
  ['ZnjlGjxx', '跟进', '该用户没有新增跟进权限', '该用户没有修改权限'],
  ['ZnjlGjxx', '提醒', '该用户没有新增房源权限', '该用户没有修改权限'],
  ['ZnjlTxxx', '', '该用户没有新增房源权限', '该用户没有修改权限'],
])('%s %s says which right is missing', async (name, tab, add, edit) => {
  await open(name, {
    // The rows take adding and changing away, in whatever module, from the third employee, who has
    // to be the one that `open` signs in by default.
    prepare: ({ employees, rights }) =>
      ['新增', '修改'].forEach(qxmc => rights.push({ ygid: employees[2]!.id, mkmc: '*', qxmc, fw: '无' })),
  })
  if (tab) await tap(tab)
  await tap('新增')
  await see(add)
  await tap('编辑')
  await see(edit)
  // A refusal must leave the user on the list, with no form opened above it.
  expect(opened()[0]).toBe(name)
})

test.each([
  [
    'KhgjSubList',
    '提醒',
    { ...customer, strSfzqtx: '0', strJgsz: '0' },
    '是否处理提醒信息?',
    '是否取消处理提醒?',
  ],
  ['KhtxSubList', '', { ...customer, strSfzqtx: '0', strJgsz: '0' }, '是否处理提醒?', '是否取消处理提醒?'],
  ['ZnjlGjxx', '提醒', { strBdlb: '14', strBdbh: '' }, '是否处理提醒信息?', '是否取消处理提醒信息?'],
  ['ZnjlTxxx', '', { strBdlb: '14', strBdbh: '' }, '是否处理提醒信息?', '是否取消处理提醒信息?'],
])('%s %s handles a reminder, takes that back and deletes it', async (name, tab, deletion, handle, undo) => {
  const object = name.startsWith('Znjl') ? record : customer
  const { company, asked } = await open(name, {
    // A single pending reminder is kept, so that each button exists once and the list is empty
    // after the deletion.
    prepare: company =>
      (company.reminders = company.reminders
        .filter(({ bdbh, sfcl }) => bdbh === object.strBdbh && sfcl === '0')
        .slice(0, 1)),
  })
  if (tab) await tap(tab)
  // Taken before anything is tapped: the new state is read from this object, and its id is still
  // needed when the reminder has left the list.
  const reminder = company.reminders[0]!
  // The order matters, as a row offers only the handling that changes its state: from "0" to "1"
  // first, then back to "0".
  for (const [question, state, shown] of [
    [handle, '1', '已处理'],
    [undo, '0', '待处理'],
  ] as const) {
    await tap('处理')
    await see(question)
    await tap('确定')
    await see('处理提醒成功')
    await see(shown)
    expect(reminder.sfcl).toBe(state)
  }
  // Handling leaves the page below alone; only the deletion further down sets its `onloadsx` to 1.
  expect(stack.at(-2)!.fields.onloadsx).toBe(0)
  await tap('删除')
  await see('是否删除提醒信息?')
  await tap('确定')
  await see('删除提醒成功')
  await see('暂无数据')
  // Exactly one deletion may have been sent. For a record `strBdbh` is expected empty, because its
  // list doesn't name it and `ModifyTxxxFv` fills the gap.
  expect(asked('ModifyTxxxFv')).toMatchObject([{ Czlx: '3', strTxid: reminder.id, ...deletion }])
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
})

test.each([
  ['KhgjSubList', customer],
  ['ZnjlGjxx', record],
])('%s pins a follow-up and deletes it', async (name, object) => {
  const { company, asked } = await open(name, {
    prepare(company) {
      // Two copies remain, and only the second, with `pxbh` "2", counts as pinned, so "取消置顶"
      // exists once.
      const found = company.followUps.filter(one => one.bdbh === object.strBdbh && !one.thid)
      company.followUps = [
        { ...found[0]!, pxbh: '0' },
        { ...found[1]!, pxbh: '2' },
      ]
    },
  })
  const second = company.followUps[1]!
  await tap('取消置顶')
  await see('确认取消该跟进的置顶吗？')
  await tap('确定')
  await see('取消置顶成功!')
  // From here on both rows offer "置顶". That is why the second request below is compared without an
  // id.
  await gone('取消置顶')
  await tap('置顶')
  await see('确认将当前跟进排到第一位吗？')
  await tap('确定')
  await see('置顶成功!')
  expect(asked('ZdGjxxFv')).toMatchObject([
    { ...object, strId: second.id, strZd: '0' },
    { ...object, strZd: '1' },
  ])
  await tap('删除')
  await tap('确定')
  await expect.poll(() => company.followUps).toHaveLength(1)
  await expect.poll(() => page().getAllByRole('article')).toHaveLength(1)
  // The detail below shows the latest ones too.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
})

test('a record’s follow-ups are owned by whoever entered them', async () => {
  const { company, asked } = await open('ZnjlGjxx', {
    prepare: company => {
      const one = company.followUps.find(({ bdbh }) => bdbh === record.strBdbh)!
      // Only the employee's number is changed; the right is nevertheless expected to be asked with
      // that employee's department too.
      Object.assign(one, { djrbh: company.employees[1]!.id })
      company.followUps = [one]
    },
  })
  await tap('编辑')
  await expect.poll(() => opened()[0]).toBe('ZnjlGjxxUpdate')
  const { id, bmbh } = company.employees[1]!
  expect(asked('CheckMkczqxFv')).toMatchObject([{ strMkmc: '跟进信息', strBmbh: bmbh, strYgbh: id }])
})

let played: string[]
beforeEach(() => {
  played = []
  // Removes the spies of the test before, such as the one on `pause`, before `play` is replaced
  // again.
  vi.restoreAllMocks()
  // Nothing is really played: the address is noted and the promise resolves. It has to be a
  // `function`, since `this` is the media element.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    played.push(this.src)
  })
})

/**
 * The Swedish locale writes local time as year-month-day and a 24-hour clock, so `ended(20)` at
 * 14:30:00 ends in "14:10:00".
 */
const ended = (minutes: number) => new Date(Date.now() - minutes * 60_000).toLocaleString('sv')

test('the calls of a customer can be heard half an hour later, one at a time, until their tab is left', async () => {
  await open('KhgjSubList', {
    query: { currentTab: '1' },
    prepare(company) {
      company.calls = company.calls.filter(({ bdbh }) => bdbh === customer.strBdbh).slice(0, 3)
      // One call on each side of the half hour, 20 and 31 minutes old, and one without a
      // recording, which shows "--".
      const changes = [
        { endTime: ended(20), recordUrl: '/late.wav' },
        { endTime: ended(31), recordUrl: '/early.wav' },
        { recordUrl: '', duration: '' },
      ]
      company.calls.forEach((call, i) => Object.assign(call, changes[i]))
    },
  })
  expect(page().queryByLabelText('新增')).toBeNull()
  await see('通话录音：--')
  const [late, early] = page().getAllByLabelText('播放')
  late!.click()
  await see('录音未同步,请在PC端同步')
  early!.click()
  await page().findByLabelText('暂停')
  // The late call must not have reached `play` at all, so the list holds the early one alone.
  expect(played).toEqual([expect.stringMatching(/\/recordings\/early\.wav$/)])

  // Spied on only now, so that the call counted comes from leaving the tab.
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause')
  await tap('跟进')
  expect(pause).toHaveBeenCalled()
  await page().findAllByLabelText('播放')
  expect(page().queryByLabelText('暂停')).toBeNull()
})

test('a recording ends the one that plays on the page below', async () => {
  const query = { currentTab: '1' }
  const prepare = ({ calls }: Company) =>
    calls.forEach(call => Object.assign(call, { endTime: ended(60), recordUrl: `/${call.id}.wav` }))
  await open('KhgjSubList', { query, prepare })
  await tap('播放')
  await page().findByLabelText('暂停')
  // The same page once more, above the one that is playing; its own buttons must all start out as
  // "播放".
  openPage('/packageB/pages/Khxx/KhgjSubList/KhgjSubList', { ...customer, ...query })
  await vi.waitFor(() => expect(page().queryByLabelText('暂停')).toBeNull())
  await tap('播放')
  await page().findByLabelText('暂停')
  // Back on the first page, its button must have returned to "播放" although nobody tapped it there.
  goBack()
  await page().findAllByLabelText('播放')
  expect(page().queryByLabelText('暂停')).toBeNull()
})

test('without the right to calls their tab is empty and says so', async () => {
  const { demo } = await open('KhgjSubList')
  demo.interrupt('GetThjlByKyidFv', { refuse: { code: '1001' } })
  await tap('通话')
  await see('用户没有查看权限')
  await see('暂无权限')
  // Tapping the refused tab again must not send the request a second time; the short wait gives a
  // wrong one time to show up.
  const before = demo.calls.length
  await tap('通话')
  await pass(100)
  expect(demo.calls).toHaveLength(before)
})

test('an object that was deleted is no link', async () => {
  await open('KhgjSubList', { prepare: ({ customers }) => (customers[0]!.khmc = '对象已删除') })
  expect(page().queryByText('对象已删除')).toBeNull()
})
