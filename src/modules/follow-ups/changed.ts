import { EventBus, useBusEvent } from '@/designs/company/EventBus'
import { usePage } from '@/framework/pages'

/**
 * For forms: says that a follow-up or reminder is new or has changed. The list below loads again, with the tab that it
 * was left at, so does the page under it, and every other list that is open.
 */
export function useChanged() {
  const page = usePage()
  const { currentTab = '' } = page.query
  return (followUp = { gjfs: '', gjnr: '' }) => {
    page.tellBelow({ onloadsx: 1, currentTab })
    page.tellBelow({ onloadsx: 1 }, 2)
    EventBus.$emit('refreshGjData', { onloadsx: 1, currentTab, ...followUp })
  }
}

/** For lists: hears of it, and loads again when it is next shown. */
export function useReloadOnChange() {
  const { fields } = usePage({ onloadsx: 0 })
  useBusEvent('refreshGjData', ({ onloadsx }) => (fields.onloadsx = onloadsx))
}
