import { ref } from 'vue'
import { usePage } from '@/framework/pages'
import { noReply, type Reply } from '@/service/call'

/** The service has said no: nothing was saved, so a corrected form may follow at once. */
export const wasRefused = ({ code }: Reply) => code !== '1000' && code !== noReply

/**
 * Keeps a save from being sent twice: while one is under way, and for some time after it was sent.
 *
 *   const guard = useResubmitGuard({ ms: 180_000 })
 *   const reply = await guard.send(() => AddKhxxFv_V1(…))
 *   if (!reply) return
 */
export function useResubmitGuard({
  ms = Infinity,
  clearedBy = wasRefused,
  text,
}: {
  /** How long after its start a save keeps the next one back; 0 only while it is under way. */
  ms?: number
  /** After these outcomes the next save needn't wait. */
  clearedBy?: (reply: Reply) => boolean
  /** What to say to a user who has to wait, by the outcome of the save before. */
  text?: (last: Reply) => string
} = {}) {
  const page = usePage()
  const sending = ref(false)
  let last: { time: number; reply: Reply } | undefined

  return {
    sending,

    /** The outcome, or nothing when the save had to be kept back. */
    async send<Outcome extends Reply>(save: () => Promise<Outcome>) {
      if (sending.value) return
      const time = Date.now()
      if (last && time - last.time < ms) {
        if (text) page.say(text(last.reply))
        return
      }
      sending.value = true
      try {
        const reply = await save()
        last = clearedBy(reply) ? undefined : { time, reply }
        return reply
      } finally {
        sending.value = false
      }
    },
  }
}
