/*
 * Applies one filter after another to the notices, then opens one. Filters add up: every check
 * looks at the latest request, which must still hold what was chosen before.
 */
import { waitFor } from '@testing-library/vue'
import { expect, test } from 'vitest'
import { found, openApp, opened, page, see, tap, visibleText } from '@/testing/app'

test('notices are filtered by what is chosen, and open with what the list knows', async () => {
  const { company, asked } = await openApp({ at: '/packageA/pages/Company/newlist/newlist' })
  const last = () => asked('GetGgtzListFv').at(-1)
  await see(found(company.notices))
  await tap('部门')
  await tap('总经办')
  // The request follows the tap with a delay, so the check is repeated until it fits.
  await waitFor(() => expect(last()).toMatchObject({ bmbh: '1', gjzlx: 'bt', rqlx: '' }))
  await tap('类别')
  await tap('公司公告')
  await waitFor(() => expect(last()).toMatchObject({ bmbh: '1', lb: '公司公告' }))
  await tap('日期')
  await tap('修改时间')
  await tap('确定')
  // Choosing a kind of date brings a range along that begins on the first of a month.
  await waitFor(() => expect(last()).toMatchObject({ rqlx: '2', kssj: expect.stringMatching(/-01$/) }))

  // Keeps the range, to show that 全部 empties `rqlx` alone and leaves both dates as they were.
  const { kssj, jssj } = last()!
  await tap('日期')
  await tap('全部')
  await waitFor(() => expect(last()).toMatchObject({ rqlx: '', kssj, jssj }))

  await tap('关于假期值班安排的通知')
  expect(opened()).toMatchObject(['newdetail', { djygxm: '陈国栋', lb: '公司公告', sfzd: '1' }])
  await see('值班要求')
  // The mark of a pinned notice, from `sfzd` in the query.
  expect(visibleText()).toContain('置')
  expect(page().getByAltText<HTMLImageElement>('办公室').src).toContain('/filehost/uploads/')
})
