/*
 * Holds dated notes on customers and records, lists them, and lets employees write, change, handle
 * and delete them. What a request says passes through `sentReminder`, which brings it into the
 * stored shape, and then either `addReminders` or an `Object.assign` puts it into
 * `company.reminders`. Whether a note is open or handled is changed by `handle` alone once it
 * exists, so that state, handler and time stay in step. Replies are built by `reminderRow`, which
 * adds the names that the stored row leaves out.
 */
import type { Company, Subject } from '../company.ts'
import { at, day, isBetween, now } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { mayChange, objectOf } from './objects.ts'
import { may } from './rights.ts'
import { type Employee, employeeOf, isOneOf, personOf } from './staff.ts'

/** A dated note on an object, for one employee to act on. */
interface Reminder {
  id: string
  /**
   * Kind and id of the object that the note is on: "6" goes with a customer, "14" with a record of
   * a form.
   */
  bdlb: string
  bdbh: string
  /** The follow-up that it came with; empty for one of its own. */
  gjid: string
  /**
   * One of the company's value list 提醒类型 in the seeded rows.
   */
  txlx: string
  txnr: string
  /** Who besides the reminded person may see it. */
  txfw: string
  /**
   * Begins with the date, year first, so that comparing as text orders by time.
   */
  txsj: string
  /** Who is reminded, who wrote it, and who handled it when. */
  txrbh: string
  djrbh: string
  /**
   * Empty while the reminder is open, like `clsj`; `handle` sets and clears the two together.
   */
  clrbh: string
  clsj: string
  /** "1" = handled. */
  sfcl: string
  /** "1" = comes again every `jgsz` `jgdw`. */
  sfzqtx: string
  jgsz: string
  jgdw: string
}

declare module '../company.ts' {
  interface Company {
    reminders: Reminder[]
  }
}

/** One for each type of reminder. */
const texts = [
  '电话回访，确认周末看房时间',
  '提醒客户带好身份证和购房资格证明\r\n再核对一遍看房路线',
  '客户生日，发送祝福',
  '合同即将到期，联系业主续签',
  '跟进首付款到账情况，必要时陪同客户去银行补充收入证明；如果贷款审批额度不足，提前沟通首付方案，并约好下一次面谈的时间和地点，避免影响过户',
  '给客户寄送楼盘资料',
]

/** Due from five days ago to in four days; the first employee has most. Some came with a follow-up. */
function seedReminders(company: Company): Reminder[] {
  // Both must exist: the second employee is the writer of each third reminder, the first is
  // reminded in four of five.
  const [me, manager] = company.employees
  const customers = company.customers.filter(one => one.zt)
  const noted = company.followUps.filter(one => !one.thid && ['6', '14'].includes(one.bdlb))

  // The remainders of `i` spread the cases. For i = 2 the note repeats yearly and was due three
  // days ago; for i = 5 it is handled and due today; for i = 4 somebody picked by `turn` is
  // reminded instead of the first employee.
  const reminder = (i: number, bdlb: string, bdbh: string, gjid = ''): Reminder => {
    const reminded = i % 5 === 4 ? turn(company.employees, i) : me!
    const [repeats, handled] = [i % 6 === 2, i % 7 === 5]
    return {
      id: company.newId(),
      bdlb,
      bdbh,
      gjid,
      txlx: turn(company.valueLists['提醒类型']!, i),
      txnr: turn(texts, i),
      txsj: at((i % 10) - 5, '09:00'),
      txfw: '本人',
      txrbh: reminded.id,
      djrbh: i % 3 ? reminded.id : manager!.id,
      sfcl: handled ? '1' : '0',
      clrbh: handled ? reminded.id : '',
      clsj: handled ? now(60 * (i + 1)) : '',
      sfzqtx: repeats ? '1' : '0',
      jgsz: repeats ? '1' : '0',
      jgdw: repeats ? '年' : '',
    }
  }
  // `i` starts again at 0 in each group. Of the 30 on customers each third goes to the first
  // customer, and of the ten on records six go to the first record (i = 0 and the odd ones), so
  // both have a list worth showing. The last group takes the follow-ups at 2, 17, 32 and so on,
  // and keeps their ids.
  return [
    ...Array.from({ length: 30 }, (_, i) => reminder(i, '6', turn(customers, i % 3 ? i : 0).id)),
    ...company.records
      .slice(0, 10)
      .map((one, i) => reminder(i, '14', (i % 2 ? company.records[0]! : one).id)),
    ...noted.filter((_, i) => i % 15 === 2).map((one, i) => reminder(i, one.bdlb, one.bdbh, one.id)),
  ]
}

/** A reminder as replies show it, in lists and alone. */
export function reminderRow(company: Company, reminder: Reminder) {
  // Later keys win, so a key that `objectOf` shares with the reminder would replace the stored
  // one. `djrbh2` is read from the reminder itself and stays the writer in any case.
  const reminded = personOf(company, reminder.txrbh)
  const handler = personOf(company, reminder.clrbh)
  return {
    ...reminder,
    ...objectOf(company, reminder.bdlb, reminder.bdbh),
    txrmc: reminded.ygxm,
    txbmbh: reminded.bmbh,
    txbmmc: reminded.bmmc,
    zstp: reminded.zstp,
    txygtp: reminded.zstp,
    clrmc: handler.ygxm,
    clbmbh: handler.bmbh,
    clbmmc: handler.bmmc,
    djrbh2: reminder.djrbh,
    djbmbh2: personOf(company, reminder.djrbh).bmbh,
  }
}

/**
 * Latest first, as `b` is compared with `a`.
 */
const byDate = (a: Reminder, b: Reminder) => b.txsj.localeCompare(a.txsj)

/**
 * `filter` makes a new array, so sorting it leaves the order of `company.reminders` alone;
 * `addReminders` and its caller count on that order.
 */
const remindersOf = (company: Company, bdlb: string, bdbh: string) =>
  company.reminders.filter(one => one.bdlb === bdlb && one.bdbh === bdbh).sort(byDate)

/** The writer keys that requests about reminders and follow-ups share. */
export const reminderFields = [
  ...(['strTxfw', 'strTxsj', 'strTxbmbh', 'strTxrbh', 'strTxnr', 'strSfzqtx', 'strJgsz', 'strJgdw'] as const),
]

type Sent = Record<(typeof reminderFields)[number], string>

/** What a request says about a reminder; its date may lack leading zeros. */
export const sentReminder = (sent: Sent) => ({
  txfw: sent.strTxfw,
  txnr: sent.strTxnr,
  txrbh: sent.strTxrbh,
  txsj: `${sent.strTxsj.slice(0, 10).replace(/\b\d\b/g, '0$&')}T00:00:00`,
  sfzqtx: sent.strSfzqtx === '1' ? '1' : '0',
  jgsz: sent.strJgsz || '0',
  jgdw: sent.strJgdw,
})

/** Writes a reminder for the named person and one for each further employee. */
export function addReminders(
  company: Company,
  user: Employee,
  row: Pick<Reminder, 'bdlb' | 'bdbh' | 'gjid' | 'txlx'> & ReturnType<typeof sentReminder>,
  others: string,
) {
  // The named person comes first and isn't repeated: "3" with the others "7;;3" gives "3" and "7",
  // as empty pieces are dropped too.
  const people = [row.txrbh, ...others.split(';').filter(id => id && id !== row.txrbh)]
  // Put at the front with the named person's first, so a caller finds that one at index 0. That
  // one alone keeps `gjid`; the copies for the others count as notes of their own.
  company.reminders.unshift(
    ...people.map((txrbh, i) => ({
      id: company.newId(),
      ...row,
      txrbh,
      gjid: i ? '' : row.gjid,
      djrbh: user.id,
      sfcl: '0',
      clrbh: '',
      clsj: '',
    })),
  )
}

/** Marks a reminder as handled by somebody, now, or as open again. */
export function handle(reminder: Reminder, user: Employee, sfcl: string) {
  // Without this, handling a reminder twice would replace the first handler and time.
  if (reminder.sfcl === sfcl) return
  Object.assign(
    reminder,
    sfcl === '1' ? { sfcl, clrbh: user.id, clsj: now() } : { sfcl, clrbh: '', clsj: '' },
  )
}

/**
 * Both the reminded employee and the writer are handed over as the people whom the right may rest
 * on.
 */
const mayOnReminder = (company: Company, user: Employee, right: string, { bdlb, bdbh, ...one }: Reminder) =>
  mayChange(company, user, '提醒信息', right, { bdlb, bdbh }, [one.txrbh, one.djrbh])

const writerFields = [
  ...(['lj', 'strToken', 'Czlx', 'strTxid', 'strBdlb', 'strBdbh', 'strTxlx', 'strSfcl'] as const),
  ...reminderFields,
]

export const reminders: Subject = {
  tables: { reminders: seedReminders },

  counters: {
    /** The user's open reminders that are due. */
    kytxvalue: (company, user) =>
      company.reminders.filter(
        one => one.txrbh === user.id && one.sfcl === '0' && isBetween(one.txsj, '', day()),
      ).length,
  },

  operations: operations({
    /** `strClZtlx` 1 = overdue; the other kinds say all in `strSfcl` and the dates. */
    GetKytxListFv_V3: {
      needs: [
        ...([
          'lj',
          'token',
          'gjz',
          'gjzlx',
          'strrqlx',
          'kssj',
          'jssj',
          'strSfcl',
          'strbmlx',
          'strbmbh',
        ] as const),
        ...([
          'strygbh',
          'PageNo',
          'PageSize',
          'strGjlx',
          'strTxlx',
          'strSfcl2',
          'strSfzqtx',
          'strClZtlx',
        ] as const),
      ],
      answer({ company, user, fields }) {
        // Asks for the right in general; the filter below then asks again for each reminder's
        // people.
        if (!may(company, user, '提醒信息', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const {
          strbmlx,
          strbmbh: strBmbh,
          strygbh: strYgbh,
          gjz,
          gjzlx,
          kssj,
          jssj,
          strSfcl,
          strSfcl2,
        } = fields
        // `strbmlx` chooses whether department and employee are matched against the reminded
        // person, the handler, or either. An unknown `gjzlx` leaves an empty text to search, which
        // fits an empty keyword and no other. A reminder is overdue from the day after its date:
        // "2024-05-10T00:00:00" isn't below "2024-05-10". That test ignores `sfcl`, so a list of
        // open ones needs `strSfcl` as well.
        const found = company.reminders.filter(one => {
          const people = { tx: [one.txrbh], cl: [one.clrbh] }[strbmlx] ?? [one.txrbh, one.clrbh]
          const date = fields.strrqlx === 'clsj' ? one.clsj : one.txsj
          const { khbh, gldxnr } = objectOf(company, one.bdlb, one.bdbh)
          const searched = { khbh, khmc: gldxnr, txnr: one.txnr }[gjzlx] ?? ''
          return (
            [one.txrbh, one.djrbh].some(id => may(company, user, '提醒信息', '查看', id)) &&
            people.some(id => isOneOf(company, id, { strBmbh, strYgbh })) &&
            isBetween(date, kssj, jssj) &&
            (!strSfcl || one.sfcl === strSfcl) &&
            (!strSfcl2 || one.sfcl === strSfcl2) &&
            (fields.strClZtlx !== '1' || one.txsj < day()) &&
            (!fields.strGjlx || one.bdlb === fields.strGjlx) &&
            (!fields.strTxlx || one.txlx === fields.strTxlx) &&
            (!fields.strSfzqtx || one.sfzqtx === fields.strSfzqtx) &&
            searched.includes(gjz.trim())
          )
        })
        return page(found.sort(byDate), fields, one => reminderRow(company, one))
      },
    },

    GetTxxxByKyidFv: {
      needs: ['lj', 'strToken', 'strKyid', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '提醒信息', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        return page(remindersOf(company, '6', fields.strKyid), fields, one => reminderRow(company, one))
      },
    },

    GetZnjlTxxxByIdFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer: ({ company, fields }) =>
        page(remindersOf(company, fields.strBdlb, fields.strBdbh), fields, one => reminderRow(company, one)),
    },

    GetTxxxByIdFv: {
      needs: ['lj', 'strToken', 'strId', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        // A single reminder still goes out as a list of one row.
        const reminder = company.reminders.find(one => one.id === fields.strId)
        return reminder ? ok([reminderRow(company, reminder)]) : none()
      },
    },

    EditTxxxFv: {
      needs: ['lj', 'strToken', 'strTxid', 'strSfcl'],
      answer({ company, user, fields }) {
        const reminder = company.reminders.find(one => one.id === fields.strTxid)
        if (!reminder) return refused('0001', '没有这条提醒')
        if (!mayOnReminder(company, user, '处理', reminder)) return refused('1001', '没有处理提醒权限')
        handle(reminder, user, fields.strSfcl)
        return ok()
      },
    },

    ModifyTxxxFv_V1: {
      needs: [...writerFields, 'strYgbhxx'],
      answer({ company, user, fields }) {
        const { strBdlb: bdlb, strBdbh: bdbh, strTxlx: txlx } = fields
        if (!employeeOf(company, fields.strTxrbh)) return refused('0001', '没有提醒员工')
        // Nobody answers for a new reminder yet, so the right is asked for the object alone.
        if (!mayChange(company, user, '提醒信息', '新增', { bdlb, bdbh }))
          return refused('1001', '没有新增提醒权限')
        // A date sent as "2024-5-3" is stored as "2024-05-03T00:00:00"; without the zeros it would
        // sort and compare wrongly as text.
        const row = { bdlb, bdbh, txlx, gjid: '', ...sentReminder(fields) }
        addReminders(company, user, row, fields.strYgbhxx)
        // Index 0 is the named person's reminder, because `addReminders` has just put it there.
        return ok(company.reminders[0]!.id)
      },
    },

    /** `Czlx` 2 edits, 3 deletes the reminder `strTxid`; its object stays, whatever the request says. */
    ModifyTxxxFv: {
      needs: writerFields,
      answer({ company, user, fields }) {
        const reminder = company.reminders.find(one => one.id === fields.strTxid)
        if (!reminder) return refused('0001', '没有这条提醒')
        // Any `Czlx` other than "3" is taken as an edit, here and below.
        const right = fields.Czlx === '3' ? '删除' : '修改'
        if (!mayOnReminder(company, user, right, reminder)) return refused('1001', `没有${right}提醒权限`)
        if (fields.Czlx === '3') {
          company.reminders.splice(company.reminders.indexOf(reminder), 1)
          return ok()
        }
        // `id`, `gjid`, the object and the writer aren't among these keys and so stay.
        Object.assign(reminder, { txlx: fields.strTxlx, ...sentReminder(fields) })
        // `sentReminder` carries no `sfcl`, so `handle` can still compare with the old state. An
        // empty `strSfcl` passes that same state and changes nothing.
        handle(reminder, user, fields.strSfcl || reminder.sfcl)
        return ok()
      },
    },
  }),
}
