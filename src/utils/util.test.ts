/*
 * Runs the helpers for times, lists, names and marked-up texts on small inputs and compares the
 * text they give. Tests that depend on the present first set a fake clock, which is installed
 * before each test and dropped after it. The cases for markup matter most: they mark the border
 * between a tag to remove and a "<" that somebody typed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { now, readTime } from './dates'
import * as util from './util'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('getTime', () => {
  const now = new Date(2024, 2, 5, 8, 9, 7)
  vi.setSystemTime(now)
  expect(util.getTime(0)).toBe(now.toISOString().replace('.000', ''))
  expect(([1, 2, 3, 4, 5] as const).map(util.getTime)).toEqual([
    '2024-03-05',
    '2024年3月5日',
    '2024-03-05 08:09:07',
    '2024-3-5',
    '2024-03-05 08:09:07',
  ])
  // Mode 3 drops the milliseconds; the two are equal because the time set above has none.
  expect(readTime(util.getTime(3))).toEqual(now)
})

test.each(['Asia/Shanghai', 'America/New_York', 'Pacific/Auckland', 'UTC'])(
  'the present in %s is that of the service',
  zone => {
    vi.stubEnv('TZ', zone)
    // 16:08 UTC is 00:08 of the next day at UTC+8. So the service already has 1 March and its
    // yesterday is the leap day, whatever zone the device is in, while mode 0 stays in UTC.
    vi.setSystemTime('2024-02-29T16:08:09.123Z')
    expect(util.getTime()).toBe('2024-03-01 00:08:09')
    expect(util.getTime(0)).toBe('2024-02-29T16:08:09Z')
    expect(util.getYesdayToday(1)).toBe('2024-2-29')
    expect(now()).toEqual(readTime('2024-03-01T00:08:09.123'))
  },
)

test('days around today cross the end of a month', () => {
  vi.setSystemTime(new Date(2024, 1, 28, 23, 59))
  // February 2024 has 29 days: 28 + 6 = 34 becomes 5 March.
  expect(util.fun_date(6)).toBe('2024-3-5')
  vi.setSystemTime(new Date(2024, 2, 1))
  expect(([1, 2, 3] as const).map(util.getYesdayToday)).toEqual(['2024-2-29', '2024-3-1', '2024-3-2'])
})

test('GetTimeStr', () => {
  const time = '2024-03-05T08:09:10.123'
  expect(util.GetTimeStr(time, 2, 16)).toBe('24-03-05 08:09')
  expect(util.GetTimeStr(time, 5, 16)).toBe('03-05 08:09')
  expect(util.GetTimeStr('2024-03-05', 0, 16)).toBe('2024-03-05')
  // The hour has one digit here, so the text ends before position 23; slice then takes what there
  // is.
  expect(util.GetTimeStr('2024-03-05T9:10:00.122', 0, 23)).toBe('2024-03-05 9:10:00.122')
  expect(util.GetTimeStr(null, 0, 16)).toBe('')
})

// 97200 seconds give 27 hours, which don't wrap into days. A date alone counts as its midnight.
// Equal, reversed and unreadable times all fail the test for a positive difference and give the
// empty text.
test.each([
  ['2024-03-05T08:00:00', '2024-03-06T11:00:00', '27:00:00'],
  ['2024-03-05T08:00:00', '2024/03/05 08:01:09', '00:01:09'],
  ['2024-03-05', '2024-03-05T00:00:30', '00:00:30'],
  ['2024-03-01', '2024-03-06', '120:00:00'],
  ['2024-03-05T08:00:00', '2024-03-05T08:00:00', ''],
  ['2024-03-05T08:00:00', '2024-03-05T07:00:00', ''],
  ['', '2024-03-05T07:00:00', ''],
])('TimeDifference from %s to %s', (start, end, difference) =>
  expect(util.TimeDifference(start, end)).toBe(difference),
)

// "2024-3-9" would sort after "2024-03-10" as text, so the days must be compared as dates. The
// same day is not before itself, and an unreadable date on either side gives the second answer.
test.each([
  ['2024-03-05', '2024-03-06', '已过期', '1'],
  ['2024-3-9', '2024-03-10', '已过期', '1'],
  ['2024-03-05', '2024-03-05', '待处理', '0'],
  ['2024-03-06', '2024-03-05', '待处理', '0'],
  ['暂无', '2024-03-05', '待处理', '0'],
  ['2024-03-05', '', '待处理', '0'],
])('%s before %s: %s', (a, b, state, flag) => {
  expect(util.TimeDifference2(a, b)).toBe(state)
  expect(util.TimeDifference3(a, b)).toBe(flag)
})

test('getWeek', () => {
  expect(['2024-03-03', '2024-3-4', '2024-03-09T23:59:59', '暂无'].map(util.getWeek)).toEqual([
    '星期天',
    '星期一',
    '星期六',
    '',
  ])
})

// Units before the first that reaches 1 are left out, but zeros after it stay. 93784.9 is 86400 +
// 2 × 3600 + 3 × 60 + 4.9, and the fraction is cut off, not rounded.
test.each([
  [0, '0秒'],
  [125, '2分5秒'],
  [3600, '1小时0分0秒'],
  [86400, '1天0小时0分0秒'],
  [93784.9, '1天2小时3分4秒'],
])('%s seconds last %s', (seconds, text) => expect(util.getDuration(seconds)).toBe(text))

test('joined lists', () => {
  // Just one separator goes from the end, so an empty last value keeps its place.
  expect(util.GetStrData('甲;乙;;')).toBe('甲;乙;')
  expect(util.GetStrData('甲;乙')).toBe('甲;乙')
  expect(util.GetStrDataZH('甲,乙,,')).toBe('甲,乙,')
  expect(util.GetStrDataTH('甲;乙;')).toBe('甲,乙,')
  expect(util.GetStrDataFd('甲,乙,')).toBe('甲;乙;')
  expect(util.countCharacter('一\n二\n\n三', '\n')).toBe(3)
  expect(util.countCharacter('一', '\n')).toBe(0)
})

test('a number, or nothing, is read as the text it stands for', () => {
  expect(util.GetTimeStr(20240305, 0, 4)).toBe('2024')
  // More than 5 characters, so 5 - 1 = 4 are kept before the dots.
  expect(util.cut(1234567, 5)).toBe('1234...')
  expect(util.getPhoneStr(13800001234)).toBe('138*******4')
  // Only null and undefined become empty; 0 is a text of its own.
  expect([util.cut(null, 5), util.GetStrData(undefined), util.delHtmlTag(0)]).toEqual(['', '', '0'])
})

test('getFileExtension', () => {
  // The spy keeps the console quiet and counts: a name without an ending is a normal answer, a
  // missing name is worth a warning.
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  expect(['合同.v2.PDF', '合同', '合同.'].map(util.getFileExtension)).toEqual(['PDF', '', ''])
  expect(warn).not.toHaveBeenCalled()
  expect(['', undefined].map(util.getFileExtension)).toEqual(['', ''])
  expect(warn).toHaveBeenCalledTimes(2)
})

test('getPhoneStr never shows a short number', () => {
  expect(util.getPhoneStr('13800001234')).toBe('138*******4')
  // Seven characters are still hidden whole, as four of them would otherwise show.
  expect(util.getPhoneStr('8765432')).toBe('*******')
})

test('cleanText', () => {
  const texts = [null, undefined, '暂无', '编号为空', '对象已删除', '暂无电梯', '一\r\n二\r\n']
  expect(texts.map(util.cleanText)).toEqual(['', '', '', '', '', '暂无电梯', '一\n二\n'])
})

// Members are dropped only when they equal one of the phrases exactly, so 0 stays and so does a
// longer text that begins with one.
test('given', () =>
  expect(util.given({ id: 0, bz: '暂无', gldxnr: '对象已删除', bt: '暂无电梯' })).toEqual({
    id: 0,
    bt: '暂无电梯',
  }))

// An escaped pair such as "&lt;b&gt;" goes as a whole when it would spell a tag. Otherwise its
// words stay and just the two entities are removed, as in the sixth row.
test.each([
  ['<p class="a">南北&nbsp;通透</p>\r\n', '南北通透'],
  ['<img\n src="a.png">3 rooms<br/>', '3rooms'],
  ['&lt;b&gt;急售&lt;/b&gt; &#8226;&quot;满五&quot;', '急售满五'],
  ['首付<30万, 月供>5千<o:p></o:p><!-- 1 -->', '首付<30万,月供>5千'],
  ['利率<LPR的可以做，月供>5千<br>打<b class="a">138</b>', '利率<LPR的可以做，月供>5千打138'],
  ['<p>利率&lt;LPR的可以做，月供&gt;5千</p>', '利率LPR的可以做，月供5千'],
  ['利率<LPR 5年期>的<p _msttexthash="1">可以做</p>', '利率<LPR5年期>的可以做'],
  [null, ''],
])('the excerpt of %j', (html, excerpt) => expect(util.delHtmlTag(html)).toBe(excerpt))

test.each([
  ['89 120\n平都可以', '89 120 平都可以'],
  ['<p>优点&nbsp;和<b>缺点</b></p>\r\n&lt;br&gt;&quot;售价&quot;', '优点 和缺点 售价'],
  ['面积>100，总价<300万', '面积>100，总价<300万'],
  [' \n', ''],
])('%j on one line', (html, line) => expect(util.onOneLine(html)).toBe(line))

// Tags are removed before entities are decoded, so an escaped "<b>" survives as text. A closing
// tag takes the line feed after it along, which makes one break of the two.
test.each([
  ['<p class="a">南北&nbsp;通透</p>\r\n<p>3 rooms</p>', '南北 通透\n3 rooms'],
  ['一<br>二<BR/>三', '一\n二\n三'],
  ['单价<5万, 面积>90平\r\n下周再约', '单价<5万, 面积>90平\n下周再约'],
  ['a<b 但是 c>d, A&amp;B &lt;b&gt;', 'a<b 但是 c>d, A&B <b>'],
  ['暂无', ''],
])('what %j says', (html, text) => expect(util.plainText(html)).toBe(text))

// A code without its closing bracket and a name that isn't in the list both stay as typed.
test('GetEmoji puts a picture in the place of every known code', () => {
  const picture = (name: string) =>
    `<img src="https://a.cn/fvxcxtp/emoji/${name}.png" width="20" height="20">`
  expect(util.GetEmoji('[强]好[OK][强] [强 [地铁站]', 'https://a.cn')).toBe(
    `${picture('强')}好${picture('OK')}${picture('强')} [强 [地铁站]`,
  )
})
