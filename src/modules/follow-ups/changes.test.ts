/*
 * Checks the forms that edit follow-ups and that add or edit reminders. `openFollowUp` and
 * `openReminder` prepare a stored entry, open its form above the list and return that entry, so a
 * test can change the form, submit it and read what was stored. Other tests compare the request
 * itself, or break single requests to see that nothing is lost or saved twice.
 */
import { expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'

type Prepare = NonNullable<Parameters<typeof openApp>[0]>['prepare']

/**
 * Lies below every form, so tests can see where a form goes back to and what it tells the page
 * there.
 */
const list = '/packageB/pages/Khxx/KhtxList/KhtxList'
const paths = {
  KhgjUpdate: '/packageB/pages/Khxx/KhgjUpdate/KhgjUpdate',
  ZnjlGjxxUpdate: '/packageC/pages/Znbd/ZnjlGjxxUpdate/ZnjlGjxxUpdate',
  KhtxAdd: '/packageB/pages/Khxx/KhtxAdd/KhtxAdd',
  KhtxUpdate: '/packageB/pages/Khxx/KhtxUpdate/KhtxUpdate',
}

const open = (name: keyof typeof paths, query: Record<string, unknown>, prepare?: Prepare) =>
  openApp({ above: list, at: paths[name], query, prepare })

/** Opens a stored follow-up on an object, after `change`. */
async function openFollowUp(name: 'KhgjUpdate' | 'ZnjlGjxxUpdate', change: object = {}, prepare?: Prepare) {
  // Each form edits follow-ups on its own kind of object, so the kind decides which stored entry
  // is used.
  const object = name === 'KhgjUpdate' ? { bdlb: '6', bdbh: '201' } : { bdlb: '14', bdbh: '301' }
  // `strid` is missing until `prepare` has found the entry. The same object is passed to `open`,
  // so the number added later still reaches the page.
  const query: Record<string, string> = { strBdlb: object.bdlb, strBdbh: object.bdbh, currentTab: '0' }
  const app = await open(name, query, demo => {
    const [company] = demo.companies
    const followUp = company.followUps.find(
      one => one.bdbh === object.bdbh && one.gjrbh === '101' && !one.thid,
    )!
    Object.assign(followUp, change)
    // Removes the reminders that belong to this follow-up, so the form starts without one and a
    // reminder found later must be new.
    company.reminders = company.reminders.filter(({ gjid }) => gjid !== followUp.id)
    query.strid = followUp.id
    // Comes last, so a test's own preparation meets the entry as it has been changed.
    prepare?.(demo)
  })
  return { ...app, followUp: app.company.followUps.find(({ id }) => id === query.strid)! }
}

const valueOf = (label: string) => page().getByLabelText<HTMLInputElement>(label).value
/**
 * The chosen tags, in the order in which the page shows them.
 */
const pressed = () =>
  page()
    .queryAllByRole('button', { pressed: true })
    .map(({ textContent }) => textContent.trim())

// Each case gives the form, the stored tags, those shown as chosen, the one tapped and the text
// sent. Stored tags may be parted by commas or semicolons, but are sent with semicolons, and only
// `ZnjlGjxxUpdate` ends with one. In the third case 看房满意 is not on offer: it isn't shown as
// chosen, yet it remains when 投资 is taken off. 暂无 counts as no tags.
test.each([
  ['KhgjUpdate', '价格敏感,置换', ['价格敏感', '置换'], '投资', '价格敏感;置换;投资'],
  [
    'ZnjlGjxxUpdate',
    '看房满意;需要复看;',
    ['看房满意', '需要复看'],
    '价格偏高',
    '看房满意;价格偏高;需要复看;',
  ],
  ['KhgjUpdate', '看房满意;投资;', ['投资'], '投资', '看房满意'],
  ['KhgjUpdate', '暂无', [], '投资', '投资'],
] as const)('%s shows the tags "%s" as chosen and keeps what it does not offer', async (...row) => {
  const [name, bq, chosen, toggled, sent] = row
  const { followUp } = await openFollowUp(name, { bq, gjnr: '第一行\r\n第二行 rn' })
  await see('跟进标签')
  await gone('加载中...')
  expect(pressed()).toEqual(chosen)
  // The field holds plain line feeds, and saving restores the stored `\r\n`. The letters "rn" in
  // the text check that only real line breaks are converted.
  expect(valueOf('跟进内容')).toBe('第一行\n第二行 rn')
  await tap(toggled)
  await tap('提交')
  await see('修改跟进成功!')
  expect(followUp).toMatchObject({ bq: sent, gjnr: '第一行\r\n第二行 rn' })
})

// With nothing on offer no tag can be shown as chosen, so the stored text has to go back
// unchanged, final semicolon included.
test('tags survive when those on offer can’t be loaded', async () => {
  const { followUp } = await openFollowUp('ZnjlGjxxUpdate', { bq: '看房满意;需要复看;' }, demo =>
    demo.interrupt('GetGjbqFv', { drop: true }),
  )
  await type('跟进内容', '改过的内容')
  await tap('提交')
  await see('修改跟进成功!')
  expect(followUp).toMatchObject({ bq: '看房满意;需要复看;', gjnr: '改过的内容' })
})

test.each(['/2024/call.wav', ''])('a call can be tagged, and keeps its recording "%s"', async gjnr => {
  const { followUp } = await openFollowUp('KhgjUpdate', { gjfs: '隐号通话', gjnr, bq: '' })
  await tap('投资')
  // A call's `gjnr` holds its recording and is no text to edit. It must come back as it was, even
  // when empty.
  expect(page().queryByLabelText('跟进内容')).toBeNull()
  await tap('提交')
  await see('修改跟进成功!')
  expect(followUp).toMatchObject({ gjfs: '隐号通话', gjnr, bq: '投资' })
})

test('a follow-up without reminder gets one for the user, today', async () => {
  const { company, followUp } = await openFollowUp('KhgjUpdate')
  await tap('是否提醒')
  // What the form fills in once a reminder is wanted: the user, the range 本人 and no repetition.
  for (const text of ['王敏', '本人', '否']) await see(text)
  await tap('提交')
  await see('修改跟进成功!')
  const reminder = company.reminders.find(({ gjid }) => gjid === followUp.id)
  expect(reminder).toMatchObject({ txrbh: '101', txfw: '本人', sfzqtx: '0', sfcl: '0' })
})

// The department's name decides whether the stored reminder counts. Empty, 暂无 or 编号为空 means none:
// `sftx` is "0" and the user's own number is sent. With 对象已删除 the reminder stays, with department
// 99 and employee 102. The text is sent in every case.
test.each([
  ['', { sftx: '0', strTxrbh: '101' }],
  ['暂无', { sftx: '0', strTxrbh: '101' }],
  ['编号为空', { sftx: '0', strTxrbh: '101' }],
  ['对象已删除', { sftx: '1', strTxbmbh: '99', strTxrbh: '102', strTxsj: '2024-03-04' }],
])('an untouched reminder stays as it is, with its text, where its department reads "%s"', async (...row) => {
  const [txbmmc, sent] = row
  const reminder = { txnr: '催首付款', txbmbh: '99', txrbh: '102', txsj: '2024-03-04T00:00:00' }
  const { asked } = await openFollowUp('KhgjUpdate', { ...reminder, txbmmc })
  await tap('提交')
  await see('修改跟进成功!')
  expect(asked('AddOrUpdateGjxxFv')).toMatchObject([{ strTxnr: '催首付款', ...sent }])
})

test('quick taps save once and go back one page', async () => {
  const { demo, asked } = await openFollowUp('KhgjUpdate')
  await see('跟进标签')
  // The delay keeps the first save under way while the second tap arrives. It covers two requests,
  // so a second save would be held up as well.
  demo.interrupt('AddOrUpdateGjxxFv', { delay: 100, times: 2 })
  await Promise.all([tap('提交'), tap('提交')])
  await see('修改跟进成功!')
  // One more tap after the success message, which must not save again either.
  await tap('提交')
  await pass(1000)
  expect(asked('AddOrUpdateGjxxFv')).toHaveLength(1)
  expect(stack).toHaveLength(1)
})

test.each([
  ['KhgjUpdate', 'GetGjxxByIdFv', '跟进内容'],
  ['KhtxUpdate', 'GetTxxxByIdFv', '提醒内容'],
] as const)('%s offers nothing to save until the stored text is there', async (name, operation, label) => {
  const failing: Prepare = demo => demo.interrupt(operation, { drop: true })
  if (name === 'KhgjUpdate') await openFollowUp(name, {}, failing)
  else await openReminder({}, failing)
  await see('网络请求失败，请重试')
  // The button is absent, so an empty form can't overwrite the stored text.
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('提交')
  expect(valueOf(label)).not.toBe('')
})

test('a follow-up that has been deleted meanwhile is named as gone', async () => {
  await open('KhgjUpdate', { strid: '1', strBdlb: '6', strBdbh: '201' })
  await see('此条跟进信息不存在')
})

/** Opens a colleague's reminder that the user wrote. */
async function openReminder(change: object = {}, prepare?: Prepare) {
  const query: Record<string, string> = { currentTab: '2' }
  const app = await open('KhtxUpdate', query, demo => {
    const [company] = demo.companies
    const reminder = company.reminders[0]!
    // `change` is applied last and can override these defaults: 102 is reminded, the user 101
    // wrote the entry, and nobody has handled it.
    Object.assign(reminder, { txrbh: '102', djrbh: '101', sfcl: '0', clrbh: '', clsj: '' }, change)
    query.strid = reminder.id
    prepare?.(demo)
  })
  return { ...app, reminder: app.company.reminders.find(({ id }) => id === query.strid)! }
}

test('whoever marks a reminder as handled takes it over, and hands it back with the mark', async () => {
  const { reminder, asked } = await openReminder({ txfw: '本店', txsj: '2024-3-4T09:00:00' })
  await see('李建华')
  await see('2024-03-04')
  // The mark puts the user in the colleague's place and changes the label to 处理部门; the second tap
  // brings the colleague back.
  await tap('是否处理')
  await gone('李建华')
  await see('处理部门')
  await tap('是否处理')
  await see('李建华')
  await tap('提交')
  await see('修改提醒成功')
  // The stored day lacked its zeros and had a time. It is saved with two digits each and at
  // midnight.
  expect(reminder).toMatchObject({ txrbh: '102', sfcl: '0', txfw: '本店', txsj: '2024-03-04T00:00:00' })
  expect(asked('ModifyTxxxFv')).toMatchObject([{ strTxid: reminder.id, strBdbh: reminder.bdbh }])
  // The list gets back the tab that was in the form's query.
  expect(stack[0]!.fields).toMatchObject({ onloadsx: 1, currentTab: '2' })
})

test('a reminder shows who handled it, until the user says so anew', async () => {
  await openReminder({ sfcl: '1', clrbh: '108', clsj: '2024-03-04T09:00:00' })
  await see('孙浩然')
  // Who was reminded stays the one.
  await see('李建华')
  // Off and on again. The second mark is the user's own, so the earlier handler doesn't return.
  await tap('是否处理')
  await tap('是否处理')
  await see('处理人')
  expect(page().queryByText('孙浩然')).toBeNull()
})

test('a chosen employee stays the reminded one, and closing the choice changes nothing', async () => {
  const { reminder } = await openReminder()
  await tap('提醒员工')
  await tap('江南店')
  // A department alone was chosen here, and cancelling drops it.
  await tap('取消')
  await see('李建华')
  await tap('提醒员工')
  // This department has no employees, so confirming leaves the earlier choice.
  await tap('培训部')
  await see('暂无员工')
  await tap('确定')
  await see('李建华')
  await tap('提醒员工')
  await tap('文新店')
  await tap('孙浩然')
  await tap('确定')
  await tap('是否处理')
  await tap('提交')
  await see('修改提醒成功')
  // After an explicit choice the mark no longer changes who is reminded: 108 stays, and the user
  // is stored as the handler.
  expect(reminder).toMatchObject({ txrbh: '108', sfcl: '1', clrbh: '101' })
})

test('a new reminder says what it lacks, and reaches everyone chosen, once', async () => {
  const { demo, company } = await open('KhtxAdd', { strBdlb: '14', strBdbh: '301' })
  // Each attempt names one thing that is lacking, in the order type, text, period.
  await tap('提交')
  await see('请选择提醒类型')
  await tap('提醒类型')
  await tap('付款')
  await tap('提交')
  await see('请输入提醒内容')
  await type('提醒内容', '催首付款')
  await tap('重复提醒')
  await tap('是')
  // An empty period is refused only while the reminder repeats. Once 否 is chosen it no longer
  // stands in the way.
  await type('重复周期', '')
  await tap('提交')
  await see('请输入重复周期！')
  await tap('重复提醒')
  await tap('否')
  await tap('提醒范围')
  await tap('本大区')
  await tap('同时提醒')
  await tap('李建华')
  await tap('确定')
  await see('李建华;')
  const { length } = company.reminders
  // The reminders are saved but the reply is lost, so the second submit must recognise them
  // instead of adding them again.
  demo.interrupt('ModifyTxxxFv_V1', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('新增提醒成功')
  const common = { bdlb: '14', bdbh: '301', txlx: '付款', txnr: '催首付款', txfw: '本大区', sfzqtx: '0' }
  // New reminders stand in front. With 5 before and 7 now, `slice(0, -5)` leaves the first 2. The
  // arrays must be equally long, so a duplicate would fail the test. One is for the user, the
  // other for the colleague chosen under 同时提醒.
  expect(company.reminders.slice(0, -length)).toMatchObject([
    { ...common, txrbh: '101' },
    { ...common, txrbh: '102' },
  ])
  await vi.waitFor(() => expect(opened()[0]).toBe('KhtxList'))
})

test('without the right to add reminders the login page takes the place of the form alone', async () => {
  await open('KhtxAdd', {}, demo => demo.interrupt('GetWycsByCsmcFv', { refuse: { code: '1001' }, times: 2 }))
  await see('该用户没有新增提醒权限')
  await pass(1500)
  // Login has replaced the form, and the list below is still there.
  expect(stack.map(({ route }) => route.path.split('/').at(-1))).toEqual(['KhtxList', 'login'])
})
