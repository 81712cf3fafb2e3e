/*
 * Plays through the list of visitor messages and the page on which one is handled, by tapping and
 * typing at visible labels in the app. `openApp` hands back a demo company whose `visitorMessages`
 * rows answer the service calls, so a test can change a row beforehand and read afterwards what a
 * save has stored. `asked` tells which calls of an operation were made, and `interrupt` makes one
 * fail.
 */
import { expect, test } from 'vitest'
import { openPage } from '@/framework/pages'
import { found, gone, openApp, opened, see, tap, type, visibleText } from '@/testing/app'

const list = '/packageD/pages/Qrsz/Xqly/Xqly'
const handling = { above: list, at: '/packageD/pages/Qrsz/XqlyCl/XqlyCl' }

test("nobody's messages may be handled by everyone, a colleague's only with the right", async () => {
  const { company, asked } = await openApp({ at: list })
  // Both rows are picked here because the next line replaces the array, and the second is needed
  // further down.
  const [first, second] = company.visitorMessages
  company.visitorMessages = [Object.assign(first!, { ssrbh: '0' })]
  await tap('搜索')
  await see('共1条记录')
  await tap('处理')
  await tap('确定')
  expect(opened()).toEqual(['XqlyCl', { strLyid: '1' }])
  // A message of "0" belongs to nobody, so the right is not even asked for.
  expect(asked('CheckMkczqx')).toEqual([])

  await tap('返回')
  company.visitorMessages = [Object.assign(second!, { ssrbh: 'B103' })]
  await type('请输入电话/姓名/内容', '林女士')
  await tap('搜索')
  await see('林女士')
  await tap('处理')
  await see('该用户没有处理留言权限')
})

test('a deleted message leaves the list', async () => {
  const { company } = await openApp({ at: list })
  await see(found(company.visitorMessages))
  await tap('删除')
  await tap('确定')
  await see('留言删除成功')
  await see(found(company.visitorMessages))
})

test('an open message is handled by its reader, and the list shows it', async () => {
  const { company } = await openApp({ ...handling, query: { strLyid: '1' } })
  await type('处理详情', '已回电')
  await tap('提交')
  await see('留言处理成功!')
  await gone('提交')
  await see('已回电')
  expect(company.visitorMessages[0]).toMatchObject({ sfcl: '1', clrbh: '101', clxq: '已回电' })
})

test('what was handled in another year keeps its handler, its time and its text when it is saved again', async () => {
  const { company } = await openApp({
    ...handling,
    query: { strLyid: '3' },
    prepare: ({ companies: [{ visitorMessages }] }) =>
      Object.assign(visitorMessages[2]!, { lysj: '2024-12-30T10:20:00', clsj: '2024-12-31T15:30:00' }),
  })
  // A copy, since a save that changed the stored object in place would otherwise be compared with
  // itself.
  const before = { ...company.visitorMessages[2]! }
  await see('李建华')
  await tap('提交')
  await see('留言处理成功!')
  expect(company.visitorMessages[2]).toEqual(before)
})

test('a message that is open again has no handler; after a refusal it can be saved at once', async () => {
  const { demo, company, asked } = await openApp({ ...handling, query: { strLyid: '3' } })
  // Refuses one call; the second save goes through, and both count among the two that were asked.
  demo.interrupt('ModifyLyxxFv', { refuse: { code: '0001' } })
  await tap('处理提醒')
  await gone('处理员工')
  await tap('提交')
  await see('留言处理失败！')
  await tap('提交')
  await see('留言处理成功!')
  expect(asked('ModifyLyxxFv')).toHaveLength(2)
  expect(company.visitorMessages[2]).toMatchObject({ sfcl: '0', clrbh: '', clsj: '' })
})

test('the details of a message that is open again are still there at its next handling', async () => {
  const { company } = await openApp({ ...handling, query: { strLyid: '3' } })
  const { clxq } = company.visitorMessages[2]!
  await tap('处理提醒')
  await tap('提交')
  await see('留言处理成功!')
  await gone('提交')
  // Opening a message again empties handler and time, yet its text stays stored for the next page.
  expect(company.visitorMessages[2]).toMatchObject({ sfcl: '0', clxq })

  openPage(handling.at, { strLyid: '3' })
  await see('处理详情')
  await tap('提交')
  await see('留言处理成功!')
  // Nobody touched the switch this time: the page presets an open message as handled, so saving
  // turns "0" into "1".
  expect(company.visitorMessages[2]).toMatchObject({ sfcl: '1', clxq })
})

test('a message that did not arrive cannot be saved', async () => {
  await openApp({
    ...handling,
    query: { strLyid: '1' },
    prepare: demo => demo.interrupt('GetXqlyByIdFv', { drop: true }),
  })
  await see('网络请求失败，请重试')
  expect(visibleText()).not.toContain('提交')
  await tap('重试')
  await see('周先生')
})
