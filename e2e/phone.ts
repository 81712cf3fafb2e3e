import { setTimeout as sleep } from 'node:timers/promises'
import { type Browser, chromium, type FileChooser, type Locator, type Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, inject } from 'vitest'
import { demoAccounts } from '../demo/accounts.ts'

let browser: Browser

/** A picture for where it doesn't matter which. */
export const photo = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mP8z8DwHwAFBQIAX8jx0gAAAABJRU5ErkJggg==',
    'base64',
  ),
})

beforeAll(async () => {
  browser = await chromium.launch({ executablePath: inject('browser') })
})
afterEach(async () => {
  for (const context of browser.contexts()) await context.close()
})
afterAll(() => browser?.close())

/** Opens the app on a new phone, and signs in unless nobody is named. */
export async function openPhone({ as = '王敏', readsNews = false } = {}) {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    locale: 'zh-CN',
  })
  context.setDefaultTimeout(20_000)
  const page = await context.newPage()
  await page.goto(inject('address'))
  // The news of the day may lie over the home page.
  const closeNews = page.getByRole('button', { name: '关闭', exact: true })
  if (!readsNews) await page.addLocatorHandler(closeNews, () => closeNews.tap())
  const phone = new Phone(page)
  if (as) await phone.signIn(as)
  return phone
}

/** What a person does with the phone, and sees on it. */
export class Phone {
  private latestTap = 0

  constructor(readonly page: Page) {}

  /** Pages below the visible one keep their texts; only what is on the screen counts. */
  private text(words: string | RegExp, exact = false) {
    return this.page.getByText(words, { exact }).filter({ visible: true }).first()
  }

  async see(words: string | RegExp) {
    await this.text(words).waitFor()
  }

  async gone(words: string | RegExp) {
    await this.text(words).waitFor({ state: 'hidden' })
  }

  /**
   * What reads just so: while the home page fills, "客户" first stands in a post. What was found on a page that is just
   * being left stays hidden for good, so it is looked for again.
   */
  async tap(what: string | RegExp | Locator) {
    const target = typeof what === 'string' || what instanceof RegExp ? this.text(what, true) : what
    // Another tap on the same spot within 0.4 s doesn't count: it is taken for the second half of a double tap.
    await sleep(this.latestTap + 450 - Date.now())
    for (let tries = 7; tries; tries--)
      try {
        await target.tap({ timeout: 3000 })
        this.latestTap = Date.now()
        return
      } catch (error) {
        if (tries === 1) throw error
      }
  }

  async type(field: string, text: string) {
    await this.page.getByPlaceholder(field).filter({ visible: true }).fill(text)
  }

  /** The plus of the visible list. */
  async tapAdd() {
    await this.tap(this.page.getByRole('button', { name: '新增', exact: true }).filter({ visible: true }))
  }

  /** Opens a module from the home page. */
  async openModule(name: string) {
    // The tiles come after the rest of the home page.
    await this.see('智能任务')
    await this.tap('更多')
    await this.onPage('更多')
    await this.tap(name)
  }

  /** Taps what asks for files, the last of several things if need be, and gives it some. */
  async pick(what: (string | Locator)[], files: Parameters<FileChooser['setFiles']>[0]) {
    const chooser = this.page.waitForEvent('filechooser')
    for (const one of what) await this.tap(one)
    await (await chooser).setFiles(files)
  }

  /** The title in the bar of the visible page. */
  async onPage(title: string) {
    await this.page.getByRole('heading', { name: title, exact: true }).waitFor()
  }

  /** The arrow in the bar. It doesn't count yet when a form has closed by itself less than half a second ago. */
  async tapBack() {
    await sleep(500)
    await this.tap(this.page.locator('.bar-back').filter({ visible: true }))
  }

  /** The browser's own back button. */
  async browserBack() {
    await this.page.evaluate(() => history.back())
  }

  async signIn(name: string) {
    const account = demoAccounts.find(one => one.name === name)!
    await this.type('请输入手机号码', account.phone)
    await this.type('请输入密码', account.password)
    await this.tap('提交')
    await this.onPage('首页')
  }
}
