/*
 * Keeps the viewings at which records were shown to somebody, and answers the queries and changes
 * on them. `company.viewings` is the shared state: it is seeded and sorted once, and later entries
 * are put in front. What the lists and the single query return passes through `viewingRow`, which
 * joins a viewing to its object, its people and its pictures. Both ways of adding, directly or
 * from an appointment, run through `addViewing`, so they share its checks. The picture helpers
 * also serve the visits.
 */
import type { Company, Subject } from '../company.ts'
import { at, isBetween } from '../dates.ts'
import { turn } from '../formFields.ts'
import { Misuse, none, ok, operations, page, refused } from '../operations.ts'
import { picturesOf } from './albums.ts'
import { mayChange, objectOf } from './objects.ts'
import { choiceRow } from './records.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** Records that were shown to somebody. */
interface Viewing {
  id: string
  /** The object that it belongs to, and the numbers of the records. */
  bdlb: string
  bdbh: string
  dkbdbh: string[]
  /** To the millisecond. */
  dksj: string
  dkpj: string
  /** Who led it, and who entered it. */
  dkrbh: string
  djrbh: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    viewings: Viewing[]
  }
}

/**
 * The empty text and the one with a line break give the lists an evaluation that is missing and
 * one that spans two lines.
 */
const texts = ['客户对户型满意，价格还想再谈。', '', '采光好\r\n楼层偏低，想看同小区高楼层。']

/**
 * Needs the employees, customers and records, and an `objectPictures` array to push to, before it
 * runs. A company with fewer than six employees gets the first one again as the last leader.
 */
function seedViewings(company: Company): Viewing[] {
  const [me, manager] = company.employees
  const leaders = [me!, me!, manager!, company.employees[5] ?? me!]
  // `i` varies the sample: it sets the age in days, the text, the leader and how many records were
  // shown. `slice(i % 3)` leaves three records for i = 0, two for i = 1 and one for i = 2.
  const viewing = (i: number, bdlb: string, bdbh: string, hour = 17): Viewing => {
    const row = {
      id: company.newId(),
      bdlb,
      bdbh,
      dkbdbh: [0, 1, 2].slice(i % 3).map(k => turn(company.records, i + k + 1).id),
      dksj: `${at(-i - 1, `${hour}:10`)}.${120 + i}`,
      dkpj: turn(texts, i),
      dkrbh: turn(leaders, i).id,
      djrbh: i % 5 === 4 ? manager!.id : me!.id,
    }
    // The row is built first because its pictures refer to its id. Every third viewing has some: i
    // = 0 gets 4, i = 3 gets 1, i = 6 gets 2 and i = 9 gets 3. The kind "28" has to match the one
    // that `viewingRow` asks for.
    addSeedPictures(company, { bdlb: '28', bdbh: row.id, tpmc: '带看图片' }, i % 3 ? 0 : 4 - (i % 4))
    return row
  }
  const [customer, ...others] = company.customers
  // The groups overlap in time, so only the final sort brings the whole list into the order newest
  // first. Comparing the times as text works because they are all written in the same form.
  return [
    ...Array.from({ length: 12 }, (_, i) => viewing(i, '6', customer!.id)),
    ...Array.from({ length: 10 }, (_, i) => viewing(i, '14', company.records[0]!.id, 10)),
    ...others.slice(0, 6).map((one, i) => viewing(i, '6', one.id, 13)),
    viewing(2, '21', '401', 9),
  ].sort((a, b) => b.dksj.localeCompare(a.dksj))
}

/** What was taken at a viewing or visit. */
export function addSeedPictures(
  company: Company,
  of: { bdlb: string; bdbh: string; tpmc: string },
  count: number,
) {
  // The picture's name is counted up from the owner's id: id 100 with a count of 3 gives flat-100,
  // flat-101 and flat-102. The id therefore has to be numeric. A count of 0 adds nothing.
  for (let i = 0; i < count; i++)
    company.objectPictures.push({
      ...of,
      id: company.newId(),
      tpbz: '',
      tplj: picture(`flat-${Number(of.bdbh) + i}`),
      sffm: '0',
      djrbh: company.employees[0]!.id,
      djsj: at(-1, '15:30'),
    })
}

/** The pictures of a row; for none some operations send an empty text. */
export function pictureList(company: Company, bdlb: string, bdbh: string) {
  // Only the id and the path go out, not the other columns of the picture.
  const rows = picturesOf(company, bdlb, bdbh)
  return rows.length ? rows.map(({ id, tplj }) => ({ id, tplj })) : ''
}

/**
 * Takes `dkbdbh` out of the row so that the stored array can go out as one text with commas, with
 * its length in `dpl`: three records give "5,6,7" and 3. The keys after `...row` replace stored
 * ones, which is how an empty evaluation becomes null. The leader and the person who entered the
 * viewing are looked up separately, as they may belong to different departments.
 */
function viewingRow(company: Company, { dkbdbh, ...row }: Viewing) {
  const { gldxlx, gldxnr, newbdid, sfygj, sfytx } = objectOf(company, row.bdlb, row.bdbh)
  const leader = personOf(company, row.dkrbh)
  const { bmbh } = personOf(company, row.djrbh)
  return {
    ...row,
    dkbdlb: '14',
    dkbdbh: dkbdbh.join(),
    dpl: dkbdbh.length,
    dkpj: row.dkpj || null,
    bdmc: gldxlx,
    gldxnr,
    newbdid,
    newsfygj: sfygj,
    newsfytx: sfytx,
    dkrmc: leader.ygxm,
    dkbmbh: leader.bmbh,
    dkbmmc: leader.bmmc,
    dkrzstp: leader.zstp || null,
    djbmbh: bmbh,
    ykrbh: row.djrbh,
    ykbmbh: bmbh,
    tplist: pictureList(company, '28', row.id),
  }
}

/**
 * Goes through the ids and not the records, so the result keeps the order of the ids. An id that
 * no record has adds nothing, and an id given twice gives its record twice.
 */
const shownRecords = (company: Company, origin: string, ids: string[]) =>
  ids.flatMap(id => company.records.filter(one => one.id === id)).map(one => choiceRow(company, one, origin))

/**
 * `as const` keeps the literal names, from which `Sent` derives its keys. Without it `Sent` would
 * accept any key, and a misspelt field would pass the type check.
 */
const writerFields = [
  ...(['lj', 'strToken', 'Czlx', 'strBdlb', 'strBdbh', 'strDkbdbh', 'strDkbdlb'] as const),
  ...(['strDksj', 'strDkpj', 'strDkid'] as const),
]
type Sent = Record<(typeof writerFields)[number], string>

/**
 * Checks the right on the object first and the required texts second, and stores nothing if either
 * fails. The signed-in employee becomes both leader and author. The reply carries the new id, and
 * its code tells a caller whether the viewing was stored.
 */
function addViewing(company: Company, user: Employee, fields: Sent) {
  const { strBdlb: bdlb, strBdbh: bdbh } = fields
  if (!mayChange(company, user, '带看管理', '新增', { bdlb, bdbh }))
    return refused('1001', '没有新增带看权限')
  if (!fields.strDkbdbh || !fields.strDkpj) return refused('0001', '请填写带看信息和评价')
  const id = company.newId()
  // The time is checked while the row is being built, so a bad one throws before the list changes.
  // Line breaks are stored as "\r\n"; the optional "\r" in the pattern keeps an existing pair from
  // being doubled.
  company.viewings.unshift({
    id,
    bdlb,
    bdbh,
    dkbdbh: fields.strDkbdbh.split(','),
    dksj: sentTime(fields.strDksj),
    dkpj: fields.strDkpj.replace(/\r?\n/g, '\r\n'),
    dkrbh: user.id,
    djrbh: user.id,
  })
  return ok(id)
}

/**
 * Puts a "T" between date and time and adds milliseconds: "10:00:00" at the end becomes
 * "10:00:00.000". An empty text is refused too, since `Date.parse` gives NaN for it.
 */
function sentTime(text: string) {
  if (Number.isNaN(Date.parse(text))) throw new Misuse(`"${text}" is no viewing's time`)
  return `${text.replace(' ', 'T')}.000`
}

export const viewings: Subject = {
  tables: { viewings: seedViewings },

  operations: operations({
    GetDkxxByBdlbBdbhFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '带看管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const { strBdlb, strBdbh } = fields
        // A viewing is found from either side: from the object it belongs to or, for kind "14",
        // from a record that was shown at it. The same record can thus list viewings of its own
        // and those held for customers.
        const found = company.viewings.filter(
          ({ bdlb, bdbh, dkbdbh }) =>
            (bdlb === strBdlb && bdbh === strBdbh) || (strBdlb === '14' && dkbdbh.includes(strBdbh)),
        )
        return page(found, fields, one => viewingRow(company, one))
      },
    },

    GetDkxxListFv: {
      needs: [
        ...(['lj', 'strToken', 'strRqlx', 'strKssj', 'strJssj', 'strBmbh', 'strYgbh'] as const),
        ...(['strGjz', 'strGjzlx', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '带看管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        // A viewing is visible if the user may see its leader or the person who entered it, but
        // the department and employee filter looks at the leader alone. The dates count only when
        // `strRqlx` is set. The keyword is trimmed, so one of blanks alone matches everything.
        const found = company.viewings.filter(
          one =>
            [one.dkrbh, one.djrbh].some(id => may(company, user, '带看管理', '查看', id)) &&
            isOneOf(company, one.dkrbh, fields) &&
            (!fields.strRqlx || isBetween(one.dksj, fields.strKssj, fields.strJssj)) &&
            one.dkpj.includes(fields.strGjz.trim()),
        )
        return page(found, fields, one => viewingRow(company, one))
      },
    },

    GetDkxxByIdFv: {
      needs: ['lj', 'strToken', 'strDkid', 'strBdlb'],
      answer({ company, fields }) {
        const found = company.viewings.find(one => one.id === fields.strDkid)
        return found ? ok([viewingRow(company, found)]) : none()
      },
    },

    /** The records of a viewing: by their numbers, and by the viewing's object, time and leader. */
    GetDkxqSubListFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'PageNo', 'PageSize'],
      // `strBdbh` holds several record ids here, separated by commas, and the rows follow their
      // order.
      answer: ({ company, fields, service }) =>
        page(shownRecords(company, service.origin, fields.strBdbh.split(',')), fields),
    },
    GetDkxqListFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strDksj', 'strDkrbh', 'strDkbmbh', 'PageNo', 'PageSize'],
      answer({ company, fields, service }) {
        // Without an id, the viewing is recognised by object, time, leader and the leader's
        // department together. The time has to be equal to the millisecond, and its blank is
        // turned into the stored "T" before the comparison. If nothing matches, the answer is an
        // empty page and not a refusal.
        const found = company.viewings.find(
          ({ bdbh, dksj, dkrbh }) =>
            bdbh === fields.strBdbh &&
            dksj === fields.strDksj.replace(' ', 'T') &&
            dkrbh === fields.strDkrbh &&
            personOf(company, dkrbh).bmbh === fields.strDkbmbh,
        )
        return page(shownRecords(company, service.origin, found?.dkbdbh ?? []), fields)
      },
    },

    /** `Czlx` 1 adds a viewing, 2 changes the evaluation of `strDkid`, 3 deletes it with its pictures. */
    ModifyDkjlFv: {
      at: ({ Czlx }) => (Czlx === '3' ? 'filehost' : undefined),
      needs: writerFields,
      answer({ company, user, fields }) {
        // Adding comes before the lookup because a new viewing has no `strDkid` to be found by.
        if (fields.Czlx === '1') return addViewing(company, user, fields)
        const found = company.viewings.find(one => one.id === fields.strDkid)
        if (!found) return refused('0001', '带看信息不存在')
        // Deletion changes the array in place. Any other value of `Czlx` that gets this far
        // replaces the evaluation and leaves object, time and records as they were.
        if (fields.Czlx === '3') company.viewings.splice(company.viewings.indexOf(found), 1)
        else found.dkpj = fields.strDkpj.replace(/\r?\n/g, '\r\n')
        return ok(found.id)
      },
    },

    /** The records that the appointment `strYkid` was made for. */
    GetYkZDkxqFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'strYkbdlb', 'strYkbdbh', 'strYkid'],
      answer({ company, fields, service }) {
        const found = shownRecords(company, service.origin, fields.strYkbdbh.split(','))
        // The record's id goes out as `jlid` here, and the key `id` is left out.
        const rows = found.map(({ id, ...row }) => ({ ...row, jlid: id }))
        return rows.length ? ok(rows) : none()
      },
    },

    /** Adds the viewing that an appointment has led to. */
    ModifyDkjlFv_V1: {
      needs: [...writerFields, 'strYkid'],
      answer({ company, user, fields }) {
        // The appointment is looked up first, so an unknown one leaves no viewing behind.
        const appointment = company.appointments.find(one => one.id === fields.strYkid)
        if (!appointment) return refused('0001', '约看信息不存在')
        const reply = addViewing(company, user, fields)
        // Only a stored viewing marks the appointment. If `addViewing` refuses, for example
        // because the evaluation is empty, `sfdk` stays as it was and the employee can send the
        // form again.
        if (reply.returnModel.code === '1000') appointment.sfdk = '1'
        return reply
      },
    },
  }),
}
