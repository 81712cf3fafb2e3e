/*
 * Plays through the page that sets one tag on record 301, against the demo service, and compares
 * what is sent with what the company then holds. openTag puts the record's list and detail page
 * beneath the form, so a case can also see what a save does to the pages below. Besides plain
 * saves, the cases break the reading or the saving of the tag: what couldn't be read must not be
 * overwritten.
 */
import { expect, test } from 'vitest'
import { stack, userGoesBack } from '@/framework/pages'
import { openApp, opened, page, see, tap, type } from '@/testing/app'
import { today } from '@/utils/dates'
import type { Demo } from '../../../../demo'

async function openTag(strBqmc: string, prepare?: (demo: Demo) => void) {
  const app = await openApp({
    as: '陈国栋',
    above: [
      '/packageC/pages/Znbd/ZnjlList/ZnjlList?bdid=31&mkmc=房源',
      '/packageC/pages/Znbd/ZnjlDetail/ZnjlDetail?strJlid=301&strBdid=31&strBdmc=房源',
    ],
    at: '/packageC/pages/Znbd/biaoqian_set/biaoqian_set',
    query: { strJlid: '301', strBqmc, strBdlb: '14' },
    prepare,
  })
  return {
    ...app,
    // Finds a tag by its mark, so 满五唯一 is looked up as 满. Every call searches anew and shows the
    // state of that moment.
    holder: (tag: string) => app.company.tagHolders.find(one => one.jlid === '301' && one.tag === tag),
  }
}

test('a tag that the record carries keeps what isn’t changed', async () => {
  const { holder } = await openTag('满五唯一')
  // Taken out before the save, because the entry may be changed in place and would then be
  // compared with itself.
  const { bqrbh, bqjssj } = holder('满')!
  await see('李建华')
  await type('满五唯一描述', '业主下月回国')
  await tap('提交')
  await see('操作成功!')
  expect(holder('满')).toMatchObject({ bqrbh, bqjssj, bqms: '业主下月回国' })
  // The lowest page, the list, is marked to load again as well, not just the detail page directly
  // below.
  expect(stack[0]!.fields.onloadsx).toBe(1)
  await expect.poll(() => opened()[0]).toBe('ZnjlDetail')
  await see('业主下月回国')
})

test('a new tag belongs to its setter, without an end', async () => {
  const { asked, company } = await openTag('近地铁')
  await see('陈国栋')
  await tap('提交')
  await expect.poll(() => company.records[0]!.tags).toContain('铁')
  expect(asked('ZnbqByBdlbBdbhFv')).toMatchObject([{ strSfxrq: '0', strBqrbh: '103', strBqms: '' }])
})

test('a tag without an end and a reason isn’t given the service’s word for them', async () => {
  // 暂无 stands here where the service has nothing to tell. Sent back as it is, it would be stored
  // as if somebody had written it.
  const tag = { bqjssj: '暂无', bqms: '暂无', bqbmbh: '1', bqrbh: '102', bqrmc: '李建华' }
  const body = JSON.stringify({ returnModel: { code: '1000', value: [tag] } })
  const { asked } = await openTag('满五唯一', demo => demo.interrupt('ZnbqXqByBdlbBdbhFv', { body }))
  await see('李建华')
  await tap('提交')
  await see('操作成功!')
  // The missing end goes out as strSfxrq "0" with today's date, and the missing reason as an empty
  // text.
  expect(asked('ZnbqByBdlbBdbhFv')).toMatchObject([{ strSfxrq: '0', strBqjssj: today(), strBqms: '' }])
})

const lost = { drop: true } as const
const refused = (code: string, message = '') => ({ refuse: { code, message } })

// The first fault hits the reading of the tag, the second the request for the login's state. In
// the second row the bare 0001 can't be told from a lost login, so the user reads of the network
// and not of a refusal.
test.each([
  ['without a reply', lost, lost, '网络请求失败，请重试'],
  ['refused, and nobody knows whether the login counts', refused('0001'), lost, '网络请求失败，请重试'],
  ['refused for another reason', refused('9999', '系统繁忙'), {}, '系统繁忙'],
  ['refused without a word', refused('0003'), {}, '加载失败'],
])('a tag that can’t be read isn’t overwritten: %s', async (_, fault, state, text) => {
  const { demo } = await openTag('满五唯一', demo => {
    demo.interrupt('ZnbqXqByBdlbBdbhFv', fault)
    demo.interrupt('GetEditionAndSxMessageFv_V1', state)
  })
  await see(text)
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('李建华')

  // An interruption is spent on one request: this one refuses the first save, and the same form
  // can then be sent again.
  demo.interrupt('ZnbqByBdlbBdbhFv', { refuse: { code: '0001' } })
  await tap('提交')
  await see('操作失败!')
  await tap('提交')
  await see('操作成功!')
})

test('nor is one whose reader has to sign in first', async () => {
  const { holder } = await openTag('满五唯一', ({ companies: [company] }) => {
    // Without a session and with another password, the user has to type the login by hand before
    // the tag can be read.
    company.sessions.length = 0
    company.employees.find(({ ygxm }) => ygxm === '陈国栋')!.password = 'changed'
  })
  const { bqrbh, bqjssj, bqms } = holder('满')!
  await type('手机号码', '13800000003')
  await type('密码', 'changed')
  await tap('提交')
  await tap('重试')
  await see('李建华')
  await tap('提交')
  await see('操作成功!')
  expect(holder('满')).toMatchObject({ bqrbh, bqjssj, bqms })
})

test('a tag whose answer was lost shows up on the record', async () => {
  // The service carries out the save and just its answer is lost. The page reports a failure, yet
  // the record must show the tag after one new reading of its tags.
  const { asked } = await openTag('近地铁', demo => demo.interrupt('ZnbqByBdlbBdbhFv', { loseAnswer: true }))
  await tap('提交')
  await see('网络请求失败，请重试')
  userGoesBack()
  await expect.poll(() => page().getByLabelText('近地铁').getAttribute('aria-pressed')).toBe('true')
  expect(asked('GetZnjlBqxxIdFv')).toHaveLength(1)
})
