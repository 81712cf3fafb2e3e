import { onUnmounted } from 'vue'

/** The keyboard and the turning of the phone leave less room; the field in use stays in view. */
export function useFieldInView() {
  function keep() {
    const used = document.activeElement
    const field = used?.closest('.form-field') ?? used?.closest('input, textarea')
    field?.scrollIntoView({ block: 'nearest' })
  }
  addEventListener('resize', keep)
  onUnmounted(() => removeEventListener('resize', keep))
}
