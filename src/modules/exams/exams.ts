import { choices, offeredOptions } from '@/designs/company/valueLists'
import type { Filters, StaffTab } from '@/designs/filters/filters'
import type { Query } from '@/framework/pages'
import { type Reply, rowsOf, serviceCall } from '@/service/call'
import type { Owner } from '@/service/rights'
import { loginFields } from '@/service/session'
import { exactTime, firstOfMonth, shortTime, today } from '@/utils/dates'
import { cut, given } from '@/utils/util'
import type { Question, QuestionKind } from './questions'

const folder = '/packageF/pages/FangChan'
export const examPage = (name: string) => `${folder}/${name}/${name}`

/** The filters that the lists of questions, papers and records have in common, as they stand when a list opens. */
const startFilters = () => ({
  /** Kind of date and range. */
  strRqlx: '',
  strKssj: firstOfMonth(),
  strJssj: today(),
  /** Department and number of a person; `strBmlx` says which of a row's people that is. */
  strBmbh: '',
  strYgbh: '',
  /** Keyword; `strGjzlx` is the field that it is looked for in. */
  strGjz: '',
})

export const staffTab = (label: string, kinds: Record<string, string>): StaffTab => ({
  panel: 'staff',
  label,
  everyone: '员工',
  kinds: choices(kinds),
})

/** The values of one of the company's lists, of which several can be ticked in "更多". */
export const tickedValues = (strCsmc: string) => ({
  options: offeredOptions(async () => {
    const reply = await serviceCall<{ mc: string }[]>('GetWycsFv', { ...loginFields(), strCsmc })
    return rowsOf(reply).map(({ mc }) => ({ label: cut(mc, 20, 20), value: mc }))
  }, []),
  several: true,
  endsBare: true,
  waits: true,
})

async function rowsOfPage<Row extends object, More = object>(
  operation: string,
  asked: Filters,
  PageNo: number,
  prepare: (row: Row) => Row = given,
) {
  const fields = { ...loginFields(), ...asked, PageNo, PageSize: 10 }
  const reply = await serviceCall<Row[], More>(operation, fields)
  return { ...reply, value: rowsOf(reply).map(row => prepare(row)) }
}

/** Who entered a question or a paper. */
export interface Created {
  cjbmbh?: string
  cjrbh?: string
  cjsj?: string
  /** "1" = audited. */
  sfsh?: string
}

export const creatorOf = ({ cjbmbh = '', cjrbh = '' }: Created): Owner => ({ bmbh: cjbmbh, ygbh: cjrbh })

/** What is said when something audited can't be deleted. */
export const audited = { '0002': '由于信息已审核,信息删除失败!' }

/* Papers */

export interface Paper extends Created {
  id: string
  /** Name, and state: "0" or nothing not published, "1" published, "2" in examination. */
  sjmc?: string
  sjzt?: string
  /** Minutes, the points it is said to have and those it has, and the number of questions. */
  kssc?: string
  sjzf?: string
  nfen?: string
  tmsl?: string
  ndxs?: string
  /** The user's own attempt that is still open. */
  ksid?: string
}

export const paperFilters = () => ({
  ...startFilters(),
  strBmlx: 'dj',
  strSjzt: '',
  strNdxs: '',
  strGjzlx: 'sjmc',
})

export const GetKssjListFv = (filters: ReturnType<typeof paperFilters>, pageNo: number) =>
  rowsOfPage<Paper>('GetKssjListFv', filters, pageNo)

/** `Czlx` 1 audits the paper, 2 takes that back, 3 deletes it, 4 publishes it. */
export const ModifyKssjFv = (Czlx: 1 | 2 | 3 | 4, strId: string) =>
  serviceCall('ModifyKssjFv', { ...loginFields(), Czlx, strId })

interface QuestionRequest {
  strDtlx: QuestionKind
  /** The paper. */
  strId: string
  /** "kssj" to answer them, "ckxq" to look at them, "xuexi" to learn. */
  strLy: string
  strKsid?: string
}

/** The tabs of a paper come along with its questions. */
export type Tabs = { value2: string }

/** A question with what was answered, its mark ("1" right, "2" wrong) and its points by hand. */
export interface AnsweredQuestion extends Question {
  /** The answer in an exam that is still open, and in one that was handed in. */
  da2?: string
  trDaan?: string
  sfzq?: string
  rgpf?: string
}

/** An essay may consist of the very word that the service writes for nothing. */
const answerRow = (kind: QuestionKind) => (row: AnsweredQuestion) =>
  kind === '问答' ? { ...given(row), da2: row.da2, trDaan: row.trDaan } : given(row)

/** A paper's questions of one kind, with what was answered in the attempt `strKsid`. */
export const GetKssjXqFv = (request: QuestionRequest, PageNo: number) =>
  rowsOfPage<AnsweredQuestion, Tabs>(
    'GetKssjXqFv',
    { strKsid: '', ...request },
    PageNo,
    answerRow(request.strDtlx),
  )

/* Taking an exam */

interface Opening {
  strId: string
  /** The attempt to go on with, and the time of that; without them a new one is opened. */
  strKsid: string
  strDqsj: string
}

/** Opens an attempt. `value` holds the tabs, `value2` the attempt's id and start, the time spent and the duration. */
export const GetKssjXqTitleFv = (opening: Opening) =>
  serviceCall<string, Tabs>('GetKssjXqTitleFv', {
    ...loginFields(),
    strDtlx: '单选',
    strLy: 'kssj',
    ...opening,
  })

/** Hands the answers in. The reply holds the minutes used and the score. */
export const GetKstjFv = (strId: string, strKsid: string, answers: Record<string, string>) =>
  serviceCall<string, { value2: string }>('GetKstjFv', { ...loginFields(), strId, strKsid, ...answers })

/* Records */

/** One employee's attempt at a paper. */
interface ExamRecord {
  id: string
  /** The paper. */
  sjid?: string
  sjmc?: string
  /** Who takes the exam. */
  ksbmbh?: string
  ksygbh?: string
  ksbmmc?: string
  ksygmc?: string
  /** Start, and the hand-in, if that has been. */
  kssj?: string
  jjsj?: string
  yshour?: string
  ysminute?: string
  /** Time and score of the marks by machine and by hand, and the total. */
  jqpfsj?: string
  jqpf?: string
  rgpfsj?: string
  rgpf?: string
  zfs?: string
}

export const recordFilters = () => ({
  ...startFilters(),
  strBmlx: 'ks',
  strKszt: '',
  strRgpf: '',
  strGjzlx: 'sjmc',
})

export const GetKsjlListFv = (filters: ReturnType<typeof recordFilters>, pageNo: number) =>
  rowsOfPage<ExamRecord>('GetKsjlListFv', filters, pageNo)

export const deleteRecord = ({ id: strId }: ExamRecord) =>
  serviceCall('ModifyKsjlFv', { ...loginFields(), Czlx: 1, strId })

export const recordRow = (record: ExamRecord) => ({
  ...record,
  kssj: exactTime(record.kssj),
  jjsj: exactTime(record.jjsj),
  used: `${record.yshour ?? ''}小时${record.ysminute ?? ''}分钟`,
  marked: !!(record.jqpfsj || record.rgpfsj),
})
export type RecordRow = ReturnType<typeof recordRow>

/** What a record's own pages show of it. */
export const recordQuery = ({ id, sjmc, sjid, kssj, jjsj, marked, zfs, used }: RecordRow) => ({
  strId: id,
  strSjmc: sjmc,
  strSjid: sjid,
  strKssj: shortTime(kssj),
  strJjsj: shortTime(jjsj),
  strSfZfs: marked ? '1' : '0',
  strZfs: zfs,
  strYs: used,
})

interface AnswerRequest {
  strDtlx: QuestionKind
  /** Record and paper. */
  strId: string
  strSjid: string
  /** "复习模式" or "试卷评分". */
  strLy: string
}

export const GetKsjlXqFv = (request: AnswerRequest, PageNo: number) =>
  rowsOfPage<AnsweredQuestion, Tabs>('GetKsjlXqFv', { ...request }, PageNo, answerRow(request.strDtlx))

interface AnswerAddress {
  /** Record and question. */
  strKsid: string
  strTmid: string
}

/** An answer's mark: `value` holds it as "1;4.5", `value2` the points that the question has. */
export const GetKsjlPfXqFv = (answer: AnswerAddress): Promise<Reply<string, { value2: string }>> =>
  serviceCall('GetKsjlPfXqFv', { ...loginFields(), ...answer })

export const AddOrUpdateKsjlDpFv = (answer: AnswerAddress & { strSfzq: string; strRgpf: string }) =>
  serviceCall('AddOrUpdateKsjlDpFv', { ...loginFields(), ...answer })

/* The question bank */

interface BankQuestion extends Omit<Question, 'tmid'>, Created {
  id: string
  /** Type. */
  stklx?: string
  cjbmmc?: string
  cjrmc?: string
}

export const bankFilters = () => ({
  ...startFilters(),
  strBmlx: 'dj',
  strNdxs: '',
  strDtlx: '',
  strTklx: '',
  strGjzlx: 'tm',
})

export const GetKstmListFv = (filters: ReturnType<typeof bankFilters>, pageNo: number) =>
  rowsOfPage<BankQuestion>('GetKstmListFv', filters, pageNo)

export const deleteQuestion = ({ id: strId }: BankQuestion) =>
  serviceCall('ModifyKstmFv', { ...loginFields(), Czlx: 3, strId })

/** One question, and in `nextid` the one after it in the list that the filters find. */
export const GetKstmXqFv = (strId: string, filters: Query) =>
  serviceCall<(BankQuestion & { nextid?: string })[]>('GetKstmXqFv', { ...loginFields(), strId, ...filters })
