/*
 * Takes one loader through a failing `load` and then a good one.
 */
import { expect, test } from 'vitest'
import { useLoading } from './loading'

test('a record that can’t be made ready has failed, and can be asked for again', async () => {
  // An array has no `split`, so the first `ask` rejects before it can answer '1000'.
  let sent: unknown = ['A']
  const detail = useLoading(async () => ({
    code: '1000',
    message: '',
    value: (sent as string).split(';'),
  }))
  await detail.load()
  expect(detail).toMatchObject({ loading: false, failure: '加载失败' })
  sent = 'A;B'
  await detail.load()
  expect(detail).toMatchObject({ value: ['A', 'B'], failure: '' })
})
