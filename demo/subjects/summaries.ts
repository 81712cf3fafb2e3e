/*
 * Seeds and serves work summaries: a filtered list, single ones, their HTML bodies, and one
 * operation that adds, changes, reviews or deletes. List and single view share `summaryRow`, which
 * leaves the body to an operation of its own. `company.summaries` is kept newest first: the seeds
 * go back week by week, new ones are put in front, and the list answers in that order without
 * sorting. Adding a summary writes its content twice, as plain text in `gznr` and as HTML in
 * `body`, and a change has to keep the two together.
 */
import type { Company, Subject } from '../company.ts'
import { isBetween, now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** What an employee writes about the work done, for a superior to review. */
interface Summary {
  ID: string
  /** Title and content; one from a template has its content in the body alone. */
  bt: string
  /**
   * Plain text with line breaks; empty for one from a template.
   */
  gznr: string
  mbmc: string
  /** The body (HTML), and what the assistant has gathered. */
  body: string
  ainr: string
  djrbh: string
  djsj: string
  /** Stars of the review, its text, and whose it is. */
  zjpx: string
  dpnr: string
  dprbh: string
  dpsj: string
}

declare module '../company.ts' {
  interface Company {
    summaries: Summary[]
  }
}

const template = `<h3>本周完成</h3><table border="1"><tr><th>事项</th><th>数量</th></tr><tr><td>带看</td><td>6</td></tr></table>
  <p><img src="${picture('office')}" alt="带看现场"></p><p>详见<a href="/uploads/files/week.txt">带看记录</a>。</p>`

const texts = [
  '本周带看 6 组，新增客户 9 位。\r\n翠湖花园两位客户有签约意向，下周一约业主面谈。',
  '完成三套房源的实景拍摄，更新了挂牌价格。',
  '今天回访 12 位老客户，其中 3 位想换房。',
]

/** Reviewed with 1 to 5 stars, or not yet, which the service says in three ways. */
const ratings = ['5', '未点评', '3', '0', '4', '', '1', '2']

function seedSummaries(company: Company): Summary[] {
  const [me, manager] = company.employees
  return Array.from({ length: 14 }, (_, i) => {
    // Entries 3, 7 and 11 are taken from the staff list, the others belong to the first employee.
    const author = i % 4 === 3 ? turn(company.employees, i) : me!
    const zjpx = turn(ratings, i)
    // The three ways of saying "not yet" all fail this test: "0" and "" become 0, and the words
    // become NaN, which isn't greater than 0.
    const reviewed = Number(zjpx) > 0
    const gznr = turn(texts, i)
    const fromTemplate = i === 1
    return {
      ID: company.newId(),
      bt: `${author.ygxm} 第${14 - i}周工作总结`,
      gznr: fromTemplate ? '' : gznr,
      mbmc: fromTemplate ? '周报模板' : '',
      // The fourth was never given one.
      body: fromTemplate ? template : i === 3 ? '' : `<p>${gznr.replace('\r\n', '<br>')}</p>`,
      ainr: i === 2 ? '通话 38 次\r\n带看\t6 组' : '',
      djrbh: author.id,
      djsj: past(-i * 7, '18:20'),
      zjpx,
      dpnr: reviewed ? '做得很好，\t继续保持。\r\n下周重点跟进翠湖花园。' : '',
      dprbh: reviewed ? manager!.id : '',
      dpsj: reviewed ? past(-i * 7, '20:05') : '',
    }
  })
}

/** A summary as replies show it. Nobody's and nothing's texts are null. */
function summaryRow(company: Company, summary: Summary) {
  // The role picks the field to read and the keys to write: 'dj' reads `djrbh` and gives `djrmc`,
  // `djbmbh` and `djbmmc`.
  const person = (role: 'dj' | 'dp') => {
    const { ygxm, bmbh, bmmc } = personOf(company, summary[`${role}rbh`])
    return { [`${role}rmc`]: ygxm || null, [`${role}bmbh`]: bmbh || null, [`${role}bmmc`]: bmmc || null }
  }
  // The order counts: what follows the spread replaces the summary's own values. A `body` of
  // undefined is left out when the row is written as JSON.
  return {
    ...summary,
    // It is asked for by itself.
    body: undefined,
    ...person('dj'),
    ...person('dp'),
    djrtp: personOf(company, summary.djrbh).zstp || null,
    ainr: summary.ainr || null,
    mbmc: summary.mbmc || null,
    dpsj: summary.dpsj || null,
  }
}

/**
 * Rights are asked with regard to the author, not the reviewer.
 */
const mayOnSummary = (company: Company, user: Employee, right: string, { djrbh }: Summary) =>
  may(company, user, '工作总结', right, djrbh)

const find = (company: Company, id: string) => company.summaries.find(one => one.ID === id)

/** The right that each kind of change needs. */
const changes: Record<string, string> = { 2: '修改', 3: '点评', 4: '删除' }

export const summaries: Subject = {
  tables: { summaries: seedSummaries },

  operations: operations({
    GetGzzjListFv: {
      needs: [
        ...(['lj', 'strToken', 'strDpzt', 'strRqlx', 'strKssj', 'strJssj', 'strDjbmbh', 'strDjrbh'] as const),
        ...(['strGjz', 'strGjzlx', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '工作总结', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const {
          strDpzt,
          strRqlx,
          strKssj,
          strJssj,
          strDjbmbh: strBmbh,
          strDjrbh: strYgbh,
          strGjz,
          strGjzlx,
        } = fields
        // The stars are made a number first, so `strDpzt` "0" finds "0", "" and the words for "not
        // yet" alike, while "3" finds exactly three stars. `strRqlx` and `strGjzlx` are names of
        // fields; the latter has to hold text.
        const found = company.summaries.filter(
          one =>
            mayOnSummary(company, user, '查看', one) &&
            (!strDpzt || String(Number(one.zjpx) || 0) === strDpzt) &&
            (!strRqlx || isBetween(one[strRqlx as 'djsj'] || '0', strKssj, strJssj)) &&
            isOneOf(company, one.djrbh, { strBmbh, strYgbh }) &&
            one[strGjzlx as 'bt'].includes(strGjz.trim()),
        )
        return page(found, fields, one => summaryRow(company, one))
      },
    },

    GetGzzjByIdFv: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, fields }) {
        const summary = find(company, fields.strId)
        return summary ? ok([summaryRow(company, summary)]) : none()
      },
    },

    /** The body alone, as HTML. */
    GetGzzjXqByIdFv: {
      needs: ['lj', 'strToken', 'strId'],
      // Answers with the bare text instead of the usual reply. An unknown id and a summary without
      // a body both give "".
      answer: ({ company, fields }) => find(company, fields.strId)?.body ?? '',
    },

    /** `strCzlx` 1 adds a summary, 2 changes, 3 reviews, 4 deletes the summary `strGzzjid`. */
    AddOrUpdateDpgzzjFv: {
      needs: ['lj', 'strToken', 'strGzzjid', 'strBt', 'strGznr', 'strZjpx', 'strDpnr', 'strCzlx'],
      answer({ company, user, fields }) {
        const { strCzlx, strBt: bt, strGznr: gznr, strZjpx: zjpx, strDpnr: dpnr } = fields
        // Both signs are replaced in one pass, so the "&" of a new "&lt;" isn't replaced again.
        // "a<b & c", a line break and "d" become "<p>a&lt;b &amp; c<br>d</p>".
        const body = `<p>${gznr.replace(/[&<]/g, sign => (sign === '&' ? '&amp;' : '&lt;')).replace(/\r?\n/g, '<br>')}</p>`
        if (strCzlx === '1') {
          const ID = company.newId()
          // Put in front to keep the newest first. "0" stars mean that nobody has reviewed it yet.
          company.summaries.unshift({
            ...{ ID, bt, gznr, body, mbmc: '', ainr: '', djrbh: user.id, djsj: now() },
            ...{ zjpx: '0', dpnr: '', dprbh: '', dpsj: '' },
          })
          return ok(ID)
        }
        const summary = find(company, fields.strGzzjid)
        // A missing summary and a missing right get the same refusal, so the caller can't tell
        // them apart.
        if (!summary || !mayOnSummary(company, user, changes[strCzlx] ?? '', summary))
          return refused('0001', '操作失败')
        if (strCzlx === '4') company.summaries.splice(company.summaries.indexOf(summary), 1)
        else if (strCzlx === '3') Object.assign(summary, { zjpx, dpnr, dprbh: user.id, dpsj: now() })
        else Object.assign(summary, { bt, ...(!summary.mbmc && { gznr, body }) })
        return ok()
      },
    },
  }),
}
