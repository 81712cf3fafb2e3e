import type { Company, Subject } from '../company.ts'
import { at } from '../dates.ts'
import { ok, operations, page } from '../operations.ts'
import { drawing } from './uploads.ts'

/** A poster to be made one's own. */
interface Poster {
  id: string
  /** The path of its picture, its theme and its category. */
  tplj: string
  zt: string
  lx: string
  /** When it came, and how often it was loaded. */
  scsj: string
  sccs: number
}

/** What a poster says about a deal. */
interface GoodNews {
  /** The deal's number. */
  id: string
  /** A line of its own, in the place of the customer's name. */
  xbms: string | null
  khmc: string
  /** "2" also names amount, maker and day. */
  xblx: string
  htje: number
  cjrmc: string
  cjrq: string
}

declare module '../company.ts' {
  interface Company {
    posters: Poster[]
    goodNews: GoodNews[]
  }
}

/** Themes by category. */
const themes: Record<string, string> = {
  周末: '周末愉快 周末看房 亲子时光',
  早晚打卡: '早安 晚安 午后小憩',
  招聘: '诚聘英才 加入我们',
  名人: '名人名言',
  节日: '春节 元宵 清明 端午 中秋 国庆 重阳 元旦',
  热点: '新政解读 开学季',
  段子: '轻松一刻',
  名片: '我的名片',
}

function seedPosters(): Poster[] {
  const all = Object.entries(themes).flatMap(([lx, names]) => names.split(' ').map(zt => ({ lx, zt })))
  // The festivals have two each, so that their posters fill more than a page.
  const posters = [...all, ...all.filter(({ lx }) => lx === '节日')]
  return posters.map(({ lx, zt }, i) => ({
    id: String(i + 1),
    // The file of one has been lost.
    tplj: zt === '名人名言' ? 'hb/missing.jpg' : `hb/${zt}-${i + 1}.jpg`,
    zt,
    lx,
    scsj: `2024-05-${String(i + 1).padStart(2, '0')}T09:00:00`,
    sccs: (i * 37) % 101,
  }))
}

const seedGoodNews = ({ customers, employees }: Company): GoodNews[] =>
  ['2', '1'].map((xblx, i) => ({
    id: String(401 + i),
    xbms: i ? null : '锦绣江南 128 平三居成功签约',
    khmc: customers[i]!.khmc,
    xblx,
    htje: 3680000,
    cjrmc: employees[0]!.ygxm,
    cjrq: at(-1, '00:00'),
  }))

export const posters: Subject = {
  tables: { posters: seedPosters, goodNews: seedGoodNews },

  operations: operations({
    GetHbListFv: {
      needs: ['lj', 'strToken', 'strZt', 'strLx', 'strSort', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        const rows = company.posters
          .filter(({ zt, lx }) => zt.includes(fields.strZt) && (!fields.strLx || lx === fields.strLx))
          .sort((a, b) => (fields.strSort === 'sccs' ? b.sccs - a.sccs : b.scsj.localeCompare(a.scsj)))
        return page(rows, fields)
      },
    },

    getGzqXbFv: {
      needs: ['lj', 'strToken', 'strCjid'],
      answer: ({ company, fields }) => ok(company.goodNews.filter(({ id }) => id === fields.strCjid)),
    },

    GetWzQrcodeFv: {
      needs: ['lj', 'strToken', 'strDbid'],
      answer: ({ fields }) => ok(`fvxcxtp/codes/code-${fields.strDbid}.png`),
    },

    GetHbZtListFv: {
      needs: ['lj', 'strToken', 'strGjz', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        const names = [...new Set(company.posters.map(({ zt }) => zt))]
        const rows = names.filter(name => name.includes(fields.strGjz)).map(ztname => ({ ztname }))
        return page(rows, fields)
      },
    },
  }),

  routes(app) {
    app.get('/templates/vtkerp2013/*', c => {
      const path = decodeURIComponent(c.req.path)
      return path.includes('missing') ? c.notFound() : drawing(c, path)
    })
  },
}
