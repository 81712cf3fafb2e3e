import type { Company, Subject } from '../company.ts'
import { at, isBetween, now, past } from '../dates.ts'
import { exampleValues, linkId, turn } from '../formFields.ts'
import { ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { type Employee, employeeOf, isOneOf, personOf } from './staff.ts'

/**
 * A customer. Beside the fields named here it has one for each that the company's form asks for. All are texts,
 * flags are "1" or "0".
 */
export interface Customer {
  id: string
  khbh: string
  khmc: string
  dh: string
  /** "0" private, "1" public, "2" in the pool; `syts` days are left before a private one changes. */
  gk: string
  syts: string
  zt: string
  /** The parent's id; empty for most. */
  sjkhbh: string
  /** Pinned, recommended, locked, favourite. */
  sfzd: string
  sftj: string
  sfsd: string
  scxx: string
  /** Who looks after, entered, last changed, audited and locked the customer: ids of employees. */
  whrbh: string
  djrbh: string
  xgrbh: string
  shrbh: string
  sdrbh: string
  djsj: string
  xgsj: string
  shsj: string
  sdsj: string
  [field: string]: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. The first is 李建国, with everything that a customer can have. */
    customers: Customer[]
  }
}

export const customerOf = (company: Company, id: string) => company.customers.find(one => one.id === id)

/** Whether an employee has a right on a customer; public ones and those in the pool are open to all who have it. */
export const mayOnCustomer = (
  company: Company,
  user: Employee,
  mkmc: string,
  qxmc: string,
  customer: Customer,
) => may(company, user, mkmc, qxmc, customer.gk === '0' ? customer.whrbh : undefined)

export const maySee = (company: Company, user: Employee, customer: Customer) =>
  mayOnCustomer(company, user, '客户管理', '查看', customer) ||
  may(company, user, '客户管理', '查看', customer.djrbh)

const stateColours: Record<string, string> = {
  有效: '#1989fa',
  意向: '#ff976a',
  已约看: '#7232dd',
  已成交: '#07c160',
  暂缓: '#888888',
}

/** A customer as replies show it: with its people, its latest follow-up and its latest call. */
export function customerRow(company: Company, customer: Customer): Record<string, string> {
  const followUp = company.followUps.find(one => one.bdlb === '6' && one.bdbh === customer.id)
  const call = company.calls.find(one => one.bdlb === '6' && one.bdbh === customer.id)
  const parent = customerOf(company, customer.sjkhbh)
  const row: Record<string, string> = { ...customer, thrbh: call?.ygbh ?? '' }
  for (const role of ['wh', 'dj', 'xg', 'sh', 'sd', 'th']) {
    const { ygxm, bmmc } = personOf(company, row[`${role}rbh`]!)
    row[`${role}rmc`] = ygxm
    row[`${role}bmmc`] = bmmc
    row[`${role}rdh`] = employeeOf(company, row[`${role}rbh`]!)?.ygdh ?? ''
  }
  return {
    ...row,
    ztys: stateColours[customer.zt] ?? '#c8c9cc',
    clrq2: customer.clrq?.slice(0, 10) ?? '',
    zjgjsj: followUp?.gjsj ?? '',
    whrgjsj: followUp?.gjsj ?? '',
    zjthsj: call?.startTime ?? '',
    thsj: call?.startTime ?? '',
    sjkhmc: parent?.khmc ?? '暂无',
    sjkhbhid: parent?.khbh ?? '',
  }
}

/** What a list tells of each customer. */
const listed = (
  'id khbh khmc dj sf cs qx pq gk syts zt ztys sfzd sftj sfsd scxx ' +
  'whrbh whrmc whbmmc djsj xgsj zjgjsj zjthsj'
).split(' ')

type Filters = Record<
  | ('strbmlx' | 'strbmbh' | 'strygbh' | 'strrqlx' | 'kssj' | 'jssj')
  | ('strgsk' | 'strqttj' | 'strqttjxx' | 'gjzlx' | 'gjz'),
  string
>

function fits(company: Company, row: Record<string, string>, filters: Filters): boolean {
  const { strbmlx, strbmbh: strBmbh, strygbh: strYgbh, strrqlx, strqttj, gjz } = filters
  const people = (strbmlx ? [strbmlx] : ['wh', 'xg', 'dj']).map(role => row[`${role}rbh`]!)
  const values = filters.strqttjxx.split(';').filter(Boolean)
  const searched = filters.gjzlx ? [filters.gjzlx] : ['khmc', 'khbh', 'dh']
  return (
    people.some(id => isOneOf(company, id, { strBmbh, strYgbh })) &&
    (!strrqlx || (!!row[strrqlx] && isBetween(row[strrqlx], filters.kssj, filters.jssj))) &&
    (!filters.strgsk || row.gk === filters.strgsk) &&
    (!strqttj || !values.length || values.some(value => row[strqttj]?.split(';').includes(value))) &&
    (!gjz || searched.some(name => row[name]?.includes(gjz.trim())))
  )
}

const surnames = [...'李王张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧']
const givenNames = '建国 雅琴 志远 晓东 美玲 浩 丽华 子涵 永强 欣怡 伟民 思源 秀英 俊杰 雨桐 国庆 慧敏'.split(
  ' ',
)

/** What makes single customers different from the rest, by their place in the table. */
function special(company: Company, first: string): Record<number, Partial<Customer>> {
  const [, manager] = company.employees
  const colleague = company.employees.find(one => one.ygxm === '刘洋') ?? manager!
  return {
    // Audited, and the parent of the next.
    0: { gk: '0', zt: '意向', shrbh: manager!.id, shsj: at(-2, '18:05') },
    2: { sjkhbh: first },
    // Locked by a colleague.
    4: { sfsd: '1', sdrbh: colleague.id, sdsj: at(-1, '17:30') },
    // Without status, contacts and follow-ups.
    6: { zt: '' },
    8: { khmc: '杭州钱江新城锦绣东方商业管理有限公司滨江分公司' },
    10: { zt: '已成交' },
  }
}

/** Half of the customers belong to the first employee, the others to the rest of the sales staff in turn. */
function seedCustomers(company: Company): Customer[] {
  const main = company.dbid === '10021'
  const sales = company.employees.filter(one => ['置业顾问', '店长'].includes(one.js))
  const firstId = main ? 201 : 701
  const specials = special(company, String(firstId))
  const rows = Array.from({ length: main ? 64 : 18 }, (_, i): Customer => {
    const keeper = i % 2 ? turn(sales, (i + 1) / 2) : company.employees[0]!
    return {
      ...exampleValues(company, Object.values(company.customerForm).flat(), i),
      id: String(firstId + i),
      khbh: `KH${20240900 - i}`,
      khmc: turn(surnames, i) + turn(givenNames, i),
      dh: `1390000${String(1001 + i * 37)}`,
      gk: i % 4 === 3 ? '1' : i % 16 === 5 ? '2' : '0',
      syts: i % 4 === 3 ? '' : String(30 - (i % 28)),
      zt: turn(company.valueLists['客户状态']!, i),
      sjkhbh: '',
      sfzd: i % 11 ? '0' : '1',
      sftj: i % 7 ? '0' : '1',
      sfsd: '0',
      scxx: i % 9 ? '0' : '1',
      whrbh: keeper.id,
      djrbh: keeper.id,
      xgrbh: keeper.id,
      shrbh: '',
      sdrbh: '',
      djsj: i ? at(-i * 2, '10:20') : now(30),
      xgsj: i ? past(-i, '15:40') : now(20),
      shsj: '',
      sdsj: '',
      ...specials[i],
    }
  })
  rows.forEach((row, i) => {
    const friend = turn(rows, i + 3)
    Object.assign(row, { jsr: friend.khmc, [linkId('jsr')]: friend.id })
  })
  return rows
}

export const customers: Subject = {
  tables: { customers: seedCustomers },

  operations: operations({
    /** The fields that a keyword can be searched in. */
    GetKhxxGjzFv: {
      needs: ['lj', 'strToken'],
      answer: () =>
        ok([
          { xmmc: '客户编号', zdmc: 'khbh' },
          { xmmc: '客户名称', zdmc: 'khmc' },
          { xmmc: '电话', zdmc: 'dh' },
        ]),
    },

    GetKhxxQttjFv: {
      needs: ['lj', 'strToken'],
      answer: () =>
        ok([
          { xmmc: '客户状态', csxzmc: '客户状态', zdmc: 'zt' },
          { xmmc: '业务类别', csxzmc: '业务类别', zdmc: 'ywlb' },
          { xmmc: '客户来源', csxzmc: '客户来源', zdmc: 'khly' },
        ]),
    },

    /** With `kyid` it is the one customer, whole, whatever the filters say. */
    GetKhxxListFv: {
      enciphered: true,
      needs: [
        ...(['lj', 'token', 'strbmlx', 'strbmbh', 'strygbh', 'strrqlx', 'kssj', 'jssj', 'strgsk'] as const),
        ...(['strqttj', 'strqttjxx', 'gjzlx', 'gjz', 'pxlx', 'PageNo', 'PageSize', 'kyid'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '客户管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const rows = company.customers
          .filter(one => (!fields.kyid || one.id === fields.kyid) && maySee(company, user, one))
          .map(one => customerRow(company, one))
        if (fields.kyid) return page(rows, fields)
        return page(
          rows.filter(row => fits(company, row, fields)),
          fields,
          row => Object.fromEntries(listed.map(name => [name, row[name]])),
        )
      },
    },

    /** The customers that a form can choose from. */
    GetKhxxByKhlxztFv: {
      enciphered: true,
      needs: [
        ...(['lj', 'strKhzt', 'strKhdj', 'strYwfl', 'strKhly', 'strKhlx', 'strGsgm', 'strLx'] as const),
        ...(['strGjz', 'strBmbh', 'strYgbh', 'strtoken', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '客户管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const word = fields.strGjz.trim()
        const found = company.customers.filter(
          one => (one.khmc.includes(word) || one.khbh.includes(word)) && maySee(company, user, one),
        )
        return page(found, fields, one => customerRow(company, one))
      },
    },
  }),
}
