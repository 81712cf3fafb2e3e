import { onUnmounted, reactive, type Ref } from 'vue'
import { usePage } from '@/framework/pages'
import { noReply, outcomeText } from '@/service/call'
import { rememberUser, session } from '@/service/session'
import { exactTime, presentTime } from '@/utils/dates'
import { onOneLine } from '@/utils/util'
import { AddDbWebChatNbFv, type AiChatRecord, GetDbWebChatListNbXqFv } from './assistant'
import { isNew, useConversation } from './conversation'

/** The assistant answers within this time, or not at all. */
const patience = 300_000
/** A connection that is lost sooner was lost before the question arrived. */
const onItsWay = 5000

/** The time of a question is known before its id. */
const askedAt = ({ cjsj }: AiChatRecord) => exactTime(cjsj)
const isSame = (a: AiChatRecord, b: AiChatRecord) =>
  a.id === b.id || (!!askedAt(a) && askedAt(a) === askedAt(b) && a.cjrbh === b.cjrbh)

/**
 * What the user asks the assistant about an object, or about none. Each question is asked once: its answer may take
 * longer than a connection lasts, and is then looked for in the history. What never arrived goes back into the `draft`.
 */
export function useQuestions(
  about: { strBdlb: string; strBdbh: string; strAisjid: string },
  draft: Ref<string>,
) {
  const page = usePage()
  const conversation = useConversation({
    ask: pageNo => GetDbWebChatListNbXqFv(about.strBdlb, about.strBdbh, pageNo),
    timeOf: askedAt,
    isSame,
  })
  /** The times of all questions that were asked here, and of those that wait for their answer. */
  const asked = new Set<string>()
  const waiting = reactive(new Set<string>())
  /** Questions that may have arrived although nobody could tell, with their times. */
  const lost = new Map<string, string>()
  const isSameUser = rememberUser()
  let left = false
  onUnmounted(() => (left = true))

  const stored = (question: AiChatRecord) =>
    conversation.shown.find(one => !isNew(one) && isSame(one, question))

  /** Waits for an answer without a connection of its own. False when the service doesn't know the question. */
  async function follow(question: AiChatRecord, begun: number) {
    const arrived = Date.now() - begun > onItsWay
    while (!left && Date.now() - begun < patience) {
      await conversation.load()
      const found = stored(question)
      if (found?.scsj) return true
      if (!found && !arrived) return false
      await new Promise(resolve => setTimeout(resolve, 10_000))
    }
    return !!stored(question)
  }

  async function ask(text: string, strAisjmc = '') {
    const strFsdata = onOneLine(text)
    if (!strFsdata) return
    const before = lost.get(strFsdata)
    lost.delete(strFsdata)
    const strCjsj = before ?? presentTime()
    const question = conversation.add({
      bdbh: about.strBdbh,
      aisjmc: strAisjmc || strFsdata.slice(0, 20),
      mxmc: 'doubao',
      srsj: strFsdata,
      cjrbh: session.dlygbh,
      cjrmc: session.dlygxm,
      cjbmmc: session.dlbmmc,
      cjsj: strCjsj,
    })
    const time = askedAt(question)
    asked.add(time)
    waiting.add(time)

    const begun = Date.now()
    const mayBeThere = before && (!(await conversation.load()) || stored(question))
    // Whoever has signed out meanwhile finds it in the draft.
    const reply =
      mayBeThere || !isSameUser()
        ? { code: noReply, message: '', value: undefined }
        : await AddDbWebChatNbFv({ ...about, strAisjmc, strFsdata, strCjsj })
    if (reply.code === '1000') {
      // The history may have brought the question in the meantime.
      for (const one of [question, stored(question)]) if (one) Object.assign(one, reply.value)
    } else if (reply.code !== noReply) {
      page.say(outcomeText(reply))
    } else if (!(await follow(question, begun))) {
      lost.set(strFsdata, strCjsj)
      conversation.remove(question)
      draft.value = [text, draft.value].filter(Boolean).join('\n')
      page.say(outcomeText(reply))
    }
    waiting.delete(time)
  }

  return {
    conversation,
    ask,
    wasAskedHere: (question: AiChatRecord) => asked.has(askedAt(question)),
    isWaiting: (question: AiChatRecord) => waiting.has(askedAt(question)),
  }
}
