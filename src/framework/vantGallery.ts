// Its whole style would bring an icon font that the gallery never shows.
import 'vant/es/style/base.css'
import 'vant/es/image/index.css'
import 'vant/es/loading/index.css'
import 'vant/es/overlay/index.css'
import 'vant/es/popup/index.css'
import 'vant/es/swipe/index.css'
import 'vant/es/swipe-item/index.css'
import 'vant/es/image-preview/index.css'
import { showImagePreview } from 'vant/es/image-preview'
import { watch } from 'vue'
import { backCloses, stack } from './pages'

/** Lies over the visible page until it is closed or the user goes on. */
export function openGallery(images: string[], startPosition: number) {
  const gallery = showImagePreview({
    images,
    startPosition,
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
