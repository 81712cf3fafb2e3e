/** Resolves as soon as the first page stands on the screen. What that page doesn't need waits for it. */
export const firstPicture = new Promise<void>(resolve =>
  // A timer set inside a frame callback fires after that frame was drawn.
  requestAnimationFrame(() => setTimeout(resolve)),
)
