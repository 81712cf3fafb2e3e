/*
 * Checks the list of reminders: which filters it sends at first and after each choice, and what
 * can be done with a reminder. `openList` signs in as a given employee, waits for the first load
 * and returns that employee along with the requests made, so that tests can compare numbers. The
 * last test calls `reminderRow` alone to fix how fields are shown.
 */
import { expect, test } from 'vitest'
import { gone, openApp, opened, page, see, tap, type } from '@/testing/app'
import { today, yesterday } from '@/utils/dates'
import { type Reminder, reminderRow } from './reminders'

async function openList({ as = '王敏', inReview = false } = {}) {
  const at = '/packageB/pages/Khxx/KhtxList/KhtxList'
  // Written in both cases, so whatever was stored before is overwritten.
  const prepare = () => localStorage.setItem('IsShwzh', inReview ? '"1"' : '"0"')
  const app = await openApp({ as, at, prepare })
  await see(/共\d+条记录/)
  await gone('加载中...')
  const asked = (operation = 'GetKytxListFv_V3') => app.asked(operation)
  const user = app.company.employees.find(({ ygxm }) => ygxm === as)!
  return { ...app, asked, user }
}

test('opens with the user’s own reminders that are due today', async () => {
  const { asked, company, user } = await openList()
  // Comparing the whole array also proves that opening the list loads it just once.
  expect(asked()).toEqual([
    {
      lj: company.conn,
      gjz: '',
      gjzlx: 'khbh',
      strrqlx: '',
      kssj: today(),
      jssj: today(),
      strSfcl: '0',
      strbmlx: 'tx',
      strbmbh: user.bmbh,
      strygbh: user.id,
      PageNo: '1',
      PageSize: '10',
      strGjlx: '',
      strTxlx: '',
      strSfcl2: '',
      strSfzqtx: '',
      strClZtlx: '0',
    },
  ])
})

// A state brings its own dates along. Overdue, for example, ends yesterday and has no start, while
// the other two have no dates at all.
test.each([
  ['已过期未处理提醒', { strClZtlx: '1', strSfcl: '0', kssj: '', jssj: yesterday() }],
  ['已处理提醒', { strClZtlx: '2', strSfcl: '1', kssj: '', jssj: '' }],
  ['全部提醒', { strClZtlx: '3', strSfcl: '', kssj: '', jssj: '' }],
])('the state %s sends its own dates, until later ones are chosen', async (state, sent) => {
  const { asked } = await openList()
  await tap('处理状态')
  await tap(state)
  await tap('所有')
  // Choosing in the panel loads nothing yet; 确定 does.
  expect(asked()).toHaveLength(1)
  await tap('确定')
  await expect.poll(() => asked()[1]).toMatchObject({ ...sent, strbmbh: '', strygbh: '' })

  await tap('日期')
  await tap('提醒时间')
  await type('请选择开始日期', '2024-03-04')
  await tap('确定')
  // A chosen start date replaces the state's dates, and the end becomes today, even for overdue
  // reminders, where it was yesterday. What the state says about handling stays.
  await expect
    .poll(() => asked()[2])
    .toMatchObject({ ...sent, strrqlx: 'txsj', kssj: '2024-03-04', jssj: today() })
})

test('the kind of person loads the list at once; only 全部 closes the panel and forgets the employee', async () => {
  const { asked, user } = await openList()
  // The closed panel stays in the document and is only hidden, so its style has to be read.
  const panel = () => document.querySelector<HTMLElement>('.filter-layer')!.style.display !== 'none'
  await tap('提醒人')
  await tap('处理人')
  // Changing the kind of person keeps the employee and leaves the panel open.
  await expect.poll(() => asked()[1]).toMatchObject({ strbmlx: 'cl', strygbh: user.id })
  expect(panel()).toBe(true)
  await tap('全部')
  await expect.poll(() => asked()[2]).toMatchObject({ strbmlx: '', strbmbh: '', strygbh: '' })
  expect([panel(), page().getAllByRole('tab')[0]!.textContent]).toEqual([false, '员工'])
})

test('a reminder is handled, and may be edited by whoever has the right', async () => {
  const { asked, company, demo, user } = await openList()
  // Counted before the tap, from the same conditions that the list opens with: the user's own, due
  // today, not handled. Handling one must lower the count by one.
  const mine = company.reminders.filter(one => one.txrbh === user.id && one.txsj.startsWith(today()))
  const due = mine.filter(one => one.sfcl === '0').length
  await tap('处理')
  await see(/^ ?是否处理提醒信息\?$/)
  await tap('确定')
  await see('处理提醒成功')
  await see(`共${due - 1}条记录`)

  // Refuses a single check, so the second tap on edit gets the real answer and opens the form.
  demo.interrupt('CheckMkczqxFv', { refuse: { code: '1001' } })
  await tap('编辑')
  await see('用户没有修改提醒权限')
  expect(asked('CheckMkczqxFv').at(-1)).toMatchObject({
    strMkmc: '提醒信息',
    strQxmc: '修改',
    strBmbh: user.bmbh,
    strYgbh: user.id,
  })
  await tap('编辑')
  await expect.poll(() => opened()[0]).toBe('KhtxUpdate')
})

test('review mode leaves only reading', async () => {
  await openList({ inReview: true })
  for (const action of ['编辑', '删除', '处理']) expect(page().queryByLabelText(action)).toBeNull()
  page().getAllByText('李建国')
  expect(document.querySelector('.object-link')).toBeNull()
})

// 暂无 counts as empty for names and departments but stays as a reminder's text. The time of
// reminding is cut to its day, that of handling to the minute. A department may have six
// characters; seven become five and three dots. Without `sfcl` a reminder is not handled.
test.each([
  [
    { txnr: '暂无', clrmc: '暂无', clbmmc: '暂无' },
    { txnr: '暂无', clrmc: '', clbmmc: '' },
  ],
  [
    { txsj: '2024-03-05T09:00:00', clsj: '2024-03-05T10:11:12' },
    { txsj: '2024-03-05', clsj: '2024-03-05 10:11' },
  ],
  [
    { clrmc: '欧阳娜娜莉莎', clbmmc: '一二三四五六' },
    { clrmc: '欧阳娜娜...', clbmmc: '一二三四五六' },
  ],
  [
    { txrmc: null, clbmmc: '一二三四五六七' },
    { txrmc: '', clbmmc: '一二三四五...' },
  ],
  [{ txnr: '身份证\r\n首付款' }, { txnr: '身份证\n首付款', handled: false }],
  [{ sfcl: '1' }, { handled: true }],
])('shows %o as %o', (reminder, shown) => {
  expect(reminderRow(reminder as Reminder, '')).toMatchObject(shown)
})
