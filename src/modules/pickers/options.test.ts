/*
 * Checks the pure helpers of the pickers with tables of inputs and results, so that no page or
 * service is needed.
 */
import { expect, test } from 'vitest'
import { copiedText, getdepartlist, missingLevels, placesOf, rangeValues } from './options'

// Places come in the order of the names, not of the value: "微信, 电话" also gives 0, 1. The empty
// name at place 4 isn't marked even by an empty value.
test.each([
  ['电话;微信', [0, 1]],
  ['微信, 电话', [0, 1]],
  ['上门 拜访;微信', [1, 2]],
  ['合同,证件;电话', [0, 3]],
  ['合同,证件', [3]],
  ['急;缓', [5]],
  ['', []],
  ['传真', []],
])('the value "%s" marks its own names', (value, places) => {
  expect([...placesOf(value, ['电话', '微信', '上门 拜访', '合同,证件', '', '急;缓'])]).toEqual(places)
})

test.each([
  [['', '', ''], '请先选择省份、城市、区县!'],
  [['浙江省', '', ''], '请先选择城市、区县!'],
  [['', '杭州市', ''], '请先选择区县!'],
  [['', '', '西湖区'], ''],
  [[], ''],
])('with %o chosen above, the user is asked "%s"', (chosen, text) => {
  const names = ['省份', '城市', '区县']
  expect(missingLevels(chosen.map((value, level) => [names[level]!, value]))).toBe(text)
})

// Items keep their order and aren't sorted, while the 60 in which two of them meet comes once.
// With a step missing, 0 or negative, the count jumps to Infinity after the first value.
test.each([
  ['0~100~25', '0 25 50 75 100'],
  ['50~60~5,60~80~10', '50 55 60 70 80'],
  ['10~12~1,1~3~1', '10 11 12 1 2 3'],
  ['5~9', '5'],
  ['5~9~0', '5'],
  ['5~9~-1', '5'],
  ['9~5~1', ''],
  ['a~5~1,', ''],
  ['', ''],
])('the range definition "%s" offers "%s"', (definition, values) => {
  expect(rangeValues(definition).join(' ')).toBe(values)
})

// Only the first number counts, so the 2 of "m2" stays out of "12"; without a number mark "3室2厅"
// stays whole.
test.each([
  ['1,280万元数字数字', '1280'],
  ['-3层数字数字', '-3'],
  ['12元/m2小数小数', '12'],
  ['89.50㎡小数小数', '89.50'],
  ['面议数字数字', ''],
  ['李建国@@&&@@201', '李建国'],
  ['3室2厅', '3室2厅'],
  ['暂无', ''],
  ['对象已删除@@&&@@', ''],
  [null, ''],
])('of "%s" a form takes over "%s"', (value, text) => {
  expect(copiedText(value)).toBe(text)
})

test('a department without employees has none in the list', () => {
  // Which the service says with an empty text.
  const departments = [
    { id: '1', bmmc: '总经办', ygxx: '' },
    { id: '4', bmmc: '翠苑店', ygxx: [{ id: '104', ygxm: '张磊' }] },
  ]
  expect(getdepartlist(departments as never)).toMatchObject([{ ygid: '104', bmmc: '翠苑店' }])
})
