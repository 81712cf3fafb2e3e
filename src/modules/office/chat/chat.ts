import { type Ref, ref } from 'vue'
import { fileHostCall, type Reply, type RequestFields, serviceCall } from '@/service/call'
import { session, unaskedLogin } from '@/service/session'

const ofUser = (fields: RequestFields) => ({ strDbid: session.dbid, ...unaskedLogin(), ...fields })

const withColleague = (strToygbh: string) => ({ strFromygbh: session.dlygbh, strToygbh })

const drafts = new Map<string, Ref<string>>()

/** What the user writes to somebody. It stays when the chat is left, until it is sent. */
export function draftTo(partner: string) {
  const key = [session.dbid, session.dlygbh, partner].join()
  if (!drafts.has(key)) drafts.set(key, ref(''))
  return drafts.get(key)!
}

/** The user's chat with one colleague, by its latest message. */
export interface ChatConversationRow {
  /** The colleague's number, name and photo. */
  ygbh: string
  ygxm?: string
  ygbhImg?: string
  /** How many messages the user hasn't read. */
  countread?: string
  /** The day of the latest message, and its time in full. */
  Date?: string
  Date1?: string
  /** The message as HTML or, unless `fyid` is 0, the kind and name of the object that it is about. */
  wlnr?: string
  fyid?: string
  zslx?: string
  zsmc?: string
}

/** The user's chats; `message` is the base address of the photos. */
export const GetWebChatListNbFv = (PageNo: number) =>
  serviceCall<ChatConversationRow[]>(
    'GetWebChatListNbFv',
    ofUser({ strFromygbh: session.dlygbh, PageNo, PageSize: 10 }),
  )

export interface ChatMessage {
  id: string
  fromygbh?: string
  toygbh?: string
  /** "2" for a message with content. */
  nrtype?: string
  /** The text as HTML; "分享图片" and "分享附件" stand for pictures and files. */
  wlnr?: string
  /**
   * The object that a card is about, 0 for none; whether it is still there ("1"), its category, the id to open it by,
   * its kind and name.
   */
  fyid?: string
  sfczfy?: string
  fylx?: string
  zsid?: string
  zslx?: string
  zsmc?: string
  /** "1": the text holds a link. */
  sfbhlj?: string
  /** "1": the time stands above the message. */
  sfxssj?: string
  createTime?: string
  /** 1 = read by its receiver. */
  isread?: string
  tplist?: { tplj?: string }[]
  fjlist?: { wjlj?: string; wjmc?: string }[]
}

/** What user and colleague wrote to each other, the newest first. */
export const GetWebChatListNbXqFv = (strToygbh: string, PageNo: number) =>
  serviceCall<ChatMessage[]>(
    'GetWebChatListNbXqFv',
    ofUser({ ...withColleague(strToygbh), PageNo, PageSize: 10 }),
  )

/** The user's photo, and the colleague's with name and telephone number. */
export interface ChatHead {
  fromImg?: string
  toImg?: string
  toygxm?: string
  tosj?: string
}

/** `message` is the base address of the photos. */
export const GetWebChatListNbHeadXqFv = (strToygbh: string) =>
  serviceCall<ChatHead[]>('GetWebChatListNbHeadXqFv', ofUser(withColleague(strToygbh)))

/** A new message: its text, and the object that a card is about. Answers with its id; "0001": not stored. */
export const AddWebChatNbFv = (
  strToygbh: string,
  message: { strWlnr: string; strFyid: string; strFylx: string },
): Promise<Reply<string>> =>
  serviceCall('AddWebChatNbFv', ofUser({ ...withColleague(strToygbh), ...message }))

/** Deletes a message of the user that hasn't been read yet. "0002": there is none. */
export const DelWebChatWdjlFv = (strJlid: string) => fileHostCall('DelWebChatWdjlFv', ofUser({ strJlid }))
