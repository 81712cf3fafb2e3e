/*
 * Runs `uploadCall` on a stubbed Android platform: a file over the limit is refused before any
 * request exists, and of two uploads started together the second waits for the first.
 */
import { expect, test, vi } from 'vitest'

test('the installed app sends one file after another, and none that its bridge can’t carry', async () => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  const sent: { onload(): void; responseText: string }[] = []
  vi.stubGlobal(
    'XMLHttpRequest',
    class {
      upload = {}
      responseText = '{"returnModel":{"code":"1000"}}'
      onload = () => {}
      open() {}
      send() {
        sent.push(this)
      }
    },
  )
  // Both stubs have to stand before this: the reset makes the import below evaluate its modules
  // anew, with the stubs in place.
  vi.resetModules()
  const { uploadCall } = await import('./upload')

  const large = Object.defineProperty(new File([], 'a.mp4'), 'size', { value: 26 * 1024 * 1024 })
  expect((await uploadCall('AddVideoForAndroidFv', large)).message).toContain('25MB')
  expect(sent).toHaveLength(0)

  const both = ['a', 'b'].map(name => uploadCall('AddImageForAndroidFv', new File([name], name)))
  await expect.poll(() => sent.length).toBe(1)
  sent[0]!.onload()
  expect((await both[0]!).code).toBe('1000')
  await expect.poll(() => sent.length).toBe(2)
  sent[1]!.onload()
  await both[1]
})
