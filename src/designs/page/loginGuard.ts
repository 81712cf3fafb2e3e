import { replacePage, usePage } from '@/framework/pages'
import { session } from '@/service/session'

/**
 * For pages that need a signed-in user: true when there is one. Otherwise the page says so and the login page
 * takes its place; the page then loads nothing.
 */
export function useLoginGuard({ text = '登录信息已失效,请重新登录', ms = 1500 } = {}) {
  if (session.token) return true
  const page = usePage()
  page.say(text, ms).then(() => replacePage('/pages/login/login'))
  // Something else on the page may have led there before.
  page.onShow(() => session.token && page.reload())
  return false
}
