/*
 * Records a large video in the browser, picks it in the app as a file and waits until a version of
 * 1280 by 720 plays. The recording is made on a canvas, so the test needs no video file, and it
 * travels from the page to the test as text.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('a large video is made smaller before it is sent, and plays', async context => {
  const phone = await openPhone()
  const { page } = phone
  const config = { codec: 'avc1.640028', width: 1280, height: 720 }
  const encodes = () =>
    page.evaluate(async of => (await VideoEncoder.isConfigSupported(of)).supported, config)
  // Without an encoder for this format the app's result can't be tested, so the test is skipped
  // rather than failed.
  if (!(await encodes())) return context.skip()

  const video = await page.evaluate(async () => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1920, height: 1080 })
    const drawing = canvas.getContext('2d')!
    const recorder = new MediaRecorder(canvas.captureStream(30), { videoBitsPerSecond: 30_000_000 })
    const parts: Blob[] = []
    let size = 0
    recorder.ondataavailable = ({ data }) => {
      parts.push(data)
      size += data.size
    }
    const ended = new Promise(resolve => (recorder.onstop = resolve))
    // A part is handed over about every 100 ms; `size` therefore grows while the loop below still
    // draws and can end it.
    recorder.start(100)
    // A busy machine records few of the frames.
    for (let frame = 0; frame < 40 || size < 2e6; frame++) {
      // Thousands of moving coloured squares compress badly, which helps the recording to reach
      // its two million bytes.
      for (let i = 0; i < 2000; i++) {
        drawing.fillStyle = `hsl(${(i + frame) * 137} 80% 50%)`
        drawing.fillRect((i * 617 + frame * 97) % 1920, (i * 431 + frame * 61) % 1080, 40, 40)
      }
      await new Promise(requestAnimationFrame)
    }
    recorder.stop()
    await ended
    const bytes = new Uint8Array(await new Blob(parts).arrayBuffer())
    // One character stands for one byte, which `latin1` turns back below. The pieces keep the
    // number of arguments to `fromCharCode` small: 20,000 bytes make three, of 9999, 9999 and 2
    // bytes.
    return Array.from({ length: Math.ceil(bytes.length / 9999) }, (_, i) =>
      String.fromCharCode(...bytes.subarray(i * 9999, (i + 1) * 9999)),
    ).join('')
  })
  const buffer = Buffer.from(video, 'latin1')

  await phone.tap('房源')
  await phone.tap(/翠湖花园 6幢 1202/)
  await phone.tap(page.getByLabel('更多相关视频'))
  const file = { name: 'room.webm', mimeType: 'video/webm', buffer }
  await phone.pick([page.getByLabel('添加视频'), '室内'], file)
  await page.getByLabel('视频5', { exact: true }).tap({ timeout: 90_000 })

  // What isn't smaller than the picked file is never sent.
  const playing = () =>
    page
      .locator('video')
      .evaluate(({ videoWidth, videoHeight, currentTime }: HTMLVideoElement) => [
        videoWidth,
        videoHeight,
        currentTime > 0,
      ])
  await expect.poll(playing).toEqual([1280, 720, true])
}, 150_000)
