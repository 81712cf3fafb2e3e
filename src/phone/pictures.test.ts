/*
 * Checks with mocked plugins that album picking passes its pending work to the during callback,
 * whether pictures arrive or the user cancels.
 */
import { expect, test, vi } from 'vitest'
import { pickPictures } from './pictures'

vi.mock('./platform', () => ({ native: true }))

/**
 * Calls of vi.mock are moved above the imports, so a value their factories use must be hoisted
 * too.
 */
const camera = vi.hoisted(() => ({ pickImages: vi.fn() }))
vi.mock('@capacitor/camera', () => ({ Camera: camera, CameraResultType: {}, CameraSource: {} }))
// Index 1 is the album, which leads to pickImages.
vi.mock('@capacitor/action-sheet', () => ({
  ActionSheet: { showActions: async () => ({ index: 1 }) },
  ActionSheetButtonStyle: {},
}))

test('a phone’s pictures keep their page waiting until they are there, or none was picked', async () => {
  vi.stubGlobal('fetch', async () => new Response('x'))
  const waitedFor = vi.fn((pictures: Promise<File[]>) => pictures)
  camera.pickImages.mockResolvedValueOnce({ photos: [{ webPath: '/tmp/1.jpg', format: 'jpg' }] })
  expect(await pickPictures(8, { during: waitedFor })).toMatchObject([{ type: 'image/jpeg' }])
  expect(await waitedFor.mock.lastCall![0]).toHaveLength(1)

  // The "cancel" in this text is what turns the error into an empty list.
  camera.pickImages.mockRejectedValueOnce(new Error('User cancelled photos app'))
  expect(await pickPictures(8, { during: waitedFor })).toEqual([])
  expect(waitedFor).toHaveBeenCalledTimes(2)
})
