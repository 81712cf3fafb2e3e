import type { Company, Subject } from '../company.ts'
import { at, isBetween } from '../dates.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { departmentName, employeeOf, isWithin, type Employee } from './staff.ts'

/**
 * A customer. Beside the fields named here it has one for each that the company's form asks for;
 * they are texts as the form sent them.
 */
export interface Customer {
  id: string
  khbh: string
  khmc: string
  dh: string
  /** "0" private, "1" public, "2" in the pool; private ones go public after `syts` days. */
  gk: string
  syts: string
  zt: string
  /** The parent's id; empty for most. */
  sjkhbh: string
  /** Pinned, recommended, locked, favourite: "1" or "0". */
  sfzd: string
  sftj: string
  sfsd: string
  scxx: string
  /** The ids of the people who look after, entered, last changed, audited and locked the customer. */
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
    /** Newest first. */
    customers: Customer[]
  }
}

export const customerOf = (company: Company, id: string) => company.customers.find(one => one.id === id)

/** Public customers are everybody's; private ones belong to who looks after them or entered them. */
export const maySee = (company: Company, user: Employee, customer: Customer) =>
  may(company, user, '客户管理', '查看') &&
  (customer.gk !== '0' ||
    [customer.whrbh, customer.djrbh].some(owner => may(company, user, '客户管理', '查看', owner)))

const stateColours: Record<string, string> = {
  有效: '#1989fa',
  意向: '#ff976a',
  已约看: '#7232dd',
  已成交: '#07c160',
  暂缓: '#888888',
  无效: '#c8c9cc',
}

/** A customer as replies show it: with the names and phones of its people. */
export function customerRow(company: Company, customer: Customer) {
  const people = ['wh', 'dj', 'xg', 'sh', 'sd'].map(role => {
    const person = employeeOf(company, customer[`${role}rbh`]!)
    return {
      [`${role}rmc`]: person?.ygxm ?? '',
      [`${role}rdh`]: person?.ygdh ?? '',
      [`${role}bmmc`]: person ? departmentName(company, person.bmbh) : '',
    }
  })
  return { ...customer, ...Object.assign({}, ...people), ztys: stateColours[customer.zt] ?? '#888888' }
}

type Filters = Record<
  | 'strbmlx'
  | 'strbmbh'
  | 'strygbh'
  | 'strrqlx'
  | 'kssj'
  | 'jssj'
  | 'strgsk'
  | 'strqttj'
  | 'strqttjxx'
  | 'gjzlx'
  | 'gjz',
  string
>

function fits(company: Company, customer: Customer, filters: Filters): boolean {
  const { strbmlx, strbmbh, strygbh, strrqlx, strqttj, gjz } = filters
  const people = (strbmlx ? [strbmlx] : ['wh', 'xg', 'dj']).map(role => customer[`${role}rbh`]!)
  const wanted = filters.strqttjxx.split(';').filter(Boolean)
  const searched = filters.gjzlx ? [filters.gjzlx] : ['khmc', 'khbh', 'dh']
  return (
    (!strygbh || people.includes(strygbh)) &&
    (!strbmbh || people.some(id => isWithin(company, employeeOf(company, id)?.bmbh ?? '', strbmbh))) &&
    (!strrqlx || (!!customer[strrqlx] && isBetween(customer[strrqlx], filters.kssj, filters.jssj))) &&
    (!filters.strgsk || customer.gk === filters.strgsk) &&
    (!strqttj || !wanted.length || wanted.some(value => customer[strqttj]?.split(';').includes(value))) &&
    (!gjz || searched.some(field => customer[field]?.includes(gjz.trim())))
  )
}

const surnames = '李王张刘陈杨赵黄周吴徐孙胡朱高林何郭马罗梁宋郑谢韩唐冯于董萧'
const givenNames = '建国 雅琴 志远 晓东 美玲 浩 丽华 子涵 永强 欣怡 伟民 思源 秀英 俊杰 雨桐 国庆 慧敏'.split(
  ' ',
)

const turn = <Value>(values: Value[], i: number) => values[i % values.length]!

function seedCustomers(company: Company): Customer[] {
  const sales = company.employees.filter(one => ['置业顾问', '店长'].includes(one.js))
  const me = sales[0]!
  return Array.from({ length: company.dbid === '10021' ? 64 : 18 }, (_, i) => {
    const keeper = i % 2 ? turn(sales, i * 3) : me
    const estate = turn(company.estates, i * 5)
    return {
      id: company.newId(),
      khbh: `KH${String(20240900 - i)}`,
      khmc: turn([...surnames], i) + turn(givenNames, i),
      dh: `139000${String(10001 + i * 137).slice(-5)}`,
      gk: i % 4 === 3 ? '1' : i % 16 === 5 ? '2' : '0',
      syts: String(30 - (i % 28)),
      zt: turn(company.valueLists['客户状态']!, i),
      dj: turn(['A', 'B', 'C', 'D'], i),
      ywlb: turn(['买二手房', '买新房', '租房', '卖房'], i),
      khly: turn(['门店接待', '网络端口', '老客户介绍', '小区驻守'], i * 3),
      jd: turn(['初次接触', '需求确认', '带看中', '谈判', '签约'], i),
      ...{ sf: '浙江省', cs: estate.cs, qx: estate.qx, pq: estate.pq },
      sjkhbh: '',
      ...{ sfzd: i % 11 ? '0' : '1', sftj: i % 7 ? '0' : '1', sfsd: '0', scxx: i % 9 ? '0' : '1' },
      ...{ whrbh: keeper.id, djrbh: keeper.id, xgrbh: keeper.id, shrbh: '', sdrbh: '' },
      ...{ djsj: at(-i * 2 - 1, '10:20'), xgsj: at(-i - 1, '15:40'), shsj: '', sdsj: '' },
      ...{ zjgjsj: at(-i - 1, '15:40'), zjthsj: at(-i - 1, '14:05') },
    }
  })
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

    /** With `kyid` it is the one customer, whatever the filters say. */
    GetKhxxListFv: {
      enciphered: true,
      needs: [
        ...(['lj', 'token', 'strbmlx', 'strbmbh', 'strygbh', 'strrqlx', 'kssj', 'jssj', 'strgsk'] as const),
        ...(['strqttj', 'strqttjxx', 'gjzlx', 'gjz', 'pxlx', 'PageNo', 'PageSize', 'kyid'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '客户管理', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const found = company.customers.filter(
          one =>
            (fields.kyid ? one.id === fields.kyid : fits(company, one, fields)) && maySee(company, user, one),
        )
        return page(found, fields, one => customerRow(company, one))
      },
    },

    GetKhxxListByIdFv: {
      enciphered: true,
      needs: ['lj', 'token', 'kyid', 'strDbid'],
      answer({ company, user, fields }) {
        const customer = customerOf(company, fields.kyid)
        if (!customer) return none()
        if (!maySee(company, user, customer)) return refused('1001', '没有查看权限')
        return ok(customerRow(company, customer))
      },
    },
  }),
}
