/*
 * Runs the pickers as pages of the whole app against a demo service and checks what the user sees
 * and what reaches the opener. A test opens a page with the query that an opener would send, may
 * have the demo delay, drop, refuse or replace the answer to one operation, and then taps and
 * types. What was handed back is read from `stack[0].fields` and from the form rows in
 * `globalData.LrList2`, which the tests that need rows fill themselves.
 */
import { waitFor } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { type FormRow } from '@/designs/configured-form/formRows'
import { openPage, relaunch, stack } from '@/framework/pages'
import { globalData } from '@/globalData'
import { resumeSession } from '@/service/session'
import { gone, openApp, page, pass, see, tap, type, visibleText } from '@/testing/app'

const address = (name: string) => `/pages/SelectList/${name}/${name}`

/**
 * Page, the operation that it asks, and its query.
 */
const several = [
  ['DuoXList', 'GetWycsByCsmc', { strsmc: '跟进方式', strXzValue: '微信' }],
  ['SfcsqxpqDList', 'GetSfxxFv_V1', { strLx: 1, strSf: '浙江省' }],
  ['QxPqDSelect', 'GetQxpqDoubleFv', { strLx: 1, strCs: '杭州市', strXzValue: '西湖区;' }],
  ['BmygSelect', 'GetListBmygFv', { bmyglx: 4, strYgbhxx: '105;' }],
] as const
/**
 * How the test's title puts it, what the demo does to the answer, and the text that the user then
 * sees.
 */
const outcomes = [
  ['is under way', { delay: 5000 }, '加载中...'],
  ['got no answer', { drop: true }, '重试'],
  ['was refused', { refuse: { code: '0003', message: '登录信息已失效' } }, '登录信息已失效'],
  ['found nothing', { refuse: { code: '1000' } }, /暂无数据/],
] as const

// Each of the 4 pickers meets each of the 4 outcomes, which makes 16 cases.
test.each(several.flatMap(picker => outcomes.map(outcome => [...picker, ...outcome] as const)))(
  '%s keeps the value while %s %o %s',
  async (name, operation, query, _, how, text) => {
    await openApp({
      above: '/pages/about/about',
      at: address(name),
      query: { ...query, strYmlx: 'znjladd', preid: 0 },
      prepare(demo) {
        demo.interrupt(operation, how)
        globalData.LrList2 = [{ khvalue: '微信' } as FormRow]
      },
    })
    await see(text)
    await tap('确定')
    // Confirming went back to the opener although there was no list to choose from; it was told
    // nothing, and the row still has its value.
    expect(stack).toHaveLength(1)
    expect(stack[0]!.fields).toEqual({})
    expect(globalData.LrList2[0]!.khvalue).toBe('微信')
  },
)

test.each([
  ['DanXList', { strsmc: '跟进方式' }, 'GetWycsByCsmcFv', '微信'],
  ['BmygSelect', { bmyglx: 3 }, 'GetListQyygbmbFv', '翠苑店'],
  ['XqSelect', {}, 'GetQxPqXqFv', '西湖区'],
  ['KhxxSelect', {}, 'GetKhxxByKhlxztFv', /李建国/],
  ['ZnjlGlSelect', { glbdid: 33 }, 'GetznjlGldxBdidFv', /翠湖花园/],
])('%s %o can be asked again after a lost connection', async (name, query, operation, row) => {
  // The type of `demo` is taken from the `prepare` option of `openApp`, because the function is
  // written apart from that call.
  const prepare = (demo: Parameters<NonNullable<Parameters<typeof openApp>[0]>['prepare'] & object>[0]) =>
    demo.interrupt(operation, { drop: true })
  await openApp({ at: address(name), query, prepare })
  await tap('重试')
  await see(row)
})

// Level 3 needs the two above it. With the province given only the city is missing, while for a
// room both building and unit are.
test('a lower level is not offered before the upper ones are chosen', async () => {
  const { demo } = await openApp({ at: address('SfcsqxpqList'), query: { strLx: 3, strSf: '浙江省' } })
  await see('请先选择城市!')
  relaunch(address('DzDyFhSelect'), { strLx: 3, strXqmc: '文澜府' })
  await see('请先选择栋座、单元!')
  relaunch(address('QxPqDSelect'), { strLx: 2 })
  await see('请先选择区县信息！')
  await pass(5000)
  await see('请先选择区县信息！')
  // Apart from the login nothing was asked, so the request to the user can't be overwritten by a
  // late answer.
  expect(demo.calls.map(({ operation }) => operation)).toEqual(['Login_MiniProgrameAppFv'])
})

test('only the latest search counts, whenever its answer arrives', async () => {
  const { demo } = await openApp({ at: address('XqDSelect') })
  // Holds back the answer for "花园", so that the one for "雅" overtakes it.
  demo.interrupt('GetQxPqXqFv', { delay: 300 })
  await type('搜索小区名称', '花园')
  await type('搜索小区名称', '雅')
  await see('文三雅居')
  // Longer than the delay of 300 ms: the late answer has had its time to arrive before the list is
  // checked.
  await pass(500)
  expect(visibleText()).not.toContain('翠湖花园')
})

test.each([
  ['records', 'ZnjlSelect', { bdid: 31 }, true],
  ['customers', 'KhxxSelect', {}, false],
  ['several customers', 'KhxxDSelect', {}, false],
  ['estates, of which one is chosen', 'XqSelect', {}, false],
])('the keyboard’s key searches %s: %s', async (_, picker, query, searches) => {
  await openApp({ at: address(picker), query })
  const keyword = await waitFor(() => page().getByLabelText('关键字'))
  const enter = new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, cancelable: true })
  // `dispatchEvent` returns false once a listener has called `preventDefault`, which works only on
  // a cancelable event. True therefore means that the page left the key its default action.
  expect(keyword.dispatchEvent(enter)).toBe(searches)
})

test('an estate found by name does not move into the area that was tapped before', async () => {
  const { demo } = await openApp({
    above: '/pages/about/about',
    at: address('XqSelect'),
    query: { strYmlx: 'znjladd' },
  })
  await tap('西湖区')
  await tap('翠苑')
  await see('翠湖花园')
  // The estate brings its own district, other than the tapped 西湖区, and "暂无" for its area, which
  // has to reach the opener as an empty text.
  const value = [{ lpmc: '云上居', wydz: '江边路1号', qx: '滨江区', pq: '暂无' }]
  demo.interrupt('GetQxPqXqFv', { body: JSON.stringify({ returnModel: { code: '1000', value } }) })
  await type('搜索小区名称', '云上')
  await see('滨江区')
  await tap('云上居')
  await tap('确定')
  expect(stack[0]!.fields).toMatchObject({ strXqmc: '云上居', strQx: '滨江区', strPq: '' })
})

test('who confirms no role at all learns why the picker stays', async () => {
  const query = { strsmc: '权限', strXzValue: '店长' }
  await openApp({ above: '/pages/about/about', at: '/packageA/pages/DxcdList/DxcdList', query })
  // 店长 came as chosen in the query, so this tap removes the only choice.
  await tap('店长')
  await tap('确定')
  await see('请先选择信息,再确定返回!')
  expect(stack).toHaveLength(2)
})

/** What a form that looks for duplicates sends along. */
const duplicates = {
  strYmlx: 'znjladdCc',
  bdid: 31,
  mkmc: '房源',
  strSfcc: 1,
  strBdbh: '999',
  strGjzlx: '小区名称,@,房号,@,',
  strGjz: '翠湖花园,@,1202,@,',
}
/**
 * What the service gets: ",@," stays between the entries, but the one at the end of each list is
 * gone.
 */
const joined = { strGjzlx: '小区名称,@,房号', strGjz: '翠湖花园,@,1202', strBdbh: '999' }

test('a check for duplicates keeps its conditions until the user searches for something else', async () => {
  const app = await openApp({ at: address('ZnjlSelect'), query: duplicates })
  const asked = () => app.asked('GetznjlSelectlistFv_V2')
  await see(/翠湖花园/)
  await see('判重条件: 小区名称(翠湖花园) 房号(1202)')

  await tap('审核状态')
  await tap('审核中')
  await see('暂无重复数据')
  // Exactly two questions: the status filter adds `strShzt` and leaves the conditions as they
  // were.
  expect(asked()).toEqual([
    expect.objectContaining(joined),
    expect.objectContaining({ ...joined, strShzt: '0' }),
  ])

  // A click in the same millisecond in which the button appeared would not count.
  await pass(50)
  await tap('搜索')
  await gone(/判重条件/)
  // The user's search puts one field and one word in place of the joined lists, yet the status
  // chosen before stays.
  await vi.waitFor(() =>
    expect(asked().at(-1)).toMatchObject({ strGjzlx: '小区名称', strGjz: '翠湖花园', strShzt: '0' }),
  )
})

// Each refusal shows a text of its own instead of "暂无重复数据", which would tell the user that the
// check had been made.
test.each([
  ['1001', '暂无权限'],
  ['0009', '操作失败,请重新操作'],
])('a check that was refused with %s does not claim that there are no duplicates', async (code, text) => {
  await openApp({
    at: address('ZnjlSelect'),
    query: duplicates,
    prepare: demo => demo.interrupt('GetznjlSelectlistFv_V2', { refuse: { code } }),
  })
  await see(text)
})

test('a linked record leaves no former id behind under a text that it changes', async () => {
  await openApp({ above: '/pages/about/about' })
  const row = (zdmc: string, khvalue: string) =>
    ({ zdmc, khvalue, gldxid: '7', valuefloatint: '7' }) as FormRow
  // All three rows start in one list, and `preid` 2 opens the picker for the last. The estate's
  // text changes, so its id 7 must go; the address stays the same and keeps it; the opened row
  // gets the id of the record.
  globalData.LrList2 = [row('小区名称', '旧小区'), row('地址', '翠苑路8号'), row('房源', '')]
  openPage(address('ZnjlSelect'), { strYmlx: 'znjladd', preid: 2, bdid: 31 })
  await tap(/翠湖花园/)
  expect(globalData.LrList2).toMatchObject([
    { khvalue: '翠湖花园', gldxid: '', valuefloatint: '' },
    { khvalue: '翠苑路8号', gldxid: '7', valuefloatint: '7' },
    { khvalue: '翠湖花园 6幢 1202', valuefloatint: '301' },
  ])
})

test('the people of another company are not found', async () => {
  await openApp({ at: '/pages/stafflist/stafflist' })
  await see('翠苑店')
  localStorage.setItem('dbid', '"10858"')
  resumeSession()
  // No answer can come from here on, so any employee still shown would be left over from the
  // former company. It has to be in place before the page opens again.
  vi.stubGlobal('fetch', () => new Promise(() => {}))
  relaunch('/pages/stafflist/stafflist')
  await gone('翠苑店')
  await type('搜索员工', '刘')
  await see('联系人(0)')
})

test('of 2,000 values only the first are drawn, and the chosen ones further down still count', async () => {
  await openApp({
    above: '/pages/about/about',
    at: address('DuoXList'),
    query: { strYmlx: 'znjladd', preid: 0, strsmc: '跟进方式', strXzValue: '值1999' },
    prepare({ companies }) {
      companies[0].valueLists['跟进方式'] = Array.from({ length: 2000 }, (_, i) => `值${i}`)
      globalData.LrList2 = [{ khvalue: '值1999' } as FormRow]
    },
  })
  await tap('值0')
  // The chosen 值1999 is thus not among the drawn buttons when the user confirms.
  expect(document.querySelectorAll('.options button').length).toBeLessThan(200)
  await tap('确定')
  // Joined in the order of the list, not in that of choosing: 值1999 was there first.
  expect(globalData.LrList2[0]!.khvalue).toBe('值0;值1999')
})
