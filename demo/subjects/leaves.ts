/*
 * Keeps a demo company's leaves, one row per person and day, and answers the calls that list,
 * read, add, change, delete and approve them. seedLeaves fills the table, and the operations then
 * work on that same array in place, so a change shows in the next answer. Rows go out through
 * leaveRow, which adds names and departments to a copy. ModifyQjglFv branches on Czlx: a new
 * request goes through daysOf and add, while the other kinds first look up the leave by strJqid.
 */
import type { Company, Subject } from '../company.ts'
import { day, isBetween, now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { Misuse, none, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'

/** Somebody doesn't work on one day, or on half of it. */
interface Leave {
  id: string
  ygbh: string
  jrrq: string
  jrlx: string
  /** "全天" or "半天". */
  jrsd: string
  bz: string
  /** "1" = approved, by whom and when. */
  sfsh: string
  shrbh: string
  shsj: string
  djrbh: string
  djsj: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    leaves: Leave[]
    leaveTypes: string[]
  }
}

const types = '事假 病假 年假 调休 婚假 产假'.split(' ')

/** Texts of 60 and 61 characters, a short one and none. */
const reason =
  '家中老人需要陪同去医院复查，上午先到店交接钥匙和当天的带看安排，客户已经逐一联系并改约到周末，如有急事请电话联系，谢谢。'
const reasons = [reason, `我${reason}`, '回老家办事', '']

function seedLeaves(company: Company): Leave[] {
  const [me, manager, director] = company.employees
  // The day falls as i grows, from day(3) for the first row to day(-19) for the last, which gives
  // the order the table promises. Rows 1, 4, 7 and so on have an approver, the rest are open.
  return Array.from({ length: 23 }, (_, i): Leave => {
    const approver = i % 3 === 1 ? turn([manager!, director!], i) : undefined
    return {
      id: company.newId(),
      ygbh: turn([me!, me!, manager!, company.employees[4] ?? me!], i).id,
      jrrq: day(3 - i),
      jrlx: turn(types, i),
      jrsd: i % 2 ? '半天' : '全天',
      bz: turn(reasons, i),
      sfsh: approver ? '1' : '0',
      shrbh: approver?.id ?? '',
      shsj: approver ? past(-i, '17:20') : '',
      djrbh: me!.id,
      djsj: past(-i, '09:40'),
    }
  })
}

/**
 * The stored row keeps its empty strings, while the reader gets null for a missing remark, time or
 * approver. An open leave has '' in shrbh, and the code counts on personOf returning an object
 * even then.
 */
function leaveRow(company: Company, row: Leave) {
  const person = personOf(company, row.ygbh)
  const approver = personOf(company, row.shrbh)
  return {
    ...row,
    jrrq: `${row.jrrq}T00:00:00`,
    bz: row.bz || null,
    shsj: row.shsj || null,
    ygxm: person.ygxm,
    bmbh: person.bmbh,
    bmmc: person.bmmc,
    zstp: person.zstp || null,
    shygxm: approver.ygxm || null,
    // The director answers to no department.
    shbmmc: (row.shrbh !== company.employees[2]!.id && approver.bmmc) || null,
  }
}

const module = '请假管理'

/** A request for several days is kept as one leave a day. */
function daysOf(first: string, last: string) {
  const days = []
  // A date without a time parses as UTC midnight and toISOString answers in UTC, so steps of
  // 86,400,000 ms hit each day once, whatever the local clock does. The first day is kept even
  // when last is empty or earlier. From 2024-02-28 to 2024-03-01 it gives three days, with
  // 2024-02-29 in the middle.
  for (let time = Date.parse(first); days.length < 31; time += 86_400_000) {
    const date = new Date(time).toISOString().slice(0, 10)
    if (days.length && date > last) break
    days.push(date)
  }
  return days
}

function add(
  company: Company,
  user: Employee,
  strYgbh: string,
  dates: string[],
  more: Pick<Leave, 'jrlx' | 'jrsd' | 'bz'>,
) {
  // One clash refuses the whole request before a row is added, so no part of it is stored. Two
  // half days on one date clash too, as jrsd isn't compared.
  if (company.leaves.some(one => one.ygbh === strYgbh && dates.includes(one.jrrq)))
    return refused('0002', '该信息已存在')
  for (const jrrq of dates)
    company.leaves.unshift({
      id: company.newId(),
      ygbh: strYgbh,
      jrrq,
      ...more,
      sfsh: '0',
      shrbh: '',
      shsj: '',
      djrbh: user.id,
      djsj: now(),
    })
  // daysOf yields at least one date, so the front row is a new one. Later days were put in front
  // of earlier ones, which makes this the id of the last day.
  return ok(company.leaves[0]!.id)
}

export const leaves: Subject = {
  tables: { leaves: seedLeaves, leaveTypes: () => types },

  operations: operations({
    GetQjglxFv: {
      needs: ['lj', 'token'],
      answer: ({ company }) => ok(company.leaveTypes.map(csmc => ({ csmc }))),
    },

    /** `rqlx` "1": by the day of the leave, "2": by that of its registration. */
    GetQjglListFv: {
      needs: ['lj', 'token', 'rqlx', 'kssj', 'jssj', 'strbmbh', 'strygbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, module, '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const { strbmbh: strBmbh, strygbh: strYgbh } = fields
        // The right is asked again for the employee of each leave, so two users can get different
        // rows from one request. An empty rqlx skips the date test.
        const found = company.leaves.filter(
          one =>
            may(company, user, module, '查看', one.ygbh) &&
            isOneOf(company, one.ygbh, { strBmbh, strYgbh }) &&
            (!fields.rqlx || isBetween(fields.rqlx === '1' ? one.jrrq : one.djsj, fields.kssj, fields.jssj)),
        )
        return page(found, fields, row => leaveRow(company, row))
      },
    },

    GetQjglByIdFv: {
      needs: ['lj', 'strToken', 'strJqid'],
      answer({ company, fields }) {
        const found = company.leaves.find(one => one.id === fields.strJqid)
        return found ? ok([leaveRow(company, found)]) : none()
      },
    },

    /** `Czlx` 1 asks for leave; of `strJqid` 2 changes it, 3 deletes it, 4 approves it, 5 takes that back. */
    ModifyQjglFv: {
      needs: [
        ...(['lj', 'Czlx', 'strToken', 'strJqid', 'strJqlx', 'strKssj', 'strJssj', 'strJqsd'] as const),
        ...(['strBmbh', 'strYgbh', 'strBz'] as const),
      ],
      answer({ company, user, fields }) {
        const { Czlx, strYgbh, strKssj } = fields
        const given = {
          jrlx: fields.strJqlx,
          jrsd: fields.strJqsd,
          bz: fields.strBz.replace(/\r?\n/g, '\r\n'),
        }
        if (Number(Czlx) < 3 && !/^\d{4}-\d\d-\d\d$/.test(strKssj))
          throw new Misuse(`"${strKssj}" is no day of a leave`)
        if (Czlx === '1') return add(company, user, strYgbh, daysOf(strKssj, fields.strJssj), given)

        const found = company.leaves.find(one => one.id === fields.strJqid)
        if (!found) return refused('0001', '请假信息不存在')
        if (Czlx === '2') {
          // The leave itself is left out of the search, or changing just its type or remark on the
          // same day would count as a duplicate.
          if (company.leaves.some(one => one !== found && one.ygbh === strYgbh && one.jrrq === strKssj))
            return refused('0002', '该信息已存在')
          Object.assign(found, { ...given, ygbh: strYgbh, jrrq: strKssj })
        } else if (Czlx === '3') company.leaves.splice(company.leaves.indexOf(found), 1)
        else {
          const approves = Czlx === '4'
          // Approving needs an open leave, taking back an approved one. With sfsh '1' and Czlx 4
          // both sides are true, which gives the refusal 已经审核.
          if ((found.sfsh === '1') === approves) return refused('0002', approves ? '已经审核' : '尚未审核')
          found.sfsh = approves ? '1' : '0'
          found.shrbh = approves ? user.id : ''
          found.shsj = approves ? now() : ''
        }
        return ok()
      },
    },
  }),
}
