/*
 * Runs the app against a simulated service and checks the form that demands a follow-up before
 * phone numbers, contact edits, calls or the start of work. `openCustomer` starts on a customer's
 * page with the list below it, and `write` fills in and submits the form. The tests then look at
 * the visible page, the page stack and what the simulated company has stored. `dialled` is shared
 * by the tests and starts empty for each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stack, userGoesBack } from '@/framework/pages'
import { openApp, opened, page, pass, see, tap, type } from '@/testing/app'

type Opening = NonNullable<Parameters<typeof openApp>[0]>

/** The service wants a follow-up on this customer before its phones are seen or called. */
const customer = { strBdlb: '6', strBdbh: '213' }

/**
 * Two pages are open from the start, so the form becomes the third and the customer's page can be
 * read as `stack.at(-2)` while the form shows.
 */
const openCustomer = (prepare?: Opening['prepare']) =>
  openApp({
    above: '/packageB/pages/Khxx/KhgjList/KhgjList',
    at: '/pages/Khxx/KhxxDetail/KhxxDetail',
    query: { strKyid: customer.strBdbh },
    prepare,
  })

/**
 * Stops right after the tap on submit, so each test has to wait for the outcome that it expects.
 */
async function write() {
  await tap('请选择跟进方式')
  await tap('电话')
  await type('请输入跟进内容', '客户回电约周六看房')
  await tap('提交')
}

let dialled: string[]
beforeEach(() => {
  dialled = []
  vi.restoreAllMocks()
  // A click on a link is recorded instead of followed. That is how a phone call shows here: its
  // link has a `tel:` address.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    dialled.push(this.href)
  })
})

test('the customer’s numbers are shown after the follow-up, which stands on its page and in the list below', async () => {
  const { company } = await openCustomer()
  await tap('查看电话')
  await see('跟进方式')
  // When numbers are to be shown, the form offers neither a way back nor a call of its own.
  expect(page().queryByLabelText('返回')).toBeNull()
  expect(page().queryByText('隐号拨打')).toBeNull()
  await write()
  await see('新增跟进成功')
  await pass(2000)
  await see('客户回电约周六看房')
  await see(company.contacts.find(({ bdbh }) => bdbh === customer.strBdbh)!.sjhm)
  // The list lies under the customer's page and must have the new follow-up as well.
  userGoesBack()
  await see('客户回电约周六看房')
})

test('the contact whose phone is to be changed takes the place of the form, without a word', async () => {
  const { company } = await openCustomer()
  const { id: strId } = company.contacts.find(({ bdbh }) => bdbh === customer.strBdbh)!
  await tap('编辑联系人')
  await write()
  await vi.waitFor(() => expect(opened()).toEqual(['LxrUpdate', { strId, ...customer, strBmcklx: '1' }]))
  expect(page().queryByText('新增跟进成功')).toBeNull()
  // List, customer and contact form. A fourth page would mean that the follow-up form had stayed
  // below.
  expect(stack).toHaveLength(3)
})

// The call can be placed on the form, before anything is written, or follows the save by itself.
// In the first case the save must not dial again, so `dialled` still holds one address at the end.
test.each(['from the form', 'after it'])('a relay call is placed once, %s', async when => {
  const { company } = await openCustomer()
  const call = `tel:${company.callAccounts[0]!.relay}`
  await tap('隐号')
  await see('跟进方式')
  if (when === 'from the form') {
    await tap('隐号拨打')
    expect(dialled).toEqual([call])
  }
  await write()
  await see('新增跟进成功')
  await pass(2000)
  await see('客户回电约周六看房')
  await vi.waitFor(() => expect(dialled).toEqual([call]))
  expect(company.actionDemands.filter(({ bdlb }) => bdlb === '6').map(({ strBmcklx }) => strBmcklx)).toEqual([
    '1',
  ])
})

test.each(['from the form', 'after it'])('a privacy call is placed once, %s', async when => {
  const { demo, company } = await openCustomer()
  // The company may have calls already, so the test counts from here.
  const { length } = company.calls
  await tap('隐号拨打')
  await see('跟进方式')
  if (when === 'from the form') {
    await tap('隐号拨打')
    await vi.waitFor(() => expect(company.calls).toHaveLength(length + 1))
  }
  await write()
  await see('新增跟进成功')
  // The service counts it as a call like the other.
  expect(demo.calls.at(-1)!.fields).toMatchObject({ strBmcklx: '3', ...customer })
  await pass(2000)
  await see('客户回电约周六看房')
  await vi.waitFor(() => expect(company.calls).toHaveLength(length + 1))
  // This call shows up among the company's calls and goes through no link, unlike the relay call.
  expect(dialled).toEqual([])
})

test('a record’s page is only told that it may show its confidential fields', async () => {
  const { demo } = await openApp({
    above: '/packageC/pages/Znbd/ZnjlDetail/ZnjlDetail',
    at: '/packageB/pages/Khxx/GjAddQz/GjAddQz',
    query: { strBmcklx: '6', strBdlb: '14', strBdbh: '301' },
  })
  await tap('需要复看')
  await tap('看房满意')
  await write()
  await see('新增跟进成功')
  // The tags are sent in another order than they were tapped in, joined by a comma.
  expect(demo.calls.at(-1)!.fields).toMatchObject({ strBmcklx: '4', strGjbq: '看房满意,需要复看' })
  expect(stack.at(-2)!.fields.onloadsx).toBe(4)
})

const demandedAtLogin: Opening['prepare'] = ({ companies: [company] }) =>
  company.demandedFollowUps.push({ ygid: '101', bdlb: '6', bdbh: '201', mkmc: '7' })

test('a follow-up that is due before work starts leads to the home page', async () => {
  const { company } = await openApp({ prepare: demandedAtLogin })
  await see('跟进方式')
  await write()
  await see('新增跟进成功')
  await pass(2000)
  await page().findAllByText('工作圈')
  expect(opened()[0]).toBe('index')
  expect(company.demandedFollowUps).toEqual([])
})

test('it can be written when the login has ended meanwhile', async () => {
  const { company } = await openApp({ prepare: demandedAtLogin })
  await see('跟进方式')
  // Ends the login on the service's side while the form is open.
  company.sessions.length = 0
  await write()
  await see('新增跟进成功')
})

test.each(['the first answer', 'a later one'])(
  'one that nobody can write keeps nobody from working: %s says so',
  async when => {
    const { asked } = await openApp({
      prepare(demo) {
        demandedAtLogin(demo)
        // Without any way of following up to choose, the form can't be completed.
        demo.companies[0].valueLists['跟进方式'] = []
        // Drops the first request alone, so the empty list arrives with the retry.
        if (when === 'a later one') demo.interrupt('GetWycsByCsmcFv', { drop: true, times: 1 })
      },
    })
    if (when === 'a later one') await tap('加载失败，点击重试')
    await vi.waitFor(() => expect(opened()).toEqual(['index', { withoutFollowUp: '1' }]))
    await page().findAllByText('工作圈')
    await pass(1000)
    expect(opened()[0]).toBe('index')
    // The demand was never met, yet the home page must not lead to a second check.
    expect(asked('CheckLoginQzgjFv')).toHaveLength(1)
    expect(page().queryByText('新增跟进成功')).toBeNull()
  },
)

test.each(['0001', '1001', '9999'])(
  'ways that are refused with %s open nothing, and can be loaded again',
  async code => {
    const { demo } = await openCustomer()
    await see('查看电话')
    // Set once the customer's page is there, so it hits the request made by the tap. It holds for
    // one request, which is why the retry succeeds.
    demo.interrupt('GetWycsByCsmcFv', { refuse: { code } })
    await tap('查看电话')
    await see('加载失败，点击重试')
    // Even after three seconds the form is still open and the page below has not been told to show
    // the phone.
    await pass(3000)
    expect([opened()[0], stack.at(-2)!.fields.isshowphone]).toEqual(['GjAddQz', false])
    await tap('加载失败，点击重试')
    await see('面谈')
  },
)
