/*
 * Keeps the appointments at which records are to be shown, made for an object such as a customer
 * or a record, and lists, adds, changes and deletes them. An appointment stores just the ids of
 * its object, its people and the records to be seen; names and titles are looked up for each row
 * when a list is sent. The list is sorted when seeded and later additions go to the front, so
 * requests can page through it as it stands. Seeding reads employees, forms, records and
 * customers, which must exist before it.
 */
import type { Company, Subject } from '../company.ts'
import { at, isBetween, now } from '../dates.ts'
import { turn } from '../formFields.ts'
import { Misuse, none, ok, operations, page, refused } from '../operations.ts'
import { mayChange, objectOf } from './objects.ts'
import { may } from './rights.ts'
import { isOneOf, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** A time at which somebody is to be shown records. */
interface Appointment {
  id: string
  /** The object that it was made for. */
  bdlb: string
  /**
   * Together with `bdlb` this names the object; requests for one object's appointments compare
   * both.
   */
  bdbh: string
  /** Category and numbers of what is to be seen. */
  ykbdlb: string
  /**
   * Kept as a list, although requests send the ids and rows return them as one text with commas.
   * It may be empty.
   */
  ykbdbh: string[]
  yksj: string
  /** Title, text and picture with which it is shared. */
  ykfxbt: string
  ykfxnr: string
  tplj: string
  /** "1" = it has taken place. */
  sfdk: string
  /** Who made it (unknown for some), and who entered it, and when. */
  ykrbh: string
  djrbh: string
  djsj: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    appointments: Appointment[]
  }
}

const texts = ['周末统一看房，请带好身份证件。', '', '业主在家，可当面谈价格。\r\n地铁口集合。']

function seedAppointments(company: Company): Appointment[] {
  const [me, manager, director] = company.employees
  // Groups the records by form, in the order of the forms; the first group serves as flats and the
  // second as projects. A company with fewer forms gets empty lists.
  const [flats = [], projects = []] = company.forms.map(({ id }) =>
    company.records.filter(one => one.bdid === id),
  )
  // The index sets the variety: 2, 1, 3 or 0 records by i % 4, and a day that moves back by one
  // each time. For i = 0 that is two records, three days ahead at 18:15; for i = 1 one record, two
  // days ahead at 17:30. Where there are no projects, a flat takes their place.
  const appointment = (i: number, bdlb: string, bdbh: string, hour = 18): Appointment => ({
    id: company.newId(),
    bdlb,
    bdbh,
    ykbdlb: '14',
    ykbdbh: [turn(flats, i + 5), turn(projects.length ? projects : flats, i), turn(flats, i + 6)]
      .slice(0, [2, 1, 3, 0][i % 4])
      .map(one => one.id),
    yksj: at(3 - i, `${hour - (i % 3)}:${i % 6 ? '30' : '15'}`),
    ykfxbt: i % 5 ? '约看分享合集' : '本周好房',
    ykfxnr: turn(texts, i),
    tplj: i % 3 ? picture(`flat-${i}`) : '/fvxcxtp/common/list_no_img.png',
    // The first four are still to come.
    sfdk: i > 3 && i % 3 === 1 ? '1' : '0',
    ykrbh: i % 7 === 4 ? '' : turn([me!, me!, manager!], i).id,
    djrbh: i % 5 === 3 ? director!.id : me!.id,
    djsj: at(-i - 1, `${hour}:25`),
  })
  const [customer, ...others] = company.customers
  const [record] = company.records
  // Each group has its own base hour, which also goes into the time of entry, so groups that share
  // a day still have a definite order. The last entry overrides the records with an object of
  // another category, "21". At least two customers are needed, as `others[0]` is taken for
  // granted.
  return [
    ...Array.from({ length: 23 }, (_, i) => appointment(i, '6', customer!.id)),
    ...Array.from({ length: 10 }, (_, i) => appointment(i, '14', record!.id, 12)),
    ...others.slice(0, 6).map((one, i) => appointment(i, '6', one.id, 14)),
    { ...appointment(0, '6', others[0]!.id, 10), ykbdlb: '21', ykbdbh: ['401'] },
  ].sort((a, b) => b.djsj.localeCompare(a.djsj))
}

/**
 * `ykbdbh` is taken out of the row because it is a list in storage and has to leave as text.
 */
function appointmentRow(company: Company, { ykbdbh, ...row }: Appointment) {
  const { gldxlx, gldxnr, newbdid, sfygj, sfytx } = objectOf(company, row.bdlb, row.bdbh)
  // Looked up in the order of the ids, with the appointment's one category for all of them.
  const booked = ykbdbh.map(id => objectOf(company, row.ykbdlb, id))
  const maker = personOf(company, row.ykrbh)
  // The fields ending in 2 are parallel lists joined by commas: the second part of `gldxnr2`
  // belongs to the second id in `ykbdbh`. No records give empty texts. The fields without the 2
  // describe the object that the appointment was made for.
  return {
    ...row,
    ykfxnr: row.ykfxnr || null,
    ykbdbh: ykbdbh.join(),
    gldxid2: ykbdbh.join(),
    gldxnr2: booked.map(one => one.gldxnr).join(),
    bdmc2: booked.map(one => one.gldxlx).join(),
    newbdid2: booked.map(one => one.newbdid).join(),
    sfygj2: booked.map(one => one.sfygj).join(),
    sfytx2: booked.map(one => one.sfytx).join(),
    bdmc: gldxlx,
    gldxnr,
    newbdid,
    newsfygj: sfygj,
    newsfytx: sfytx,
    djbmbh: personOf(company, row.djrbh).bmbh,
    ykrmc: maker.ygxm || null,
    ykbmbh: maker.bmbh,
    ykbmmc: maker.bmmc || null,
    ykrzstp: maker.zstp || null,
  }
}

/** An appointment's time as the pages send it. */
function sentTime(text: string) {
  // Seconds and milliseconds must be zero, so a time such as "2024-05-01 14:30:15.000" is refused
  // as misuse.
  if (!/^\d{4}-\d\d-\d\d \d\d:\d\d:00\.000$/.test(text))
    throw new Misuse(`"${text}" is no appointment's time`)
  // Cuts off the milliseconds and puts a "T" for the space: "2024-05-01 14:30:00.000" becomes
  // "2024-05-01T14:30:00".
  return text.slice(0, 19).replace(' ', 'T')
}

export const appointments: Subject = {
  tables: { appointments: seedAppointments },

  operations: operations({
    /** The forms whose records an object can be shown; the company's last customer can't be shown any. */
    GetYkxxByBdlbBdbhFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh'],
      answer({ company, fields }) {
        if (fields.strBdlb === '6' && fields.strBdbh === company.customers.at(-1)!.id) return none()
        // Forms without any searched fields are left out. Each form of the company must have an
        // entry in `recordForms`, as the lookup is not checked.
        const forms = company.forms.filter(({ id }) => company.recordForms[id]!.searched.length)
        const each = (values: string[]) => values.map(value => `${value};`).join('')
        // Names first, then ids in the same order, and each value ends with a semicolon: forms A
        // and B with the ids 1 and 2 give "A;B;&&1;2;".
        return ok(`${each(forms.map(one => one.mkmc))}&&${each(forms.map(one => one.id))}`)
      },
    },

    GetYkglListByBdlbBdbhFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '约看管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const found = company.appointments.filter(
          one => one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh,
        )
        return page(found, fields, one => appointmentRow(company, one))
      },
    },

    GetYkglListFv: {
      needs: [
        ...(['lj', 'strToken', 'strRqlx', 'strKssj', 'strJssj', 'strBmbh', 'strYgbh'] as const),
        ...(['strGjz', 'strGjzlx', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '约看管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        // The right to see may come through the maker or through who entered it, but the staff
        // filter looks at the maker alone. An empty `strRqlx` skips the time range, and an empty
        // search text matches every appointment.
        const found = company.appointments.filter(
          one =>
            [one.ykrbh, one.djrbh].some(id => may(company, user, '约看管理', '查看', id)) &&
            isOneOf(company, one.ykrbh, fields) &&
            (!fields.strRqlx || isBetween(one.yksj, fields.strKssj, fields.strJssj)) &&
            one[fields.strGjzlx as 'ykfxbt' | 'ykfxnr'].includes(fields.strGjz.trim()),
        )
        return page(found, fields, one => appointmentRow(company, one))
      },
    },

    GetYkxxByYkidFv: {
      needs: ['lj', 'strToken', 'strYkid'],
      answer({ company, fields }) {
        const found = company.appointments.find(one => one.id === fields.strYkid)
        return found ? ok([{ yksj: found.yksj, ykfxbt: found.ykfxbt, ykfxnr: found.ykfxnr || null }]) : none()
      },
    },

    /** `Czlx` 1 adds an appointment, 2 changes the time of `strYkid` and how it is shared. */
    ModifyYkjlFv: {
      needs: [
        ...(['lj', 'strToken', 'Czlx', 'strBdlb', 'strBdbh', 'strYkbdbh', 'strYkbdlb'] as const),
        ...(['strYksj', 'strYkfxbt', 'strYkfxnr', 'strYkid'] as const),
      ],
      answer({ company, user, fields }) {
        const { strBdlb: bdlb, strBdbh: bdbh } = fields
        // Worked out before the two cases part, so a malformed time throws before anything is
        // added or changed. Line breaks become "\r\n" whichever way they were sent; those that
        // already are stay single.
        const changes = {
          yksj: sentTime(fields.strYksj),
          ykfxbt: fields.strYkfxbt,
          ykfxnr: fields.strYkfxnr.replace(/\r?\n/g, '\r\n'),
        }
        const message = (text: string, value: string) => ({
          returnModel: { code: '1000', message: text, value },
        })
        if (fields.Czlx === '2') {
          const found = company.appointments.find(one => one.id === fields.strYkid)
          if (!found) return refused('0001', '约看信息不存在')
          // Replaces the time, title and text and nothing else: the records, the maker and the
          // time of entry stay as they were.
          Object.assign(found, changes)
          return message('约看信息修改成功', found.id)
        }
        if (!mayChange(company, user, '约看管理', '新增', { bdlb, bdbh }))
          return refused('1001', '没有新增约看权限')
        // Also keeps the split below from storing one empty id, since splitting an empty text
        // gives a list with one empty entry.
        if (!fields.strYkbdbh) return refused('0001', '请选择约看信息')
        const id = company.newId()
        // At the front, to keep the newest first. The user counts both as maker and as who entered
        // it.
        company.appointments.unshift({
          id,
          bdlb,
          bdbh,
          ykbdlb: fields.strYkbdlb,
          ykbdbh: fields.strYkbdbh.split(','),
          ...changes,
          tplj: '',
          sfdk: '0',
          ykrbh: user.id,
          djrbh: user.id,
          djsj: now(),
        })
        return message('约看信息新增成功', id)
      },
    },

    DeleteYkxxById: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, fields }) {
        const place = company.appointments.findIndex(one => one.id === fields.strId)
        // Has to be checked before the removal: `splice` counts -1 from the end and would take out
        // the last appointment.
        if (place < 0) return refused('0001', '约看信息不存在')
        company.appointments.splice(place, 1)
        return ok()
      },
    },
  }),
}
