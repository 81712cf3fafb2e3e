/*
 * Checks two layouts that are easily broken: enlarged text on a narrow screen, and a screen only
 * 320 pixels high. The enlarged type stays in force for the second part too.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('with large type a name stays on one line, and on its side the phone shows the plans below the calendar', async () => {
  const phone = await openPhone()
  const { page } = phone
  await page.setViewportSize({ width: 320, height: 568 })
  // As the web view of Android enlarges all text, but no box.
  await page.addStyleTag({ content: ':root { text-size-adjust: 130% !important }' })

  await phone.openModule('我的申请')
  const name = page.locator('.person-line b').filter({ visible: true }).first()
  await name.waitFor()
  const lines = await name.evaluate(({ firstChild }) => {
    const range = document.createRange()
    range.selectNodeContents(firstChild!)
    // A range over text has a rectangle for each line that it covers, so a name broken in two
    // would count 2.
    return range.getClientRects().length
  })
  expect(lines).toBe(1)
  await phone.tapBack()

  await phone.tap('日程计划')
  await phone.see('今日行程')
  await page.setViewportSize({ width: 568, height: 320 })
  // The tap succeeds only if the button can be scrolled into view and nothing lies over it.
  await phone.tap(page.getByRole('button', { name: '编辑', exact: true }).filter({ visible: true }).first())
  await phone.onPage('修改日程计划')
}, 60_000)
