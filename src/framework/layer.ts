import { type Component, createApp, watch } from 'vue'
import { openPageKey, stack } from './pages'

/**
 * Draws a component over the whole visible page until it emits `close`, and gives back what it closed with. Another
 * page closes it too; the component itself listens to the way back, see `backCloses`.
 */
export function openLayer<Answer>(component: Component, props: object) {
  const page = stack.at(-1)!
  const place = document.createElement('div')
  document.querySelector('.page:last-of-type')!.append(place)

  return new Promise<Answer | undefined>(resolve => {
    const close = (answer?: Answer) => {
      stopWatching()
      layer.unmount()
      place.remove()
      resolve(answer)
    }
    const stopWatching = watch(
      () => stack.at(-1),
      () => close(),
    )
    const layer = createApp(component, { ...props, onClose: close })
    layer.provide(openPageKey, page)
    layer.mount(place)
  })
}
