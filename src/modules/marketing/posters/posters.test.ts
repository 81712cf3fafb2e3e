/*
 * Follows the posters from the filters of the library to the download page and the poster about a
 * deal. The pages run in the app against demo data, where recorded calls and visible text are
 * checked. The drawing itself is called directly with a small context that notes what is drawn at
 * which height, so it needs no canvas.
 */
import { expect, test } from 'vitest'
import { found, gone, openApp, opened, see, tap, type, visibleText } from '@/testing/app'
import { drawGoodNews } from './posters'

const library = '/packageD/pages/Qrsz/MyHbList/MyHbList'

test('a chosen theme, category and order load the posters at once', async () => {
  const { company, asked } = await openApp({ at: library })
  await see(found(company.posters))
  await tap('主题')
  await tap('春节')
  await see(found(company.posters.filter(({ zt }) => zt === '春节')))
  await tap('分类')
  await tap('招聘')
  await see('暂无数据')
  await tap('排序')
  await tap('最热门排序')
  // The search box and the chosen theme share `strZt`: searching for nothing lifts 春节, while
  // category and order stay, as the last expected row shows.
  await type('请输入主题', '')
  await tap('搜索')
  await see('加入我们')
  const kinds = asked('GetHbListFv').map(({ strZt, strLx, strSort }) => [strZt, strLx, strSort])
  expect(kinds).toEqual([
    ['', '', ''],
    ['春节', '', ''],
    ['春节', '招聘', ''],
    ['春节', '招聘', 'sccs'],
    ['', '招聘', 'sccs'],
  ])
  expect(visibleText()).toContain('招聘')
})

test('a poster opens with its full address; one whose picture is lost says so and makes nothing', async () => {
  await openApp({ at: library })
  await type('请输入主题', '名人')
  await tap('搜索')
  // Waits until the unfiltered rows have left, or the tap below could meet the button of another
  // poster.
  await gone('元旦')
  await tap('下载')
  expect(opened()).toEqual([
    'DownHb',
    { strId: '9', strTplj: `${location.origin}/templates/vtkerp2013/hb/missing.jpg` },
  ])
  await see('背景图片加载失败')
  expect(visibleText()).not.toContain('生成海报')
  expect(visibleText()).not.toContain('王敏')
})

const deal = { khmc: '李建国', htje: '3680000', cjrmc: '王敏', cjrq: '2024-05-06T00:00:00' }
const code = new Image()

// Lines start at 335 and are 30 apart. Kind "2" has two, so the code stands at 335 + 60 = 395 and
// the closing line at 395 + 150 = 545, or at 395 itself without a code.
test.each([
  [{ ...deal, xblx: '2' }, code, { 李建国签约成交: 335, 金额: 365, code: 395, '王敏 2024-05-06': 545 }],
  [{ ...deal, xblx: '2' }, undefined, { 李建国签约成交: 335, 金额: 365, '王敏 2024-05-06': 395 }],
  [{ ...deal, xblx: '1', xbms: '旗开得胜' }, code, { 旗开得胜: 335, code: 365, 感谢信任: 515 }],
  [{ ...deal, xblx: '1' }, undefined, { 李建国签约成交: 335, 感谢信任: 365 }],
])('the lines of the good news follow one another: %o', (news, code, expected) => {
  const drawn: [unknown, number][] = []
  const context = {
    fillText: (text: string, _x: number, y: number) => drawn.push([text, y]),
    drawImage: (_image: unknown, _x: number, y: number) => drawn.push(['code', y]),
  }
  drawGoodNews(context as never, news, code)
  expect(drawn).toEqual([
    ['热烈祝贺', 300],
    ...Object.entries(expected).map(([text, y]) => [expect.stringContaining(text), y]),
  ])
})

test('without its deal there is no good news to share; loading it again brings it', async () => {
  await openApp({
    at: '/packageD/pages/Qrsz/GzqCkxb/GzqCkxb',
    query: { cjid: '402' },
    prepare(demo) {
      // 暂无 has to count as nothing; taken literally it would replace the line that ends in 签约成交!.
      demo.companies[0].goodNews.find(({ id }) => id === '402')!.xbms = '暂无'
      demo.interrupt('getGzqXbFv', { drop: true })
    },
  })
  await see('网络请求失败，请重试')
  expect(visibleText()).not.toContain('生成海报')
  await tap('重试')
  await see(/签约成交!/)
})
