/*
 * Compares periods counted from the present with fixed dates, on a fake clock that is set within
 * the tests and given up after each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import {
  formatTime,
  getCurrentMonth,
  getLastMonthEndDate,
  getLastMonthStartDate,
  getMonday,
  getYear,
} from './periods'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('periods cross the turn of the year', () => {
  // A Tuesday, day 2 of the week: 31 - 2 + 1 gives the 30th, and 31 - 2 + 7 = 36 runs over into 5
  // January.
  vi.setSystemTime(new Date(2024, 11, 31, 12))
  expect([getMonday('s'), getMonday('e'), getMonday('s', -1)]).toEqual([
    '2024-12-30',
    '2025-01-05',
    '2024-12-23',
  ])
  expect([getCurrentMonth('s', 1), getCurrentMonth('e', 1)]).toEqual(['2025-01-01', '2025-01-31'])
  // Month 11 - 10 + 1 = 2 is March, whose day 0 is the leap day.
  expect(getCurrentMonth('e', -10)).toBe('2024-02-29')
  expect([getYear('s'), getYear('e', -1), getYear(undefined, 1)]).toEqual([
    '2024-01-01',
    '2023-12-31',
    '2025-01-01/2025-12-31',
  ])

  vi.setSystemTime(new Date(2025, 0, 5, 12))
  expect([getLastMonthStartDate(), getLastMonthEndDate()]).toEqual(['2024-12-01', '2024-12-31'])
  // A Sunday counts to the week after it.
  expect([getMonday('s'), getMonday('e')]).toEqual(['2025-01-06', '2025-01-12'])
})

test('formatTime', () => expect(formatTime(new Date(2024, 2, 5, 8, 9, 7))).toBe('2024/03/05 08:09:07'))
