/*
 * Drives the deals list, the companies list, the city page and the statistics page in a simulated
 * app with demo data behind it, and checks both what is shown and which fields were sent. Before
 * each test a fake geolocation is installed that reads the shared `phone` when it is asked, so a
 * test that changes `phone` does so before `openApp`. `tabs` and `sends` then compare the labels
 * and the latest request with what `useNearby` should have made of the taps. Tables of cases check
 * the price, deal and month helpers directly, without the app.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { found, gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import { customPrice, dealRow, unitPrice } from './deals'
import { monthsBetween } from './statistics'

const folder = '/packageD/pages/Qrsz'
const [deals, companies] = [`${folder}/FjCjList/FjCjList`, `${folder}/FjLbList/FjLbList`]

/** Where the phone is, how it refuses to say so (1 forbidden), or nothing: it never answers. */
let phone: { latitude: number; longitude: number } | { code: number } | undefined
/**
 * The success callback of the latest position request, kept so that a test can answer after the
 * list has stopped waiting.
 */
let answerLate: (position: object) => void
beforeEach(() => {
  phone = { latitude: 30.2825, longitude: 120.1205 }
  const getCurrentPosition = vi.fn((found: (position: object) => void, failed: (error: object) => void) => {
    answerLate = found
    // `phone` is tested first because `in` throws on undefined; without a phone neither callback
    // runs and the request stays open.
    if (phone) 'code' in phone ? failed(phone) : found({ coords: phone })
  })
  // `configurable` lets the next test define the property again, which would otherwise throw.
  Object.defineProperty(navigator, 'geolocation', { configurable: true, value: { getCurrentPosition } })
})

const tabs = () =>
  page()
    .getAllByRole('tab')
    .map(({ textContent }) => textContent)
/** Waits until the list has been asked for with these fields. */
const sends = (
  asked: (operation: string) => Record<string, string>[],
  fields: object,
  operation = 'GetFjcjListFv',
) => vi.waitFor(() => expect(asked(operation).at(-1)).toMatchObject(fields))

test('the first list holds what lies around the phone, in the usual radius', async () => {
  const { asked } = await openApp({ at: deals })
  await see(/^共\d{2,}条记录/)
  expect(tabs()).toEqual(['3公里', '户型', '总价', '更多'])
  // Comparing the whole array proves that one request went out, not an early one without radius or
  // position. The coordinates differ from the phone's because `usePosition` converts WGS84 to
  // GCJ02.
  expect(asked('GetFjcjListFv')).toEqual([
    {
      lj: expect.anything(),
      ...{ strHx: '', strZj: '', strMj: '', strSj: '', strGjz: '', strQx: '', strPq: '' },
      ...{ strJl: '3000', strCity: '杭州市', PageNo: '1', PageSize: '10' },
      strLatitude: expect.stringMatching(/^30\.280/),
      strLongitude: expect.stringMatching(/^120\.125/),
    },
  ])
  expect(visibleText()).toMatch(/翠湖花园西湖区 翠苑 \d室2厅300-350万30000-35000元\/平100㎡距离\d+m成交日期:/)
})

// A refusal ends the wait at once, hence 0 ms; silence ends it only after the 5000 ms of
// `patience`.
test.each([
  ['refuses to say where it is', { code: 1 }, 0],
  ['never says where it is', undefined, 5000],
])('the list comes without distances when the phone %s', async (_, answer, ms) => {
  phone = answer
  const { asked } = await openApp({ at: deals })
  await pass(ms)
  await see(/^共\d{2,}条记录/)
  await sends(asked, { strLatitude: '', strLongitude: '', strCity: '杭州市', strJl: '3000' })
  expect(visibleText()).not.toContain('距离')
})

test('a position that comes late brings the distances', async () => {
  phone = undefined
  const { asked } = await openApp({ at: deals })
  // Now `givenUp` has won the race and set `late`, without which the answer below would be stored
  // but not reload the list.
  await pass(5000)
  await see(/^共\d{2,}条记录/)
  answerLate({ coords: { latitude: 30.2825, longitude: 120.1205 } })
  await expect.poll(visibleText).toContain('距离')
  await sends(asked, { strLatitude: expect.stringMatching(/^30\.280/), PageNo: '1' })
})

test('a district and an area are sent beside the radius; another city begins without them', async () => {
  const { asked } = await openApp({ at: deals })
  const { textContent: nearby } = await page().findByText(/^共\d{2,}条/)
  await tap('3公里')
  await tap('区域')
  await tap('西湖区')
  await tap('文新')
  // The old count would also match the next pattern, so it has to disappear before the filtered
  // list can be awaited.
  await gone(nearby!)
  await see(/^共\d+条/)
  await sends(asked, { strJl: '3000', strQx: '西湖区', strPq: '文新' })
  expect(tabs()[0]).toBe('西湖区,文新')

  await tap('杭州市')
  await tap('浙江省')
  await tap('宁波市')
  await sends(asked, { strCity: '宁波市', strQx: '', strPq: '' })
  // The label "西湖区,文新" starts with the district sent, so the return from the city page resets it.
  // In the mode "区域" only districts are loaded anew, and no usual radius renames the tab.
  expect(tabs()[0]).toBe('位置')
  await tap('位置')
  await tap('江北区')
  await see('孔浦')
  // Districts and areas both offer "全部"; the areas come last. Choosing it there keeps the district
  // and empties `strPq`.
  page().getAllByText('全部').at(-1)!.click()
  await sends(asked, { strQx: '江北区', strPq: '' })
  expect(tabs()[0]).toBe('江北区')
})

test('a district that is chosen before the radii have come keeps its name on the tab', async () => {
  const { asked } = await openApp({
    at: companies,
    // The delay keeps `loadOptions` waiting for the radii while a district is chosen.
    prepare: demo => demo.interrupt('GetFjcjQxPqCityListFv', { delay: 500 }),
  })
  await see('杭州市')
  await tap('位置')
  await tap('区域')
  await tap('西湖区')
  await pass(500)
  // The late radii still set `strJl` to 3000, but the label has changed from "位置" meanwhile, so
  // `chooseRadius` leaves the tab alone.
  await sends(asked, { strJl: '3000', strQx: '西湖区' }, 'GetFjlbListFv')
  expect(tabs()[0]).toBe('西湖区')
})

test('back in "附近" the usual radius counts again, from the next load on', async () => {
  const { asked } = await openApp({ at: deals })
  await see(/^共\d{2,}条/)
  await tap('3公里')
  await tap('1公里')
  await sends(asked, { strJl: '1000' })
  // Changing the mode loads options only, as `choose` returns false; this count shows that the
  // list is not asked for along with them.
  const asks = asked('GetFjcjListFv').length
  await tap('1公里')
  await tap('区域')
  await see('西湖区')
  await tap('附近')
  await see('5公里')
  expect(tabs()[0]).toBe('3公里')
  expect(asked('GetFjcjListFv')).toHaveLength(asks)
  // The radius "全部" has an empty value and is shown on the tab as "附近".
  await tap('全部')
  await sends(asked, { strJl: '' })
  expect(tabs()[0]).toBe('附近')
})

test('without its options the list comes all the same, and the panel offers to load them again', async () => {
  const { demo } = await openApp({
    at: deals,
    prepare: demo => demo.interrupt('GetFjcjQxPqCityListFv', { drop: true }),
  })
  await see(/^共\d+条/)
  await tap('位置')
  await tap('重试')
  await see('5公里')
  // An interruption is used up by one request, as the first retry shows, so the districts need
  // their own.
  demo.interrupt('GetFjcjQxPqCityListFv', { drop: true })
  await tap('区域')
  await tap('重试')
  await see('西湖区')
})

test('prices are chosen by band or typed; what stands under "更多" waits for "确定"', async () => {
  const { asked } = await openApp({ at: deals })
  await see(/^共\d{2,}条/)
  await tap('总价')
  await tap('100-200万')
  await sends(asked, { strZj: '100-200' })

  await tap('100-200万')
  await type('最小', '200')
  // 200 to 150 is refused with a message; correcting the upper end alone is then enough.
  await type('最大', '150')
  await tap('确定')
  await see('最小值不能大于最大值！')
  await type('最大', '250')
  await tap('确定')
  await see('200-250万元')
  await sends(asked, { strZj: '200-250' })

  await tap('更多')
  // This choice stays unsent: the search below still goes out with an empty `strMj`.
  await tap('50-70平')
  await tap('更多')
  await type('请输入小区名称', '花园')
  await tap('搜索')
  await sends(asked, { strGjz: '花园', strMj: '' })
  await tap('更多')
  page().getAllByRole('button', { name: '确定' }).at(-1)!.click()
  await sends(asked, { strMj: '50-70' })
})

// An object is the value to send with its label, a string is the refusal. Open ends are filled in:
// "100" alone becomes 100-9999999999, "200" as the upper end becomes 0-200.
test.each<[string, string, unknown]>([
  ['', '', { strZj: '', label: '全部' }],
  ['100', '', { strZj: '100-9999999999', label: '100万元以上' }],
  ['', '200', { strZj: '0-200', label: '200万元以下' }],
  ['12.', '+20', { strZj: '12.-+20', label: '12.-+20万元' }],
  ['0.05', '1', { strZj: '0.05-1', label: '0.05-1万元' }],
  ['100', '100', '最小值不能大于最大值！'],
  ['1.5', '1.9', '最小值不能大于最大值！'],
  ...['05', '1.5x', '-3', '0.0'].map(
    typed => [typed, '9', '价格只能为整数或者小数'] as [string, string, unknown],
  ),
])('a price from "%s" to "%s"', (least, most, range) => expect(customPrice(least, most)).toEqual(range))

// Prices are in 万: 0.3 is 3000 yuan, over 89㎡ 33.7, so 33 cut and 34 rounded. Both ends of a range
// are converted; a missing or zero area, or a price that is no number, gives "0".
test.each([
  ['0.3', '89', '33', '34'],
  ['1', '32', '312', '313'],
  ['3-3.5', '100', '300-350', '300-350'],
  ['50.16', '50', '10032', '10032'],
  ['300', '0.00', '0', '0'],
  ['300', '', '0', '0'],
  ['', '89', '0', '0'],
  ['面议', '89', '0', '0'],
])('%s万 for %s㎡ comes to %s or, rounded, %s', (price, area, cut, rounded) => {
  expect(unitPrice(price, area, Math.floor)).toBe(cut)
  expect(unitPrice(price, area, Math.round)).toBe(rounded)
})

// Up to 1000 metres the distance stays in metres, while 1500 becomes 1.50km. Missing fields give
// empty texts, not labels without a value.
test.each([
  [{ dis: '1000' }, { distance: '距离1000m' }],
  [{ dis: '1500' }, { distance: '距离1.50km' }],
  [{}, { distance: '', place: '', date: '' }],
  [{ qx: '西湖区', js: '3', jt: '2' }, { place: '西湖区 3室2厅' }],
])('a deal with %o shows %o', (deal, shown) =>
  expect(dealRow({ id: '1', ...deal }, Math.floor)).toMatchObject(shown),
)

test('the history of a deal rounds its prices', async () => {
  const { company, asked } = await openApp({ at: deals })
  await tap('查看历史成交')
  const history = company.marketDeals.filter(({ xqmc }) => xqmc === '翠湖花园')
  await see(found(history))
  expect(opened()).toEqual(['FjLsCjList', { strXqid: history[0]!.id, strXqmc: '翠湖花园' }])
  await sends(
    asked,
    { strXqid: history[0]!.id, strLatitude: expect.stringMatching(/^30/) },
    'GetFjLscjListFv',
  )
})

test('the phone of a company shows when asked for, and is hidden again by the next load', async () => {
  const { asked } = await openApp({
    at: companies,
    prepare: ({ companies: [company] }) => {
      // A name of four characters and a full number are needed to see the name cut after three and
      // the number masked.
      Object.assign(company.localCompanies[0]!, { fddbr: '欧阳文博', dh: '13905711001' })
    },
  })
  await see('139****1001')
  expect(visibleText()).toContain('法人:欧阳文...')
  // Companies know no areas, so `useNearby` leaves the field out altogether instead of sending it
  // empty.
  expect(asked('GetFjlbListFv')[0]).not.toHaveProperty('strPq')
  await tap('查看电话')
  await see('13905711001')

  await tap('所处行业')
  await tap('信息技术服务')
  await see('信息技术...')
  await sends(asked, { strSchy: '信息技术服务' }, 'GetFjlbListFv')
  await tap('信息技术...')
  await tap('全部')
  await see('139****1001')
  expect(tabs()[1]).toBe('全部')
})

test('a city is chosen in its province, or none where none is known', async () => {
  // The list lies below the city page, so that going back has somewhere to lead.
  await openApp({ above: deals, at: `${folder}/SetCity/SetCity` })
  await tap('青海省')
  await see('暂无城市数据！')
  page().getByLabelText('返回').click()
  await see(/^共\d{2,}条/)
  expect(tabs()[0]).toBe('3公里')
})

// Days don't count and both end months do: 2025-12 to 2026-03 gives 4. Text that is no date
// becomes NaN, for which the loop never runs.
test.each([
  ['2026-01-01', '2026-06-01', 6],
  ['2026-01-15', '2026-06-01', 6],
  ['2025-12-31T00:00:00', '2026/3/1', 4],
  ['2025-11', '2026-02', 4],
  ['2026-03-30', '2026-03-02', 1],
  ['2026-04-01', '2026-03-02', 0],
  ['', '暂无', 0],
])('from %s to %s there are %i months', (first, last, count) =>
  expect(monthsBetween(first, last)).toHaveLength(count),
)

test('the statistics say what failed, and load it again by itself', async () => {
  const { company } = await openApp({ as: '王敏', at: deals })
  const { id } = company.marketDeals.find(({ xqmc }) => xqmc === '翠湖花园')!
  const query = { strCjid: id, strXqmc: '翠湖花园', strCs: '杭州市' }
  await openApp({
    at: '/packageE/pages/FangChan/Cjsj_Xq/Cjsj_Xq',
    query,
    prepare(demo) {
      // This reply has a success code but no `value2`, so `GetFjcjHqFv` returns no chart and the
      // page must offer a retry all the same.
      demo.interrupt('GetFjcjHqFv', { refuse: { code: '1000' } })
      demo.interrupt('GetFjcjXqFv', { refuse: { code: '0003', message: '没有数据' } })
    },
  })
  await see(/没有数据/)
  await tap('重试')
  await see('翠湖花园房价走势')
  await see('挂牌均价')
  // The first retry brought the chart alone; the summary failed separately and needs its own.
  await tap('重试')
  await see('最高成交单价')
  await see('单价区间分布')
  expect(visibleText()).toContain('2居室')
})
