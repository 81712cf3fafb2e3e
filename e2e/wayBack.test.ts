/*
 * Uses the browser's own back step on a news dialog and on a page, and checks that each step
 * closes just one layer.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test("the browser's way back closes what lies over the first page instead of leaving the app", async () => {
  const phone = await openPhone({ as: '李建华', readsNews: true })
  const news = phone.page.getByRole('dialog', { name: '新闻公告' })
  await news.waitFor()
  await phone.browserBack()
  await news.waitFor({ state: 'hidden' })
  await phone.onPage('首页')

  // One step more for each page, none for what has been closed.
  await phone.tap('我的')
  await phone.tap('退出登录')
  await phone.tap('取消')
  await phone.browserBack()
  await phone.onPage('首页')
  // The cancelled question about signing out has left no step behind, so a single one led home.
  expect(await phone.page.evaluate(() => document.querySelectorAll('.page').length)).toBe(1)
})
