/*
 * Pins down which texts `readTime` accepts, and how the display helpers pad, cut or pass on what
 * they are given.
 */
import { describe, expect, test } from 'vitest'
import { dayOf, readTime, shortTime, timeOf } from './dates'

describe('readTime takes every form for local time', () => {
  test.each([
    ['2024-03-05', new Date(2024, 2, 5)],
    ['2024-3-5', new Date(2024, 2, 5)],
    ['2024年3月5日', new Date(2024, 2, 5)],
    ['2024/03/05 08:09:10', new Date(2024, 2, 5, 8, 9, 10)],
    ['2024-03-05 08:09', new Date(2024, 2, 5, 8, 9)],
    ['2024-03-05T08:09:10', new Date(2024, 2, 5, 8, 9, 10)],
    ['2024-03-05T08:09:10.29', new Date(2024, 2, 5, 8, 9, 10, 290)],
  ])('%s', (text, time) => expect(readTime(text)).toEqual(time))

  // 2024-02-30, 2024-13-01 and 25:00 fit the pattern; they fail because the `Date` built from them
  // rolls over to another day or month.
  test.each(['', '暂无', '2024-02-30', '2024-13-01', '2024-03-05 25:00', '08:09', null, undefined])(
    '%s is no time',
    text => expect(readTime(text)).toBeUndefined(),
  )
})

test('pages show times with all their zeros, and other texts as they are', () => {
  expect(shortTime('2024/5/6 8:05:00')).toBe('24-05-06 08:05')
  expect(dayOf('2024年5月16日')).toBe('2024-05-16')
  // Not a time, so its slash stays, and its 6 characters end before the cut at 16.
  expect(timeOf('1/2 以后')).toBe('1/2 以后')
})
