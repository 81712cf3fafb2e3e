import { nextTick } from 'vue'
import { firstPicture } from './firstPicture'

/**
 * Keeps the browser's history as long as the app's way back, so that the browser's back button takes the same steps.
 * The app leads; the history only follows. No page or value ever stands in the address.
 */
export function mirrorInHistory(userGoesBack: () => boolean) {
  let wanted = 0
  let actual = 0
  let travelling = true
  let arrival: ReturnType<typeof setTimeout>
  /** The way back may lead through a place where a frame was. */
  let framed = false

  function align() {
    if (travelling) return
    for (; actual < wanted; actual++) history.pushState(actual + 1, '')
    if (actual > wanted) {
      travelling = true
      history.go(wanted - actual)
      // Pages that were shown in a frame leave entries behind. Once the frame has gone these lead nowhere, and nothing
      // tells of the arrival there: the journey goes on from that place. Elsewhere a browser that takes long is still on
      // its way: asked again, it would go too far.
      arrival = setTimeout(
        () => {
          travelling = false
          align()
        },
        framed ? 500 : 5000,
      )
    } else {
      framed = false
    }
  }

  function arrived({ state }: PopStateEvent) {
    const byUser = !travelling && Number(state) < wanted
    actual = Number(state)
    travelling = false
    clearTimeout(arrival)
    if (byUser) userGoesBack()
    align()
  }

  firstPicture.then(() => {
    history.replaceState(0, '')
    addEventListener('popstate', arrived)
    travelling = false
    align()
  })

  return {
    follow(depth: number) {
      wanted = depth
      // A frame that is about to go is still there.
      framed ||= frames.length > 0
      // What one tap closes and opens counts together.
      nextTick(align)
    },
  }
}
