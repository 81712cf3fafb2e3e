/*
 * Drives the topic pages through the whole app: a test opens an address, acts on visible texts and
 * labels, then checks the screen, the opened page or the calls that reached the demo service. The
 * same address serves two uses, which its query and the login tell apart: building a topic from
 * records, or looking at one that was received. Failures are set up with `demo.interrupt`, in
 * `prepare` where they must hit the first request.
 */
import { expect, test } from 'vitest'
import { globalData } from '@/globalData'
import { openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../../demo'

const at = '/packageC/pages/Znbd/ZnjlZtfx/ZnjlZtfx'
const record = { strJlid: '301', strBdid: '31', strBdmc: '房源' }
const create = '生成专属分享信息'

/** The form; its address names another employee than the one who is signed in. */
const openForm = (prepare?: (demo: Demo) => void) =>
  openApp({ at, query: { ...record, strDbid: '10021', strBmbh: '4', strYgbh: '102' }, prepare })

/**
 * Puts the topic straight into the demo's data, so it has to run in `prepare`, before the page
 * asks. Its id "7" is the `strFxid` that `openReceived` asks for.
 */
const publish = (demo: Demo, ids: string[]) =>
  demo.companies[0].topics.push({ id: '7', ids, bt: '周末看房', bz: '两套\r\n都在翠苑', ygid: '101' })
const openReceived = (prepare: (demo: Demo) => void) =>
  openApp({
    as: '',
    at,
    query: { strSffx: '1', strFxid: '7', strDbid: '10021', strBdid: '31', strYgbh: '101' },
    prepare,
  })

test('a topic is shared by who is signed in, with the records that are shown', async () => {
  const { asked } = await openForm()
  await see('翠湖花园 6幢 1202')
  await tap('添加信息')
  expect(opened()).toMatchObject(['ZnjlDSelect', { selectstrid: '301', strLy: '专题分享' }])
  await tap(/^双桥明月苑/)
  await tap('保存')
  await see(/^双桥明月苑/)
  await tap('删除图片1')
  await type('分享标题', ' ')
  await tap(create)
  await see('请输入信息分享的标题!')
  await type('分享标题', '周末看房')
  await tap(create)
  await see('选择分享方式')
  // Only 303 is left because the first record was deleted, and 101 is the signed-in user although
  // the address says 102.
  expect(asked('AddZtfxFv')).toMatchObject([{ strId: '303', strBt: '周末看房', strYgbh: '101' }])

  await tap('取消')
  await tap('删除图片1')
  await tap(create)
  await page().findAllByText('请选择要分享的信息!')
  // Still one call: a topic without records is stopped before it reaches the service.
  expect(asked('AddZtfxFv')).toHaveLength(1)
})

test('who has shared a topic goes back without a question', async () => {
  await openApp({ above: '/pages/my/my', at, query: record })
  await type('分享标题', '周末看房')
  await tap('返回')
  await see('内容还没有提交，是否离开?')
  await tap('取消')
  await tap(create)
  await see('选择分享方式')
  await tap('取消')
  await tap('返回')
  expect(opened()[0]).toBe('my')
})

test('whoever has put records together is asked before they are given up', async () => {
  await openApp({ above: '/pages/my/my', at, query: record })
  await tap('添加信息')
  await tap(/^双桥明月苑/)
  await tap('保存')
  await see(/^双桥明月苑/)
  await tap('返回')
  await see('内容还没有提交，是否离开?')
})

test('only a topic that was stored holds the next one back', async () => {
  const { asked, demo } = await openForm(demo => demo.interrupt('AddZtfxFv', { drop: true }))
  await tap(create)
  await see('网络请求失败，请检查网络!')
  // The lost request and this refusal store nothing, so neither may start the ten seconds of
  // waiting.
  demo.interrupt('AddZtfxFv', { refuse: { code: '0001' } })
  await tap(create)
  await see('专属分享生成失败: 生成失败')
  await tap(create)
  await see('选择分享方式')
  await tap('取消')
  await tap(create)
  await see('操作过于频繁，10秒后再试')
  // Lost, refused and stored make three calls; the tap that came too early added none.
  expect(asked('AddZtfxFv')).toHaveLength(3)
  await pass(10_000)
  await tap(create)
  await see('选择分享方式')
  expect(asked('AddZtfxFv')).toHaveLength(4)
})

test('nothing can be shared before the first record has arrived', async () => {
  await openForm(demo => demo.interrupt('GetZnjlZtfxByIdFv', { drop: true }))
  await see('网络请求失败，请重试')
  expect(page().queryByText(create)).toBeNull()
  await tap('重试')
  await see('翠湖花园 6幢 1202')
})

test('a link that would build a topic asks for a login', async () => {
  const { asked } = await openApp({ as: '', at, query: record })
  await see('登录信息已失效,请重新登录')
  expect(asked('GetZnjlZtfxByIdFv')).toEqual([])
})

test('who has no login sees every record of a topic, also those without a picture', async () => {
  await openReceived(demo => {
    publish(demo, ['304', '311'])
    demo.interrupt('GetZnjlZtfxXqByIdFv', { drop: true })
  })
  await see('网络请求失败，请重试')
  await tap('重试')
  await see('周末看房')
  await see(/^星民雅苑/)
  await tap(/^之江云筑/)
  expect(opened()).toMatchObject(['ZnjlDetailFx', { strJlid: '311', strDbid: '10021', strYgbh: '101' }])
})

test('a topic that has gone says so, and one in a preview of the chat app can only be looked at', async () => {
  globalData.appscene = 1154
  // Nothing is published here, so topic 7 can't be found.
  await openReceived(() => {})
  await see('信息不存在')
  await see('请点击右下方“前往小程序”按钮进行后续操作！')
  // `globalData` is shared by the tests of this file, so the value is put back.
  globalData.appscene = ''
})
