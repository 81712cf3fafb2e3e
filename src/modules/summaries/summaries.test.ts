import { expect, test } from 'vitest'
import { stack } from '@/framework/pages'
import { openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Company } from '../../../demo/company'

const path = (name: string) => `/packageA/pages/Company/${name}/${name}`

/** Opens the list with a single summary, changed for the test. */
async function openList(change: Partial<Company['summaries'][number]> = {}, as = '李建华') {
  const app = await openApp({
    as,
    above: '/pages/index/index',
    at: path('ZwzjList'),
    prepare({ companies: [company] }) {
      const summary = company.summaries.find(({ mbmc, zjpx }) => !mbmc && !Number(zjpx))!
      company.summaries = [Object.assign(summary, { djrbh: '101' }, change)]
    },
  })
  await see('共1条记录')
  return app
}

test('a summary is written, reviewed, read and deleted', async () => {
  const { company, asked } = await openApp({
    as: '李建华',
    above: '/pages/index/index',
    at: path('ZwzjList'),
  })
  company.summaries = []
  await tap('搜索')
  await see('暂无数据')
  expect(asked('GetGzzjListFv')[1]).toMatchObject({
    strDpzt: '',
    strGjzlx: 'bt',
    strDjbmbh: '',
    strDjrbh: '',
  })

  await tap('新增')
  await tap('提交')
  await see('请输入工作内容')
  await type('请输入工作内容', '带看 6 组')
  await tap('提交')
  await see('新增工作总结成功!')
  await pass(1500)
  const [summary] = company.summaries
  expect(summary!.bt).toMatch(/^翠苑店 李建华 工作总结\[\d{4}-\d\d-\d\d \d\d:\d\d:\d\d\]$/)

  await tap('查看')
  await see('带看 6 组')
  await see('工作总结-李建华')
  await tap(/^待点评/)
  await tap('提交')
  await expect.poll(() => page().queryByRole('status')?.textContent).toContain('请选择评分')
  await tap('总结评分')
  await tap('4星')
  await type('请输入点评内容', '继续保持')
  await tap('提交')
  await see('点评工作总结成功!')
  expect(asked('AddOrUpdateDpgzzjFv')[1]).toEqual({
    ...{ lj: company.conn, strGzzjid: summary!.ID, strCzlx: '3', strZjpx: '4', strDpnr: '继续保持' },
    ...{ strBt: '', strGznr: '' },
  })
  await pass(2000)
  await see('继续保持')
  expect(page().getByAltText('4星').getAttribute('src')).toContain('/fvxcxtp/star/star_4.gif')
  await see(/^翠苑店-李建华于.*点评！$/)

  await tap('返回')
  await tap('删除')
  await see('是否删除信息?')
  await tap('确定')
  await see('工作总结删除成功')
  expect(stack[0]!.fields.onloadsx).toBe(1)
  await pass(1000)
  await see('暂无数据')
})

test('of a summary from a template only the title changes', async () => {
  const { company, asked } = await openList({ mbmc: '周报模板', gznr: '', body: '<p>本周<b>完成</b></p>' })
  await tap('编辑')
  await see('(有模板信息,请去PC端修改内容)')
  await type('请输入标题!', '')
  await tap('提交')
  await see('请输入标题!')
  await type('请输入标题!', '第一周')
  await tap('提交')
  await see('编辑工作总结成功!')
  expect(asked('AddOrUpdateDpgzzjFv')).toMatchObject([{ strCzlx: '2', strBt: '第一周', strGznr: '' }])
  await pass(1500)
  await see('标题：第一周')
  expect(company.summaries[0]!.body).toContain('完成')
})

test.each(['编辑', '点评'])('%s: nothing is saved before the summary has been read', async action => {
  const { demo, company, asked } = await openList({
    gznr: '第一行\r\n第二行',
    zjpx: '3',
    dpnr: '很好\t！\r\n加油',
  })
  demo.interrupt('GetGzzjByIdFv', { drop: true })
  await tap(action)
  await see('网络请求失败，请重试')
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await tap('提交')
  await see(`${action}工作总结成功!`)
  const [{ bt, ID }] = company.summaries as [Company['summaries'][number]]
  expect(asked('AddOrUpdateDpgzzjFv')).toMatchObject([
    action === '编辑'
      ? { strGzzjid: ID, strBt: bt, strGznr: '第一行\r\n第二行' }
      : { strGzzjid: ID, strZjpx: '3', strDpnr: '很好！\n加油' },
  ])
})

test('where the service writes 暂无 there is no template, and no review', async () => {
  await openList({ mbmc: '暂无', ainr: '暂无', dpnr: '暂无', gznr: '带看 6 组' })
  await tap('编辑')
  await see('工作内容')
  expect(visibleText()).not.toMatch(/暂无|模板/)
  await tap('返回')
  await tap('点评')
  await expect.poll(() => page().queryByLabelText<HTMLTextAreaElement>('点评内容')?.value).toBe('')
})

test('"未点评" is no rating', async () => {
  const { asked } = await openList({ zjpx: '未点评' })
  await tap('点评')
  await see('请选择评分')
  await tap('提交')
  await expect.poll(() => page().queryByRole('status')?.textContent).toContain('请选择评分')
  expect(asked('AddOrUpdateDpgzzjFv')).toEqual([])
})

test.each([
  ['is empty', { body: '' }, '暂无内容'],
  ['comes in an object', { body: '{"data":"","html":"<p>本周完成</p>"}' }, '本周完成'],
  ['is a server’s error', { body: '<html>502</html>', status: 502 }, '网络请求失败，请重试'],
] as const)('a body that %s', async (_, how, text) => {
  const { demo } = await openList()
  demo.interrupt('GetGzzjXqByIdFv', how)
  await tap('查看')
  await see(text)
  expect(visibleText()).not.toContain('502')
})

test('who may not review is told so, from the list and from the summary', async () => {
  await openList({}, '王敏')
  await tap('点评')
  await see('该用户没有点评总结权限')
  await tap('查看')
  await tap(/^待点评/)
  await see('该用户没有点评总结权限')
  expect(opened()[0]).toBe('ZwzjXq')
})

test('the list is filtered by its review, and says when it may not be seen', async () => {
  const { asked, demo } = await openList()
  page().getByRole('tab', { name: '点评' }).click()
  demo.interrupt('GetGzzjListFv', { refuse: { code: '1001' } })
  await tap('未点评')
  await see('该用户没有查看点评总结权限')
  await see('暂无权限')
  expect(asked('GetGzzjListFv').at(-1)).toMatchObject({ strDpzt: '0', PageNo: '1' })
})
