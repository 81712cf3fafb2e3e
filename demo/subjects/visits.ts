/*
 * Keeps the meetings with clients from plan through outcome to audit. `company.visits` holds them,
 * and `company.visitForms` says which fields of its own a company adds for a kind of record.
 * Queries filter the list and pass each hit through `visitRow`. Changes come through one operation
 * whose `Czlx` decides which group of fields is written: the plan, the outcome or the audit. Times
 * are stored as text, and an empty text stands for a time that is not known.
 */
import type { Company, Subject } from '../company.ts'
import { at, isBetween, now } from '../dates.ts'
import { chunkNames, type Field, field, sentValues, singleBlock, turn, writeValues } from '../formFields.ts'
import { Misuse, none, ok, operations, page, refused } from '../operations.ts'
import { everyKind } from './followUps.ts'
import { mayChange, objectOf } from './objects.ts'
import { may } from './rights.ts'
import { isOneOf, personOf } from './staff.ts'
import { addSeedPictures, pictureList } from './viewings.ts'

/** A meeting with a client, planned and then held. */
interface Visit {
  id: string
  bdlb: string
  bdbh: string
  /** Planned and actual time, and the place. */
  yjdfsj: string
  sjdfsj: string
  dfdd: string
  bz: string
  /** "1" = it has taken place; "1" = it has been audited, and by whom. */
  sfdf: string
  sfsh: string
  shrbh: string
  djrbh: string
  djsj: string
  /** The values of the company's own fields. */
  extra: Record<string, string>
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    visits: Visit[]
    /** The company's own fields of visits, by form id. */
    visitForms: Record<string, Field[]>
  }
}

/**
 * Relies on the company's employees, customers and records, and on `objectPictures` being there
 * already. The second employee audits, and every fourth visit of a group is entered by the third.
 */
function seedVisits(company: Company): Visit[] {
  const [me, manager, director] = company.employees
  // The first is still to come.
  const visit = (i: number, bdlb: string, bdbh: string, hour = 17): Visit => {
    // Visit 0 lies two days ahead, the others `i` days back: i = 3 gives -3.
    const days = i ? -i : 2
    // The remainder by 3 sets the state: 0 is only planned, 1 has taken place, 2 has also been
    // audited. So no seeded visit is audited without having been held, and the future visit 0
    // counts as planned.
    const visited = i % 3 !== 0
    const audited = i % 3 === 2
    // Where i % 6 = 4 the visit has taken place but has no actual time, so the lists also show
    // that case.
    const row = {
      id: company.newId(),
      bdlb,
      bdbh,
      yjdfsj: at(days, `${hour}:${i % 4 === 3 ? '15' : '30'}`),
      sjdfsj: visited && i % 6 !== 4 ? at(days, `${hour}:50`) : '',
      dfdd: i % 4 === 2 ? '' : turn(['翠苑店会议室', '客户公司'], i),
      bz: i % 5 === 1 ? '客户希望下周再谈一次付款方式。' : '',
      sfdf: visited ? '1' : '0',
      sfsh: audited ? '1' : '0',
      shrbh: audited ? manager!.id : '',
      djrbh: turn([me!, me!, me!, director!], i).id,
      djsj: at(-i - 1, `${hour}:40`),
      extra: {},
    }
    // Only a visit that was held has pictures, i % 4 of them: 1 for i = 5 and none for i = 4. The
    // kind "29" is the one `visitRow` reads.
    addSeedPictures(company, { bdlb: '29', bdbh: row.id, tpmc: '面访图片' }, visited ? i % 4 : 0)
    return row
  }
  const [customer, ...others] = company.customers
  // Sorted by the time of entry and not by the planned time. A visit added later is entered now,
  // so putting it in front keeps this order.
  return [
    ...Array.from({ length: 12 }, (_, i) => visit(i, '6', customer!.id)),
    ...Array.from({ length: 10 }, (_, i) => visit(i, '14', company.records[0]!.id, 10)),
    ...others.slice(0, 6).map((one, i) => visit(i, '6', one.id, 16)),
    visit(1, '18', '901', 12),
  ].sort((a, b) => b.djsj.localeCompare(a.djsj))
}

/**
 * The company's own values are spread first, so a field of theirs that shares a name with a
 * built-in column cannot replace it. Empty times and texts go out as null. The author's id and
 * department are each sent under two names.
 */
function visitRow(company: Company, { extra, ...row }: Visit) {
  const { gldxlx, gldxnr, newbdid, sfygj, sfytx } = objectOf(company, row.bdlb, row.bdbh)
  const { ygxm, bmbh, bmmc, zstp } = personOf(company, row.djrbh)
  return {
    ...extra,
    ...row,
    yjdfsj: row.yjdfsj || null,
    sjdfsj: row.sjdfsj || null,
    dfdd: row.dfdd || null,
    bz: row.bz || null,
    bdmc: gldxlx,
    gldxnr,
    newbdid,
    sfygj,
    sfytx,
    djrmc: ygxm,
    djbmmc: bmmc,
    djrzstp: zstp || null,
    djbmbh: bmbh,
    djbmbh2: bmbh,
    djrbh2: row.djrbh,
    tplist: pictureList(company, '29', row.id),
  }
}

/**
 * Only kind "14" can have fields of its own, and they are looked up by the form of the record. In
 * all other cases the result is an empty list, so callers need no check.
 */
const fieldsFor = (company: Company, bdlb: string, bdbh: string) =>
  (bdlb === '14' && company.visitForms[objectOf(company, bdlb, bdbh).newbdid]) || []

/** A time as the pages send it, or none. */
function sentTime(text: string) {
  // An empty text passes through as it is; otherwise the time needs hours and minutes without
  // seconds, which are added here: "14:05" ends up as "14:05:00".
  if (text && !/^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(text)) throw new Misuse(`"${text}" is no visit's time`)
  return text && `${text.replace(' ', 'T')}:00`
}

export const visits: Subject = {
  tables: {
    visits: seedVisits,
    // Only the first form gets fields of its own, so the forms have to be filled before this
    // table.
    visitForms: company => ({
      [company.forms[0]!.id]: [...everyKind(company), field('客户身份证', '客户身份证', '文本')],
    }),
  },

  operations: operations({
    GetYfBgzdFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strDbid'],
      answer: ({ company, fields }) => ok(singleBlock(fieldsFor(company, fields.strBdlb, fields.strBdbh))),
    },

    GetMfxxByBdlbBdbhFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'strBdid', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '面访管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const found = company.visits.filter(one => one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh)
        return page(found, fields, one => visitRow(company, one))
      },
    },

    GetMfxxListFv: {
      needs: [
        ...(['lj', 'strToken', 'strRqlx', 'strKssj', 'strJssj', 'strBmlx', 'strBmbh', 'strYgbh'] as const),
        ...(['strGjz', 'strGjzlx', 'strSfdf', 'strSfsh', 'strBdlb', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '面访管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const found = company.visits.filter(one => {
          // `strBmlx` chooses whose department and name are filtered: the author for "djr", the
          // auditor for "shr", and either of them for other values. The right to see the visit
          // depends on the author in all three cases.
          const people = { djr: [one.djrbh], shr: [one.shrbh] }[fields.strBmlx] ?? [one.djrbh, one.shrbh]
          const date = one[fields.strRqlx as 'yjdfsj' | 'sjdfsj']
          // With a date filter, a visit that lacks the chosen time is left out instead of being
          // compared. `strGjzlx` has to name `dfdd` or `bz` even when the keyword is empty,
          // because the column is read before the keyword is tried.
          return (
            may(company, user, '面访管理', '查看', one.djrbh) &&
            people.some(id => isOneOf(company, id, fields)) &&
            (!fields.strRqlx || (!!date && isBetween(date, fields.strKssj, fields.strJssj))) &&
            (!fields.strSfdf || one.sfdf === fields.strSfdf) &&
            (!fields.strSfsh || one.sfsh === fields.strSfsh) &&
            (!fields.strBdlb || one.bdlb === fields.strBdlb) &&
            one[fields.strGjzlx as 'dfdd' | 'bz'].includes(fields.strGjz.trim())
          )
        })
        return page(found, fields, one => visitRow(company, one))
      },
    },

    /** The kinds of object that visits belong to. */
    GetMfGllxFv: {
      needs: ['lj', 'strToken'],
      // The answer is the same for each company. The ids are numbers here, while visits store the
      // kind as text.
      answer: () =>
        ok([
          { Name: '客户', Id: 6 },
          { Name: '房源与项目记录', Id: 14 },
        ]),
    },

    GetMfxxByIdFv: {
      needs: ['lj', 'strToken', 'strMfid', 'strBdlb'],
      answer({ company, fields }) {
        const found = company.visits.find(one => one.id === fields.strMfid)
        return found ? ok([visitRow(company, found)]) : none()
      },
    },

    /** `Czlx` 1 adds a visit; of `strMfid` 2 changes all, 3 deletes it, 4 says how it went, 5 audits it or takes that back. */
    ModifyMfjlFv: {
      at: ({ Czlx }) => (Czlx === '3' || Czlx === '5' ? 'filehost' : undefined),
      needs: [
        ...(['lj', 'strToken', 'Czlx', 'strBdlb', 'strBdbh', 'strYjdfsj', 'strDfdd', 'strSjdfsj'] as const),
        ...(['strBz', 'strMfid', 'strSfdf', 'strSfsh'] as const),
        ...chunkNames('', 6),
      ],
      answer({ company, user, fields }) {
        const { Czlx, strBdlb: bdlb, strBdbh: bdbh } = fields
        const found = company.visits.find(one => one.id === fields.strMfid)
        // From here on a missing visit can only mean `Czlx` 1, which is what the `found!` below
        // rely on.
        if (Czlx !== '1' && !found) return refused('0001', '面访信息不存在')
        if (Czlx === '3') {
          company.visits.splice(company.visits.indexOf(found!), 1)
          return ok()
        }

        // The auditor follows from the state: "1" records the signed-in employee, and any other
        // value clears the id, so a withdrawn audit keeps no name.
        const audit = { sfsh: fields.strSfsh, shrbh: fields.strSfsh === '1' ? user.id : '' }
        // A full change counts as an audit only if it alters the state. With "0" stored, sending
        // "0" is a plain edit, while sending "1" needs the right to audit.
        const audits = Czlx === '5' || (Czlx === '2' && found!.sfsh !== fields.strSfsh)
        if (audits && !may(company, user, '面访管理', '审核')) return refused('0001', '没有审核面访权限')
        if (audits) Object.assign(found!, audit)
        if (Czlx === '5') return ok()

        // For an existing visit the stored object decides which fields apply, and the object that
        // was sent is used only for a new one.
        const extraFields = fieldsFor(company, found?.bdlb ?? bdlb, found?.bdbh ?? bdbh)
        // A copy, so the stored values stay untouched until the final assignment; a new visit
        // starts with none. Values already stored are carried over into it.
        const extra = { ...found?.extra }
        writeValues(extra, sentValues(fields, '', 6, extraFields), extraFields)
        const outcome = {
          sjdfsj: sentTime(fields.strSjdfsj),
          bz: fields.strBz.replace(/\r?\n/g, '\r\n'),
          sfdf: fields.strSfdf,
          extra,
        }
        const plan = { yjdfsj: sentTime(fields.strYjdfsj), dfdd: fields.strDfdd }
        if (found) {
          // `Czlx` 2 writes plan and outcome. For 4 the last argument is false, which
          // `Object.assign` ignores, so reporting how a visit went cannot move its planned time or
          // place.
          Object.assign(found, outcome, Czlx === '2' && plan)
          return ok()
        }
        if (!mayChange(company, user, '面访管理', '新增', { bdlb, bdbh }))
          return refused('1001', '没有新增面访权限')
        const id = company.newId()
        // Built from the same groups as a change, plus the author and the time of entry, which
        // later changes leave alone.
        company.visits.unshift({
          id,
          bdlb,
          bdbh,
          ...plan,
          ...outcome,
          ...audit,
          djrbh: user.id,
          djsj: now(),
        })
        return ok(id)
      },
    },
  }),
}
