import { watch } from 'vue'
import { backCloses, ownReturns, stack } from './pages'

/*
 * Many people tap twice. When the first tap opens or closes something, the second one meets what has come under the
 * finger, such as another field of the form or an option that nobody wanted: it doesn't count.
 */
let before: PointerEvent | undefined
let stray = false
/** The latest one, which may still be on its way. */
let click: Event | undefined

const isBackArrow = ({ target }: Event) => !!(target as Element).closest?.('.bar-back')

addEventListener(
  'pointerdown',
  event => {
    const quick = !!before && event.timeStamp - before.timeStamp < 400
    const near = !!before && Math.hypot(event.x - before.x, event.y - before.y) < 24
    // The way back may be taken quickly, page by page.
    stray = quick && near && event.target !== before!.target && !isBackArrow(event)
    before = event
  },
  true,
)

/** While work is under way a page takes no taps either, also before a layer shows that. */
const isHeldBack = ({ target }: Event) =>
  !!stack.at(-1)?.over.waiting.length && !!(target as Element).closest?.('.content')

function stop(event: Event) {
  event.stopPropagation()
  event.preventDefault()
}

addEventListener('mousedown', event => isHeldBack(event) && stop(event), true)
addEventListener(
  'click',
  event => {
    click = event
    if (stray || isHeldBack(event)) stop(event)
    stray = false
  },
  true,
)

/*
 * Whoever goes back at the moment when a saved form closes means the form, not the page that comes to light: that one
 * stays for half a second. What closes under a tap, such as a picker, has gone before the next one.
 */
watch(
  ownReturns,
  () => {
    if (click?.eventPhase) return
    const page = stack.at(-1)
    let release: () => void
    const hold = () => (release = backCloses(hold, page))
    hold()
    setTimeout(() => release(), 500)
  },
  { flush: 'sync' },
)
