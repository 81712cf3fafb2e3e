/** Resolves as soon as what has changed stands on the screen. */
export const drawn = () =>
  // A timer set inside a frame callback fires after that frame was drawn.
  new Promise<void>(resolve => requestAnimationFrame(() => setTimeout(resolve)))

/** Resolves as soon as the first page stands there. What that page doesn't need waits for it. */
export const firstPicture = drawn()

/**
 * Resolves as soon as the phone has nothing better to do. For what a page needs only when somebody taps on, such as the
 * choices of its filters: its first contents come sooner.
 */
export const idle = () =>
  new Promise<void>(resolve => {
    // Some browsers can't tell.
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 500 })
    else setTimeout(resolve)
  })
