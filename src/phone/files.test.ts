/*
 * Checks that a downloaded file's name survives being read as a URL by the phone's opener, with
 * the plugins replaced by mocks.
 */
import { expect, test, vi } from 'vitest'

/** What the phone's opener makes of a path: it takes it for an address. */
const read = (path: string) => decodeURIComponent(new URL(path, 'file://').pathname)

// Names are decoded once: %252e becomes %2e, and its % then turns into _, giving _2e.
test.each([
  ['https://files.test/a/3%23%E6%A5%BC.pdf', '3_楼.pdf'],
  ['https://files.test/a/首付30%.pdf', '首付30_.pdf'],
  ['https://files.test/a/%D6%D0.pdf', '_D6_D0.pdf'],
  ['https://files.test/a/..%2F..%5Cfiles%2Fa.pdf', '.._.._files_a.pdf'],
  ['https://files.test/a/%252e%252e%252ffiles%252fa.pdf', '_2e_2e_2ffiles_2fa.pdf'],
  ['https://files.test/', 'file'],
])('the phone opens the very file that it has downloaded from %s', async (address, name) => {
  vi.stubGlobal('Capacitor', { getPlatform: () => 'android' })
  const downloadFile = vi.fn(async ({ path }: { path: string }) => ({ path: `/cache/${path}` }))
  const open = vi.fn()
  vi.doMock('@capacitor/filesystem', () => ({ Directory: {}, Filesystem: { downloadFile } }))
  vi.doMock('@capacitor-community/file-opener', () => ({ FileOpener: { open } }))
  // The platform module reads the Capacitor stub while it loads, so each case needs fresh modules,
  // imported only after the stub and mocks stand.
  vi.resetModules()
  const { downloadAndOpen } = await import('./files')

  await downloadAndOpen(address, new AbortController().signal)
  expect(read(open.mock.calls[0]![0].filePath)).toBe(`/cache/${name}`)
})
