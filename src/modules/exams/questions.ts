import { isWhole, packChunks } from '@/designs/configured-form/FieldValuePacking'
import { GetStrData } from '@/utils/util'

export const questionKinds = ['单选', '多选', '填空', '问答'] as const
export type QuestionKind = (typeof questionKinds)[number]

/** A question of a paper, as most operations return it. */
export interface Question {
  /** Its id within the paper or the record. */
  tmid: string
  /** Stem, and the title of the group that it belongs to. */
  tm?: string
  tg?: string
  dtlx?: string
  /** The options, joined by "@@@@"; each begins with its letter. */
  stxx?: string
  /** Points. */
  fz?: string
  /** Right answer, what the question is about, explanation and difficulty. */
  da?: string
  kd?: string
  jx?: string
  ndxs?: string
}

/** The kind that a tab stands for; its text may hold more, such as a number. */
export const kindOf = (tab: string) => questionKinds.find(kind => tab.includes(kind))

/** Options, and tabs, come in one text. */
export const partsOf = (joined = '') => (joined ? joined.split('@@@@') : [])

export const letterOf = (option: string) => option.slice(0, 1)

/** How many blanks a stem has; each is an empty pair of brackets. */
export const blanksIn = (stem = '') => stem.split(/（）|\(\)/).length - 1

/** An answer in its parts: the letters chosen, the text of each blank, or the essay. */
export type Answer = readonly string[]

export function readAnswer(kind: string | undefined, text = ''): Answer {
  if (kind === '多选') return text.split(';').filter(Boolean)
  if (kind === '填空') return GetStrData(text).split(';')
  return text ? [text] : []
}

/** The same as it is sent; an empty text where there is no answer. */
export function writeAnswer(kind: string | undefined, answer: Answer) {
  // Between two blanks stands the half-width sign.
  if (kind === '填空') return answer.map(blank => `${blank.replaceAll(';', '；')};`).join('')
  return (kind === '多选' ? answer.map(letter => `${letter};`).join('') : (answer[0] ?? '')).trim()
}

/** What is chosen after a tap on an option: one letter, or several in the order of the options. */
export function choose(kind: string | undefined, options: readonly string[], answer: Answer, letter: string) {
  if (kind !== '多选') return [letter]
  const isChosen = (one: string) => answer.includes(one) !== (one === letter)
  return options.map(letterOf).filter(isChosen)
}

/** A question on the exam page, with what its taker has answered so far. */
export interface ExamQuestion extends Question {
  number: number
  answer: Answer
}

/** How many answers each pair of fields takes. The last pair of a kind takes all that are left. */
const pairSizes: Record<QuestionKind, number[]> = {
  单选: [50, 50, Infinity],
  多选: [40, 40, 40, Infinity],
  填空: [20, 20, 20, 20, Infinity],
  问答: [10, 10, 10, 10, 10, Infinity],
}

/** The request fields of all answers, or why they can't be sent. */
export function packAnswers(questions: Record<QuestionKind, readonly ExamQuestion[]>) {
  const packed: Record<string, string> = {}
  let first = 0
  for (const kind of questionKinds) {
    const answers = questions[kind]
      .map(({ tmid, number, answer }) => ({ name: tmid, value: writeAnswer(kind, answer), number }))
      .filter(({ value }) => value)
    const broken = answers.find(({ value }) => !isWhole(value))
    if (broken) return `${kind}第${broken.number}题的答案不能包含“,@,”`
    Object.assign(packed, packChunks(answers, pairSizes[kind], { first }))
    first += pairSizes[kind].length
  }
  return packed
}
