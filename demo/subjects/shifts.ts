/*
 * Keeps the company's list of work shifts, filled at the start from a fixed table, and lets
 * clients page through it and add, change or delete entries. One operation handles the three kinds
 * of change: it looks up the shift first, settles deletion, and then checks times and name before
 * it writes.
 */
import type { Subject } from '../company.ts'
import { Misuse, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'

/** When a shift begins and ends: HH:mm:ss. */
interface Shift {
  id: string
  kqmc: string
  kssj: string
  jssj: string
}

declare module '../company.ts' {
  interface Company {
    shifts: Shift[]
  }
}

/**
 * Name, beginning and end are separated by single spaces, so a name must not contain one.
 */
const known = [
  ...['早班 08:30:00 17:30:00', '晚班 13:00:00 21:30:00', '夜间值守 16:00:00 24:00:00'],
  ...['行政班 09:00:00 18:00:00', '周末班 10:00:00 19:00:00', '半天班 08:30:00 12:00:00'],
  ...['驻场早班 08:00:00 16:00:00', '驻场晚班 12:00:00 20:00:00', '机动班 10:30:00 19:30:00'],
  ...['带看班 09:30:00 18:30:00', '开盘班 07:00:00 19:00:00', '盘点班 18:00:00 22:00:00'],
]

/**
 * Hours run from 00 to 23, with 24:00:00 admitted in addition so that a shift can end at midnight.
 * "8:30:00" fails for want of the leading zero.
 */
const isTime = (text: string) => /^(([01]\d|2[0-3]):[0-5]\d:[0-5]\d|24:00:00)$/.test(text)

export const shifts: Subject = {
  tables: {
    shifts: company =>
      known.map(one => {
        const [kqmc = '', kssj = '', jssj = ''] = one.split(' ')
        return { id: company.newId(), kqmc, kssj, jssj }
      }),
  },

  operations: operations({
    GetBcsjListFv: {
      needs: ['lj', 'token', 'PageNo', 'PageSize'],
      answer: ({ company, user, fields }) =>
        may(company, user, '班次时间', '查看')
          ? page(company.shifts, fields)
          : refused('1001', '没有查看班次时间的权限', { count: 0 }),
    },

    /** `Czlx` 1 adds a shift, 2 changes the shift `strKqid`, 3 deletes it. No two have the same name. */
    ModifyBcsjszFv: {
      needs: ['lj', 'Czlx', 'strToken', 'strKqid', 'strKqmc', 'strKssj', 'strJssj'],
      answer({ company, fields }) {
        const { Czlx, strKqmc: kqmc, strKssj: kssj, strJssj: jssj } = fields
        const found = company.shifts.find(one => one.id === fields.strKqid)
        if (Czlx !== '1' && !found) return refused('0001', '班次不存在')
        // Deletion comes before the checks below, so it works whatever times and name are sent.
        if (Czlx === '3') {
          company.shifts.splice(company.shifts.indexOf(found!), 1)
          return ok()
        }
        for (const time of [kssj, jssj]) if (!isTime(time)) throw new Misuse(`"${time}" is no time of a day`)
        // The shift being changed is left out of the comparison; otherwise new times under an
        // unchanged name would be refused.
        if (company.shifts.some(one => one !== found && one.kqmc === kqmc))
          return refused('0002', '班次名称已存在')
        if (found) Object.assign(found, { kqmc, kssj, jssj })
        else company.shifts.push({ id: company.newId(), kqmc, kssj, jssj })
        return ok()
      },
    },
  }),
}
