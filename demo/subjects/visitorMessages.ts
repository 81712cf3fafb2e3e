/*
 * Serves the messages that visitors leave on the company's web pages: employees list them, open
 * one, record how it was handled or delete it. The messages live in `company.visitorMessages` and
 * store people as ids. `row` turns a stored message into the reply, adding names and departments,
 * so the list and the single query return the same shape. Changes are written to the stored
 * message and appear in the next query.
 */
import type { Company, Subject } from '../company.ts'
import { isBetween, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { Misuse, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { isOneOf, personOf } from './staff.ts'

/** What a visitor of the company's web pages has left. */
interface VisitorMessage {
  id: string
  lysj: string
  xm: string
  sj: string
  nr: string
  /** The employee whom it belongs to; "0" = nobody. */
  ssrbh: string
  /** "1" = handled: by whom, when and how. */
  sfcl: string
  clrbh: string
  clsj: string
  clxq: string
}

declare module '../company.ts' {
  interface Company {
    visitorMessages: VisitorMessage[]
  }
}

/**
 * The four handling fields of an open message. They belong together: a handled message sets them
 * all in its place.
 */
const open = { sfcl: '0', clrbh: '', clsj: '', clxq: '' }

/**
 * Two cycles overlap so that the states mix: i % 4 = 1 belongs to nobody, and i % 3 = 2 is
 * handled. Message 5, for example, is both. A handled one is dated one step after its arrival: for
 * i = 2 the offsets are -2 and -1. The handler is the second employee, so the company needs at
 * least two.
 */
function seedMessages({ employees }: Company): VisitorMessage[] {
  const names = ['周先生', '林女士', '何先生', '郑女士']
  const wishes = [
    '想看翠湖花园的三居，周末有空。\r\n请先发户型图。',
    '请问首付三成可以做吗？',
    '有地铁口的两居出租吗？',
    '我的房子想委托出售，麻烦回电。',
  ]
  return Array.from({ length: 23 }, (_, i) => ({
    id: String(i + 1),
    lysj: past(-i, '10:20'),
    xm: turn(names, i),
    sj: `1390000${String(1000 + i)}`,
    nr: turn(wishes, i),
    ssrbh: i % 4 === 1 ? '0' : turn(employees, i % 5).id,
    ...(i % 3 === 2
      ? {
          sfcl: '1',
          clrbh: employees[1]!.id,
          clsj: past(1 - i, '15:30'),
          clxq: '已电话联系，\r\n约了看房。',
        }
      : open),
  }))
}

/** Nobody is responsible for some, and some are open. */
function row(company: Company, message: VisitorMessage) {
  // The id "0" becomes the number 0 and counts as no owner, so `personOf` is not asked for
  // somebody who does not exist. The owner's columns then fall back to "0" for the department and
  // null for the name.
  const owner = Number(message.ssrbh) ? personOf(company, message.ssrbh) : undefined
  const handler = message.clrbh ? personOf(company, message.clrbh) : undefined
  // The state is stored as text but sent as a number, so "1" goes out as 1. Filters on stored
  // messages still have to compare text.
  return {
    ...message,
    sfcl: Number(message.sfcl),
    clsj: message.clsj || null,
    clxq: message.clxq || null,
    ssbmbh: owner?.bmbh ?? '0',
    ssrmc: owner?.ygxm ?? null,
    cjrmc: handler?.ygxm ?? null,
    clbmbh: handler?.bmbh ?? null,
    clbmmc: handler?.bmmc ?? null,
    clrmc: handler?.ygxm ?? null,
  }
}

export const visitorMessages: Subject = {
  tables: { visitorMessages: seedMessages },

  operations: operations({
    GetXqlyListFv: {
      needs: [
        ...(['lj', 'strToken', 'strClzt', 'strRqlx', 'strKssj', 'strJssj'] as const),
        ...(['strBmbh', 'strYgbh', 'strGjz', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '需求留言', '查看'))
          return refused('1001', '没有查看权限', { count: 0, zjcount: 0 })
        // An empty state or date type switches its condition off. `strRqlx` is itself the name of
        // the column to compare, so it has to be `lysj` for the arrival or `clsj` for the
        // handling. The keyword may occur in the name, the number or the text.
        const rows = company.visitorMessages.filter(
          message =>
            isOneOf(company, message.ssrbh, fields) &&
            (!fields.strClzt || message.sfcl === fields.strClzt) &&
            (!fields.strRqlx ||
              isBetween(message[fields.strRqlx as 'lysj' | 'clsj'], fields.strKssj, fields.strJssj)) &&
            [message.xm, message.sj, message.nr].some(text => text.includes(fields.strGjz)),
        )
        return page(rows, fields, message => row(company, message))
      },
    },

    GetXqlyByIdFv: {
      needs: ['lj', 'strToken', 'strLyid'],
      answer({ company, fields }) {
        const message = company.visitorMessages.find(({ id }) => id === fields.strLyid)
        return message ? ok([row(company, message)]) : refused('0001', '留言不存在')
      },
    },

    ModifyLyxxFv: {
      needs: [
        ...(['lj', 'strToken', 'Czlx', 'strLyid', 'strClbmbh', 'strClrbh'] as const),
        ...(['strClrqsj', 'strClxq', 'strSfcl'] as const),
      ],
      answer({ company, fields }) {
        const message = company.visitorMessages.find(({ id }) => id === fields.strLyid)
        if (!message) return refused('0001', '留言不存在')
        if (fields.Czlx === '1') {
          // This puts a new array in place of the old one, so code that holds the earlier array
          // still sees the deleted message. Read the list from `company` each time.
          company.visitorMessages = company.visitorMessages.filter(one => one !== message)
          return ok()
        }
        // Checked before the first assignment, so a bad time leaves the message unchanged. An
        // empty time is allowed.
        if (fields.strClrqsj && !/^\d{4}-/.test(fields.strClrqsj))
          throw new Misuse(`ModifyLyxxFv: the year of strClrqsj "${fields.strClrqsj}" needs four digits`)
        // All four fields are overwritten together, whatever was sent: a form that leaves the text
        // empty clears the stored one.
        message.sfcl = fields.strSfcl
        message.clrbh = fields.strClrbh
        message.clsj = fields.strClrqsj.replace(' ', 'T')
        message.clxq = fields.strClxq
        return ok()
      },
    },
  }),
}
