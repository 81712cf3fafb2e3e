/*
 * Plays through the life of a visit in the whole app, against a demo company: planning, telling
 * how it went, editing, auditing and deleting. Each test opens a page with a chosen user and
 * object, acts by visible texts, then checks the requests sent and the visits stored. The number
 * in `Czlx` tells the kinds of change apart, all of which go through one operation. Rights depend
 * on the user that a test signs in, and failures are set on the demo just before the step that
 * meets them.
 */
import { expect, test } from 'vitest'
import { choose, gone, openApp, page, pass, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../demo'
import type { Company } from '../../../demo/company'
import { day } from '../../../demo/dates'

const customer = { strBdlb: '6', strBdbh: '201' }
/**
 * Forms opened for a record load the company's own fields; those opened for `customer` don't ask
 * for them.
 */
const record = { strBdlb: '14', strBdbh: '301', strBdmc: '房源', strBdid: '31' }

interface Opening {
  as?: string
  query?: object
  prepare?(company: Company, demo: Demo): void
}

/**
 * The list of all visits lives in another package than the other pages, hence the choice of path
 * by name.
 */
const open = (name: string, { as = '王敏', query = customer, prepare }: Opening = {}) =>
  openApp({
    as,
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: `${name === 'MfglList' ? '/packageB/pages/Khxx' : '/packageC/pages/Znbd'}/${name}/${name}`,
    query: { ...query },
    prepare: demo => prepare?.(demo.companies[0], demo),
  })

/** Leaves a single visit, changed for the test. */
const only =
  (change: Partial<Company['visits'][number]> = {}) =>
  (company: Company) => {
    // Planned for tomorrow at 09:15, which isn't one of the half hours on offer, and neither
    // visited nor audited. `change` is applied last and so wins over these.
    const planned = { yjdfsj: `${day(1)}T09:15:00`, sjdfsj: '', sfdf: '0', sfsh: '0', shrbh: '' }
    company.visits = [Object.assign(company.visits[0]!, planned, change)]
  }

/** The names of the company's own fields that a request sends, with their values. */
const own = (sent: Record<string, string>) => [sent.strMparameter0, sent.strMpdata0]

test('a visit to a record is planned, and later it is said how it went', async () => {
  const { company, asked } = await open('ZnjlMfList', {
    query: record,
    prepare: company => (company.visits = []),
  })
  await see('暂无数据')
  await tap('新增')
  await see('看房人数')
  await tap('提交')
  // Only the time is missing, as a new visit starts with today for its planned date.
  await see('请选择预计面访时间!')
  await tap('预计面访时间')
  await tap('09:30')
  await type('见面地点', '客户公司')
  await type('看房人数', '3')
  await type('客户身份证', '12345')
  await tap('提交')
  // A company's own field may stay empty, but what is entered has to be valid: 12345 stops the
  // request, and emptying the field lets it through.
  await see('客户身份证不正确')
  await type('客户身份证', '')
  await tap('提交')
  await see('操作成功')
  const [first] = asked('ModifyMfjlFv')
  // The exact number of fields guards against one being dropped or added unnoticed, which the
  // partial match below would let pass.
  expect(Object.keys(first!)).toHaveLength(23)
  expect(first).toMatchObject({
    ...{ Czlx: '1', strBdlb: '14', strBdbh: '301', strMfid: '', strSfdf: '0', strSfsh: '0' },
    ...{ strYjdfsj: `${day()} 09:30`, strSjdfsj: '', strDfdd: '客户公司', strBz: '' },
  })
  expect(own(first!)).toEqual(['看房人数', '3'])

  await tap('设置已面访')
  await see('看房人数')
  await tap('提交')
  // The date is asked for first, then the time; here both are required, unlike in the form that
  // plans a visit.
  await see('请选择实际面访日期!')
  await type('实际面访日期', day())
  await tap('提交')
  await see('请选择实际面访时间!')
  await tap('实际面访时间')
  await tap('10:00')
  await type('备注', '下周再谈')
  await tap('添加图片')
  await choose(new File(['a'], 'a.png', { type: 'image/png' }))
  await tap('提交')
  await see('操作成功')
  // Pictures of visits go under category "29", with the number that the visit got when it was
  // added.
  expect(asked('AddImageForAndroidFv_V2')).toMatchObject([{ strBdlb: '29', strBdbh: company.visits[0]!.id }])
  // This kind of change sends the plan empty. The stored visit checked further down still has its
  // place and its 看房人数, so the empty fields don't wipe them.
  expect(asked('ModifyMfjlFv')[1]).toMatchObject({
    ...{ Czlx: '4', strYjdfsj: '', strDfdd: '', strSfdf: '1', strSfsh: '0' },
    ...{ strSjdfsj: `${day()} 10:00`, strBz: '下周再谈', strMfid: company.visits[0]!.id },
  })
  await see('面访列表')
  await see('已面访')
  expect(page().queryByText('设置已面访')).toBeNull()
  expect(company.visits).toMatchObject([{ dfdd: '客户公司', extra: { 看房人数: '3' } }])
})

test('a visit isn’t sent before its user has seen the company’s own fields', async () => {
  const { asked } = await open('ZnjlMfAdd', {
    query: record,
    prepare: (_, demo) => demo.interrupt('GetYfBgzdFv', { delay: 3000 }),
  })
  await tap('预计面访时间')
  await tap('09:30')
  await tap('提交')
  // Lets the delayed fields arrive. The earlier tap must not be carried out late, so no request
  // has gone out even now; it takes a second tap.
  await pass(3000)
  await see('看房人数')
  expect(asked('ModifyMfjlFv')).toEqual([])
  await tap('提交')
  await see('操作成功')
})

test('an actual time is sent whole or not at all', async () => {
  const { asked } = await open('ZnjlMfAdd')
  await tap('预计面访时间')
  await tap('09:30')
  await type('实际面访日期', day())
  await tap('提交')
  // A date alone is half a time, so the otherwise optional actual time is demanded.
  await see('请选择实际面访时间!')
  expect(asked('ModifyMfjlFv')).toEqual([])
  expect(asked('GetYfBgzdFv')).toEqual([])

  // Clearing has to empty the date as well as the time: a date left behind would bring the same
  // message again.
  await tap('清除实际面访时间')
  await tap('提交')
  await see('操作成功')
  expect(asked('ModifyMfjlFv')).toMatchObject([{ strSjdfsj: '' }])
})

test('an edited visit loses the place that was emptied, and keeps a time between the half hours', async () => {
  const { company, asked } = await open('ZnjlMfList', { prepare: only({ dfdd: '翠苑店', bz: '' }) })
  await tap('编辑')
  await see('09:15')
  await type('见面地点', '')
  await tap('是否面访')
  await tap('已面访')
  await tap('提交')
  await see('修改面访成功')
  // 09:15 returns as it was read, not rounded to 09:00 or 09:30. The emptied place is sent as an
  // empty text and replaces 翠苑店.
  expect(asked('ModifyMfjlFv')).toMatchObject([
    { Czlx: '2', strYjdfsj: `${day(1)} 09:15`, strDfdd: '', strSfdf: '1', strSfsh: '0' },
  ])
  expect(company.visits).toMatchObject([{ dfdd: '', sfdf: '1', yjdfsj: `${day(1)}T09:15:00` }])
})

// The same steps for two users: one may audit and the choice holds, the other is refused and the
// state stays at "0", in the form as in what is saved.
test.each([
  ['王敏', '未审核', '0'],
  ['陈国栋', '已审核', '1'],
])('%s edits a visit: its audit then reads %s', async (as, text, state) => {
  const { company } = await open('ZnjlMfList', { as, prepare: only() })
  await tap('编辑')
  await tap('审核状态')
  await tap('已审核')
  if (state === '0') await see('该用户没有审核面访权限')
  await see(text)
  await tap('提交')
  await see('修改面访成功')
  expect(company.visits[0]!.sfsh).toBe(state)
})

test('a visit that could not be read can’t be saved over', async () => {
  const { demo } = await open('ZnjlMfList', { prepare: only() })
  // Both forms read the visit first, so the interruption is set again for each of them. Neither
  // may offer 提交 when that reading failed.
  for (const button of ['编辑', '设置已面访']) {
    demo.interrupt('GetMfxxByIdFv', { drop: true })
    await tap(button)
    await see('网络请求失败，请重试')
    expect(page().queryByText('提交')).toBeNull()
    page().getByLabelText('返回').click()
    await see('面访列表')
  }
})

test.each(['drop', 'loseAnswer'] as const)(
  'after a lost connection (%s) a visit is there once, with or without the company’s own fields',
  async how => {
    const { demo, company } = await open('ZnjlMfAdd', {
      query: record,
      prepare(company, demo) {
        company.visits = []
        // The company's own fields are refused with a message, and yet the visit can be planned
        // without them.
        demo.interrupt('GetYfBgzdFv', { refuse: { code: '0003', message: '读取失败' } })
      },
    })
    await see(/读取失败/)
    await tap('预计面访时间')
    await tap('09:30')
    demo.interrupt('ModifyMfjlFv', { [how]: true })
    await tap('提交')
    await see('网络请求失败，请重试')
    await tap('提交')
    await see('操作成功')
    // Holds for both kinds of loss: whether or not the first try was stored, the second leaves one
    // visit.
    expect(company.visits).toHaveLength(1)
  },
)

test('the list of all visits is filtered, audits one, takes that back and deletes it', async () => {
  const { company, asked } = await open('MfglList', { as: '陈国栋', query: {}, prepare: only() })
  const [visit] = company.visits
  await see('共1条记录')
  const start = { strRqlx: '', strKssj: '', strJssj: '', strBmlx: 'djr', strBmbh: '', strYgbh: '' }
  // What the list asks for as it opens; after a reset the very same values have to be sent again.
  const unfiltered = { ...start, strGjz: '', strGjzlx: 'dfdd', strSfdf: '', strSfsh: '', strBdlb: '' }
  expect(asked('GetMfxxListFv')[0]).toMatchObject(unfiltered)

  for (const [action, state] of [
    ['审核', '1'],
    ['取消审核', '0'],
  ] as const) {
    await tap(action)
    await see(`是否${action}此条信息?`)
    await tap('确定')
    await see(`信息${action}成功!`)
    expect(visit!.sfsh).toBe(state)
    // Time for the message to pass and the list to load again, before the next button is looked
    // for.
    await pass(1500)
    await see('李建国')
  }
  // The last request is the one that took the audit back. No object was given to this page, so
  // strBdlb is empty.
  expect(asked('ModifyMfjlFv').at(-1)).toMatchObject({ Czlx: '5', strBdlb: '', strMfid: visit!.id })

  await tap('更多')
  await tap('房源与项目记录')
  await tap('确定')
  // The one visit left belongs to a customer, so filtering by category "14" finds nothing.
  await see('暂无数据')
  expect(asked('GetMfxxListFv').at(-1)).toMatchObject({ strBdlb: '14' })
  await tap('更多')
  await tap('重置')
  await see('李建国')
  expect(asked('GetMfxxListFv').at(-1)).toMatchObject(unfiltered)
  await tap('删除')
  await see('确定删除此条信息吗？')
  // 确定 can stand on the page more than once, as the filters have such a button too; the last one
  // belongs to the question.
  page().getAllByText('确定').at(-1)!.click()
  await see('信息删除成功!')
  expect(company.visits).toEqual([])
})

test('who may not is told so', async () => {
  await open('MfglList', { query: {} })
  await tap('审核')
  await see('该用户没有审核面访权限')
  await open('ZnjlMfList', { as: '张磊' })
  await tap('新增')
  await see('该用户没新增面访权限')
  await open('ZnjlMfList', {
    // An entry with the range 无 withholds the right to view, so the list itself is refused.
    prepare: ({ rights }) => rights.push({ ygid: '101', mkmc: '面访管理', qxmc: '查看', fw: '无' }),
  })
  await see('该用户没有查看面访权限')
  // The refusal must also end the loading notice, or the page would seem to wait forever.
  await gone('加载中...')
})
