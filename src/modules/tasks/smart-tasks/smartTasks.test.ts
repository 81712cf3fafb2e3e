import { expect, test } from 'vitest'
import { stack } from '@/framework/pages'
import { openApp, opened, page, pass, see, tap } from '@/testing/app'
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
    prepare({ companies: [company] }) {
      const [task] = company.smartTasks
      company.smartTasks = [Object.assign(task!, { rwmc: '回访', xsctp: '0', xscwj: '0' }, change)]
    },
  })
  return { ...app, task: app.company.smartTasks[0]! }
}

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
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
  await pass(500)
  await see('暂无数据')
})
