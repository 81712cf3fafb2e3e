/*
 * Collects three records into a topic, takes its link from the clipboard, and opens it on a second
 * phone that has no session. The visitor reads the topic, looks into a record and comes back, and
 * finally follows another address in the same tab.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('a topic of three records is shared, and opened by somebody who is not signed in', async () => {
  const phone = await openPhone()
  await phone.page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  await phone.tap('房源')
  await phone.tap(/^翠湖花园 6幢 1202/)
  await phone.see('相关人员')
  await phone.tap('分享')
  await phone.tap('专题分享')
  await phone.onPage('专题分享')
  await phone.tap('添加信息')
  await phone.tap(/^双桥明月苑/)
  await phone.tap(/^星民雅苑/)
  await phone.tap('保存')
  await phone.see(/^星民雅苑/)
  await phone.type('请输入分享标题', '周末一起看房')
  await phone.tap('生成专属分享信息')
  await phone.tap('转发给好友')
  await phone.see('链接已复制到剪贴板，请粘贴到微信中分享')
  const link = await phone.page.evaluate(() => navigator.clipboard.readText())

  const visitor = await openPhone({ as: '' })
  await visitor.page.goto(link)
  await visitor.see('周末一起看房')
  // The record from which sharing began comes first, and the added ones follow in the order in
  // which they were tapped.
  expect(await visitor.page.locator('.detail-card').allInnerTexts()).toEqual([
    expect.stringContaining('翠湖花园'),
    expect.stringContaining('双桥明月苑'),
    expect.stringContaining('星民雅苑'),
  ])
  await visitor.tap('双桥明月苑 3幢 302')
  await visitor.onPage('房源')
  await visitor.see('委托日期')
  await visitor.tapBack()
  await visitor.see('精选内容推荐')

  const another = new URL(visitor.page.url())
  // Only the part after the `#` changes, so the browser doesn't load the page again: the running
  // app has to notice the new address by itself.
  another.hash = '/packageC/pages/Znbd/ZnjlDetailFx/ZnjlDetailFx?strJlid=304&strBdid=31&strDbid=10021'
  await visitor.page.goto(another.href)
  await visitor.see(/^星民雅苑 4幢 402 四室两厅/)
}, 60_000)
