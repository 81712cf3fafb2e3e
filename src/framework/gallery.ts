import { backCloses } from './pages'

/** Shows pictures large, one at a time, beginning with one of them. The way back closes them. */
export async function previewPictures(addresses: string[], first = 0) {
  const { showImagePreview } = await import('./vantGallery')
  const gallery = showImagePreview({
    images: addresses,
    startPosition: first,
    closeOnPopstate: false,
    onClose: () => closed(),
  })
  const closed = backCloses(() => gallery.close())
}
