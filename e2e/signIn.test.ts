/*
 * Signs in at two places, by moving the browser's position between them, and checks that the map
 * of the day gains a label each time and shows all its pins.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('a salesperson signs in, moves on and signs in again; the map joins both places', async () => {
  const phone = await openPhone()
  const { page } = phone
  const context = page.context()
  await context.grantPermissions(['geolocation'])
  await context.setGeolocation({ latitude: 30.2805, longitude: 120.125 })
  await phone.tap('我的')
  await phone.tap('签到')
  const button = page.getByRole('button', { name: '签到', exact: true }).filter({ visible: true })
  // Earlier pages stay in the document, so the last one is the page on top.
  const address = page.locator('.page:last-of-type .address')
  await phone.see(/^浙江省杭州市/)
  const first = await address.textContent()

  await phone.tap(button)
  await phone.tap('提交')
  await phone.onPage('我的足迹')
  const labels = page.locator('.leaflet-tooltip').filter({ visible: true })
  await expect.poll(() => labels.count()).toBe(4)

  // The position changes before going back, so that the page finds the new place when it shows
  // again.
  await context.setGeolocation({ latitude: 30.3005, longitude: 120.155 })
  await phone.tapBack()
  await phone.see(/^浙江省杭州市/)
  expect(await address.textContent()).not.toBe(first)
  await phone.tap(button)
  await phone.tap('提交')
  await phone.onPage('我的足迹')
  await expect.poll(() => labels.count()).toBe(5)
  // Everything that the map joins is on the screen.
  const map = (await page.locator('.page:last-of-type .map').boundingBox())!
  for (const pin of await page.locator('.page:last-of-type .leaflet-marker-icon').all()) {
    const { x, y } = (await pin.boundingBox())!
    // Compares the upper left corner of each pin with the edges of the map; a pin outside would
    // mean that the map was not fitted to all its places.
    expect(x > map.x && x < map.x + map.width && y > map.y && y < map.y + map.height).toBe(true)
  }
})
