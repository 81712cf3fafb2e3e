/*
 * Leaves an exam and returns to it, answers one more question of each kind, and hands it in over a
 * connection that fails the first time. The same check of the answers runs three times: before
 * anything is given here, after trying to leave, and after the failed hand-in. The browser's clock
 * is replaced late in the test, so that the wait between two hand-ins takes no real time.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('an exam goes on where it was left, and a lost hand-in arrives once', async () => {
  const phone = await openPhone()
  const { page } = phone
  const shown = { visible: true }
  const tab = (kind: string) => phone.tap(page.getByRole('tab', { name: kind }).filter(shown))
  const option = (hasText: string) =>
    page
      .locator('[aria-checked]')
      .filter({ ...shown, hasText })
      .first()
  const field = (placeholder: string, place: number) =>
    page.getByPlaceholder(placeholder, { exact: true }).filter(shown).nth(place)

  /** One answer of each kind that the service has stored, and one that was given here. */
  async function seeAnswers(given: boolean) {
    await tab('单选')
    await expect.poll(() => option('B. 了解需求').getAttribute('aria-checked')).toBe('true')
    expect(await option('A. 40 年').getAttribute('aria-checked')).toBe('false')
    expect(await option('D. 以上都要').getAttribute('aria-checked')).toBe(String(given))
    await tab('多选')
    await expect.poll(() => option('D. 完税证明').getAttribute('aria-checked')).toBe('true')
    expect(await option('A. 电话了解预算').getAttribute('aria-checked')).toBe(String(given))
    await tab('填空')
    await expect.poll(() => field('请输入答案2', 0).inputValue()).toBe('过户')
    expect(await field('请输入答案1', 2).inputValue()).toBe(given ? '公摊面积' : '')
    await tab('问答')
    await expect.poll(() => field('请输入答案', 0).inputValue()).toContain('说明服务内容')
    expect(await field('请输入答案', 2).inputValue()).toBe(given ? '先稳定双方情绪' : '')
  }

  await phone.openModule('考试试卷')
  await phone.onPage('试卷列表')
  await phone.tap('继续考试')
  await phone.onPage('新人入职考试')
  await seeAnswers(false)
  await phone.tapBack()
  await phone.onPage('试卷列表')
  await phone.tap('继续考试')
  await phone.onPage('新人入职考试')

  // No tab is chosen first: the exam was just opened again, and starts with the single choices.
  await phone.tap(option('D. 以上都要'))
  await tab('多选')
  await phone.tap(option('A. 电话了解预算'))
  await tab('填空')
  await field('请输入答案1', 2).fill('公摊面积')
  await tab('问答')
  await field('请输入答案', 2).fill('先稳定双方情绪')
  // Both ways back must ask before answers are lost, and cancelling must leave the exam open for
  // the next round.
  for (const goBack of [() => phone.browserBack(), () => phone.tapBack()]) {
    await goBack()
    await phone.see('答案还没有提交')
    await phone.tap('取消')
    await phone.gone('答案还没有提交')
  }
  await seeAnswers(true)

  // Must come before the failed hand-in, so that its time is taken from the clock that is moved
  // later.
  await page.clock.install()
  // Whether it arrived, the phone can't know.
  await page.route('**/GetKstjFv', request => request.abort())
  await phone.tap('提交试卷')
  await phone.see('交卷失败')
  await page.unroute('**/GetKstjFv')
  await phone.tap('提交试卷')
  await phone.see('上次交卷没有收到结果')
  await seeAnswers(true)
  // Reads as minutes and seconds, so 181 seconds pass at once. The same tap that was held back
  // before now hands the exam in.
  await page.clock.fastForward('03:01')
  await phone.tap('提交试卷')
  await phone.see(/总用时\d+分钟,总得分\d+分/)
  await phone.onPage('试卷列表')
  await phone.see('开始考试')
}, 90_000)
