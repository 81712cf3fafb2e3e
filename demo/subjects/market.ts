/*
 * Answers questions about flats sold in the market: price bands for a filter, lists of deals,
 * average prices by month and a summary of one estate. The deals come from one table, which
 * seedDeals fills and the operations leave unchanged. An estate is found through one of its deals:
 * sameEstate takes a deal's id and matches by name. Prices per m² come from unitPrice, and the
 * deals have to pass priced first, as some have no usable area.
 */
import type { Company, Subject } from '../company.ts'
import { day, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page } from '../operations.ts'
import { cityOf, liesAround, type Located, metresTo, positionOf } from './nearby.ts'

/** A deal that somebody has made with a flat, not only this company. */
interface MarketDeal extends Located {
  id: string
  /** Estate and area. */
  xqmc: string
  pq: string
  /** Rooms and halls. */
  js: string | null
  jt: string | null
  /** Floor area in m², and the price in 万元, which may be a range. */
  jzmj: string | null
  cjzj: string
  cjrq: string
}

declare module '../company.ts' {
  interface Company {
    /** The latest first. */
    marketDeals: MarketDeal[]
  }
}

/** One estate has many deals, of every month but one; the others have a few. */
function seedDeals(company: Company): MarketDeal[] {
  // An area without estates gets a made-up one, so each area has deals. The index in this list,
  // place, then steers ids, sizes and ages.
  const estates = company.areas.flatMap(area => {
    const known = company.estates.filter(({ pq }) => pq === area.pq)
    return known.length ? known : [{ ...area, xqmc: `${area.pq}花园` }]
  })
  const deals: MarketDeal[] = estates.flatMap(({ cs, qx, pq, xqmc }, place) =>
    Array.from({ length: place ? 2 + (place % 3) : 26 }, (_, i) => {
      const size = turn([89, 62, 118.5, 45, 143, 210], place + i)
      // In the first estate the ages go 0, 4 and so on to 20, then 120, 130 and so on to 310,
      // which leaves a gap between. Elsewhere % 360 keeps them under a year. A size of 89 at place
      // 0 and age 0 costs 89 × 3.2 = 284.8, or 32,000 yuan per m²; older deals are cheaper.
      const age = place ? (place * 5 + i * 40) % 360 : i < 6 ? i * 4 : i * 10 + 60
      return {
        ...{ cs, qx, pq, xqmc, ...positionOf(company, pq, place % 3) },
        id: String(70_001 + place * 100 + i),
        js: String(Math.ceil(size / 45)),
        jt: size > 60 ? '2' : '1',
        jzmj: String(size),
        cjzj: (size * (3.2 + (place % 5) * 0.3 - age / 900)).toFixed(1),
        cjrq: past(-age, `${10 + (i % 8)}:30`),
      }
    }),
  )
  // Sorting comes before the careless entries below, so that those fall on the four newest deals
  // of the first estate.
  deals.sort((a, b) => b.cjrq.localeCompare(a.cjrq))
  // What was registered carelessly.
  const [first, second, third, fourth] = deals.filter(({ xqmc }) => xqmc === estates[0]!.xqmc)
  Object.assign(first!, { cjzj: '300-350', jzmj: '100' })
  Object.assign(second!, { jzmj: null, js: null, jt: null })
  third!.jzmj = '0.00'
  fourth!.jt = null
  return deals
}

/** Is a number within "least-most"? */
function isWithin(text: string | null, range: string) {
  // parseFloat reads '300-350' as 300 and a missing text as NaN, which fails both comparisons, so
  // a deal without an area drops out once an area range is asked for. Both ends count: a price of
  // 300 lies in 200-300 and in 300-500.
  const [least, most] = range.split('-').map(Number)
  return !range || (Number.parseFloat(text ?? '') >= least! && Number.parseFloat(text ?? '') <= most!)
}

const hasRooms = ({ js }: MarketDeal, wanted: string) =>
  !wanted || (wanted === '6' ? Number(js) > 5 : js === wanted)

const row = (deal: MarketDeal, asked: { strLatitude: string; strLongitude: string }) => {
  const { id, xqmc, qx, pq, js, jt, jzmj, cjzj, cjrq } = deal
  return { id, xqmc, qx, pq, js, jt, jzmj, cjzj, cjrq, dis: metresTo(deal, asked) }
}

/** Yuan per m². */
const unitPrice = ({ cjzj, jzmj }: MarketDeal) =>
  Math.round((Number.parseFloat(cjzj) * 10_000) / Number(jzmj))
/**
 * An area of null or '0.00' becomes 0 and drops out, since unitPrice would divide by it. The
 * result is a new array, so sorting it leaves the table's order alone.
 */
const priced = (deals: MarketDeal[]) => deals.filter(({ jzmj }) => Number(jzmj))
const average = (deals: MarketDeal[]) =>
  Math.round(deals.reduce((sum, deal) => sum + unitPrice(deal), 0) / (deals.length || 1))

const bands = [28_000, 29_000, 30_000, 31_000]

/** The deals of the estate in which a deal was made. */
function sameEstate(company: Company, id: string) {
  // An unknown id leaves deal undefined, which no xqmc equals, so the result is empty.
  const deal = company.marketDeals.find(one => one.id === id)
  return company.marketDeals.filter(one => one.xqmc === deal?.xqmc)
}

export const market: Subject = {
  tables: { marketDeals: seedDeals },

  operations: operations({
    /** The price bands of a city. */
    GetFjcjZjListFv: {
      needs: ['lj', 'strToken', 'strLx', 'strCity'],
      answer({ company, fields }) {
        // The band values have the form that isWithin parses. Limits of 100, 200, 300 and 500 give
        // '', 0-100, 100-200, 200-300, 300-500 and 500-9999999999; '' sets no limit and is the one
        // checked.
        const limits = cityOf(company, fields.strCity) === '上海市' ? [300, 500, 800] : [100, 200, 300, 500]
        const band = (name: string, value: string) => ({ name, value, checked: !value })
        return ok([
          band('全部', ''),
          ...limits.map((most, i) => {
            const least = limits[i - 1]
            return band(least ? `${least}-${most}万` : `${most}万以下`, `${least ?? 0}-${most}`)
          }),
          band(`${limits.at(-1)}万以上`, `${limits.at(-1)}-9999999999`),
        ])
      },
    },

    GetFjcjListFv: {
      needs: [
        ...(['lj', 'strToken', 'strJl', 'strQx', 'strPq', 'strHx', 'strZj', 'strMj', 'strSj'] as const),
        ...(['strGjz', 'strCity', 'strLatitude', 'strLongitude', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, fields }) {
        const { strPq, strHx, strZj, strMj, strSj, strGjz } = fields
        // strSj counts days back. cjrq has a time after its date, so as text it comes after the
        // bare day, and deals made on the limit day itself are kept.
        const found = company.marketDeals.filter(
          one =>
            liesAround(company, one, fields) &&
            (!strPq || one.pq === strPq) &&
            hasRooms(one, strHx) &&
            isWithin(one.cjzj, strZj) &&
            isWithin(one.jzmj, strMj) &&
            (!strSj || one.cjrq >= day(-Number(strSj))) &&
            one.xqmc.includes(strGjz.trim()),
        )
        return page(found, fields, one => row(one, fields))
      },
    },

    GetFjLscjListFv: {
      needs: ['lj', 'strToken', 'strXqid', 'strLatitude', 'strLongitude', 'PageNo', 'PageSize'],
      answer: ({ company, fields }) =>
        page(sameEstate(company, fields.strXqid), fields, one => row(one, fields)),
    },

    /** The prices of a year, month by month: of the estate, of its district, and of the asking prices, which nobody has. */
    GetFjcjHqFv: {
      needs: ['lj', 'strToken', 'strCjid', 'strBdid', 'strBdlb', 'strDbh', 'strIszx', 'strCs'],
      answer({ company, fields }) {
        const estate = sameEstate(company, fields.strCjid)
        if (!estate.length) return none()
        const { xqmc, qx } = estate[0]!
        const lines = { [xqmc]: estate, [qx]: company.marketDeals.filter(one => one.qx === qx) }
        // The months come from the whole market, not just the estate. A line gets no point, rather
        // than a zero, for a month in which it has no priced deal.
        const months = [...new Set(company.marketDeals.map(({ cjrq }) => cjrq.slice(0, 7)))].sort()
        const points = Object.entries(lines).flatMap(([ztmc, deals]) =>
          months.flatMap(rq => {
            const found = priced(deals).filter(({ cjrq }) => cjrq.startsWith(rq))
            return found.length ? [{ ztmc, rq, cc: average(found) }] : []
          }),
        )
        const value2 = [`${xqmc},${qx},挂牌均价`, `${months[0]}-28`, `${months.at(-1)}-03`].join('&&&&')
        return ok(points, { value2 })
      },
    },

    /** What the deals of an estate come to. With few of them there are no price bands. */
    GetFjcjXqFv: {
      needs: ['lj', 'strToken', 'strCjid', 'strXqmc', 'strCs'],
      answer({ company, fields }) {
        const estate = sameEstate(company, fields.strCjid)
        if (!estate.length) return none()
        // With the highest unit price first, the two ends of the array are the extremes and the
        // first five make up jj. At least one priced deal is needed here.
        const deals = priced(estate).sort((a, b) => unitPrice(b) - unitPrice(a))
        const [highest, lowest] = [deals[0]!, deals.at(-1)!]
        const [nian, yue] = day().split('-')
        // The trend is derived from the deal's id: 70001 % 3 is 2 and takes the third colour,
        // 70002 gives 0 and with it an ffd of '0'.
        const change = Number(fields.strCjid) % 3
        const rooms = [...new Set(deals.map(({ js }) => js!))].sort()
        // A deal goes into the band whose start it reaches without reaching the next start. The
        // last band runs on to Infinity, and a price below 28,000 is counted in none.
        const counts = bands.map(
          (least, i) =>
            deals.filter(deal => unitPrice(deal) >= least && unitPrice(deal) < (bands[i + 1] ?? Infinity))
              .length,
        )
        const summary = {
          ...{ nian, yue: Number(yue), jj: average(deals.slice(0, 5)) },
          ...{ bup: change, ffd: change ? '2.4' : '0', strColor: ['#333333', '#ff0000', '#008800'][change] },
          ...{ jzmjzg: highest.jzmj, cjzjzg: highest.cjzj, cjdjzg: unitPrice(highest), sfdyzg: '1' },
          ...{ jzmjzd: lowest.jzmj, cjzjzd: lowest.cjzj, cjdjzd: unitPrice(lowest), sfdyzd: '0' },
          ...{ cjrqzg: highest.cjrq.slice(0, 10), cjrqzd: lowest.cjrq.slice(0, 10) },
          ...{ zcyear: Number(nian) - 6, cjdjmy: average(deals) - 1200, cjzqmy: 96 },
          ...{ cjdjzj: average(deals), cjzqzj: 71, cjdjzjColor: '#ff6500' },
        }
        return ok('', {
          value1: [summary],
          value2: rooms.map(js => ({ js, je: deals.filter(one => one.js === js).length })),
          value3:
            deals.length < 5
              ? null
              : `${bands.map(least => `${least}-${least + 1000}元`).join(';')}&&&&${counts.join(';')}`,
        })
      },
    },
  }),
}
