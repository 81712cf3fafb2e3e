import { stack } from './pages'

let latest: object

/** Shows pictures large, one at a time, beginning with one of them. The way back closes them. */
export async function previewPictures(addresses: string[], first = 0) {
  const page = stack.at(-1)
  const request = (latest = {})
  const { openGallery } = await import('./vantGallery')
  // The code may have come late: after another tap, or when the user has gone on.
  if (request === latest && page === stack.at(-1)) openGallery(addresses, first)
}
