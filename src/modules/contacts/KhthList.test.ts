/*
 * Drives the list of phone calls through the running app, against a demo company whose data the
 * tests read and change. openList opens the list, waits for the loading text to go and adds
 * `asked`, the list requests sent so far. What a test taps is then compared with the last request,
 * the visible text or the page on top. Interruptions and changed call data bring about the
 * refusals, lost replies and unfinished recordings.
 */
import { expect, test, vi } from 'vitest'
import { goBack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'

type Opening = NonNullable<Parameters<typeof openApp>[0]>

async function openList({ as = '陈国栋', ...more }: Opening = {}) {
  const app = await openApp({ as, at: '/packageB/pages/Khxx/KhthList/KhthList', ...more })
  await gone('加载中...')
  return { ...app, asked: () => app.asked('GetKyThjlListFv') }
}

test('lists the calls, and sends the filters that were chosen', async () => {
  const { asked, company } = await openList()
  await see(`共${company.calls.length}条记录`)
  const empty = { strThjg: '', strRqlx: '', strKssj: '', strJssj: '', strBmbh: '', strYgbh: '', strGjz: '' }
  // Before a keyword is typed the searched field goes out empty: the filters start with "khbh",
  // but GetKyThjlListFv sends it only together with a keyword.
  expect(asked()[0]).toMatchObject({ ...empty, strGjzlx: '' })

  await tap('拨号人')
  await tap('江南店')
  await tap('刘洋')
  // The tab says whose calls these are.
  await tap('刘洋')
  // Moving to another department must drop the employee picked before, so the request names the
  // department and an empty `strYgbh`.
  await tap('翠苑店')
  await tap('通话结果')
  await tap('成功')
  await gone('加载中...')
  const { id } = company.departments.find(({ bmmc }) => bmmc === '翠苑店')!
  expect(asked().at(-1)).toMatchObject({ strBmbh: id, strYgbh: '', strThjg: '1' })

  await tap('日期')
  await tap('登记时间')
  await type('请选择开始日期', '2024-03-04')
  await tap('确定')
  // Setting the kind of date back to 全部 empties `strRqlx` alone; the start date chosen before
  // stays in the request.
  await tap('日期')
  await tap('全部')
  await tap('客户编号')
  await tap('云总机号码')
  await type('请输入云总机号码', '0571')
  await tap('搜索')
  await gone('加载中...')
  expect(asked().at(-1)).toMatchObject({
    strRqlx: '',
    strKssj: '2024-03-04',
    strGjzlx: 'callershownum',
    strGjz: '0571',
  })
})

test('each call is shown with its people, times and recording; only customers open', async () => {
  const { company } = await openList({
    prepare({ companies: [company] }) {
      // Puts the calls of kind "14" first and the former first call behind them, so that one list
      // has rows that must not open and a customer's row that must.
      company.calls = company.calls.filter(({ bdlb }) => bdlb === '14').concat(company.calls.slice(0, 1))
      // 3725 seconds are 3600 + 120 + 5, shown as 1小时2分5秒; the empty recording address shows as
      // "--".
      Object.assign(company.calls[0]!, { duration: '3725', endTime: '', recordUrl: '' })
      Object.assign(company.calls[1]!, { startTime: '2024-03-04T09:10:11', endTime: '2024-03-04T09:12:13' })
    },
  })
  await see('开始时间：24-03-04 09:10')
  await see('结束时间：24-03-04 09:12')
  expect(visibleText()).toMatch(/成功 1小时2分5秒.*通话录音：--结束时间：/)
  await tap(company.records[0]!.title)
  expect(opened()[0]).toBe('KhthList')
  const customer = company.customers.find(({ id }) => id === company.calls[1]!.bdbh)!
  await tap(customer.khmc)
  expect(opened()).toEqual(['KhxxDetail', { strKyid: customer.id }])
})

test('a recording plays on under the customer, and ends with the list', async () => {
  const players: HTMLMediaElement[] = []
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) {
    players.push(this)
  })
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause')
  // The "sv" locale writes local time as year-month-day and a 24-hour time, the form that the call
  // data needs.
  const ended = (minutes: number) => new Date(Date.now() - minutes * 60_000).toLocaleString('sv')
  const { company } = await openList({
    above: '/pages/Khxx/KhxxList/KhxxList',
    prepare({ companies: [company] }) {
      company.calls = company.calls.filter(({ bdlb }) => bdlb === '6').slice(0, 3)
      const changes = [
        { endTime: '', recordUrl: '/open.wav' },
        { endTime: ended(20), recordUrl: '/late.wav' },
        { endTime: ended(40), recordUrl: 'http://elsewhere.example/early.wav' },
      ]
      company.calls.forEach((call, i) => Object.assign(call, changes[i]))
    },
  })
  const [open, late, early] = await page().findAllByLabelText('播放')
  // A call without an end and one that ended 20 minutes ago only give the notice; the one that
  // ended 40 minutes ago plays.
  for (const notReady of [open!, late!]) {
    notReady.click()
    await see('录音未同步,请在PC端同步')
    await pass(1500)
  }
  early!.click()
  await page().findByLabelText('暂停')
  expect(players.map(({ src }) => src)).toEqual(['http://elsewhere.example/early.wav'])

  // Forgets earlier pauses, so that the check below counts only those that opening the customer
  // and coming back would cause.
  pause.mockClear()
  await tap(company.customers.find(({ id }) => id === company.calls[0]!.bdbh)!.khmc)
  await see('客户详情')
  goBack()
  await expect.poll(() => page().queryAllByLabelText('暂停')).toHaveLength(1)
  expect(pause).not.toHaveBeenCalled()
  goBack()
  // Leaving the list itself, unlike covering it with another page, has to stop the sound.
  await expect.poll(() => pause.mock.calls.length).toBeGreaterThan(0)
})

test('who may list calls may not always hear them', async () => {
  await openList({ as: '张磊' })
  await tap('播放')
  await see('该用户没有播放权限')
})

test('without the right to see calls the rows go; without connection the list can be asked for again', async () => {
  const { demo } = await openList()
  await see(/共\d+条记录/)
  // An interruption without `times` is used up by one request, which is why the retry at the end
  // succeeds without a reset.
  demo.interrupt('GetKyThjlListFv', { refuse: { code: '1001' } })
  await tap('搜索')
  await see('用户没有查看通话权限')
  await see('暂无权限')
  demo.interrupt('GetKyThjlListFv', { drop: true })
  await tap('搜索')
  await see('网络请求失败，请重试')
  await tap('重试')
  await page().findAllByText(/开始时间/)
})
