import { watch } from 'vue'
import { backCloses, stack } from './pages'

let latest: object

/** Shows pictures large, one at a time, beginning with one of them. The way back closes them. */
export async function previewPictures(addresses: string[], first = 0) {
  const page = stack.at(-1)
  const request = (latest = {})
  const { showImagePreview } = await import('./vantGallery')
  // The code may have come late: after another tap, or when the user has gone on.
  if (request !== latest || page !== stack.at(-1)) return

  const gallery = showImagePreview({
    images: addresses,
    startPosition: first,
    closeOnPopstate: false,
    onClose() {
      closed()
      stopWatching()
    },
  })
  const closed = backCloses(() => gallery.close())
  const stopWatching = watch(
    () => stack.at(-1),
    () => gallery.close(),
  )
}
