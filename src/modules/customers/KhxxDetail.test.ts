/*
 * Opens the detail page of a chosen demo customer and checks what it shows, asks of the service,
 * dials and opens. Tests go through openCustomer, which places the page above the list and hands
 * back the live demo records together with `asked`, the questions sent so far. Outcomes are
 * therefore read in four places: the visible text, the demo company's data, the page stack and
 * `dialled`. Pages that would be opened on top are not played through; comeBack stands in for them
 * by writing their result into the detail. The last two tests call shownFields and staffOf
 * directly, without a page.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { EventBus } from '@/designs/company/EventBus'
import { goBack, stack } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { resumeSession } from '@/service/session'
import { gone, openApp, opened, page, pass, see, tap, visibleText } from '@/testing/app'
import type { Demo } from '../../../demo'
import type { Company } from '../../../demo/company'
import { type KhxxDetail, shownFields, staffOf } from './customerDetail'

/** Ids of customers of the demo company. */
const customers = {
  full: '201',
  public: '204',
  lockedByColleague: '205',
  bare: '207',
  followUpDemanded: '213',
}

/**
 * Without `as` the user is the company's first employee, which is why tests about rights and phone
 * numbers refer to employees[0]. `customer` is a key of the table above, not an id, and falls back
 * to `full`.
 */
interface Opening {
  as?: string
  customer?: keyof typeof customers
  prepare?: (company: Company, demo: Demo) => void
}

async function openCustomer({ as, customer = 'full', prepare }: Opening = {}) {
  const strKyid = customers[customer]
  const app = await openApp({
    as,
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: '/pages/Khxx/KhxxDetail/KhxxDetail',
    query: { strKyid },
    prepare: demo => prepare?.(demo.companies[0], demo),
  })
  // The record is looked up in the company rather than copied, so a test can change it behind the
  // page's back and can see what the service wrote to it.
  return { ...app, customer: app.company.customers.find(({ id }) => id === strKyid)! }
}

/**
 * The page opens only after the service has answered, so its name is polled. opened() gives the
 * name of the top page first and its query second.
 */
const followUpPage = () => vi.waitFor(() => expect(opened()[0]).toBe('GjAddQz'))

/** The page on top writes into the one below and goes back. */
function comeBack(fields: object) {
  // The fields have to be written before going back: at(-2) is the page below only as long as the
  // upper one is still on the stack.
  Object.assign(stack.at(-2)!.fields, fields)
  goBack()
}

let dialled: string[]
beforeEach(() => {
  dialled = []
  // Restoring comes before the new spy, since it would otherwise remove that one too. It also
  // undoes what an earlier test replaced, such as play and pause of the media elements.
  vi.restoreAllMocks()
  // The page dials by clicking a link with a tel: address. The replacement keeps the address and
  // follows nothing; it is a plain function because an arrow function would not receive the link
  // as `this`.
  vi.spyOn(HTMLAnchorElement.prototype, 'click').mockImplementation(function (this: HTMLAnchorElement) {
    dialled.push(this.href)
  })
})

test('shows who the customer is, with contacts, follow-ups and staff', async () => {
  await openCustomer()
  await see('[KH20240900] 李建国')
  for (const text of ['私客', '意向', '顶', '李先生', '139*******1', '维护人', '审核人'])
    page().getAllByText(text)
  expect(visibleText()).not.toContain('锁定人')
  await see('希望近地铁，楼层不要太低。')
})

test('a customer without contacts and follow-ups says so, and offers no numbers to see', async () => {
  await openCustomer({ customer: 'bare' })
  await see('联系人信息')
  // One for the contacts and one for the follow-ups.
  expect(page().getAllByText('暂无数据')).toHaveLength(2)
  expect(page().queryByText('查看电话')).toBeNull()
  await tap('新增电话')
  expect(opened()[0]).toBe('LxrAdd')
})

test('the contacts’ numbers are shown with the service’s leave, which is written down, and hidden without asking', async () => {
  const { company, customer, asked } = await openCustomer()
  await see('李先生')
  // The page shows this number masked, as 139*******1, until the service has agreed, so finding it
  // in full proves that the answer was used.
  const number = company.contacts[0]!.sjhm
  await tap('查看电话')
  await see(number)
  expect(asked('GetDhYhQzgjFv')).toMatchObject([{ strBdbh: customer.id, strGp: '0', strBmcklx: '1' }])
  await vi.waitFor(() =>
    expect(company.accessLog).toMatchObject([{ zyid: customer.id, cznr: '查看电话', czr: '王敏' }]),
  )
  await tap('查看电话')
  await gone(number)
  // Still the one question from showing them: the second tap only hides the numbers.
  expect(asked('GetDhYhQzgjFv')).toHaveLength(1)
})

test('when a follow-up is demanded, the numbers are shown after it', async () => {
  const { company, customer } = await openCustomer({ customer: 'followUpDemanded' })
  const contact = company.contacts.find(({ bdbh }) => bdbh === customer.id)!
  await tap('查看电话')
  await followUpPage()
  const address = { strBdlb: '6', strBdbh: customer.id }
  // An empty strId stands for looking at the numbers of the whole customer; editing, further down,
  // sends the contact's id and cklx xgdh instead of ckdh.
  expect(opened()).toEqual(['GjAddQz', { strBmcklx: '1', cklx: 'ckdh', strId: '', ...address }])
  comeBack({ isshowphone: true })
  await see(contact.sjhm)
  // The follow-up page reports back through isshowphone, and the numbers then appear without an
  // entry in the access log.
  expect(company.accessLog).toEqual([])

  await tap('编辑联系人')
  await followUpPage()
  expect(opened()[1]).toMatchObject({ strBmcklx: '1', cklx: 'xgdh', strId: contact.id })
})

test('without a connection a tap on the phones says so', async () => {
  const { demo } = await openCustomer()
  await see('李先生')
  demo.interrupt('GetDhYhQzgjFv', { drop: true })
  await tap('查看电话')
  await see('网络请求失败，请重试')
  expect(opened()[0]).toBe('KhxxDetail')
})

test('a relay call dials the number that the service gives', async () => {
  const { company, customer, asked } = await openCustomer()
  const { relay } = company.callAccounts[0]!
  await tap('隐号')
  // What is dialled is the relay number from the answer. The contact's own number travels only in
  // the question, as strCalled.
  await vi.waitFor(() => expect(dialled).toEqual([`tel:${relay}`]))
  expect(asked('NewCallBackFv')).toMatchObject([
    { strCalled: company.contacts[0]!.sjhm, strBdbh: customer.id },
  ])
})

test('a relay call for which a follow-up is demanded gets its number first and is placed after it', async () => {
  const { company, customer, asked } = await openCustomer({ customer: 'followUpDemanded' })
  const { sjhm } = company.contacts.find(({ bdbh }) => bdbh === customer.id)!
  const { relay } = company.callAccounts[0]!
  await tap('隐号')
  await followUpPage()
  expect(opened()).toEqual([
    'GjAddQz',
    { strBmcklx: '3', strBdlb: '6', strBdbh: customer.id, yhbddh: sjhm, fhphone: relay },
  ])
  // The relay number is already known here, as fhphone shows, but the call has to wait until the
  // follow-up page returns with isyhbddh.
  expect(dialled).toEqual([])
  comeBack({ isyhbddh: true, yhbddh: sjhm })
  await vi.waitFor(() => expect(dialled).toEqual([`tel:${relay}`]))
  // And only once, whatever page its user comes back from.
  await tap('通话')
  comeBack({})
  await pass(100)
  // One question fetched the number for the follow-up page and one placed the call after it. Had
  // the returned fields stayed in force, coming back from 通话 would have added a third.
  expect(asked('NewCallBackFv')).toHaveLength(2)
})

test('without a relay number nothing opens', async () => {
  await openCustomer({
    customer: 'followUpDemanded',
    prepare: company => (company.callAccounts[0]!.relay = ''),
  })
  await tap('隐号')
  // The number is asked for before the follow-up, so its absence is told at once and the user
  // isn't made to write a follow-up for a call that can't take place.
  await see('隐号号码未开启')
  expect(opened()[0]).toBe('KhxxDetail')
})

test.each(['1', '0'])('a privacy call is signed with the secret of account %s', async sfsx_hw => {
  const { company, customer, asked } = await openCustomer({
    prepare(company) {
      company.callAccounts[0]!.sfsx_hw = sfsx_hw
      // Emptied because toMatchObject compares the length of arrays too: exactly the one new call
      // may be in there.
      company.calls = []
    },
  })
  await tap('隐号拨打')
  // The company writes down only calls whose signature is right.
  await vi.waitFor(() => expect(company.calls).toMatchObject([{ bdbh: customer.id, calleeNum: customer.dh }]))
  expect(asked('NewCallBack_HwFv')).toMatchObject([{ callerNbr: `+86${company.employees[0]!.ygdh}` }])
  // The service sets up a privacy call itself, so the phone follows no tel: link.
  expect(dialled).toEqual([])
})

test('after its follow-up a privacy call is placed as one', async () => {
  const { company, customer, asked } = await openCustomer({ customer: 'followUpDemanded' })
  await tap('隐号拨打')
  await followUpPage()
  // strBmcklx tells the follow-up page what it is for: 1 for seeing or editing numbers, 3 for a
  // relay call, 4 for a privacy call. Only the last carries sfsx_hw and bindNbr.
  expect(opened()[1]).toEqual({
    strBmcklx: '4',
    strBdlb: '6',
    strBdbh: customer.id,
    yhbddh: customer.dh,
    sfsx_hw: '1',
    fhphone: company.employees[0]!.ygdh,
    bindNbr: company.callAccounts[0]!.zjhm_hw,
  })
  comeBack({ isyhbddh: true, yhbddh: customer.dh })
  await vi.waitFor(() => expect(company.calls[0]).toMatchObject({ calleeNum: customer.dh }))
  // Both kinds of call return with the same fields, isyhbddh and yhbddh. The page has to remember
  // which kind was begun, or this one would go out as a relay call.
  expect(asked('NewCallBackFv')).toEqual([])
})

test('the own phone is shown without asking, and can then be dialled and copied', async () => {
  const { company, customer, asked } = await openCustomer()
  await tap('显示电话')
  await tap('拨打电话')
  expect(dialled).toEqual([`tel:${customer.dh}`])
  await tap('复制电话')
  await see('电话已复制！')
  expect(await navigator.clipboard.readText()).toBe(customer.dh)
  // The customer's own number came with the record, so showing it neither asks for leave nor
  // leaves a trace in the log, unlike the numbers of the contacts.
  expect([asked('GetDhYhQzgjFv'), company.accessLog]).toEqual([[], []])
})

test('where the service writes that there is nothing, nothing is shown and nobody can be called', async () => {
  await openCustomer({
    prepare({ customers: [customer], contacts, followUps }) {
      // The service writes 暂无 where it has no value. Taken literally it would be printed and, for
      // a number, offered for dialling.
      Object.assign(customer!, { dh: '暂无', ywlb: '暂无', khly: '暂无', dj: '暂无' })
      for (const one of contacts) one.sjhm = '暂无'
      for (const one of followUps) one.gjfs = '暂无'
    },
  })
  await see('李先生')
  expect(visibleText()).not.toContain('暂无')
  expect(page().queryByText('拨号')).toBeNull()
  expect(page().queryByLabelText('显示电话')).toBeNull()
})

test('what a colleague has locked can be dialled, but neither seen nor called through the service', async () => {
  await openCustomer({ customer: 'lockedByColleague' })
  await see('锁定人')
  expect(page().queryByLabelText('显示电话')).toBeNull()
  expect(page().queryByText('隐号')).toBeNull()
  await tap('查看电话')
  await see('用户没有查看电话权限')
  // Dialling goes through the phone alone, so the lock that hides the number and the service calls
  // does not stop it.
  await tap('拨号')
  expect(dialled).toHaveLength(1)
})

test('in some statuses nobody calls through the service', async () => {
  await openCustomer({ prepare: company => (company.customers[0]!.zt = '已成交') })
  await see('李先生')
  expect(page().queryByText('隐号')).toBeNull()
  expect(page().queryByLabelText('隐号拨打')).toBeNull()
})

test('marks change after a question, without loading the customer again', async () => {
  const { customer, asked } = await openCustomer()
  await tap('置顶')
  await see('确定取消置顶吗？')
  await tap('取消')
  // Cancelling the question must send nothing; the same tap is then repeated and confirmed, which
  // sends Czlx 0 for taking the mark off.
  expect(asked('ZdxxByBdlbBdbhFv')).toEqual([])
  await tap('置顶')
  await tap('确定')
  await gone('顶')
  expect(asked('ZdxxByBdlbBdbhFv')).toMatchObject([{ strBdlb: '6', strBdbh: customer.id, Czlx: '0' }])

  await tap('锁定')
  await tap('确定')
  await see('锁')
  expect(customer.sfsd).toBe('1')
  // Whoever locked the customer can go on calling.
  page().getAllByText('隐号')
  // Only the first load: the page changes its marks itself once the service has agreed.
  expect(asked('GetKhxxListByIdFv')).toHaveLength(1)
})

test('a mark that the service refuses stays as it was, with the reason', async () => {
  await openCustomer({ customer: 'lockedByColleague' })
  await tap('锁定')
  await tap('确定')
  await see(/^该客户已被.+锁定/)
  page().getByText('锁')
})

test('every entry of the bar and the menu opens its page for this customer', async () => {
  const { company, customer } = await openCustomer()
  const address = { strBdlb: '6', strBdbh: customer.id }
  const { khbh } = customer
  const form = company.forms[0]!
  // Label of the entry, page it opens and the query expected there. The query is compared as a
  // whole, so a parameter too many fails just like a missing one.
  const exits: [entry: string, page: string, query: object][] = [
    ['跟进', 'KhgjSubList', { kybh: khbh, ...address }],
    ['提醒', 'KhtxSubList', { kybh: khbh, ...address }],
    ['通话', 'KhgjSubList', { kybh: khbh, ...address, currentTab: '1' }],
    ['任务', 'KhrwSubList', address],
    ['跟进记录', 'KhgjSubList', { kybh: khbh, ...address }],
    ['变更维护人', 'SetWhr', { ...address, whrmc: '王敏', whrbh: customer.whrbh }],
    ['变更录入人', 'SetLrr', { ...address, djrmc: '王敏', djrbh: customer.djrbh }],
    ['修改信息', 'KhUpdate', { strKyid: customer.id }],
    ['变更状态', 'SetZt', { strKyid: customer.id, zt: '意向' }],
    ['写跟进', 'KhgjAdd', { ...address, khbh }],
    ['写提醒', 'KhtxAdd', { ...address, khbh }],
    ['工作圈', 'ZnjlGzrz', { ...address, strBdmc: '工作圈', strBdid: '' }],
    ['图片列表', 'ZnjlTp', { ...address, strBdmc: '图片', strBdid: '' }],
    ['日程列表', 'ZnjlRcxx', { ...address, strBdmc: '日程', strBdid: '' }],
    ['智能任务', 'ZnrwSubList', { ...address, strBdmc: '智能任务', strBdid: '' }],
    ['付款列表', 'FkglSubList', { ...address, strBdmc: '付款', strBdid: '' }],
    ['收款列表', 'SkglSubList', { ...address, strBdmc: '收款', strBdid: '' }],
    ['约看列表', 'YkglSublList', { ...address, strBdmc: '约看', strBdid: '' }],
    ['带看列表', 'DkglSubList', { ...address, strBdmc: '带看', strBdid: '' }],
    ['面访列表', 'ZnjlMfList', { ...address, strBdmc: '面访', strBdid: '' }],
    [
      `${form.mkmc}列表`,
      'ZnjlSuList',
      { mkmc: form.mkmc, bdid: form.id, strBdlb: '14', strBdbh: customer.id },
    ],
  ]
  await see('相关人员')
  for (const [entry, name, query] of exits) {
    // An entry that isn't on the page yet is looked for in the menu. The pattern is tied to the
    // end of the name: 跟进$ fits 跟进 but not 跟进记录, and text in front of the label does no harm.
    if (!page().queryByRole('button', { name: new RegExp(`${entry}$`) })) await tap('更多')
    await tap(new RegExp(`${entry}$`))
    expect(opened()).toEqual([name, query])
    goBack()
    await see('更多')
  }
  await tap('更多')
  await see('图片列表')
  // The menu takes a step of the browser's history, so going back closes it and leaves the page
  // open.
  history.back()
  await gone('图片列表')
  expect(opened()[0]).toBe('KhxxDetail')
})

test('an entry of the company without a title is no part of the menu', async () => {
  // One entry has a null title and the other a good one. 面访列表, the title with 列表 added, must still
  // turn up, so the bad entry may not spoil the rest.
  const returnModel = [
    { txtitle: null, txvalue: '' },
    { txtitle: '面访', txvalue: '' },
  ]
  await openCustomer({
    prepare: (_, demo) => demo.interrupt('GetKhxxGllbByIdFv', { body: JSON.stringify({ returnModel }) }),
  })
  await tap('更多')
  await see('面访列表')
})

test('a trainee is told which rights are missing', async () => {
  await openCustomer({ as: '张磊', customer: 'public' })
  await see('相关人员')
  for (const [entry, refusal] of [
    ['拨号', '用户没有拨打电话权限'],
    ['新增电话', '用户没有新增电话权限'],
    ['编辑联系人', '用户没有修改电话权限'],
    ['变更维护人', '用户没有变更维护人权限'],
    ['变更录入人', '用户没有变更录入人权限'],
    ['修改信息', '用户没有修改信息权限'],
    ['变更状态', '用户没有变更状态权限'],
    ['写提醒', '用户没有新增提醒权限'],
  ] as const) {
    if (!page().queryByRole('button', { name: entry })) await tap('更多')
    await tap(entry)
    await see(refusal)
  }
  // Checked after the whole round: had a refused entry opened its page nonetheless, that page
  // would be on top.
  expect(opened()[0]).toBe('KhxxDetail')
})

test('a recording plays once the service has it, until it ends or another one is played', async () => {
  const players: HTMLMediaElement[] = []
  // Nothing is really played. The replacement notes the element, so the last one in `players` is
  // what was started most recently.
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (
    this: HTMLMediaElement,
  ) {
    players.push(this)
  })
  const pause = vi.spyOn(HTMLMediaElement.prototype, 'pause')
  // The Swedish locale writes a local time as 2024-03-04 10:20:00, with the date first. Times are
  // counted back from now because a recording takes a while to arrive: after 20 minutes it is
  // still missing here, after 40 it is there.
  const ended = (minutes: number) => new Date(Date.now() - minutes * 60_000).toLocaleString('sv')
  const { demo } = await openCustomer({
    as: '陈国栋',
    prepare(company) {
      const calls = company.calls.filter(({ bdbh }) => bdbh === customers.full).slice(0, 4)
      const changes = [
        { endTime: ended(20), recordUrl: '/late.wav' },
        { endTime: ended(40), recordUrl: '/early.wav' },
        { endTime: '', recordUrl: 'https://elsewhere.example/open.wav' },
        { recordUrl: '', duration: '' },
      ]
      // Only the follow-ups of these four calls are kept, in the order of `changes`, so that the
      // play buttons can be told apart by position. The fourth has no recordUrl and gets no
      // button, which leaves three.
      company.followUps = calls.map((call, i) => {
        Object.assign(call, changes[i])
        return company.followUps.find(({ thid }) => thid === call.id)!
      })
    },
  })
  await see('跟进记录')
  // Nothing was recorded of the last call.
  const [late, early, open] = page().getAllByLabelText('播放')
  expect(page().getAllByLabelText('播放')).toHaveLength(3)
  late!.click()
  await see('录音未同步,请在PC端同步')
  expect(play).not.toHaveBeenCalled()

  early!.click()
  await page().findByLabelText('暂停')
  // A bare path is looked up under /recordings, whereas a full address, as in the next case, is
  // used as it stands.
  expect(players.at(-1)!.src).toMatch(/\/recordings\/early\.wav$/)
  open!.click()
  await vi.waitFor(() => expect(players.at(-1)!.src).toBe('https://elsewhere.example/open.wav'))
  expect(page().getAllByLabelText('暂停')).toHaveLength(1)

  // The latest tap counts, even when an earlier one is answered after it.
  demo.interrupt('CheckMkczqx', { delay: 200 })
  early!.click()
  late!.click()
  await see('录音未同步,请在PC端同步')
  // The question for the early recording is held up for 200 ms while the late one is answered at
  // once. Waiting 300 ms lets the overtaken answer come in, and it must not start its recording
  // any more.
  await pass(300)
  expect(players.at(-1)!.src).toBe('https://elsewhere.example/open.wav')

  players.at(-1)!.dispatchEvent(new Event('ended'))
  await vi.waitFor(() => expect(page().queryByLabelText('暂停')).toBeNull())
  // Earlier pauses, as from switching recordings, are forgotten here, so that the one expected
  // below can only come from leaving the page.
  pause.mockClear()
  goBack()
  await vi.waitFor(() => expect(pause).toHaveBeenCalled())
})

test('without the right nothing is played', async () => {
  await openCustomer({
    prepare: company =>
      company.rights.push({ ygid: company.employees[0]!.id, mkmc: '通话信息', qxmc: '播放', fw: '无' }),
  })
  await tap('播放')
  await see('该用户没有播放权限')
  expect(page().queryByLabelText('暂停')).toBeNull()
})

test('pages that changed the customer have it loaded again', async () => {
  const { customer, asked } = await openCustomer()
  await see('相关人员')
  customer.khmc = '李建国(新)'
  await tap('任务')
  comeBack({ onloadsx: 1 })
  await see('[KH20240900] 李建国(新)')

  customer.zt = '暂缓'
  EventBus.$emit('customerStatusUpdated', { refresh: true, kyid: customer.id, newStatus: '暂缓' })
  await see('暂缓')
  customer.khmc = '李建国'
  EventBus.$emit('customerUpdated', { refresh: true })
  await see('[KH20240900] 李建国')
  // The first load and one for each of the three changes. The menu entries don't depend on them
  // and are asked for once.
  expect(asked('GetKhxxListByIdFv')).toHaveLength(4)
  expect(asked('GetKhxxGllbByIdFv')).toHaveLength(1)
})

test('a customer that can’t be loaded says why and can be asked for again', async () => {
  const { demo, customer } = await openCustomer({
    prepare(_, demo) {
      // Interruptions of one operation are used up in the order in which they are made: the first
      // load is lost, the second refused, the third answered.
      demo.interrupt('GetKhxxListByIdFv', { drop: true })
      demo.interrupt('GetKhxxListByIdFv', { refuse: { code: '1001', message: '没有查看权限' } })
    },
  })
  await see('网络请求失败，请重试')
  await gone('加载中...')
  await tap('重试')
  await see('没有查看权限')
  await tap('重试')
  await see('[KH20240900] 李建国')
  expect(page().queryByText('重试')).toBeNull()

  // Later on, what is there stays.
  demo.interrupt('GetKhxxListByIdFv', { drop: true })
  customer.khmc = '李建国(新)'
  EventBus.$emit('customerUpdated', { refresh: true })
  await see('网络请求失败，请重试')
  page().getByText('[KH20240900] 李建国')
  await tap('重试')
  await see('[KH20240900] 李建国(新)')
})

test('fields and menu entries that got lost on the way are told, and come with another try', async () => {
  // The customer itself arrives; only the extra fields and the menu entries fail. The page has to
  // show what it has and still offer another try.
  const lost = ['GetKhxxLrszFv', 'GetKhxxGllbByIdFv']
  await openCustomer({ prepare: (_, demo) => lost.forEach(one => demo.interrupt(one, { drop: true })) })
  await see('网络请求失败，请重试')
  expect(page().queryByText('微信号')).toBeNull()
  await tap('重试')
  await see('微信号')
  await gone('网络请求失败，请重试')
  await tap('更多')
  await see('约看列表')
})

test('what got lost only after another try had begun is forgotten once that has brought it', async () => {
  await openCustomer({
    prepare(_, demo) {
      demo.interrupt('GetKhxxLrszFv', { drop: true })
      // The first try loses its fields at once and its menu entries after 400 ms. The second try
      // starts in between and gets the entries after 800 ms, so the old loss is reported while it
      // runs and has to be cleared by its success. 1500 ms outlast both.
      demo.interrupt('GetKhxxGllbByIdFv', { drop: true, delay: 400 })
      demo.interrupt('GetKhxxGllbByIdFv', { delay: 800 })
    },
  })
  await see('网络请求失败，请重试')
  await tap('重试')
  await pass(1500)
  expect(page().queryByText('网络请求失败，请重试')).toBeNull()
})

test('under review everything can be read and dialled, nothing changed', async () => {
  await openCustomer({ prepare: () => storage.set('IsShwzh', '1') })
  await see('李先生')
  // With IsShwzh set, whatever reveals numbers or changes the customer disappears, and the list of
  // follow-ups leads nowhere. Dialling and relay calls remain.
  for (const hidden of ['查看电话', '新增电话', '更多']) expect(page().queryByText(hidden)).toBeNull()
  expect(page().queryAllByLabelText(/^(编辑|变更|微聊)/)).toEqual([])
  await tap('跟进记录')
  expect(opened()[0]).toBe('KhxxDetail')
  await tap('拨号')
  await tap('拨打维护人')
  expect(dialled).toHaveLength(2)
  page().getAllByText('隐号')
})

test.each([
  ['10021', '李先生', '139*******1', '/uploads/'],
  ['10797', '某先生', '***********', '/uploads/'],
  ['10858', '李先生', '139*******1', '/uploads_dmw/'],
])('company %s has its own way with names, numbers and photos', async (dbid, name, number, folder) => {
  await openCustomer({
    prepare() {
      storage.set('dbid', dbid)
      // The company's id is stored first and the session resumed after it, so that the page opens
      // under the new id.
      resumeSession()
    },
  })
  const contacts = (await see('联系人信息')).parentElement!
  expect(contacts.textContent).toContain(name)
  expect(contacts.textContent).toContain(number)
  const photos = [
    ...(await see('跟进记录')).closest('section')!.querySelectorAll<HTMLImageElement>('article > img'),
  ]
  expect(photos.some(({ src }) => src.includes(`/pictures${folder}`))).toBe(true)
})

test('configured fields share a line when they are short, and long texts come last', () => {
  // clrq holds a value that is no date on purpose: a date field has to read clrq2 and keep its
  // first ten characters, 2024-03-04.
  const customer = { id: '1', text: '一二三四五六', dh: '13900000000', clrq: 'x', clrq2: '2024-03-04T10:20' }
  const field = (xmmc: string, zdmc: string, txfs = '文本', kdl = '') => ({ xmmc, zdmc, txfs, kdl })
  const main = [
    field('描述', 'text', '大文本'),
    field('四字标签', 'text'),
    field('五个字标签', 'text'),
    field('电话', 'dh'),
    field('日期', 'clrq', '日期'),
    field('备注', 'none', '文本', 'width_textarea'),
    field('空', 'none'),
  ]
  const more = [{ zdmc: '补充', zdbs: 'text', txfs: '文本' }]
  // With the same six-character value a label of four characters takes half a line and one of five
  // a whole line. dh is left out, an empty field stays, and the further fields follow the main
  // ones. 描述 and 备注 are blocks, by 大文本 and width_textarea, and move behind everything else
  // although they were configured earlier.
  expect(shownFields(customer, main, more).map(one => `${one.label} ${one.value} ${one.size}`)).toEqual([
    '四字标签 一二三四五六 half',
    '五个字标签 一二三四五六 line',
    '日期 2024-03-04 line',
    '空  half',
    '补充 一二三四五六 half',
    '描述 一二三四五六 block',
    '备注  block',
  ])
  // 暂无 counts as empty in the main fields, and so does 编号为空 in a field of type 房源. The further
  // fields show 暂无 as it is.
  const empty: KhxxDetail = { id: '1', value: '暂无', link: '编号为空' }
  const [blank, noLink] = [field('a', 'value'), field('c', 'link', '房源')]
  expect(shownFields(empty, [blank, noLink], [{ zdmc: 'b', zdbs: 'value', txfs: '' }])).toMatchObject([
    { value: '' },
    { value: '' },
    { value: '暂无' },
  ])
})

test('the registrant’s name and department are cut, other people’s are not', () => {
  const long = { rmc: '欧阳修文公子', bmmc: '滨江大区江南门店新房一组' }
  // Builds whrmc, whbmmc, djrmc and so on, giving three roles the same long values, so that a
  // difference in the result can only come from the role.
  const people = ['wh', 'dj', 'xg'].flatMap(role =>
    Object.entries(long).map(([field, value]) => [role + field, value]),
  )
  expect(staffOf({ id: '1', ...Object.fromEntries(people), shrmc: '暂无' })).toMatchObject([
    { title: '维护人', name: long.rmc, department: long.bmmc },
    { title: '录入人', name: '欧阳修文...', department: '滨江大区江南门店新...' },
    { title: '修改人', name: long.rmc, department: long.bmmc },
  ])
  // Six characters were cut to four and dots above; five are still shown whole. The registrant is
  // second even here, so the maintainer keeps a place in the list without any data.
  expect(staffOf({ id: '1', djrmc: '欧阳修文公' })[1]!.name).toBe('欧阳修文公')
})
