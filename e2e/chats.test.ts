/*
 * Covers a conversation from both ends, the loading of older messages, and the line that shows the
 * latest message in the list of chats. The first test keeps two phones open together, so what one
 * sends has to reach the other while its chat is on the screen. The other two measure positions,
 * since their subject is what moves and what stays.
 */
import { expect, test } from 'vitest'
import { openPhone, type Phone, photo } from './phone.ts'

async function openChat(phone: Phone, name: string) {
  await phone.tap('微聊')
  await phone.onPage('微聊')
  await phone.tap(name)
  await phone.onPage('微聊信息')
}

async function write(phone: Phone, text: string) {
  await phone.page.getByLabel('消息', { exact: true }).fill(text)
  await phone.tap('发送')
  // Waits until the message is no longer marked as being sent. The wait also ends at once if the
  // mark was never there, so it doesn't prove that the mark was shown.
  await phone.gone('发送中')
}

test('two colleagues write to each other, with emoji and pictures', async () => {
  const [sales, manager] = [await openPhone({ as: '王敏' }), await openPhone({ as: '李建华' })]
  await openChat(sales, '李建华')
  await sales.pick([sales.page.getByLabel('发送图片')], ['a.png', 'b.png'].map(photo))
  await sales.tap('上传')
  await sales.see('未读')
  await sales.tap(sales.page.getByLabel('表情'))
  await sales.tap(sales.page.getByLabel('微笑'))
  await sales.tap(sales.page.getByLabel('握手'))
  await sales.tap('发送')
  await sales.page.locator('.own img[src*="/emoji/"]').last().waitFor()

  await openChat(manager, '王敏')
  await manager.tap(manager.page.getByLabel('图片2', { exact: true }).last())
  await manager.see('2 / 2')
  // Going back closes the large picture and not the chat, as the reply is written right after it.
  await manager.browserBack()
  await manager.gone('2 / 2')
  await write(manager, '图片收到了')

  await write(sales, '好的')
  await sales.see('图片收到了')
  // The colleague's message arrives around the time that this phone sends its own, and must still
  // be listed once.
  expect(await sales.page.getByText('图片收到了').count()).toBe(1)
  expect(await sales.page.getByText('好的', { exact: true }).last().isVisible()).toBe(true)
})

test('older messages arrive above the one that is being read, and move nothing', async () => {
  const phone = await openPhone()
  await openChat(phone, '李建华')
  const { page } = phone
  await phone.see('附件上传失败')
  // Holds the older messages back for half a second, which leaves time to measure the place of the
  // message being read before they arrive.
  await page.route('**/GetWebChatListNbXqFv', async route => {
    await new Promise(resolve => setTimeout(resolve, 500))
    await route.continue()
  })
  const rows = page.locator('.conversation-rows > div')
  const before = await rows.count()
  await page.locator('.conversation-area').evaluate(area => area.scrollBy(0, -200))
  const place = async () => (await page.getByText('附件上传失败').boundingBox())!.y
  // Measured after the scrolling, which moves the message itself, and before the ten older rows
  // are there. From then on the place must not differ by a single pixel.
  const read = await place()
  await expect.poll(() => rows.count()).toBe(before + 10)
  expect(await place()).toBe(read)
})

test('a picture in the latest message leaves its words on their line in the list', async () => {
  const phone = await openPhone()
  await phone.tap('微聊')
  const line = phone.page.locator('.latest', { hasText: '记得带鞋套' })
  const picture = line.locator('img')
  // A picture that hasn't loaded has no size of its own yet and might push nothing aside, so the
  // measuring waits for it.
  await expect
    .poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth))
    .toBeGreaterThan(0)
  const [words, shown] = [await line.locator('b').boundingBox(), await line.boundingBox()]
  // Words pushed onto a second line would end below the bottom of the box that shows the line.
  expect(words!.y + words!.height).toBeLessThanOrEqual(shown!.y + shown!.height)
})
