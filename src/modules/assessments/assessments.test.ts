import { fireEvent, waitFor } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Demo } from '../../../demo'
import { day } from '../../../demo/dates'
import { assessmentDetail } from './assessmentDetail'
import { shownAssessment } from './assessments'

const at = (name: string) => `/packageE/pages/Company/${name}/${name}`

/** Opens a page on the assessment of this name. */
const openOn = (
  name: string,
  lhmc: string,
  { as = '李建华', prepare }: { as?: string; prepare?: (demo: Demo) => void } = {},
) => {
  const query = { strLhid: '', strLhmc: lhmc }
  return openApp({
    as,
    above: at('LhJlList'),
    at: at(name),
    query,
    prepare(demo) {
      query.strLhid = demo.companies[0].assessments.find(one => one.lhmc === lhmc)!.id
      prepare?.(demo)
    },
  })
}

test.each([
  [{ hbzt: '0', jsrq: `${day(-1)}T00:00:00` }, { state: '已过期' }],
  [{ hbzt: '0', jsrq: `${day()}T00:00:00` }, { state: '未汇报' }],
  [{ hbzt: '0' }, { state: '未汇报', period: '', condition: '' }],
  [{ hbzt: '2', jsrq: day(-1) }, { state: '未达标' }],
  [{ khmb: '20', dw: '次' }, { target: '20次' }],
  [{ khmb: '20', dw: '次', strkhlx: '每天' }, { target: '20次/每天' }],
  [
    { ksrq: '2026-01-02T00:00:00', jsrq: '2026-01-09T00:00:00', strfwms: '本人客户', lhxm: '带看次数' },
    { period: '2026-01-02 至 2026-01-09', condition: '2026-01-02 至 2026-01-09期间 的 本人客户 带看次数' },
  ],
  [
    { ksrq: '2026-01-02', jsrq: '2026-01-02', lhmc: '早会', lhxm: '直接汇报' },
    { period: '2026-01-02', condition: '2026-01-02 的 早会' },
  ],
  [{ zdtj: ' 已带看 ;10;20; 9 ' }, { count: { label: '已带看', value: '9' } }],
  [{ zdtj: '已带看;10' }, { count: { label: '已带看', value: '' } }],
  [{ sfzdtj: '0' }, { count: { label: '-' } }],
  [{ sfzdtj: '1' }, { count: { label: '0' } }],
])('an assessment with %o shows %o', (assessment, shown) =>
  expect(shownAssessment(assessment)).toMatchObject(shown),
)

test('its own page tells when it was reported, and draws a line for each name', () => {
  expect(
    assessmentDetail({ khqkhb: '<p>一 </p><p>单价<5万</p>', khhbsj: '2026-01-02T08:30:12' }),
  ).toMatchObject({
    report: '一单价<5万（汇报时间：2026-01-02 08:30）',
    reached: '-',
    chart: undefined,
  })
  expect(assessmentDetail({ khhbsj: '2026-01-02T08:30:12', njls: '1' })).toMatchObject({
    report: '',
    chart: undefined,
  })
  const chart = {
    njls: '10',
    strNames: '目标,完成',
    strXcanshu: '2026-01,2026-02',
    strDatas: [
      { ztmc: '完成', rq: '2026-02', cc: '7' },
      { ztmc: '完成', rq: '2026-02', cc: '9' },
    ],
  }
  expect(assessmentDetail(chart).chart).toMatchObject({
    xAxis: { data: ['26-01', '26-02'] },
    series: [
      { name: '目标', data: [0, 0] },
      { name: '完成', data: [0, '7'] },
    ],
  })
})

test('the list begins with all whose targets these are, and counts them by their states', async () => {
  const { asked } = await openApp({ as: '王敏', at: at('LhJlList') })
  await see('本月带看')
  expect(asked('GetLhxxListFv')).toMatchObject([
    { strRqlx: '', strKssj: '', strJssj: '', strBmlx: 'kh', strYgbh: '', strGjzlx: 'mbmc', strSfhb: '' },
  ])
  expect(document.querySelector('.assessment-counts')!.textContent).toBe(
    '总量化项目12未处理7已过期1未完成2已完成2已点评2',
  )
  await tap('登记人')
  await tap('点评人')
  await waitFor(() => expect(asked('GetLhxxListFv')).toHaveLength(2))
  expect(asked('GetLhxxListFv')[1]).toMatchObject({ strBmlx: 'dp', PageNo: '1' })
  await see('用户类型')
})

const cardOf = async (name: string) => (await see(name)).closest<HTMLElement>('.list-card')!

test('only what is open can be reported, until it has been reviewed', async () => {
  await openApp({ as: '王敏', at: at('LhJlList') })
  const offered = async (name: string) => (await cardOf(name)).textContent!.match(/待汇报|已汇报/)?.[0]
  expect(await offered('今日回访')).toBe('待汇报')
  expect(await offered('上周新增房源')).toBeUndefined()
  expect(await offered('独家委托')).toBe('已汇报')
  expect(await offered('客户转介绍')).toBeUndefined()
})

test('a question about deleting one row deletes that one, whatever is tapped before its answer', async () => {
  const { company, demo } = await openApp({ as: '李建华', at: at('LhJlList') })
  const press = async (name: string, action: string) =>
    fireEvent.click(
      [...(await cardOf(name)).querySelectorAll('button')].find(one => one.textContent!.includes(action))!,
    )
  const count = company.assessments.length
  demo.interrupt('CheckMkczqxFv', { delay: 50 })
  await press('今日回访', '删除')
  demo.interrupt('CheckMkczqxFv', { refuse: { code: '1001' } })
  await press('本月带看', '考核点评')
  await see('该用户没有点评权限')
  await see('确定删除此条信息吗？')
  await tap('确定')
  await see('信息删除成功!')
  expect(company.assessments).toHaveLength(count - 1)
  expect(company.assessments.some(({ lhmc }) => lhmc === '今日回访')).toBe(false)
})

test('a name with "&" reaches the page that it opens', async () => {
  await openApp({ as: '王敏', at: at('LhJlList') })
  const card = await cardOf('新房&二手房联动')
  await fireEvent.click([...card.querySelectorAll('button')].at(-1)!)
  expect(opened()).toMatchObject(['LhjlXq', { strLhmc: '新房&二手房联动' }])
})

test('an assessment that could not be read shows that, and nothing like one', async () => {
  await openOn('LhjlXq', '本月带看', { prepare: demo => demo.interrupt('GetLhxxByIdFv_V1', { drop: true }) })
  await see('网络请求失败，请重试')
  expect(visibleText()).not.toContain('未点评')
  await tap('重试')
  await see('关联的客户信息')
})

test('a review of no stars is one, and its text goes back as it came', async () => {
  const stored = '<p>组织得好 </p>\r\n<p>单价<5万, 面积>90平</p>'
  const { company, asked } = await openOn('LhjlDp', '社区活动', {
    prepare: ({ companies }) =>
      Object.assign(
        companies[0].assessments.find(one => one.lhmc === '社区活动')!,
        { dpnr: stored },
      ),
  })
  await tap('4星')
  await tap('0星')
  expect(page().getByLabelText<HTMLTextAreaElement>('量化点评').value).toBe('组织得好 \n单价<5万, 面积>90平')
  const submit = page().getByText('提交')
  await fireEvent.click(submit)
  await fireEvent.click(submit)
  await see('操作信息成功!')
  await fireEvent.click(submit)
  await pass(500)
  await vi.waitFor(() => expect(opened()[0]).toBe('LhJlList'))
  expect(asked('ModifyLhjlFv')).toMatchObject([{ Czlx: '2', strBdlb: '31', strLhwcpx: '0', strDpnr: stored }])
  expect(company.assessments.find(one => one.lhmc === '社区活动')!.lhwcpx).toBe('0')
})

test('a review needs its stars, and the stored one', async () => {
  const { asked } = await openOn('LhjlDp', '本月带看', {
    prepare: demo => demo.interrupt('GetLhxxSByIdFv', { refuse: { code: '0001', message: '读取失败' } }),
  })
  await see('读取失败')
  expect(page().queryByText('提交')).toBeNull()
  await tap('重新加载')
  await type('请输入量化点评', '继续努力')
  await tap('提交')
  // It stands over the field that reads the same.
  await waitFor(() => expect(page().getAllByText('请选择量化完成评星')).toHaveLength(2))
  expect(asked('ModifyLhjlFv')).toEqual([])
})
