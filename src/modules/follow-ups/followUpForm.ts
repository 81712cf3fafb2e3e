import { isCall } from '@/designs/calls/calls'
import { GetWycsByCsmcFv } from '@/designs/company/valueLists'
import { useAddOnce } from '@/designs/form/addOnce'
import { useLoading } from '@/designs/page/loading'
import { usePage } from '@/framework/pages'
import { type Reply, type RequestFields, rowsOf } from '@/service/call'
import { session } from '@/service/session'
import { cleanText, given, linesOf } from '@/utils/util'
import { useChanged } from './changed'
import { GetGjxxByIdFv, GetZnjlGjxxByIdFv_V1, type StoredFollowUp, type TagOffer } from './followUps'
import { newReminder, storedReminder } from './reminderForm'

/** What the forms of a follow-up fill in. */
export const newFollowUp = () => ({
  strGjfs: '',
  strGjnr: '',
  /** Names of the chosen tags. */
  tags: [] as string[],
  /** It comes with a reminder, which keeps what was entered while it is switched off. */
  sftx: false,
  reminder: newReminder(),
})
export type FollowUpDraft = ReturnType<typeof newFollowUp>

function storedFollowUp(sent: StoredFollowUp): FollowUpDraft {
  const { gjfs = '', bq = '', txbmmc } = given(sent)
  // A reminder outlives the department that it was for.
  const sftx = !!txbmmc || sent.txbmmc === '对象已删除'
  return {
    strGjfs: gjfs,
    strGjnr: linesOf(sent.gjnr),
    tags: bq.split(/[;,]/).filter(Boolean),
    sftx,
    reminder: sftx ? storedReminder(sent) : { ...newReminder(), strTxnr: cleanText(sent.txnr) },
  }
}

/** How the chosen tags are written down; each form has its own way, and all are read alike. */
export type JoinTags = (names: string[]) => string
export const eachEnded: JoinTags = names => names.map(name => `${name};`).join('')

/** The chosen tags as sent. Those that weren't on offer, and so could not be taken away, stay. */
export function tagText(chosen: readonly string[], { names, one }: TagOffer = { names: [] }, join: JoinTags) {
  const kept = chosen.filter(name => !names.includes(name))
  const all = [...kept, ...names.filter(name => chosen.includes(name))]
  return one ? all.join(';') : join(all)
}

const noTags = async () => ({ code: '1000', message: '', value: { names: [] } })

/** The ways of following up and the tags, if any, that a form offers. */
export function useChoices(offer: () => Promise<Reply<TagOffer>> = noTags) {
  // Where there are none no follow-up is demanded either, so a refusal must not pass for an empty list.
  const ways = useLoading(async () => {
    const reply = await GetWycsByCsmcFv('跟进方式')
    return { ...reply, value: rowsOf(reply).map(({ mc }) => mc) }
  })
  const tags = useLoading(offer)
  return { ways, tags, load: () => Promise.all([ways.load(), tags.load()]) }
}
export type Choices = ReturnType<typeof useChoices>

/** The follow-up that a form changes, written into its draft. */
export const useStoredFollowUp = (id: string, draft: FollowUpDraft) =>
  useLoading(async () => {
    const reply = await GetGjxxByIdFv(id)
    const [value] = rowsOf(reply)
    if (!value)
      return { code: reply.code, message: reply.code === '0001' ? '此条跟进信息不存在' : reply.message }
    Object.assign(draft, storedFollowUp(value))
    return { ...reply, value }
  })

/** What every follow-up needs; a call has its recording instead of a text. */
export function followUpFault({ strGjfs, strGjnr }: FollowUpDraft) {
  if (!strGjfs) return '请选择跟进方式'
  if (!strGjnr && !isCall(strGjfs)) return '请输入跟进内容'
}

/** Adds a follow-up to the object that the page was opened with, and never twice. */
export function useAddFollowUp(save: (fields: RequestFields) => Promise<Reply<string>>) {
  const { strBdlb = '', strBdbh = '' } = usePage().query
  return useAddOnce({
    save,
    latest: () => GetZnjlGjxxByIdFv_V1(strBdlb, strBdbh, 1, 50),
    storedAt: ({ gjsj }) => gjsj,
    isSame: ({ gjrbh, gjfs, gjnr }, { strGjfs, strGjnr }) =>
      gjrbh === session.dlygbh && gjfs === strGjfs && linesOf(gjnr) === strGjnr,
  })
}

/**
 * Why the company doesn't accept a text. Its settings are the least number of characters, blanks not counted, and the
 * words that must not occur, joined by ",".
 */
export function contentFault(text: string, [least = '', words = '']: readonly string[]) {
  if (!text) return '请输入跟进内容'
  if (text.replace(/\s/g, '').length < Number(least)) return `跟进内容不得少于${least}个字`
  const word = words.split(',').find(word => word && text.includes(word))
  return word && `对不起,特殊字符 ${word} 不能添加,如有需要请联系管理员！`
}

/** What follows a new follow-up. */
export interface FollowUpEnd {
  /** The company has set up no way of following up, so none can be written. */
  impossible(): void
  /** It may exist now, or have got more of its pictures. */
  changed(): void
  /** It exists, though its pictures may still be on their way: what happens instead. */
  stored?(): void
  /** Its pictures are stored too. */
  done(): void
}

/** The end of a form that was opened from a list: the list loads again and shows, after so many milliseconds. */
export function useBackToList(ms: number): FollowUpEnd {
  const page = usePage()
  const leave = (text: string, ms: number) => void page.say(text, ms).then(() => page.back())
  return {
    impossible: () => leave('公司未设置跟进方式，无法新增跟进', 1500),
    changed: useChanged(),
    done: () => leave('新增跟进成功', ms),
  }
}
