/*
 * Opens a web page in a frame, moves on inside it and then leaves, to check that the browser's way
 * back skips what the frame has visited.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('pages that were opened inside a web page do not stand in the way back', async () => {
  const phone = await openPhone()
  const { page } = phone
  await phone.tap('我的')
  await phone.tap('关于栎岚')
  await phone.tap('服务协议')
  await phone.tap('确定')
  await page.frameLocator('iframe').getByRole('heading', { name: '服务协议' }).waitFor()
  // Navigating inside the frame adds an entry to the history that the whole tab shares.
  await page
    .frames()
    .at(-1)!
    .evaluate(() => location.assign('/fvcrmapp_ysxy.html'))
  await page.frameLocator('iframe').getByRole('heading', { name: '隐私政策' }).waitFor()

  await phone.tapBack()
  await phone.see('联系电话')
  // Leaving the frame's entries behind takes the browser a moment.
  await expect.poll(() => page.evaluate(() => history.state), { timeout: 5000 }).toBe(2)
  await phone.browserBack()
  await phone.see('退出登录')
})
