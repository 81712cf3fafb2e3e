/*
 * Runs one-field forms through `walkFields` and numbered dummy fields through the packing
 * functions. `walk` has `startForm` build the row, then puts in the value to be tested, so a case
 * names only the settings that matter to it. An array as the result holds the values to be sent, a
 * string is the message that stopped the walk. The packing tests look at the request's keys as
 * well as at where the separators stand.
 */
import { expect, test } from 'vitest'
import { type FieldSettings, startForm } from './fieldSettings'
import {
  FieldValuePacking,
  packChunks,
  type SentField,
  walkFields,
  type WalkRules,
  wholeBlock,
} from './FieldValuePacking'
import type { FormRow } from './formRows'

const field = (more: Partial<FieldSettings> = {}): FieldSettings => ({
  xmmc: '标签',
  zdmc: 'name',
  btxts: '提示',
  txfs: '文本',
  ...more,
})

const rules: WalkRules = {
  nameOf: (row: FormRow) => row.btxts,
  linkOf: (row: FormRow) => `${row.khvalue}&${row.valuefloatint}`,
  required: true,
  // Empty optional fields are dropped by default, so `[]` in a case means that nothing is sent.
  sendsEmpty: () => false,
}

function walk(settings: Partial<FieldSettings>, value: string, other: Partial<WalkRules> = {}) {
  const { blocks } = startForm([[field(settings)]])
  const [row] = blocks[0]!
  // Overwrites what `startForm` filled in. The id is there even when the value is empty, which
  // shows that an empty link is not sent as "&7".
  Object.assign(row!, { khvalue: value, valuefloatint: '7' })
  const sent = walkFields(blocks[0]!, { ...rules, ...other })
  return typeof sent === 'string' ? sent : sent.map(({ value }) => value)
}

// No case passes `stored`, so every value that isn't empty counts as changed and the number test
// applies to it. For the separator, "a,@" fails because joining makes "a,@,@,", where the first
// separator is found at 1 instead of 3.
test.each<[string, Partial<FieldSettings>, string, string | string[]]>([
  ['an empty optional field is left out', {}, '', []],
  ['a typed field is missing', { sfbt: '1' }, '', '请输入提示'],
  ['a number that is chosen counts as typed', { sfbt: '1', txfs: '数字', xzcs: '1' }, '', '请输入提示'],
  ['a chosen field is missing', { sfbt: '1', txfs: '单选录入' }, '', '请选择提示'],
  ['18 digits', { zdmc: '身份证号' }, '330101198001010011', ['330101198001010011']],
  ['17 digits and an x', { zdmc: '身份证号' }, '33010119800101001x', ['33010119800101001x']],
  ['15 digits', { zdmc: '身份证号' }, '330101800101001', ['330101800101001']],
  ['16 digits', { zdmc: '身份证号' }, '3301018001010011', '提示不正确'],
  ['a number', { txfs: '小数' }, '285.5', ['285.5']],
  ['words where a number belongs', { txfs: '小数' }, '面议', '提示只能输入数字'],
  ['an option among numbers', { txfs: '数字', xzcs: '1' }, '不限', ['不限']],
  ['a customer goes with its id', { txfs: '客户选择' }, '李建国', ['李建国&7']],
  ['so does a linked record', { txfs: '房源', sfqt: '1' }, '翠湖花园', ['翠湖花园&7']],
  ['a link that was never chosen', { txfs: '房源', sfqt: '1', sfbt: '1' }, '', '请选择提示'],
  ['an empty link has no id', { txfs: '房源', sfqt: '1' }, '', []],
  ['the separator would shift all later fields', {}, 'a,@,b', '标签不能包含“,@,”'],
  ['and so would a value that ends like one', {}, 'a,@', '标签不能包含“,@,”'],
  ['parts of it are harmless', {}, '@,a,', ['@,a,']],
])('%s', (_, settings, value, sent) => expect(walk(settings, value)).toEqual(sent))

// Emptiness is judged by what `linkOf` returns, not by the text on the screen: an optional field
// is skipped, a required one stops the walk.
test('a text without the id that alone is sent is no link', () => {
  const link = { txfs: '房源', sfqt: '1' }
  expect(walk(link, '翠湖花园', { linkOf: () => '' })).toEqual([])
  expect(walk({ ...link, sfbt: '1' }, '翠湖花园', { linkOf: () => '' })).toBe('请选择提示')
})

// "约300" is no number, but it equals the stored value of its row, so the number test is passed
// over.
test('what is stored where a number belongs goes back as it came', () =>
  expect(walk({ txfs: '数字' }, '约300', { stored: ['约300'] })).toEqual(['约300']))

test('fields that are only shown are neither tested nor sent', () =>
  expect(walk({ sfbt: '1' }, '', { sends: () => false, sendsEmpty: () => true })).toEqual([]))

test('forms may send empty fields and ask for none', () => {
  expect(walk({ sfbt: '1' }, '', { required: false })).toEqual([])
  expect(walk({}, '', { sendsEmpty: () => true })).toEqual([''])
})

const fields = (count: number): SentField[] =>
  Array.from({ length: count }, (_, i) => ({ name: `n${i}`, value: `v${i}`, label: '', changed: true }))

test('ten fields to a chunk, each chunk after the first begins with the separator', () => {
  expect(FieldValuePacking(fields(11), 3)).toEqual({
    strMparameter0: 'n0,@,n1,@,n2,@,n3,@,n4,@,n5,@,n6,@,n7,@,n8,@,n9',
    strMpdata0: 'v0,@,v1,@,v2,@,v3,@,v4,@,v5,@,v6,@,v7,@,v8,@,v9',
    strMparameter1: ',@,n10',
    strMpdata1: ',@,v10',
    strMparameter2: '',
    strMpdata2: '',
  })
  expect(Object.keys(FieldValuePacking([], 5, 'bc'))).toHaveLength(10)
  // Two chunks hold 20 fields, so the 21st is dropped without a word; callers must compare with
  // `capacity` first.
  expect(FieldValuePacking(fields(21), 2, 'bc').strMparameterbc1).toMatch(/^,@,n10,.*,n19$/)
  expect(FieldValuePacking(fields(6), 2, '', 5)).toMatchObject({
    strMparameter1: ',@,n5',
    strMpdata1: ',@,v5',
  })
  // `first` shifts only the numbers in the keys. The separator goes by the position in `sizes`, so
  // chunk 3 begins without one, and `Infinity` takes all that is left.
  expect(packChunks(fields(4), [1, 1, Infinity], { first: 3 })).toEqual({
    ...{ strMparameter3: 'n0', strMparameter4: ',@,n1', strMparameter5: ',@,n2,@,n3' },
    ...{ strMpdata3: 'v0', strMpdata4: ',@,v1', strMpdata5: ',@,v2,@,v3' },
  })
  expect(wholeBlock(fields(2), 'bc')).toEqual({ strMparameterbc: 'n0,@,n1', strMpdatabc: 'v0,@,v1' })
})
