/*
 * Checks that the page gives out the same address, built on the configured share host, when it is
 * shared, previewed or copied.
 */
import { expect, test, vi } from 'vitest'
import { settings } from '@/settings'
import { openApp, opened, pass, see, tap } from '@/testing/app'

const at = '/packageD/pages/Qrsz/MyWz/MyWz'
const address = `${settings.publicShareHost}/doruz/index.html?webappper=webapp10021&ygid=101`

test('the micro-site is shared by its address, and previewed under its name', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  await openApp({ at })
  // Its name arrives after the page has been drawn.
  await pass(100)
  // Direct sharing isn't possible here, so the page falls back to the clipboard, which is why
  // `writeText` is watched.
  await tap('分享给好友')
  await see('当前环境不支持直接分享，链接已复制到剪贴板，请打开微信手动分享给好友')
  expect(writeText).toHaveBeenLastCalledWith(address)
  await tap('知道了')
  await tap('预览微站')
  expect(opened()).toEqual(['webview', { url: address, title: '云杉房产经纪有限公司' }])
})

test('without a connection its address can still be copied', async () => {
  const writeText = vi.spyOn(navigator.clipboard, 'writeText').mockResolvedValue()
  // With this call cut off, copying still has to work, so the address can't depend on its answer.
  await openApp({ at, prepare: demo => demo.interrupt('GetMywebFvApp', { drop: true }) })
  await tap('复制微站链接')
  await see('链接已复制，快去微信分享吧！')
  expect(writeText).toHaveBeenLastCalledWith(address)
})
