import { usePage } from '@/framework/pages'

/**
 * Loads again when a page above has set this page's `onloadsx` before it went back. The flag says what to load:
 * 1 everything; some pages know further numbers for their parts.
 */
export function useRefreshOnReturn(reload: (onloadsx: number) => void) {
  const page = usePage({ onloadsx: 0 })
  page.onShow(() => {
    const wanted = page.fields.onloadsx
    page.fields.onloadsx = 0
    if (wanted) reload(wanted)
  })
}
