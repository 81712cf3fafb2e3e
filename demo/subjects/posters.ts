import type { Subject } from '../company.ts'
import { operations, page } from '../operations.ts'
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

declare module '../company.ts' {
  interface Company {
    posters: Poster[]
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

export const posters: Subject = {
  tables: { posters: seedPosters },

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
