/*
 * Checks how processes are turned into rows and what can be done with them. The first tests call
 * `coloured` and `processRow` on literal texts. The others open a page through `open`, which puts
 * the list of one object beneath it, and compare the recorded requests and the company's data with
 * what is on screen.
 */
import { within } from '@testing-library/vue'
import { expect, test } from 'vitest'
import { stack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, visibleText } from '@/testing/app'
import type { Demo } from '../../../demo'
import type { Company } from '../../../demo/company'
import { day } from '../../../demo/dates'
import { coloured, type Process, processRow } from './processes'

/**
 * The same object as that of the page which `open` puts beneath.
 */
const record = { strBdlb: '14', strBdbh: '301' }

interface Opening {
  as?: string
  query?: object
  prepare?(company: Company, demo: Demo): void
}

const open = (name: string, { as = '王敏', query = {}, prepare }: Opening = {}) =>
  openApp({
    as,
    above: '/packageD/pages/Cwxx/LcjdSubList/LcjdSubList?strBdlb=14&strBdbh=301',
    at: `/packageD/pages/Cwxx/${name}/${name}`,
    query: { ...query },
    prepare: demo => prepare?.(demo.companies[0], demo),
  })

const firstCard = async () => within((await page().findAllByRole('article'))[0]!)

// Splitting at the tags leaves text at even places and tags at odd ones, so the word in `title` is
// passed over. Of two places in the text just the first is coloured.
test.each([
  ['贷款 进行中，已进行中', '进行中', /^贷款 <span[^>]*>进行中<\/span>，已进行中$/],
  ['<b title="进行中">进行中</b>', '进行中', /^<b title="进行中"><span[^>]*>进行中<\/span><\/b>$/],
  ['全部处理', '完结', /^全部处理$/],
  ['全部处理', undefined, /^全部处理$/],
  [undefined, '完结', /^$/],
])('%s with %s in colour', (text, word, html) => expect(coloured(text, word, 'red')).toMatch(html))

test('slots keep their names, counts and steps together', () => {
  // Names and counts pair up by position, and the comma at the end makes no further slot.
  // `strTwba2` comes without counts, so its slot has an empty one.
  const texts = { strTwba: 'a,b,', strTwbaC: '0,4', strTwbaid: '7', strTwba2: 'c' }
  const { slots, steps, moments } = processRow({ id: '1', bdlb: '', bdbh: '', ...texts } as Process)
  expect(slots).toMatchObject([
    { name: 'a', count: '0' },
    { name: 'b', count: '4' },
    { name: 'c', count: '' },
  ])
  expect(steps).toEqual([])
  expect(moments).toHaveLength(1)
})

test('what the service calls 暂无 is no state, slot or remark', () => {
  const none = '暂无'
  const process = { id: '1', bdlb: '6', bdbh: '1', gldxnr: none, strdqjd: none, strTwba: none, sfsh: none }
  const row = processRow({ ...process, gllclist: [{ id: '2', bz: none, wcsj: none, strTwba2: none }] })
  expect(row).toMatchObject({ progress: '', slots: [], steps: [{ bz: '', wcsj: '', slots: [] }] })
  // The first passes through `cleanText`, which turns a missing value into empty text; the second
  // is handed on as it is, without a value.
  expect([row.gldxnr, row.sfsh]).toEqual(['', undefined])
})

test('the list asks for everything first, then for what the user has to do', async () => {
  const { company, asked } = await open('LcjdList')
  await firstCard()
  const start = {
    ...{ strBmlx: '', strBmbh: '', strYgbh: '', strRqlx: '', strKssj: day(), strJssj: day(), strSfsh: '' },
    ...{ strZglczt: '', strBdlb: '', strBdbh: '', strGjz: '', strGjzlx: 'lcmc', PageNo: '1', PageSize: '10' },
  }
  // Compares the whole request, in which page number and size arrive as text.
  expect(asked('GetLcjdListFv')).toEqual([{ lj: company.conn, ...start }])

  await tap('更多')
  await see('企业名录与...')
  await tap('我的当前待办流程')
  await tap('房源项目记录')
  await tap('确定')
  const mine = { strBmlx: 'jbr', strBmbh: '4', strYgbh: '101', strBdlb: '2' }
  await expect.poll(() => asked('GetLcjdListFv').at(-1)).toMatchObject(mine)
  expect(page().getAllByRole('tab')[0]!.textContent).toBe('王敏')
  await tap('更多')
  await tap('重置')
  await expect.poll(() => asked('GetLcjdListFv').at(-1)).toMatchObject(start)
  expect(page().getAllByRole('tab')[0]!.textContent).toBe('员工')
})

test.each(['LcjdList', 'LcjdSubList'])('%s deletes a process and tells the service who does', async name => {
  const { company, asked } = await open(name, { query: name === 'LcjdList' ? {} : record })
  const [first] = company.processes
  const lists = () => asked(name === 'LcjdList' ? 'GetLcjdListFv' : 'GetLcjdListByBdlbBdbhFv').length
  ;(await firstCard()).getByText('删除').click()
  await see('是否删除该条信息?')
  const before = lists()
  // The tap on the button must not open the card around it as well.
  expect(opened()[0]).toBe(name)
  await tap('确定')
  await see('流程进度删除成功')
  expect(asked('CheckMkczqxFv')).toMatchObject([{ strMkmc: '流程进度', strQxmc: '删除', strYgbh: '101' }])
  expect(company.processes).not.toContain(first)
  await pass(1500)
  // The list is read again once, after the 1500 ms of `reloadsAfter`.
  await expect.poll(lists).toBe(before + 1)
})

test('a slot shows what lies in it and leaves the list where it is; an empty one belongs to its card', async () => {
  const { company, demo, asked } = await open('LcjdList')
  const [process] = company.processes
  const [step] = process!.steps
  const card = await firstCard()
  demo.interrupt('GetLcjdTwbaWjFv', { drop: true })
  card.getByText('合同扫描件').click()
  await see('网络请求失败，请重试')
  card.getByText('合同扫描件').click()
  await page().findByLabelText('音频3')
  expect(page().getAllByLabelText(/^(文件1|视频2|图片4)$/)).toHaveLength(3)
  // The second request, as the first one was dropped.
  expect(asked('GetLcjdTwbaWjFv')[1]).toMatchObject({
    strLcjlid: process!.id,
    strJdid: step!.id,
    strWjmc: '合同扫描件',
  })
  await tap('关闭')
  await gone('关闭')
  expect(opened()[0]).toBe('LcjdList')
  // This slot is empty, so the tap counts as one on the card and opens the process.
  card.getByText('身份证').click()
  await see('查看二手房交易流程')
  await tap(/签约现场/)
  await page().findByLabelText('图片4')
  expect(asked('GetLcjdXqTwbaTpFv')).toMatchObject([{ strLcid: step!.id, strTpmc: '签约现场' }])
})

test('without the right to see processes the list empties, that of one object just has none', async () => {
  const prepare = ({ rights }: Company) =>
    rights.push({ ygid: '101', mkmc: '流程进度', qxmc: '查看', fw: '无' })
  await open('LcjdList', { prepare })
  await see('暂无权限')
  await open('LcjdSubList', { query: record, prepare })
  await see('暂无数据')
})

test('a process is started once, also when the reply gets lost', async () => {
  const { company, demo, asked } = await open('LcjdAddList', {
    query: record,
    prepare: one => (one.processes = []),
  })
  const start = async () => {
    await tap('房源委托流程')
    await see('确认启动房源委托流程?')
    await tap('确定')
  }
  demo.interrupt('AddLcjdFv', { refuse: { code: '0001' } })
  await start()
  await see('流程房源委托流程启动失败！')
  // A refused start leaves the page beneath without a notice to reload.
  expect(stack.at(-2)!.fields.onloadsx).toBe(0)
  demo.interrupt('AddLcjdFv', { loseAnswer: true })
  await start()
  await see(/请先在列表中查看/)
  // After the lost reply this start leads to the list, where the process already is, and sends no
  // further request.
  await start()
  await pass(2500)
  await see('流程列表')
  await see(/实地核验：待处理/)
  expect(company.processes).toHaveLength(1)

  await tap('新增')
  await see('选择流程类型')
  await start()
  await see('流程房源委托流程启动成功！')
  await pass(500)
  await expect.poll(() => page().queryAllByText(/实地核验：待处理/)).toHaveLength(2)
  // Four starts, three requests: the refused one, the one whose reply was lost, and the one after
  // "新增", which is meant as a second process.
  expect(asked('AddLcjdFv')).toHaveLength(3)
})

test('only a company without schemes is sent to set some up', async () => {
  const { demo, company } = await open('LcjdAddList', {
    query: record,
    prepare: (_, demo) => demo.interrupt('GetLcjdLxListFv', { drop: true }),
  })
  await see('网络请求失败，请重试')
  expect(visibleText()).not.toContain('PC端')
  company.processSchemes = []
  // There are no schemes by now, but a refusal must show its own message instead of the advice to
  // set some up.
  demo.interrupt('GetLcjdLxListFv', { refuse: { code: '0003', message: '系统繁忙' } })
  await tap('重试')
  await see('系统繁忙')
  await open('LcjdAddList', { query: record, prepare: one => (one.processSchemes = []) })
  await see(/^当前无有效的流程可以启动/)
})
