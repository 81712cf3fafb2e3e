/*
 * Checks two ways of learning about new versions: the package offered on the login page, and new
 * code found when somebody returns to the app. The first set goes through `openLogin`, which
 * plants the newest version and the time of the last check before the app starts. The last test
 * replaces `fetch` and sends the event of a return itself.
 */
import { expect, test, vi } from 'vitest'
import { backCloses, relaunch } from '@/framework/pages'
import { watchForNewVersion } from '@/newVersion'
import { storage } from '@/phone/storage'
import { gone, openApp, page, pass, see, tap, visibleText } from '@/testing/app'
import { updateNotes } from './updateCheck'

type Newest = Awaited<ReturnType<typeof openApp>>['company']['newestVersion']

/**
 * `last` is the age of the previous check in milliseconds; without it none is stored.
 */
async function openLogin(newest: Partial<Newest>, last?: number) {
  const opened = await openApp({
    as: '',
    at: '/pages/login/login',
    prepare({ companies: [company] }) {
      Object.assign(company.newestVersion, newest)
      if (last !== undefined) storage.set('lastUpdateCheckTime', Date.now() - last)
    },
  })
  await see('提交')
  // Gives the check after the start its time. The clock moves along, so the stored check grows
  // older by these 2000 ms too.
  await pass(2000)
  return opened
}

const fourHours = 4 * 60 * 60 * 1000

// The installed version counts as 100 here. With `fourHours - 2100` the stored check is still 100
// ms short of four hours once `openLogin` has let 2000 ms pass.
test.each<[string, Partial<Newest>, number | undefined, boolean]>([
  ['newer', { versionNumer: '101' }, undefined, true],
  ['as new as the installed one', { versionNumer: 100 }, undefined, false],
  ['no number', { versionNumer: 'soon' }, undefined, false],
  ['newer, asked for less than four hours ago', { versionNumer: 101 }, fourHours - 2100, false],
  ['newer, asked for four hours ago', { versionNumer: 101 }, fourHours, true],
])('a version that is %s', async (_, newest, last, offered) => {
  await openLogin(newest, last)
  if (offered) await see('发现新版本')
  else {
    await pass(500)
    expect(page().queryByText('发现新版本')).toBeNull()
  }
})

test('a package is downloaded and handed over; a browser leaves the rest to its user', async () => {
  const { demo } = await openLogin({ versionNumer: 101 })
  await see('建议在WiFi环境下更新')
  expect(visibleText()).toContain('2. 跟进可以一次添加多张图片')
  // Only the first request gets the 404; the second reaches the real method, so the same dialog
  // has to allow another try.
  const fetched = vi
    .spyOn(demo.app, 'request')
    .mockImplementationOnce(async () => new Response('', { status: 404 }))
  await tap('立即更新')
  await see('下载失败，请重试')
  await tap('确定')
  await tap('立即更新')
  await see('请手动安装下载的APK文件')
  expect(fetched).toHaveBeenCalledTimes(2)
  await tap('确定')
  await tap('稍后再说')
  await gone('发现新版本')
})

test('a forced update can not be put off', async () => {
  await openLogin({ versionNumer: 101, isForceUpdate: true })
  await see('立即更新')
  expect(page().queryByText('稍后再说')).toBeNull()
})

test.each(['', 'http://elsewhere.example/app.apk', 'file:///app.apk'])(
  'a package is never fetched from "%s"',
  async downloadUrl => {
    await openLogin({ versionNumer: 101, downloadUrl })
    await see('更新配置错误')
    expect(page().queryByText('发现新版本')).toBeNull()
  },
)

// Text is split into lines and blank ones are dropped, a list stays as it is, and the default is a
// single note that keeps its line break.
test.each([
  ['更快\n \n更稳', ['更快', '更稳']],
  [
    ['a', 'b'],
    ['a', 'b'],
  ],
  [undefined, ['1. 修复已知问题\n2. 优化用户体验']],
])('the notes %j read %j', (description, notes) => expect(updateNotes(description)).toEqual(notes))

test('whoever comes back to an app with new code is asked once whether to restart, unless in the middle of something', async () => {
  await openApp({ as: '', at: '/pages/login/login' })
  watchForNewVersion()
  const question = '新版本已经准备好，是否重启应用？'
  const back = () => document.dispatchEvent(new Event('visibilitychange'))
  // The page fetched from now on names another script, which is how new code is noticed.
  vi.stubGlobal('fetch', async () => new Response('<script src="/assets/new.js"></script>'))
  // An open `backCloses` stands for being in the middle of something; `done` ends it, and the next
  // return may ask.
  const done = backCloses(() => {})
  back()
  await pass(100)
  expect(page().queryByText(question)).toBeNull()
  done()
  back()
  await see(question)
  await tap('取消')
  back()
  await pass(100)
  expect(page().queryByText(question)).toBeNull()
  relaunch('/pages/login/login')
})
