/*
 * Checks both repayment schemes against worked figures, and at a zero rate, where the formula for
 * equal instalments would divide zero by zero.
 */
import { expect, test } from 'vitest'
import { Borrow, Floan } from './loan'

test('a loan of 100 at 4.9 % over 30 years', () => {
  expect(Borrow(100, 4.9, 30)).toEqual([0.53, 191.06, 91.06, 5307.27])
  expect(Floan(100, 4.9, 30)).toEqual([173.7, 73.7, 6861.11])
})

test('a loan without interest is repaid as it is', () => {
  expect(Borrow(120, 0, 10)).toEqual([1, 120, 0, 10000])
  expect(Floan(120, 0, 10)).toEqual([120, 0, 10000])
})
