/*
 * Drives the three forms of a smart task, for handling, commenting and editing, and checks the
 * messages, the requests and the task that the demo company then holds. Each test goes through
 * open, which prepares the first task before the app starts and returns it, so that the saved
 * values can be read from it afterwards.
 */
import { expect, test } from 'vitest'
import { stack } from '@/framework/pages'
import { openApp, page, pass, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../../demo'
import type { SmartTask } from '../../../../demo/subjects/smartTasks'

/** Opens a form on the first task, changed for the test. */
async function open(name: string, change: Partial<SmartTask> = {}, prepare?: (demo: Demo) => void) {
  const app = await openApp({
    as: '陈国栋',
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: `/packageB/pages/Khxx/${name}/${name}`,
    query: { strRwid: '7', strRwmc: '旧名称' },
    // The task gets the id that the query names. The test's own prepare runs last and so finds the
    // task already changed.
    prepare(demo) {
      const [task] = demo.companies[0].smartTasks
      Object.assign(task!, { id: '7', ...change })
      prepare?.(demo)
    },
  })
  return { ...app, task: app.company.smartTasks[0]! }
}

/**
 * This is the whole text of the status element, so the expected messages begin with its i.
 */
const said = async () => (await page().findByRole('status')).textContent

test('a task is handled, with what was said of it before', async () => {
  const { task, asked } = await open('ZnrwCl', { zxzt: '0', wcqkfk: '业主不在家' })
  await tap('提交')
  expect(await said()).toBe('i请选择任务处理结果')
  await tap('任务处理结果')
  await tap('已完成')
  await tap('提交')
  await see('处理任务成功!')
  // The fields of a comment go empty when a task is handled, while the earlier feedback is sent
  // along.
  expect(asked('ModifyZnRwxxFv')).toMatchObject([
    { strRwid: '7', strCzlx: '3', strZxzt: '1', strWcqkfk: '业主不在家', strRwwcpx: '', strDpnr: '' },
  ])
  expect(task).toMatchObject({ zxzt: '1', wcrbh: '103' })
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
})

test('a task is commented on with as many stars as before, unless the user says otherwise', async () => {
  const { task } = await open('ZnrwDp', { rwwcpx: '4', dpnr: '暂无' })
  await see('点评任务旧名称')
  expect(await page().findByPlaceholderText('请输入任务点评')).toHaveProperty('value', '')
  await type('请输入任务点评', '很好')
  await tap('提交')
  await see('点评任务成功!')
  // The stars were never tapped, so the 4 comes from the stored task. Its 暂无 counted as no
  // comment, which is why the field began empty.
  expect(task).toMatchObject({ rwwcpx: '4', dpnr: '很好', dprbh: '103' })
})

test('name and demands of a task are changed; the rest goes back as it came', async () => {
  const rwsm = '<b>拍摄</b>\r\n客厅'
  const { task } = await open('ZnrwUpdate', { rwmc: '拍摄', rwsm, sfgk: '1', xsctp: '0', xscwj: '1' })
  await see('编辑任务旧名称')
  expect(await page().findByPlaceholderText('请输入任务说明')).toHaveProperty('value', '拍摄\n客厅')
  await type('请输入任务名称!', '')
  await tap('提交')
  await see('请输入任务名称')
  await type('请输入任务名称!', '房源拍摄')
  await tap('需上传图片')
  await tap('提交')
  await see('修改任务成功')
  // Only the name and xsctp differ from before. The description keeps its markup and line break,
  // although the form showed it without them.
  expect(task).toMatchObject({ rwmc: '房源拍摄', rwsm, sfgk: '1', xsctp: '1', xscwj: '1' })
})

test.each(['ZnrwCl', 'ZnrwDp', 'ZnrwUpdate'])(
  '%s: a task that could not be read can’t be saved until it has been',
  async name => {
    await open(name, {}, demo => demo.interrupt('GetZnRwxxByIdFv', { drop: true }))
    await see('网络请求失败，请重试')
    expect(page().queryByText('提交')).toBeNull()
    await tap('重试')
    await see('提交')
  },
)

test('one save is under way at a time, and its outcome is told', async () => {
  const { demo, asked } = await open('ZnrwCl', { zxzt: '1', locked: '正在考核' })
  // The first round interrupts nothing: its refusal comes from locked on the task itself.
  for (const [how, text] of [
    [undefined, 'i正在考核'],
    [{ refuse: { code: '0001' } }, 'i处理任务失败!'],
    [{ drop: true }, 'i网络请求失败，请重试'],
  ] as const) {
    const before = asked('ModifyZnRwxxFv').length
    if (how) demo.interrupt('ModifyZnRwxxFv', how)
    await tap('提交')
    await tap('提交')
    await expect.poll(said).toBe(text)
    // Two taps, one more request: the second came while the first save was still under way.
    expect(asked('ModifyZnRwxxFv')).toHaveLength(before + 1)
    await pass(2000)
  }
})
