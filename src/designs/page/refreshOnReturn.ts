import { watch } from 'vue'
import { usePage } from '@/framework/pages'

/**
 * Loads again when a page above has set this page's `onloadsx`: once the user is back or, if the page above was left
 * before its work had ended, at once. The flag says what to load: 1 everything; some pages know further numbers for
 * their parts.
 */
export function useRefreshOnReturn(reload: (onloadsx: number) => void) {
  const page = usePage({ onloadsx: 0 })

  function refresh() {
    const wanted = page.fields.onloadsx
    page.fields.onloadsx = 0
    if (wanted) reload(wanted)
  }
  page.onShow(refresh)
  watch(
    () => page.fields.onloadsx,
    () => page.onTop && refresh(),
  )
}
