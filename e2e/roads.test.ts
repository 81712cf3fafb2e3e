/*
 * Tests how the app's stack of pages and the browser's history stay in step: going back by either
 * way, quickly or slowly, and after signing out. Further tests take away the connection or a
 * page's code and expect a way to try again. The last one turns to a list that has to fill a
 * taller screen. Most of them measure the stack by the number of pages in the document.
 */
import { expect, test } from 'vitest'
import { openPhone, type Phone } from './phone.ts'

async function openCustomer() {
  const phone = await openPhone()
  await phone.tap('客户')
  await phone.onPage('客户')
  await phone.tap('李建国')
  await phone.see('新增电话')
  return phone
}

/**
 * Pages below the visible one stay in the document, so this is the depth of the stack: home,
 * customers and one customer make 3.
 */
const openPages = (phone: Phone) => phone.page.locator('.page').count()

test('signing in leaves no login page behind the home page', async () => {
  const phone = await openPhone({ as: '' })
  await phone.see('演示账号')
  await phone.signIn('王敏')
  expect(await phone.page.getByPlaceholder('请输入密码').count()).toBe(0)
  expect(await phone.page.getByRole('button', { name: '返回' }).count()).toBe(0)
})

test('the arrow in the bar and the browser lead back the same way', async () => {
  const phone = await openCustomer()
  await phone.tapBack()
  await phone.onPage('客户')
  await phone.browserBack()
  await phone.onPage('首页')
  expect(await openPages(phone)).toBe(1)
})

test('who goes back twice quickly goes back two pages', async () => {
  const phone = await openCustomer()
  await phone.browserBack()
  // Comes without waiting for the first to finish, so neither of the two may be lost or merged.
  await phone.browserBack()
  await phone.onPage('首页')
  expect(await openPages(phone)).toBe(1)
})

test('one tap goes back one page, however long the browser takes for its part', async () => {
  const phone = await openCustomer()
  await phone.page.evaluate(() => {
    const go = history.go.bind(history)
    // Delays the browser's part by 1.2 seconds, while the app may already have closed its page.
    history.go = steps => void setTimeout(go, 1200, steps)
  })
  await phone.tapBack()
  // The state counts the steps from the start: 0 for home, 1 for the customers, 2 for one
  // customer.
  await expect.poll(() => phone.page.evaluate(() => history.state), { timeout: 5000 }).toBe(1)
  // Longer than the delay above, so a second step back, set off by the first, would have happened
  // by now and left a single page.
  await phone.page.waitForTimeout(1500)
  expect(await openPages(phone)).toBe(2)
})

test('nothing leads back, or forward, to the pages of a user who signed out', async () => {
  const phone = await openPhone()
  await phone.tap('我的')
  await phone.tap('退出登录')
  await phone.tap('确定')
  await phone.onPage('登录')
  // The entries of the signed-in user have been stepped back over, yet they still lie ahead. That
  // is why going forward is tried next.
  await expect.poll(() => phone.page.evaluate(() => history.state)).toBe(0)
  await phone.page.evaluate(() => history.forward())
  await expect.poll(() => phone.page.evaluate(() => history.state)).toBe(0)
  await phone.onPage('登录')
  expect(await openPages(phone)).toBe(1)
})

test('without a connection the app says so, and goes on once there is one', async () => {
  const phone = await openPhone()
  await phone.tap('客户')
  await phone.see('李建国')
  const context = phone.page.context()
  await context.setOffline(true)
  await phone.tap('搜索')
  await phone.see('网络请求失败')
  await phone.tapBack()
  await phone.onPage('首页')
  await phone.tap('客户')
  await phone.see('网络请求失败')
  await context.setOffline(false)
  await phone.tap('重试')
  await phone.see('李建国')
})

test('a page whose code does not arrive can be asked for again', async () => {
  const phone = await openPhone({ as: '' })
  const code = '**/assets/KhxxDetail*.js'
  // Blocked before signing in, so that the code can't have been fetched ahead of the tap that
  // needs it.
  await phone.page.route(code, route => route.abort())
  await phone.signIn('王敏')
  await phone.tap('客户')
  await phone.tap('李建国')
  await phone.see('页面加载失败，请检查网络')
  await phone.page.unroute(code)
  await phone.tap('重试')
  await phone.see('新增电话')
})

test('rows that no longer fill a screen that was turned are followed by more', async () => {
  const phone = await openPhone()
  await phone.tap('客户')
  const rows = phone.page.locator('.khxx')
  await expect.poll(() => rows.count()).toBe(10)
  await phone.page.setViewportSize({ width: 844, height: 3000 })
  // Counted from 0, this is the eleventh row. Nothing scrolls here, so the new height alone has to
  // bring the next rows.
  await rows.nth(10).waitFor({ timeout: 5000 })
})
