/*
 * Holds the bank of exam questions and answers requests to list, open and delete them. The seeding
 * flattens the rows below into company.questions, newest first, and nothing sorts that table
 * later. The list and the page of one question run the same filters through `found`, which is how
 * the page can name the question that follows. Exam papers refer to the very objects in this
 * table, so finding who has answered a question depends on their identity.
 */
import type { Company, Subject } from '../company.ts'
import { isBetween, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { paperOf } from './exams.ts'
import { may } from './rights.ts'
import { isOneOf, personOf } from './staff.ts'

/** A question of the bank, from which exam papers are made. */
export interface Question {
  id: string
  /** Type, stem, and the title of the group that it belongs to. */
  stklx: string
  tm: string
  tg: string
  /** "单选", "多选", "填空" or "问答", and the options joined by "@@@@". */
  dtlx: string
  /**
   * Made by `choice`; empty for the types without options.
   */
  stxx: string
  /** The right answer, what it is about and why. */
  da: string
  kd: string
  jx: string
  /** Difficulty from 0 to 1; some have none. */
  ndxs: string | null
  cjrbh: string
  cjsj: string
  /** "1" = audited; by whom and when. */
  sfsh: string
  shrbh: string
  shsj: string
}

declare module '../company.ts' {
  interface Company {
    questions: Question[]
  }
}

/**
 * One row of the bank. The places are fixed, so a question with a `tg` but no options needs an
 * empty `stxx` before it. The form of `da` follows the type: a letter for 单选, letters such as
 * "A;B;D;" with a closing semicolon for 多选, one text per blank in the same manner for 填空, and free
 * text for 问答.
 */
type Seed = [tm: string, da: string, kd: string, jx: string, stxx?: string, tg?: string]

const choice = (...options: string[]) => options.map((text, i) => `${'ABCDEF'[i]}. ${text}`).join('@@@@')

/**
 * The keys become `dtlx`, and the order of the rows becomes that of the table. Questions of one
 * group repeat the same `tg` word for word, as nothing else links them.
 */
const seeds: Record<string, Seed[]> = {
  单选: [
    [
      '客户首次到店，最先应该做什么？',
      'B',
      '接待礼仪',
      '先了解需求，再推荐房源。',
      choice('报价', '了解需求', '带看', '签约'),
    ],
    [
      '普通住宅的土地使用权年限是多少年？',
      'C',
      '产权知识',
      '住宅用地最长 70 年。',
      choice('40 年', '50 年', '70 年'),
    ],
    ['商业用房的土地使用权年限是多少年？', 'A', '产权知识', '商业用地最长 40 年。', choice('40 年', '70 年')],
    [
      '带看前一天必须确认什么？',
      'D',
      '带看流程',
      '时间、钥匙和业主都要确认。',
      choice('时间', '钥匙', '业主在家', '以上都要'),
    ],
    [
      '“满五唯一”免征的是哪一种税？',
      'A',
      '税费计算',
      '出售满五年且是家庭唯一住房，免征个人所得税。',
      choice('个人所得税', '契税', '印花税'),
    ],
    ['首套房 90 平方米以下，契税税率是多少？', 'A', '税费计算', '按 1% 征收。', choice('1%', '1.5%', '3%')],
    [
      '客户说“再考虑考虑”，下面哪种回应最合适？',
      'C',
      '异议处理',
      '先问清顾虑，才能解决它。',
      choice('催他尽快决定', '马上降价', '问清他的顾虑', '不再联系'),
      '小李带客户看完翠湖花园的两居室，客户对户型满意，但没有当场表态。',
    ],
    [
      '看房后多久内应该写跟进？',
      'A',
      '跟进制度',
      '当天写，记得最清楚。',
      choice('当天', '三天内', '一周内'),
      '小李带客户看完翠湖花园的两居室，客户对户型满意，但没有当场表态。',
    ],
    [
      '公积金贷款由谁审批？',
      'B',
      '贷款知识',
      '由公积金管理中心审批。',
      choice('中介公司', '公积金管理中心', '开发商'),
    ],
    [
      '客户的身份证复印件应该怎样保管？',
      'C',
      '信息安全',
      '只能存在公司的系统里。',
      choice('发到工作群', '存在自己手机里', '上传系统后销毁复印件'),
    ],
    [
      '得房率是哪两项之比？',
      'B',
      '面积计算',
      '套内面积除以建筑面积。',
      choice('公摊与套内', '套内与建筑面积'),
    ],
    ['定金和订金，哪一种适用双倍返还？', 'A', '合同知识', '只有定金有担保作用。', choice('定金', '订金')],
  ],
  多选: [
    [
      '二手房过户时，买方需要带哪些材料？',
      'A;B;D;',
      '过户流程',
      '房产证由卖方提供。',
      choice('身份证', '购房合同', '房产证', '完税证明'),
    ],
    [
      '哪些情况要向客户如实告知？',
      'A;B;C;',
      '诚信经营',
      '抵押、租约和漏水都影响交易。',
      choice('房屋有抵押', '房屋有租约', '房屋漏水', '同事的提成'),
    ],
    [
      '下面哪些属于有效跟进？',
      'A;C;',
      '跟进制度',
      '有内容、有下一步才算有效。',
      choice('电话了解预算', '复制上次内容', '约定带看时间'),
    ],
    [
      '贷款额度和哪些因素有关？',
      'A;B;C;D;',
      '贷款知识',
      '四项都会影响额度。',
      choice('收入', '征信', '首付比例', '年龄'),
    ],
  ],
  填空: [
    ['二手房交易的三个阶段是（）、（）和()。', '签约;过户;交房;', '过户流程', '先签约，再过户，最后交房。'],
    ['带看结束后，应该在（）内回访客户。', '24小时;', '跟进制度', '一天之内客户印象最深。'],
    ['建筑面积等于套内面积加（）。', '公摊面积;', '面积计算', '两项相加。'],
    ['写出本店的服务口号', '', '企业文化', '这道题没有填空的位置。'],
  ],
  问答: [
    [
      '客户觉得佣金太高，你会怎样回答？',
      '说明服务内容和保障，再谈价格。',
      '异议处理',
      '先讲价值，再讲价格。',
    ],
    [
      '请写出一次完整带看的步骤。',
      '准备、约见、讲解、收集反馈、跟进。',
      '带看流程',
      '缺一步都会影响成交。',
      '',
      '客户周六下午两点有空，想看三套两居室。',
    ],
    [
      '业主临时涨价，怎样和买方沟通？',
      '先稳定双方情绪，再找折中方案。',
      '谈判技巧',
      '不要替任何一方做决定。',
    ],
  ],
}

/**
 * Covers the limits of isOfLevel: 0.39 and null are 低, 0.4 and 0.55 are 中, 0.7 is 高.
 */
const coefficients = ['0.39', '0.4', '0.7', null, '0.55']

function seedQuestions(company: Company): Question[] {
  const { employees } = company
  // The value list must already be there when the questions are seeded, and so must three
  // employees, the third of whom is the auditor.
  const types = company.valueLists['考试题库类型']!
  // Pairs each row with its type before numbering, so that i runs on across the types and the
  // dates keep falling from one type to the next.
  const all = Object.entries(seeds).flatMap(([dtlx, rows]) => rows.map(row => [dtlx, row] as const))
  return all.map(([dtlx, [tm, da, kd, jx, stxx = '', tg = '']], i) => {
    // Every third question is audited, starting with the second: i = 1, 4, 7 and so on. The others
    // keep the auditor and the time empty.
    const audited = i % 3 === 1
    return {
      ...{ id: company.newId(), stklx: turn(types, i), dtlx, tm, tg, stxx, da, kd, jx },
      ndxs: turn(coefficients, i),
      cjrbh: turn(employees.slice(0, 3), i).id,
      cjsj: past(-i, '10:20'),
      ...{
        sfsh: audited ? '1' : '0',
        shrbh: audited ? employees[2]!.id : '',
        shsj: audited ? past(-i, '16:05') : '',
      },
    }
  })
}

/** Is a difficulty one of the levels that a list is filtered by? */
export function isOfLevel(ndxs: string | null, levels: string) {
  // A question without a difficulty counts as 0 and so as 低. The lower limit belongs to the higher
  // level: 0.4 is already 中 and 0.7 already 高. `levels` can name several, as in "低;中", and an
  // empty text lets everything through.
  const value = Number(ndxs ?? 0)
  return !levels || levels.split(';').includes(value < 0.4 ? '低' : value < 0.7 ? '中' : '高')
}

/**
 * Shared by the list and the page of one question; both must ask for the same filters, or the next
 * question would be taken from a different list.
 */
const filterFields = [
  ...(['strRqlx', 'strKssj', 'strJssj', 'strBmlx', 'strBmbh', 'strYgbh'] as const),
  ...(['strNdxs', 'strDtlx', 'strTklx', 'strGjz', 'strGjzlx'] as const),
] as const

/**
 * `chosen` holds whole values separated by semicolons, and an empty text means no restriction.
 */
const isChosen = (value: string, chosen: string) => !chosen || chosen.split(';').includes(value)

/** The questions that the list's filters find, newest first. */
function found(company: Company, filters: Record<(typeof filterFields)[number], string>) {
  const { strRqlx, strKssj, strJssj, strBmlx, strNdxs, strDtlx, strTklx, strGjz, strGjzlx } = filters
  // Goes from the attempts to their papers and keeps those that contain this question. The
  // comparison is by identity, so a paper that held copies of the questions would find nobody.
  // Somebody with two attempts appears twice, which makes no difference to `some`.
  const takersOf = (question: Question) =>
    company.examAttempts
      .filter(({ sjid }) => paperOf(company, sjid).questions.some(one => one.question === question))
      .map(({ ksygbh }) => ksygbh)
  return company.questions.filter(one => {
    const people = { dj: [one.cjrbh], sh: [one.shrbh], dt: takersOf(one) }
    // A kind of person alone restricts nothing; a department or an employee has to be given with
    // it. strRqlx and strGjzlx are used directly as field names, so they must be among those in
    // the casts; strGjzlx is read only if there is a keyword. Filtering keeps the order of the
    // table.
    return (
      (!strRqlx || isBetween(one[strRqlx as 'cjsj' | 'shsj'], strKssj, strJssj)) &&
      (!strBmlx ||
        !(filters.strBmbh || filters.strYgbh) ||
        people[strBmlx as 'dj'].some(id => isOneOf(company, id, filters))) &&
      isOfLevel(one.ndxs, strNdxs) &&
      isChosen(one.dtlx, strDtlx) &&
      isChosen(one.stklx, strTklx) &&
      (!strGjz || one[strGjzlx as 'tm' | 'da' | 'kd' | 'jx'].includes(strGjz))
    )
  })
}

export const questions: Subject = {
  tables: { questions: seedQuestions },

  operations: operations({
    /** `strBmlx`: "dj" who entered it, "sh" who audited it, "dt" who has answered it. */
    GetKstmListFv: {
      needs: ['lj', 'strToken', ...filterFields, 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '考试题库', '查看')) return refused('1001', '没有查看权限')
        return page(found(company, fields), fields, question => {
          const { ygxm: cjrmc, bmbh: cjbmbh, bmmc: cjbmmc } = personOf(company, question.cjrbh)
          return { ...question, cjrmc, cjbmbh, cjbmmc }
        })
      },
    },

    /** One question, and the id of the one after it in the list. */
    GetKstmXqFv: {
      needs: ['lj', 'strToken', 'strId', ...filterFields],
      answer({ company, fields }) {
        const question = company.questions.find(({ id }) => id === fields.strId)
        if (!question) return none()
        // The third of the list has place 2, so the next is list[3]; after the last one there is
        // none and nextid is null. If the filters do not find this question, indexOf gives -1 and
        // the first of the list comes next.
        const list = found(company, fields)
        const { tm, dtlx, stxx, da, kd, jx, ndxs } = question
        return ok([
          { tm, dtlx, stxx, da, kd, jx, ndxs, nextid: list[list.indexOf(question) + 1]?.id ?? null },
        ])
      },
    },

    /** `Czlx` 3 deletes the question. */
    ModifyKstmFv: {
      needs: ['lj', 'strToken', 'Czlx', 'strId'],
      answer({ company, user, fields }) {
        const question = company.questions.find(({ id }) => id === fields.strId)
        // The question must be known to exist before its creator is read for the right. A Czlx
        // other than "3" is refused here as well.
        if (!question || fields.Czlx !== '3' || !may(company, user, '考试题库', '删除', question.cjrbh))
          return refused('0001', '操作失败')
        // An audited question stays in the bank even for those who may delete; a separate code
        // tells this apart from the refusals above.
        if (question.sfsh === '1') return refused('0002', '信息已审核')
        // Removes the question from the stored array itself, so the rest keep their order.
        company.questions.splice(company.questions.indexOf(question), 1)
        return ok()
      },
    },
  }),
}
