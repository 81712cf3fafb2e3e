/*
 * Covers the pages that change the user's pictures and password and the company's name and
 * pictures. Pictures are chosen first and sent on 提交, one request each, so a submission can
 * succeed in part; the tests then count the recorded calls to see that a second 提交 repeats only
 * what failed. Success is read from the demo company's data, not just from the message. Clock
 * steps of 1500 ms or more cover the moment at which a page closes itself after success.
 */
import { expect, test } from 'vitest'
import { stack } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { Login_MiniProgrameAppFv } from '@/service/login'
import { endSession } from '@/service/session'
import { choose, openApp, page, pass, see, tap, type } from '@/testing/app'

const photo = (name: string) => new File(['picture'], name, { type: 'image/png' })
const onTop = () => stack.at(-1)!.route.path.split('/').at(-1)

const myInfo = () => openApp({ at: '/packageD/pages/Qtxx/myInfo/myInfo', above: '/pages/my/my' })
const xgmm = () => openApp({ at: '/packageD/pages/Qtxx/xgmm/xgmm', above: '/pages/my/my' })

/**
 * Only chooses the picture; nothing is sent until the test taps 提交.
 */
async function replace(name: string) {
  await tap(`修改${name}`)
  await choose(photo(`${name}.png`))
  await pass(0)
}

test('the page goes back when the service has every picture, and sends again only what is missing', async () => {
  const { demo, company, asked } = await myInfo()
  // `after: 1` lets the first upload pass and refuses the second, so the photo is stored and the
  // code is not.
  demo.interrupt('ModifyYgxxFv', { after: 1, refuse: { code: '0001' } })
  await replace('头像')
  await replace('我的微信二维码')
  await tap('提交')
  await see('我的微信二维码上传失败')
  await pass(3000)
  expect(onTop()).toBe('myInfo')

  await tap('提交')
  await see('图片上传进度100%')
  await pass(1500)
  expect(onTop()).toBe('my')
  const sent = asked('ModifyYgxxFv').map(({ strTplx }) => strTplx)
  // 0 is the photo, 2 the code: both on the first 提交, then the refused code alone on the second.
  expect(sent).toEqual(['0', '2', '2'])
  expect(storage.get('dlzstp')).toBe(company.employees[0]!.zstp)
})

test('a photo that arrives late is not taken for that of the next user', async () => {
  const { demo } = await myInfo()
  demo.interrupt('ModifyYgxxFv', { delay: 5000 })
  await replace('头像')
  await tap('提交')
  await pass(0)
  // The user changes while the upload is still under way. Its answer carries the former user's
  // path, which must not overwrite `dlzstp` of the new one.
  endSession()
  await Login_MiniProgrameAppFv('13800000002', 'demo1234')
  const own = storage.get('dlzstp')
  await pass(5000)
  await see('图片上传进度100%')
  expect(storage.get('dlzstp')).toBe(own)
})

test('the home page shows a new photo at once', async () => {
  const { company } = await openApp({ at: '/pages/index/index' })
  await see('翠苑店')
  await tap('我的')
  await tap('修改信息')
  await replace('头像')
  await tap('提交')
  await see('图片上传进度100%')
  await pass(2000)
  await tap('返回')
  // The card is found by the branch name on it, and `toContain` is used because `src` is a full
  // address while `zstp` is only the path.
  const card = (await page().findByText('翠苑店')).closest('button')!
  expect(card.querySelector('img')!.src).toContain(company.employees[0]!.zstp)
})

test('a choice that was closed changes nothing, and without a change 提交 only goes back', async () => {
  const { asked } = await myInfo()
  await tap('修改头像')
  // Without a file this stands for closing the picker, which must not count as a change.
  await choose()
  await tap('提交')
  await pass(0)
  expect(onTop()).toBe('my')
  expect(asked('ModifyYgxxFv')).toEqual([])
})

test('whoever goes back is asked as long as something is not stored, and only then', async () => {
  const unsent = '内容还没有提交，是否离开?'
  await myInfo()
  await replace('头像')
  await tap('返回')
  await see(unsent)

  const { company } = await openApp({
    as: '陈国栋',
    at: '/pages/ModifySettings/ModifySettings',
    above: '/pages/MoreMenu/MoreMenu',
  })
  await type('请输入小程序名称', '云杉之家')
  await replace('小程序图标')
  await tap('提交')
  await expect.poll(() => company.settings['小程序图标']).toMatch(/^\/uploads/)
  // Long enough for the page to have closed itself. It is still open, so 返回 is tapped by the user,
  // and as everything is stored no question may follow.
  await pass(3000)
  await tap('返回')
  expect(page().queryByText(unsent)).toBeNull()
  expect(onTop()).toBe('MoreMenu')
})

test('a new password is typed twice; the service says whether it is taken', async () => {
  const { demo, company, asked } = await xgmm()
  await type('请输入原密码', 'wrong')
  await type('请输入新密码', 'new-secret')
  // One character short, so the comparison fails on the phone and no request is made.
  await type('请确认新密码', 'new-secre')
  await tap('提交')
  await see('两次密码输入不一致！')
  expect(asked('ModifyYgMmFv')).toEqual([])

  await type('请确认新密码', 'new-secret')
  await tap('提交')
  await see('原密码不正确')
  await type('请输入原密码', 'demo1234')
  demo.interrupt('ModifyYgMmFv', { drop: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('密码修改成功')
  // Sent once more, the old password would be wrong.
  await tap('提交')
  await pass(1500)
  expect(onTop()).toBe('my')
  expect(company.employees[0]!.password).toBe('new-secret')
  // The wrong old password, the dropped request and the accepted one. Neither the mismatch at the
  // start nor the extra tap after the success was sent.
  expect(asked('ModifyYgMmFv')).toHaveLength(3)
})

test('the company gets its new name and pictures', async () => {
  const { demo, company, asked } = await openApp({ as: '陈国栋', at: '/pages/ModifySettings/ModifySettings' })
  await type('请输入小程序名称', '云杉之家')
  await replace('小程序图标')
  await replace('首页广告图2')
  demo.interrupt('AddGgwFileFv', { drop: true })
  await tap('提交')
  await see('小程序首页广告图2上传失败')
  expect(company.settings['小程序名称']).toBe('云杉之家')
  // The button is locked while a submission runs, and a tap before it is released would be lost.
  await expect
    .poll(() => page().getByRole<HTMLButtonElement>('button', { name: '提交' }).disabled)
    .toBe(false)
  await tap('提交')
  // Index 1 is 首页广告图2, as the slots count from zero.
  await expect.poll(() => company.faceSlots[1]!.ggtplj).toMatch(/^\/uploads\/pics\/\d+\.png$/)
  expect(company.settings['小程序图标']).toMatch(/^\/uploads\/pics\/\d+\.png$/)
  // The icon went through the first time, so the second 提交 sends only the banner that failed.
  expect(asked('UploadImageByCsmcFv')).toHaveLength(1)
})

// Two ways of saying that there are no pictures: a refusal, and a success whose value is a text
// instead of a list. Neither may keep the page from working.
test.each([
  ['nothing was found', { refuse: { code: '0001' } }],
  ['an empty text in the place of the list', { body: '{"returnModel":{"code":"1000","value":""}}' }],
])('a company without any pictures can still be given a name: %s', async (_, how) => {
  const { company } = await openApp({
    as: '陈国栋',
    at: '/pages/ModifySettings/ModifySettings',
    prepare: demo => demo.interrupt('GetGgwgllistXqFv', how),
  })
  await type('请输入小程序名称', '云杉之家')
  await tap('提交')
  await see('小程序名称修改成功')
  expect(company.settings['小程序名称']).toBe('云杉之家')
})

test('without the right to change the company, the user is told', async () => {
  const { demo } = await openApp({ as: '王敏', at: '/pages/ModifySettings/ModifySettings' })
  await type('请输入小程序名称', '云杉之家')
  await tap('提交')
  await see('该用户没有修改权限')
  await replace('首页广告图1')
  // The name is sent once more, and its refusal said first.
  demo.interrupt('AddGgwFileFv', { delay: 50 })
  await tap('提交')
  await see('该用户没有上传图片权限')
})
