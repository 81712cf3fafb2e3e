/*
 * Pins down that `recordRow` turns the placeholder 暂无 into empty text, also for times.
 */
import { expect, test } from 'vitest'
import { recordRow } from './records'

test('a record that nobody owns or has followed up names neither owner nor time', () => {
  const nobody = { djrmc: '暂无', djbmmc: '暂无', zjgjsj: '暂无' }
  expect(recordRow(nobody)).toMatchObject({ djrmc: '', djbmmc: '', zjgjsj: '' })
})
