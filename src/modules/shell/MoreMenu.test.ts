/*
 * Drives the menu page, where tiles are added and removed, against a demo service whose stored
 * tiles can be read and changed directly. A tap changes the marks on the page and sends a call;
 * `company.tiles` then tells what was saved, `asked` what was sent, and `demo.interrupt` delays,
 * refuses or loses an answer. An interrupt is set before the step whose call it is meant for,
 * since an earlier call of the same name would use it up.
 */
import { expect, test } from 'vitest'
import { goBack, stack } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { gone, openApp, page, pass, see, tap } from '@/testing/app'

const at = '/pages/MoreMenu/MoreMenu'
const open = (options: Parameters<typeof openApp>[0] = {}) =>
  openApp({ as: '陈国栋', at, above: '/pages/index/index', ...options })
const label = (name: string) => page().queryByRole('button', { name })

test('a form is added with its page, which home then opens; 完成 makes home load its tiles anew', async () => {
  const { company, asked } = await open()
  await tap('编辑')
  await tap('添加新房项目')
  await see('新房项目')
  await expect
    .poll(() => company.tiles.at(-1))
    .toMatchObject({
      mkmc: '新房项目',
      yjmkmc: '房产',
      blz4: '/packageC/pages/Znbd/ZnjlList/ZnjlList?mkmc=新房项目&bdid=32',
    })
  // Two buttons, because the tile now stands among the user's own as well as in the catalogue.
  await expect.poll(() => page().getAllByRole('button', { name: '移除新房项目' })).toHaveLength(2)

  await tap('完成')
  goBack()
  await tap('新房项目')
  expect(stack.at(-1)!.query).toEqual({ mkmc: '新房项目', bdid: '32' })
  expect(asked('AddOrDelXtmkpzFv')[0]!.ID).toBe('32')
})

test('home also shows a tile that is accepted only after its user has gone back there', async () => {
  const { demo } = await open()
  demo.interrupt('AddOrDelXtmkpzFv', { delay: 1000 })
  await tap('编辑')
  await tap('添加新房项目')
  await tap('完成')
  goBack()
  await pass(500)
  // Halfway through the delay of 1000 ms the tile is not accepted yet; it has to appear afterwards
  // without home being opened again.
  expect(label('新房项目')).toBeNull()
  await pass(500)
  await see('新房项目')
})

test('a tile is removed by the number it was saved under, from either list', async () => {
  const { company } = await open()
  const mine = () =>
    company.tiles.filter(tile => tile.ygbh === company.employees[2]!.id).map(tile => tile.mkmc)
  await tap('编辑')
  // The first is the own tile, the last that of the catalogue.
  await tap('移除客户')
  await expect.poll(() => label('添加客户')).toBeTruthy()
  await expect.poll(mine).not.toContain('客户')
  // The first match is the own tile, so the catalogue's button is picked and clicked directly.
  page().getAllByRole('button', { name: '移除通话' }).at(-1)!.click()
  await expect.poll(() => label('添加通话')).toBeTruthy()
  await expect.poll(mine).not.toContain('通话')
})

test.each([
  ['refused', { refuse: { code: '0001' } }],
  ['answered with an unknown code', { refuse: { code: '0009' } }],
  ['lost', { drop: true as const }],
])('a change that is %s takes its mark back and says so', async (_, how) => {
  const { demo } = await open()
  demo.interrupt('AddOrDelXtmkpzFv', how)
  await tap('编辑')
  await tap('添加面访')
  // The mark changes before the answer is there, which is why a failure has to take it back.
  expect(label('移除面访')).toBeTruthy()
  await see('操作失败,请重新操作')
  expect(label('添加面访')).toBeTruthy()
})

test('an accepted tile stays when the load after it is lost, and can then be removed', async () => {
  const { demo, company } = await open()
  const stored = () => company.tiles.filter(tile => tile.mkmc === '面访')
  await tap('编辑')
  // Set after the page was opened, so that it meets the load that follows the adding.
  demo.interrupt('GetAppMkpzByYgbhXcXFv_V1', { drop: true })
  await tap('添加面访')
  await see('网络请求失败，请重试')
  expect(page().getAllByRole('button', { name: '移除面访' })).toHaveLength(2)
  expect(stored()).toHaveLength(1)
  // The load was lost, so the number needed for removing can't have come from it.
  await tap('移除面访')
  await expect.poll(stored).toEqual([])
  await expect.poll(() => label('添加面访')).toBeTruthy()
})

/** 陈国栋 has eleven tiles of his own. */
const furtherTiles =
  (count: number) =>
  ({ companies: [company] }: Awaited<ReturnType<typeof openApp>>['demo']) => {
    const model = company.tiles.find(tile => tile.ygbh === company.employees[2]!.id)!
    for (let i = 0; i < count; i++) company.tiles.push({ ...model, id: company.newId() })
  }

test('twenty-three tiles can be added, however quickly', async () => {
  // 11 own tiles and 10 copies make 21: 面访 is the 22nd, 邮箱 the 23rd, and 考勤 is one too many. If 面访
  // counted both as loaded and as still being added, the sum would be 23 already and 邮箱 would be
  // refused.
  const { demo, company } = await open({ prepare: furtherTiles(10) })
  await tap('编辑')
  // The answer to the first comes while its tile is already among the loaded ones.
  demo.interrupt('GetAppMkpzXcXFv_V2', { delay: 1000 })
  await tap('添加面访')
  await expect.poll(() => company.tiles.at(-1)!.mkmc).toBe('面访')
  await tap('添加邮箱')
  await expect.poll(() => company.tiles.at(-1)!.mkmc).toBe('邮箱')
  await tap('添加考勤')
  await see('栎岚CRM：最多添加23个应用')
})

test('the twenty-fourth tile is refused without asking the service', async () => {
  // 11 and 12 make 23, so the very next tile is too many.
  const { asked } = await open({ prepare: furtherTiles(12) })
  await tap('编辑')
  await tap('添加面访')
  await see('栎岚CRM：最多添加23个应用')
  expect(label('添加面访')).toBeTruthy()
  expect(asked('AddOrDelXtmkpzFv')).toEqual([])
})

test('配置 is there only for those whose role allows it, and not while the app is under review', async () => {
  await open()
  await see('配置')
  await open({ as: '王敏' })
  // OA shows that the menu is drawn; before that, a missing 配置 would prove nothing.
  await see('OA')
  expect(page().queryByText('配置')).toBeNull()
  await open({ prepare: () => storage.set('IsShwzh', 1) })
  await see('OA')
  await pass(100)
  expect(page().queryByText('配置')).toBeNull()
})

test('without a connection the whole menu can be asked for again', async () => {
  const { asked } = await openApp({
    as: '陈国栋',
    at,
    // Each of the two calls is lost once, so a single 重试 has to repeat both.
    prepare(demo) {
      for (const operation of ['GetAppMkpzXcXFv_V2', 'GetCurrentJsFujiaFv'])
        demo.interrupt(operation, { drop: true })
    },
  })
  await tap('重试')
  await see('OA')
  await see('配置')
  await gone('加载中...')
  expect(asked('GetAppMkpzXcXFv_V2')).toHaveLength(2)
})
