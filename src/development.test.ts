/*
 * Runs the helpers for development against the opened app: a test puts pages into the address or
 * `sessionStorage`, then reads the stack or the window's title. Address, storage and stack are
 * shared by the tests.
 */
import { afterEach, expect, test } from 'vitest'
import { nameOpenFile, reopenPages } from './development'
import { openPage, stack } from './framework/pages'
import { openApp, tap, type } from './testing/app'

const pages = () => stack.map(({ route, query }) => [route.title, { ...query }])

// `replaceState` fires no `hashchange`, which the listener added by `reopenPages` would answer
// with a reload.
afterEach(() => history.replaceState(0, '', '#'))

test('the page in the address opens above the home page once somebody has signed in', async () => {
  await openApp({ as: '', at: '/pages/login/login' })
  location.hash = '#/pages/Khxx/KhxxDetail/KhxxDetail?strKyid=201'
  // Without a token it only leaves a watcher on the top page, which opens the wanted pages after
  // the login.
  expect(reopenPages()).toBe(false)
  expect(pages()).toEqual([['登录', {}]])

  await type('请输入手机号码', '13800000001')
  await type('请输入密码', 'demo1234')
  await tap('提交')
  await expect.poll(pages).toEqual([
    ['首页', {}],
    ['客户详情', { strKyid: '201' }],
  ])
})

test('the pages that were open before an edit come first', async () => {
  await openApp()
  location.hash = '#/pages/my/my'
  const open = [
    ['pages/index/index'],
    ['pages/Khxx/KhxxList/KhxxList'],
    ['pages/Khxx/KhAdd/KhAdd', { a: '1' }],
  ]
  // The saved list wins over the address, so 'my' in the hash must not show up among the titles.
  sessionStorage.setItem('open pages', JSON.stringify(open))
  expect(reopenPages()).toBe(true)
  expect(pages().map(([title]) => title)).toEqual(['首页', '客户', '新建客户'])
})

test('the title of the window names the file of the open page', async () => {
  await openApp()
  const stop = nameOpenFile()
  // The title is set only after the page's view has loaded, hence the polling.
  await expect.poll(() => document.title).toBe('src/modules/shell/index.vue')
  openPage('/pages/Khxx/KhxxList/KhxxList')
  await expect.poll(() => document.title).toBe('src/modules/customers/KhxxList.vue')
  stop()
})
