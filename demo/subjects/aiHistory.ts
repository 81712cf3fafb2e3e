import type { Company, Subject } from '../company.ts'
import { at, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { operations, page } from '../operations.ts'
import { departmentName, type Employee } from './staff.ts'
import { picture } from './uploads.ts'

/** A question to the AI assistant about an object, and its answer. */
interface AiAnswer {
  id: string
  bdlb: string
  bdbh: string
  /** Who asked, as it was then: name, department and photo. */
  cjrmc: string
  cjbmmc: string
  cjrzst: string
  cjsj: string
  /** The model, and the conversation's name. */
  mxmc: string | null
  aisjmc: string
  /** Who asked (employee id) and what, where the app's own assistant answered; and the answer, as HTML. */
  cjrbh?: string
  srsj?: string
  nr: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    aiAnswers: AiAnswer[]
  }
}

const body = `<p><strong>翠湖花园</strong>&nbsp;&nbsp;总体评价：<br>南北通透，楼层适中。</p>
<script>document.title = '脚本不应运行'</script>
<p><img src="${picture('flat-1')}" alt="客厅"></p>
<table border="1"><tr><th>项目</th><th>得分</th></tr><tr><td>学区</td><td>9</td></tr><tr><td>交通</td><td>8</td></tr></table>
<ul><li>首付约 126 万元</li><li>步行 8 分钟到地铁站</li></ul>
<p>参考：<a href="/uploads/files/price-list.xls">价格对比表</a>，<a href="https://example.com/report.pdf">市场报告</a></p>
<p><img src="//example.com/map.png" alt="地图"></p>`

/** Names that are too long for their line. */
const strangers = [
  ['阿依古丽娜', '华东大区杭州城西翠苑路旗舰店', ''],
  ['阿卜杜勒艾力', '华东大区杭州城西翠苑路一旗舰店', ''],
] as const

function seedAnswers(company: Company): AiAnswer[] {
  const record = company.records[0]!
  const user = company.employees[0]!
  const asked = Array.from({ length: 12 }, (_, i) => {
    const srsj = turn(['首付不够怎么办', '怎样介绍学区房的优势', '看房后如何回访客户'], i)
    return answerTo(company, user, {
      srsj,
      nr: i % 3 ? body : '<p>可以先了解公积金贷款。</p>',
      cjsj: at(-i - 1, '09:40'),
    })
  })
  const ofRecord = Array.from({ length: 13 }, (_, i) => {
    const [cjrmc, cjbmmc, cjrzst] = turn(
      [[user.ygxm, departmentName(company, user.bmbh), user.zstp], ...strangers],
      i,
    )
    return {
      id: company.newId(),
      bdlb: '14',
      bdbh: record.id,
      cjrmc,
      cjbmmc,
      cjrzst,
      cjsj: past(-i, '11:20'),
      mxmc: turn(['doubao', '通用大模型', null], i),
      aisjmc: i ? `房源分析 ${13 - i}` : '翠湖花园怎么样？优点 & 缺点',
      nr: body,
    }
  })
  return [...asked, ...ofRecord]
}

/** A question of an employee to the app's own assistant, about nothing in particular unless `more` says so. */
export const answerTo = (
  company: Company,
  user: Employee,
  more: Partial<AiAnswer> & { srsj: string; nr: string; cjsj: string },
): AiAnswer => ({
  id: company.newId(),
  bdlb: '',
  bdbh: '',
  cjrbh: user.id,
  cjrmc: user.ygxm,
  cjbmmc: departmentName(company, user.bmbh),
  cjrzst: user.zstp,
  mxmc: 'doubao',
  aisjmc: more.srsj.slice(0, 20),
  ...more,
})

export const aiHistory: Subject = {
  tables: { aiAnswers: seedAnswers },

  operations: operations({
    GetAilljlListFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        const rows = company.aiAnswers.filter(
          ({ bdlb, bdbh }) => bdlb === fields.strBdlb && bdbh === fields.strBdbh,
        )
        return page(rows, fields)
      },
    },

    /** The answer alone. */
    GetAilljlXqNrByDbidFv: {
      needs: ['lj', 'strToken', 'strDbid', 'strId'],
      answer: ({ company, fields }) => company.aiAnswers.find(({ id }) => id === fields.strId)?.nr ?? '',
    },
  }),
}
