/*
 * Drives the filter bar through a small list page, as a user would: by tapping labels and typing
 * into fields. `open` puts a test's tabs and filters into `given` and then opens the page, whose
 * setup makes those filters reactive and hands them to the bar. Each time the bar applies them, a
 * copy goes into `loads`. The tests can therefore tell a filter that has merely changed, seen in
 * `given.filters`, from one that the list was asked to load with.
 */
import { fireEvent } from '@testing-library/vue'
import { beforeEach, expect, test } from 'vitest'
import { defineComponent, h, reactive } from 'vue'
import { all, type Option } from '@/designs/company/valueLists'
import { openPage } from '@/framework/pages'
import { routes } from '@/routes'
import { session } from '@/service/session'
import { openApp, page, see, tap, type } from '@/testing/app'
import { cut } from '@/utils/util'
import FilterBar from './FilterBar.vue'
import type { Filters, FilterTab, Search } from './filters'

/**
 * Must be a key of `routes`, since the setup before each test replaces the view of this entry.
 */
const path = 'packageF/pages/FangChan/KssjList/KssjList'
let given: { tabs: FilterTab[]; filters: Filters; search?: Search; maskCloses?: boolean }
/** What the list was asked for, each time. */
let loads: Filters[]

const listPage = defineComponent(() => {
  // The reactive object goes back into `given`, so that tests read what the bar writes, and the
  // bar notices what a test writes.
  const filters = (given.filters = reactive(given.filters))
  // Copied because the same object goes on changing; otherwise all entries would show the latest
  // values.
  const onApply = () => loads.push({ ...filters })
  return () => h(FilterBar, { ...given, filters, onApply }, { size: () => h('p', '数值区间') })
})

beforeEach(async () => {
  loads = []
  // Set before the app opens. The view is a loader that resolves like an imported module, with the
  // component as `default`.
  routes.get(path)!.view = async () => ({ default: listPage })
  await openApp({ as: '陈国栋', at: '/pages/my/my' })
})

function open(filters: Filters, tabs: FilterTab[], search?: Search, maskCloses = false) {
  // Has to come before `openPage`, because the page's setup reads `given`.
  given = { filters, tabs, search, maskCloses }
  openPage(path)
}

const texts = () =>
  page()
    .getAllByRole('tab')
    .map(({ textContent }) => textContent)
/**
 * Compares the whole class attribute, so a tab with a second class would count as not filtering.
 */
const filtering = () =>
  page()
    .getAllByRole('tab')
    .map(({ className }) => className === 'filtering')
/**
 * Label and value are the same here. `all` comes first, and tests that want a list without it cut
 * it off with `slice(1)`.
 */
const options = (...labels: string[]): Option[] => [all, ...labels.map(label => ({ label, value: label }))]

test('tabs name whom the list opened with, then what is chosen, and are coloured while they filter', async () => {
  const fields = { department: 'bm', employee: 'yg' }
  const states = [all, { label: '未处理', value: '0' }]
  open({ bm: session.dlbmbh, yg: session.dlygbh, zt: '0', rq: '' }, [
    { panel: 'staff', label: '员工', caption: '陈总', fields },
    { panel: 'choice', label: '完成状态', field: 'zt', options: states, namesChoice: true },
    {
      panel: 'date',
      label: '日期',
      kinds: options('处理时间'),
      fields: { kind: 'rq', start: 'ks', end: 'js' },
    },
  ])
  await see('陈总')
  expect(texts()).toEqual(['陈总', '未处理', '日期'])
  // `zt` is '0' here, which must count as a filter although it looks like nothing; the empty `rq`
  // must not.
  expect(filtering()).toEqual([true, true, false])

  await tap('陈总')
  await tap('翠苑店')
  await tap('王敏')
  await tap('未处理')
  await tap('全部')
  await tap('日期')
  await tap('处理时间')
  // With `namesChoice: true` the choice tab returns to its label after 全部. The date tab keeps its
  // label even with a kind chosen, and only its colour tells.
  expect(texts()).toEqual(['王敏', '完成状态', '日期'])
  expect(filtering()).toEqual([true, false, true])
  // Filters that something else has written count too.
  Object.assign(given.filters, { bm: '', yg: '' })
  await see('员工')
})

test('a tab with its own words for a choice has them for "全部" too', async () => {
  const namesChoice = (label: string) => cut(label, 5, 4)
  open({ hy: '' }, [
    { panel: 'choice', label: '行业', field: 'hy', options: options('房地产中介'), namesChoice },
  ])
  // Every later call has to begin with what the tab says by then: after the first one it is found
  // as 房地产中介, no longer as 行业.
  const read = async (...choices: string[]) => {
    for (const choice of choices) await tap(choice)
    return texts()
  }
  expect(await read('行业', '房地产中介')).toEqual(['房地产中介'])
  expect(await read('房地产中介', '全部')).toEqual(['全部'])
})

test('a list can be filtered by departments alone, or load with each of them', async () => {
  open({ bm: '' }, [{ panel: 'staff', label: '部门', fields: { department: 'bm' } }])
  await tap('部门')
  await tap('翠苑店')
  // One tap on a department already loads, as there is no employee to wait for. The pattern only
  // asks for a value that isn't empty.
  expect(loads).toEqual([{ bm: expect.stringMatching(/./) }])
  expect(page().queryByText('王敏')).toBeNull()

  loads = []
  const fields = { department: 'bm', employee: 'yg' }
  open({ bm: '', yg: '9' }, [{ panel: 'staff', label: '员工', fields, departmentApplies: true }])
  await tap('员工')
  await tap('翠苑店')
  await tap('王敏')
  // Two loads are expected: the department's, which drops the former employee '9', and then the
  // employee's.
  expect(loads).toMatchObject([{ yg: '' }, { yg: expect.stringMatching(/./) }])
})

test('a list of everyone’s rows can say so once "全部" was chosen', async () => {
  open({ strBmlx: 'dj', strBmbh: '', strYgbh: '' }, [
    { panel: 'staff', label: '创建人', everyone: '员工', kinds: options('审核人') },
  ])
  await tap('创建人')
  expect(texts()).toEqual(['创建人'])
  await tap('全部')
  await tap('审核人')
  expect(texts()).toEqual(['员工'])
  await tap('翠苑店')
  expect(texts()).toEqual(['翠苑店'])
})

test('dates that count at once show what is applied, also when something else has changed it', async () => {
  const fields = { kind: 'rq', start: 'ks', end: 'js' }
  open({ rq: 'djsj', ks: '2024-03-01', js: '' }, [
    {
      panel: 'date',
      label: '日期',
      kinds: [all, { label: '登记时间', value: 'djsj' }],
      fields,
      atOnce: true,
      keepsRange: true,
    },
  ])
  await tap('日期')
  // Written while the panel is open, so the panel has to follow the filters and not a copy made
  // when it opened.
  given.filters.ks = '2024-03-05'
  await see('2024-03-05')
  await type('请选择结束日期', '2024-03-06')
  expect(given.filters).toEqual({ rq: 'djsj', ks: '2024-03-05', js: '2024-03-06' })
  await tap('全部')
  // The single entry shows that typing the end date changed `js` without loading, while choosing a
  // kind loads. With `keepsRange`, 全部 empties `rq` but leaves both dates.
  expect(loads).toEqual([{ rq: '', ks: '2024-03-05', js: '2024-03-06' }])
})

test('更多: own sections in their place, values of a choice, and what waits for 确定', async () => {
  // `confirm` reads this on each call, so the test can first refuse 确定 and then let it through.
  let allowed = false
  const conditions = [
    all,
    { label: '装修', value: '装修', list: options('毛坯', '精装').slice(1), taken: '精装;' },
  ]
  // What 重置 must lead back to. The page opens with `px` '2' instead, so a reset to the opening
  // values would be noticed.
  const start = { px: '0', bq: '', tj: '', tjz: '', lx: '' }
  open({ ...start, px: '2' }, [
    {
      panel: 'more',
      label: '更多',
      groups: [
        {
          title: '排序',
          field: 'px',
          options: [
            { label: '默认排序', value: '0' },
            { label: '日期从低到高', value: '2' },
          ],
          start: '0',
        },
        'size',
        {
          title: '标签信息',
          field: 'bq',
          options: options('急售', '学区').slice(1),
          several: true,
          endsBare: true,
        },
        { title: '其他条件', field: 'tj', options: conditions, values: { field: 'tjz', none: '(请选择)' } },
        { title: '类型', field: 'lx', options: options('题库'), waits: true },
      ],
      confirm: () => allowed,
    },
  ])
  await tap('更多')
  // Takes headings and paragraphs in page order: the slot's 数值区间 has to stand second, where 'size'
  // is listed, and (请选择) stands in for values until a condition is chosen.
  const titles = [...document.querySelectorAll('.more-groups > :is(h3, p)')].map(one =>
    one.textContent.trim(),
  )
  expect(titles).toEqual(['排序', '数值区间', '标签信息', '其他条件', '(请选择)', '类型'])

  for (const name of ['学区', '急售', '装修', '题库']) await tap(name)
  // 学区 was tapped first, yet the values follow the order of the options, and `endsBare` leaves out
  // the final ';' that `tjz` has. Choosing 装修 brings its `taken` along, while `lx` is still empty
  // because its group waits.
  expect(given.filters).toEqual({ px: '2', bq: '急售;学区', tj: '装修', tjz: '精装;', lx: '' })
  await tap('毛坯')
  await tap('确定')
  expect(loads).toEqual([])
  allowed = true
  await tap('确定')
  // 毛坯 joins the 精装 already taken, again in the order of the options, and 题库 arrives only now.
  expect(loads).toEqual([{ px: '2', bq: '急售;学区', tj: '装修', tjz: '毛坯;精装;', lx: '题库' }])
  expect(filtering()).toEqual([true])
  await tap('更多')
  await tap('重置')
  expect(loads.at(-1)).toEqual(start)
  expect(filtering()).toEqual([false])
})

test('a tap beside a panel closes it, except a "更多" that stays open', async () => {
  const tabs: FilterTab[] = [
    { panel: 'date', label: '日期', kinds: options() },
    { panel: 'more', label: '更多', groups: [] },
    { panel: 'more', label: '其他', groups: [], staysOpen: true },
  ]
  open({}, tabs, undefined, true)
  const left = []
  for (const { label } of tabs) {
    await tap(label)
    // The click goes to the layer itself, not to anything within the panel. A tab still selected
    // afterwards has kept its panel open.
    await fireEvent.click(document.querySelector('.filter-layer')!)
    if (page().queryByRole('tab', { selected: true })) left.push(label)
  }
  expect(left).toEqual(['其他'])
})

test('a search field can do without kinds, be emptied, and leave the panels alone', async () => {
  open({ gjz: '', zt: '' }, [{ panel: 'choice', label: '状态', field: 'zt', options: options('已完成') }], {
    fields: { word: 'gjz' },
    prompt: '请输入日程内容',
    clear: '取消',
    leavesPanels: true,
  })
  // Opened first, so that the last check can show that neither searching nor emptying the field
  // has closed it.
  await tap('状态')
  await type('请输入日程内容', '开会')
  await tap('搜索')
  await tap('取消')
  // 取消 has to load again with an empty word, not just clear the field.
  expect(loads.map(({ gjz }) => gjz)).toEqual(['开会', ''])
  expect(page().getByRole('tab').getAttribute('aria-selected')).toBe('true')
})
