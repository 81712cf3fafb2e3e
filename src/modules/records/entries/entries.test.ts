/*
 * Works on the log of a record as its readers and writers do: showing, adding, changing and
 * deleting entries, and being refused. openEntries opens the log above another page and waits for
 * its entries, so a case can tap at once. What is stored is checked on the company itself, because
 * the list shows the text without its markup.
 */
import { expect, test } from 'vitest'
import { stack } from '@/framework/pages'
import { openApp, opened, page, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../../demo'

const record = { strBdlb: '14', strBdbh: '301' }

async function openEntries({ as = '陈国栋', prepare }: { as?: string; prepare?: (demo: Demo) => void } = {}) {
  const app = await openApp({
    as,
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: '/packageC/pages/Znbd/ZnjlDtxx/ZnjlDtxx',
    query: { ...record, strBdmc: '房源' },
    prepare,
  })
  // Fails if no entry turns up, so the demo record must have at least one.
  await page().findAllByRole('article')
  return app
}

test('entries show their text alone, and are changed as they are stored', async () => {
  const { company } = await openEntries()
  const entry = company.recordEntries[1]!
  const { dtxq } = entry
  expect(page().getAllByText('已与业主签订独家委托，期限三个月。')).toHaveLength(3)
  // Relies on the list having the order of company.recordEntries: the second button belongs to the
  // second entry.
  page().getAllByLabelText('编辑')[1]!.click()
  await expect.poll(opened).toEqual(['ZnjlDtxxUpdate', { strDtid: entry.id, ...record }])
  // What wasn't touched goes back as it came.
  await page().findByDisplayValue(/独家委托<\/b>/)
  await tap('提交')
  await see('修改动态成功')
  expect(entry.dtxq).toBe(dtxq)
  await expect.poll(() => opened()[0]).toBe('ZnjlDtxx')
})

test('an entry shows what somebody wrote, even if that is "暂无"', async () => {
  await openEntries({
    prepare: ({ companies }) => Object.assign(companies[0].recordEntries[0]!, { dtxq: '暂无' }),
  })
  // entryRow takes the text from the entry as it was sent, not from what given() returns, so this
  // word stays.
  await see('暂无')
})

test('an entry whose save got no answer is there once', async () => {
  const { company, demo } = await openEntries()
  const before = company.recordEntries.length
  await tap('新增')
  await tap('提交')
  await see('请输入动态详情')
  demo.interrupt('ModifyDtxxFv', { loseAnswer: true })
  await type('动态详情', '业主同意降价\n明天签约')
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('新增动态成功')
  // The first save was stored although its answer got lost. Sending the same text again must end
  // in success without a second copy.
  expect(company.recordEntries).toHaveLength(before + 1)
  await see('业主同意降价明天签约')
})

test('a deleted entry goes, and the record below loads again', async () => {
  const { company } = await openEntries()
  const { id } = company.recordEntries[0]!
  await tap('删除')
  await tap('确定')
  await see('删除动态成功')
  expect(company.recordEntries.some(one => one.id === id)).toBe(false)
  // The page directly below the log is the one to be marked, as `tellsBelow: 1` asks for.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
})

test('an entry that can’t be read can’t be overwritten', async () => {
  await openEntries({ prepare: demo => demo.interrupt('GetDtxxByIdFv', { refuse: { code: '0001' } }) })
  await tap('编辑')
  await see('加载失败')
  // Without the stored text the form has nothing to start from, and a save would replace it
  // unseen.
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('提交')
})

test('whoever may only read is told so', async () => {
  await openEntries({ as: '张磊' })
  // The controls stay visible for somebody without the rights; a tap answers with the reason.
  for (const [control, refusal] of [
    ['新增', '该用户没有新增动态权限'],
    ['编辑', '该用户没有修改权限'],
    ['删除', '该用户没有删除权限'],
  ] as const) {
    await tap(control)
    await see(refusal)
  }
})
