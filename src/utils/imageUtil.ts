import { log } from './log'

/** The size at which a picture that has just loaded fits into the window. */
export function imageUtil(loaded: Event) {
  const { naturalWidth, naturalHeight } = loaded.target as HTMLImageElement
  const ratio = naturalHeight / naturalWidth
  const size =
    ratio < innerHeight / innerWidth
      ? { imageWidth: innerWidth, imageHeight: innerWidth * ratio }
      : { imageWidth: innerHeight / ratio, imageHeight: innerHeight }
  log('log', `Picture ${naturalWidth} × ${naturalHeight}, shown ${size.imageWidth} × ${size.imageHeight}`)
  return size
}
