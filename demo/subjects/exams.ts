/*
 * Keeps exam papers and the attempts at them on the company and answers the requests to list,
 * audit, take, hand in and mark them. The seed functions fill both arrays and the operations then
 * change them. GetKssjXqTitleFv opens an attempt, GetKssjXqFv pages through its questions, and
 * GetKstjFv stores the answers, marks the choices and closes it. Only once jjsj is set can the
 * answers be read back as a record or given points by hand. Scores, tabs and minutes are worked
 * out anew for each reply, not stored.
 */
import type { Company, Subject } from '../company.ts'
import { after, at, isBetween, now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { Misuse, none, ok, operations, page, refused } from '../operations.ts'
import { isOfLevel, type Question } from './questions.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'

/**
 * sjzf is only what the paper claims. The real sum of fz comes from totalOf, and the list returns
 * both, so the two may differ.
 */
interface ExamPaper {
  id: string
  sjmc: string
  /** "0" or nothing: not published, "1" published, "2" in examination. */
  sjzt: string | null
  /** "1" = audited; by whom and when. */
  sfsh: string
  shrbh: string
  shsj: string
  cjrbh: string
  cjsj: string
  /** Minutes, and the points that it is said to have. */
  kssc: string
  sjzf: string
  /**
   * A tmid names the entry in this paper, not the question, so one question has different tmids in
   * different papers.
   */
  questions: { tmid: string; fz: number; question: Question }[]
}

/** One employee's attempt at a paper. */
interface Attempt {
  id: string
  sjid: string
  ksygbh: string
  kssj: string
  /** Empty until it has been handed in. */
  jjsj: string
  /** When the choices were marked, and the other answers by hand. */
  jqpfsj: string
  rgpfsj: string
  /** By the question's `tmid`. */
  answers: Record<string, Answer>
}

/**
 * A question left out of a hand-in has no Answer at all, and readers fall back to noAnswer. The
 * points of a right choice aren't kept here either: scoresOf takes them from the paper's fz.
 */
interface Answer {
  text: string
  /** "1" right, "2" wrong, "0" not marked yet. */
  sfzq: string
  /** Points given by hand. */
  rgpf: string
}

declare module '../company.ts' {
  interface Company {
    examPapers: ExamPaper[]
    /** Newest first. */
    examAttempts: Attempt[]
  }
}

/**
 * The order of the keys matters: kinds is taken from it, and the tabs of a paper come out in that
 * order.
 */
const points: Record<string, number> = { 单选: 2, 多选: 4, 填空: 5, 问答: 10 }
const kinds = Object.keys(points)
const isChoice = ({ dtlx }: Question) => dtlx === '单选' || dtlx === '多选'

/**
 * The space that ends the first string keeps its last name apart from the next one when seedPapers
 * splits at spaces.
 */
const names =
  '新人入职考试 二手房交易流程测验 服务话术考核 政策法规大练兵 三季度业务考核 店长竞聘笔试 税费计算测验 贷款知识测验 ' +
  '客户接待礼仪考核 信息安全考试 带看规范测验 合同签署规范考核'

/**
 * Needs the questions and at least three employees to be there already.
 */
function seedPapers(company: Company): ExamPaper[] {
  const [me, manager, director] = company.employees.map(({ id }) => id) as [string, string, string]
  const of = (...wanted: string[]) => company.questions.filter(({ dtlx }) => wanted.includes(dtlx))
  // Only the first four papers get contents of their own; later ones fall back to all the choice
  // questions. The fourth has 151 entries whatever the number of single choices, which works
  // because each entry gets its own tmid.
  const contents = [
    company.questions,
    company.questions.filter((_, i) => i % 3 !== 1),
    of('多选', '填空', '问答'),
    Array.from({ length: 151 }, (_, i) => turn(of('单选'), i)),
  ]
  return names.split(' ').map((sjmc, i) => {
    const questions = (contents[i] ?? of('单选', '多选')).map(question => ({
      tmid: company.newId(),
      fz: points[question.dtlx]!,
      question,
    }))
    const audited = i % 2 === 0
    // The first four papers are published, so the two that seedAttempts uses can be taken. Minutes
    // run 30, 45, 60, 75 and start over, and every third paper claims 100 points whatever its
    // questions add up to.
    return {
      ...{ id: company.newId(), sjmc, questions, kssc: String(30 + (i % 4) * 15) },
      sjzt: i < 4 ? '1' : turn(['0', '2', null, '1'], i),
      ...{
        sfsh: audited ? '1' : '0',
        shrbh: audited ? director : '',
        shsj: audited ? past(-i, '15:30') : '',
      },
      ...{ cjrbh: turn([manager, me, director], i), cjsj: past(-i, '09:15') },
      sjzf: String(i % 3 === 0 ? 100 : totalOf({ questions })),
    }
  })
}

/**
 * Takes just the questions, because seedPapers needs the sum before the paper object exists.
 */
const totalOf = ({ questions }: Pick<ExamPaper, 'questions'>) =>
  questions.reduce((sum, { fz }) => sum + fz, 0)

/**
 * The exclamation mark hides that nothing may be found. Callers with an id from a request must
 * check the result; those with an attempt's sjid rely on ModifyKssjFv deleting a paper's attempts
 * along with it.
 */
export const paperOf = (company: Company, id: string) => company.examPapers.find(one => one.id === id)!

/** An answer as it is handed in; choices are marked at once. */
const marked = (question: Question, text: string): Answer => ({
  text,
  sfzq: !isChoice(question) ? '0' : text === question.da ? '1' : '2',
  rgpf: '',
})

function seedAttempts(company: Company): Attempt[] {
  const { employees, examPapers } = company
  const [first, second] = examPapers as [ExamPaper, ExamPaper]

  /** The first `count` answers of each kind. Every third choice is wrong. */
  const answersTo = ({ questions }: ExamPaper, count: number) =>
    Object.fromEntries(
      kinds.flatMap(kind =>
        questions
          .filter(({ question }) => question.dtlx === kind)
          .slice(0, count)
          .map(({ tmid, question }, i) => {
            // Replaces what stands before the first semicolon, so a key of "甲;乙" is answered with
            // "签约;乙". The other kinds repeat the key as it is.
            const right = kind === '填空' ? question.da.replace(/^[^;]+/, '签约') : question.da
            return [
              tmid,
              marked(question, isChoice(question) && i % 3 === 2 ? (kind === '多选' ? 'B;' : 'B') : right),
            ]
          }),
      ),
    )
  // The fields in more are spread last and so replace the empty defaults. A jjsj among them also
  // decides the answers: all of them for a finished attempt, two of each kind for an open one.
  const attempt = (
    paper: ExamPaper,
    taker: Employee,
    kssj: string,
    more: Partial<Attempt> = {},
  ): Attempt => ({
    ...{ id: company.newId(), sjid: paper.id, ksygbh: taker.id, kssj, jjsj: '', jqpfsj: '', rgpfsj: '' },
    answers: answersTo(paper, more.jjsj ? Infinity : 2),
    ...more,
  })

  // By i % 4: 0 is marked by machine only, 1 not at all, 2 both ways and 3 by hand only. Even ones
  // are attempts at the first paper, odd ones at the second.
  const finished = Array.from({ length: 12 }, (_, i) => {
    const kssj = at(-1 - i, '14:00')
    const jjsj = after(kssj, 2300 + i * 600)
    // Marked by machine, by hand, by both, and not yet.
    const made = attempt(i % 2 ? second : first, turn(employees, i), kssj, {
      jjsj,
      jqpfsj: i % 4 === 1 || i % 4 === 3 ? '' : jjsj,
      rgpfsj: i % 4 > 1 ? after(jjsj, 86_400) : '',
    })
    // Choices already have "1" or "2" from marked, so only the answers still at "0" get points by
    // hand.
    if (made.rgpfsj)
      for (const answer of Object.values(made.answers))
        if (answer.sfzq === '0') Object.assign(answer, { sfzq: '1', rgpf: '4.5' })
    return made
  })
  // The two open attempts go to the front because the table is kept newest first.
  return [attempt(first, employees[0]!, now(35)), attempt(second, employees[1]!, now(20)), ...finished]
}

/** What an attempt has scored so far. */
function scoresOf(company: Company, { sjid, answers }: Attempt) {
  const choices = paperOf(company, sjid).questions.filter(({ question }) => isChoice(question))
  // A choice that wasn't answered has no entry and adds nothing, just like a wrong one.
  const jqpf = choices.reduce((sum, { tmid, fz }) => sum + (answers[tmid]?.sfzq === '1' ? fz : 0), 0)
  // Number('') is 0, so answers without points by hand don't disturb the sum. With choices worth 2
  // and 4 right and one answer given 4.5, the total is 10.5.
  const rgpf = Object.values(answers).reduce((sum, answer) => sum + Number(answer.rgpf), 0)
  return { jqpf, rgpf, zfs: jqpf + rgpf }
}

/** The tabs of a paper: its kinds of questions, each with their number. */
const tabsOf = ({ questions }: ExamPaper) =>
  kinds
    .map(kind => [kind, questions.filter(({ question }) => question.dtlx === kind).length] as const)
    .filter(([, count]) => count)
    .map(([kind, count]) => `${kind}(${count})`)
    .join('@@@@')

/** One page of a paper's questions of one kind; `more` adds what belongs to an attempt. */
function questionPage(
  paper: ExamPaper,
  fields: { strDtlx: string; PageNo: string; PageSize: string },
  more: (tmid: string) => object = () => ({}),
) {
  const rows = paper.questions.filter(({ question }) => question.dtlx === fields.strDtlx)
  // What more returns is spread last, which lets GetKssjXqFv blank out da and jx of the question
  // itself.
  const reply = page(
    rows,
    fields,
    ({ tmid, fz, question: { stklx, tm, tg, dtlx, stxx, da, kd, jx, ndxs, cjsj } }) => ({
      ...{ tmid, fz, stklx, tm, tg, dtlx, stxx, da, kd, jx, ndxs, cjsj },
      ...more(tmid),
    }),
  )
  // The tabs count the whole paper, not just the kind or page asked for.
  Object.assign(reply.returnModel, { value2: tabsOf(paper) })
  return reply
}

/**
 * Finds an attempt only for the employee who made it and only until it is handed in; in any other
 * case the result is undefined.
 */
const openAttempt = (company: Company, user: Employee, id: string) =>
  company.examAttempts.find(one => one.id === id && one.ksygbh === user.id && !one.jjsj)

const pairs = Array.from({ length: 18 }, (_, k) => k)
const pairFields = pairs.flatMap(k => [`strMparameter${k}`, `strMpdata${k}`] as `strMp${string}`[])
/** Where each kind's pairs begin. */
const firstPairs = [0, 3, 7, 12, 18]

/** The answers of a hand-in, by question. */
function answersIn(fields: Record<string, string>) {
  const all: [tmid: string, text: string][] = []
  // Each round takes one range of pairs: 0 to 2, 3 to 6, 7 to 11, then 12 to 17. Since slice(1)
  // drops the first bound, place is the index of a range's beginning and end is the bound after
  // it.
  for (const [place, end] of firstPairs.slice(1).entries()) {
    // The pieces are put together before they are split, so a long list may be cut anywhere
    // between two fields, even within an id.
    const joined = (name: string) =>
      pairs
        .slice(firstPairs[place], end)
        .map(k => fields[name + k])
        .join('')
    const [ids, texts] = [joined('strMparameter'), joined('strMpdata')].map(text => text.split(',@,'))
    // An unused range passes this check, as an empty string splits into one empty text on both
    // sides. An answer that contains the separator itself makes the counts differ.
    if (ids!.length !== texts!.length)
      throw new Misuse('GetKstjFv: there are not as many answers as questions')
    // An empty first id means that nothing was sent for this range.
    if (ids![0]) all.push(...ids!.map((id, i) => [id, texts![i]!] as [string, string]))
  }
  return all
}

const listFields = [
  'strRqlx',
  'strKssj',
  'strJssj',
  'strBmlx',
  'strBmbh',
  'strYgbh',
  'strGjz',
  'strGjzlx',
] as const

/**
 * seedAttempts reads company.examPapers, so the papers have to be seeded before the attempts.
 */
export const exams: Subject = {
  tables: { examPapers: seedPapers, examAttempts: seedAttempts },

  operations: operations({
    /** `strBmlx`: "dj" who entered a paper, "sh" who audited it, "ks" who has taken it. */
    GetKssjListFv: {
      needs: ['lj', 'strToken', ...listFields, 'strNdxs', 'strSjzt', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '考试试卷', '查看')) return refused('1001', '没有查看权限')
        const { strRqlx, strKssj, strJssj, strBmlx, strSjzt, strGjz, strGjzlx } = fields
        const attemptsAt = ({ id }: ExamPaper) => company.examAttempts.filter(({ sjid }) => sjid === id)
        // The average over the questions as text with two decimals: 1, 2 and 2 give "1.67".
        const ndxsOf = ({ questions }: ExamPaper) =>
          (questions.reduce((sum, one) => sum + Number(one.question.ndxs), 0) / questions.length).toFixed(2)
        const rows = company.examPapers.filter(one => {
          // A list may be empty, as for a paper that nobody has taken. That is why the filter
          // below also lets a paper through when neither department nor employee is given.
          const people = { dj: [one.cjrbh], sh: [one.shrbh], ks: attemptsAt(one).map(({ ksygbh }) => ksygbh) }
          // The keyword is looked for in every question's text or in the title alone. An empty
          // keyword is part of any text and so excludes nothing.
          const texts = strGjzlx === 'tm' ? one.questions.map(({ question }) => question.tm) : [one.sjmc]
          return (
            (!strRqlx || isBetween(one[strRqlx as 'cjsj' | 'shsj'], strKssj, strJssj)) &&
            (!strBmlx ||
              people[strBmlx as 'dj'].some(id => isOneOf(company, id, fields)) ||
              !(fields.strBmbh + fields.strYgbh)) &&
            (!strSjzt || (one.sjzt ?? '0') === strSjzt) &&
            isOfLevel(ndxsOf(one), fields.strNdxs) &&
            texts.some(text => text.includes(strGjz))
          )
        })
        return page(rows, fields, paper => {
          const { id, sjmc, sjzt, sfsh, cjsj, kssc, sjzf, cjrbh, questions } = paper
          return {
            ...{ id, sjmc, sjzt, sfsh, cjsj, kssc, sjzf, cjrbh, cjbmbh: personOf(company, cjrbh).bmbh },
            ...{ nfen: totalOf(paper), tmsl: questions.length, ndxs: ndxsOf(paper) },
            ksid: attemptsAt(paper).find(one => one.ksygbh === user.id && !one.jjsj)?.id ?? null,
          }
        })
      },
    },

    /** `Czlx` 1 audits the paper, 2 takes that back, 3 deletes it, 4 publishes it. */
    ModifyKssjFv: {
      needs: ['lj', 'strToken', 'Czlx', 'strId'],
      answer({ company, user, fields }) {
        const paper = paperOf(company, fields.strId)
        const right = { 1: '审核', 2: '审核', 3: '删除' }[fields.Czlx]
        // The creator is passed along as the owner, so the right can depend on whose paper it is.
        // An unknown paper gets the same refusal as a missing right.
        if (!paper || (right && !may(company, user, '考试试卷', right, paper.cjrbh)))
          return refused('0001', '操作失败')
        if (fields.Czlx === '3') {
          // An audited paper has to lose its audit through Czlx 2 before it can be deleted.
          if (paper.sfsh === '1') return refused('0002', '信息已审核')
          company.examPapers.splice(company.examPapers.indexOf(paper), 1)
          // Attempts must go with their paper, because the record list looks up the paper of each
          // attempt without checking that it exists.
          company.examAttempts = company.examAttempts.filter(({ sjid }) => sjid !== paper.id)
        } else if (fields.Czlx === '4') paper.sjzt = '1'
        else
          Object.assign(
            paper,
            fields.Czlx === '1'
              ? { sfsh: '1', shrbh: user.id, shsj: now() }
              : { sfsh: '0', shrbh: '', shsj: '' },
          )
        return ok()
      },
    },

    /** Opens an attempt at the paper, or gives back the one that is open. */
    GetKssjXqTitleFv: {
      needs: ['lj', 'strToken', 'strDtlx', 'strId', 'strLy', 'strKsid', 'strDqsj'],
      answer({ company, user, fields }) {
        const paper = paperOf(company, fields.strId)
        // Covers an unknown paper too, and one in state "2".
        if (paper?.sjzt !== '1') return refused('0003', '该试卷未发布，不能考试')
        // Asking again gives back the same attempt with its old start time, so reloading neither
        // restarts the clock nor adds a second record.
        let attempt = company.examAttempts.find(
          one =>
            one.sjid === paper.id &&
            openAttempt(company, user, one.id) &&
            (!fields.strKsid || one.id === fields.strKsid),
        )
        if (!attempt) {
          // Whoever names an attempt wants that one, so no new attempt is started in its place.
          if (fields.strKsid) return refused('0003', '该考试已经交卷')
          attempt = {
            ...{ id: company.newId(), sjid: paper.id, ksygbh: user.id, kssj: now() },
            ...{ jjsj: '', jqpfsj: '', rgpfsj: '', answers: {} },
          }
          company.examAttempts.unshift(attempt)
        }
        return ok(tabsOf(paper), { value2: [attempt.id, attempt.kssj, '0', paper.kssc].join('@@@@') })
      },
    },

    /** `strLy`: "kssj" for whoever takes the exam, "ckxq" to look at it, "xuexi" to learn. */
    GetKssjXqFv: {
      needs: ['lj', 'strToken', 'strDtlx', 'strId', 'strLy', 'strKsid', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        const paper = paperOf(company, fields.strId)
        if (!paper) return none()
        if (fields.strLy !== 'kssj') return questionPage(paper, fields)
        // Looked up by employee as well as id, so nobody sees another's answers here, and a
        // handed-in attempt is refused.
        const attempt = openAttempt(company, user, fields.strKsid)
        if (!attempt) return refused('1001', '没有这场考试')
        // Whoever is answering isn't told the answers.
        return questionPage(paper, fields, tmid => ({
          ...{ da: null, jx: null },
          da2: attempt.answers[tmid]?.text ?? null,
        }))
      },
    },

    /** The hand-in, its answers in 18 pairs. The reply has the minutes used and the points. */
    GetKstjFv: {
      needs: ['lj', 'strToken', 'strId', 'strKsid', ...pairFields],
      answer({ company, user, fields }) {
        const attempt = openAttempt(company, user, fields.strKsid)
        if (!attempt || attempt.sjid !== fields.strId) return refused('0003', '该考试已经交卷')
        const { questions } = paperOf(company, attempt.sjid)
        for (const [tmid, text] of answersIn(fields)) {
          const asked = questions.find(one => one.tmid === tmid)
          // Thrown before jjsj is set, so the attempt stays open and can be handed in again.
          if (!asked) throw new Misuse(`GetKstjFv: the paper has no question ${tmid}`)
          attempt.answers[tmid] = marked(asked.question, text)
        }
        // Setting jjsj closes the attempt: openAttempt no longer finds it, and a second hand-in is
        // refused.
        Object.assign(attempt, { jjsj: now(), jqpfsj: now() })
        // No answer has points by hand at this moment, so the total equals the points for right
        // choices.
        return ok(minutesOf(attempt), { value2: scoresOf(company, attempt).zfs })
      },
    },

    /** `strBmlx`: "ks" who took the exam, "pf" who marked it. */
    GetKsjlListFv: {
      needs: ['lj', 'strToken', ...listFields, 'strKszt', 'strRgpf', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '考试记录', '查看')) return refused('1001', '没有查看权限')
        const { strRqlx, strKssj, strJssj, strKszt, strRgpf, strGjz } = fields
        // Empty filters let every attempt through. For strKszt and strRgpf, "1" asks for a date
        // that is set and any other value for one that is empty.
        const rows = company.examAttempts.filter(
          one =>
            (!strRqlx || isBetween(one[strRqlx as 'kssj' | 'jqpfsj' | 'rgpfsj'], strKssj, strJssj)) &&
            isOneOf(company, one.ksygbh, fields) &&
            (!strKszt || (strKszt === '1') === !!one.jjsj) &&
            (!strRgpf || (strRgpf === '1') === !!one.rgpfsj) &&
            paperOf(company, one.sjid).sjmc.includes(strGjz),
        )
        return page(rows, fields, attempt => {
          const { id, sjid, ksygbh, kssj, jjsj, jqpfsj, rgpfsj } = attempt
          const { ygxm: ksygmc, bmbh: ksbmbh, bmmc: ksbmmc } = personOf(company, ksygbh)
          // An attempt still open counts up to now. 95 minutes are sent as 1 hour and 35 minutes.
          const minutes = minutesOf(attempt)
          return {
            ...{ id, sjid, sjmc: paperOf(company, sjid).sjmc, ksygbh, ksygmc, ksbmbh, ksbmmc, kssj },
            ...{ jjsj: jjsj || null, jqpfsj: jqpfsj || null, rgpfsj: rgpfsj || null },
            ...{ yshour: Math.floor(minutes / 60), ysminute: minutes % 60 },
            ...scoresOf(company, attempt),
          }
        })
      },
    },

    /** `Czlx` 1 deletes the record. */
    ModifyKsjlFv: {
      needs: ['lj', 'strToken', 'Czlx', 'strId'],
      answer({ company, user, fields }) {
        const place = company.examAttempts.findIndex(
          ({ id, ksygbh }) => id === fields.strId && may(company, user, '考试记录', '删除', ksygbh),
        )
        if (place < 0) return refused('0001', '操作失败')
        company.examAttempts.splice(place, 1)
        return ok()
      },
    },

    /** The questions of a record, each with the answer given. */
    GetKsjlXqFv: {
      needs: ['lj', 'strToken', 'strDtlx', 'strId', 'strSjid', 'strLy', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        const attempt = company.examAttempts.find(({ id, jjsj }) => id === fields.strId && jjsj)
        if (!attempt || attempt.sjid !== fields.strSjid) return none()
        return questionPage(paperOf(company, attempt.sjid), fields, tmid => {
          // Questions that were skipped still show up in the record, with an empty text and the
          // mark "0".
          const { text: trDaan, sfzq, rgpf } = attempt.answers[tmid] ?? noAnswer
          return { trDaan, sfzq, rgpf }
        })
      },
    },

    /** An answer's mark, its points by hand and the question's. */
    GetKsjlPfXqFv: {
      needs: ['lj', 'strToken', 'strKsid', 'strTmid'],
      answer({ company, fields }) {
        const found = answerOf(company, fields)
        // Mark and points are joined by a semicolon, as in "1;4.5"; an answer not marked yet gives
        // "0;".
        return found ? ok(`${found.answer.sfzq};${found.answer.rgpf}`, { value2: found.fz }) : none()
      },
    },

    AddOrUpdateKsjlDpFv: {
      needs: ['lj', 'strToken', 'strKsid', 'strTmid', 'strSfzq', 'strRgpf'],
      answer({ company, user, fields }) {
        const found = answerOf(company, fields)
        // A text that is no number becomes NaN, which fails both comparisons below and is refused;
        // an empty one counts as 0.
        const score = Number(fields.strRgpf)
        if (
          !found ||
          !may(company, user, '考试试卷', '评分', found.attempt.ksygbh) ||
          !(score >= 0 && score <= found.fz)
        )
          return refused('0001', '评分失败')
        const { attempt, answer } = found
        // Stores a new object instead of changing answer, which may be the shared noAnswer;
        // writing to that would alter every skipped question.
        attempt.answers[fields.strTmid] = { ...answer, sfzq: fields.strSfzq, rgpf: fields.strRgpf }
        attempt.rgpfsj = now()
        return ok()
      },
    },
  }),
}

const noAnswer: Answer = { text: '', sfzq: '0', rgpf: '' }

function answerOf(company: Company, { strKsid, strTmid }: { strKsid: string; strTmid: string }) {
  // Attempts still open are left out, so nothing can be marked before the hand-in.
  const attempt = company.examAttempts.find(({ id, jjsj }) => id === strKsid && jjsj)
  const asked = attempt && paperOf(company, attempt.sjid).questions.find(({ tmid }) => tmid === strTmid)
  return asked && { attempt, fz: asked.fz, answer: attempt.answers[strTmid] ?? noAnswer }
}

/**
 * Rounds to whole minutes, so 100 seconds count as 2, and a start later than the end gives 0
 * instead of a negative number.
 */
const minutesOf = ({ kssj, jjsj }: Attempt) =>
  Math.max(0, Math.round((Date.parse(jjsj || now()) - Date.parse(kssj)) / 60_000))
