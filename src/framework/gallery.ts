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
      hand.abort()
      stopWatching()
    },
  })
  const hand = new AbortController()
  followMouse(hand.signal)
  const closed = backCloses(() => gallery.close())
  const stopWatching = watch(
    () => stack.at(-1),
    () => gallery.close(),
  )
}

/** The gallery only knows fingers. Without this nobody could close it or turn its pictures with a mouse. */
function followMouse(signal: AbortSignal) {
  const as = (type: 'touchstart' | 'touchmove' | 'touchend') => (event: PointerEvent) => {
    const ends = type === 'touchend'
    if (event.pointerType !== 'mouse' || !(ends || event.buttons === 1)) return
    const target = event.target as Element
    // All of a movement goes to where it began, as with a finger.
    if (type === 'touchstart') target.setPointerCapture(event.pointerId)
    const touch = new Event(type, { bubbles: true, cancelable: true })
    target.dispatchEvent(Object.assign(touch, { touches: ends ? [] : [event] }))
  }
  addEventListener('pointerdown', as('touchstart'), { signal })
  addEventListener('pointermove', as('touchmove'), { signal })
  addEventListener('pointerup', as('touchend'), { signal })
  addEventListener('dragstart', event => event.preventDefault(), { signal })
}
