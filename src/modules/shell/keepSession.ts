import { onUnmounted } from 'vue'
import { relaunch, replacePage, usePage } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { noReply, outcomeText } from '@/service/call'
import { againlogin, endedLogins, GetEditionAndSxMessageFv_V1, UpdateSxMessageFv } from '@/service/login'
import { CheckLoginQzgjFv, type DemandedFollowUp } from './home'

/**
 * Keeps the session alive: checks it each time the page or the app is shown and signs in again, without asking the
 * user, when it has ended or the service wants it renewed. `load` fills the page: after the first check and after each
 * new login.
 */
export function useKeptSession(home: {
  load(): void
  /** The page lacks something that an earlier load should have brought. */
  incomplete(): boolean
  /** The service could not be reached. */
  unreachable(): void
}) {
  const page = usePage()
  let loaded = false
  let left = false
  onUnmounted(() => (left = true))

  async function checkSession() {
    const { code, value } = await GetEditionAndSxMessageFv_V1()
    if (left) return
    if (code === noReply) return home.unreachable()
    const [edition, renew] = String(value ?? '').split('&&')
    if (code !== '1000' || renew === '1') return renewLogin(code === '1000')
    // A login that was renewed on the way is a new login too.
    if (loaded && !home.incomplete()) return page.onTop && knownEnded < endedLogins && checkFollowUp()
    if (edition) storage.set('xcxbbxx', edition)
    load()
  }

  async function renewLogin(wanted: boolean) {
    const reply = await againlogin()
    if (left) return
    if (reply.code === noReply) return home.unreachable()
    if (reply.code !== '1000') {
      // Not awaited: when the user has gone on meanwhile, the next check says it again.
      page.say(outcomeText(reply)).then(() => relaunch('/pages/login/login'))
      return
    }
    if (wanted) UpdateSxMessageFv()
    load()
  }

  function load() {
    loaded = true
    checkFollowUp()
    home.load()
  }

  // A follow-up may be demanded before any other work. It waits for a user who has already opened another page.
  let demanded: DemandedFollowUp | undefined
  let knownEnded = 0

  async function checkFollowUp() {
    knownEnded = endedLogins
    if (page.query.withoutFollowUp) return
    const { code, value } = await CheckLoginQzgjFv()
    // Its code is that of a refusal, and gets lost with the question for the state of the login. The demand doesn't.
    if ((code === '0001' || code === noReply) && value?.bdbh) demanded = value
    openFollowUp()
  }

  function openFollowUp() {
    if (!demanded || !page.onTop) return
    const { mkmc, bdlb, bdbh } = demanded
    replacePage('/packageB/pages/Khxx/GjAddQz/GjAddQz', {
      strBmcklx: mkmc,
      strBdlb: bdlb,
      strBdbh: bdbh,
      yhbddh: '',
    })
  }

  let checking: Promise<unknown> | undefined
  const check = () => (checking ??= checkSession().finally(() => (checking = undefined)))

  page.onShow(() => {
    openFollowUp()
    check()
  })

  // Whoever comes back to the app in the middle of a form must be able to submit it.
  const appShown = () => document.visibilityState === 'visible' && check()
  document.addEventListener('visibilitychange', appShown)
  onUnmounted(() => document.removeEventListener('visibilitychange', appShown))
  return { check }
}
