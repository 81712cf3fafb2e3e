/*
 * Plays a user on the pages of a process and its steps, and checks both what was sent, through
 * `asked`, and what the demo company holds afterwards. Apart from the table of `lockOf` cases, the
 * tests begin with `open`, which shows the process above its list; from there a button leads to
 * the page that handles, changes or approves one step. Where a request has to fail or come late,
 * `demo.interrupt` is called just before the action that sends it. The checks after a save let
 * half a second pass first, because the page closes by itself only after its success message.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, stack } from '@/framework/pages'
import { choose, gone, openApp, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Demo } from '../../../demo'
import type { Company } from '../../../demo/company'
import { day } from '../../../demo/dates'
import { picturesOf } from '../../../demo/subjects/albums'
import { lockOf } from './stepForm'

/** Opens the newest process, of which the first step is completed and the second one waits. */
const open = (as = '王敏', prepare: (company: Company, demo: Demo) => void = () => {}) =>
  openApp({
    as,
    above: '/packageD/pages/Cwxx/LcjdList/LcjdList',
    at: '/packageD/pages/Cwxx/LcjdXq/LcjdXq',
    query: { strId: '1', strLcfamc: '二手房交易流程' },
    // The process gets the id that the query names before the test's own `prepare` runs, so that
    // one can already rely on it.
    prepare(demo) {
      const [company] = demo.companies
      company.processes[0]!.id = '1'
      prepare(company, demo)
    },
  })

/**
 * These are the demo's own steps, not copies: they change with each save, so a test that compares
 * must keep the old values itself.
 */
const steps = (company: Company) => company.processes[0]!.steps
/**
 * The name is also the content, so "a" and "b" are different files, while two calls with "a" make
 * equal ones.
 */
const png = (name: string) => new File([name], `${name}.png`, { type: 'image/png' })

// The count starts anew for each test, and every call gives another address: blob:1, blob:2 and so
// on.
beforeEach(() => {
  let count = 0
  URL.createObjectURL = vi.fn(() => `blob:${++count}`)
  URL.revokeObjectURL = vi.fn()
})

// An empty text counts as 0 because Number('') is 0, while "unknown" becomes NaN, which isn't 0,
// and so locks the step. With "2" and "1" both reasons hold, and the one about later steps wins.
test.each([
  [{ nshsl: '0', strSfsh: '0' }, ''],
  [{ nshsl: '', strSfsh: '' }, ''],
  [{ nshsl: '2', strSfsh: '1' }, '后续进度节点已经生效，本节点无法变更！'],
  [{ nshsl: '0', strSfsh: '1' }, '当前节点已经审核，无法再变更！'],
  [{ nshsl: 'unknown', strSfsh: '0' }, '后续进度节点已经生效，本节点无法变更！'],
])('a step with %o says "%s"', (step, text) => expect(lockOf(step)).toBe(text))

// Two pictures and a file are sent, and only the file gets lost. The second submit must send that
// file alone and then save the step.
test('adding files to a step changes nothing else of it, and what got lost is sent again alone', async () => {
  const { company, demo, asked } = await open()
  const before = { ...steps(company)[0]! }
  await tap(/王敏于.*完成/)
  for (const [slot, name] of [
    ['签约现场', 'a'],
    ['身份证', 'b'],
  ] as const) {
    // The slot is chosen before the file, since the form remembers the last chosen slot and
    // attaches it to whatever is picked next.
    await tap('添加图片')
    await page().findByText('选择图片名称')
    await tap(slot)
    await choose(png(name))
    await see('选择还未上传的图片资料展示')
  }
  await tap('添加文件')
  await tap('补充协议')
  await choose(png('c'))
  await see('选择还未上传的文件资料展示')

  // This strikes one request only: the second submit gets through without anything being lifted.
  demo.interrupt('AddFileForAndroidFv_V1', { drop: true })
  await tap('提交')
  await see('未上传')
  // The page below is already marked to load again after the half-failed submit, because the
  // pictures are stored by then, even if the user leaves now.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
  // The button is disabled while things are being sent, and a tap in that time would do nothing.
  await expect.poll(() => page().getByText('提交')).toHaveProperty('disabled', false)
  await tap('提交')
  await see('操作成功')
  // There is one such request after two submits, so the step itself is saved only once all its
  // files are through. The untouched remark goes back raw, as `sentRemark` demands.
  expect(asked('ModifyLcjdFv')).toEqual([
    {
      lj: company.conn,
      ...{ Czlx: '1', strId: before.id, strSfwc: '1', strBz: before.bz, strSfsh: '', strYjwcsj: '' },
      ...{ strJbbmbh: '', strJbrbh: '', strTsbd: '' },
    },
  ])
  // Only the time of completion may differ from the copy taken at the start.
  expect(steps(company)[0]).toEqual({ ...before, wcsj: expect.any(String) })
  expect(asked('AddImageForAndroidFv').map(({ strTpmc }) => strTpmc)).toEqual(['签约现场', '身份证'])
  // The first entry is the lost attempt, of which nothing more is checked; the second carries the
  // slot's name in strLx.
  expect(asked('AddFileForAndroidFv_V1')).toMatchObject([
    {},
    { strBdlb: '30', strBdbh: before.id, strLx: '补充协议' },
  ])
  await pass(500)
  await page().findByRole('button', { name: '补充协议' })
})

// The same picture goes into a picture slot and a file slot. The form looks up what arrived in the
// list of its own kind, so the stored picture must not pass for the lost file.
test('a file that got lost is not taken for the same picture in another slot', async () => {
  const { demo, asked } = await open()
  await tap(/王敏于.*完成/)
  for (const [noun, slot] of [
    ['图片', '签约现场'],
    ['文件', '补充协议'],
  ] as const) {
    await tap(`添加${noun}`)
    await page().findByText(`选择${noun}名称`)
    await tap(slot)
    await choose(png('a'))
    await see(`选择还未上传的${noun}资料展示`)
  }
  demo.interrupt('AddFileForAndroidFv_V1', { drop: true })
  await tap('提交')
  await see('未上传')
  await expect.poll(() => page().getByText('提交')).toHaveProperty('disabled', false)
  await tap('提交')
  await see('操作成功')
  // One request was lost and one repeated it; a single one would mean that the file had wrongly
  // been counted as stored.
  expect(asked('AddFileForAndroidFv_V1')).toHaveLength(2)
})

test('a deleted picture leaves the chosen state and the typed remark alone', async () => {
  const { company } = await open()
  const { id } = steps(company)[0]!
  await tap(/王敏于.*完成/)
  await type('备注', '客户改约周五')
  // A tap on the present state opens the choice; "终止流程" is third in `states`, so "2" is sent for
  // it.
  await tap('已完成')
  await tap('终止流程')
  await tap('删除图片1')
  await see('是否删除此图片?')
  await tap('确定')
  await see('删除成功!')
  expect(picturesOf(company, '30', id)).toHaveLength(3)
  await tap('提交')
  await see('操作成功')
  expect(steps(company)[0]).toMatchObject({ sfwc: '2', bz: '客户改约周五' })
  await pass(500)
  await expect.poll(() => page().queryAllByText('已终止')).toHaveLength(2)
})

test('a picture that goes after its user has gone back is missing there', async () => {
  const { demo } = await open()
  await tap(/王敏于.*完成/)
  await tap('删除图片1')
  await see('是否删除此图片?')
  // The answer is held back for three seconds, so the user is on the process page before the
  // picture goes. That page first counts 4 and must come to 3 without being touched.
  demo.interrupt('DeleteTpWjxxFv', { delay: 3000 })
  await tap('确定')
  goBack()
  await see('查看二手房交易流程')
  await page().findByRole('button', { name: /签约现场\s*4/ })
  await pass(3000)
  await page().findByRole('button', { name: /签约现场\s*3/ })
})

// An empty form would show the defaults, open and without a remark, and submitting it would
// overwrite what is stored. So there is no submit button until the step has been read.
test('a step that could not be read can’t be saved over', async () => {
  const { demo } = await open()
  demo.interrupt('GetLcjdXxByIdFv', { drop: true })
  await tap('处理')
  await see('网络请求失败，请重试')
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('标为未处理')
})

// Either reason is enough: the user isn't the step's handler, or the step is approved already.
test.each([
  ['李建华', () => {}, '该用户没有处理权限'],
  ['王敏', (company: Company) => (steps(company)[0]!.sfsh = '1'), '当前节点已经审核，无法再变更！'],
] as const)('%s only reads a step that is closed', async (as, prepare, reason) => {
  await open(as, prepare)
  const [look] = await page().findAllByRole('button', { name: '查看' })
  look!.click()
  await see('查看签订合同')
  await see(reason)
  await page().findByLabelText('图片1')
  expect(page().getByLabelText('备注')).toHaveProperty('disabled', true)
  expect(visibleText()).not.toContain('提交')
  expect(page().queryByLabelText(/^(添加|删除)/)).toBeNull()
  await tap('关闭')
  await see('查看二手房交易流程')
})

test('a step gets another handler and a later end, which the steps after it share', async () => {
  const { company, asked } = await open()
  const [, second, third] = steps(company)
  // Kept before the change, because `third` is the live step and gets its new end in place.
  const end = third!.yjwcsj
  ;(await page().findAllByRole('button', { name: '修改' }))[1]!.click()
  await see('修改贷款审批')
  await type('预计完成时间', '')
  await tap('提交')
  await see('请选择预计完成时间')
  await type('预计完成时间', day(9))
  await tap('经办人')
  await tap('文新店')
  await tap('赵倩')
  await tap('确定')
  await tap('提交')
  await see('信息修改成功!')
  // The attempt without an end was stopped on the page, so this is the only request. The "1" in
  // strTsbd lets the later steps move along.
  expect(asked('ModifyLcjdFv')).toMatchObject([
    { Czlx: '2', strId: second!.id, strYjwcsj: day(9), strJbbmbh: '5', strJbrbh: '107', strTsbd: '1' },
  ])
  expect(third!.yjwcsj > end).toBe(true)
  await pass(500)
  // The step now belongs to someone else, so this user has nothing left to handle.
  await gone('处理')
})

test('the end of a step moves alone when its user wants that', async () => {
  const { asked } = await open()
  ;(await page().findAllByRole('button', { name: '修改' }))[1]!.click()
  // The switch is on at first, as the test before this one shows, so one tap turns it off.
  await tap('同时变动（后续节点完成时间）')
  await tap('提交')
  await see('信息修改成功!')
  expect(asked('ModifyLcjdFv')).toMatchObject([{ strTsbd: '0' }])
})

test('a step is approved, and no longer changed', async () => {
  const { company, demo } = await open('李建华')
  ;(await page().findAllByRole('button', { name: '审核' }))[0]!.click()
  await tap('标为未审核')
  await tap('审核通过')
  // The first submit is refused and the page stays open with the choice kept, so a second tap is
  // enough.
  demo.interrupt('ModifyLcjdFv', { refuse: { code: '0001' } })
  await tap('提交')
  await see('操作失败!')
  await tap('提交')
  await see('操作成功!')
  expect(steps(company)[0]).toMatchObject({ sfsh: '1', shrbh: '102' })
  await pass(500)
  await see('已审核')
  await see('取消审核')
  // Just the approved step has lost its button; the others can still be changed.
  expect(page().getAllByRole('button', { name: '修改' })).toHaveLength(steps(company).length - 1)
})
