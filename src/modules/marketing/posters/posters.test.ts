import { expect, test } from 'vitest'
import { gone, openApp, opened, see, tap, type, visibleText } from '@/testing/app'

const library = '/packageD/pages/Qrsz/MyHbList/MyHbList'

test('a chosen theme, category and order load the posters at once', async () => {
  const { asked } = await openApp({ at: library })
  await see('共29条记录')
  await tap('主题')
  await tap('春节')
  await see('共2条记录')
  await tap('分类')
  await tap('招聘')
  await see('暂无数据')
  await tap('排序')
  await tap('最热门排序')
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
  await gone('元旦')
  await tap('下载')
  expect(opened()).toEqual([
    'DownHb',
    { strId: '9', strTplj: `${location.origin}/templates/vtkerp2013/hb/missing.jpg` },
  ])
  await see('背景图片加载失败')
  expect(visibleText()).not.toContain('生成海报')
})
