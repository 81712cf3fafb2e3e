/** A browser opens a chooser only soon after a tap: not once something had to be waited for. */
export const mustBeTapped = () => navigator.userActivation?.isActive === false

/**
 * Lets the user choose files with the web view's own chooser, which every phone and browser has.
 * `accept` says which, as in HTML: "image/*", ".pdf,.docx"; `camera` takes a new picture or video on a phone. Nothing
 * chosen gives an empty list.
 */
export function chooseFiles({ accept = '', several = false, camera = false } = {}) {
  return new Promise<File[]>(resolve => {
    const input = document.createElement('input')
    input.type = 'file'
    input.accept = accept
    input.multiple = several
    if (camera) input.capture = 'environment'
    input.hidden = true
    const end = () => {
      input.remove()
      resolve([...(input.files ?? [])])
    }
    input.addEventListener('change', end)
    input.addEventListener('cancel', end)
    // An older web view doesn't tell that its chooser was closed; the next one takes its place.
    document.querySelectorAll('body > input[type=file]').forEach(other => other.remove())
    document.body.append(input)
    input.click()
  })
}
