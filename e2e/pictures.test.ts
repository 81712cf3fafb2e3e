/*
 * Tests pictures on their way in and on the screen. The first test builds a large photo with a
 * note about its orientation, uploads it as a portrait and measures what the service gives back.
 * The second opens a shared page without signing in and handles its gallery with a mouse instead
 * of a finger.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

/** The part of a photo's file that says: taken upright, so turn it by a quarter. */
const upright = Buffer.from(
  '\xff\xe1\0\x22Exif\0\0MM\0*\0\0\0\x08\0\x01\x01\x12\0\x03\0\0\0\x01\0\x06' + '\0'.repeat(6),
  'latin1',
)

test('a large photo reaches the service upright, and no larger than needed', async () => {
  const phone = await openPhone()
  const { page } = phone
  const photo = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 2400, height: 1600 })
    const context = canvas.getContext('2d')!
    for (let i = 0; i < 4000; i++) {
      context.fillStyle = `hsl(${i * 137} 80% 50%)`
      context.fillRect((i * 617) % 2400, (i * 431) % 1600, 40, 40)
    }
    return canvas.toDataURL('image/jpeg', 1).split(',')[1]!
  })
  const file = Buffer.from(photo, 'base64')
  // The first two bytes mark the start of a JPEG, and the orientation has to follow them as a
  // segment of its own, ahead of the picture's data.
  const buffer = Buffer.concat([file.subarray(0, 2), upright, file.subarray(2)])
  expect(buffer.length).toBeGreaterThan(400_000)

  await phone.tap('我的')
  await phone.tap('修改信息')
  await phone.pick([page.getByLabel('修改头像')], { name: 'photo.jpg', mimeType: 'image/jpeg', buffer })
  // The preview from a blob shows that the photo has been taken in; submitting waits for that.
  await page.locator('img[src^=blob]').waitFor()
  await phone.tap('提交')
  await phone.see('退出登录')

  const sent = page.locator('img[src*="/uploads/pics/"][src$=".jpg"]').filter({ visible: true })
  const size = () =>
    sent.evaluate(({ naturalWidth, naturalHeight }: HTMLImageElement) => [naturalWidth, naturalHeight])
  // Turned upright, 2400 by 1600 becomes 1600 by 2400, and scaled by 0.8 that is 1280 by 1920. A
  // photo that was made smaller but not turned would give 1920 by 1280.
  await expect.poll(size).toEqual([1280, 1920])
}, 60_000)

test('with a mouse, large pictures are turned and closed as with a finger', async () => {
  const phone = await openPhone({ as: '' })
  const { page } = phone
  const shared = '/public-share/doruz/appznbdfx.aspx?webappper=webapp10021&ygid=101&bdid=31&jlid=301'
  await page.goto(new URL(shared, page.url()).href)
  await page.getByLabel('图片1').click()
  await phone.see('1 / 7')
  // A gallery that is still opening takes no finger either.
  await page.waitForFunction(() => !document.querySelector('.van-image-preview')!.getAnimations().length)
  await page.mouse.move(300, 400)
  await page.mouse.down()
  // Drags 240 of the 390 pixels to the left, in steps, so that the gallery sees a movement and not
  // a single jump.
  await page.mouse.move(60, 400, { steps: 5 })
  await page.mouse.up()
  await phone.see('2 / 7')
  await page.mouse.click(200, 400)
  await phone.gone('2 / 7')
}, 60_000)
