import { type Ref } from 'vue'
import { isSince } from '@/designs/form/addOnce'
import { usePage } from '@/framework/pages'
import { noReply, nothing, outcomeText, type Reply } from '@/service/call'
import { rememberUser, session } from '@/service/session'
import { now } from '@/utils/dates'
import { isSameText } from '@/utils/util'
import { AddWebChatNbFv, type ChatMessage } from './chat'
import { type Conversation, isNew } from './conversation'

/**
 * Sends what the user writes, one text after another and each only once: one without a reply may have arrived all the
 * same. A text that wasn't stored goes back into the `draft`.
 */
export function useTexts(
  conversation: Conversation<ChatMessage>,
  {
    strToygbh,
    strFylx,
    draft,
    ended,
  }: { strToygbh: string; strFylx: string; draft: Ref<string>; ended(): void },
) {
  const page = usePage()
  const isSameUser = rememberUser()
  let turn = Promise.resolve()
  /** What nobody knows about yet, when it was sent, and the messages that were there before it, if they are known. */
  let lost: { text: string; time: number; before?: ChatMessage[]; reply: Reply<string> } | undefined

  /** How it ended for the lost text; nothing when it hasn't arrived, or not yet. */
  async function findLost(): Promise<Reply<string> | undefined> {
    const { text, time, before, reply } = lost!
    if (!(await conversation.load())) return reply
    const found =
      before &&
      conversation.shown.find(
        one =>
          !isNew(one) &&
          one.fromygbh === session.dlygbh &&
          isSameText(one.wlnr, text) &&
          isSince(one.createTime, time) &&
          !before.some(({ id }) => id === one.id),
      )
    if (found) lost = undefined
    return found && { code: '1000', message: '', value: found.id }
  }

  async function send(text: string) {
    // Whoever has gone on to something else doesn't try again.
    if (lost?.text !== text) lost = undefined
    const answer = lost && (await findLost())
    if (answer) return answer
    // What still waits when its writer has signed out doesn't go out in the next user's name.
    if (!isSameUser()) return nothing
    const before = conversation.known ? conversation.shown : undefined
    const sent = { text, time: Number(now()), before }
    const reply = await AddWebChatNbFv(strToygbh, { strWlnr: text, strFyid: '0', strFylx })
    ended()
    if (reply.code === '1000') {
      lost = undefined
      conversation.load()
    }
    if (reply.code !== noReply) return reply
    lost = { ...sent, reply }
    return (await findLost()) ?? reply
  }

  async function store(row: ChatMessage, text: string) {
    const reply = await send(text)
    if (reply.code === '1000') return void (row.id = String(reply.value))
    conversation.remove(row)
    draft.value = [text, draft.value].filter(Boolean).join('\n')
    page.say(outcomeText(reply))
  }

  return (text: string) => {
    const row = conversation.add({
      fromygbh: session.dlygbh,
      toygbh: strToygbh,
      nrtype: '2',
      wlnr: text,
    })
    turn = turn.then(() => store(row, text))
  }
}
