import { shallowReactive } from 'vue'
import type { Reply } from '@/service/call'
import { log } from '@/utils/log'

/** One record that a page shows, as `DetailPage` draws it. */
export interface Detail<Value> {
  /** Absent until it has arrived for the first time. */
  value?: Value
  readonly loading: boolean
  /** Why the latest load brought nothing; what was shown before it stays. */
  readonly failure: string
  /** Asks for the record again. Replies to earlier questions no longer count. */
  load(how?: { quietly?: boolean }): Promise<void>
  /** Asks only for a part of it again; `ask` answers with what has changed. */
  loadPart(ask: () => Promise<Reply<Partial<Value>>>): Promise<void>
}

/** A record that can't be made ready has failed like one that didn't come. */
const answerTo = <Value>(ask: () => Promise<Reply<Value>>): Promise<Reply<Value>> =>
  ask().catch(error => {
    log('error', 'A record could not be made ready:', error)
    return { code: '', message: '' }
  })

export function useDetail<Value>(ask: () => Promise<Reply<Value>>): Detail<Value> {
  let latest = 0
  const fail = ({ code, message }: Reply) => (detail.failure = (code !== '1000' && message) || '加载失败')
  const detail = shallowReactive({
    value: undefined as Value | undefined,
    loading: false,
    failure: '',

    async load({ quietly = false } = {}) {
      const question = ++latest
      if (!quietly) detail.loading = true
      const reply = await answerTo(ask)
      if (question !== latest) return
      detail.loading = false
      if (reply.code === '1000' && reply.value) Object.assign(detail, { value: reply.value, failure: '' })
      else fail(reply)
    },

    async loadPart(ask: () => Promise<Reply<Partial<Value>>>) {
      // What is under way may have been answered before the part changed.
      if (!detail.value || detail.loading) return detail.load()
      const question = latest
      detail.loading = true
      const reply = await answerTo(ask)
      if (question !== latest) return
      detail.loading = false
      if (reply.code === '1000') detail.value = { ...detail.value, ...reply.value }
      else fail(reply)
    },
  })
  return detail
}

/** A part of a record that has a reply of its own. */
export type Section<Row> = Partial<Reply<Row[]>>
