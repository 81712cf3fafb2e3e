/*
 * Makes a colleague's card on a screen narrower than the card itself, then reads single pixels of
 * the finished picture to see that no part is cut off or misplaced.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('a colleague’s card made on a small phone is whole, with its photo cut aslant over the ground', async () => {
  const phone = await openPhone()
  const { page } = phone
  await page.setViewportSize({ width: 320, height: 568 })
  await phone.tap('我的')
  await phone.tap('我的名片')
  await phone.tap('名片列表')
  await phone.tap(page.getByLabel('周婷的名片'))
  await phone.tap('生成名片')
  const made = page.locator('.composed')
  await made.waitFor()

  const [width, height, ...colours] = await made.evaluate((image: HTMLImageElement) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 750, height: 1334 })
    const context = canvas.getContext('2d')!
    context.drawImage(image, 0, 0, 750, 1334)
    const at = (x: number, y: number) => context.getImageData(x, y, 1, 1).data.slice(0, 3).join()
    // The size is divided by the pixel ratio, as a ratio of 2 would make a whole card 1500 pixels
    // wide. The points below follow the order of the expected colours. At the left edge the photo
    // still shows at height 715, while at the right edge the ground has begun by 595: that is the
    // slant.
    return [
      image.naturalWidth / devicePixelRatio,
      image.naturalHeight / devicePixelRatio,
      at(5, 715),
      at(745, 595),
      at(672, 1102),
      at(550, 1115),
    ]
  })
  expect([width, height]).toEqual([750, 1334])
  expect(colours, 'photo, ground, edge and dot of the code').toEqual([
    '215,227,244',
    '59,42,107',
    '255,255,255',
    '16,24,40',
  ])
})
