import { useResubmitGuard } from '@/designs/resubmitGuard'
import { openPage, usePage } from '@/framework/pages'
import { noReply, type Reply } from '@/service/call'

/**
 * Tells the pages below that what they list has changed: the list, which goes on with the tab that it was left at, and
 * the page under it.
 */
export function useChangedBelow() {
  const page = usePage()
  return () => {
    page.tellBelow({ onloadsx: 1, currentTab: page.query.currentTab ?? '' })
    page.tellBelow({ onloadsx: 1 }, 2)
  }
}

/** The pages that list what belongs to a customer, and to any other object. */
const lists = {
  跟进: ['/packageB/pages/Khxx/KhgjSubList/KhgjSubList', '/packageC/pages/Znbd/ZnjlGjxx/ZnjlGjxx'],
  提醒: ['/packageB/pages/Khxx/KhtxSubList/KhtxSubList', '/packageC/pages/Znbd/ZnjlTxxx/ZnjlTxxx'],
} as const

/**
 * Adds something to the object that the page was opened with, and never twice. A save without a reply may have arrived
 * all the same: before the next one the user looks at the list, which opens over the form so that nothing typed is lost.
 */
export function useAddOnce(what: keyof typeof lists) {
  const page = usePage()
  const changed = useChangedBelow()
  const guard = useResubmitGuard({ clearedBy: ({ code }) => code !== '1000' })
  let unsure = false

  async function lookFirst() {
    const text = `没有收到结果，${what}可能已经新增。请先查看，以免重复提交。`
    if (!(await page.ask(text, '', `查看${what}`))) return
    unsure = false
    const { strBdlb, strBdbh } = page.query
    openPage(lists[what][strBdlb === '6' ? 0 : 1], { strBdlb, strBdbh })
  }

  return {
    sending: guard.sending,

    /** The service's answer, or nothing when there is none or nothing was sent. */
    async send<Answer extends Reply>(save: () => Promise<Answer>) {
      if (unsure) return void lookFirst()
      const reply = await guard.send(() => page.during('数据提交中,请稍等', save()))
      if (reply?.code !== noReply) return reply
      unsure = true
      changed()
      lookFirst()
    },
  }
}
