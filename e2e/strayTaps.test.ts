/*
 * Sends the app taps and back steps that come twice or while a page is closing, and checks that
 * they reach only what the user meant. The taps go to fixed points of the touch screen, because a
 * second tap has to land on whatever has moved there meanwhile. Results are read from the page on
 * top, the number of `.page` elements or the request that is sent.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('who taps twice gets what one tap opens or chooses, and nothing beneath it', async () => {
  const phone = await openPhone()
  for (const words of ['客户', '李建国', '新增电话']) await phone.tap(words)

  async function tapTwice(words: string) {
    await phone.see(words)
    const text = phone.page.getByText(words, { exact: true }).filter({ visible: true }).first()
    // Measured once, before the first tap, so that the second one hits the same spot even when
    // another page is already there.
    const { x, y } = (await text.boundingBox())!
    for (const pause of [120, 500]) {
      await phone.page.touchscreen.tap(x + 5, y + 5)
      await phone.page.waitForTimeout(pause)
    }
  }

  await tapTwice('请选择与客户关系')
  await phone.onPage('选择联系人关系')
  // Beneath it lies another field that opens a list.
  await tapTwice('子女')
  await phone.onPage('新增联系人')
  await phone.see('子女')
})

test('choices in a row of a form can be tapped: undone tasks are not recorded as done', async () => {
  const phone = await openPhone()
  await phone.openModule('智能任务')
  await phone.tap(phone.page.getByRole('checkbox').filter({ visible: true }).first())
  await phone.tap('批量处理')
  await phone.onPage('任务批量处理')
  await phone.tap('未完成')
  // Listening starts before the tap; a request sent at once would otherwise be missed.
  const handled = phone.page.waitForRequest(/ModifyZnRwxxFv/)
  await phone.tap('提交')
  expect((await handled).postData()).toContain('strZxzt=2')
})

test('who goes back while a saved form closes means the form, and after a choice the form that it was made for', async () => {
  const phone = await openPhone()
  const { page } = phone
  const openPages = (count: number) =>
    page.waitForFunction(n => document.querySelectorAll('.page').length === n, count)
  const tapArrow = () => page.touchscreen.tap(24, 22)
  await phone.openModule('工作总结')

  for (const goBack of [tapArrow, () => phone.browserBack()]) {
    await phone.tapAdd()
    await phone.type('请输入标题!', '小结')
    await phone.type('请输入工作内容', '合同下周签')
    await openPages(4)
    await phone.tap('提交')
    await openPages(3)
    // Two steps back follow the closing form, the second 50 ms after the first. Neither may close
    // one of the three pages left.
    for (const pause of [50, 800]) {
      await goBack()
      await page.waitForTimeout(pause)
    }
    await openPages(3)
  }
  await tapArrow()
  await phone.onPage('更多')
  await tapArrow()

  for (const words of ['客户', '李建国', '新增电话', '请选择与客户关系', '子女']) await phone.tap(words)
  // The choice has closed its list, so this step means the half-filled form, which asks before it
  // is left.
  await tapArrow()
  await phone.see('内容还没有提交，是否离开?')
})
