/*
 * Drives the exam lists, the marking form and the question bank through the whole app against demo
 * data, and checks both what the user sees and what was sent. A test changes the first demo
 * company before the app opens, taps through the pages, then reads the requests from `asked` and
 * the outcome from `company`, which the demo service goes on changing. `demo.interrupt` spoils a
 * single answer of one operation, so the same tap succeeds when it is repeated. Requests follow a
 * tap with some delay, hence the polling and the waits.
 */
import { expect, test } from 'vitest'
import { found, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Company } from '../../../demo/company'
import { day } from '../../../demo/dates'
import { examPage } from './exams'

const today = day()
/**
 * The first eight characters keep the year, the month and both dashes: "2024-03-05" gives
 * "2024-03-" and so "2024-03-01".
 */
const month = `${today.slice(0, 8)}01`

const open = (name: string, as: string, prepare: (company: Company) => void = () => {}) =>
  openApp({ as, at: examPage(name), prepare: ({ companies }) => prepare(companies[0]) })

/**
 * The class must be exactly `row-action`; a button with a second class would be left out. The
 * order is that of the page, so comparisons with `toEqual` check the order as well.
 */
const buttons = () =>
  page()
    .queryAllByRole('button')
    .filter(({ className }) => className === 'row-action')
    .map(({ textContent }) => textContent!.trim())

/** Leaves one paper, changed for the test. */
const onePaper = (change: Partial<Company['examPapers'][number]>) => (company: Company) => {
  // The second paper is changed in place and becomes the only one, so that a button's name points
  // to one row. The attempts go too, because they refer to papers by `sjid`.
  company.examPapers = [Object.assign(company.examPapers[1]!, change)]
  company.examAttempts = []
}

// Both "1" and "2" read as published, and null reads as a draft. Learning and starting are
// expected only in the row that is published with "1" and audited; `sfsh` decides between auditing
// and taking that back.
test.each([
  [{ sjzt: '1', sfsh: '1' }, '发布', ['查看', '删除', '取消审核', '学习试卷', '开始考试']],
  [{ sjzt: '2', sfsh: '0' }, '发布', ['查看', '删除', '审核', '标为发布']],
  [{ sjzt: null, sfsh: '0' }, '草稿', ['查看', '删除', '审核', '标为发布']],
])('a paper %o reads "%s" and offers %o', async (paper, state, offered) => {
  await open('KssjList', '陈国栋', onePaper(paper))
  await see(state)
  expect(buttons()).toEqual(offered)
})

test('a paper is published, audited, and then can’t be deleted', async () => {
  const { company, demo, asked } = await open('KssjList', '陈国栋', onePaper({ sjzt: '0', sfsh: '0' }))
  // The order matters: deleting comes last because it must meet a paper that the step before has
  // audited.
  for (const [action, question, outcome] of [
    ['标为发布', '是否发布此条信息?', '信息发布成功'],
    ['审核', '是否审核此条信息?', '信息审核成功'],
    ['删除', '是否删除此条信息?', '由于信息已审核,信息删除失败!'],
  ]) {
    await tap(action!)
    await see(question!)
    await tap('确定')
    await see(outcome!)
    await pass(1600)
  }
  // The paper is still there, so the refused deletion took nothing away.
  expect(company.examPapers).toMatchObject([{ sjzt: '1', sfsh: '1' }])
  // Publishing is 4, auditing 1 and deleting 3. The deletion was sent, so the refusal is the
  // service's answer and not a check on the page.
  expect(asked('ModifyKssjFv').map(({ Czlx }) => Czlx)).toEqual(['4', '1', '3'])

  demo.interrupt('CheckMkczqxFv', { refuse: { code: '1001' } })
  await tap('取消审核')
  await see('该用户没有取消审核权限')
  // Taking an audit back asks for the right to audit, as there is no request for a right of its
  // own. Publishing asked for none, so three taps are listed and not four.
  expect(asked('CheckMkczqxFv').map(({ strQxmc }) => strQxmc)).toEqual(['审核', '删除', '审核'])
})

test('papers are found by state and difficulty, their questions read and learnt from', async () => {
  const { company, asked } = await open('KssjList', '王敏')
  await see(found(company.examPapers))
  const filters = {
    ...{ strRqlx: '', strKssj: month, strJssj: today, strBmlx: 'dj', strBmbh: '', strYgbh: '' },
    ...{ strNdxs: '', strSjzt: '', strGjz: '', strGjzlx: 'sjmc' },
  }
  const first = { lj: company.conn, ...filters, PageNo: '1', PageSize: '10' }
  // Opening the list sends exactly one request, with numbers as text and the dates running from
  // the first of the month to today.
  expect(asked('GetKssjListFv')).toEqual([first])
  await tap('更多')
  await tap('高')
  await tap('低')
  await tap('考试中')
  // Ticks wait for "确定", the state doesn't.
  await tap('搜索')
  // The panel is opened again without ticking anything, which shows that the ticks outlive its
  // closing. "高" was ticked first, yet "低;高" is sent, so the order isn't that of the taps.
  await tap('更多')
  await tap('确定')
  await expect
    .poll(() => asked('GetKssjListFv').slice(1))
    .toEqual([
      { ...first, strSjzt: '2' },
      { ...first, strSjzt: '2', strNdxs: '低;高' },
    ])
  await tap('重置')
  await see(found(company.examPapers))

  await tap('查看')
  await see('预览试卷：新人入职考试')
  await see('A. 报价')
  // A preview offers no answers; only learning does, further down.
  expect(page().queryByText('答案')).toBeNull()
  await tap('返回')
  await tap('学习试卷')
  // A pattern, because the text of the tab goes on after the bracket.
  await tap(/^多选\(/)
  await see('D. 完税证明')
  await tap('答案')
  await see('A;B;D;')
  // Tapping the tab again closes the answer that was opened.
  await tap(/^多选\(/)
  await expect.poll(() => page().queryByText('A;B;D;')).toBeNull()
  expect(asked('GetKssjXqFv').at(-1)).toMatchObject({ strDtlx: '多选', strLy: 'xuexi', strKsid: '' })
})

test('who goes on with an exam gets the same attempt at the same paper', async () => {
  const { company } = await open('KsjlList', '王敏', company => {
    // One unfinished attempt is left, so that "继续考试" stands on the page once.
    company.examAttempts = company.examAttempts.filter(({ jjsj }) => !jjsj).slice(0, 1)
  })
  const [attempt] = company.examAttempts
  await tap('继续考试')
  // The page gets the id of the attempt that exists, so going on doesn't begin a new one.
  await expect.poll(opened).toMatchObject(['Kssj_Ks', { strId: attempt!.sjid, strKsid: attempt!.id }])
})

test('nobody goes on with an exam of somebody else', async () => {
  const { asked } = await open('KsjlList', '李建华', company => {
    company.examAttempts = company.examAttempts.filter(({ jjsj }) => !jjsj).slice(0, 1)
    // The service's word for nothing.
    company.examAttempts[0]!.jjsj = '暂无'
  })
  await see('王敏')
  // "暂无" as the time of handing in counts as none, otherwise the exam couldn't be continued. The
  // button is offered to others too; the refusal comes only after the tap, and the list stays
  // open.
  expect(buttons()).toEqual(['删除', '继续考试'])
  await tap('继续考试')
  await see('该用户没有答题权限')
  expect(opened()[0]).toBe('KsjlList')
  expect(asked('GetKsjlListFv')[0]).toMatchObject({
    strBmlx: 'ks',
    strKszt: '',
    strRgpf: '',
    strGjzlx: 'sjmc',
  })
})

/** Leaves one record: an exam that 王敏 has handed in, with 10 points by machine. */
function oneRecord(company: Company) {
  const attempt = company.examAttempts.find(({ ksygbh, jjsj }) => ksygbh === '101' && jjsj)!
  // From 09:07:02 to 10:32:02 are 85 minutes, which the list shows as "1小时25分钟". The seconds are
  // equal, so rounding plays no part.
  Object.assign(attempt, { kssj: '2024-03-05T09:07:02', jjsj: '2024-03-05T10:32:02' })
  company.examAttempts = [attempt]
}

test('a finished exam is reviewed with the answers given', async () => {
  await open('KsjlList', '王敏', oneRecord)
  await see('1小时25分钟')
  await see('2024-03-05 09:07:02')
  await tap('复习试卷')
  await see('24-03-05 09:07')
  const chosen = () => page().queryAllByRole('radio', { checked: true })
  // The second and third chosen options are compared below, so at least three must have been
  // loaded.
  await expect.poll(() => chosen().length).toBeGreaterThan(2)
  const [, right, wrong] = chosen()
  expect([right, wrong].map(option => !!option!.closest('.wrong'))).toEqual([false, true])
  await tap(/^填空\(/)
  await see('(答案3)')
  expect(page().getByPlaceholderText<HTMLInputElement>('请输入答案3').value).toBe('交房')
  expect(page().queryByText(/人工评分/)).toBeNull()
})

test('marks by hand change the total here and in the list', async () => {
  const { company, demo, asked } = await open('KsjlList', '李建华', oneRecord)
  // Read before any mark is given, since the later totals are checked against this one.
  const total = Number((await see(/^总分数$/)).nextElementSibling!.textContent)
  await tap('试卷评分')
  await tap(/^问答\(/)
  await tap(/^人工评分 \(0分\)/)
  // Without right or wrong the form stops here and sends nothing, as the count of requests below
  // confirms.
  await tap('提交')
  await see('请选择正确/错误')
  await tap('正确/错误')
  await tap('正确')
  await tap('选择分数')
  await tap('10分')
  // The typed number replaces the 10 points picked before, so a score may lie between those
  // offered.
  await type('请输入最终评分!', '4.5')
  demo.interrupt('AddOrUpdateKsjlDpFv', { refuse: { code: '0001' } })
  await tap('提交')
  await see('评分失败!')
  // The form kept its entries after the refusal, so they needn't be made again.
  await tap('提交')
  await see('评分成功!')
  await tap('提交')
  await pass(600)
  await see(/^人工评分 \(4.5分\)/)
  expect(visibleText()).toContain(`最终分数 ${total + 4.5}`)
  // Four taps on "提交", two requests: the refused one and the accepted one. The incomplete form and
  // the tap after the success sent none.
  expect(asked('AddOrUpdateKsjlDpFv')).toHaveLength(2)
  expect(asked('GetKsjlXqFv').at(-1)).toMatchObject({ strDtlx: '问答', strLy: '试卷评分', PageNo: '1' })

  // A second mark of the same answer takes the place of the first, also when only its reply gets lost.
  await tap(/^人工评分 \(4.5分\)/)
  await tap('选择分数')
  await tap('3分')
  demo.interrupt('AddOrUpdateKsjlDpFv', { drop: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  // Unlike `drop`, this lets the mark be stored and loses only the reply.
  demo.interrupt('AddOrUpdateKsjlDpFv', { loseAnswer: true })
  await tap('提交')
  await pass(600)
  // With 4.5 replaced by 3 the total is `total + 3`; adding the marks up would give `total + 7.5`.
  await expect.poll(visibleText).toContain(`最终分数 ${total + 3}`)
  await pass(500)
  await tap('返回')
  await expect.poll(() => page().getByText('总分数').nextElementSibling!.textContent).toBe(String(total + 3))
  // Only the score was picked the second time, so "1" for right was carried over from the first
  // mark.
  expect(Object.values(company.examAttempts[0]!.answers)).toContainEqual(
    expect.objectContaining({ sfzq: '1', rgpf: '3' }),
  )
})

test.each([
  ['lost', { drop: true }, null],
  ['refused', { refuse: { code: '0001' } }, '7'],
] as const)('a present mark that is %s is not overwritten with nothing', async (_, how, score) => {
  const { asked } = await openApp({
    as: '李建华',
    at: examPage('Ksjl_PfAdd'),
    query: { strTmid: '1', strKsid: '2', strDtlx: '问答', strYRgpf: '7', strZfs: '80' },
    // Set before the page opens, so that its very first request for the mark is the one that
    // fails.
    prepare: demo => demo.interrupt('GetKsjlPfXqFv', how),
  })
  await see(score ? '提交' : '重试')
  const field = page().queryByPlaceholderText<HTMLInputElement>('请输入最终评分!')
  // When the answer is lost there is no field at all, only a retry. When it is refused, the form
  // opens with the 7 from the address.
  expect(field?.value ?? null).toBe(score)
  expect(asked('AddOrUpdateKsjlDpFv')).toEqual([])
})

test('the bank is read question by question, under the filters as they stand', async () => {
  const { company, asked } = await open('KstkList', '王敏')
  await see(`共${company.questions.length}条记录`)
  await tap('更多')
  await tap('新入职置业顾问岗前培训及上岗资格考试总题...')
  await tap('问答')
  await tap('单选')
  await tap('确定')
  // The tab shows a shortened name, but the full one is sent. The kinds again go in a fixed order,
  // whichever was ticked first.
  await expect
    .poll(() => asked('GetKstmListFv').at(-1))
    .toMatchObject({
      strTklx: '新入职置业顾问岗前培训及上岗资格考试总题库',
      strDtlx: '单选;问答',
      strNdxs: '',
    })
  await see(/^共\d条记录$/)
  await type('关键字', '客户')
  await tap('查看')
  await see('A. 报价')
  // The keyword was typed but never confirmed, and the reader still searches by it.
  expect(asked('GetKstmXqFv')[0]).toMatchObject({ strGjz: '客户', strDtlx: '单选;问答', strKssj: month })
  await tap('查看答案')
  await see('接待礼仪')
  await tap('下一题')
  await expect.poll(() => page().queryByText('接待礼仪')).toBeNull()
  // The number of questions found isn't fixed here, so the loop goes on until the page says that
  // there are no more.
  while (!visibleText().includes('暂无下一条记录')) {
    await tap('下一题')
    await pass(50)
  }
  expect(asked('GetKstmXqFv').length).toBeGreaterThan(1)
})

test('only whoever may deletes a question, and none that was audited', async () => {
  const audit = (sfsh: string) => (company: Company) => {
    company.questions = [Object.assign(company.questions[1]!, { sfsh })]
  }
  await open('KstkList', '王敏', audit('0'))
  await tap('删除')
  // Without the right the message comes at once, before any question to confirm.
  await see('该用户没有删除此条信息权限')
  const { company } = await open('KstkList', '陈国栋', audit('1'))
  await tap('删除')
  await tap('确定')
  await see('由于信息已审核,信息删除失败!')
  // Changed in the company's data and not through the page; the same button now succeeds.
  company.questions[0]!.sfsh = '0'
  await tap('删除')
  await tap('确定')
  await see('信息删除成功')
  await pass(1000)
  await see('暂无数据')
})
