/*
 * Checks the lists of receipts, payments and deals in the running app, and the functions that turn
 * a sent entry into a shown row directly. The app tests trim or change the first demo company, tap
 * through a list, and compare the page with sums worked out from that same company. They also read
 * the requests that were sent, since filters and rights show there. An interruption set with
 * `demo.interrupt` hits one request only, so its place just before a tap matters.
 */
import { expect, test, vi } from 'vitest'
import { openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Company } from '../../../demo/company'
import { day } from '../../../demo/dates'
import { type Deal, signatureOf } from './deals'
import { paymentRow } from './payments'
import { type Receipt, receiptRow } from './receipts'

interface Opening {
  as?: string
  query?: Record<string, string>
  prepare?(company: Company): void
}

const open = (name: string, { as = '李建华', query, prepare }: Opening = {}) =>
  openApp({
    as,
    at: `/packageD/pages/Cwxx/${name}/${name}`,
    query,
    // The demo data holds several companies; the tests change and read the first.
    prepare: ({ companies }) => prepare?.(companies[0]),
  })

const today = day()
const month = `${today.slice(0, 8)}01`

/** Leaves the first entries of each kind, none of them approved. */
const only = (count: number) => (company: Company) => {
  // `splice` shortens the arrays in place. With `sfsh` at "0" each entry that is left offers its
  // approval.
  for (const entries of [company.deals, company.receipts, company.payments]) {
    entries.splice(count)
    for (const one of entries) one.sfsh = '0'
  }
}

/** Taps what the entry at a place offers. */
const tapAt = (place: number, name: string) => page().getAllByRole('button', { name })[place]!.click()

/**
 * The event is sent by hand to make the list ask for its next page.
 */
const scrollToEnd = () => document.querySelector('.list-area')!.dispatchEvent(new Event('scroll'))

// The lists share one course of events but differ in their operation, the name of the id field and
// the wording. Payments have an empty `word`, because their messages begin with the outcome
// itself.
test.each([
  {
    list: 'SkglList',
    module: '收款管理',
    word: '收款信息',
    change: 'ModifySkxxFv',
    id: 'strId',
    entries: ({ receipts }: Company) => receipts,
  },
  {
    list: 'FkglList',
    module: '付款管理',
    word: '',
    change: 'ModifyFkxxFv',
    id: 'strId',
    entries: ({ payments }: Company) => payments,
  },
  {
    list: 'CjglList',
    module: '成交管理',
    word: '成交信息',
    change: 'ModifyCjxxFv',
    id: 'strCjid',
    entries: ({ deals }: Company) => deals,
  },
])(
  '$list: an entry is approved, and that is taken back',
  async ({ list, module, word, change, id, entries }) => {
    const { company, demo, asked } = await open(list, { prepare: only(2) })
    // These are the company's own objects, so they show later what the service has stored.
    const [first, second] = entries(company)
    await expect.poll(visibleText).toContain('共2条记录')

    // The first entry may not be approved; the second one may.
    demo.interrupt('CheckMkczqxFv', { refuse: { code: '1001' } })
    // `tapAt` doesn't wait and fails when a button is missing, so both must be there first.
    await expect.poll(() => page().queryAllByRole('button', { name: '审核' })).toHaveLength(2)
    tapAt(0, '审核')
    await see('该用户没有审核权限')
    tapAt(1, '审核')
    await see('是否审核该条信息?')
    await tap('确定')
    await see(`${word}审核成功`)
    expect([first!.sfsh, second!.sfsh]).toEqual(['0', '1'])
    // The right is asked for at each tap. "101" isn't the user's own number, which is "102" in the
    // last test.
    expect(asked('CheckMkczqxFv')[0]).toMatchObject({ strMkmc: module, strQxmc: '审核', strYgbh: '101' })
    // One request only, for the second entry: the refused right kept the first from being sent.
    expect(asked(change)).toMatchObject([{ Czlx: '1', [id]: second!.id }])

    await pass(1500)
    await tap('取消审核')
    await see('是否取消审核该条信息?')
    demo.interrupt(change, { drop: true })
    await tap('确定')
    await see('网络请求失败，请重试')
    // A dropped request changes nothing, so the entry stays approved and can be tried again.
    expect(second!.sfsh).toBe('1')
    demo.interrupt('CheckMkczqxFv', { refuse: { code: '1001' } })
    await tap('取消审核')
    await see('该用户没有取消审核权限')
    await tap('取消审核')
    // Set after the tap that opens the question, so the right is granted and only the change
    // itself is refused.
    demo.interrupt(change, { refuse: { code: '0001' } })
    await tap('确定')
    await see(`${word}取消审核失败`)
  },
)

test('the totals belong to all receipts that the filters find, also after an empty further page', async () => {
  // Ten receipts fill the first page exactly. The list can't tell that there are no more, so
  // scrolling asks for a second page, which comes back empty.
  const { company, asked } = await open('SkglList', { as: '陈国栋', prepare: only(10) })
  const total = company.receipts.reduce((sum, { skje }) => sum + skje, 0)
  const whole = `共10条记录,收款金额:${total}元`
  await expect.poll(visibleText).toContain(whole)
  scrollToEnd()
  await pass(1000)
  await expect.poll(() => asked('GetSkglListFv')).toHaveLength(2)
  // The request has been sent by now; this gives its answer time to arrive, as only that could
  // spoil the totals.
  await pass(100)
  expect(visibleText()).toContain(whole)
  expect(asked('GetSkglListFv')[0]).toEqual({
    lj: company.conn,
    ...{ strBmbh: '', strYgbh: '', strRqlx: '', strKssj: today, strJssj: today, strHtzt: '' },
    ...{ strFkfs: '', strYjfp: '', strSkyy: '', strGjz: '', strGjzlx: 'fkdw', strGjz2: '', strGjz3: '' },
    ...{ PageNo: '1', PageSize: '10' },
  })

  await tap('收款金额')
  await type('最小金额', '6000')
  await type('最大金额', '7000')
  await tap('确定')
  // Both limits are included, so 6000 and 7000 themselves are found.
  const found = company.receipts.filter(({ skje }) => skje >= 6000 && skje <= 7000)
  await expect.poll(visibleText).toContain(`共${found.length}条记录`)

  await tap('更多')
  await tap('第三方资金...')
  await tap('日期')
  await tap('收款日期')
  await tap('确定')
  await see('暂无数据')
  // The amounts chosen earlier are still sent with the new filters. Choosing a kind of date also
  // moves the start from today to the first of the month.
  expect(asked('GetSkglListFv').at(-1)).toMatchObject({
    ...{ strGjz2: '6000', strGjz3: '7000', strFkfs: '第三方资金监管' },
    ...{ strRqlx: 'sksj', strKssj: month, strJssj: today },
  })
  // An empty first page does set the totals to zero, unlike the empty further page above.
  expect(visibleText()).toContain('共0条记录,收款金额:0元')
})

test('attachments open where they stand, and a sound ends under another page', async () => {
  // Both methods are replaced, so nothing is really played and each call can be counted.
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause').mockReturnValue()
  await open('SkglList', { prepare: only(1) })
  await tap('音频4')
  await see('播放')
  // `contexts` holds the `this` of each call, here the audio element whose address is checked.
  expect((play.mock.contexts[0] as HTMLAudioElement).src).toMatch(/\/uploadfv\/files\//)
  await tap('音频4')
  await see('暂停')
  // The third tap starts the sound again, so that opening the video has something to stop. The
  // earlier pause is then cleared from the count, or it would satisfy the check below.
  await tap('音频4')
  pause.mockClear()
  expect(document.querySelector('video')).toBeNull()
  await tap('视频3')
  await expect.poll(() => document.querySelector('video')).not.toBeNull()
  expect(pause).toHaveBeenCalled()
  await tap('关闭视频')
  await tap('音频4')
  pause.mockClear()
  // Leaving for the customer's page must stop the sound as well, though the list isn't closed by
  // hand.
  await tap('李建国')
  await expect.poll(() => opened()[0]).toBe('KhxxDetail')
  expect(pause).toHaveBeenCalled()
})

// `exceeds` needs a share of 100: with 80 it is false although 1 is less than 2. Amounts are
// compared as numbers, since "9000" would come after "10000" as text, and a missing `yjje` counts
// as less than 500. Markup, line breaks and the placeholder "暂无" disappear. Long departments are
// cut, names of people aren't. An attachment without a path is left out.
test.each<[Partial<Record<keyof Receipt, unknown>>, object]>([
  [
    { fcbl: '80', yjje: '1', cbjeAndcyjje: '2' },
    { fcbl: '80', whole: false, exceeds: false },
  ],
  [
    { fcbl: '100', yjje: '9000', cbjeAndcyjje: '10000' },
    { whole: true, exceeds: true },
  ],
  [
    { fcbl: '100', yjje: '10000', cbjeAndcyjje: '9000' },
    { whole: true, exceeds: false },
  ],
  [
    { fcbl: '100', cbjeAndcyjje: '500' },
    { whole: true, exceeds: true },
  ],
  [{}, { exceeds: false, attachments: [], time: '', today: false }],
  [
    { skbz: '<b>首付</b>\r\n\t已到', skyy: '暂无' },
    { skbz: '首付已到', skyy: '' },
  ],
  [{ bdlb: '14', gldxnr: '对象已删除' }, { gldxnr: '' }],
  [
    { skrmc: '欧阳娜娜莉', skbmmc: '江南店新房组' },
    { name: '欧阳娜娜莉', department: '江南店新...' },
  ],
  [{ sksj: `${today}T09:30:00` }, { time: today, today: true }],
  [{ sksj: `${day(-1)}T09:30:00` }, { today: false }],
  [{ fjlist: [{}, { wjlj: '/a/合同.JPG' }] }, { attachments: [{ kind: 'other', extension: 'JPG' }] }],
])('shows %o as %o', (receipt, shown) => {
  // Only the fields named in a row of the table are compared; a list such as `attachments` must
  // also have the same length.
  expect(receiptRow(receipt as Receipt)).toMatchObject(shown)
})

test('a payment stands beside the day on which it was made, whenever it was entered', () => {
  const payment = {
    id: '1',
    bdlb: '6',
    bdbh: '201',
    djsj: '2026-05-04T09:30:00',
    fksj: '2026-04-30T16:30:00',
  }
  // The day comes from `fksj`, while `djsj` keeps its own day and loses only the seconds.
  expect(paymentRow(payment)).toMatchObject({ djsj: '2026-05-04 09:30', time: '2026-04-30' })
})

// "0" in `tempsfcz` settles it before the other fields are looked at. Progress counts only while
// `tempsfyx` is "0", so the last case gives nothing although its text says that it is completed.
test.each([
  [{ tempsfcz: '0', tempsfyx: '0', temphtjd: '已完成' }, 'none'],
  [{ tempsfcz: '1', tempsfyx: '0', temphtjd: '已完成' }, 'signed'],
  [{ tempsfcz: '1', tempsfyx: '0', temphtjd: '待签署' }, 'open'],
  [{ tempsfcz: '1', tempsfyx: '1', temphtjd: '已完成' }, undefined],
])('the electronic signature of %o is %s', (deal, state) => {
  expect(signatureOf(deal as Deal)).toBe(state)
})

test('deals are found by type and by who entered them, with three totals, and a signed contract opens', async () => {
  // Only watched, not replaced: one call means that the contract has been fetched and turned into
  // a file once.
  const saved = vi.spyOn(URL, 'createObjectURL')
  const { company, asked } = await open('CjglList', { as: '陈国栋' })
  await see(`登记 ${today} 09:40`)
  expect(asked('GetCjglListFv')[0]).toEqual({
    lj: company.conn,
    ...{ strBmlx: 'cj', strBmbh: '', strYgbh: '', strRqlx: '', strKssj: today, strJssj: today },
    ...{ strHtlx: '', strHtzt: '', strSkzk: '', strDzq: '', strGjz: '', strGjzlx: 'khmc' },
    ...{ PageNo: '1', PageSize: '10' },
  })
  await tap('下载合同 /uploads/files/买卖合同.pdf')
  await expect.poll(() => saved.mock.calls).toHaveLength(1)

  await tap('合同类型')
  await tap('新房包销合...')
  const found = company.deals.filter(({ htlx }) => htlx === '新房包销合同')
  const sum = (amount: (deal: (typeof found)[number]) => number) =>
    found.reduce((total, deal) => total + amount(deal), 0)
  const [whole, received] = [sum(({ htje }) => htje), sum(({ fysk }) => fysk)]
  // The outstanding amount isn't summed from its own field but expected as the difference, so the
  // three totals must agree with each other.
  await expect
    .poll(visibleText)
    .toContain(`共${found.length}条记录,合同金额:${whole}元已收款:${received}元,未收款:${whole - received}元`)
  await tap('员工')
  await tap('登记人')
  await tap('销售中心')
  await tap('郑晓燕')
  await see('暂无数据')
  // Choosing "登记人" changes whose department and number are compared: "dj" takes the place of "cj".
  expect(asked('GetCjglListFv').at(-1)).toMatchObject({ strBmlx: 'dj', strBmbh: '2', strYgbh: '111' })
})

test.each([
  ['SkglSubList', 'GetSkglListByBdlbFv', '收款管理'],
  ['FkglSubList', 'GetFkglListByBdlbFv', '付款管理'],
])('%s shows the entries of one record, to be read only', async (list, operation, title) => {
  const query = { strBdlb: '14', strBdbh: '301', strBdmc: '房源' }
  const { asked, company } = await open(list, { query })
  // Whether an entry is approved is still shown; only the buttons that would change it are absent.
  await expect.poll(() => page().queryAllByText(/^[已未]审核$/).length).toBeGreaterThan(5)
  await see(title)
  expect(page().queryByRole('button', { name: /审核/ })).toBeNull()
  // The name in `strBdmc` isn't sent, and neither are any filters.
  const fields = { lj: company.conn, strBdlb: '14', strBdbh: '301', PageNo: '1', PageSize: '10' }
  expect(asked(operation)).toEqual([fields])
})

test('without the right to see them, the reason stands in the place of the rows', async () => {
  const refuse = (company: Company) =>
    company.rights.push({ ygid: '102', mkmc: '收款管理', qxmc: '查看', fw: '无' })
  await open('SkglSubList', { query: { strBdlb: '6', strBdbh: '201' }, prepare: refuse })
  await see('没有查看权限')
  await open('SkglList', { prepare: refuse })
  await see('暂无权限')
})
