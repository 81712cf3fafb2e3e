/*
 * Keeps the messages that employees send each other and answers the requests that list, read,
 * write and delete them. One table, chatMessages, serves all of this: it is seeded oldest first
 * and new messages go on its end, and the lists depend on that order instead of sorting again.
 * Rows are built from single conversations, with a card's customer and a message's pictures looked
 * up at that moment. Reading a conversation changes isread, which lowers the unread counts and
 * stops the sender from deleting those messages.
 */
import type { Company, Subject } from '../company.ts'
import { at, now } from '../dates.ts'
import { turn } from '../formFields.ts'
import { ok, operations, page, refused } from '../operations.ts'
import { picturesOf } from './albums.ts'
import { customerOf } from './customers.ts'
import { type Employee, employeeOf, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** A message from one employee to another. */
interface ChatMessage {
  id: string
  /** Sender and receiver (employee ids). */
  fromygbh: string
  toygbh: string
  /** As typed, or "分享图片" and "分享附件", whose pictures and files belong to the message. */
  wlnr: string
  /** The category and id of the object that a card is about; "0" for none. */
  fylx: string
  fyid: string
  createTime: string
  /** "1" = read. */
  isread: string
  files: { wjlj: string; wjmc: string }[]
}

declare module '../company.ts' {
  interface Company {
    /** Oldest first. */
    chatMessages: ChatMessage[]
  }
}

/** What is said in turn; "<" begins what the colleague says. */
const talk = [
  '<早上好，翠湖花园那套的钥匙在你那里吗？',
  '在的，昨天带看完就放回店里了[OK]',
  '<客户下午三点到，你一起去吗？',
  '一起去。\n我先把户型图打印好，\n再联系业主确认时间。',
  `<<b>记得带鞋套</b>，上次业主提醒过<img src="/pictures${picture('flat-2')}">`,
  '好的[微笑][强]',
  '<周边成交价可以看这里 https://example.com/deals',
  '收到',
]

/**
 * Needs at least two employees: the first takes part in each message, the second gets the long
 * conversation and each further one two messages.
 */
function seedMessages(company: Company): ChatMessage[] {
  const [sales, manager, ...others] = company.employees as [Employee, Employee, ...Employee[]]
  const message = (
    colleague: Employee,
    text: string,
    createTime: string,
    more: Partial<ChatMessage> = {},
  ) => {
    // Only the first "<" is cut off, so a text that starts with "<<b>" is received and keeps its
    // own "<b>".
    const received = text.startsWith('<')
    const [from, to] = received ? [colleague, sales] : [sales, colleague]
    return {
      id: company.newId(),
      fromygbh: from.id,
      toygbh: to.id,
      wlnr: received ? text.slice(1) : text,
      fylx: '',
      fyid: '0',
      createTime,
      isread: '1',
      files: [],
      ...more,
    }
  }
  // This text replaces the one given to message(), which then decides only the direction: "<"
  // makes a received card, "" a sent one.
  const card = (fyid: string, wlnr: string) => ({ fylx: '6', fyid, wlnr })

  const [customer] = company.customers
  // Groups of four a minute apart: i = 3 is 09:13, i = 4 is 10:10, so sfxssj differs from row to
  // row. Without the padding "9:10" would sort after "10:10".
  const long = Array.from({ length: 18 }, (_, i) =>
    message(
      manager,
      turn(talk, i),
      at(i < 9 ? -3 : -1, `${9 + Math.floor(i / 4)}:${10 + (i % 4)}`.padStart(5, '0')),
    ),
  )
  // An isread of "0" concerns whoever receives the message: with i = 0 the text is received and
  // the first employee has it unread, with i = 3 it is sent and the colleague hasn't read it.
  const messages = [
    ...others.flatMap((one, i) => [
      message(one, turn(talk, i + 3), at(-i - 2, '16:20')),
      message(one, turn(talk, i), at(-i - 1, '10:05'), { isread: i % 3 ? '1' : '0' }),
    ]),
    ...long,
    message(manager, '', at(-1, '15:00'), card('999', '客户 周先生')),
    message(manager, '<', at(-1, '15:01'), card(customer!.id, `客户 ${customer!.khmc}`)),
    message(manager, '<分享图片', at(-1, '15:30')),
    message(manager, '分享附件', at(-1, '16:00'), {
      files: [
        { wjlj: '/uploads/files/price-list.xls', wjmc: '价格对比表.xls' },
        { wjlj: '/uploads/files/floor-plan.pdf', wjmc: '户型说明.pdf' },
      ],
    }),
    message(manager, '<分享附件', at(-1, '16:02')),
    message(manager, '<客户对价格还满意吗？', now(50), { isread: '0' }),
    message(manager, '<方便的时候回我一下[疑问]', now(48), { isread: '0' }),
  ]
  // The list is put together by colleague, so it has to be sorted here: conversation() keeps the
  // table's order and conversationRow() takes the last entry as the latest.
  return messages.sort((a, b) => a.createTime.localeCompare(b.createTime))
}

/** What two employees wrote to each other, oldest first. */
const conversation = (company: Company, a: string, b: string) =>
  company.chatMessages.filter(
    ({ fromygbh, toygbh }) => (fromygbh === a && toygbh === b) || (fromygbh === b && toygbh === a),
  )

/**
 * One's own messages don't count, whatever their isread; any value but "1" counts as unread.
 */
const isUnread = (one: ChatMessage, reader: string) => one.toygbh === reader && one.isread !== '1'

/** The object that a card is about, if it is still there. */
function objectOf(company: Company, { fylx, fyid }: ChatMessage) {
  // Only "6" is looked up. With another kind, or a customer that isn't found, the flag is "0", the
  // id empty, and kind and name are null.
  const customer = fylx === '6' ? customerOf(company, fyid) : undefined
  return {
    sfczfy: customer ? '1' : '0',
    zsid: customer?.id ?? '',
    zslx: customer ? '客户' : null,
    zsmc: customer?.khmc ?? null,
  }
}

function messageRow(company: Company, one: ChatMessage, before: ChatMessage | undefined) {
  const { files, ...row } = one
  const pictures = picturesOf(company, '27', one.id).map(({ tplj }) => ({ tplj }))
  // Milliseconds since the previous message. sfxssj is "1" only above five minutes, so a pause of
  // exactly 300,000 gives "0"; Infinity gives the oldest message a "1".
  const pause = before ? Date.parse(one.createTime) - Date.parse(before.createTime) : Infinity
  return {
    ...row,
    ...objectOf(company, one),
    nrtype: '2',
    sfbhlj: one.wlnr.includes('http') ? '1' : '0',
    sfxssj: pause > 300_000 ? '1' : '0',
    tplist: pictures.length ? pictures : null,
    fjlist: files,
  }
}

/** A conversation as the list of an employee's chats shows it, by its last message. */
function conversationRow(company: Company, user: Employee, ygbh: string) {
  const messages = conversation(company, user.id, ygbh)
  // There is at least one message because ygbh comes from the user's own messages; for an employee
  // without any, the lookup below would throw.
  const last = messages.at(-1)!
  const { ygxm, zstp } = personOf(company, ygbh)
  const { zslx, zsmc } = objectOf(company, last)
  // countread is the number of unread messages. If the card's object isn't found, fyid falls back
  // to "0", as for a message without a card.
  return {
    ygbh,
    ygxm: ygxm || null,
    ygbhImg: zstp,
    countread: messages.filter(one => isUnread(one, user.id)).length,
    Date: last.createTime.slice(0, 10),
    Date1: last.createTime,
    fyid: zsmc ? last.fyid : '0',
    wlnr: last.wlnr,
    zslx,
    zsmc,
  }
}

/** Nobody reads or writes in another one's name. */
const foreign = refused('0003', '无权查看他人的会话')

const login = ['strDbid', 'lj', 'strToken'] as const

export const chats: Subject = {
  tables: { chatMessages: seedMessages },

  counters: {
    wlvalue: (company, user) => company.chatMessages.filter(one => isUnread(one, user.id)).length,
  },

  operations: operations({
    GetWebChatListNbFv: {
      needs: [...login, 'strFromygbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields, service }) {
        if (fields.strFromygbh !== user.id) return foreign
        // filter() makes a new array, so the reverse() below leaves the table's order alone.
        const mine = company.chatMessages.filter(one => [one.fromygbh, one.toygbh].includes(user.id))
        // A Set keeps the place of the first occurrence: partners A, B, A, newest first, become A,
        // B, so conversations stand in the order of their latest message.
        const others = mine.reverse().map(one => (one.fromygbh === user.id ? one.toygbh : one.fromygbh))
        const reply = page([...new Set(others)], fields, ygbh => conversationRow(company, user, ygbh))
        if (reply.returnModel.code === '1000') reply.returnModel.message = `${service.origin}/pictures`
        return reply
      },
    },

    /** Newest first. Whoever reads the messages has read them. */
    GetWebChatListNbXqFv: {
      needs: [...login, 'strFromygbh', 'strToygbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (fields.strFromygbh !== user.id) return foreign
        const messages = conversation(company, user.id, fields.strToygbh)
        // Marks the whole conversation, not just the page asked for, and runs before the rows are
        // built, so received messages already go out with isread "1".
        for (const one of messages) if (isUnread(one, user.id)) one.isread = '1'
        // Rows are made oldest first because each needs its predecessor. They are reversed before
        // paging, so the last row of a page still took account of the message before it.
        const rows = messages.map((one, i) => messageRow(company, one, messages[i - 1]))
        const { code, message, value } = page(rows.reverse(), fields).returnModel
        return { returnModel: { code, message, value } }
      },
    },

    GetWebChatListNbHeadXqFv: {
      needs: [...login, 'strFromygbh', 'strToygbh'],
      answer({ company, user, fields, service }) {
        const other = employeeOf(company, fields.strToygbh)
        if (fields.strFromygbh !== user.id || !other) return foreign
        const head = {
          fromImg: user.zstp,
          fromygxm: user.ygxm,
          fromsj: user.ygdh,
          toImg: other.zstp,
          toygxm: other.ygxm,
          tosj: other.ygdh,
        }
        return ok([head], { message: `${service.origin}/pictures` })
      },
    },

    AddWebChatNbFv: {
      needs: [...login, 'strFromygbh', 'strToygbh', 'strWlnr', 'strFyid', 'strFylx'],
      answer({ company, user, fields }) {
        const { strToygbh: toygbh, strWlnr, strFyid: fyid, strFylx } = fields
        if (fields.strFromygbh !== user.id) return foreign
        if (!strWlnr || !employeeOf(company, toygbh)) return refused('0001', '发送失败')
        // For a card the customer's name replaces the typed text, although strWlnr must not be
        // empty even then.
        const message: ChatMessage = {
          id: company.newId(),
          fromygbh: user.id,
          toygbh,
          wlnr: fyid === '0' ? strWlnr : `客户 ${customerOf(company, fyid)?.khmc ?? ''}`,
          fylx: strFylx,
          fyid,
          createTime: now(),
          isread: '0',
          files: [],
        }
        // createTime is the current time, so adding at the end keeps the table oldest first.
        company.chatMessages.push(message)
        return ok(message.id)
      },
    },

    DelWebChatWdjlFv: {
      at: 'filehost',
      needs: [...login, 'strJlid'],
      answer({ company, user, fields }) {
        // Without a match findIndex() gives -1, the entry there is undefined and the refusal
        // returns before splice(), which would take -1 for the last message.
        const place = company.chatMessages.findIndex(one => one.id === fields.strJlid)
        const message = company.chatMessages[place]
        if (!message) return refused('0002', '记录不存在')
        if (message.fromygbh !== user.id || message.isread === '1')
          return refused('0003', '只能删除自己未读的消息')
        company.chatMessages.splice(place, 1)
        return ok()
      },
    },
  }),
}
