/*
 * Lists the devices on which employees use the client and deletes them, on top of one table,
 * `company.usages`. The table is seeded with sample rows that refer to employees by id, so the
 * employees have to exist first. A query narrows the rows by right, period, department and
 * keyword, sorts them and joins each to its employee; deletion changes the table itself.
 */
import type { Subject } from '../company.ts'
import { day, now } from '../dates.ts'
import { ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { isWithin, personOf } from './staff.ts'

/** One device on which an employee uses the client. */
interface Usage {
  ID: string
  ygid: string
  /** Time of the last activity; empty when there was none yet. */
  zjhdsj: string
  /** Host name, source address, MAC address and disk number. */
  zjmc: string
  lyip: string
  mac: string
  ypxlh: string
}

declare module '../company.ts' {
  interface Company {
    usages: Usage[]
  }
}

const hour = 60
/** So many minutes ago. */
const activity = [2, 8, 25, 50, 3 * hour, 20 * hour, 30 * hour, 60 * hour, 200 * hour]

export const usage: Subject = {
  tables: {
    // The rows are dealt round the employees, and each is `i` minutes older than its entry in
    // `activity`: row 10 takes entry 1, so 8 + 10 = 18 minutes ago. The last row has no activity,
    // and every fifth has no host name.
    usages: company =>
      Array.from({ length: 27 }, (_, i) => ({
        ID: company.newId(),
        ygid: company.employees[i % company.employees.length]!.id,
        zjhdsj: i === 26 ? '' : now(activity[i % activity.length]! + i),
        zjmc: i % 5 === 4 ? '' : `PHONE-${1000 + i * 7}`,
        lyip: `192.168.${i % 4}.${20 + i}`,
        mac: `02-00-5E-10-00-${(16 + i).toString(16).toUpperCase()}`,
        ypxlh: `WD-${70000 + i * 31}`,
      })),
  },

  operations: operations({
    /** `strZjhdsj` is a number of minutes, "今日使用" or "3日使用"; `strGjzlx` names the searched field. */
    GetSytjxxByIdFv: {
      needs: ['lj', 'strToken', 'strZjhdsj', 'strBmbh', 'strGjz', 'strGjzlx', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '使用统计', '查看')) return refused('1001', '该用户没有查看权限')
        const { strZjhdsj, strBmbh, strGjz, strGjzlx } = fields
        // The named periods start at a day; a text that is not in the table is taken as minutes,
        // so "30" means since half an hour ago.
        const since = { 今日使用: day(), '3日使用': day(-2), '': '' }[strZjhdsj] ?? now(Number(strZjhdsj))
        // The right is asked again for each row's employee, since the check above names nobody.
        // Times are compared as text, so a row without activity drops out once a period is set.
        // `filter` has made a new array, so sorting leaves the stored order alone.
        const rows = company.usages
          .filter(one => may(company, user, '使用统计', '查看', one.ygid))
          .filter(one => one.zjhdsj >= since)
          .filter(one => !strBmbh || isWithin(company, personOf(company, one.ygid).bmbh, strBmbh))
          .filter(one => String(one[strGjzlx as keyof Usage] ?? '').includes(strGjz))
          .sort((a, b) => b.zjhdsj.localeCompare(a.zjhdsj))
        return page(rows, fields, one => {
          const { ygxm, bmmc, zstp } = personOf(company, one.ygid)
          return { ...one, ygmc: ygxm, bmmc, ygtp: zstp, blz1: '' }
        })
      },
    },

    DeleteSytjById: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        const row = company.usages.find(one => one.ID === fields.strId)
        // The row is looked up before the right is checked, because the right depends on whose
        // device it is.
        if (!row) return refused('0001', '信息删除失败')
        if (!may(company, user, '使用统计', '删除', row.ygid)) return refused('1001', '该用户没有删除权限')
        company.usages.splice(company.usages.indexOf(row), 1)
        return ok()
      },
    },
  }),
}
