/*
 * Walks through one salesperson's work from the customer's detail: adding and editing a contact,
 * changing the status, handing the customer over. The steps share one app and build on each other,
 * so their order matters; after each one the detail must show the new data.
 */
import { expect, test } from 'vitest'
import { gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'

test('from the customer a salesperson adds and edits contacts, changes the status and hands it over', async () => {
  await openApp({
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: '/pages/Khxx/KhxxDetail/KhxxDetail',
    query: { strKyid: '201' },
  })
  await tap('新增电话')
  await type('联系人姓名', '欧阳一鸣')
  await type('称谓', '经理')
  await type('手机号码', '13712345678')
  await tap('提交')
  // Only the first character of the name is taken, even though this surname has two.
  await see('欧经理')

  const edits = page().getAllByLabelText('编辑联系人')
  // The contact just added is the last one, and so is its edit button.
  edits.at(-1)!.click()
  await type('称谓', '总监')
  await tap('提交')
  await see('欧总监')

  await tap('更多')
  await tap('变更状态')
  await tap('现状态')
  await tap('已约看')
  await type('变更理由', '周六看房')
  await tap('提交')
  await see('变更状态成功')
  await pass(1500)
  await see('已约看')

  await tap('变更维护人')
  await see('王敏')
  for (const words of ['现维护人', '翠苑店', '李建华', '确定', '提交']) await tap(words)
  await see('维护人修改成功')
  await pass(500)
  await expect.poll(() => opened()[0]).toBe('KhxxDetail')
  // Who gave the customer away can't do so again.
  await gone('加载中...')
  // Read from the cell beside the label, since the name alone could also stand elsewhere on the
  // page.
  expect(page().getByText('维护人').nextElementSibling!.textContent).toBe('李建华-翠苑店')
  await tap('变更维护人')
  await see('用户没有变更维护人权限')
})
