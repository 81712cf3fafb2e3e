/*
 * Checks what customers see of a shared record, first in the helpers that turn its fields into
 * text and then in the page itself. The page is opened through `open` without a login, so company,
 * record and sharing employee come from the address alone. Cases override parts of that query,
 * above all `wzxqyxs`, which picks the kind of display, or prepare the demo's records and
 * interruptions before the page loads.
 */
import { expect, test } from 'vitest'
import { openApp, opened, page, pass, see, tap, visibleText } from '@/testing/app'
import { decodeEntities } from '@/utils/util'
import type { Demo } from '../../../../demo'
import { now } from '../../../../demo/dates'
import { entriesOf, floorOf, GetImgByName, roomsOf, summaryOf } from './flat'
import { headOf } from './shared'

const at = '/packageC/pages/Znbd/ZnjlDetailFx/ZnjlDetailFx'

/** Somebody without a login opens what 王敏 shares. */
const open = (query: object, prepare?: (demo: Demo) => void) =>
  openApp({
    as: '',
    at,
    query: {
      strJlid: '301',
      strBdid: '31',
      strBdmc: '房源',
      strDbid: '10021',
      strBmbh: '4',
      strYgbh: '101',
      ...query,
    },
    prepare,
  })

// Thirds are rounded up: of 18 floors 1 to 6 are low and 7 to 12 middle, of 10 floors 1 to 4 and 5
// to 7. A missing total becomes 0, which no floor fits, and a missing floor gives no text at all.
test.each([
  ['5', '18', '低层/18层'],
  ['6', '18', '低层/18层'],
  ['7', '18', '中层/18层'],
  ['13', '18', '高层/18层'],
  ['19', '18', '未知/18层'],
  ['4', '10', '低层/10层'],
  ['7', '10', '中层/10层'],
  ['1', '1', '低层/1层'],
  ['5', undefined, '未知/层'],
  [undefined, '18', undefined],
])('floor %s of %s is %s', (floor, floors, text) => {
  expect(floorOf({ 楼层: floor, 总层: floors })).toBe(text)
})

test('a flat is summed up by what is known of it', () => {
  expect(roomsOf({ 室: '', 厅: '2', 卫: '1' })).toBe('2厅1卫')
  expect(summaryOf({ 室: '3', 厅: '2', 卫: '1', 建筑面积: '89', 朝向: '南北' })).toBe('3室2厅1卫/89㎡/南北')
  expect(summaryOf({ 建筑面积: '89' })).toBe('89㎡')
  expect([' 空 调', '智能门锁'].map(GetImgByName)).toEqual(['pt_kongtiao', 'pt_chuang'])
  expect(entriesOf('近地铁;;学区房;')).toEqual(['近地铁', '学区房'])
})

test('the figures of a record stand in one text, of which parts may be missing', () => {
  const head = (message: string) => headOf({ znjlzdxx: { message } })
  // The parts are told by their place between the separators. The unit 万 is taken out of 300万 and
  // ㎡ out of 89㎡, so the figures stand alone.
  expect(head('A@@@@@B@@@@@300万@@@@@万@@@@@89㎡@@@@@3室2厅')).toEqual({
    title: 'A',
    heading: 'B',
    price: '300',
    unit: '万',
    area: '89',
    layout: '3室2厅',
  })
  expect(head('A')).toMatchObject({ title: 'A', heading: '', price: '' })
})

test('entities of a long text become characters, and never markup', () => {
  expect(decodeEntities('a&nbsp;&lt;b&gt; &#8226; <i>&unknown;</textarea>')).toBe(
    'a\u00a0<b> • <i>&unknown;</textarea>',
  )
})

test('a record shows its fields, pictures and files to people without a login', async () => {
  await open({}, ({ companies: [company] }) => {
    company.records[0]!.values['房源描述'] = '南北通透\r\n&lt;满五&gt;'
  })
  await see('翠湖花园 6幢 1202 四室两厅')
  // 带看 must follow the date at once, so a time of day left behind it would fail here.
  expect(visibleText()).toMatch(/委托日期\d{4}-\d\d-\d\d带看/)
  await see(/南北通透\s<满五>/)
  const picture = page().getByRole('button', { name: '图片1' }).querySelector('img')!
  expect(picture.src).toContain('/pictures/uploads/pics/small/')
  await see('附件')
  expect(page().getByLabelText('拨打电话')).toBeTruthy()
})

test('a colleague without number and photo can not be called', async () => {
  await open({ strYgbh: '116', wzxqyxs: '2' })
  await see('高峰')
  await see('296万')
  expect(page().queryByLabelText('拨打电话')).toBeNull()
})

test('a record that has gone says why, and a lost connection can be tried again', async () => {
  await open({ strJlid: '302' })
  await see('该信息已下架')
  await open({}, demo => demo.interrupt('GetZnjlXqFxListByIdFv_V1', { drop: true }))
  await see('网络请求失败，请重试')
  await tap('重试')
  await see('附件')
})

test('a record of which nothing is known says so', async () => {
  // A successful reply with an empty record, unlike the refusal and the lost connection above.
  const body = JSON.stringify({ returnModel: { code: '1000', value: {} } })
  await open({}, demo => demo.interrupt('GetZnjlXqFxListByIdFv_V1', { body }))
  await see('暂无数据')
  expect(document.querySelector('.detail-card')).toBeNull()
})

test('a visitor shares the record on, under the title that the service gives it', async () => {
  await open({ fhfxtitle: '旧标题', wzxqyxs: '1' })
  await see('附件')
  await tap('菜单')
  await see(/^链接已复制/)
  const [address, query] = (await navigator.clipboard.readText()).split('?')
  expect(address).toMatch(/#\/packageC\/pages\/Znbd\/ZnjlDetailFx\/ZnjlDetailFx$/)
  // Everything in the address is passed on except the old title, which gives way to the one in the
  // record's reply.
  expect(Object.fromEntries(new URLSearchParams(query))).toEqual({
    strJlid: '301',
    strBdid: '31',
    strBdmc: '房源',
    strDbid: '10021',
    strBmbh: '4',
    strYgbh: '101',
    fhfxtitle: '好房推荐 翠湖花园 6幢 1202 四室两厅',
    wzxqyxs: '1',
  })
})

test('the display type "4" is a web page, for which the service is not asked', async () => {
  const { demo } = await open({ wzxqyxs: '4' })
  const frame = await page().findByTitle<HTMLIFrameElement>('房源')
  expect(frame.src).toMatch(/znbd_fwbxq\.aspx\?webappper=webapp10021&jlid=301&ygid=101&sjs=\d+&ly=xcx#/)
  // The whole display is left to the frame, so no record is fetched.
  expect(demo.calls).toEqual([])
})

test('of two themes that are chosen quickly only the latter shows its pictures', async () => {
  const { demo } = await open({ wzxqyxs: '5' })
  await see('1/2')
  // Delays the first of the two replies by 300 ms, so it arrives after the second; the wait of 400
  // ms below lets it come in before the picture is checked.
  demo.interrupt('GetZnjlTpSpByIdKhFv', { delay: 300 })
  await tap('厨房')
  await tap('卫生间')
  await see('1/1')
  await pass(400)
  expect(page().getByRole('button', { name: '图片1' }).querySelector('img')!.src).toContain('flat-304')
  await tap('视频')
  await tap('查看视频')
  expect(opened()).toMatchObject([
    'ZnjlSpFx',
    { strJlid: '301', strTpurl: expect.stringMatching(/pictures$/) },
  ])
  await page().findByRole('button', { name: '视频4' })
})

test('flats of the same estate open without a contact, and were changed today or not', async () => {
  await open({ wzxqyxs: '6' }, ({ companies: [company] }) => {
    company.records[0]!.djsj = now()
    company.records.find(({ id }) => id === '309')!.xgsj = now()
  })
  await see('房屋配置')
  await see('5000元/月')
  // Being entered today is not enough for this mark; the neighbour opened below has it because its
  // `xgsj` is today.
  expect(page().queryByText('刚刚更新')).toBeNull()
  await see('王敏')
  await tap(/^文三雅居/)
  expect(opened()).toMatchObject(['ZnjlDetailFx', { strJlid: '309', strXqmc: '翠湖花园', sftxq: '1' }])
  await see('刚刚更新')
  expect(page().queryByText('王敏')).toBeNull()
})
