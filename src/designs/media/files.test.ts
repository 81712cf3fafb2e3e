/*
 * Ties a download to the page that `useFiles` was set up in, not to the one on top: the first
 * `goBack` uncovers that page, the second leaves it.
 */
import '@/routes'
import { render } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { goBack, openPage, openPageKey, stack } from '@/framework/pages'
import { useFiles } from './files'

test('a file is downloaded while another page lies over its own, and no further once its own has been left', async () => {
  for (const name of ['index', 'my', 'about']) openPage(`/pages/${name}/${name}`)
  let files!: ReturnType<typeof useFiles>
  const setup = () => void (files = useFiles())
  render({ setup, render: () => null }, { global: { provide: { [openPageKey as symbol]: stack[1] } } })
  // This fetch never answers and fails only on abort, so `opening` can settle only through the
  // page's signal.
  const get = vi.fn(
    (_: string, { signal }: { signal: AbortSignal }) =>
      new Promise<Response>((_, fail) => signal.addEventListener('abort', () => fail(signal.reason))),
  )
  vi.stubGlobal('fetch', get)
  const warned = vi.spyOn(console, 'warn')

  const opening = files.open('https://files.test/a.pdf')
  goBack()
  // `open` imports its phone code first, so the request starts some time after the call.
  await vi.waitFor(() => expect(get).toHaveBeenCalled())
  const { signal } = get.mock.calls[0]![1]
  expect(signal.aborted).toBe(false)
  goBack()
  expect(signal.aborted).toBe(true)
  await opening
  expect(warned).not.toHaveBeenCalled()
})
