/*
 * Checks the list of follow-ups in two ways. Most tests open the page through `openList`, use it
 * as a user would, and compare the requests that reached the simulated service with what is on
 * screen. The last one calls `followUpRow` directly, without a page, to pin down how single fields
 * are turned into text.
 */
import { expect, test } from 'vitest'
import { EventBus } from '@/designs/company/EventBus'
import { goBack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import { exactTime } from '@/utils/dates'
import { type FollowUp, followUpRow } from './followUps'

type Prepare = NonNullable<Parameters<typeof openApp>[0]>['prepare']

/**
 * Waits for the count and for the loading sign to go, so the first request is complete when a test
 * begins. The returned `asked` reads the list's requests unless another operation is named.
 */
async function openList(as = '陈国栋', prepare?: Prepare) {
  const app = await openApp({ as, at: '/packageB/pages/Khxx/KhgjList/KhgjList', prepare })
  await see(/共\d+条记录/)
  await gone('加载中...')
  const asked = (operation = 'GetKygjListFv') => app.asked(operation)
  return { ...app, asked }
}

test('opens with all follow-ups, and sends the filters that were chosen', async () => {
  const { asked, company } = await openList()
  // Filters that aren't set are sent as empty strings and not left out; `toEqual` would notice a
  // missing or an extra one.
  const empty = { kssj: '', jssj: '', strbmbh: '', strygbh: '', gjfs: '', gjlx: '', lrfs: '', gjz: '' }
  expect(asked()[0]).toEqual({ lj: company.conn, ...empty, gjzlx: 'khmc', PageNo: '1', PageSize: '10' })

  await tap('跟进人')
  await tap('翠苑店')
  await tap('王敏')
  await tap('日期')
  await tap('跟进时间')
  await type('请选择开始日期', '2024-03-04')
  await tap('确定')
  await tap('更多')
  // Each chip fills a filter of its own: 微信 is sent as its text, 客户 as "6" and 移动端 as "1".
  for (const chip of ['移动端', '微信', '客户']) await tap(chip)
  await page().findByText('重置')
  await tap('客户名称')
  await tap('跟进内容')
  await type('请输入跟进内容', '房源')
  await tap('搜索')
  await gone('加载中...')
  // The panel shows names, but the request carries the numbers of department and employee.
  const { id, bmbh } = company.employees.find(({ ygxm }) => ygxm === '王敏')!
  expect(asked().at(-1)).toMatchObject({
    kssj: '2024-03-04',
    strbmbh: bmbh,
    strygbh: id,
    gjfs: '微信',
    gjlx: '6',
    lrfs: '1',
    gjz: '房源',
    gjzlx: 'gjnr',
  })

  await tap('更多')
  await tap('重置')
  await gone('加载中...')
  // Resetting this panel clears its three filters and leaves the keyword alone.
  expect(asked().at(-1)).toMatchObject({ gjfs: '', gjlx: '', lrfs: '', gjz: '房源' })
})

test('an edited follow-up is loaded again under the same filters', async () => {
  const { asked, company } = await openList()
  const [first] = company.followUps
  await tap('编辑')
  const { id: strid, bdlb: strBdlb, bdbh: strBdbh } = first!
  await expect.poll(opened).toEqual(['KhgjUpdate', { strid, strBdlb, strBdbh }])
  // Takes the part of the edit form, which sends this event after a save. The list loads again
  // when it is next shown, hence `goBack` afterwards.
  EventBus.$emit('refreshGjData', { onloadsx: 1, currentTab: '', gjfs: '面谈', gjnr: '另一条' })
  goBack()
  await expect.poll(asked).toHaveLength(2)
  // The same page and filters as at first; the texts in the event change nothing in the request.
  expect(asked()[1]).toEqual(asked()[0])
})

test('a follow-up is deleted after a question', async () => {
  const { company, asked } = await openList()
  const { id } = company.followUps[0]!
  await tap('删除')
  await see('是否删除跟进信息?')
  await tap('取消')
  // Cancelling the question must send nothing.
  expect(asked('AddOrUpdateGjxxFv')).toEqual([])
  await tap('删除')
  await tap('确定')
  await see('跟进删除成功')
  expect(company.followUps.some(one => one.id === id)).toBe(false)
  // Deleting uses the operation that also adds and edits, told apart by `Czlx` "3".
  expect(asked('AddOrUpdateGjxxFv')).toMatchObject([{ Czlx: '3', strGjid: id, strBdlb: '26', strBdbh: '' }])
  await pass(1000)
  await expect.poll(asked).toHaveLength(2)
})

test('what the service refuses or cannot do is said, and the list stays', async () => {
  const { demo, asked } = await openList('张磊')
  // This user lacks both rights. The first check is dropped and gives the network message; the
  // next one gets through and is refused.
  demo.interrupt('CheckMkczqxFv', { drop: true })
  await tap('编辑')
  await see('网络请求失败，请重试')
  await tap('编辑')
  await see('该用户没有修改跟进权限')
  await tap('删除')
  await see('该用户没有删除跟进权限')
  // Code 1000 lets the check of the right pass. It is needed twice, once for each deletion tried
  // below.
  demo.interrupt('CheckMkczqxFv', { refuse: { code: '1000' }, times: 2 })
  for (const [how, text] of [
    [{ refuse: { code: '0001' } }, '跟进删除失败'],
    [{ drop: true }, '网络请求失败，请重试'],
  ] as const) {
    demo.interrupt('AddOrUpdateGjxxFv', how)
    await tap('删除')
    await tap('确定')
    await see(text)
  }
  // None of the failures may load the list again.
  expect(asked()).toHaveLength(1)
})

const objects = ['6', '14', '18', '21']
/**
 * Keeps one follow-up for each kind of object, in the order of `objects`, so positions in the list
 * are known.
 */
const oneOfEach: Prepare = ({ companies: [company] }) =>
  (company.followUps = objects.map(bdlb => company.followUps.find(one => one.bdlb === bdlb)!))

test('the object’s name leads to its page', async () => {
  const { company } = await openList('陈国栋', oneOfEach)
  // Changed after the list was loaded, so a search has to fetch it again.
  company.followUps[2]!.bdbh = '902'
  await tap('搜索')
  await see('详情')
  // Four follow-ups give three links: the object of kind "21" has none.
  const links = [...document.querySelectorAll<HTMLElement>('.object-link')]
  const pages = links.map(link => {
    link.click()
    const page = opened()
    goBack()
    return page
  })
  const [customer, record] = company.followUps
  const form = company.forms[0]!
  const flags = { sfygj: '1', sfytx: '1' }
  expect(pages).toEqual([
    ['KhxxDetail', { strKyid: customer!.bdbh }],
    ['ZnjlDetail', { strJlid: record!.bdbh, strBdid: form.id, strBdmc: form.mkmc, ...flags }],
    ['QymlXq', { strId: '902' }],
  ])
})

test('review mode leaves reading and deleting', async () => {
  // The stored value is JSON, so the quotes belong to it.
  await openList('陈国栋', () => localStorage.setItem('IsShwzh', '"1"'))
  expect(page().queryByLabelText('编辑')).toBeNull()
  // `getAllBy…` throws when it finds nothing, so this and the next line are checks too.
  page().getAllByLabelText('删除')
  page().getAllByText('李建国')
  expect(document.querySelector('.object-link')).toBeNull()
})

test('a number for a text, and null for whatever else, take no list with them', async () => {
  const odd = { id: 1, gjnr: 20240304, gjrmc: null, gjbmmc: null, gjsj: null, gldxnr: null, tplist: '' }
  const value = [odd, { ...odd, id: 2, gjnr: '第二条' }]
  await openApp({
    as: '陈国栋',
    at: '/packageB/pages/Khxx/KhgjList/KhgjList',
    // Answers with a hand-made body. Both rows must appear, so a null or a number in one field
    // can't stop the rest.
    prepare: demo =>
      demo.interrupt('GetKygjListFv', { body: JSON.stringify({ returnModel: { code: 1000, value } }) }),
  })
  await see('第二条')
  await see('20240304')
})

/**
 * Without `calls`, a call's address stays in `gjnr` and `call` is undefined.
 */
const calls = { photo: '', calls: true }
// Each case gives the stored fields, the style and what must come out. A name of five characters
// stays, while six become four and three dots; a department of 14 characters becomes 12 and the
// dots. A duration of "75" reads 1分15秒, and a missing one 0秒. The small picture's address has
// "small/" before the file name.
test.each([
  [
    { gjrmc: '欧阳娜娜莉', gjbmmc: '一二三四五六七八九十一二三四' },
    {},
    { gjrmc: '欧阳娜娜莉', gjbmmc: '一二三四五六七八九十一二...' },
  ],
  [
    { gjrmc: '欧阳娜娜莉莎', gjsj: '2024-03-05T08:09:10.1' },
    { time: exactTime },
    { gjrmc: '欧阳娜娜...', gjsj: '2024-03-05 08:09:10' },
  ],
  [{ gjnr: 'born\r\nfree' }, {}, { gjnr: 'born\nfree' }],
  [{ gjfs: '隐号通话', gjnr: '/a.wav' }, {}, { gjnr: '/a.wav', call: undefined }],
  [
    { gjfs: '隐号通话', gjnr: 'https://x/a.wav', duration: '75' },
    calls,
    { call: { address: 'https://x/a.wav', length: '1分15秒' } },
  ],
  [{ gjfs: '隐号通话', gjnr: undefined }, calls, { call: { address: '', length: '0秒' } }],
  [
    { pxbh: '3', gjlx: 'undefined', tplist: '' },
    { pictures: true },
    { pinned: true, gjlx: '', pictures: [] },
  ],
  [
    { tplist: [{ tplj: 'http://x/pics/1.jpg' }] },
    { pictures: true },
    { pictures: [{ small: 'http://x/pics/small/1.jpg', full: 'http://x/pics/1.jpg' }] },
  ],
])('shows %o as it should', (followUp, style, shown) => {
  expect(followUpRow(followUp as FollowUp, { photo: '', ...style })).toMatchObject(shown)
})
