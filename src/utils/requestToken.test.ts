/*
 * Recomputes the token with Node's own MD5 from the time that came back, as the clock runs freely
 * here.
 */
import { createHash } from 'node:crypto'
import { expect, test } from 'vitest'
import { requestToken } from '@/settings'
import { tokenAndKo } from './requestToken'

test('the token is the digest of the time and the constant of the app', () => {
  const fields = { lj: '7' }
  const signed = tokenAndKo(fields)
  const digest = createHash('md5').update(signed.time + requestToken)
  expect(signed).toEqual({ lj: '7', ko: '0000', time: signed.time, token: digest.digest('hex') })
  // The caller's own object is extended, not copied.
  expect(signed).toBe(fields)
})
