import { computed, reactive, type Ref, ref, shallowReactive } from 'vue'
import { usePage } from '@/framework/pages'
import { endsLook, noReply, type Reply, rowsIn, rowsOf } from '@/service/call'

const pageSize = 10

/** What the user has just written gets its id from the service. */
const mark = 'new'
export const isNew = ({ id }: { id: string }) => id.startsWith(mark)

interface Options<Row> {
  ask(pageNo: number): Promise<Reply<Row[]>>
  /** When it was written; what was written later compares as greater. */
  timeOf(row: Row): string | undefined
  /** Where what the user has written is known by more than its id. */
  isSame?(a: Row, b: Row): boolean
}

/**
 * Messages that grow at both ends, as `Conversation` shows them: older ones come page by page, new ones stand there as
 * soon as the user has sent them. The service counts its pages from the newest message, so they shift with each new
 * one; `ask` gives back one of them, the newest message first. A message is known by its id and never shown twice.
 */
export function useConversation<Row extends { id: string }>({
  ask,
  timeOf,
  isSame = (a, b) => a.id === b.id,
}: Options<Row>) {
  const page = usePage()
  /** What the service has, without gaps and the oldest first. */
  const stored = ref([]) as Ref<Row[]>
  const added = ref([]) as Ref<Row[]>
  let latest = 0
  let beginnings = 0

  const has = (rows: Row[], row: Row) => rows.some(one => isSame(one, row))
  /** What a page of the service has from before the known messages. Some carry no time. */
  function olderOf(rows: Row[]) {
    const known = rows.findLastIndex(row => has(stored.value, row))
    if (known >= 0) return rows.slice(known + 1)
    const [time, first] = [rows, stored.value].map(list => list.map(timeOf).find(Boolean))
    return time && first && time > first ? [] : rows
  }
  const shown = computed(() => [...stored.value, ...added.value.filter(one => !has(stored.value, one))])

  const conversation = shallowReactive({
    get shown() {
      return shown.value
    },
    loading: false,
    loadingOlder: false,
    /** The newest messages have come, so what stood there before is known. */
    known: false,
    /** Why there is nothing to show; and whether the latest older page got lost. */
    failure: '',
    olderFailed: false,
    hasOlder: true,
    /** How much the user has written here. */
    written: 0,

    /** Asks for the newest messages. True when they have come, or none will. */
    async load() {
      const question = ++latest
      const arrived = added.value.filter(one => !isNew(one))
      conversation.loading = !shown.value.length
      const reply = await ask(1)
      if (question !== latest) return false
      conversation.loading = false
      const { code, message } = reply
      conversation.failure = code === noReply && !stored.value.length ? message : ''
      if (code === noReply) return false
      // There are none.
      if (code !== '1000') {
        conversation.hasOlder = false
        return (conversation.known = endsLook(reply))
      }

      const newest = rowsOf(reply).reverse()
      const from = stored.value.findIndex(one => has(newest, one))
      if (from < 0) {
        // Others may have written more than one page since then.
        beginnings++
        conversation.hasOlder = newest.length === pageSize
      }
      stored.value = [...stored.value.slice(0, Math.max(0, from)), ...newest]
      added.value = added.value.filter(one => !arrived.includes(one))
      return (conversation.known = true)
    },

    /** Asks for the messages before those that are shown. */
    async loadOlder() {
      if (conversation.loading || conversation.loadingOlder) return
      if (!conversation.hasOlder) return void page.say('已经全部加载完毕', 1000)
      const beginning = beginnings
      Object.assign(conversation, { loadingOlder: true, olderFailed: false })
      let older: Row[] = []
      // After many new messages a page may hold nothing but these and what is known.
      for (let pageNo = Math.floor(stored.value.length / pageSize) + 1; !older.length; pageNo++) {
        const reply = await ask(pageNo)
        conversation.olderFailed = reply.code === noReply
        const rows = rowsIn(reply)
        if (beginning !== beginnings || conversation.olderFailed) break
        conversation.hasOlder = rows.length === pageSize
        older = olderOf(rows).reverse()
        if (!conversation.hasOlder) break
      }
      if (beginning === beginnings) stored.value = [...older, ...stored.value]
      conversation.loadingOlder = false
    },

    /** Shows what the user has written. It is the page's to give it the service's id, or to take it away. */
    add(row: Omit<Row, 'id'>) {
      const one = reactive({ ...row, id: `${mark}${++conversation.written}` }) as Row
      added.value = [...added.value, one]
      return one
    },

    remove(row: Row) {
      stored.value = stored.value.filter(({ id }) => id !== row.id)
      added.value = added.value.filter(({ id }) => id !== row.id)
    },
  })
  return conversation
}
export type Conversation<Row extends { id: string }> = ReturnType<typeof useConversation<Row>>
