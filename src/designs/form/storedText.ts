import { reactive } from 'vue'
import { plainText } from '@/utils/util'

/**
 * A stored text in a form, without the markup that some have. It goes back exactly as it came unless the user changes
 * what it says.
 */
export function storedText(stored = '') {
  const says = plainText(stored)
  const text = reactive({
    typed: says,
    get sent(): string {
      return text.typed === says ? stored : text.typed
    },
  })
  return text
}
