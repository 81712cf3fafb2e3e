/*
 * Drives the application lists and forms through their visible texts, against a demo service that
 * runs along with the app. `open` starts the app at a page, and `apply` goes on from there to the
 * form of one type. The tests then check the screen, the recorded requests and the demo's company,
 * whose data the app's requests change. Faults are set with `demo.interrupt` before the tap that
 * is to meet them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { choose, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Demo } from '../../../demo'
import { now } from '../../../demo/dates'
import { linkId } from '../../../demo/formFields'
import { of } from '../../../demo/subjects/media'

const folder = '/packageA/pages/Company'

interface Opening {
  as?: string
  query?: object
  above?: string[]
  prepare?(demo: Demo): void
}

/**
 * An entry of `above` may carry a query: "WdsqSubList?strBdlb=14" has its folder cut at the
 * question mark and becomes ".../WdsqSubList/WdsqSubList?strBdlb=14".
 */
const open = (name: string, { as, query, above, prepare }: Opening = {}) =>
  openApp({
    as,
    above: (above ?? ['WdsqList']).map(one => `${folder}/${one.split('?')[0]}/${one}`),
    at: `${folder}/${name}/${name}`,
    query: { ...query },
    prepare,
  })

const picture = (name: string) => new File([name], `${name}.png`, { type: 'image/png' })

/** Opens the form of a new application of a type, under the list that it was asked for from. */
async function apply(lcmc: string, { above = ['WdsqList'], query, prepare }: Opening = {}) {
  // Assigned inside `prepare`, which the compiler can't follow, hence the `!`. Within this
  // function it hides the imported `type`.
  let type!: { id: string }
  const app = await open('WdsqAddList', {
    above,
    query,
    // The type is looked up before the caller's own `prepare` runs, so that one may still change
    // it.
    prepare(demo) {
      type = demo.companies[0].applicationTypes.find(one => one.lcmc === lcmc)!
      prepare?.(demo)
    },
  })
  await tap(lcmc)
  await see('申请人')
  return { ...app, type }
}

/** Puts a picture into the slot of that name. */
async function attach(slot: string, name: string) {
  page().getByLabelText(slot).click()
  await choose(picture(name))
}

beforeEach(() => {
  // Counts anew for each test and gives each picture an address of its own: blob:1, blob:2.
  let count = 0
  URL.createObjectURL = vi.fn(() => `blob:${++count}`)
  URL.revokeObjectURL = vi.fn()
})

test('the list opens with what the user has applied for; filters widen it', async () => {
  const { asked, company } = await openApp({ at: `${folder}/WdsqList/WdsqList` })
  const [me] = company.employees
  await see(/^共1\d条记录$/)
  expect(asked('GetWdsqListFv')[0]).toMatchObject({
    strBmlx: 'sqrbh',
    strBmbh: me!.bmbh,
    strYgbh: me!.id,
    strRqlx: '',
    strKssj: expect.stringMatching(/^\d{4}-\d\d-\d\d$/),
    strGjzlx: 'lcmc',
    PageSize: '10',
  })
  await tap('王敏')
  await tap('全部')
  await see('员工')
  await tap('日期')
  // The text stands in several filter panels by now; the one to click is the first outside a
  // hidden section.
  page()
    .getAllByText('全部')
    .find(one => one.closest('section')?.style.display !== 'none')!
    .click()
  await vi.waitFor(() =>
    expect(asked('GetWdsqListFv').at(-1)).toMatchObject({
      strBmlx: '',
      strBmbh: '',
      strYgbh: '',
      strKssj: '',
    }),
  )
})

// In the first case both obstacles hold, the missing right and the node in effect. That the
// message about the right appears proves the order of the checks.
test.each<[string, object, string | RegExp]>([
  ['the right is asked first', { as: '张磊', nysh: true }, '该用户没有修改权限'],
  ['a node in effect keeps it as it is', { nysh: true }, '当审核节点已经生效,不能修改'],
  ['else it can be edited', {}, '提交'],
])('editing: %s', async (_, { as, nysh }: { as?: string; nysh?: boolean }, text) => {
  await open('WdsqSubList', {
    as,
    above: [],
    query: { strBdlb: '14', strBdbh: '301' },
    prepare({ companies: [company] }) {
      const [one] = company.applications.filter(({ bdbh, nodes }) => bdbh === '301' && nodes.length > 1)
      // Makes the first employee the applicant, so the two cases without `as` get past the right.
      Object.assign(one!, { sqrbh: company.employees[0]!.id })
      for (const node of one!.nodes) node.sfsh = nysh ? '1' : '0'
      company.applications = [one!]
    },
  })
  await tap('编辑')
  await see(text)
})

test('an application goes only after its own question, and the service hears who deletes it', async () => {
  const { company, demo } = await open('WdsqSubList', {
    above: [],
    query: { strBdlb: '14', strBdbh: '301' },
    prepare({ companies: [company] }) {
      const [me, other] = company.employees
      company.applications = company.applications.filter(({ bdbh }) => bdbh === '301').slice(0, 2)
      // One application for each of two employees: the list then holds a row that the user may
      // delete and one that he may not.
      company.applications.forEach((one, i) => (one.sqrbh = [me!, other!][i]!.id))
    },
  })
  const [mine, others] = company.applications
  await see('我的申请')
  const [deleteMine, deleteOthers] = await page().findAllByRole('button', { name: '删除' })
  deleteMine!.click()
  await see('是否删除该条信息?')
  await tap('取消')
  deleteOthers!.click()
  await see('该用户没有删除权限')
  // Neither the cancelled question nor the refused right may have removed anything.
  expect(company.applications).toEqual([mine, others])
  deleteMine!.click()
  await tap('确定')
  await see('我的申请删除成功')
  expect(company.applications).toEqual([others])
  expect(demo.calls.find(({ operation }) => operation === 'DelWdsqFv')!.fields.strId).toBe(mine!.id)
})

// The slot 补充材料 stays empty here, and the application is still accepted.
test('only what is required has to be attached', async () => {
  const { company } = await apply('合同用印')
  await type('合同编号', 'YY-1')
  await type('用印份数', '2')
  await attach('合同扫描件', 'contract')
  await tap('提交')
  await see('新增合同用印成功')
  expect(company.applications[0]!.values).toMatchObject({ 合同编号: 'YY-1' })
})

test('a type with every kind of field: what is shown is stored, and a lost picture is sent again alone', async () => {
  const { company, demo, asked, type: sealing } = await apply('合同用印')
  await see('合同编号')
  await tap('提交')
  // Exactly one message may stand there, though other required entries are empty too.
  await vi.waitFor(() => expect(page().getAllByText('请输入合同编号')).toHaveLength(1))
  await type('合同编号', 'YY-1')
  await type('用印份数', '2')
  // With the texts filled in, the same button gets as far as the slots, whose `fault` names the
  // first required one without a picture.
  await tap('提交')
  await see('请选择合同扫描件')

  await tap('签约客户')
  await tap(/李建国/)
  await tap('托管房源')
  await tap(/翠湖花园 6幢/)
  await see('翠湖花园 6幢 1202')
  // Its contract is about another flat, whose name would come without its id.
  await tap('托管合同')
  await tap(/TG2024002/)
  await see('翠湖花园 6幢 1202')
  await attach('合同扫描件', 'first')
  // The second picture has to replace the first in its slot; only contract.png may turn up among
  // the stored files below.
  await attach('合同扫描件', 'contract')
  await tap('请选择类型')
  await tap('合同')
  await attach('补充材料', 'more')

  // Loses one upload, after the application itself has been filed.
  demo.interrupt('AddWjjlForAndroidFv', { drop: true })
  await tap('提交')
  await see('合同扫描件未上传，请再次提交')
  await see(/申请已保存/)
  // The page underneath is marked already now, because the application exists even while a picture
  // is missing.
  expect(stack[0]!.fields.onloadsx).toBe(1)
  await tap('提交')
  await see('新增合同用印成功')
  await pass(1000)
  await see('查看合同用印')
  expect(opened()).toEqual(['WdsqXq', { strId: company.applications[0]!.id, strLcmc: '合同用印' }])

  // Submitted again after the failure, yet filed once: the second try goes on with the stored
  // application.
  expect(asked('AddWdsqFv')).toHaveLength(1)
  const { id, lxid, values } = company.applications[0]!
  const flat = company.records[0]!
  expect(lxid).toBe(sealing.id)
  // A linked field is stored twice, as the text shown under its own name and as the record's id
  // under `linkId` of that name.
  expect(values).toMatchObject({
    合同编号: 'YY-1',
    用印份数: '2',
    是否加急: '否',
    签约客户: '李建国',
    [linkId('签约客户')]: company.customers[0]!.id,
    托管合同: 'TG2024002',
    托管房源: flat.title,
    [linkId('托管房源')]: flat.id,
  })
  // Two uploads in the first try and one in the second: 补充材料 was stored at once and isn't sent
  // again.
  expect(asked('AddWjjlForAndroidFv')).toHaveLength(3)
  const files = of(company.attachments, '13', id).map(({ wjmc, wjlx, wjlj }) => [
    wjmc,
    wjlx,
    company.uploads.find(({ path }) => path === wjlj)?.name,
  ])
  // Sorted, as the picture that was sent again is stored after the other.
  expect(files.sort()).toEqual([
    ['合同扫描件', '合同', 'contract.png'],
    ['补充材料', '', 'more.png'],
  ])
})

test('whoever goes back with nothing but a picked picture is asked first', async () => {
  await apply('合同用印')
  await see('合同编号')
  await attach('合同扫描件', 'contract')
  await see('名称')
  await tap('返回')
  await see('内容还没有提交，是否离开?')
})

// With "drop" the application never gets stored; with "loseAnswer" it is stored and only the reply
// is missing. The form can't tell them apart at first, so both show the same failure.
test.each(['drop', 'loseAnswer'] as const)(
  'an application is filed once after a lost connection (%s)',
  async how => {
    const query = { strBdlb: '14', strBdbh: '301' }
    const { company, demo } = await apply('费用报销', {
      above: ['WdsqSubList?strBdlb=14&strBdbh=301'],
      query,
    })
    await type('报销金额', '88')
    demo.interrupt('AddWdsqFv', { [how]: true })
    await tap('提交')
    await see('新增失败')
    // The same is applied for at the computer, for another record.
    const { id: lxid } = company.applicationTypes.find(({ lcmc }) => lcmc === '费用报销')!
    const mine = company.applications.find(({ sqrbh }) => sqrbh === company.employees[0]!.id)!
    const sqsj = now()
    // Same type, applicant and time, but about record 302. It must not pass for the lost
    // application: after "drop" no question is expected, and the second try has to file.
    company.applications.push({ ...mine, id: 'other', lxid, bdlb: '14', bdbh: '302', sqsj, values: {} })
    await tap('提交')
    if (how === 'loseAnswer') await tap('不新增')
    await see('新增费用报销成功')
    await pass(1000)
    // Back in the record's list, which has it.
    await see('我的申请')
    const filed = company.applications.filter(({ values }) => values['报销金额'] === '88')
    // Comparing with a list of one also checks the count, so a second copy would fail here.
    expect(filed).toMatchObject([{ bdlb: '14', bdbh: '301' }])
    expect(stack).toHaveLength(1)
  },
)

test('nothing is filed before the fields have come; a type may have none', async () => {
  const { company, asked } = await apply('借用会议室', {
    prepare(demo) {
      demo.companies[0]!.applicationTypes.find(({ lcmc }) => lcmc === '借用会议室')!.fields = []
      demo.interrupt('GetWdsqGlzdFv', { drop: true })
    },
  })
  await see('重试')
  await tap('提交')
  // The first submit only fetches the fields again, which makes two requests; filing has to wait
  // for another tap.
  await vi.waitFor(() => expect(asked('GetWdsqGlzdFv')).toHaveLength(2))
  await vi.waitFor(() => expect(visibleText()).not.toContain('加载'))
  expect(asked('AddWdsqFv')).toEqual([])
  await tap('提交')
  await see('新增借用会议室成功')
  expect(company.applications[0]!.values).toEqual({})
})

const noTypes = /当前无有效的申请表单可以填写/
test('only a company without types is sent to the computer', async () => {
  const { company, demo } = await open('WdsqAddList', {
    prepare: demo => demo.interrupt('GetWdsqLxListFv', { drop: true }),
  })
  await see('网络请求失败，请重试')
  expect(page().queryByText(noTypes)).toBeNull()
  company.applicationTypes = []
  // The delay keeps the retry pending, so the next check sees the page while it loads: the hint
  // may not show before the empty list has really come.
  demo.interrupt('GetWdsqLxListFv', { delay: 100 })
  await tap('重试')
  expect(page().queryByText(noTypes)).toBeNull()
  await see(noTypes)
})

test('an edit keeps what it leaves alone, its places and links too, and can empty a field', async () => {
  const { company, asked } = await open('WdsqList', { above: [] })
  // Needs an application that may be edited, so all nodes pending and the user as applicant, and
  // one with a linked flat whose id could get lost.
  const one = company.applications.find(({ nodes, sqrbh, values }) => {
    const isNew = nodes.every(({ sfsh }) => sfsh === '0')
    return isNew && sqrbh === company.employees[0]!.id && values['托管房源']
  })!
  Object.assign(one.values, { 省份: '江苏省', 城市: '南京市', 区县: '玄武区' })
  // A copy, since the update changes `one.values` itself.
  const before = { ...one.values }
  company.applications = [one]
  // The list was loaded before the data were changed; searching fetches it again.
  await tap('搜索')
  await see('共1条记录')
  await tap('编辑')
  await see('编辑合同用印')
  expect(page().queryByText('合同扫描件')).toBeNull()
  await type('合同金额', '')
  await tap('提交')
  await see('申请修改成功')
  // Compares all values exactly: places and link ids must survive, and the emptied amount stays as
  // an empty text.
  expect(one.values).toEqual({ ...before, 合同金额: '' })
  expect(asked('UpdateWdsqFv')).toHaveLength(1)
})

test('what a request has no room for is named before anything is sent', async () => {
  const { asked } = await apply('固定资产盘点')
  // Fills 41 fields; the question names 资产41 as left out, and while it is unanswered nothing may
  // be filed.
  for (let i = 1; i <= 41; i++) await type(`资产${i}`, '1')
  await tap('提交')
  await see(/资产41。是否继续/)
  expect(asked('AddWdsqFv')).toEqual([])
})
