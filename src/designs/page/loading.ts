import { shallowReactive } from 'vue'
import type { Reply } from '@/service/call'
import { log } from '@/utils/log'

/** What a page asks the service for, be it a record or the names to choose from, and how that went. */
export interface Loading<Value> {
  /** Absent until it has arrived for the first time. */
  value?: Value
  readonly loading: boolean
  /** Why the latest load brought nothing; what was shown before it stays. */
  readonly failure: string
  /** Asks for it, also again. Replies to earlier questions no longer count. */
  load(how?: { quietly?: boolean }): Promise<void>
  /** Asks only for a part of it again; `ask` answers with what has changed. */
  loadPart(ask: () => Promise<Reply<Partial<Value>>>): Promise<void>
}

/** What can't be made ready has failed like what didn't come. */
const answerTo = <Value>(ask: () => Promise<Reply<Value>>): Promise<Reply<Value>> =>
  ask().catch(error => {
    log('error', 'A reply could not be made ready:', error)
    return { code: '', message: '' }
  })

export function useLoading<Value>(ask: () => Promise<Reply<Value>>): Loading<Value> {
  let latest = 0
  /** What could not be loaded since, the whole or parts of it, and why. */
  const failures = shallowReactive(new Map<unknown, string>())
  function fail(what: unknown, { code, message }: Reply) {
    // The latest stands last.
    failures.delete(what)
    failures.set(what, (code !== '1000' && message) || '加载失败')
  }
  const asked = shallowReactive({
    value: undefined as Value | undefined,
    loading: false,
    get failure() {
      return [...failures.values()].at(-1) ?? ''
    },

    async load({ quietly = false } = {}) {
      const question = ++latest
      if (!quietly) asked.loading = true
      const reply = await answerTo(ask)
      if (question !== latest) return
      asked.loading = false
      if (reply.code === '1000' && reply.value) {
        asked.value = reply.value
        failures.clear()
      } else fail(ask, reply)
    },

    async loadPart(ask: () => Promise<Reply<Partial<Value>>>) {
      // What is under way may have been answered before the part changed.
      if (!asked.value || asked.loading) return asked.load()
      const question = latest
      asked.loading = true
      const reply = await answerTo(ask)
      if (question !== latest) return
      asked.loading = false
      if (reply.code === '1000') {
        asked.value = { ...asked.value, ...reply.value }
        failures.delete(ask)
      } else fail(ask, reply)
    },
  })
  return asked
}
