import type { Company, Subject } from '../company.ts'
import { isBetween, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { ok, operations, page, refused } from '../operations.ts'
import { objectOf } from './objects.ts'
import { may } from './rights.ts'
import { personOf } from './staff.ts'

/** What an AI model wrote for an employee, kept as a note. */
interface AiNote {
  id: string
  cjrbh: string
  cjsj: string
  xgsj: string
  /** The object that it was made on, or nothing. */
  bdlb: string
  bdbh: string
  /** The model, what it was asked, and the note's title and description. */
  aimx: string
  aisrnr: string
  bt: string
  ms: string
  /** The title under which it is shared, where that is another one. */
  zfbt: string
}

declare module '../company.ts' {
  interface Company {
    aiNotes: AiNote[]
  }
}

const titles = ['小区学区与配套分析', '价格走势 & 议价建议', '客户需求整理', '一周带看话术']

function seedNotes(company: Company): AiNote[] {
  const { customers, records, employees } = company
  const objects = [
    ['14', records[0]!.id],
    ['6', customers[0]!.id],
    ['14', records[0]!.id],
    ['18', '901'],
    ['', ''],
  ] as const
  return Array.from({ length: 24 }, (_, i) => {
    const [bdlb, bdbh] = turn([...objects], i)
    return {
      id: company.newId(),
      // The sixth has no photo.
      cjrbh: turn(employees.slice(0, 6), i).id,
      cjsj: past(-i, '10:05'),
      xgsj: past(-Math.floor(i / 2), '17:40'),
      bdlb,
      bdbh,
      aimx: i % 3 ? '豆包' : '通用',
      aisrnr: i % 2 ? '帮我分析这套房子' : '写一段介绍',
      bt: turn(titles, i),
      ms: i % 3 === 1 ? '' : '根据近三个月的成交和客户的反馈整理，供带看前参考。',
      zfbt: i % 4 === 2 ? '为您整理的购房需求' : '',
    }
  })
}

export const aiNotes: Subject = {
  tables: { aiNotes: seedNotes },

  operations: operations({
    /** All notes, or those of one object; `strGjzlx` names the searched field, `strRqlx` the date. */
    GetAibjFv: {
      needs: [
        ...(['lj', 'strToken', 'strBdlb', 'strBdbh', 'strGjz', 'strGjzlx', 'strAimx'] as const),
        ...(['strRqlx', 'strKssj', 'strJssj', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, 'Ai笔记', '查看')) return refused('1001', '没有查看权限')
        const { strBdlb, strBdbh, strGjz, strGjzlx, strAimx, strRqlx, strKssj, strJssj } = fields
        const rows = company.aiNotes.filter(
          one =>
            (!strBdlb || (one.bdlb === strBdlb && one.bdbh === strBdbh)) &&
            (!strGjz || one[strGjzlx as 'bt' | 'ms' | 'aisrnr'].includes(strGjz)) &&
            (!strAimx || one.aimx === strAimx) &&
            (!strRqlx || isBetween(one[strRqlx as 'cjsj' | 'xgsj'], strKssj, strJssj)),
        )
        return page(rows, fields, note => {
          const { ygxm, zstp, bmbh, bmmc } = personOf(company, note.cjrbh)
          const { gldxlx, gldxnr, newbdid, sfygj, sfytx } = objectOf(company, note.bdlb, note.bdbh)
          const person = { cjrmc: ygxm, cjrtp: zstp, cjbmbh: bmbh, cjbmmc: bmmc }
          return { ...note, ...person, gldxnr, newbdid, newbdmc: gldxlx, sfygj, sfytx }
        })
      },
    },

    DelAibjFv: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        const place = company.aiNotes.findIndex(
          ({ id, cjrbh }) => id === fields.strId && may(company, user, 'Ai笔记', '删除', cjrbh),
        )
        if (place < 0) return refused('0001', '删除失败')
        company.aiNotes.splice(place, 1)
        return ok()
      },
    },
  }),
}
