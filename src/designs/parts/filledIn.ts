/** Tells the form around an element that something was chosen or picked there. What is typed tells so by itself. */
export const filledIn = (element: Element | null | undefined) =>
  element?.dispatchEvent(new Event('input', { bubbles: true }))
