/*
 * Runs the smart task pages in the demo app and checks what the user reads and what the service is
 * asked. Except for the table of states and the last test, each test starts from `open`, which
 * leaves the demo company a single changed task. Taps then lead to requests, which `asked` lists,
 * and to pages, of which `opened` gives the name and query of the one on top. The tasks live in
 * the demo company, so a test can also change them there and search again.
 */
import { expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap } from '@/testing/app'
import { day } from '../../../../demo/dates'
import type { SmartTask } from '../../../../demo/subjects/smartTasks'
import { taskRow } from './smartTasks'

const customer = { strBdlb: '6', strBdbh: '201' }

/** Opens a list with a single task, changed for the test, which has no files. */
async function open(name: string, change: Partial<SmartTask> = {}, query: Record<string, string> = customer) {
  const app = await openApp({
    as: '陈国栋',
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: `/packageB/pages/Khxx/${name}/${name}`,
    query,
    // `change` is merged last, so a test can still ask for pictures or files although both flags
    // are first set to "0".
    prepare({ companies: [company] }) {
      const [task] = company.smartTasks
      company.smartTasks = [Object.assign(task!, { rwmc: '回访', xsctp: '0', xscwj: '0' }, change)]
    },
  })
  return { ...app, task: app.company.smartTasks[0]! }
}

// The deadline counts only in state "0": yesterday makes the task overdue, today or no deadline
// leaves it open. A done task stays done after its deadline, and an unknown state such as "9"
// gives an empty text.
test.each([
  ['0', `${day()}T00:00:00`, '待处理'],
  ['0', `${day(-1)}T00:00:00`, '已过期'],
  ['0', undefined, '待处理'],
  ['1', `${day(-1)}T00:00:00`, '已完成'],
  ['2', undefined, '未完成'],
  ['9', undefined, ''],
])('a task in state %s that is due %s reads "%s"', (zxzt, zxqxrq, text) =>
  expect(taskRow({ id: '1', bdlb: '', bdbh: '', zxzt, zxqxrq }).state).toBe(text),
)

// State "1" matters: with nothing missing, such a task would offer "已处理", so the absence of that
// label shows that the missing upload hides it.
test.each([
  [{ xsctp: '1', xscwj: '0' }, '图片'],
  [{ xsctp: '0', xscwj: '1' }, '文件'],
  [{ xsctp: '1', xscwj: '1' }, '图片和文件'],
])('what a task still lacks is asked for in place of handling it: %o', async (wanted, missing) => {
  const { task } = await open('ZnrwSubList', { zxzt: '1', ...wanted })
  await tap('上传图文')
  await see(`请先上传该任务所需${missing}`)
  expect(page().queryByText('已处理')).toBeNull()
  await pass(1500)
  expect(opened()).toEqual(['ZnrwXq2', { strRwid: task.id, strRwmc: '回访' }])
})

test('a task of a customer is handled after a question, and deleted', async () => {
  const { task, company } = await open('ZnrwSubList', { zxzt: '2' })
  await see('未完成')
  await tap('待处理')
  await see('是否处理任务信息?')
  await tap('取消')
  expect(opened()[0]).toBe('ZnrwSubList')
  await tap('待处理')
  await tap('确定')
  await expect.poll(opened).toEqual(['ZnrwCl', { strRwid: task.id }])
  await tap('返回')
  await tap('删除')
  await see('是否删除任务信息?')
  await tap('确定')
  await see('任务删除成功')
  expect(company.smartTasks).toEqual([])
  // The delete action has `tellsBelow: 1`, which reaches the page under the list, second from the
  // top of the stack.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
  await pass(500)
  await see('暂无数据')
})

const today = { strKssj: day(), strJssj: day() }
const noFilters = {
  ...{ strGjz: '', strGjzlx: 'rwmc', strBmlx: '', strBmbh: '', strYgbh: '', strRqlx: '', ...today },
  ...{ strWczt: '', strBdlb: '', strBdbh: '', strRwmbi: '', Pxbh: '0', PageNo: '1', PageSize: '10' },
}

test('all tasks are listed, or from the menu the user’s own that are open today', async () => {
  const first = await open('ZnrwList', {}, {})
  await see('共1条记录')
  expect(first.asked('GetZnRwxxListFv_V2')).toEqual([{ lj: first.company.conn, ...noFilters }])

  const { asked } = await open('ZnrwList', {}, { strCurZnrw: '1' })
  await see('暂无数据')
  expect(
    page()
      .getAllByRole('tab')
      .map(tab => tab.textContent?.trim()),
  ).toEqual(['陈国栋', '日期', '未处理', '更多'])
  const own = { strBmlx: 'zx', strBmbh: '1', strYgbh: '103', strRqlx: 'zxrq', ...today, strWczt: '0' }
  expect(asked('GetZnRwxxListFv_V2')).toMatchObject([own])
  const marked = () =>
    page()
      .getAllByRole('button', { pressed: true })
      .map(one => one.textContent?.trim())
  await tap('日期')
  expect(marked()).toEqual(['全部'])
  await tap('陈国栋')
  expect(marked()).toEqual(['全部', '全部', '全部'])
  // Only the kind of person changes: the next request has `strBmlx` "cl" instead of "zx" and keeps
  // department, number and dates.
  await tap('处理人')
  expect(marked()).toEqual(['处理人', '全部', '全部'])
  await tap('搜索')
  await expect.poll(() => asked('GetZnRwxxListFv_V2')[1]).toMatchObject({ ...own, strBmlx: 'cl' })
})

test('the list is narrowed to a record until "重置"', async () => {
  const { asked } = await open('ZnrwList', {}, {})
  const sent = () => asked('GetZnRwxxListFv_V2').at(-1)
  await tap('更多')
  // The second of the five orders, so its place gives `Pxbh` "1".
  await tap('执行日期从低到高')
  await tap('房源')
  await expect.poll(() => opened()[0]).toBe('ZnjlSelect')
  await tap(/翠湖花园 6幢 1202/)
  await expect.poll(sent).toMatchObject({ strBdbh: '301', Pxbh: '1' })
  await see('关联对象信息')
  await tap('重置')
  await expect.poll(sent).toEqual(sent())
  expect(sent()).toMatchObject(noFilters)
})

test('on a new day the user’s own tasks are no longer narrowed to a record', async () => {
  const { asked } = await open('ZnrwList', {}, { strCurZnrw: '1' })
  const sent = () => asked('GetZnRwxxListFv_V2').at(-1)
  await tap('更多')
  await tap('房源')
  await tap(/翠湖花园 6幢 1202/)
  await expect.poll(sent).toMatchObject({ strBdbh: '301' })
  // One day in milliseconds. `day()` below is called after this and therefore gives the new date.
  vi.setSystemTime(Date.now() + 86_400_000)
  document.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(sent).toMatchObject({ strKssj: day(), strBdbh: '' })
})

test('ticked tasks are handled together, if the user may handle them all', async () => {
  const { company } = await openApp({
    as: '李建华',
    at: '/packageB/pages/Khxx/ZnrwList/ZnrwList',
    prepare({ companies: [company] }) {
      // Only the second is overdue. `sfgk` "1" opens the first to all colleagues, as it is given
      // to another executor later.
      const [first, overdue, last] = company.smartTasks
      company.smartTasks = [
        Object.assign(first!, { rwmc: '回访', zxqxrq: '', sfgk: '1' }),
        Object.assign(overdue!, { rwmc: '拍摄', zxzt: '0', zxqxrq: `${day(-1)}T00:00:00` }),
        Object.assign(last!, { rwmc: '盘点', zxqxrq: '', zxzt: '2' }),
      ]
    },
  })
  const executor = company.smartTasks[0]!.zxrbh
  await see('共3条记录')
  await tap('批量处理')
  await see('请先选择任务,再处理!')
  await tap('执行期限')
  await tap(day(-1))
  await see('任务已过期,不能处理!')
  // Somebody else's, whom the user isn't set over.
  company.smartTasks[0]!.zxrbh = '103'
  // The rows on the page still have the old executor until the list is loaded again, so the test
  // waits for the new name before it ticks.
  await tap('搜索')
  await see(/陈国栋/)
  await tap('全选')
  await tap('批量处理')
  await see('该用户没有处理权限')
  company.smartTasks[0]!.zxrbh = executor
  await tap('搜索')
  await gone(/陈国栋/)
  await see(/盘点/)
  await tap('全选')
  await tap('批量处理')
  // The ids follow the order of the list, here the third task before the first. "全选" leaves out
  // the overdue one.
  await expect
    .poll(opened)
    .toEqual(['ZnrwPlCl2', { strRwid: [company.smartTasks[2]!.id, company.smartTasks[0]!.id].join(',') }])
})
