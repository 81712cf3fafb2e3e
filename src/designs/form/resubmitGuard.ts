import { ref } from 'vue'
import { usePage } from '@/framework/pages'
import { noReply, type Reply } from '@/service/call'

/** Nothing was saved, so the form may be sent again. */
const unsaved = ({ code }: Reply) => code !== '1000'
/** Something new may have been stored although no reply came: sent again, it would be there twice. */
const wasRefused = (reply: Reply) => unsaved(reply) && reply.code !== noReply

/**
 * Keeps a save from being sent twice: while it is under way, and once it has succeeded.
 *
 *   const guard = useResubmitGuard()
 *   const reply = await guard.send(() => UpdateKhxxFv_V1(…))
 *   if (!reply) return
 *
 * Forms that add something name the time for which a save holds the next one back, also when its reply was lost.
 */
export function useResubmitGuard({
  ms,
  text,
  harmless,
}: {
  ms?: number
  /** Nobody minds when it is stored twice: a save without a reply holds nothing back. */
  harmless?: boolean
  /** What to say to a user who has to wait, by the outcome of the save before. */
  text?: (last: Reply) => string
} = {}) {
  const mayFollow = ms && !harmless ? wasRefused : unsaved
  const page = usePage()
  const sending = ref(false)
  let last: { time: number; reply: Reply } | undefined

  return {
    sending,

    /** The outcome, or nothing when the save had to be kept back. */
    async send<Outcome extends Reply>(save: () => Promise<Outcome>) {
      if (sending.value) return
      const time = Date.now()
      if (last && time - last.time < (ms ?? Infinity)) {
        // What to do after a lost reply is a long text, and stays long enough to be read.
        if (text) page.say(text(last.reply), last.reply.code === noReply ? 4000 : undefined)
        return
      }
      sending.value = true
      // Without a connection nothing leaves the phone, so nothing can be stored twice.
      const { onLine } = navigator
      try {
        const reply = await save()
        last = mayFollow(reply) || (!onLine && reply.code === noReply) ? undefined : { time, reply }
        return reply
      } finally {
        sending.value = false
      }
    },
  }
}
