import type { Company, Subject } from '../company.ts'
import { day } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page } from '../operations.ts'
import { isAged } from './enterprises.ts'

/** Where something lies: a district of a city, and degrees as Chinese maps draw them. */
export interface Located {
  cs: string
  qx: string
  latitude: number
  longitude: number
}

/** A company that someone who looks for business owners may call. */
interface LocalCompany extends Located {
  qymc: string
  schy: string | null
  qydz: string | null
  /** Registered capital, the day of the founding, legal representative and phone. */
  zczb: string | null
  clrq: string
  fddbr: string
  dh: string | null
  hasMail: boolean
  hasWebsite: boolean
}

declare module '../company.ts' {
  interface Company {
    localCompanies: LocalCompany[]
  }
}

const home = '杭州市'
const industries = ['批发零售业', '房地产业', '信息技术服务', '餐饮业', '居民服务和修理业', '建筑业']
const names = '青禾 恒泰 云启 百川 同舟 星野 远山 明德 汇丰 安居 鼎新'.split(' ')
const people = ['周建平', '欧阳文博', '吴晓燕', '郑海']

const distinct = (texts: string[]) => [...new Set(texts)]
const distance = (metres: number, name: string, checked = false) => ({ name, value: String(metres), checked })
const everywhere = (checked = false) => ({ name: '全部', value: '', checked })

/** The city that a name means; "上海" is 上海市 too. */
export const cityOf = (company: Company, name: string) =>
  company.areas.find(({ cs }) => cs.startsWith(name))?.cs ?? name

/** Where an area lies: the first one near the phone of the demo, those of other cities far away. */
export function positionOf(company: Company, pq: string, shift = 0) {
  const i = company.areas.findIndex(area => area.pq === pq)
  const away = company.areas[i]!.cs === home ? 0 : 1
  const [north, east] = [(i * 5) % 11, (i * 3) % 7].map(steps => steps * 0.009 + shift * 0.003)
  return { latitude: 30.28 + away + north!, longitude: 120.125 + away + east! }
}

/** What all nearby lists are asked for by. */
interface Around {
  strCity: string
  strJl: string
  strQx: string
  strLatitude: string
  strLongitude: string
}

/** Metres from the phone, if it has said where it is. */
export function metresTo(
  place: Located,
  { strLatitude, strLongitude }: Pick<Around, 'strLatitude' | 'strLongitude'>,
) {
  if (!strLatitude || !strLongitude) return null
  const north = (place.latitude - Number(strLatitude)) * 111_195
  const east = (place.longitude - Number(strLongitude)) * 111_195 * Math.cos((place.latitude * Math.PI) / 180)
  return Math.round(Math.hypot(north, east))
}

/** The radius doesn't count beside a district, nor in another city. */
export function liesAround(company: Company, place: Located, asked: Around) {
  const city = cityOf(company, asked.strCity)
  if (place.cs !== city) return false
  if (asked.strQx) return place.qx === asked.strQx
  const metres = metresTo(place, asked)
  return !asked.strJl || city !== home || metres === null || metres <= Number(asked.strJl)
}

function localCompany(company: Company, i: number): LocalCompany {
  const { cs, qx, pq } = turn(company.areas, i * 7)
  return {
    ...{ cs, qx, ...positionOf(company, pq, i % 3) },
    qymc: `${cs.slice(0, 2)}${turn(names, i)}${turn(['贸易', '置业', '网络科技'], i)}有限公司`,
    schy: turn(industries, i),
    qydz: i % 9 === 4 ? null : `${cs}${qx}${pq}路${i + 8}号`,
    zczb: i % 5 === 1 ? null : `${turn([500, 50, 1000], i)}万元`,
    clrq: `${day(-turn([200, 700, 1500, 2700, 5000], i))}T00:00:00`,
    fddbr: turn(people, i),
    dh: i % 11 === 7 ? null : `1390571${String(1001 + i)}`,
    hasMail: i % 2 === 0,
    hasWebsite: i % 4 === 0,
  }
}

/** "1" with, "0" without. */
const fits = (has: boolean, wanted: string) => !wanted || has === (wanted === '1')

export const nearby: Subject = {
  tables: {
    localCompanies: company => Array.from({ length: 90 }, (_, i) => localCompany(company, i)),
  },

  operations: operations({
    GetFjcjCityListFv: { needs: ['lj', 'strToken'], answer: () => ok(home) },

    /** The provinces, or the cities of one. Of two provinces nothing is known, and one of them says so. */
    GetSfCityFv: {
      needs: ['lj', 'strToken', 'strSfid'],
      answer({ company, fields: { strSfid } }) {
        const provinces = [...distinct(company.areas.map(({ sf }) => sf)), '海南省', '青海省']
        const rows = (found: string[], first: number) =>
          ok(found.map((mc, i) => ({ ID: first + i, mc, lx: strSfid ? 2 : 1, sjbh: strSfid || null })))
        if (!strSfid) return rows(provinces, 1)
        const province = provinces[Number(strSfid) - 1]
        if (province === '青海省') return none()
        const cities = company.areas.filter(({ sf }) => sf === province).map(({ cs }) => cs)
        return rows(distinct(cities), Number(strSfid) * 100)
      },
    },

    /** What can be chosen under "位置": radii, the districts of a city, or the areas of the district `strQx`. */
    GetFjcjQxPqCityListFv: {
      needs: ['lj', 'strToken', 'strLx', 'strQx', 'strCity', 'strLy'],
      answer({ company, fields: { strLx, strQx, strCity, strLy } }) {
        const city = cityOf(company, strCity)
        if (strLx === '附近') {
          if (city !== home) return ok([everywhere(city !== '宁波市'), distance(5000, '5公里')])
          return ok([
            everywhere(),
            distance(1000, '1公里'),
            distance(3000, '3公里', true),
            distance(5000, '5公里'),
          ])
        }
        const districts = distinct(company.areas.map(({ qx }) => qx))
        const found = company.areas.filter(area =>
          strQx ? area.qx === districts[Number(strQx) - 101] : area.cs === city,
        )
        const shown = distinct(found.map(area => (strQx ? area.pq : area.qx)))
        if (strLy === 'fjlbk') return ok(shown.map(mc => ({ mc })))
        return ok(shown.map((Mc, i) => ({ ID: strQx ? 1001 + i : 101 + districts.indexOf(Mc), Mc, Lx: 1 })))
      },
    },

    GetSchyFv: { needs: ['lj', 'strToken'], answer: () => ok(industries.map(mc => ({ mc }))) },

    GetFjlbListFv: {
      needs: [
        ...(['lj', 'strToken', 'strJl', 'strQx', 'strSchy', 'strClnx', 'strWz', 'strYx', 'strGjz'] as const),
        ...(['strGjzlx', 'strCity', 'strLatitude', 'strLongitude', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, fields }) {
        const { strSchy, strClnx, strWz, strYx, strGjz } = fields
        const searched = fields.strGjzlx as 'qymc' | 'fddbr' | 'dh'
        const found = company.localCompanies.filter(
          one =>
            liesAround(company, one, fields) &&
            (!strSchy || one.schy === strSchy) &&
            isAged(one, strClnx) &&
            fits(one.hasMail, strYx) &&
            fits(one.hasWebsite, strWz) &&
            (one[searched] ?? '').includes(strGjz.trim()),
        )
        return page(found, fields, ({ qymc, schy, qydz, zczb, clrq, fddbr, dh }) => ({
          ...{ qymc, schy, qydz, zczb, clrq, fddbr, dh },
          dh2: dh && `${dh.slice(0, 3)}****${dh.slice(-4)}`,
        }))
      },
    },
  }),
}
