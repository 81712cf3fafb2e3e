/*
 * Checks first, without a page, how rows from the service turn into texts and a chart, and then
 * the list page in a running app. The first tests call `shownAssessment` and `assessmentDetail`
 * directly and compare only the fields they name. The later ones start a fresh app each, mostly
 * find a card by the assessment's name through `cardOf`, and look at the calls, the opened page or
 * the demo company's rows.
 */
import { fireEvent, waitFor } from '@testing-library/vue'
import { expect, test } from 'vitest'
import { openApp, opened, see, tap } from '@/testing/app'
import { day } from '../../../demo/dates'
import { assessmentDetail } from './assessmentDetail'
import { shownAssessment } from './assessments'

const LhJlList = '/packageE/pages/Company/LhJlList/LhJlList'

// The end date counts only while `hbzt` is "0": yesterday is 已过期, today still 未汇报, but a missed
// target from yesterday stays 未达标. Of `zdtj` the first and fourth parts are used, so "已带看;10" has
// a label and an empty value.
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
  // A time without a text gives no report, and one period is too few for a chart.
  expect(assessmentDetail({ khhbsj: '2026-01-02T08:30:12', njls: '1' })).toMatchObject({
    report: '',
    chart: undefined,
  })
  // Two points share 完成 and 2026-02: the first, "7", wins. Places without a point become 0, and
  // points are matched by the full 2026-02, while only the labels are cut to 26-02.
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
  const { asked } = await openApp({ as: '王敏', at: LhJlList })
  await see('本月带看')
  expect(asked('GetLhxxListFv')).toMatchObject([
    { strRqlx: '', strKssj: '', strJssj: '', strBmlx: 'kh', strYgbh: '', strGjzlx: 'mbmc', strSfhb: '' },
  ])
  // 7 + 1 + 2 + 2 already make 12, so the reviewed ones are counted a second time under 已点评.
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
  await openApp({ as: '王敏', at: LhJlList })
  const offered = async (name: string) => (await cardOf(name)).textContent!.match(/待汇报|已汇报/)?.[0]
  expect(await offered('今日回访')).toBe('待汇报')
  expect(await offered('上周新增房源')).toBeUndefined()
  expect(await offered('独家委托')).toBe('已汇报')
  expect(await offered('客户转介绍')).toBeUndefined()
})

test('a question about deleting one row deletes that one, and holds the others back', async () => {
  const { company, demo } = await openApp({ as: '李建华', at: LhJlList })
  const press = async (name: string, action: string) =>
    fireEvent.click(
      [...(await cardOf(name)).querySelectorAll('button')].find(one => one.textContent!.includes(action))!,
    )
  const count = company.assessments.length
  // Holds the first check of rights open long enough for the second press to fall into it; that
  // press must neither open the review page nor replace the question.
  demo.interrupt('CheckMkczqxFv', { delay: 50 })
  await press('今日回访', '删除')
  await press('本月带看', '考核点评')
  await see('确定删除此条信息吗？')
  expect(opened()[0]).toBe('LhJlList')
  await tap('确定')
  await see('信息删除成功!')
  expect(company.assessments).toHaveLength(count - 1)
  expect(company.assessments.some(({ lhmc }) => lhmc === '今日回访')).toBe(false)

  // The same button works again once the deletion is done, and now meets a refusal.
  demo.interrupt('CheckMkczqxFv', { refuse: { code: '1001' } })
  await press('本月带看', '考核点评')
  await see('该用户没有点评权限')
})

// Unencoded in a query, the name would end at the "&" and the rest would become another field.
test('a name with "&" reaches the page that it opens', async () => {
  await openApp({ as: '王敏', at: LhJlList })
  const card = await cardOf('新房&二手房联动')
  await fireEvent.click([...card.querySelectorAll('button')].at(-1)!)
  expect(opened()).toMatchObject(['LhjlXq', { strLhmc: '新房&二手房联动' }])
})
