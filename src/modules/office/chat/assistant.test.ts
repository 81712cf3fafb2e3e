/*
 * Checks that a question to the assistant is shown once, sent once and never lost, whatever
 * happens to its request. The helpers read the page on top: rows count as questions, and finished
 * answers are counted by their "浏览详情". A test first waits for the ten rows of a full first page
 * where there is a history, so later numbers can be read as ten plus what was added.
 */
import { fireEvent } from '@testing-library/vue'
import { expect, test } from 'vitest'
import { gone, openApp, page, pass, see, tap, type } from '@/testing/app'

const at = '/packageD/pages/Qtxx/WlListNbXq_Db/WlListNbXq_Db'
const general = { SourcePage: 'wllist', strBdlb: '', strBdbh: '', strAisjid: '', strAisjmc: '' }
const ofRecord = {
  SourcePage: 'znjlxq',
  strBdlb: '14',
  strBdbh: '301',
  strAisjid: '1',
  strAisjmc: '房源分析',
}

const send = async (text: string) => {
  await type('消息', text)
  await tap('发送')
}
const draft = () => page().getByLabelText<HTMLTextAreaElement>('消息').value
const questions = () => document.querySelectorAll('.page:last-of-type .conversation-rows > div').length
const isGeneral = ({ bdbh }: { bdbh: string }) => !bdbh
const answers = () => page().queryAllByText('浏览详情').length
/**
 * The scroll event is fired by hand after the position is set; it makes the page ask for older
 * rows.
 */
const pullDown = async () => {
  const area = document.querySelector('.page:last-of-type .conversation-area')!
  area.scrollTop = -1
  await fireEvent.scroll(area)
}

test('a question stands there with its answer, and once when the history is pulled down', async () => {
  const { company, asked } = await openApp({ at, query: general })
  await expect.poll(questions).toBe(10)
  await send('怎样说服客户\n尽快复看')
  await see('数据分析中,请稍后...')
  await gone('数据分析中,请稍后...')
  expect([questions(), answers()]).toEqual([11, 11])
  // The line break in the typed text goes out as a space.
  expect(asked('AddDbWebChatNbFv')[0]).toMatchObject({ strFsdata: '怎样说服客户 尽快复看', strAisjmc: '' })
  await pullDown()
  // The service now lists the new question too, so a higher number here would mean that it is
  // shown twice.
  await expect.poll(questions).toBe(company.aiAnswers.filter(isGeneral).length)
})

test('questions without a time are different ones', async () => {
  const { company } = await openApp({
    at,
    query: general,
    prepare: ({ companies }) => companies[0].aiAnswers.forEach(one => (one.cjsj = '')),
  })
  await expect.poll(questions).toBe(10)
  await pullDown()
  await expect.poll(questions).toBe(company.aiAnswers.filter(isGeneral).length)
})

test('an answer that takes two minutes is neither lost nor asked for twice', async () => {
  const { demo, asked } = await openApp({ at, query: general })
  await expect.poll(questions).toBe(10)
  demo.interrupt('AddDbWebChatNbFv', { delay: 120_000 })
  await send('怎样说服客户')
  await see('数据分析中,请稍后...')
  // 100 seconds end before the answer's 120, the next 40 go past them: first there are 10 answers,
  // then 11.
  await pass(100_000)
  expect([draft(), answers()]).toEqual(['', 10])
  await pass(40_000)
  await gone('数据分析中,请稍后...')
  expect([questions(), answers()]).toEqual([11, 11])
  expect(asked('AddDbWebChatNbFv')).toHaveLength(1)
})

test('a question that never arrived is there to be asked again, one that did is found', async () => {
  const { demo, asked } = await openApp({ at, query: general })
  await expect.poll(questions).toBe(10)
  demo.interrupt('AddDbWebChatNbFv', { drop: true })
  await send('怎样说服客户')
  await see('网络请求失败，请重试')
  expect([draft(), questions()]).toEqual(['怎样说服客户', 10])

  demo.interrupt('AddDbWebChatNbFv', { loseAnswer: true })
  demo.interrupt('GetDbWebChatListNbXqFv', { drop: true, after: 1 })
  await tap('发送')
  await expect.poll(draft).toBe('怎样说服客户')
  await tap('发送')
  await expect.poll(answers).toBe(11)
  // Two calls in all: the dropped one and the one whose answer was lost. The last tap finds the
  // stored question instead of asking a third time.
  expect([asked('AddDbWebChatNbFv').length, draft()]).toEqual([2, ''])
  await pass(1000)
  await send('怎样说服客户')
  await expect.poll(answers).toBe(12)
})

test('a refusal is told, and its question stays', async () => {
  const { demo } = await openApp({ at, query: general })
  await expect.poll(questions).toBe(10)
  demo.interrupt('AddDbWebChatNbFv', { refuse: { code: '0002', message: '今日提问次数已用完' } })
  await send('怎样说服客户')
  await see('今日提问次数已用完')
  // The refused question keeps its row without an answer, hence 11 and 10. Unlike a lost one it
  // doesn't return to the input field.
  expect([questions(), answers(), draft()]).toEqual([11, 10, ''])
})

test('the assistant of a record begins with its question, and shows earlier ones on demand', async () => {
  const { asked } = await openApp({ at, query: ofRecord })
  await see(/^请分析这条记录的优点 和缺点。 /)
  await expect.poll(answers).toBe(1)
  expect(asked('AddDbWebChatNbFv')[0]).toMatchObject({ strAisjmc: '房源分析', strBdbh: '301' })
  expect(asked('GetDbWebChatListNbXqFv')).toEqual([])
  await pullDown()
  await see('(来源页面：翠湖花园 6幢 1202)')
  // The list brings the stored form of the question just asked, which replaces the row on screen
  // instead of adding a second.
  expect(questions()).toBe(1)
})

test('a question whose answer was lost is not asked again while the look for it is refused', async () => {
  const { demo, asked } = await openApp({ at, query: general })
  await expect.poll(questions).toBe(10)
  demo.interrupt('AddDbWebChatNbFv', { loseAnswer: true })
  // A refused look doesn't tell whether the question arrived, so it must not lead to asking again.
  demo.interrupt('GetDbWebChatListNbXqFv', { refuse: { code: '9999' }, times: 2 })
  await send('怎样说服客户')
  await expect.poll(draft).toBe('怎样说服客户')
  await tap('发送')
  await expect.poll(answers).toBe(11)
  expect(asked('AddDbWebChatNbFv')).toHaveLength(1)
})
