/*
 * Works the pages for a record's pictures, floor plans, videos and attachments as a user would,
 * and compares the screen with what the demo company has stored. `demo.interrupt` makes an
 * operation fail, be refused or answer late, so that the tests can look at half-finished work.
 * What a page leaves for the one beneath it is read with `toldBelow`: 5 after changes to pictures
 * and floor plans, 6 to attachments, 7 to videos. It must be read before that page is shown again.
 */
import { fireEvent, within } from '@testing-library/vue'
import { readFileSync } from 'node:fs'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { stack, userGoesBack } from '@/framework/pages'
import { choose, gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../../demo'

const record = { strBdlb: '14', strBdbh: '301', strBdid: '31', strBdmc: '房源' }

interface Opening {
  as?: string
  query?: Record<string, string>
  prepare?: (demo: Demo) => void
}

/**
 * A given `query` replaces `record` as a whole, so a test that changes one field has to spread
 * `record` itself. The customer list lies beneath, so there is a page to go back to and to be told
 * of changes.
 */
const open = (name: string, { query = record, ...more }: Opening = {}) =>
  openApp({
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: `/packageC/pages/Znbd/${name}/${name}`,
    query,
    ...more,
  })

/**
 * The name is also the content, so pictures with different names differ in their bytes too.
 */
const picture = (name: string) => new File([name], `${name}.png`, { type: 'image/png' })
/**
 * The pattern covers the whole name: "图片1" counts, while "添加图片" and "删除图片1" don't.
 */
const tiles = (kind = '图片') => page().queryAllByRole('button', { name: new RegExp(`^${kind}\\d+$`) }).length
/** What the page below is told, as long as nobody goes back to it. */
const toldBelow = (depth = 2) => stack.at(-depth)!.fields.onloadsx

beforeEach(() => {
  // There is nothing to hear or see in a test.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockResolvedValue()
})

test('pictures are filed under the theme they were picked for, and one that failed can be sent again', async () => {
  const { company, demo } = await open('ZnjlTp')
  const filed = () => company.objectPictures.filter(({ bdbh, tpmc }) => bdbh === '301' && tpmc === '厨房')
  const before = filed().length
  await expect.poll(tiles).toBe(7)
  await tap('添加图片')
  await tap('取消')
  await tap('添加图片')
  await tap(/^厨房$/)
  await choose(picture('a'), picture('b'), picture('c'))
  await see(/以下图片为上传前的展示图/)
  await tap('删除图片1')

  // Two of the three picked pictures are left. `after: 1` lets the first through and refuses the
  // second, which gives one more filed picture, and the page below is told of it already.
  demo.interrupt('AddImageForAndroidFv', { after: 1, refuse: { code: '0003', message: '图片已损坏' } })
  await tap('提交')
  await see('图片已损坏')
  await see('未上传')
  expect(filed()).toHaveLength(before + 1)
  expect(toldBelow()).toBe(5)

  // Just the refused picture is sent again, hence "1 张" in the notice. With both stored, the 7
  // tiles become 9.
  await tap('提交')
  await see('上传完成，成功上传 1 张图片')
  expect(filed()).toHaveLength(before + 2)
  await expect.poll(tiles).toBe(9)
})

test('only what has arrived is counted, and themes that took their time still lead to the pictures', async () => {
  const { demo } = await open('ZnjlTp', { prepare: demo => demo.interrupt('GetTpztByIdFv', { delay: 100 }) })
  // A browser opens its file chooser only shortly after a tap. Without activation, as when the
  // themes took too long, the page has to ask for another tap on "从相册选择". The property is put back
  // afterwards because `navigator` is shared by the tests.
  Object.assign(navigator, { userActivation: { isActive: false } })
  onTestFinished(() => Object.assign(navigator, { userActivation: undefined }))
  await tap('添加图片')
  await see('选择图片主题')
  await tap(/^厨房$/)
  await see('选择文件')
  await tap('从相册选择')
  await choose(picture('a'), picture('b'))
  // One of the two pictures is lost and the other comes late, so the count has to say 1/2;
  // counting attempts would give 2/2.
  demo.interrupt('AddImageForAndroidFv', { drop: true })
  demo.interrupt('AddImageForAndroidFv', { delay: 300 })
  await tap('提交')
  await see('已上传 1/2 张图片')
})

test('a customer’s pictures have themes of their own, and the way back drops what was only picked', async () => {
  const { company } = await open('ZnjlTp', { query: { strBdlb: '6', strBdbh: '201', strBdid: '' } })
  await expect.poll(tiles).toBe(3)
  await tap('添加图片')
  await tap('证件')
  await choose(picture('a'))
  await see('提交')
  // The first step back gives up the picked picture and stays on the page: the 3 stored tiles
  // return and nothing was uploaded.
  userGoesBack()
  await expect.poll(tiles).toBe(3)
  expect(opened()[0]).toBe('ZnjlTp')
  expect(company.uploads).toHaveLength(0)
})

test('who leaves while pictures are sent finds them on the page below', async () => {
  const { demo, company, asked } = await open('ZnjlTp', { query: { ...record, strBdbh: '303' } })
  await tap('添加图片')
  await choose(picture('a'))
  demo.interrupt('AddImageForAndroidFv', { delay: 300 })
  await tap('提交')
  userGoesBack()
  expect(opened()[0]).toBe('KhxxList')
  // Counted after leaving and while the upload still runs, so the one further load shows that the
  // list is refreshed when the picture has arrived.
  const loads = asked('GetKhxxListFv').length
  await expect.poll(() => asked('GetKhxxListFv').length).toBe(loads + 1)
  expect(company.uploads).toHaveLength(1)
})

// Pictures ask for their themes at once; for videos a theme is chosen first and then the limit is
// asked, hence the additional tap.
test.each([
  ['ZnjlTp', '添加图片', 'GetTpztByIdFv', []],
  ['ZnjlSp', '添加视频', 'SpLimitInfoFv', ['默认空']],
])('%s asks nothing more of who left before its service answered', async (name, add, operation, taps) => {
  const delay = (demo: Demo) => demo.interrupt(operation, { delay: 500 })
  await open(name, { prepare: delay })
  for (const one of [add, ...taps]) await tap(one)
  userGoesBack()
  // 600 ms outlast the delay of 500, so the answer has come by the time the test looks for a
  // dialog or a file input.
  await pass(600)
  expect(page().queryByRole('dialog')).toBeNull()
  expect(document.querySelector('body > input[type=file]')).toBeNull()
})

test('cover and theme of a stored picture change only when the service says so', async () => {
  const { company, demo } = await open('ZnjlTp')
  // These are the demo company's own objects, so later changes by the service can be read from
  // them.
  const [first, second] = company.objectPictures.filter(({ bdbh }) => bdbh === '301')
  const covers = await page().findAllByText('设置封面')
  await fireEvent.click(covers[1]!)
  await see('是否设置此图片为封面?')
  await tap('确定')
  await see('封面设置成功')
  // An object has one cover: marking the second picture takes the mark from the first.
  expect([first!.sffm, second!.sffm]).toEqual(['0', '1'])

  // The refusal meets one call. The first round therefore fails and the old theme must stay; the
  // second goes through.
  demo.interrupt('UpdateTpxxFv', { refuse: { code: '0001' } })
  for (const [text, theme] of [
    ['图片名称修改失败', '默认空'],
    ['图片名称修改成功', '卧室'],
  ] as const) {
    await tap('图片2的主题')
    await fireEvent.click(within(page().getByRole('dialog')).getByText('卧室'))
    await see(text)
    expect(page().getByLabelText('图片2的主题').textContent.trim()).toBe(theme)
  }
  expect([first!.tpmc, second!.tpmc]).toEqual(['客厅', '卧室'])
})

// Without a code nothing is interrupted and the deletion succeeds.
test.each([
  [{ code: '0002' }, '记录不存在，无法删除!'],
  [{ code: '0003' }, '删除失败!'],
  [undefined, '图片删除成功!'],
])('a deletion answered with %j: %s', async (refuse, text) => {
  const prepare = (demo: Demo) => refuse && demo.interrupt('DeleteWjxxFv', { refuse })
  await open('ZnjlTp', { prepare: demo => void prepare(demo) })
  await tap('删除图片2')
  await see('是否删除此图片?')
  await tap('确定')
  await see(text)
  // A refused deletion leaves all 7 tiles and tells the page below nothing; a successful one
  // leaves 6.
  expect(tiles()).toBe(refuse ? 7 : 6)
  expect(toldBelow()).toBe(refuse ? 0 : 5)
})

test('an empty album can be added to, by those who may; a lost one says so', async () => {
  await open('ZnjlTp', { query: { ...record, strBdbh: '302' } })
  await page().findByLabelText('添加图片')

  for (const name of ['ZnjlTp', 'ZnjlHxTp', 'ZnjlSp']) {
    await open(name, { as: '张磊', query: { ...record, strBdbh: '302' } })
    await see('暂无数据')
  }
  // Seeing pictures needs neither right: all 7 appear, without the means to add, delete or choose
  // a cover.
  await open('ZnjlTp', { as: '张磊' })
  await expect.poll(tiles).toBe(7)
  expect(page().queryByText(/设置封面/)).toBeNull()
  expect(page().queryByLabelText(/添加|删除/)).toBeNull()
  await open('ZnjlTp', {
    as: '张磊',
    // Adding and deleting are separate rights, so granting the upload brings back the one button
    // and not the other.
    prepare: ({ companies: [{ rights, employees }] }) =>
      void rights.push({ ygid: employees[3]!.id, mkmc: '图片', qxmc: '上传', fw: '全部' }),
  })
  await page().findByLabelText('添加图片')
  expect(page().queryByLabelText(/删除/)).toBeNull()

  await open('ZnjlTp', { prepare: demo => demo.interrupt('GetZnjlTpxxByIdFv_V1', { drop: true }) })
  await see('网络请求失败，请重试')
  await tap('重试')
  await expect.poll(tiles).toBe(7)
})

test('floor plans are stored with what was entered for each, once, and changed as they are', async () => {
  const { company, demo, asked } = await open('ZnjlHxTp')
  const plans = () => company.floorPlans.filter(({ bdbh }) => bdbh === '301')
  await tap('添加图片')
  await choose(picture('a'), picture('b'))
  const [name] = await page().findAllByPlaceholderText('请输入名称')
  await pass(100)
  await fireEvent.update(name!, '两室')
  await fireEvent.update(page().getAllByLabelText('室')[0]!, '2')
  // The first plan is stored before the second is dropped. The next submission must send just the
  // second, or "两室" would be there twice.
  demo.interrupt('AddImageForAndroidHxtFv', { after: 1, drop: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await pass(100)
  // One plan is still unsent, so going back asks first; "取消" keeps the page and what was entered.
  userGoesBack()
  await see(/还没有提交/)
  await fireEvent.click(within(page().getByRole('dialog')).getByText('取消'))
  await tap('提交')
  await gone('取消')
  expect(plans().map(({ tpmc, js, cx }) => [tpmc, js, cx])).toEqual([
    ['三室两厅南北通透', '3', '南'],
    ['默认空', '3', '南'],
    ['', '', ''],
    ['两室', '2', ''],
    ['', '', ''],
  ])
  expect(toldBelow()).toBe(5)

  // Untouched, the cover mark goes back as it came.
  await tap('编辑户型图')
  await type('面积', '130㎡')
  await tap('提交')
  await see('图片修改成功')
  // Only the area was typed, yet the request carries the other fields too, as they were loaded.
  expect(asked('UpdateHxTpxxFv')[0]).toMatchObject({ strMj: '130㎡', strSffm: '2', strCx: '南', strJs: '3' })
  await gone('请输入面积')
  await fireEvent.click((await page().findAllByText('编辑户型图'))[1]!)
  const cover = page().getByLabelText('设为封面')
  expect(cover).toHaveProperty('checked', false)
  await fireEvent.click(cover)
  await tap('提交')
  // Once the box has been switched, "1" is sent in place of the loaded mark.
  await expect.poll(() => asked('UpdateHxTpxxFv')[1]).toMatchObject({ strSffm: '1' })
})

test('attachments that were refused stay with their texts until they are stored', async () => {
  const { company, demo } = await openApp({
    // The first request for the kinds of attachment fails, so "房产证" can be picked only after a
    // retry, which must not lose the file or its name.
    prepare: demo => demo.interrupt('GetWycsByCsmcBdlbFv', { drop: true }),
    above: [
      '/pages/Khxx/KhxxList/KhxxList',
      '/packageC/pages/Znbd/ZnjlDetail/ZnjlDetail?strJlid=301&strBdid=31',
    ],
    at: '/packageC/pages/Znbd/ZnjlFj/ZnjlFj',
    query: record,
  })
  await tap('新增')
  await tap('添加图片')
  await choose(picture('a'))
  await type('名称', '产证')
  await tap('加载失败，点击重试')
  await tap('房产证')
  demo.interrupt('AddFileForAndroidFv_V1', { refuse: { code: '0003', message: '文件服务器已满' } })
  await tap('上传文件')
  await see('文件服务器已满')
  expect(company.attachments.some(({ wjmc }) => wjmc === '产证')).toBe(false)
  // Nothing is entered again: file, name and kind have outlived the refusal.
  await tap('上传文件')
  await see('附件上传完毕!')
  expect(company.attachments[0]).toMatchObject({ wjmc: '产证', wjlx: '房产证', bdbh: '301' })
  // While the page for adding is on top, the record is third in the stack, beneath the list.
  expect(toldBelow(3)).toBe(6)
  // The list is loaded again.
  await see('产证')
  expect(opened()[0]).toBe('ZnjlFj')
})

test('a file opens by its kind; a deleted one goes, and the record below hears of it', async () => {
  const { company } = await open('ZnjlFj')
  await tap('视频1')
  const video = await page().findByRole('dialog', { name: '视频' })
  // `src` gives the resolved address, in which 看 may stand as %E7%9C%8B; either spelling passes.
  expect(video.querySelector('video')!.src).toMatch(/filehost\/uploads\/files\/看房视频\.mp4$|%E7%9C%8B/)
  // Going back closes the player and leaves the list open, so the video can be tapped again.
  userGoesBack()
  await expect.poll(() => page().queryByRole('dialog')).toBeNull()
  await tap('视频1')
  await fireEvent(page().getByRole('dialog').querySelector('video')!, new Event('error'))
  await see('视频播放失败，请重试')

  await tap('音频1')
  // The picture's name tells the state: `videologoBf` is there while the sound plays and goes with
  // the second tap.
  await expect.poll(() => page().getByLabelText('音频1').innerHTML).toContain('videologoBf')
  await tap('音频1')
  await expect.poll(() => page().getByLabelText('音频1').innerHTML).not.toContain('videologoBf')

  const { length } = company.attachments
  await tap('删除')
  await tap('确定')
  await see('删除附件成功')
  expect(company.attachments).toHaveLength(length - 1)
  expect(toldBelow()).toBe(6)
})

test('a video that failed can be sent again, and nothing is picked when the company may store no more', async () => {
  const { company, demo, asked } = await open('ZnjlSp')
  // One that the record hasn't got yet.
  const content = [readFileSync('demo/room.mp4'), 'end']
  const video = new File(content, 'room.mp4', { type: 'video/mp4' })
  demo.interrupt('AddVideoForAndroidFv', { drop: true })
  await tap('添加视频')
  await tap('小区')
  await choose(video)
  await see('未上传的视频')
  await tap('重新上传')
  await gone('未上传的视频')
  expect(toldBelow()).toBe(7)
  expect(company.videos.at(-1)).toMatchObject({ bdbh: '301', splx: '小区', blz3: '0' })
  expect(asked('AddVideoForAndroidFv')[0]).toMatchObject({ strIsPortrait: '0', strOrientation: '-90' })

  // The limit is checked after the theme is chosen and before a file is asked for, so no file
  // input may appear.
  company.videoLimit = 0
  await tap('添加视频')
  await tap('室内')
  await see('公司的视频数量已达上限')
  expect(document.querySelector('body > input[type=file]')).toBeNull()
})
