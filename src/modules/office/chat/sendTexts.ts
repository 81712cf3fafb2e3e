import { type Ref } from 'vue'
import { usePage } from '@/framework/pages'
import { noReply, outcomeText } from '@/service/call'
import { session } from '@/service/session'
import { delHtmlTag } from '@/utils/util'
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
  let turn = Promise.resolve()
  /** What nobody knows about yet, and the messages that were there before it. */
  let lost: { text: string; before: ChatMessage[] } | undefined

  /** Whether the lost text has arrived; nothing while the service doesn't answer. */
  async function hasArrived({ text, before }: NonNullable<typeof lost>) {
    if (!(await conversation.load())) return
    lost = undefined
    return conversation.shown.some(
      one =>
        !isNew(one) &&
        one.fromygbh === session.dlygbh &&
        delHtmlTag(one.wlnr) === delHtmlTag(text) &&
        !before.some(({ id }) => id === one.id),
    )
  }

  async function store(row: ChatMessage, text: string) {
    if (lost?.text === text && (await hasArrived(lost))) return conversation.remove(row)
    const before = conversation.shown
    const reply = await AddWebChatNbFv(strToygbh, { strWlnr: text, strFyid: '0', strFylx })
    ended()
    if (reply.code === '1000') {
      row.id = reply.value!
      conversation.load()
      return
    }
    if (reply.code === noReply && (await hasArrived((lost = { text, before }))))
      return conversation.remove(row)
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
