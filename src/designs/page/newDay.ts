import { usePage } from '@/framework/pages'
import { getTime } from '@/utils/util'

/** For pages about today: who left one open overnight finds it loaded anew, with the day's own dates. */
export function useNewDay() {
  const page = usePage()
  const today = getTime(1)
  page.onShow(() => today !== getTime(1) && page.reload())
}
