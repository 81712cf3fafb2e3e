/*
 * Tries `fold` at each limit and one past it, with the default rule and with changed ones.
 */
import { expect, test } from 'vitest'
import { fold } from './fold'

/**
 * The breaks count towards the length: lines(4, 31) is 4 breaks and 27 characters.
 */
const lines = (breaks: number, length: number) => '\n'.repeat(breaks).padEnd(length, '字')

test.each([
  ['64 characters in four lines', lines(3, 64), {}, undefined],
  ['65 characters', lines(0, 65), {}, 62],
  ['31 characters in five lines', lines(4, 31), {}, 28],
  ['30 characters in five lines', lines(4, 30), {}, undefined],
  ['66 characters where more are allowed', lines(0, 66), { over: 66 }, undefined],
  ['67 characters there', lines(0, 67), { over: 66 }, 64],
  ['many lines where only the length counts', lines(9, 40), { lines: Infinity }, undefined],
])('%s', (_, text, rule, kept) => {
  // An undefined `kept` passes through `&&`, so no short form is expected.
  expect(fold(text, rule)).toBe(kept && `${text.slice(0, kept)}...`)
})
