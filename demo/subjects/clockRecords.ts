/*
 * Keeps the records of when employees came and went, their day notes and the state of their
 * monthly planning, and answers the requests that list and change them. Dates are held and
 * compared as text, so the parts that a request sends are first brought into the stored form:
 * padded for the days of records, unpadded for the months of schedules. An empty string stands for
 * a missing value in the tables and goes out as null. Parts of a wrong form raise a Misuse,
 * whereas a record that isn't found gets an ordinary reply.
 */
import type { Company, Subject } from '../company.ts'
import { at, day, past } from '../dates.ts'
import { Misuse, none, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { departmentName, isOneOf, personOf } from './staff.ts'

/** When somebody came or went, or a note about a day. */
export interface ClockRecord {
  id: string
  /** "上班", "下班" or "考勤说明". */
  kqlx: string
  ygbh: string
  /**
   * YYYY-MM-DD with leading zeros; the month's list matches the first seven characters, the day's
   * list the whole text.
   */
  kqrq: string
  /** When it happened and when it should have; both may be missing. */
  fhsj: string
  wcsj: string
  kqsm: string
}

/** Whether somebody's work has been planned for a month. */
interface Schedule {
  ygbh: string
  /** YYYY-M. */
  month: string
  /**
   * An empty state counts as 未排班 in the filter but is sent as null.
   */
  sfpb: string
  pbgk: string
}

declare module '../company.ts' {
  interface Company {
    clockRecords: ClockRecord[]
    schedules: Schedule[]
  }
}

/**
 * Times of day as HH:MM without a date; an empty one stays empty in the record.
 */
type Clocked = [kqlx: string, fhsj: string, wcsj: string, kqsm?: string]

const normal: Clocked[] = [
  ['上班', '08:52', '09:00'],
  ['下班', '18:00', '18:00'],
]

/** The days of two months, the latest first, in turn: only a few aren't as they should be. */
const days: Clocked[][] = [
  normal,
  [
    ['上班', '09:12', '09:00', '客户临时约早上看房'],
    ['下班', '18:20', '18:00'],
  ],
  normal,
  [
    ['上班', '09:00', '09:00'],
    ['下班', '17:31', '18:00'],
  ],
  [['考勤说明', '', '', '全天在外培训']],
  [
    ['上班', '', '09:00'],
    ['下班', '18:05', '18:00'],
  ],
  normal,
  [
    ['上班', '08:50', ''],
    ['下班', '', '18:00'],
  ],
  [],
  Array.from({ length: 12 }, (_, i): Clocked => [
    i % 2 ? '下班' : '上班',
    `${9 + i}:00`,
    i % 2 ? '18:00' : '09:00',
  ]),
]

/**
 * Sixty days for each of the first two employees. The second is one step ahead in `days`: for
 * yesterday the first gets the 09:12 arrival and the second a normal day.
 */
function seedClockRecords(company: Company): ClockRecord[] {
  const [me, manager] = company.employees
  return [me!, manager!].flatMap(({ id: ygbh }, k) =>
    Array.from({ length: 60 }, (_, back) =>
      // Who looks at the page in the morning has only come so far.
      (back ? days[(back + k) % days.length]! : normal.slice(0, 1)).map(([kqlx, fhsj, wcsj, kqsm = '']) => ({
        id: company.newId(),
        kqlx,
        ygbh,
        kqrq: day(-back),
        fhsj: fhsj && past(-back, fhsj.padStart(5, '0')),
        wcsj: wcsj && at(-back, wcsj),
        kqsm,
      })),
    )
      .reverse()
      .flat(),
  )
}

function seedSchedules({ employees }: Company): Schedule[] {
  // With a time of day the text is read as local time; a bare date would be read as UTC and could
  // fall on the day before.
  const today = new Date(`${day()}T12:00`)
  const states = [
    ['已排班', '早班 20 天，晚班 6 天，休息 4 天'],
    ['未排班', ''],
    ['已排班', ''],
    ['', ''],
  ]
  return [0, 1].flatMap(back => {
    // A month of -1 is valid: in January, back = 1 gives 1 December of the previous year. Using
    // the first avoids a day that a shorter month lacks.
    const first = new Date(today.getFullYear(), today.getMonth() - back, 1)
    const month = `${first.getFullYear()}-${first.getMonth() + 1}`
    return employees.map(({ id: ygbh }, i) => {
      // Last month everybody is planned; this month the four states take turns by employee.
      const [sfpb, pbgk] = back ? states[0]! : states[i % states.length]!
      return { ygbh, month, sfpb: sfpb!, pbgk: pbgk! }
    })
  })
}

const text = (value: string) => value || null

/**
 * The record's ygbh goes out as kqrbh. Name and department are looked up for each request and
 * aren't part of the record.
 */
function recordRow(company: Company, { ygbh, ...row }: ClockRecord) {
  const { ygxm, bmbh } = personOf(company, ygbh)
  return {
    ...row,
    kqrq: `${row.kqrq}T00:00:00`,
    fhsj: text(row.fhsj),
    wcsj: text(row.wcsj),
    kqsm: text(row.kqsm),
    kqrbh: ygbh,
    kqygxm: ygxm,
    kqbmbh: bmbh,
    kqbmmc: departmentName(company, bmbh),
  }
}

/** Hour and minute as the pages send them: two digits each, or none. */
function sentTime(date: string, hour: string, minute: string) {
  // Two empty parts mean no time. One part alone goes on to the check and fails there, as does "9"
  // instead of "09".
  if (!hour && !minute) return ''
  if (!/^([01]\d|2[0-3])$/.test(hour) || !/^[0-5]\d$/.test(minute))
    throw new Misuse(`"${hour}:${minute}" is no time of a day`)
  return `${date}T${hour}:${minute}:00`
}

/** The date in requests that send its parts without leading zeros. */
function sentDay(year: string, month: string, date = '1') {
  if (/^0/.test(month + date) || !/^\d{4}$/.test(year))
    throw new Misuse(`"${year}", "${month}" and "${date}" are no date without leading zeros`)
  // "2024", "3" and "7" give "2024-03-07", the form in which kqrq is stored.
  return [year, month.padStart(2, '0'), date.padStart(2, '0')].join('-')
}

export const clockRecords: Subject = {
  tables: { clockRecords: seedClockRecords, schedules: seedSchedules },

  operations: operations({
    /** A month's records. */
    GetDzkqByYgidFv: {
      needs: ['lj', 'ygbh', 'bmbh', 'strYear', 'strMonth'],
      answer({ company, fields }) {
        // The day takes its default and is cut off again: "2024" and "3" give "2024-03".
        const month = sentDay(fields.strYear, fields.strMonth).slice(0, 7)
        // filter() copies, so sorting doesn't move the table's records; the sort is stable, so
        // records of one day keep their order.
        const found = company.clockRecords
          .filter(one => one.ygbh === fields.ygbh && one.kqrq.startsWith(month))
          .sort((one, other) => one.kqrq.localeCompare(other.kqrq))
        // "2024-03-07" becomes "2024/3/7". The parameter hides the helper text() inside this
        // function only; the calls below mean the helper.
        const date = (text: string) => text.split('-').map(Number).join('/')
        return found.length
          ? ok(
              found.map(({ kqlx, fhsj, wcsj, kqrq }) => ({
                kqlx,
                fhsj: text(fhsj),
                wcsj: text(wcsj),
                kqrq: `${date(kqrq)} 0:00:00`,
              })),
            )
          : none()
      },
    },

    /** A day's records. */
    GetKqglListFv: {
      needs: ['lj', 'token', 'year', 'month', 'day', 'strbmbh', 'strygbh', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        const date = sentDay(fields.year, fields.month, fields.day)
        const found = company.clockRecords.filter(one => one.ygbh === fields.strygbh && one.kqrq === date)
        return page(found, fields, row => recordRow(company, row))
      },
    },

    GetKqglByIdFv: {
      needs: ['lj', 'strToken', 'strKqid'],
      answer({ company, fields }) {
        const found = company.clockRecords.find(one => one.id === fields.strKqid)
        return found ? ok([recordRow(company, found)]) : none()
      },
    },

    /** A note is always its writer's own. */
    AddKqsmFv: {
      needs: ['lj', 'strToken', 'strKqrq', 'strKqsm'],
      answer({ company, user, fields }) {
        const id = company.newId()
        company.clockRecords.push({
          id,
          kqlx: '考勤说明',
          ygbh: user.id,
          kqrq: fields.strKqrq,
          fhsj: '',
          wcsj: '',
          kqsm: fields.strKqsm,
        })
        return ok(id)
      },
    },

    UppdateKqsmFv: {
      needs: ['lj', 'strToken', 'strKqid', 'strKqsm'],
      answer({ company, fields }) {
        const found = company.clockRecords.find(one => one.id === fields.strKqid)
        if (!found) return refused('0001', '考勤信息不存在')
        found.kqsm = fields.strKqsm
        return ok()
      },
    },

    ModifyKqglFv: {
      needs: [
        ...(['lj', 'Czlx', 'strToken', 'strKqid', 'strKqlx', 'strBmbh', 'strYgbh', 'strKqrq'] as const),
        ...(['strHour', 'strMinute', 'strHours', 'strMinutes', 'strKqsm'] as const),
      ],
      answer({ company, user, fields }) {
        const found = company.clockRecords.find(one => one.id === fields.strKqid)
        if (!found) return refused('0001', '考勤信息不存在')
        // The right is checked against the employee of the stored record, so the strYgbh that is
        // sent has no say in it.
        if (!may(company, user, '考勤管理', '修改', found.ygbh))
          return refused('0001', '没有修改该员工考勤的权限')
        // The date comes from the record, not from strKqrq. strHour and strMinute make the actual
        // time, strHours and strMinutes the one that was due; a pair left empty clears its time.
        found.fhsj = sentTime(found.kqrq, fields.strHour, fields.strMinute)
        found.wcsj = sentTime(found.kqrq, fields.strHours, fields.strMinutes)
        found.kqsm = fields.strKqsm
        return ok()
      },
    },

    GetPbztListFv: {
      needs: ['lj', 'token', 'year', 'month', 'zt', 'strbmbh', 'strygbh', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        // Called only for its Misuse: the months of schedules have no leading zero, so "03" would
        // otherwise just match nothing.
        sentDay(fields.year, fields.month)
        const { strbmbh: strBmbh, strygbh: strYgbh } = fields
        // An empty zt lets every state through. 未排班 also finds an empty sfpb, so of the four
        // seeded states it matches the second and the fourth.
        const found = company.schedules.filter(
          one =>
            one.month === `${fields.year}-${fields.month}` &&
            (!fields.zt || (one.sfpb || '未排班') === fields.zt) &&
            isOneOf(company, one.ygbh, { strBmbh, strYgbh }),
        )
        return page(found, fields, ({ ygbh, month, sfpb, pbgk }) => {
          const { ygxm, zstp, bmmc } = personOf(company, ygbh)
          const [bcyear, bcyue] = month.split('-')
          return { ygxm, zstp: text(zstp), bmmc, sfpb: text(sfpb), pbgk: text(pbgk), bcyear, bcyue }
        })
      },
    },
  }),
}
