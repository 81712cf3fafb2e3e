/*
 * Checks list paging in two settings. The first tests open a customer list of the app, have
 * `app.demo` delay, drop or replace replies, and compare the rows drawn with the pages asked for.
 * The later ones mount a bare page through `openList`, which hands it options with known replies;
 * they must be set before `relaunch`, since the page's setup reads them.
 */
import { fireEvent } from '@testing-library/vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { relaunch } from '@/framework/pages'
import { routes } from '@/routes'
import { noReply } from '@/service/call'
import { gone, openApp, page, pass, see, tap, type, visibleText } from '@/testing/app'
import ListPage from './ListPage.vue'
import { byNextpage, type PagingOptions, useListPaging } from './listPaging'

const list = { at: '/pages/Khxx/KhxxList/KhxxList' }
const rows = () => document.querySelectorAll('.khxx').length

/** happy-dom has no layout, so the list's own measure says that its end was reached. */
const scrollToEnd = () => fireEvent.scroll(document.querySelector('.list-area')!)

let app: Awaited<ReturnType<typeof openApp>>
const asked = () => app.asked('GetKhxxListFv').map(({ PageNo }) => PageNo)

// Waits for the first page to arrive, so that a test's `interrupt` meets the request caused by the
// test itself.
beforeEach(async () => {
  app = await openApp({ ...list, as: '陈国栋' })
  await see(/共\d+条记录/)
  await gone('加载中...')
})

test('pages follow one another to the end, however often the end is reached meanwhile', async () => {
  expect(rows()).toBe(10)
  // The second scroll falls into the pause before page 2 is asked for; `loadingMore` is set by
  // then, so it asks nothing.
  await scrollToEnd()
  await scrollToEnd()
  await pass(1000)
  await expect.poll(rows).toBe(20)
  expect(asked()).toEqual(['1', '2'])
  while (!visibleText().includes('已经全部加载完毕')) {
    await scrollToEnd()
    await pass(1100)
  }
  expect(visibleText()).toContain(`共${rows()}条记录`)
})

test('a page that got lost is asked for again when the user wants it', async () => {
  app.demo.interrupt('GetKhxxListFv', { drop: true })
  await scrollToEnd()
  await pass(1100)
  await tap('加载失败，点击重试')
  // With rows on show a retry goes through `reachedEnd` and waits for the pause again. The lost
  // reply added no page, so the number is 1 + 1 = 2 once more.
  await pass(1100)
  await expect.poll(rows).toBe(20)
  await gone('加载失败，点击重试')
  expect(asked()).toEqual(['1', '2', '2'])
})

test('an overtaken reply does not mix its rows into a later filter', async () => {
  app.demo.interrupt('GetKhxxListFv', { delay: 500 })
  await tap('公私客')
  await tap('私客')
  await tap('公私客')
  await tap('公客')
  await gone('加载中...')
  // Outlasts the 500 ms of the held reply, which then belongs to an older question than `latest`
  // and is dropped.
  await pass(600)
  expect(visibleText()).not.toContain('私客(')
  expect(rows()).toBeGreaterThan(0)
})

test.each([
  ['refused', { refuse: { code: '1001' } }, '暂无权限'],
  ['empty', { refuse: { code: '0001' } }, '暂无数据'],
  ['offline', { drop: true }, '网络请求失败，请重试'],
  ['unreadable', { body: '<html>502</html>' }, '网络请求失败，请重试'],
] as const)('%s: the list says so and lowers its loading layer', async (_, how, text) => {
  app.demo.interrupt('GetKhxxListFv', how)
  await tap('搜索')
  await see(text)
  await gone('加载中...')
  expect(!!page().queryByText('重试')).toBe(text === '网络请求失败，请重试')
})

// Page 2 is asked for with the copy of the filters made for page 1, so its gjz is still empty.
test('further pages belong to the first: what is typed counts from the next search on', async () => {
  await type('关键字', '张')
  app.demo.interrupt('GetKhxxListFv', { refuse: { code: '0001' } })
  const total = /共\d+条记录/.exec(visibleText())![0]
  await scrollToEnd()
  await pass(1100)
  expect(app.asked('GetKhxxListFv').map(({ PageNo, gjz }) => [PageNo, gjz])).toEqual([
    ['1', ''],
    ['2', ''],
  ])
  // It found nothing, and so knows no total.
  expect(visibleText()).toContain(total)
  await tap('搜索')
  await expect.poll(() => app.asked('GetKhxxListFv').at(-1)).toMatchObject({ PageNo: '1', gjz: '张' })
})

/**
 * Without a `count` the default `hasNext` compares NaN with 10, so the list ends after this reply.
 */
const reply = (value: string[], more = {}) => ({ code: '1000', message: '', value, ...more })

type Options = PagingOptions<string, string, object, object>
let options: Options
let reset: () => void

/** A page with a list of its own; a row is drawn as the length of a text and the text. */
const listPage = defineComponent(() => {
  const list = useListPaging(options)
  reset = list.reset
  reset()
  const row = ({ row }: { row: string }) => h('p', `${row.length}${row}`)
  return () => h(ListPage<string>, { list }, { row })
})

function openList(given: Options) {
  const path = 'packageF/pages/FangChan/KssjList/KssjList'
  routes.get(path)!.view = async () => ({ default: listPage })
  options = given
  relaunch(path)
}

test('a list can go by the service’s word, and by pages of any size', async () => {
  const replies = [
    reply(['甲', '乙'], { nextpage: 1 }),
    // The service took out what the user may not see.
    reply([], { nextpage: '1' }),
    reply(['丙'], { nextpage: '0' }),
  ]
  openList({
    load: async (_, pageNo) => replies[pageNo - 1]!,
    prepareRow: (word, position) => `${position}${word}`,
    hasNext: byNextpage,
    pause: 0,
  })
  await see('21乙')
  // The first round brings the page without rows. It still counts in `pages`, so the second round
  // asks for page 3. 丙 gets position 2, as only two rows came before, and 2丙 is drawn behind its
  // length 2.
  for (let time = 0; time < 2; time++) {
    await scrollToEnd()
    await pass(10)
  }
  await see('22丙')
})

// 乙 throws in `prepareRow`. 丙 becomes null, which passes there and fails only when its `length` is
// read for drawing.
test('a row that can’t be made ready or drawn is the only one missing', async () => {
  openList({
    load: async () => reply(['甲', '乙', '丙', '丁']),
    prepareRow(word) {
      if (word === '乙') throw new Error('no row')
      return word === '丙' ? (null as unknown as string) : word
    },
  })
  await see('1丁')
  expect(visibleText()).toContain('1甲1丁')
})

test('the first page waits for what its filters need, and says when that fails', async () => {
  const filters = { kind: '' }
  const asked: unknown[] = []
  let refused = true
  openList({
    filters,
    async ready() {
      if (refused) return { code: noReply, message: '网络请求失败，请重试' }
      filters.kind = '甲'
    },
    async load(filters) {
      asked.push(filters)
      return reply(['乙'])
    },
  })
  await see('网络请求失败，请重试')
  refused = false
  // Nothing has been answered yet, so `retry` reloads the whole page. `ready` then sets the kind
  // before the filters are copied, and `load` never sees the empty one.
  await tap('重试')
  await see('1乙')
  expect(asked).toEqual([{ kind: '甲' }])
})

test('the end of a list that comes whole says nothing', async () => {
  // A count of 10 would promise another page by the default rule, but `whole` rules that out.
  const load = vi.fn(async () => reply(['甲'], { count: 10 }))
  openList({ load, whole: true, pause: 0 })
  await see('1甲')
  await scrollToEnd()
  await pass(10)
  expect(visibleText()).not.toContain('已经全部加载完毕')
  expect(load).toHaveBeenCalledOnce()
})

test('nothing is asked for a page that has gone', async () => {
  const load = vi.fn(async () => reply(['甲']))
  openList({ load })
  await see('1甲')
  relaunch('/pages/my/my')
  await see('退出登录')
  // Unmounting made `latest` NaN, and NaN differs even from itself, so `ask` returns before
  // `load`.
  reset()
  await pass(10)
  expect(load).toHaveBeenCalledOnce()
})
