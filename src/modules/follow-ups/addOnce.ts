import { useResubmitGuard } from '@/designs/resubmitGuard'
import { usePage } from '@/framework/pages'
import { noReply, rowsOf, type Reply } from '@/service/call'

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

/**
 * Adds something to a list, and never twice. A save without a reply may have arrived all the same: the next one first
 * looks through the list, and goes on with what it finds there. `load` reads a page of ten rows.
 */
export function useAddOnce<Row extends { id: string }>(load: (pageNo: number) => Promise<Reply<Row[]>>) {
  const page = usePage()
  const changed = useChangedBelow()
  const guard = useResubmitGuard({ clearedBy: ({ code }) => code !== '1000' })
  let unsure = false

  async function findOrSave(
    save: () => Promise<Reply<string>>,
    isSame: (row: Row) => boolean,
  ): Promise<Reply<string>> {
    // What is new stands near the top, below what is pinned there.
    for (let pageNo = 1; unsure && pageNo <= 5; pageNo++) {
      const { value, ...reply } = await load(pageNo)
      if (reply.code === noReply) return reply
      const rows = rowsOf({ value })
      const found = rows.find(isSame)
      if (found) return { code: '1000', message: '', value: found.id }
      if (rows.length < 10) break
    }
    return save()
  }

  return {
    sending: guard.sending,

    /** The service's answer, with the id where it gives one; nothing while another save is under way. */
    async send(save: () => Promise<Reply<string>>, isSame: (row: Row) => boolean) {
      const reply = await guard.send(() => page.during('数据提交中,请稍等', findOrSave(save, isSame)))
      if (!reply) return
      unsure = reply.code === noReply
      if (unsure) changed()
      return reply
    },
  }
}
