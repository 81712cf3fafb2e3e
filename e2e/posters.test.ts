/*
 * Makes a poster on a small screen and reads the finished picture at its lower corners, where a
 * cut would show first. Afterwards sharing it must lead to a download.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('a poster made on a small phone is whole, down to the code in its corner', async () => {
  const phone = await openPhone()
  const { page } = phone
  await phone.openModule('营销海报')
  await phone.onPage('我的海报')
  await page.setViewportSize({ width: 320, height: 568 })
  await phone.tap('下载')
  await phone.tap('生成海报')
  const made = page.locator('.composed')
  await made.waitFor()

  const { size, colours, written } = await made.evaluate((image: HTMLImageElement) => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 750, height: 1334 })
    const context = canvas.getContext('2d')!
    context.drawImage(image, 0, 0, 750, 1334)
    const at = (x: number, y: number) => [...context.getImageData(x, y, 1, 1).data.slice(0, 3)].join()
    return {
      size: [image.naturalWidth / devicePixelRatio, image.naturalHeight / devicePixelRatio],
      colours: { edge: at(737, 1321), dot: at(727, 1197) },
      written: context.getImageData(10, 1284, 140, 22).data.some((part, i) => i % 4 === 1 && part > 240),
    }
  })
  expect(size).toEqual([750, 1334])
  expect(colours).toEqual({ edge: '255,255,255', dot: '16,24,40' })
  expect(written).toBe(true)

  // Listens before the tap, as the download could otherwise start unnoticed.
  const saved = page.waitForEvent('download')
  await phone.tap('分享给好友')
  expect((await saved).suggestedFilename()).toBe('picture.png')
})
