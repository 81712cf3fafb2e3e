/*
 * Walks through the staff directory of a running app: down the departments, through a search, and
 * from a colleague's card to a text message, a call or a chat. A test opens its own app, taps what
 * is visible by its text, and then looks at the page stack, at the links that were followed or at
 * the last request for `GetTxlListFv`.
 */
import { expect, test, vi } from 'vitest'
import { goBack, stack } from '@/framework/pages'
import { openApp, opened, page, see, tap, type } from '@/testing/app'

const at = '/packageA/pages/Company/tellist/tellist'

test('the sixth level takes the place of the fifth, and so on', async () => {
  const { company } = await openApp({
    at,
    prepare({ companies: [company] }) {
      // The rooms form a chain by `sjbmbh`: 91 lies under 90 and 92 under 91. The first would lie
      // under 89 and is moved to department 8 below, which makes the path seven levels deep.
      const rooms = ['甲组', '乙组', '丙组'].map((bmmc, i) => ({
        id: `${90 + i}`,
        bmmc,
        sjbmbh: `${89 + i}`,
      }))
      company.departments.push(...rooms)
      rooms[0]!.sjbmbh = '8'
    },
  })
  expect(company.departments).toHaveLength(15)
  for (const name of ['销售中心', '滨江大区', '江南店', '江南店新房组', '甲组', '乙组', '丙组'])
    await tap(name)
  const names = stack.map(({ route }) => route.path.split('/').at(-1))
  // Seven taps above the first page would leave eight entries. There are seven, because one page
  // gave way to the next, and the names start again at `tellistbm`.
  expect(names).toEqual([
    'tellist',
    'tellistbm',
    'tellistbm2',
    'tellistbm3',
    'tellistbm4',
    'tellistbm',
    'tellistbm2',
  ])
  expect(stack.at(-1)!.bar.title).toBe('丙组')
  await see('暂无数据')
})

test('a search looks through the whole company, and ends on the same level', async () => {
  const { asked } = await openApp({
    at: at.replaceAll('tellist', 'tellistbm'),
    query: { strSjbmbh: '4', bmmc: '翠苑店' },
  })
  await see('李建华')
  await type('请输入员工姓名或电话', '0007')
  await see('赵倩')
  await see('店长')
  // The keyword goes out without the department, though the page was opened for department 4;
  // cancelling has to bring that number back.
  expect(asked('GetTxlListFv').at(-1)).toMatchObject({ strSjbmbh: '', strGjz: '0007' })
  await tap('取消')
  await see('李建华')
  expect(asked('GetTxlListFv').at(-1)).toMatchObject({ strSjbmbh: '4', strGjz: '' })
})

test('a colleague can be reached from their card, oneself not by chat', async () => {
  await openApp({ at: at.replaceAll('tellist', 'tellistbm'), query: { strSjbmbh: '4' } })
  await tap('李建华')
  const links: string[] = []
  // The mock needs a `function`, since `this` is the clicked anchor. It also keeps the test
  // environment from following the link.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    links.push(this.href)
  })
  await tap('发短信')
  await tap('拨号')
  expect(links).toEqual(['sms:13800000002', 'tel:13800000002'])
  await tap('微聊')
  expect(opened()).toEqual([
    'WlListNbXq',
    { strFyid: '0', strToygbh: '102', strFromygbh: '101', SourcePage: 'txl' },
  ])
  // Two pages lie above the list by now, the card and the chat.
  goBack(2)
  await tap('王敏')
  await see('A0101')
  expect(page().queryByLabelText('微聊')).toBeNull()
})
