/*
 * Checks the list of usage records through its page, and the department tree behind its filter
 * directly. The page tests tap filters and 删除, then compare the rows, the last request and the
 * records left at the demo service. Refusals and missing rights are brought about with
 * `demo.interrupt`.
 */
import { expect, test } from 'vitest'
import { gone, openApp, page, pass, see, tap, visibleText } from '@/testing/app'
import { departmentTree } from './usage'

const open = (as = '陈国栋') => openApp({ as, at: '/packageD/pages/Qrsz/ZxsytjList/ZxsytjList' })
const rows = () => page().queryAllByRole('button', { name: '删除' }).length

test('the list is filtered by department and time, and 全部 takes the filter away', async () => {
  const { asked } = await open()
  await expect.poll(rows).toBe(10)
  await tap('部门')
  await tap('总经办')
  await expect.poll(rows).toBeLessThan(10)
  expect(visibleText()).not.toContain('王敏')
  // The filter now bears the name of the chosen department, so that is what opens it again.
  await tap('总经办')
  await tap('全部')
  await see('部门')
  await tap('活动时间')
  await tap('3日内使用')
  await pass(0)
  expect(asked('GetSytjxxByIdFv').at(-1)).toMatchObject({
    strBmbh: '',
    strZjhdsj: '3日使用',
    strGjzlx: 'mac',
    PageNo: '1',
  })
})

test('a row is deleted after a question, by those who may', async () => {
  const { demo, company } = await open()
  const before = company.usages.length
  // Holds for one call: the first round of the loop is refused, the second deletes.
  demo.interrupt('DeleteSytjById', { refuse: { code: '0001' } })
  for (const outcome of ['信息删除失败!', '信息删除成功!']) {
    await tap('删除')
    await see('是否删除信息?')
    await tap('确定')
    await see(outcome)
  }
  expect(company.usages).toHaveLength(before - 1)
  await pass(1000)
  await gone('信息删除成功!')
  await see(`共${before - 1}条记录`)
})

test('without the right nothing is asked and nothing deleted', async () => {
  const { demo } = await open()
  demo.interrupt('GetPopedomSubMkqxFv', { body: 'False' })
  await tap('删除')
  await see('该用户没删除权限')
  expect(page().queryByText('是否删除信息?')).toBeNull()
})

test('departments stand below their parents, up to the eighth level, and none is its own parent', () => {
  // Each of the ids 1 to 9 has the one before as its parent, so 9 would stand at level nine and is
  // left out. The row 0 names itself as parent and must not lead to an endless descent. In the
  // result "33" is the name 3 at level 3, and b follows the whole branch of 1.
  const chain = Array.from({ length: 9 }, (_, i) => ({ id: `${i + 1}`, mc: `${i + 1}`, sjbmbh: `${i}` }))
  const rows = [{ id: '0', mc: '全部', sjbmbh: '0' }, ...chain, { id: '20', mc: 'b', sjbmbh: '0' }]
  expect(departmentTree(rows).map(({ mc, level }) => mc + level)).toEqual(
    '11 22 33 44 55 66 77 88 b1'.split(' '),
  )
})
