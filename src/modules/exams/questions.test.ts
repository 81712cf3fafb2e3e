/*
 * Checks how answers are read, changed by taps, written and packed into request fields, without
 * opening the app. Most cases are tables of input and expected result. The packing tests build
 * questions with `answered`, whose first question of a requested kind is left blank, so that
 * skipping it is tested along the way.
 */
import { expect, test } from 'vitest'
import {
  type Answer,
  blanksIn,
  choose,
  kindOf,
  packAnswers,
  type QuestionKind,
  questionKinds,
  readAnswer,
  writeAnswer,
} from './questions'

// Blanks keep their empty places, while letters drop them. A single ";" is one empty blank and is
// sent as ";", so it isn't an empty text. An essay is trimmed only when it is sent.
test.each<[QuestionKind, string, Answer, string]>([
  ['单选', 'B', ['B'], 'B'],
  ['单选', '', [], ''],
  ['多选', 'A;C;', ['A', 'C'], 'A;C;'],
  ['多选', 'A;C', ['A', 'C'], 'A;C;'],
  ['多选', '', [], ''],
  ['填空', '甲;;乙;', ['甲', '', '乙'], '甲;;乙;'],
  ['填空', 'x;;', ['x', ''], 'x;;'],
  ['填空', ';', [''], ';'],
  ['问答', ' 第一，\n第二 ', [' 第一，\n第二 '], '第一，\n第二'],
])('%s: the stored answer "%s" is read as %o and sent as "%s"', (kind, stored, answer, sent) => {
  expect(readAnswer(kind, stored)).toEqual(answer)
  expect(writeAnswer(kind, answer)).toBe(sent)
})

test('a semicolon in a blank doesn’t make two of it', () =>
  expect(writeAnswer('填空', ['甲;乙', '丙'])).toBe('甲；乙;丙;'))

// Only empty pairs count: "f()" adds one, and a pair with a space inside adds none.
test.each([
  ['甲（）乙（）丙()', 3],
  ['f() 的值是（）', 2],
  ['（ ）( )', 0],
  [undefined, 0],
])('%s has %i blanks', (stem, count) => expect(blanksIn(stem)).toBe(count))

test('one letter takes the place of another, several stand in the order of the options', () => {
  const options = ['A. 甲', 'B. 乙', ' 丙', 'D']
  expect(choose('单选', options, ['A'], 'B')).toEqual(['B'])
  expect(choose('多选', options, ['D'], 'A')).toEqual(['A', 'D'])
  expect(choose('多选', options, ['A', 'D'], 'A')).toEqual(['D'])
})

// The order of `questionKinds` decides, not the place in the text: "多选和单选" gives "单选".
test('a tab stands for the first kind that its text contains', () => {
  expect(['共5道多选题', '多选和单选', '全部'].map(kindOf)).toEqual(['多选', '单选', undefined])
})

/** As many answered questions of each kind, after one that wasn't answered. */
const answered = (counts: Partial<Record<QuestionKind, number>>, answer = 'A') =>
  Object.fromEntries(
    questionKinds.map(kind => [
      kind,
      Array.from({ length: (counts[kind] ?? -1) + 1 }, (_, i) => ({
        tmid: `t${i}`,
        number: i + 1,
        answer: i ? [answer] : [],
      })),
    ]),
  ) as unknown as Parameters<typeof packAnswers>[0]

// `first` is the number of pairs that the kinds before take up: 3, then 3 + 4 = 7, then 7 + 5 =
// 12.
test.each<[QuestionKind, number, sizes: number[], first: number]>([
  ['单选', 151, [50, 50, 51], 0],
  ['多选', 130, [40, 40, 40, 10], 3],
  ['填空', 101, [20, 20, 20, 20, 21], 7],
  ['问答', 61, [10, 10, 10, 10, 10, 11], 12],
])('%s: all of %i answers are sent', (kind, count, sizes, first) => {
  const packed = packAnswers(answered({ [kind]: count })) as Record<string, string>
  // All 3 + 4 + 5 + 6 = 18 pairs are present, two fields each, even where they are empty.
  expect(Object.keys(packed)).toHaveLength(36)
  const filled = Object.keys(packed).filter(name => packed[name])
  expect(filled).toEqual(sizes.flatMap((_, i) => [`strMparameter${first + i}`, `strMpdata${first + i}`]))
  // Each pair but the first begins with the separator.
  const items = sizes.map((_, i) => packed[`strMparameter${first + i}`]!.split(',@,').length - (i ? 1 : 0))
  expect(items).toEqual(sizes)
  // `t0` is unanswered and skipped, so a first pair of 50 ends with `t50` and the second begins
  // with `t51`.
  expect(packed[`strMparameter${first + 1}`]).toMatch(new RegExp(`^,@,t${sizes[0]! + 1}\\b`))
})

// The first question is blank, so the second is named. The essays hold the same text, but single
// choice is checked earlier and ends the packing.
test('an answer that would shift all later ones isn’t sent, but named', () =>
  expect(packAnswers(answered({ 单选: 1, 问答: 2 }, 'a,@,b'))).toBe('单选第2题的答案不能包含“,@,”'))
