/*
 * Holds the text filters to exact results, above all where a text just fits its range or just
 * exceeds it.
 */
import { expect, test } from 'vitest'
import { filters } from './filters'

// Marks go before the length is measured. In the last row 3 characters exceed the range's 2, so
// dots follow although nothing after 三 was cut.
test.each([
  ['一二三四五', 0, 4, '一二三四...'],
  ['一二三四', 0, 4, '一二三四'],
  ['[地铁站]一二三四', 0, 4, '一二三四'],
  ['[公交站]一[公交站]', 0, 6, '一[公交站]'],
  ['一二三', 2, 4, '三...'],
])('SubingStr of %s from %i to %i', (text, from, to, result) =>
  expect(filters.SubingStr(text, from, to)).toBe(result),
)

test('the other filters', () => {
  expect(filters.SubingStr4('[地铁站]一二三四', 0, 4)).toBe('[地铁站...')
  expect(filters.SubingStr2('一二三四五', 0, 4)).toBe('一二三四')
  expect(['阳光花园', '阳光花园区'].map(filters.SubingStr3)).toEqual(['阳光花园', '阳光..园区'])
  expect(filters.getTags('学区;地铁;')).toEqual(['学区', '地铁', ''])
  expect(filters.IsContain('A;C', 'C')).toBe(2)
  expect(filters.IsContain('A;C', 'B')).toBe(-1)
  expect([3, 0.5, 0.125, -0.125].map(filters.numberFormat)).toEqual(['3.00', '0.50', '0.13', '-0.13'])
})
