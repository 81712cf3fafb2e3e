/*
 * Plays an AI assistant that gives every question the same advice. A new question goes to the head
 * of company.aiAnswers, from where the list operation reads it back; without a bdbh it belongs to
 * no record and only its author sees it. Another operation rebuilds the prompt behind an AI item
 * from the record's current values.
 */
import type { Subject } from '../company.ts'
import { ok, operations, page, refused } from '../operations.ts'
import { answerTo } from './aiHistory.ts'
import { formOf } from './records.ts'

const answer = (question: string) => `<p>关于<strong>${question}</strong>，建议这样做：</p>
<ol><li>先确认客户的预算&nbsp;和时间</li><li>准备两套备选房源</li></ol>
<table border="1"><tr><th>方案</th><th>首付</th></tr><tr><td>商业贷款</td><td>30%</td></tr><tr><td>组合贷款</td><td>25%</td></tr></table>
<p>还可以把<br>周边配套整理成图片发给客户。</p>`

/** The app's own AI assistant. */
export const assistant: Subject = {
  operations: operations({
    /** The user's questions, newest first; about a record those of everybody. */
    GetDbWebChatListNbXqFv: {
      needs: ['lj', 'strToken', 'strLx', 'strLy', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        // Rows with an empty srsj drop out, as there is no question to show.
        const rows = company.aiAnswers
          .filter(one => one.srsj && one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh)
          .filter(one => one.bdbh || one.cjrbh === user.id)
          .sort((a, b) => b.cjsj.localeCompare(a.cjsj))
        // The answer leaves the row as nr and goes out as scsj. If the record is gone, its title
        // and form are sent empty.
        return page(rows, fields, ({ nr, ...row }) => {
          const record = company.records.find(({ id }) => id === row.bdbh)
          const form = record && company.forms.find(({ id }) => id === record.bdid)
          return {
            ...row,
            scsj: nr,
            gjnr: record?.title ?? '',
            bdid: record?.bdid ?? '',
            glnr: form?.mkmc ?? '',
            sfygj: '1',
            sfytx: '1',
          }
        })
      },
    },

    /** The question behind an AI item of a record; item 2 has none. */
    GetFsDataByIdFv: {
      needs: ['lj', 'strToken', 'strAisjid', 'strBdbh'],
      answer({ company, fields }) {
        const record = company.records.find(({ id }) => id === fields.strBdbh)
        if (!record) return refused('0001', '该记录已被删除！')
        if (fields.strAisjid === '2') return ok('')
        const values = formOf(company, record).fields.map(
          ({ label, name }) => `${label}：${record.values[name] ?? ''}`,
        )
        // At most the first eight fields of the form go into the prompt.
        return ok(`<p>请分析这条记录的优点&nbsp;和缺点。</p>\r\n${values.slice(0, 8).join('\r\n')}`)
      },
    },

    AddDbWebChatNbFv: {
      at: 'ai',
      needs: [
        'strDbid',
        'lj',
        'strToken',
        'strBdlb',
        'strBdbh',
        'strFsdata',
        'strAisjmc',
        'strAisjid',
        'strCjsj',
      ],
      answer({ company, user, fields }) {
        const { strFsdata: srsj, strAisjmc, strBdlb: bdlb, strBdbh: bdbh, strCjsj } = fields
        // Exactly 500 characters still pass. The answer quotes only the first 20.
        if (srsj.length > 500) return refused('0002', '问题太长，请精简后再问')
        const nr = answer(srsj.slice(0, 20))
        // The list sorts these times as text, so they need one form: "2026-01-05 09:30" becomes
        // "2026-01-05T09:30".
        const cjsj = strCjsj.replace(' ', 'T')
        const row = answerTo(company, user, { srsj, nr, cjsj, bdlb, bdbh })
        if (strAisjmc) row.aisjmc = strAisjmc
        company.aiAnswers.unshift(row)
        // The answer and the new row's id travel in one string, with a fixed marker between them.
        return ok(`${nr}@@@186@@@${row.id}`)
      },
    },
  }),
}
