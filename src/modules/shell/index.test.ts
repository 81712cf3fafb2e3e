/*
 * Drives the home page from outside: each test starts the app against a demo service, changes that
 * service's data or disturbs single operations, and then judges by visible text, the page stack
 * and the recorded calls. `prepare` sets the state up before the page asks for anything, while
 * changes after `openApp` stand for what happens during use. Many tests hinge on the session check
 * in `useKeptSession`, which runs when the page is shown and on `visibilitychange`. Checks that
 * something is absent come after a wait for something present, since an unfilled page would pass
 * them too.
 */
import { waitFor } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { goBack, openPage, stack } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { endSession } from '@/service/session'
import { gone, openApp, page, pass, see, tap, type, visibleText } from '@/testing/app'

type Demo = Awaited<ReturnType<typeof openApp>>['demo']

/**
 * Bottom to top, by the last path segment: `pages/index/index` gives `index`. Comparing the whole
 * list also shows whether a page was replaced or merely covered.
 */
const openPages = () => stack.map(({ route }) => route.path.split('/').at(-1))
const opened = () => stack.at(-1)!.query
const dialog = () => page().queryByRole('dialog')

/** Makes the demo company show its first notice to the user when the home page opens. */
const popUp = ({ companies }: Demo) => (companies[0].notices[0]!.popUp = { readBy: [] })

test('the page shows what is new, and asks for everything only once', async () => {
  const { demo, company } = await openApp()
  await see('本周六带看集合安排')
  await see(/假期共三天/)
  await see('【喜报】')
  const text = visibleText()
  for (const words of [
    '王敏',
    '翠苑店',
    '置业顾问',
    '您已入职3年',
    '@李建华',
    '很满意，\n约了',
    '查看喜报',
    '价格对比表.xls',
  ])
    expect(text).toContain(words)
  expect(storage.get('xcxbbxx')).toBe(company.edition)
  await pass(0)
  // `strId` is joined to the operation because one operation may rightly run once per record, as
  // the excerpts of two notices do. Only the same operation for the same record counts as a
  // repetition.
  const operations = demo.calls.map(call => call.operation + (call.fields.strId ?? ''))
  // The set drops duplicates, so the two lists differ in length as soon as one request was sent
  // twice. Both are sorted because the order of the requests doesn't matter.
  expect(operations.toSorted()).toEqual([...new Set(operations)].toSorted())
})

// Each row gives the fields the service fills, the line that must result and the words that must
// not appear. With `sysj` 12 and no `rzsj` the greeting counts the days left and doesn't mention
// 入职; the second row is the reverse. The job title is the literal 暂无 in both, and must not be
// shown either.
test.each([
  [{ time: '早上好', rzsj: null, sysj: 12 }, /早上好\s*本月还剩\s*12\s*天/, /暂无|入职/],
  [{ time: '早上好', rzsj: '3年', sysj: null }, /早上好\s*\|\s*您已入职3年/, /暂无|还剩/],
])('nothing stands where the service knows nothing of an employee: %j', async (known, line, unknown) => {
  const employee = { ygxm: '王敏', bmmc: '翠苑店', zw: '暂无', ...known }
  const body = JSON.stringify({ returnModel: { code: '1000', value: [employee] } })
  await openApp({ prepare: demo => demo.interrupt('GetYgxxxqFv', { body }) })
  await see(/早上好/)
  expect(visibleText()).toMatch(line)
  expect(visibleText()).not.toMatch(unknown)
})

test('rows open their pages with the exact texts, and the controls of a post only do their own', async () => {
  const { company } = await openApp({
    prepare({ companies: [company] }) {
      // `&`, `#`, `%` and `+` all have a meaning in an address. If the title were put into the
      // query unencoded, it would be cut off or altered, and the comparison of `bt` below would
      // fail.
      company.notices[0]!.bt = 'Q&A #1: 100% +1'
      // Markup in a post has to appear as plain text; the later tap finds the row by exactly these
      // characters.
      company.posts[0]!.nr = '<img src=x onerror=alert(1)>你好'
    },
  })
  await tap('Q&A #1: 100% +1')
  expect(openPages()).toEqual(['index', 'newdetail'])
  expect(opened()).toMatchObject({ bt: 'Q&A #1: 100% +1', djygxm: '陈国栋', djbmmc: '总经办', sfzd: '1' })
  goBack()
  await tap('李建国')
  expect(openPages()).toEqual(['index', 'KhxxDetail'])
  // `toEqual` rather than `toMatchObject`: the query holds the customer's id and nothing more. The
  // two-entry stack shows that the tap on the name didn't open the page of the post as well.
  expect(opened()).toEqual({ strKyid: company.posts[0]!.bdbh })
  goBack()
  await tap('<img src=x onerror=alert(1)>你好')
  expect(openPages()).toEqual(['index', 'GzrzList'])
  goBack()
  await tap('房源')
  expect(opened()).toEqual({ mkmc: '房源', bdid: '31' })
})

test('a session that has ended is renewed without a word', async () => {
  const { company, asked } = await openApp({
    prepare(demo) {
      demo.companies[0].sessions.length = 0
      popUp(demo)
    },
  })
  await see('本周六带看集合安排')
  expect(company.sessions).toHaveLength(1)
  // The acknowledgement goes out only when the check itself succeeded and asked for a renewal.
  // Here the check fails because the session is gone, so `renewLogin` gets false and signs in
  // without it.
  expect(asked('UpdateSxMessageFv')).toHaveLength(0)
  expect(dialog()).toBeNull()
})

test('a renewal that the service wants is acknowledged, also when the user comes back', async () => {
  const { company, asked } = await openApp()
  await tap('本周六带看集合安排')
  // Set while the notice covers the home page, so that the check made on return is the one that
  // finds it.
  company.sessions[0]!.renew = true
  goBack()
  await waitFor(() => expect(asked('UpdateSxMessageFv')).toHaveLength(1))
  // The renewal adds a session beside the old one, 1 + 1 = 2, and after the acknowledgement
  // neither of them asks for renewal any more.
  expect(company.sessions).toHaveLength(2)
  expect(company.sessions.some(session => session.renew)).toBe(false)
})

test('whoever comes back to the app after the session has ended is signed in again', async () => {
  const { company } = await openApp()
  await see('本周六带看集合安排')
  company.sessions.length = 0
  // The event alone is enough: the listener reads `document.visibilityState` and checks the
  // session if the document is visible.
  document.dispatchEvent(new Event('visibilitychange'))
  await waitFor(() => expect(company.sessions).toHaveLength(1))
})

test('a form that was left open over night can still be submitted', async () => {
  const { company } = await openApp()
  await see('本周六带看集合安排')
  // The home page stays mounted beneath the form, so its listener still renews the session there.
  // What was typed before the session ended must survive this, as a new login must not relaunch
  // any page.
  openPage('/packageA/pages/Company/ZwzjAdd/ZwzjAdd')
  await type(/工作内容/, '带看三十组')
  company.sessions.length = 0
  document.dispatchEvent(new Event('visibilitychange'))
  await waitFor(() => expect(company.sessions).toHaveLength(1))
  await pass(0)
  await tap('提交')
  await see(/成功/)
})

test('who left nothing to renew the login with is led to the login page', async () => {
  await openApp({
    prepare(demo) {
      demo.companies[0].sessions.length = 0
      // A new factory has no databases, so the credentials kept in IndexedDB are gone and
      // `againlogin` has nothing to sign in with.
      vi.stubGlobal('indexedDB', new IDBFactory())
    },
  })
  await see('登录信息已失效,请重新登录')
  // The login page opens only after the message has run its time, hence the wait before looking at
  // the stack.
  await pass(1500)
  expect(openPages()).toEqual(['login'])
})

test('whoever has signed out in one window is not signed in again by another one', async () => {
  const { company } = await openApp()
  await see('本周六带看集合安排')
  company.sessions.length = 0
  endSession()
  document.dispatchEvent(new Event('visibilitychange'))
  await see('登录信息已失效,请重新登录')
  await pass(1500)
  expect(openPages()).toEqual(['login'])
  // The login page alone wouldn't prove it: an empty list shows that no new session was created at
  // the service along the way.
  expect(company.sessions).toEqual([])
})

test('a refused renewal says why and leaves only the login page', async () => {
  await openApp({
    prepare({ companies: [company] }) {
      company.sessions.length = 0
      company.employees[0]!.zt = '离职'
    },
  })
  await see('该账号已停用，请联系管理员')
  // Who has gone on by then learns it on coming back.
  await tap('我的')
  await pass(1500)
  // The time that would otherwise lead to the login page has passed, yet the stack is untouched
  // because the user is on another page. Going back starts a new check, which is refused again and
  // this time ends at the login page.
  expect(openPages()).toEqual(['index', 'my'])
  goBack()
  await see('该账号已停用，请联系管理员')
  await pass(1500)
  expect(openPages()).toEqual(['login'])
})

test('a demanded follow-up takes the place of the page, once the user is there', async () => {
  const demand = { ygid: '101', bdlb: '6', bdbh: '201', mkmc: '7' }
  const { asked } = await openApp({
    prepare(demo) {
      demo.companies[0].demandedFollowUps.push(demand)
      // The delay makes the answer arrive after the user has opened the customer list.
      // `openFollowUp` then does nothing but keep the demand, until the home page is shown again.
      demo.interrupt('CheckLoginQzgjFv', { delay: 1000 })
    },
  })
  await tap('客户')
  await pass(1000)
  await waitFor(() => expect(asked('CheckLoginQzgjFv')).toHaveLength(1))
  expect(openPages()).toEqual(['index', 'KhxxList'])
  goBack()
  // One entry, not two: the form replaces the home page, so there is nothing to go back to.
  await waitFor(() => expect(openPages()).toEqual(['GjAddQz']))
  // The demand's fields arrive under other names: `mkmc` 7 as `strBmcklx`, `bdlb` 6 as `strBdlb`,
  // `bdbh` 201 as `strBdbh`.
  expect(opened()).toEqual({ strBmcklx: '7', strBdlb: '6', strBdbh: '201', yhbddh: '' })
})

test('without a connection the page says so, and fills when it is tried again', async () => {
  const { asked } = await openApp({
    prepare(demo) {
      // Each interruption spoils one call. The first attempt fails at the session check, the
      // second gets through it but loses the posts, and the third completes the page.
      demo.interrupt('GetEditionAndSxMessageFv_V1', { drop: true })
      demo.interrupt('getGzqListXxFv', { body: '<html>502</html>' })
    },
  })
  await tap('重试')
  // Now everything arrives but the posts.
  await see('本周六带看集合安排')
  await tap('重试')
  await see('李建国')
  await gone('网络请求失败，请重试')
  // Once on opening and once for each of the two taps. The last check loads again although the
  // session is fine, because the page reports itself as incomplete.
  expect(asked('GetEditionAndSxMessageFv_V1')).toHaveLength(3)
})

// The code changes only the wording for the mails; the texts for posts and news are expected to be
// the same in both rows.
test.each([
  ['1001', '暂无权限'],
  ['0001', '暂无收件信息'],
])('refusals leave the page usable; mail refused with %s reads %s', async (code, text) => {
  await openApp({
    prepare(demo) {
      for (const operation of [
        'GetAppMkpzByYgbhXcXFv_V1',
        'getGzqListXxFv',
        'GetGgtzListFv',
        'GetQyxxListFv',
      ])
        demo.interrupt(operation, { refuse: { code } })
    },
  })
  await see(text)
  await see('暂无工作圈信息')
  await see('暂无新闻信息')
  await tap('更多')
  expect(openPages()).toEqual(['index', 'MoreMenu'])
})

test('while the app is under review there is no work circle and no chat', async () => {
  await openApp({ prepare: () => storage.set('IsShwzh', '1') })
  await see('本周六带看集合安排')
  expect(page().queryByRole('heading', { name: '工作圈' })).toBeNull()
  expect(page().queryByText('微聊')).toBeNull()
  await see('我的')
})

test('what changed above is loaded again, and nothing else', async () => {
  const { demo, company } = await openApp()
  await see(/假期共三天/)
  await see(/翠苑店全体同事/)
  await tap('本周六带看集合安排')
  // The opened notice marks the home page at the bottom of the stack for reloading. Going back
  // before the mark is set would leave the old mails standing.
  await waitFor(() => expect(stack[0]!.fields.onloadsx).toBe(1))
  company.mails[0]!.bt = '改到周日'
  // Empties the record, so that the comparison below sees only what the return causes.
  demo.calls.length = 0
  goBack()
  await see('改到周日')
  // The posts (`getGzqListXxFv`) are not asked for again. Nor is `CheckLoginQzgjFv`, which follows
  // a load or a login that has ended since the last question.
  expect(demo.calls.map(call => call.operation).toSorted()).toEqual(
    [
      'GetAppMkpzByYgbhXcXFv_V1',
      'GetEditionAndSxMessageFv_V1',
      'GetMenuMessageFv',
      'GetQyxxListFv',
      'GetXwtkFv',
    ].toSorted(),
  )
})

test('a server’s error page is no excerpt of a notice', async () => {
  const { asked } = await openApp({
    prepare: demo => demo.interrupt('GetXwggXqNr', { body: '<h1>Server Error</h1>', status: 500 }),
  })
  await see(/翠苑店全体同事/)
  // Two excerpts were requested and one of them failed; the other one, awaited above, still
  // appears.
  expect(asked('GetXwggXqNr')).toHaveLength(2)
  expect(visibleText()).not.toContain('ServerError')
})

test('news pops up until its reader has ticked it; the tick belongs to that news', async () => {
  const { demo, company } = await openApp({ prepare: popUp })
  const tick = '我已知晓,下次不弹出'
  const ticked = () => page().getByRole('checkbox', { name: tick }).getAttribute('aria-checked') === 'true'
  // Leaving and returning shows the home page anew, which is when news may pop up.
  const comeBack = async () => {
    await tap('我的')
    goBack()
  }
  await see(tick)
  expect(dialog()!.textContent).toContain('陈国栋.总经办')
  await tap('关闭')
  expect(dialog()).toBeNull()

  await comeBack()
  await see(tick)
  // Closing the dialog is not a tick: the same notice comes back, still unticked.
  expect(ticked()).toBe(false)
  demo.interrupt('UpdateXwtkFv', { drop: true })
  await tap(tick)
  await see('网络请求失败，请重试')
  // The tick follows the service's answer. As the request was lost, the box must not claim that
  // the notice is settled.
  expect(ticked()).toBe(false)
  await tap(tick)
  await waitFor(() => expect(company.notices[0]!.popUp!.readBy).toEqual(['101']))
  expect(ticked()).toBe(true)
  await tap('关闭')

  // The first notice has been read by now, so a second one has to bring up the dialog, with its
  // own unticked box.
  company.notices[1]!.popUp = { readBy: [] }
  await comeBack()
  await see(tick)
  expect(dialog()!.textContent).toContain(company.notices[1]!.bt)
  expect(ticked()).toBe(false)
})
