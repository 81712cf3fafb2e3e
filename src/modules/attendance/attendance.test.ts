/*
 * Checks attendance from its plain rules up to whole pages. The first tests call the wheel, status
 * and colour functions directly; the others open a page of the app on demo data, act by the texts
 * a user sees, and compare the requests that `asked` returns or the records left in `company`.
 * `prepare` changes the data before the page opens. `demo.interrupt` sets how a named operation
 * answers, so it has to come before the tap that causes the request.
 */
import { expect, test } from 'vitest'
import { found, gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import type { Company } from '../../../demo/company'
import { at, day } from '../../../demo/dates'
import type { ClockRecord } from '../../../demo/subjects/clockRecords'
import { colours, marksOf, statusOf } from './attendance'
import { hourOf, wheelsAt } from './clock'

const folder = '/packageA/pages/AttendanceManagement'
const open = (name: string, more: Parameters<typeof openApp>[0] = {}) =>
  openApp({ at: `${folder}/${name}/${name}`, ...more })

/** Confirms the dialog or the choice that lies on top. */
const confirm = () => page().getAllByRole('button', { name: '确定' }).at(-1)!.click()

// Noon stays on the morning wheel: 12:30 gives 上午 and 12, which is read back as 12, while 13:30
// gives 下午 and 1, read back as 1 + 12 = 13.
test.each([0, 1, 11, 12, 13, 23])('wheels that stand at %i o’clock say so', hour => {
  const [half, shown] = wheelsAt(new Date(2026, 0, 1, hour, 30))
  expect(Number(hourOf(half, shown))).toBe(hour)
})

// A missing clocking counts differently by kind: without one, 上班 has nothing to judge, whereas 下班
// counts as 早退. Equal times are in time. The times are compared as text, which works because their
// hours have two digits.
test.each([
  ['上班', '09:00', '09:00', '正常'],
  ['上班', '09:01', '09:00', '迟到'],
  ['上班', '', '09:00', ''],
  ['上班', '09:01', '', '正常'],
  ['下班', '18:00', '18:00', '正常'],
  ['下班', '17:59', '18:00', '早退'],
  ['下班', '', '18:00', '早退'],
  ['外勤', '09:00', '09:00', ''],
])('%s at %j instead of %j: %j', (kqlx, clocked, scheduled, status) => {
  expect(statusOf(kqlx, clocked, scheduled)).toBe(status)
})

test('the colour of a day', () => {
  // Builds the day without leading zeros, as in 2024/5/3 0:00:00. An empty time stays empty, so it
  // counts as missing.
  const record = (days: number, kqlx: string, clocked: string, scheduled: string) => ({
    id: '',
    kqlx,
    kqrq: `${day(days).split('-').map(Number).join('/')} 0:00:00`,
    fhsj: clocked && at(days, clocked),
    wcsj: scheduled && at(days, scheduled),
  })
  const inTime = (days: number) => record(days, '下班', '18:00', '18:00')
  const marks = marksOf([
    // Late, and then in time.
    record(-5, '上班', '09:10', '09:00'),
    record(-5, '上班', '08:59', '09:00'),
    inTime(-5),
    // Some services send the times without the day.
    {
      id: '',
      kqlx: '上班',
      kqrq: `${day(-6).replaceAll('-', '/')} 0:00:00`,
      fhsj: '08:55:00',
      wcsj: '09:00:00',
    },
    { id: '', kqlx: '下班', kqrq: day(-6), fhsj: at(-6, '18:00'), wcsj: '18:00:00' },
    record(-4, '上班', '', '09:00'),
    inTime(-4),
    record(-3, '考勤说明', '', ''),
    record(-2, '上班', '08:59', '09:00'),
    // Today nobody has gone home yet.
    record(0, '上班', '08:59', '09:00'),
  ])
  // A normal day needs both 上班 and 下班 in time: five days ago the second arrival makes up for the
  // late one. Four days ago has just the departure and two days ago just the arrival, so both are
  // wrong. The day with nothing but a note has no entry, nor has today while its colour would be
  // wrong.
  expect(marks).toEqual({
    [day(-6)]: colours.normal,
    [day(-5)]: colours.normal,
    [day(-4)]: colours.wrong,
    [day(-2)]: colours.wrong,
  })
})

const clockRecord = (more: Partial<ClockRecord>): ClockRecord => ({
  id: '9001',
  kqlx: '上班',
  ygbh: '101',
  kqrq: day(),
  fhsj: at(0, '09:05'),
  wcsj: at(0, '09:00'),
  kqsm: '',
  ...more,
})
/**
 * Replaces the first company's clock records before the app opens: `only({})` leaves the one
 * default record, five minutes late, and `only()` leaves none.
 */
const only =
  (...records: Partial<ClockRecord>[]) =>
  ({ companies: [company] }: { companies: Company[] }) => {
    company!.clockRecords = records.map(clockRecord)
  }

test('a clock record gets another time and a note', async () => {
  const { company, asked } = await open('Attendance', { prepare: only({}) })
  await see('打卡时间 09:05(上班时间为09:00)')
  await see('迟到')
  expect(asked('GetKqglListFv')[0]).toMatchObject({ day: String(new Date().getDate()), strygbh: '101' })
  await tap('添加说明')
  await see('规定上班时间')
  await tap('实际上班时间')
  await tap('08')
  confirm()
  await see('08:05')
  await type('考勤说明', '闸机故障')
  await tap('提交')
  await see('说明添加成功!')
  await pass(500)
  await see('打卡时间 08:05(上班时间为09:00)')
  await see('闸机故障')
  expect(company.clockRecords[0]).toMatchObject({ fhsj: at(0, '08:05'), wcsj: at(0, '09:00') })
})

test('a day without records takes a note, which can be changed', async () => {
  const { asked } = await open('Attendance', { prepare: only() })
  ;(await page().findByRole('button', { name: '考勤说明' })).click()
  await tap('提交')
  await see('请输入考勤说明！')
  // The characters &, = and ? have a meaning of their own in form data and URLs; the note has to
  // arrive with them unchanged.
  await type('考勤说明', '外出培训 a&b=c?')
  await tap('提交')
  await pass(600)
  await see('外出培训 a&b=c?')
  expect(asked('AddKqsmFv')).toMatchObject([{ strKqrq: day(), strKqsm: '外出培训 a&b=c?' }])
  await tap('添加说明')
  await expect.poll(() => page().getByLabelText('考勤说明')).toHaveProperty('value', '外出培训 a&b=c?')
  await type('考勤说明', '休假')
  await tap('提交')
  await pass(600)
  await see('休假')
})

test('a note whose reply was lost is not sent again while the look for it is refused', async () => {
  const { demo, asked } = await open('Attendance', { prepare: only() })
  ;(await page().findByRole('button', { name: '考勤说明' })).click()
  await type('考勤说明', '外出培训')
  demo.interrupt('AddKqsmFv', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  // After a lost reply the form can't know whether the note was saved, so the second submit looks
  // through the day's records first. That look is refused here, and the form must then say so
  // instead of sending the note again, which could store it twice.
  demo.interrupt('GetKqglListFv', { refuse: { code: '9999', message: '系统繁忙' } })
  await tap('提交')
  await see(/也查不到是否已经保存/)
  await tap('取消')
  await pass(100)
  expect(asked('AddKqsmFv')).toHaveLength(1)
})

test('a record that could not be read can’t be saved over', async () => {
  const { demo } = await open('Attendance', { prepare: only({}) })
  await see('迟到')
  demo.interrupt('GetKqglByIdFv', { drop: true })
  await tap('添加说明')
  await see('网络请求失败，请重试')
  expect(page().queryByText('提交')).toBeNull()
})

test('month and colleague change what is shown; late replies don’t', async () => {
  const { demo, asked } = await open('Attendance', { as: '李建华' })
  await see(/^打卡时间 08:52/)
  // The list for last month's first day comes a second late, after the colleague has been chosen.
  // It mustn't replace the colleague's empty day, hence the second look for 暂无数据 after 1500 ms.
  demo.interrupt('GetKqglListFv', { delay: 1000 })
  await tap('上个月')
  const first = new Date()
  // Day 0 is the last day of the month before, and day 1 then its first. On 31 March, lowering
  // just the month would end up back in March.
  first.setDate(0)
  first.setDate(1)
  const label = `${first.getFullYear()}年${first.getMonth() + 1}月1日`
  await see(label)
  await see(`${first.getMonth() + 1}月 ${first.getFullYear()}`)
  await expect
    .poll(() => asked('GetDzkqByYgidFv').at(-1))
    .toMatchObject({ strMonth: String(first.getMonth() + 1) })

  await tap('翠苑店-李建华')
  await tap('翠苑店')
  await tap('张磊')
  confirm()
  await see('翠苑店-张磊')
  await see('暂无数据')
  await pass(1500)
  await see('暂无数据')
  expect(asked('GetKqglListFv').at(-1)).toMatchObject({ day: '1', strygbh: '104' })
  // A note would be filed under the user.
  expect(page().queryByRole('button', { name: '考勤说明' })).toBeNull()
  expect(document.querySelectorAll('.month-grid [style*="color"]')).toHaveLength(0)
})

test('who may not change a colleague’s times is told so by the service', async () => {
  await open('Attendance', { prepare: only({ ygbh: '102' }) })
  await tap('翠苑店-王敏')
  await tap('翠苑店')
  await tap('李建华')
  confirm()
  await tap('添加说明')
  await see('规定上班时间')
  await tap('提交')
  await see('没有修改该员工考勤的权限')
})

test('the schedules of a month, by state', async () => {
  const { company, asked } = await open('WorkforceManagement')
  await see(found(company.employees))
  // The month has no leading zero, neither in the request nor in the stored schedules: May 2024 is
  // 2024-5.
  const now = { year: String(new Date().getFullYear()), month: String(new Date().getMonth() + 1) }
  expect(asked('GetPbztListFv')).toMatchObject([{ ...now, zt: '', strbmbh: '', strygbh: '', PageNo: '1' }])
  await tap('排班状态')
  page().getAllByRole('button', { name: '未排班' })[0]!.click()
  const thisMonth = company.schedules.filter(({ month }) => month === `${now.year}-${now.month}`)
  await see(found(thisMonth.filter(({ sfpb }) => sfpb !== '已排班')))
  expect(page().queryByText(/^早班/)).toBeNull()
  await tap('日期')
  await tap(now.year)
  await tap(String(Number(now.year) - 1))
  confirm()
  await see('暂无数据!')
  expect(asked('GetPbztListFv').at(-1)).toMatchObject({ year: String(Number(now.year) - 1), zt: '未排班' })
})

test('schedules that nobody has counted aren’t said to be none', async () => {
  const schedule = { ygxm: '王敏', sfpb: '已排班', bcyear: '2024', bcyue: '5' }
  const body = JSON.stringify({ returnModel: { code: '1000', count: 1, value: [schedule] } })
  await open('WorkforceManagement', { prepare: demo => demo.interrupt('GetPbztListFv', { body }) })
  await see('王敏')
  // The total stays blank rather than 0, although a row is shown.
  await see('共条记录')
})

test('a shift has a name of its own, and times that exist', async () => {
  const { company, asked } = await open('WorktTime', { as: '陈国栋' })
  await see('夜间值守')
  await tap('新增')
  await type('考勤名称', '早班')
  await tap('提交')
  await see('请选择开始时间！')
  for (const field of ['开始时间', '结束时间']) {
    await tap(field)
    await tap('下午')
    // Nobody chooses an hour that isn't there.
    await expect.poll(() => page().queryAllByText('12')).toHaveLength(2)
    // Nine in the afternoon is sent as 9 + 12 = 21. The minutes stay where the wheels opened, so
    // the checks leave them open.
    await tap('9')
    confirm()
    await expect.poll(() => page().getByRole('button', { name: field }).textContent).toMatch(/^21:/)
  }
  await tap('提交')
  await see('该考勤名称对应的班次信息已存在!')
  await type('考勤名称', '深夜班')
  await tap('提交')
  await see('班次添加成功!')
  const [sent] = asked('ModifyBcsjszFv').slice(-1)
  expect(sent).toMatchObject({ Czlx: '1', strKqid: '', strKssj: expect.stringMatching(/^21:\d\d:00$/) })
  expect(company.shifts.at(-1)).toMatchObject({ kqmc: '深夜班' })
})

test('a shift until midnight stays so; it is deleted after a question, by those who may', async () => {
  const { company, asked } = await open('WorktTime', {
    as: '陈国栋',
    prepare: ({ companies: [company] }) =>
      (company.shifts = company.shifts.filter(({ kqmc }) => kqmc === '夜间值守')),
  })
  await tap('编辑')
  // No hour from 0 to 23 says 24, so an end at midnight has to go back as it came; 00:00:00 would
  // put it at the beginning of the day.
  await see('24:00:00')
  await type('标题', '夜班')
  await tap('提交')
  await see('班次修改成功!')
  expect(asked('ModifyBcsjszFv')).toMatchObject([{ Czlx: '2', strKqmc: '夜班', strJssj: '24:00:00' }])
  await pass(600)
  await tap('删除')
  await see('是否删除设置信息?')
  confirm()
  await see('班次删除成功!')
  expect(company.shifts).toEqual([])
  // Now as the default user, who lacks the right: the form mustn't open, and the loading notice
  // mustn't stay.
  await open('WorktTime')
  await tap('新增')
  await see('该用户没有新增权限')
  expect(opened()[0]).toBe('WorktTime')
  await gone('加载中...')
})
