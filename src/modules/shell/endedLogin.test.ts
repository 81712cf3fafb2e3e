/*
 * Checks what becomes of pages, forms and waiting calls when the login behind them ends. A login
 * is ended at the demo service by emptying `company.sessions`, or in the browser by clearing or
 * overwriting the store that its windows share. Where the service refuses, the kept credentials
 * are tried first, and the login page opens above the current page if they are refused. Call
 * counts, `stored()` and `pages()` then show whether a save happened once, for the right user, and
 * whose pages were kept.
 */
import { waitFor } from '@testing-library/vue'
import { afterEach, expect, test, vi } from 'vitest'
import { departmentTree } from '@/designs/company/departments'
import { goBack, openPage, relaunch, stack } from '@/framework/pages'
import { GetGjbqFv } from '@/modules/follow-ups/followUps'
import { GetZskxxNrByIDFv } from '@/modules/office/knowledge/knowledge'
import { keepCredentials, keptCredentials } from '@/phone/credentials'
import { storage } from '@/phone/storage'
import { noReply } from '@/service/call'
import { Login_MiniProgrameAppFv } from '@/service/login'
import { endSession, session } from '@/service/session'
import { gone, openApp, pass, see, tap, type, visibleText } from '@/testing/app'
import { GetMenuMessageFv, GetYgxxxqFv } from './home'

type Demo = Awaited<ReturnType<typeof openApp>>['demo']

// Another user's home page opens before their credentials are written, which must not end in the next test's store.
vi.mock('@/phone/credentials', { spy: true })
// The spy leaves the real function in place and records its promises. `allSettled` waits for
// failed writes too, without failing the test for them.
afterEach(() => Promise.allSettled(vi.mocked(keepCredentials).mock.results.map(({ value }) => value)))

/**
 * The last part of each open page's path, the bottom page first.
 */
const pages = () => stack.map(({ route }) => route.path.split('/').at(-1))
const text = '带看三十组'

/** Somebody has written a summary on a phone; the app was in sight all the time. */
async function openForm() {
  const app = await openApp()
  await see('本周六带看集合安排')
  openPage('/packageA/pages/Company/ZwzjAdd/ZwzjAdd')
  await type(/工作内容/, text)
  // Counts the saved summaries with this text, in the user's company unless another is passed, so
  // 1 means saved exactly once.
  const stored = (company = app.company) => company.summaries.filter(({ gznr }) => gznr === text).length
  return { ...app, stored }
}

async function signIn(phone = '13800000001', password = 'demo1234') {
  await type('手机号码', phone)
  await type('密码', password)
  await tap('提交')
}

/** 何静, of the other company, signs in in another window of the browser: both share the store. */
async function signInElsewhere({ companies: [, company] }: Demo) {
  const token = 'b'.repeat(32)
  const { id, ygdh, password } = company.employees[0]!
  // The service has to know the token as well, otherwise the other window's login would count as
  // ended.
  company.sessions.push({ token, ygid: id, renew: false })
  const stored = { token, conn: company.conn, dbid: company.dbid, dlygbh: id, dlygxm: '何静' }
  for (const [key, value] of Object.entries(stored)) storage.set(key, value)
  await keepCredentials({ userName: ygdh, userPassword: password })
}

test.each([
  ['names the login', undefined],
  ['gives no reason', { refuse: { code: '0001' } }],
])('what was typed is sent although the login has ended: the refusal %s', async (_, refusal) => {
  const { demo, company, stored } = await openForm()
  // The service forgets all sessions of the company but still accepts the password, so the app can
  // renew the login unseen and send the form again.
  company.sessions.length = 0
  if (refusal) demo.interrupt('AddOrUpdateDpgzzjFv', refusal)
  await tap('提交')
  await see(/成功/)
  // One summary and one session: the form was saved once, under a single renewed login.
  expect([stored(), company.sessions.length]).toEqual([1, 1])
})

/** The service refuses the login from now on, without a word about it. */
function endLogin({ companies: [company] }: Demo) {
  company.sessions.length = 0
  company.logins.refusal = { code: '0001' }
}

test('questions that are refused together share one for the state of the login, and one renewal', async () => {
  const { demo, company, asked } = await openApp({ at: '/pages/about/about' })
  const askAll = () =>
    Promise.all([GetYgxxxqFv(), GetMenuMessageFv(), GetZskxxNrByIDFv(company.knowledge[0]!.id)])
  endLogin(demo)
  // The delay keeps the answer about the login's state away long enough for all three refusals to
  // come in and share it.
  demo.interrupt('GetEditionAndSxMessageFv_V1', { delay: 100 })
  expect((await askAll()).map(({ code }) => code)).toEqual(['1000', '1000', '1000'])
  expect([asked('GetEditionAndSxMessageFv_V1').length, company.sessions.length]).toEqual([1, 1])
})

test.each([
  ['the login counts', undefined, '0001'],
  ['nobody knows whether the login counts', { drop: true }, noReply],
] as const)('a refused question where %s', async (_, state, code) => {
  // The about page is opened so that home's own calls don't blur the counts below.
  const { demo, asked } = await openApp({ at: '/pages/about/about' })
  demo.interrupt('GetYgxxxqFv', { refuse: { code: '0001' } })
  if (state) demo.interrupt('GetEditionAndSxMessageFv_V1', state)
  expect((await GetYgxxxqFv()).code).toBe(code)
  // The one login is that of the start. Without certainty that it has ended, there is neither a
  // renewal nor a second try.
  expect([asked('GetYgxxxqFv').length, asked('Login_MiniProgrameAppFv').length]).toEqual([1, 1])
})

test('a save whose reply was lost is found although the login has ended since', async () => {
  const { demo, stored } = await openForm()
  // The service saves the summary and only its answer is lost, unlike `drop`, after which nothing
  // is saved.
  demo.interrupt('AddOrUpdateDpgzzjFv', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  endLogin(demo)
  await tap('提交')
  await see(/成功/)
  // A blind second sending would make this 2.
  expect(stored()).toBe(1)
})

// The first two codes count as "nothing found", so the form goes out again without a question. The
// others leave open whether it was saved, and sending could then save it twice.
test.each([
  ['0001', ''],
  ['1001', ''],
  ['0003', '取消'],
  ['9999', '再提交'],
])(
  'after %s to the look for a lost save it is sent again; where that says nothing its user decides: %s',
  async (code, answer) => {
    const { demo, stored } = await openForm()
    demo.interrupt('AddOrUpdateDpgzzjFv', { drop: true })
    await tap('提交')
    await see('网络请求失败，请重试')
    demo.interrupt('GetGzzjListFv', { refuse: { code, message: '系统繁忙' } })
    await tap('提交')
    if (answer) {
      await see('上次提交没有收到回复，也查不到是否已经保存。是否再提交一次?')
      expect(stored()).toBe(0)
      await tap(answer)
      await pass(100)
      // 取消 sends nothing and leaves the form open, so it takes a further 提交 to save it.
      if (answer === '取消') await tap('提交')
    }
    await see(/成功/)
    expect(stored()).toBe(1)
  },
)

test('a follow-up that is demanded after a renewal on the way waits for the home page', async () => {
  const { demo, company, asked } = await openForm()
  endLogin(demo)
  company.demandedFollowUps.push({ ygid: '101', bdlb: '6', bdbh: '201', mkmc: '7' })
  // The first sending passes this by and meets the ended login. The one repeated after the renewal
  // is refused for its content, which keeps the form open with the demand waiting.
  demo.interrupt('AddOrUpdateDpgzzjFv', { after: 1, refuse: { code: '0003', message: '本周已提交' } })
  await tap('提交')
  await see('本周已提交')
  document.dispatchEvent(new Event('visibilitychange'))
  await pass(1000)
  // Neither the renewal nor the return to the app may put the demanded page over a form that is
  // being written.
  expect([pages(), asked('CheckLoginQzgjFv').length]).toEqual([['index', 'ZwzjAdd'], 1])
  goBack()
  await waitFor(() => expect(pages()).toEqual(['GjAddQz']))
})

test('a demanded follow-up counts also when the question for the state of the login gets lost', async () => {
  await openApp({
    prepare(demo) {
      demo.companies[0].demandedFollowUps.push({ ygid: '101', bdlb: '6', bdbh: '201', mkmc: '7' })
      // The first question for the state is answered, and the following ones, up to nine, are
      // lost.
      demo.interrupt('GetEditionAndSxMessageFv_V1', { after: 1, drop: true, times: 9 })
    },
  })
  await waitFor(() => expect(pages()).toEqual(['GjAddQz']))
})

test.each(['by itself', 'by hand'])(
  'a login that is renewed %s may bring a new connection value',
  async how => {
    const { demo, company, asked, stored } = await openForm()
    endLogin(demo)
    // The next login hands out this value in place of the old one.
    company.logins.nextConn = 'moved'
    if (how === 'by hand') {
      // The kept password no longer fits, so the renewal fails and the login page opens.
      company.employees[0]!.password = 'changed'
      await tap('提交')
      await see('手机号或密码不正确')
      await signIn(undefined, 'changed')
      await waitFor(() => expect(pages()).toEqual(['index', 'ZwzjAdd']))
    }
    await tap('提交')
    await see(/成功/)
    // The repeated call must carry the new value; one built before the renewal still holds the old
    // one.
    expect([stored(), asked('AddOrUpdateDpgzzjFv').at(-1)!.lj]).toEqual([1, 'moved'])
  },
)

test('so it may where the value is spelt strLj', async () => {
  const { demo, company } = await openApp({ at: '/pages/about/about' })
  endLogin(demo)
  company.logins.nextConn = 'moved'
  // This call carries the value under another name, so replacing only `lj` before the repetition
  // would not be enough.
  expect((await GetGjbqFv({ strBdlb: '6', strBdbh: '201' })).value!.names).toContain('置换')
})

test('a login that can’t be renewed without a connection is no reason to sign in', async () => {
  const { demo, company, stored } = await openForm()
  company.sessions.length = 0
  // Losing the login call says nothing about the credentials, so the form stays in front and the
  // next 提交 tries the renewal again.
  demo.interrupt('Login_MiniProgrameAppFv', { drop: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see(/成功/)
  expect(stored()).toBe(1)
})

test('a refusal for another reason is said, and nothing is sent again', async () => {
  const { demo, asked } = await openForm()
  demo.interrupt('AddOrUpdateDpgzzjFv', { refuse: { code: '0003', message: '本周已提交' } })
  await tap('提交')
  await see('本周已提交')
  // The single login is that of the start: a refusal with a reason of its own leads to no renewal.
  expect([asked('AddOrUpdateDpgzzjFv').length, asked('Login_MiniProgrameAppFv').length]).toEqual([1, 1])
})

test('who has to sign in by hand goes on where they were', async () => {
  const { company, stored } = await openForm()
  company.sessions.length = 0
  company.employees[0]!.password = 'changed'
  await tap('提交')
  await see('手机号或密码不正确')
  // The login page lies above the form, so closing it after the same user's login uncovers the
  // text as it was typed.
  expect(pages()).toEqual(['index', 'ZwzjAdd', 'login'])
  await signIn(undefined, 'changed')
  await waitFor(() => expect(pages()).toEqual(['index', 'ZwzjAdd']))
  await tap('提交')
  await see(/成功/)
  expect(stored()).toBe(1)
})

test.each([
  ['somebody of another company has signed in', signInElsewhere],
  // Whose session ends there keeps what was begun here.
  ['the user has signed out', async () => storage.clear()],
])('nothing is sent after %s in another window', async (_, change) => {
  const { demo, stored } = await openForm()
  await change(demo)
  const { token } = session
  // Empties the record, so that the empty list below proves that no call at all left this window.
  demo.calls.length = 0
  await tap('提交')
  await see('登录信息已失效,请重新登录')
  // Nor is anything asked that needs no login but a company.
  expect((await departmentTree()).code).not.toBe('1000')
  expect(demo.calls).toEqual([])
  // The other window works on.
  expect(session.token).toBe(token)

  await signIn()
  await waitFor(() => expect(pages()).toEqual(['index', 'ZwzjAdd']))
  await tap('提交')
  await see(/成功/)
  // Saved once in the user's own company and not in the other one.
  expect(demo.companies.map(stored)).toEqual([1, 0])
})

test('a page that finds its user signed out loads once they are back, and the form below is as it was', async () => {
  const { stored } = await openForm()
  storage.clear()
  // The page opens first and finds no login, so the login page comes to lie above it and its list
  // has to load later.
  openPage('/packageB/pages/Khxx/KhtxList/KhtxList')
  await waitFor(() => expect(pages()).toEqual(['index', 'ZwzjAdd', 'KhtxList', 'login']))
  await signIn()
  await see(/共\d+条记录/)
  goBack()
  await tap('提交')
  await see(/成功/)
  expect(stored()).toBe(1)
})

test.each([
  ['their user has signed in with another password', 'changed', true],
  // Such as after too many tries.
  ['their user has signed in with the same one', 'demo1234', true],
  // Such as when the service was being maintained.
  ['an hour', 'demo1234', false],
])('refused credentials are sent once, and again only after %s', async (_, password, byHand) => {
  const { company, asked } = await openForm()
  const logins = () => asked('Login_MiniProgrameAppFv').length
  const comeBack = async () => {
    // Counts the questions for the login's state before the return, so that waiting for one more
    // shows that this return was dealt with.
    const { length } = asked('GetEditionAndSxMessageFv_V1')
    document.dispatchEvent(new Event('visibilitychange'))
    await expect.poll(() => asked('GetEditionAndSxMessageFv_V1').length).toBeGreaterThan(length)
    // What follows from the answer has its time.
    await new Promise(resolve => setTimeout(resolve, 100))
  }
  company.sessions.length = 0
  // The phone still keeps the former password, so each renewal would be refused.
  company.employees[0]!.password = 'changed'
  const before = logins()
  for (let times = 0; times < 4; times++) await comeBack()
  await tap('提交')
  await see('手机号或密码不正确')
  await comeBack()
  // Five returns and one 提交 caused a single login attempt; repeated ones could get the account
  // locked.
  expect(logins()).toBe(before + 1)
  // Nor are they later in that hour, or after a mistyped password, which takes no other one's place.
  await signIn(undefined, 'mistyped')
  // The second attempt is the one typed by hand.
  await expect.poll(logins).toBe(before + 2)
  // 3,500,000 ms is still short of the hour of 3,600,000 ms.
  vi.setSystemTime(Date.now() + 3_500_000)
  await comeBack()
  expect(logins()).toBe(before + 2)
  expect(await keptCredentials()).toEqual({ userName: '13800000001', userPassword: 'demo1234' })

  // From here the service accepts the password of the case. In the last two that is the kept one
  // again, which the app learns from a login by hand or tries by itself once the hour is over.
  company.employees[0]!.password = password
  if (byHand) {
    await signIn(undefined, password)
    await waitFor(() => expect(pages()).toEqual(['index', 'ZwzjAdd']))
  } else vi.setSystemTime(Date.now() + 3_600_000)
  // Takes away the session from a login by hand too, so the one expected below can only stem from
  // a renewal.
  company.sessions.length = 0
  await comeBack()
  await expect.poll(() => company.sessions).toHaveLength(1)
})

test('a list that could not be asked for is no empty one', async () => {
  const { demo } = await openForm()
  await signInElsewhere(demo)
  openPage('/pages/Khxx/KhxxList/KhxxList')
  await waitFor(() => expect(pages().at(-1)).toBe('login'))
  await signIn()
  // The list was never asked for while the store held another user's login; it has to offer
  // another try and not claim that there are no records.
  await tap('重试')
  await see(/共\d+条记录/)
})

test('a list whose reader had to sign in says that the login had ended, not how it was refused', async () => {
  const { company } = await openForm()
  company.sessions.length = 0
  company.employees[0]!.password = 'changed'
  openPage('/pages/Khxx/KhxxList/KhxxList')
  await see('手机号或密码不正确')
  await signIn(undefined, 'changed')
  await see('登录信息已失效,请重新登录')
  // The reason belonged to the login page and would be misleading on a list that can now be
  // loaded.
  expect(visibleText()).not.toContain('密码')
  await tap('重试')
  await see(/共\d+条记录/)
})

test('somebody else who signs in there begins with the home page', async () => {
  const { demo } = await openForm()
  await signInElsewhere(demo)
  await tap('提交')
  await see('登录信息已失效,请重新登录')
  await signIn('13800000002')
  // The form belonged to the former user and is dropped with all other pages.
  await waitFor(() => expect(pages()).toEqual(['index']))
})

test.each([
  ['has been left', false],
  ['has been left, and the former user’s login is being renewed', true],
])('the next user gets none of the former one’s pages although the login page %s', async (_, renews) => {
  const { demo, company, stored } = await openForm()
  endLogin(demo)
  // The renewal is refused with a message, which brings up the login page above the form.
  demo.interrupt('Login_MiniProgrameAppFv', { refuse: { code: '0003', message: '请稍后再试' } })
  await tap('提交')
  await see('请稍后再试')
  demo.calls.length = 0
  demo.interrupt('Login_MiniProgrameAppFv', { delay: 1000 })
  await signIn('13900000001')
  // Makes sure that the new user's login is on its way before the page is left.
  await expect.poll(() => demo.calls).toHaveLength(1)
  goBack()
  await gone('记住手机号')
  if (renews) {
    // Those that were refused are not sent again before.
    vi.setSystemTime(Date.now() + 3_600_000)
    // The former user's renewal takes 3000 ms and so is answered after the new user's login, which
    // takes 1000 ms.
    demo.interrupt('Login_MiniProgrameAppFv', { delay: 3000 })
    await tap('提交')
    await expect
      .poll(() => demo.calls.length > 1 && demo.calls.at(-1)!.operation)
      .toBe('Login_MiniProgrameAppFv')
  }
  await pass(1000)
  await waitFor(() => expect(pages()).toEqual(['index']))
  await pass(3000)
  // The late renewal does open a session at the service, which is 1 with `renews` and 0 without,
  // but this window must not take it over.
  await expect.poll(() => company.sessions).toHaveLength(Number(renews))
  // Its answer still has to be deciphered.
  await new Promise(resolve => setTimeout(resolve, 100))
  expect([session.dlygxm, demo.companies.map(stored)]).toEqual(['何静', [0, 0]])
})

test('a form that is opened after somebody else has signed in in another window names its own user', async () => {
  const { demo } = await openForm()
  await signInElsewhere(demo)
  openPage('/packageB/pages/Khxx/KhtxAdd/KhtxAdd', { strBdlb: '6', strBdbh: '201' })
  await waitFor(() => expect(pages().at(-1)).toBe('login'))
  await signIn()
  // The name comes from the user who signed in here, although the store held 何静 when the page was
  // opened.
  await see(/王敏/)
  expect(visibleText()).not.toContain('何静')
})

test('signing out leaves the session of another window alone', async () => {
  const { demo } = await openApp({ at: '/pages/my/my' })
  await signInElsewhere(demo)
  await tap('退出登录')
  await tap('确定')
  await waitFor(() => expect(pages()).toEqual(['login']))
  // The store still holds the token and name of the other window's user.
  expect(['token', 'dlygxm', 'isout'].map(key => storage.get(key))).toEqual(['b'.repeat(32), '何静', ''])
})

test('清除缓存 that ends late leaves the next user’s session alone, who waits for nothing of it', async () => {
  const { demo, company } = await openApp({ at: '/pages/my/my' })
  company.employees[0]!.password = 'changed'
  // Meant for the login that 清除缓存 starts. The next user's login comes after it and is not delayed.
  demo.interrupt('Login_MiniProgrameAppFv', { delay: 1000 })
  await tap('清除缓存')
  await waitFor(() => expect(demo.calls.at(-1)!.operation).toBe('Login_MiniProgrameAppFv'))
  endSession()
  const next = { userName: '13800000002', userPassword: 'demo1234' }
  await Login_MiniProgrameAppFv(next.userName, next.userPassword)
  await keepCredentials(next)
  // Home now needs a renewal, which shows that it uses the next user's credentials and doesn't
  // wait for the older login.
  company.sessions.length = 0
  relaunch('/pages/index/index')
  // Only a new login brings the tiles.
  await see('智能任务')
  // By now the older login is answered with a refusal, which must not open the login page for the
  // new user.
  await pass(1000)
  expect(session.dlygxm).toBe('李建华')
  expect(pages()).toEqual(['index'])
})

test('what is still being looked for when its user signs out is not entered by the next one', async () => {
  const { demo, asked, stored } = await openForm()
  demo.interrupt('AddOrUpdateDpgzzjFv', { drop: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  // Keeps the look for the lost save open until the user has changed. Finding nothing would
  // normally send the form again, then under the next user's login.
  demo.interrupt('GetGzzjListFv', { delay: 1000 })
  await tap('提交')
  await waitFor(() => expect(asked('GetGzzjListFv')).toHaveLength(1))
  endSession()
  relaunch('/pages/login/login')
  await Login_MiniProgrameAppFv('13800000002', 'demo1234')
  await pass(1100)
  expect(stored()).toBe(0)
})

test('messages that still wait when their writer signs out are not sent by the next user', async () => {
  const { demo, asked } = await openApp({
    at: '/packageD/pages/Qtxx/WlListNbXq/WlListNbXq',
    query: { strToygbh: '103' },
  })
  // The first message is still being sent while the second waits behind it.
  demo.interrupt('AddWebChatNbFv', { delay: 1000 })
  for (const text of ['第一条', '第二条']) {
    await type('消息', text)
    await tap('发送')
  }
  endSession()
  relaunch('/pages/login/login')
  await Login_MiniProgrameAppFv('13800000002', 'demo1234')
  // Long enough for the first answer to arrive, which would otherwise let the second message go.
  await pass(1100)
  expect(asked('AddWebChatNbFv').map(({ strWlnr }) => strWlnr)).toEqual(['第一条'])
})
