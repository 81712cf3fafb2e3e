/*
 * Holds articles by type and serves them in two steps: a paged list with titles and authors, then
 * the HTML body of one article by its id. Both read company.knowledge, which is seeded from the
 * titles below.
 */
import type { Subject } from '../company.ts'
import { past } from '../dates.ts'
import { operations, page } from '../operations.ts'
import { personOf } from './staff.ts'
import { picture } from './uploads.ts'

interface Knowledge {
  id: string
  /** Title and body (HTML). */
  bt: string
  nr: string
  djsj: string
  /** Who registered it; empty for what came with the system. */
  djrbh: string
  /** Type, from the list "知识类型". */
  zslx: string
  /** "1" = featured. */
  sfjh: string
}

declare module '../company.ts' {
  interface Company {
    knowledge: Knowledge[]
  }
}

const steps = `<h3>第一步：核对资料</h3><p>身份证、房产证和婚姻证明都要看原件。</p>
  <p><img src="${picture('office')}" alt="办理窗口"></p>
  <ul><li>复印件请客户签字</li><li>缺少资料时先登记</li></ul>
  <p>表格下载：<a href="/uploads/files/资料清单.doc">资料清单</a></p>`

/**
 * Split at the spaces into twelve titles, so a name must not contain one.
 */
const skills =
  '开场 需求确认 房源匹配 带看前准备 带看路线 异议处理 议价 逼定 签约陪同 售后回访 转介绍 微信维护'

/** By type; the last type has none yet. */
const entries: Record<string, string[]> = {
  制度流程: ['二手房过户流程', '钥匙管理制度', '合同用印流程'],
  销售技巧: skills.split(' ').map((name, i) => `销售技巧${i + 1}：${name}`),
  楼盘资料: ['翠湖花园楼盘资料', '云栖里项目介绍'],
}

export const knowledge: Subject = {
  tables: {
    knowledge(company) {
      const [, manager, director] = company.employees
      // Within each type the first article gets the long body and is featured, as is every fourth
      // after it. The second has no author, which the list shows as null.
      return Object.entries(entries).flatMap(([zslx, titles]) =>
        titles.map((bt, i) => ({
          id: company.newId(),
          bt,
          nr: i ? `<p>${bt}的要点，请结合实际使用。</p>` : steps,
          djsj: past(-i * 6, '10:30'),
          djrbh: i === 1 ? '' : (i % 2 ? manager! : director!).id,
          zslx,
          sfjh: i % 4 ? '0' : '1',
        })),
      )
    },
  },

  operations: operations({
    GetZskListFv: {
      needs: ['lj', 'token', 'zslx', 'gjz', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        // The type must match exactly; the keyword is looked for in the title alone, and an empty
        // one matches all.
        const rows = company.knowledge.filter(one => one.zslx === fields.zslx && one.bt.includes(fields.gjz))
        return page(rows, fields, ({ id, bt, djsj, djrbh, sfjh }) => {
          const { ygxm, bmmc } = personOf(company, djrbh)
          return { id, bt, djsj, sfjh, djygxm: ygxm || null, djbmmc: bmmc || null }
        })
      },
    },

    GetZskxxNrByIDFv: {
      needs: ['lj', 'token', 'strId'],
      // Answers with the bare HTML text, empty for an unknown id.
      answer: ({ company, fields }) => company.knowledge.find(one => one.id === fields.strId)?.nr ?? '',
    },
  }),
}
