/*
 * Plays the taking of an exam through the app against a demo company: starting or resuming a
 * paper, answering, leaving and handing in, also while requests fail. Tests open the list with
 * `openPapers`, act by visible texts, then compare the screen with the requests kept in `asked`
 * and with the company's own attempts, which a hand-in changes in place. `demo.interrupt` has to
 * stand before the tap that sends the request it is meant for.
 */
import { fireEvent, waitFor } from '@testing-library/vue'
import { expect, test } from 'vitest'
import { stack, userGoesBack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, visibleText } from '@/testing/app'
import type { Company } from '../../../demo/company'
import { examPage } from './exams'

const tab = (kind: string) => tap(new RegExp(`^${kind}\\(`))

/**
 * An empty `jjsj` means still open. The filter runs anew on each call, so it finds an attempt only
 * once the start has created it; an object taken from it stays usable after the hand-in.
 */
const attemptsOf = (company: Company) =>
  company.examAttempts.filter(({ ksygbh, jjsj }) => ksygbh === '101' && !jjsj)

/** Opens the list of papers with one paper: that with an open attempt, or one that nobody has begun. */
async function openPapers(place: 0 | 1, change?: (company: Company) => void) {
  const app = await openApp({
    at: examPage('KssjList'),
    prepare({ companies: [company] }) {
      // The papers are cut down first, because the next line keeps the attempts of the one that is
      // left; `change` then finds both reduced.
      company.examPapers = [company.examPapers[place]!]
      company.examAttempts = company.examAttempts.filter(one => one.sjid === company.examPapers[0]!.id)
      change?.(company)
    },
  })
  await see('共1条记录')
  return app
}

/** Types into the first of the fields with this placeholder. */
async function write(placeholder: string, text: string) {
  const [field] = await waitFor(() => page().getAllByPlaceholderText(placeholder))
  await fireEvent.update(field!, text)
}

/** The option's own mark. */
const isTicked = async (option: string) => {
  // Waits first, as the option may belong to a tab that is still being drawn.
  await see(option)
  return page().getByText(option).closest('button')!.getAttribute('aria-checked') === 'true'
}

test('all four kinds are answered and handed in at once', async () => {
  const { company, asked } = await openPapers(1)
  await tap('开始考试')
  await see('考试模式：二手房交易流程测验')
  expect(asked('GetKssjXqTitleFv')).toMatchObject([{ strKsid: '', strDqsj: '', strLy: 'kssj' }])
  const [attempt] = attemptsOf(company)
  await tap('A. 报价')
  await tap('B. 了解需求')
  await tab('多选')
  // Ticked D before A, yet sent as "A;D;": the order of the taps doesn't count.
  await tap('D. 完税证明')
  await tap('A. 身份证')
  await tab('填空')
  // The typed ";" is sent as "；", whereas ";,@,;" is what the form itself puts after the blank.
  await write('请输入答案1', '签约;付款')
  await tab('问答')
  await write('请输入答案', ' 先讲价值 ')
  await tab('单选')
  expect(await isTicked('A. 报价')).toBe(false)
  expect(await isTicked('B. 了解需求')).toBe(true)
  // What was there is not asked for again.
  expect(asked('GetKssjXqFv').map(({ strDtlx }) => strDtlx)).toEqual(['单选', '多选', '填空', '问答'])

  await tap('提交试卷')
  await see(/总用时\d+分钟,总得分\d+分$/)
  const [sent] = asked('GetKstjFv')
  expect(sent).toMatchObject({
    strKsid: attempt!.id,
    strMpdata0: 'B',
    strMpdata3: 'A;D;',
    strMpdata7: '签约；付款;,@,;',
    strMpdata12: '先讲价值',
  })
  await pass(600)
  await see('开始考试')
  expect(attempt!.jjsj).not.toBe('')
})

test('an exam goes on with every answer that was stored, and none gets lost on the way', async () => {
  const { company, asked } = await openPapers(0, company => {
    // Whoever writes the service's word for nothing has answered too.
    const { tmid } = company.examPapers[0]!.questions.at(-1)!
    // The last question is an essay, so this text has to come back as the third answer under "问答".
    attemptsOf(company)[0]!.answers[tmid] = { text: '暂无', sfzq: '0', rgpf: '' }
  })
  const [attempt] = attemptsOf(company)
  // A deep copy, so that nothing the hand-in does to the stored answers can reach the expected
  // value as well.
  const before = structuredClone(attempt!.answers)
  await tap('继续考试')
  expect(await isTicked('B. 了解需求')).toBe(true)
  await tab('多选')
  expect(await isTicked('A. 身份证')).toBe(true)
  expect(await isTicked('C. 房产证')).toBe(false)
  await tab('填空')
  await expect.poll(() => page().queryAllByPlaceholderText('请输入答案2').length).toBe(1)
  expect(page().getByPlaceholderText<HTMLInputElement>('请输入答案2').value).toBe('过户')
  await tab('问答')
  await see('考试时长')
  await expect
    .poll(() =>
      page()
        .queryAllByPlaceholderText<HTMLTextAreaElement>('请输入答案')
        .map(({ value }) => value),
    )
    .toEqual(['说明服务内容和保障，再谈价格。', '准备、约见、讲解、收集反馈、跟进。', '暂无'])
  await tap('提交试卷')
  await see(/总得分/)
  expect(asked('GetKssjXqTitleFv')[0]!.strDqsj).toMatch(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/)
  expect(attempt!.answers).toMatchObject(before)
})

test('whoever has answered something is asked before the way back throws it away', async () => {
  const { asked } = await openPapers(1)
  await tap('开始考试')
  await see('A. 报价')
  // Nothing is answered yet, so this leaves without a question; the attempt is already open, hence
  // "继续考试" in the list.
  userGoesBack()
  await tap('继续考试')
  await tap('A. 报价')
  // Two rounds, since the way back must still be guarded after the first "取消".
  for (let time = 0; time < 2; time++) {
    userGoesBack()
    await see(/^答案还没有提交/)
    await tap('取消')
    await gone(/^答案还没有提交/)
  }
  expect(await isTicked('A. 报价')).toBe(true)
  userGoesBack()
  await tap('确定')
  await see('继续考试')
  expect(asked('GetKstjFv')).toEqual([])
})

test('whoever leaves while the exam is being handed in is not told that it wasn’t', async () => {
  const { demo } = await openPapers(1)
  await tap('开始考试')
  await tap('B. 了解需求')
  demo.interrupt('GetKstjFv', { delay: 300 })
  await tap('提交试卷')
  userGoesBack()
  await see(/^试卷正在提交/)
  await pass(1000)
  expect(opened()[0]).toBe('KssjList')
})

test.each([
  ['refused', '开始考试', { refuse: { code: '0003', message: '该试卷未发布' } }, '该试卷未发布'],
  [
    'without an attempt',
    '开始考试',
    { refuse: { code: '1000', message: '考试次数已用完' } },
    '考试次数已用完',
  ],
  ['refused', '继续考试', { refuse: { code: '0003', message: '该考试已经交卷' } }, '该考试已经交卷'],
  ['lost', '开始考试', { loseAnswer: true }, '网络请求失败，请返回后重新进入考试'],
] as const)(
  'a start that is %s (%s) shows no questions, and the list tells what became of it',
  async (_, start, how, text) => {
    // Only the paper at place 0 has an open attempt to go on with.
    const { demo, company, asked } = await openPapers(start === '继续考试' ? 0 : 1)
    demo.interrupt('GetKssjXqTitleFv', how)
    await tap(start)
    await see(text)
    expect(asked('GetKssjXqFv')).toEqual([])
    expect(page().queryByText('提交试卷')).toBeNull()
    await tap('返回')
    // A start whose answer got lost has opened an attempt all the same, so the expected button
    // follows from the company's data.
    await see(attemptsOf(company).length ? '继续考试' : '开始考试')
    expect(asked('GetKssjXqTitleFv')).toHaveLength(1)
  },
)

test('questions that got lost are asked for again without the others', async () => {
  const { demo, asked } = await openPapers(1)
  await tap('开始考试')
  await tap('B. 了解需求')
  demo.interrupt('GetKssjXqFv', { drop: true })
  await tab('多选')
  await tap('重试')
  await see('A. 身份证')
  await tab('单选')
  expect(await isTicked('B. 了解需求')).toBe(true)
  expect(asked('GetKssjXqTitleFv')).toHaveLength(1)
})

test.each(['drop', 'loseAnswer'])('a hand-in without a reply (%s) keeps the answers and waits', async how => {
  const { demo, company, asked } = await openPapers(1)
  await tap('开始考试')
  await tap('B. 了解需求')
  const [attempt] = attemptsOf(company)
  demo.interrupt('GetKstjFv', { [how]: true })
  await tap('提交试卷')
  await see('交卷失败')
  await tap('提交试卷')
  await see(/^上次交卷没有收到结果/)
  expect(await isTicked('B. 了解需求')).toBe(true)
  await pass(180_000)
  await tap('提交试卷')
  // With "drop" the first hand-in never arrived, so this one is scored; with "loseAnswer" the
  // first one counted and this one is refused.
  await see(how === 'drop' ? /总得分2分$/ : '该考试已经交卷')
  // The taps before and after the wait; the one in between sent nothing.
  expect(asked('GetKstjFv')).toHaveLength(2)
  expect(Object.values(attempt!.answers)).toContainEqual({ text: 'B', sfzq: '1', rgpf: '' })
})

test('a refused hand-in can follow at once, a successful one can’t', async () => {
  const { demo, asked } = await openPapers(1)
  await tap('开始考试')
  await see('A. 报价')
  demo.interrupt('GetKstjFv', { refuse: { code: '0001', message: '系统繁忙' } })
  await tap('提交试卷')
  await see('系统繁忙')
  await tap('提交试卷')
  await see(/总得分0分$/)
  await tap('提交试卷')
  expect(visibleText()).toContain('总得分0分')
  // The refused hand-in and the successful one; the third tap added none.
  expect(asked('GetKstjFv')).toHaveLength(2)
  await pass(600)
  expect(opened()[0]).toBe('KssjList')
  // The exam page has closed just once, leaving the list alone on the stack.
  expect(stack).toHaveLength(1)
})
