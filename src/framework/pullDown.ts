import type { Directive } from 'vue'
import type { OpenPage } from './pages'

const enough = 70

/** Lets the user pull a page down to load it again, on pages that listen to it. */
export const vPullDown: Directive<HTMLElement, OpenPage> = {
  mounted(element, { value: page }) {
    let start: number | undefined
    const pulled = (event: TouchEvent) => (start === undefined ? 0 : event.changedTouches[0]!.clientY - start)

    element.addEventListener(
      'touchstart',
      event =>
        (start = page.has('pullDown') && element.scrollTop <= 0 ? event.touches[0]!.clientY : undefined),
      { passive: true },
    )
    element.addEventListener('touchend', event => {
      if (pulled(event) > enough && element.scrollTop <= 0) page.happens('pullDown')
    })
  },
}
