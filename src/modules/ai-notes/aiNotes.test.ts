/*
 * Plays through the pages for AI notes and the assistant's stored answers as a user would, by
 * tapping and typing, against a demo company. `openApp` starts at a given page and hands out the
 * company's data and `asked`, which gives the calls sent under a name. Answers and calls come some
 * time after a tap, so the tests wait for a text or poll before they compare.
 */
import { expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { found, gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'

const list = '/packageA/pages/Company/AibjList/AibjList'
const folder = '/packageC/pages/Znbd'

/** What was copied last. */
function clipboard() {
  // Nothing reaches the real clipboard. The returned function reads the last call anew each time,
  // so it can be polled, and gives '' before anything was copied.
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  return () => writeText.mock.lastCall?.[0] ?? ''
}

test('notes are found by keyword, model and date', async () => {
  const { company, asked } = await openApp({ at: list })
  await see(found(company.aiNotes))
  const all = { strBdlb: '', strBdbh: '', strGjz: '', strGjzlx: 'bt', strAimx: '', strRqlx: '', strKssj: '' }
  // One element in the list also means one call: opening asks just once, with these filters empty
  // but `bt` as the kind of keyword.
  expect(asked('GetAibjFv')).toEqual([expect.objectContaining(all)])
  await tap('ai模型')
  await tap('通用')
  const ofModel = company.aiNotes.filter(({ aimx }) => aimx === '通用')
  await see(found(ofModel))
  await tap('标题')
  await tap('ai输入内容')
  await type('请输入ai输入内容', '分析')
  await tap('搜索')
  await see(found(ofModel.filter(({ aisrnr }) => aisrnr.includes('分析'))))
  await tap('日期')
  await tap('创建时间')
  await tap('确定')
  await expect.poll(() => asked('GetAibjFv').at(-1)!.strKssj).toMatch(/-01$/)
  // Choosing 全部 empties the kind of date, yet the start date still goes out unchanged, so it is
  // kept here to compare.
  const { strKssj } = asked('GetAibjFv').at(-1)!
  await tap('日期')
  await tap('全部')
  await expect.poll(() => asked('GetAibjFv').at(-1)!.strRqlx).toBe('')
  const last = { strGjz: '分析', strGjzlx: 'aisrnr', strAimx: '通用', strKssj }
  expect(asked('GetAibjFv').at(-1)).toMatchObject(last)
})

test('a note is deleted by those who may, shared under its own title, and opened', async () => {
  const copied = clipboard()
  const { company, asked } = await openApp({ at: `${folder}/znjlAibj/znjlAibj`, query: { strJlid: '301' } })
  await page().findAllByText('为您整理的购房需求')
  // `filter` makes a list of its own, so `notes[0]` still names the first note after its deletion,
  // and `notes[1]` is the one that then comes first.
  const notes = company.aiNotes.filter(({ bdbh }) => bdbh === '301')
  expect(asked('GetAibjFv')).toMatchObject([{ strBdlb: '14', strBdbh: '301', strGjzlx: '' }])
  const second = (name: string) => page().getAllByLabelText(name)[1]!.click()

  second('删除')
  await see('该用户没有删除权限')
  second('分享')
  await expect
    .poll(copied)
    .toMatch(new RegExp(`/doruz/aibjxq.aspx\\?webappper=webapp10021&id=${notes[1]!.id}&ygid=101&`))
  await tap('知道了')
  await tap('删除')
  await see('是否删除该条信息?')
  await tap('确定')
  await see('删除成功')
  expect(company.aiNotes).not.toContain(notes[0])
  // `say` holds a message for 1500 ms unless told otherwise, and what awaits it goes on only then.
  await pass(1500)
  await page().findAllByText('为您整理的购房需求')
  await tap('详情')
  const query = { strDbid: '10021', titlefx: '为您整理的购房需求', ygid: '101', strId: notes[1]!.id }
  await expect.poll(opened).toEqual(['znjlAibjXq', query])
  const frame = await page().findByTitle('Ai笔记')
  expect(frame.getAttribute('src')).toContain(`id=${notes[1]!.id}&ygid=101`)
  await tap('菜单')
  await expect.poll(copied).toBe(frame.getAttribute('src'))
})

test('whoever may not see notes is told so', async () => {
  await openApp({
    at: list,
    // `void` drops the new length that `push` returns.
    prepare: ({ companies: [{ rights }] }) =>
      void rights.push({ ygid: '101', mkmc: 'Ai笔记', qxmc: '查看', fw: '无' }),
  })
  await see('暂无权限')
})

test('an answer of the assistant is copied as it reads, and shared by its public page', async () => {
  const copied = clipboard()
  const isAsked = ({ aisjmc }: { aisjmc: string }) => aisjmc === '翠湖花园怎么样？优点 & 缺点'
  const { company, asked } = await openApp({
    at: `${folder}/AIlsjl_Ck/AIlsjl_Ck`,
    query: { strBdlb: '14', strBdbh: '301' },
    prepare({ companies: [{ aiAnswers }] }) {
      // Two fixed blanks and a tag put the copying to the test: the tag must go, and both blanks
      // must stay.
      aiAnswers.find(isAsked)!.nr = '<p>一&nbsp;&nbsp;<b>二</b></p>'
    },
  })
  await page().findAllByText('阿卜杜勒...')
  expect(visibleText()).toContain('豆包')
  await tap('翠湖花园怎么样？优点 & 缺点')
  await see('二')
  expect(opened()[1]).toMatchObject({ aisjmc: '翠湖花园怎么样？优点 & 缺点', mxmc: '豆包', ly: '0' })
  expect(asked('GetAilljlXqNrByDbidFv')).toMatchObject([
    { strDbid: '10021', strId: company.aiAnswers.find(isAsked)!.id },
  ])
  await tap('复制')
  await see('内容已复制,赶紧分享吧！')
  expect(copied()).toBe('一  二')
  // Opened with `ly` '0', the answer leaves this field of the page below at 0; with '1', as in the
  // last test, it becomes 1.
  expect(stack[0]!.fields.onloadsx).toBe(0)
  await tap('菜单')
  await expect.poll(copied).toMatch(/aijlxq_xcx\.html\?webappper=webapp10021&id=\d+&ygid=101&sjs=\d+&ly=xcx#/)
})

test('the chat stays where it was when an answer was opened from it, also without a connection', async () => {
  const query = { strDbid: '10021', strId: '1', aisjmc: '分析', mxmc: 'doubao', ly: '1' }
  await openApp({
    above: '/packageD/pages/Qtxx/WlListNbXq_Db/WlListNbXq_Db',
    at: `${folder}/AIlsjl_Xq/AIlsjl_Xq`,
    query,
    prepare: demo => demo.interrupt('GetAilljlXqNrByDbidFv', { drop: true }),
  })
  expect(stack[0]!.fields.onloadsx).toBe(1)
  await see('网络请求失败，请重试')
  // Only the first call is dropped, so the retry gets through. `modelName` turns `doubao` into the
  // name seen at the end.
  await tap('重试')
  await gone('网络请求失败，请重试')
  await see('豆包')
})
