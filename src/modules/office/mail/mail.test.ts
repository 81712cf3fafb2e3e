/*
 * Plays reading, answering and writing mails in a running app, mostly as its default user. The
 * tests drive the pages by their visible text and compare three things: what is shown, what was
 * requested, and what the demo company has stored in `mails`. Failures are arranged with
 * `demo.interrupt`, so that a repeated tap shows whether the page recovers without sending twice.
 */
import { beforeAll, expect, test } from 'vitest'
import { goBack, stack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Demo } from '../../../../demo'

const inbox = '/packageA/pages/Company/YjList/YjList'
const reading = '/packageA/pages/Company/YjDetail/YjDetail'
const writing = '/packageA/pages/Company/YjAdd/YjAdd'

/**
 * The home page lies below the inbox, so an opened mail has two pages under it that may have to
 * load again.
 */
const openInbox = (query = {}, prepare?: (demo: Demo) => void) =>
  openApp({ above: '/pages/index/index', at: inbox, query, prepare })

let today: string
beforeAll(() => {
  // The Swedish locale writes a date as year-month-day, such as 2024-05-01, which is the form that
  // `kssj` and `jssj` are compared with.
  today = new Date().toLocaleDateString('sv')
})

test('both boxes follow the read filter and the keyword; long subjects are cut in the inbox', async () => {
  const { asked } = await openInbox({ strGjzlx2: '3' })
  await see('全部未读')
  // This subject has exactly 18 characters and stands whole. The longer one in the next check is
  // cut to its first 14 characters and three dots.
  await see('请各位同事核对本月考勤并于周五前确认')
  await see('请各位同事核对本月考勤并于本...')
  // Filter 3 is all unread mails: `yjzt` is 0 and both dates stay empty. Filter 2, tapped next, is
  // what was read today, so `yjzt` becomes 1 and both dates are today.
  expect(asked('GetQyxxListFv').at(-1)).toMatchObject({ lx: '2', kssj: '', jssj: '', yjzt: '0' })

  await tap('全部未读')
  await tap('今日已读')
  await type('请输入邮件标题', '考勤')
  await tap('搜索')
  await see('暂无数据')
  await tap('发件箱')
  await expect
    .poll(() => asked('GetQyxxListFv').at(-1))
    .toMatchObject({ lx: '1', kssj: today, jssj: today, yjzt: '1', gjz: '考勤', PageNo: '1' })
})

test('a mail that its recipient opens is read from then on, and the pages below load again', async () => {
  const { company, asked } = await openInbox()
  const mail = company.mails.find(({ bt }) => bt === '翠湖花园6幢1202户型图')!
  await tap(mail.bt)
  await see('户型说明')
  expect(mail.sfyd).toBe('1')
  for (const text of ['发送人：李建华', '接收部门：翠苑店', '关联房源', '翠湖花园 6幢 1202'])
    expect(visibleText()).toContain(text)
  // From the bottom up: the home page and the inbox are told to load again, the mail itself is
  // not.
  expect(stack.map(({ fields }) => fields.onloadsx)).toEqual([1, 1, undefined])
  goBack()
  await expect.poll(() => page().getAllByAltText('已读').length).toBeGreaterThan(0)

  await tap('发件箱')
  await tap('钥匙登记提醒')
  await see(/今天要还回店里/)
  // The user wrote this mail, so there is no sender to answer.
  expect(page().queryByText('回复发件人')).toBeNull()
  // Its recipient hasn't read it.
  expect(asked('UpdateQyxxSfydFv')).toHaveLength(1)
})

test('an answer goes to the sender, once, and belongs to the first mail of its thread', async () => {
  const { company, demo } = await openInbox()
  // The second employee is the sender whom the answer must reach.
  const [, manager] = company.employees
  const first = company.mails.find(({ bt }) => bt === '客户想再看一次房')!
  await tap('回复[回复[客户想再看一次房]]')
  await tap('查看原发件信息')
  await see('他对朝南的那套很满意，想带家人再看一次。')
  await tap('李建国')
  expect(opened()).toEqual(['KhxxDetail', { strKyid: first.xxid }])
  // Leaves the customer and the original mail, back to the mail that is to be answered.
  goBack(2)

  await tap('回复发件人')
  await tap('提交')
  await see('请输入回复内容')
  await type('回复内容', '收到\n明天见')
  // The mail is stored but its reply is lost. The second tap on 提交 must therefore find the stored
  // mail instead of adding another.
  demo.interrupt('AddQyxxFv', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await expect.poll(() => opened()[0]).toBe('YjDetail')
  const answers = company.mails.filter(({ nr }) => nr === '收到\n明天见')
  // A list matches only at equal length, so this also proves that there is one answer. It names
  // the first mail of the thread in `blz1`, not the one that was answered, and wraps the subject
  // in one more 回复[].
  expect(answers).toMatchObject([
    { bt: '回复[回复[回复[客户想再看一次房]]]', jsrbh: manager!.id, blz1: first.id },
  ])
})

test('without its record a mail can be read, but not answered', async () => {
  await openApp({
    at: reading,
    query: { id: '1', fsygxm: '李建华', jsygxm: '王敏', jsrbh: '101', jsbmbh: '4' },
    prepare: demo => {
      // The body ends in an entity and, after the closing tag, a semicolon of its own. The entity
      // must be decoded and the semicolon must not show.
      Object.assign(demo.companies[0].mails[0]!, { id: '1', nr: '<p>门口集合&hellip;</p>;' })
      // The record fails while the body still loads. The names then come from the query, and there
      // is no way to answer until the retry has brought the record.
      demo.interrupt('GetQyxxxxByIDFv', { drop: true })
    },
  })
  await see('网络请求失败，请重试')
  await see('门口集合…')
  expect(visibleText()).not.toContain('…;')
  expect(visibleText()).toContain('发送人：李建华')
  expect(page().queryByText('回复发件人')).toBeNull()
  await tap('重试')
  await see('回复发件人')
})

test('a mail about nothing and in answer to nothing begins a thread, also where the service says 暂无', async () => {
  await openApp({
    at: reading,
    query: { id: '1', fsygxm: '李建华', jsrbh: '101' },
    prepare({ companies: [{ mails }] }) {
      // Sets all four fields to the word for nothing, which must count as empty both on the page
      // and in the query of an answer.
      const nothing = Object.fromEntries(['xxbh', 'xxbh1', 'xxid', 'blz1'].map(name => [name, '暂无']))
      Object.assign(mails[0]!, { id: '1', fsrbh: '999', ...nothing })
    },
  })
  await see('回复发件人')
  // Its record no longer knows who sent it.
  expect(visibleText()).toContain('发送人：李建华')
  await tap('回复发件人')
  // The mail belongs to no thread, so its own id becomes the first of a new one.
  expect(opened()[1]).toMatchObject({ strblz1: '1' })
  goBack()
  expect(visibleText()).not.toMatch(/暂无|关联|查看原发件信息/)
})

test('a mail to a role reaches everybody who has it', async () => {
  const { company, asked } = await openApp({ as: '李建华', above: inbox, at: writing })
  await tap('提交')
  await see('主题不能为空')
  await type('主题', '周会改期')
  await type('邮件内容', '改到周四')
  await tap('提交')
  await see('请选择收件人')

  await tap('收件人')
  await tap('陈国栋')
  await see('陈国栋')
  // Another kind of recipient has other names.
  await tap('接收类型')
  await tap('权限')
  await gone('陈国栋')
  await tap('收件人')
  // The roles are tapped in one order and shown in the other: the joined names follow the picker's
  // list, not the taps.
  await tap('总经理')
  await tap('店长')
  await tap('确定')
  await tap('店长,总经理')
  // The picker is opened with the current choice, so the next tap on 总经理 takes that role away
  // again.
  expect(opened()).toEqual(['DxcdList', { strsmc: '权限', strXzValue: '店长,总经理' }])
  await tap('总经理')
  await tap('确定')
  await see('店长')

  await tap('提交')
  await see('发送成功')
  await pass(500)
  await expect.poll(() => opened()[0]).toBe('YjList')
  // One request becomes one stored mail for each employee whose `js` is the role, so the expected
  // recipients are read from the employees.
  const reached = company.mails.filter(({ bt }) => bt === '周会改期').map(({ jsrbh }) => jsrbh)
  expect(reached).toEqual(company.employees.filter(({ js }) => js === '店长').map(({ id }) => id))
  // For a role `strJsYgbh` carries its name instead of an employee number, and the department
  // stays empty.
  expect(asked('AddQyxxFv')).toMatchObject([{ strSjrlx: '1', strJsbmbh: '', strJsYgbh: '店长' }])
})

test('a refused mail says why, and its text stays', async () => {
  const { demo } = await openApp({ at: writing })
  await tap('接收类型')
  await tap('职务')
  await tap('收件人')
  await tap('大区经理')
  await tap('确定')
  await type('主题', '通知')
  await type('邮件内容', '明天开会')
  // The service refuses once. The second tap sends what still stands in the form, which shows that
  // nothing has to be chosen or typed again.
  demo.interrupt('AddQyxxFv', { refuse: { code: '0001', message: '没有找到收件人' } })
  await tap('提交')
  await see('没有找到收件人')
  await page().findByDisplayValue('明天开会')
  await tap('提交')
  await see('发送成功')
})

test('who may not write mails is told so', async () => {
  await openApp({ as: '张磊', at: inbox })
  await see('该用户没有查看邮件权限')
  await tap('新增')
  await see('该用户没有新增邮件权限')
})
