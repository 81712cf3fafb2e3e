import { expect, test, vi } from 'vitest'
import { publicPage, shareAddress } from '@/designs/page/share'
import { openPage, stack } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { settings } from '@/settings'
import { openApp, page, pass, see, tap, visibleText } from '@/testing/app'

const frame = () => document.querySelector<HTMLIFrameElement>('.page:last-of-type iframe')

test.each([
  [{ ymly: 'znjldetail', jlid: '7', wzxqyxs: '1' }, 'znbd_zdtpxq.html', 'jlid'],
  [{ ymly: 'znjldetail', jlid: '7', wzxqyxs: '2' }, 'znbd_fyxq.html', 'jlid'],
  [{ ymly: 'znjldetail', jlid: '7', wzxqyxs: '4' }, 'znbd_fwbxq.aspx', 'jlid'],
  [{ ymly: 'znjldetail', jlid: '7', wzxqyxs: '5' }, 'znlist_csxq.aspx', 'id'],
  [{ ymly: 'znjldetail', jlid: '7', wzxqyxs: '6' }, 'znlist_czxq.aspx', 'id'],
  [{ ymly: 'znjldetail', jlid: '7', wzxqyxs: '3' }, 'znxq_xcx.html', 'jlid'],
  [{ ymly: 'znjldetail', jlid: '7' }, 'znxq_xcx.html', 'jlid'],
  [{ ymly: 'AIlsjlXq', strId: '7' }, 'aijlxq_xcx.html', 'id'],
  [{ ymly: 'ykgllist', strId: '7' }, 'ykxx_bdfx_xcx.html', 'fxid'],
  [{ ymly: 'aibjlist', strId: '7' }, 'aibjxq.aspx', 'id'],
])('a share card %o leads to %s', async (query, path, id) => {
  const address = shareAddress({ ...query, strDbid: '10021', ygid: 'a&b' })
  const number = /sjs=(\d+)/.exec(address)![1]
  expect(address).toBe(
    `${settings.shareWebHost}/doruz/${path}?webappper=webapp10021&${id}=7&ygid=a%26b&sjs=${number}&ly=xcx#wechat_redirect`,
  )
  const { demo } = await openApp({ as: '' })
  const shown = await demo.app.request(address)
  expect(shown.status).toBe(200)
})

test.each([
  ['of an unknown kind', { ymly: 'toString', strId: '7' }],
  ['that was cut off', { ymly: 'znjldetail', strDbid: '10021' }],
])('a share card %s says so', async (_, query) => {
  await openApp({ as: '', at: '/pages/fxpage/fxpage', query })
  await see('链接无效')
})

const address = 'https://site.example/a?name=张&b=50%25#top'
const title = '100% A&B #1'
test.each([
  ['as they are', { url: address, title }, address, title],
  [
    'encoded by their opener',
    { url: encodeURIComponent(address), title: encodeURIComponent(title) },
    address,
    title,
  ],
  [
    'of which only the address is encoded',
    { url: encodeURIComponent(address), title: '100%' },
    address,
    '100%',
  ],
  ['without a title', { url: address }, address, '微站预览'],
  ['of another scheme', { url: 'javascript:alert(1)', title }, undefined, title],
])('a web page opens with address and title %s', async (_, query, url, shown) => {
  await openApp({ as: '', at: '/pages/webview/webview', query })
  await see('复制链接')
  expect(stack.at(-1)!.bar.title).toBe(shown)
  expect(frame()?.getAttribute('src')).toBe(url)
  if (url) return
  await tap('复制链接')
  await see('链接无效')
})

test('a page is shared by its address, and the user learns how it went', async () => {
  await openApp()
  const copy = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValueOnce()
  copy.mockRejectedValueOnce(new Error('refused'))
  openPage('/pages/webview/webview', { url: publicPage('aibjlist', '7') })
  for (const outcome of ['链接已复制到剪贴板，请粘贴到微信中分享', '分享失败']) {
    await tap('菜单')
    await tap(/分享给好友/)
    await see(outcome)
  }
  expect(copy).toHaveBeenCalledWith(
    expect.stringMatching(/aibjxq\.aspx\?webappper=webapp10021&id=7&ygid=101&/),
  )
})

test('only the shown page itself can change the title', async () => {
  await openApp({ as: '', at: '/pages/webview/webview', query: { url: 'https://site.example/' } })
  await see('正在加载微站...')
  const tell = (source: Window | null, data: object) =>
    dispatchEvent(Object.assign(new Event('message'), { source, data }))
  tell(frame()!.contentWindow, { type: 'setTitle', title: '我的微站' })
  tell(window, { type: 'setTitle', title: '假的' })
  tell(frame()!.contentWindow, { type: 'pageLoaded' })
  await pass(0)
  expect(stack.at(-1)!.bar.title).toBe('我的微站')
  expect(page().queryByText('正在加载微站...')).toBeNull()
})

test('the about page tells the version and leads to the legal pages', async () => {
  await openApp({
    as: '',
    at: '/pages/about/about',
    prepare: () =>
      storage.set('app_version_info', { versionCode: 107, lastCheckTime: +new Date(2026, 2, 5, 9, 7) }),
  })
  await see('2026-03-05 09:07')
  await see('107')
  expect(visibleText()).not.toContain('版本名称')
  await tap('隐私政策')
  await see('是否要查看隐私政策？')
  await tap('确定')
  expect(stack.at(-1)!.query).toEqual({ url: `${location.origin}/fvcrmapp_ysxy.html`, title: '隐私政策' })
})
