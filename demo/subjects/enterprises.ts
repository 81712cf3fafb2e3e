import type { Company, Subject } from '../company.ts'
import { day } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { addFollowUp, followUpRow, followUpsOf } from './followUps.ts'
import { may } from './rights.ts'

/** A company in the directory of registered enterprises. */
interface Enterprise {
  id: string
  /** City and district. */
  cs: string
  qx: string
  /** Name, address, legal representative, and when it was founded. */
  qymc: string | null
  qydz: string
  fddbr: string | null
  clrq: string
  /** Registered capital in 万元. */
  zczb: string | null
  schy: string
  qylx: string
  /** Phone, the other one, e-mail address and website. */
  dh: string | null
  gddh: string | null
  yx: string | null
  wz: string | null
  /** Organisation code, registration number and tax number. */
  zzjgdm: string
  zch: string
  nsrsbh: string
}

declare module '../company.ts' {
  interface Company {
    enterprises: Enterprise[]
    /** Whose phone an employee has looked at, and on which day. */
    phoneReveals: { ygid: string; id: string; day: string }[]
  }
}

/** How many phones an employee may look at in a day. */
const revealsADay = 10

const districts: Record<string, string[]> = {
  杭州市: ['西湖区', '滨江区', '钱江经济区', '余杭未来科技城', '高新产业园区'],
  宁波市: ['海曙区', '鄞州区'],
}
const industries = ['软件和信息服务', '批发零售业', '房地产业', '餐饮业', '建筑装饰业', '物流仓储运输']
const names = '云启 恒泰 锦程 百川 星野 同舟 远山 明德 汇丰 青禾 安居 启航 鼎新'.split(' ')
const kinds = ['网络科技', '贸易', '置业', '餐饮管理', '装饰工程', '物流']
const people = ['周建平', '吴晓燕', '欧阳文博', '郑海', '孙丽娟']
const phones = ['13905710001', '87654321', '057187654321', null, '13705710005', '18605710006']
/** Days since the founding: one of each age that can be asked for. */
const ages = [200, 500, 1500, 2700, 5000]

function enterprise(i: number): Enterprise {
  const cs = i < 26 ? '杭州市' : '宁波市'
  const number = String(1001 + i)
  return {
    id: String(901 + i),
    cs,
    qx: turn(districts[cs]!, i),
    qymc: `${cs.slice(0, 2)}${turn(names, i)}${turn(kinds, i)}有限公司`,
    qydz: `${cs}${turn(districts[cs]!, i)}创业路${i + 8}号`,
    fddbr: turn(people, i),
    clrq: `${day(-turn(ages, i))}T00:00:00`,
    zczb: String(turn([500, 50, 1000, 3000, 100], i)),
    schy: turn(industries, i),
    qylx: turn(['有限责任公司', '个人独资企业'], i),
    dh: turn(phones, i),
    gddh: i % 3 ? null : `0571-8800${number}`,
    yx: i % 2 ? null : `office${number}@example.com`,
    wz: i % 4 ? null : `www.example.com/${number}`,
    zzjgdm: `MA2${number}X-1`,
    zch: `33010000${number}`,
    nsrsbh: `91330100MA2${number}X1`,
  }
}

/** The years of the founding ages by their codes; "3-5年" begins where "1-2年" ends. */
const years: Record<string, [from: number, to: number]> = {
  '1': [0, 1],
  '2': [1, 3],
  '3': [3, 5],
  '4': [5, 10],
  '5': [10, Infinity],
}

/** Is a company as old as the code of a filter says? */
export function isAged({ clrq }: { clrq: string }, code: string) {
  const age = (Date.now() - Date.parse(clrq)) / 31_557_600_000
  const [from, to] = years[code] ?? [0, Infinity]
  return age >= from && age < to
}

const distinct = (texts: string[]) => [...new Set(texts)]
const within = (company: Company, city: string) =>
  distinct(company.enterprises.filter(({ cs }) => cs === city).map(({ qx }) => qx)).map(mc2 => ({
    mc2,
    mc: city,
  }))

/** "1" with, "0" without. */
const fits = (value: string | null, wanted: string) => !wanted || !!value === (wanted === '1')

export const enterprises: Subject = {
  tables: {
    enterprises() {
      const all = Array.from({ length: 30 }, (_, i) => enterprise(i))
      // Of the second one little is known.
      Object.assign(all[1]!, { qymc: null, fddbr: null, zczb: null })
      return all
    },
    phoneReveals: () => [],
  },

  operations: operations({
    /** Default city, its districts and all industries. The second company has set up none of them. */
    GetQymcSearchFv: {
      needs: ['lj', 'strToken'],
      answer({ company }) {
        const own = company.dbid !== '10858'
        const city = own ? '杭州市' : ''
        const value3 = within(company, city)
        const value4 = own ? industries.map(mc => ({ mc })) : []
        return ok('', { value1: city, count3: value3.length, value3, count4: value4.length, value4 })
      },
    },

    GetQymcCitySearchFv: {
      needs: ['lj', 'strToken', 'strGjz'],
      answer({ company, fields }) {
        const found = distinct(company.areas.map(({ cs }) => cs)).filter(cs => cs.includes(fields.strGjz))
        return found.length ? ok(found.map(mc => ({ mc }))) : none()
      },
    },

    GetQymcSearchPqFv: {
      needs: ['lj', 'strToken', 'strSzcs'],
      answer({ company, fields }) {
        const found = within(company, fields.strSzcs)
        return found.length ? ok(found) : none()
      },
    },

    GetQymcListFv: {
      needs: [
        ...(['lj', 'strToken', 'strSzcs', 'strPq', 'strClnx', 'strSchy', 'strYwyx', 'strYwwz'] as const),
        ...(['strZj1', 'strZj2', 'strGjz', 'strGjzlx', 'PageNo', 'PageSize', 'strDbid'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '企业名录', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const { strSzcs, strPq, strClnx, strSchy, strZj1, strZj2, strGjz } = fields
        const searched = fields.strGjzlx as 'qymc' | 'fddbr' | 'dh' | 'schy'
        const found = company.enterprises.filter(
          one =>
            (!strSzcs || one.cs === strSzcs) &&
            (!strPq || one.qx === strPq) &&
            (!strSchy || one.schy === strSchy) &&
            isAged(one, strClnx) &&
            fits(one.yx, fields.strYwyx) &&
            fits(one.wz, fields.strYwwz) &&
            (!strZj1 || Number(one.zczb) >= Number(strZj1)) &&
            (!strZj2 || Number(one.zczb) <= Number(strZj2)) &&
            (one[searched] ?? '').includes(strGjz.trim()),
        )
        return page(found, fields, ({ id, qx, qymc, fddbr, dh, clrq, schy, zczb }) => ({
          ...{ id, qx, qymc, fddbr, dh, clrq, schy },
          dh2: dh,
          zczb: zczb && `${zczb}万元`,
        }))
      },
    },

    GetQymcXqFv: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, fields }) {
        const found = company.enterprises.find(({ id }) => id === fields.strId)
        if (!found) return none()
        const { dh, zczb } = found
        return ok([{ ...found, dh2: dh, gddh: undefined, zczb: zczb && `${zczb}万元` }])
      },
    },

    /** Shows a company's phones. Those that the employee has seen on the same day don't count again. */
    GetQymcCkDhFv: {
      needs: ['lj', 'strToken', 'strId', 'strDbid'],
      answer({ company, user, fields }) {
        const found = company.enterprises.find(({ id }) => id === fields.strId)
        if (!found) return none()
        const today = company.phoneReveals.filter(one => one.ygid === user.id && one.day === day())
        if (!today.some(({ id }) => id === found.id)) {
          if (today.length >= revealsADay) return refused('0003', `每天只能查看${revealsADay}个企业的电话`)
          company.phoneReveals.push({ ygid: user.id, id: found.id, day: day() })
        }
        const { dh, gddh, yx } = found
        return ok([{ dh, gddh, yx }])
      },
    },

    GetQymcGjxxByIdFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer: ({ company, fields }) =>
        page(followUpsOf(company, fields.strBdlb, fields.strBdbh), fields, one => followUpRow(company, one)),
    },

    /** `Czlx` 1 adds a follow-up, without saying its id; 2 changes, 3 deletes the follow-up `strGjid`. */
    AddOrUpdateQymcGjxxFv: {
      needs: [
        ...(['lj', 'strToken', 'Czlx', 'strGjid', 'strBdlb', 'strBdbh'] as const),
        ...(['strGjfs', 'strGjnr', 'strDjsj'] as const),
      ],
      answer({ company, user, fields: { Czlx, strGjid, strBdlb, strBdbh, strGjfs, strGjnr } }) {
        const noted = { gjfs: strGjfs, gjnr: strGjnr.replace(/\r?\n/g, '\r\n') }
        if (Czlx === '1') {
          addFollowUp(company, user, { bdlb: strBdlb, bdbh: strBdbh, ...noted })
          return ok()
        }
        const followUp = company.followUps.find(({ id, bdlb }) => id === strGjid && bdlb === '18')
        if (!followUp) return refused('0001', '没有这条跟进')
        if (Czlx === '2') Object.assign(followUp, noted)
        else if (may(company, user, '企业名录', '删除跟进'))
          company.followUps.splice(company.followUps.indexOf(followUp), 1)
        else return refused('1001', '没有删除跟进权限')
        return ok()
      },
    },
  }),
}
