/*
 * Uses the customer list as its user would and checks, above all, the question that each step
 * sends to the service. openList opens the page and waits until rows and filters are there; its
 * `asked` then gives the latest question for the list, in which the filters appear as fields.
 * Further tests follow the way to a customer and back, after which only that customer is read
 * again. Others cover rights, lost connections and a missing login, and a table checks khxxRow
 * without a page.
 */
import { expect, test, vi } from 'vitest'
import { userGoesBack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import { today } from '@/utils/dates'
import { khxxRow } from './customers'

const at = '/pages/Khxx/KhxxList/KhxxList'

async function openList(as = '陈国栋') {
  const app = await openApp({ as, at })
  await see(/共\d+条记录/)
  // The count comes with the rows and 客户名称 with the filters. They are asked for separately, so a
  // test may rely on both only after waiting for both.
  await see('客户名称')
  /** What the latest question for the list was about. */
  const asked = () => app.asked('GetKhxxListFv').at(-1)!
  return { ...app, asked }
}

test('opens with the customers that the user maintains and can be searched', async () => {
  const { asked } = await openList()
  expect(asked()).toMatchObject({
    strbmlx: 'wh',
    strrqlx: '',
    kssj: today(),
    jssj: today(),
    gjzlx: '',
    gjz: '',
    pxlx: '0',
    kyid: '',
  })
  await type('请输入客户名称', '李建国')
  await tap('搜索')
  await see('共1条记录')
  expect(asked()).toMatchObject({ gjzlx: 'khmc', gjz: '李建国', PageNo: '1' })
})

test('filters by employee number, and another department drops the employee', async () => {
  const { asked, company } = await openList()
  const shop = company.departments.find(({ bmmc }) => bmmc === '翠苑店')!
  const seller = company.employees.find(({ ygxm }) => ygxm === '王敏')!
  await tap('员工')
  await tap('翠苑店')
  await tap('王敏')
  await gone('加载中...')
  expect(asked()).toMatchObject({ strbmbh: shop.id, strygbh: seller.id })
  // The tab carries the name of what was chosen, so this tap opens the filter again.
  await tap('王敏')
  await tap('文新店')
  await tap('搜索')
  await gone('加载中...')
  expect(asked()).toMatchObject({ strygbh: '' })
  expect(asked().strbmbh).not.toBe(shop.id)
  expect(page().getAllByRole('tab')[0]!.textContent).toBe('文新店')
})

test('dates count from 确定 on, and 全部 lifts them', async () => {
  const { asked } = await openList()
  await tap('日期')
  await tap('登记时间')
  await type('请选择开始日期', '2024-03-04')
  // Choosing the kind and the day has sent nothing yet: the latest question is still the one from
  // the opening.
  expect(asked().strrqlx).toBe('')
  await tap('确定')
  await gone('加载中...')
  expect(asked()).toMatchObject({ strrqlx: 'djsj', kssj: '2024-03-04', jssj: today() })
  await tap('日期')
  await tap('全部')
  await gone('加载中...')
  // Lifting the filter empties the days too, though the list opens with today in both.
  expect(asked()).toMatchObject({ strrqlx: '', kssj: '', jssj: '' })
})

test('values of a further condition are never sent under another one', async () => {
  const { asked, demo } = await openList()
  await tap('更多')
  await tap('商机阶段')
  await tap('谈判')
  // The values of the next condition can't be loaded. 谈判, chosen under 商机阶段, must not be sent
  // along with 客户状态 in their place.
  demo.interrupt('GetWycsByCsmcFv', { refuse: { code: '0001' } })
  await tap('客户状态')
  await tap('确定')
  await gone('加载中...')
  expect(asked().strqttj).not.toBe('jd')
  expect(asked().strqttjxx).toBe('')
})

test('a list opened without a connection gets its filters too once there is one', async () => {
  await openApp({
    at,
    prepare(demo) {
      for (const operation of ['GetKhxxListFv', 'GetKhxxGjzFv', 'GetKhxxQttjFv', 'GetListQyygbmbFv'])
        demo.interrupt(operation, { drop: true })
    },
  })
  await tap('重试')
  await see('李建国')
  await tap('客户名称')
  await see('客户编号')
  // The way back closes the menu, not the page.
  userGoesBack()
  await gone('客户编号')
  await tap('更多')
  await see('客户状态')
  await tap('员工')
  await see('翠苑店')
})

test('a changed customer shows up in the list when its user comes back', async () => {
  const { asked, company } = await openList()
  await tap('李建国')
  await tap('收藏')
  await tap('确定')
  await see('相关人员')
  // The new mark has to reach the company before the name is changed and the user goes back, or
  // the list could read the customer too early.
  await vi.waitFor(() => expect(company.customers[0]!.scxx).toBe('0'))
  company.customers[0]!.khmc = '李建国(新)'
  userGoesBack()
  await see('李建国(新)')
  expect(document.querySelector('.khxx')!.textContent).not.toContain('藏')
  // Only the changed customer is asked for, by kyid, and its row is replaced in place: ten rows
  // remain.
  expect(asked()).toMatchObject({ kyid: company.customers[0]!.id })
  expect(document.querySelectorAll('.khxx')).toHaveLength(10)
})

test('the list keeps its place when its user comes back from a follow-up', async () => {
  const { company, asked } = await openList()
  await tap('李建国')
  await tap('更多')
  await tap('写跟进')
  await tap('请选择跟进方式')
  await tap('电话')
  await type('请输入跟进内容', '周末再来复看一次')
  await tap('提交')
  await see('跟进记录')
  await pass(500)
  userGoesBack()
  await vi.waitFor(() => expect(asked()).toMatchObject({ kyid: company.customers[0]!.id }))
  expect(document.querySelectorAll('.khxx')).toHaveLength(10)
})

test('a changed customer that cannot be read again loads the list anew', async () => {
  const { company, demo, asked } = await openList()
  await tap('李建国')
  await tap('收藏')
  await tap('确定')
  await see('相关人员')
  await vi.waitFor(() => expect(company.customers[0]!.scxx).toBe('0'))
  // Hits the question for the single customer. The list then has to fall back on its first page,
  // with kyid empty again.
  demo.interrupt('GetKhxxListFv', { drop: true })
  userGoesBack()
  await vi.waitFor(() => expect(asked()).toMatchObject({ kyid: '', PageNo: '1' }))
  await see('李建国')
})

test('only who may add customers gets to the form', async () => {
  await openList('张磊')
  await tap('新增')
  await see('该用户没有新增权限')
  await openList('陈国栋')
  await tap('新增')
  await see('新建客户')
})

test.each([
  ['500', { body: '<html>', status: 500 as const }],
  ['page of a server on the way', { body: '<!doctype html>' }],
])('a %s is no refusal', async (_, answer) => {
  const { demo } = await openList()
  demo.interrupt('GetPopedomSubMkqxFv', answer)
  await tap('新增')
  await gone('加载中...')
  // An unreadable answer says nothing about the right, so it may not be reported as a refusal; the
  // next tap simply asks again.
  expect(page().queryByText('该用户没有新增权限')).toBeNull()
  await tap('新增')
  await see('新建客户')
})

test('without a login it leads to the login page', async () => {
  const { asked } = await openApp({ as: '', at })
  await see('登录信息已失效,请重新登录')
  await pass(1500)
  await see('登录')
  expect(asked('GetKhxxListFv')).toEqual([])
  // The login page replaces the list, so there is nothing to go back to.
  expect(document.querySelectorAll('.page')).toHaveLength(1)
})

test('review mode offers no new customers', async () => {
  // Written straight into localStorage, hence the JSON quotes around the value.
  await openApp({ at, prepare: () => localStorage.setItem('IsShwzh', '"1"') })
  await see(/共\d+条记录/)
  expect(page().queryByLabelText('新增')).toBeNull()
})

// gk 0 and 1 show the days left, with a missing syts read as 0; other values, the empty one too,
// give 淘宝池 without days. In the region a missing city leaves two blanks, and khxs is the first
// character after trimming. Marks appear only for 1, and a time loses its T and its fraction of a
// second.
test.each([
  [
    { gk: '0', syts: '12' },
    { kind: '私客', days: '(12天)' },
  ],
  [{ gk: '0' }, { kind: '私客', days: '(0天)' }],
  [
    { gk: '1', syts: '3' },
    { kind: '公客', days: '(3天)' },
  ],
  [
    { gk: '2', syts: '5' },
    { kind: '淘宝池', days: '' },
  ],
  [{ gk: '' }, { kind: '淘宝池', days: '' }],
  [{ sf: '浙江省', qx: '西湖区' }, { region: '浙江省  西湖区' }],
  [{ khmc: ' 李建国' }, { khxs: '李' }],
  [{ khmc: undefined }, { khmc: '', khxs: '' }],
  [
    { zjgjsj: '暂无', cs: '暂无' },
    { zjgjsj: '', region: '' },
  ],
  [{ sfzd: '1', scxx: '1', sfsd: '0' }, { marks: ['顶', '藏'] }],
  [{ zjgjsj: '2024-03-05T08:09:10.123' }, { zjgjsj: '2024-03-05 08:09:10' }],
])('shows %o as %o', (customer, shown) => {
  expect(khxxRow({ id: '1', ...customer }, 16)).toMatchObject({ ...shown, colour: 0 })
})

test('who has gone back before the service says what is allowed isn’t led to the form', async () => {
  const { demo } = await openApp({ above: '/pages/index/index', at })
  await see('李建国')
  // The answer takes 300 ms and the user leaves before it. After 400 ms it has arrived, and the
  // form must not open above the index page.
  demo.interrupt('GetPopedomSubMkqxFv', { delay: 300 })
  await tap('新增')
  userGoesBack()
  await pass(400)
  expect(opened()[0]).toBe('index')
})
