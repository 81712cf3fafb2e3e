/*
 * Feeds the news a body full of markup that would run script, and checks that its text is readable
 * while nothing of it ran.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('markup that people wrote is shown, but never runs', async () => {
  // Nobody is signed in yet, so the prepared answer is in place before signing in asks for the
  // news.
  const phone = await openPhone({ as: '', readsNews: true })
  const { page } = phone
  // Every piece of script below sets the same title, so one look at the title covers them all. The
  // `<` before LPR opens no real tag, and must stay readable as text.
  const run = 'document.title = "ran"'
  const body = `利率<LPR的可以做<ul><li>第一条</li></ul><img src="x" onerror='${run}'><svg onload='${run}'></svg>
    <a href='javascript:${run}'>链接</a><iframe srcdoc="<script>parent.${run}</script>"></iframe>`
  const news = ['9', '总经办', '陈国栋', '', '通知', '', '2025-01-01', body]
  await page.route('**/GetXwtkFv', route => route.fulfill({ body: news.join('@@@@&&&&@@@@') }))
  await phone.signIn('王敏')
  await phone.see('利率<LPR的可以做')
  await phone.see('第一条')
  await phone.tap('链接')
  await page.waitForTimeout(500)
  expect(await page.title()).toBe('栎岚')
  expect(await page.locator('.rich-text').locator('iframe, svg, [onerror], [href^=javascript]').count()).toBe(
    0,
  )
})
