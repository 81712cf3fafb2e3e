import { fireEvent } from '@testing-library/vue'
import { beforeEach, expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { relaunch } from '@/framework/pages'
import { routes } from '@/routes'
import { gone, openApp, page, pass, see, tap, visibleText } from '@/testing/app'
import ListPage from './ListPage.vue'
import { byNextpage, useListPaging } from './listPaging'

const list = { at: '/pages/Khxx/KhxxList/KhxxList' }
const rows = () => document.querySelectorAll('.khxx').length

/** happy-dom has no layout, so the list's own measure says that its end was reached. */
const scrollToEnd = () => fireEvent.scroll(document.querySelector('.list-area')!)

let app: Awaited<ReturnType<typeof openApp>>
const asked = () => app.asked('GetKhxxListFv').map(({ PageNo }) => PageNo)

beforeEach(async () => {
  app = await openApp({ ...list, as: '陈国栋' })
  await see(/共\d+条记录/)
  await gone('加载中...')
})

test('pages follow one another to the end, however often the end is reached meanwhile', async () => {
  expect(rows()).toBe(10)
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

test('a list can go by the service’s word, by a cursor, and by pages of any size', async () => {
  const path = 'packageF/pages/FangChan/KssjList/KssjList'
  const replies = [
    { code: '1000', message: '', value: ['甲', '乙'], nextpage: 1, cursor: 'b' },
    // The service took out what the user may not see.
    { code: '1000', message: '', value: [], nextpage: '1', cursor: 'c' },
    { code: '1000', message: '', value: ['丙'], nextpage: '0', cursor: 'd' },
  ]
  const cursors: unknown[] = []
  routes.get(path)!.view = async () => ({
    default: defineComponent(() => {
      const list = useListPaging<string, string, { cursor: string }>({
        async load(pageNo, before) {
          cursors.push(before?.cursor)
          return replies[pageNo - 1]!
        },
        prepareRow: (word, position) => `${position}${word}`,
        hasNext: byNextpage,
        pause: 0,
      })
      list.reset()
      return () => h(ListPage<string>, { list }, { row: ({ row }: { row: string }) => h('p', row) })
    }),
  })
  relaunch(path)
  await see('1乙')
  for (let time = 0; time < 2; time++) {
    await scrollToEnd()
    await pass(10)
  }
  await see('2丙')
  expect(cursors).toEqual([undefined, 'b', 'c'])
})
