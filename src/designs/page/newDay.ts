import { usePage } from '@/framework/pages'
import { today } from '@/utils/dates'

/** For pages about today: who left one open overnight finds it loaded anew, with the day's own dates. */
export function useNewDay() {
  const page = usePage()
  const opened = today()
  page.onShow(() => opened !== today() && page.reload())
}
