import { mkdirSync, writeFileSync } from 'node:fs'
import { dirname, join } from 'node:path'
import { setTimeout as sleep } from 'node:timers/promises'
import { cpuSlowdown, phone, skipPauses } from './coldStart.mjs'

/** A phone whose user has just signed in. */
async function home(browser, address, { ygdh, password }) {
  const context = await browser.newContext(phone)
  const page = await context.newPage()
  await page.addInitScript(skipPauses)
  await page.goto(address)
  await page.fill('[name=userName]', ygdh)
  await page.fill('[name=userPassword]', password)
  await page.click('form .button')
  await page.getByRole('heading', { name: '首页' }).waitFor()
  return { context, page }
}

/** Signs an employee in; the result lets further browser windows start signed in. */
export async function signIn(browser, address, employee) {
  const { context } = await home(browser, address, employee)
  const state = await context.storageState()
  await context.close()
  return state
}

/** The home page, or with `rows` the customer list with at least so many of them. */
async function open(browser, { address, employee, rows = 0 }) {
  const { context, page } = await home(browser, address, employee)
  if (rows) await page.locator('text="客户"').first().dispatchEvent('click')
  while ((await page.locator('.khxx').count()) < rows) {
    await page.evaluate(() => document.querySelector('.list-area')?.scrollTo(0, 1e7))
    await sleep(5)
  }
  return { context, page }
}

/**
 * The demo company draws its pictures anew each time they are shown; a service's are files. Those of the pages measured
 * here become such files in `folder`.
 */
export async function storePictures(browser, address, employee, folder) {
  const { context, page } = await open(browser, { address, employee, rows: 1 })
  await page.waitForLoadState('networkidle')
  await page.locator('.khxx').first().click()
  await page.locator('.field-grid').first().waitFor()
  const login = await context.newPage()
  await login.goto(address)
  for (const shown of [page, login]) {
    await shown.waitForLoadState('networkidle')
    const pictures = await shown.evaluate(() =>
      [...document.images]
        .filter(image => image.naturalWidth)
        .map(image => {
          const canvas = document.createElement('canvas')
          canvas.width = image.naturalWidth
          canvas.height = image.naturalHeight
          canvas.getContext('2d').drawImage(image, 0, 0)
          return [new URL(image.src).pathname, canvas.toDataURL().split(',')[1]]
        }),
    )
    for (const [path, data] of pictures) {
      const file = join(folder, decodeURI(path))
      mkdirSync(dirname(file), { recursive: true })
      writeFileSync(file, data, 'base64')
    }
  }
  await context.close()
}

async function slowDown(context, page) {
  const cdp = await context.newCDPSession(page)
  await cdp.send('Emulation.setCPUThrottlingRate', { rate: cpuSlowdown })
  return cdp
}

/**
 * How long it takes from a tap until the next page stands on the screen, or what it `shows`, and from the bar's arrow
 * until the former page does.
 */
export async function taps(browser, { tap: target, shows = ':not(.late)', runs, ...at }) {
  const { context, page } = await open(browser, at)
  const first = page.locator(target).first()
  await first.waitFor()
  await sleep(1500)
  await slowDown(context, page)

  /** Taps, and waits in the page itself until so many pages are open and the last one is drawn. */
  const tap = (locator, depth, shows = ':not(.late)') =>
    locator.evaluate(
      (element, [depth, shows]) =>
        new Promise(resolve => {
          const start = performance.now()
          const look = () => {
            const pages = document.querySelectorAll('.page')
            const there = pages.length === depth && pages[depth - 1].querySelector(`.content ${shows}`)
            if (there) setTimeout(() => resolve(performance.now() - start))
            else requestAnimationFrame(look)
          }
          element.click()
          requestAnimationFrame(look)
        }),
      [depth, shows],
    )

  const depth = await page.locator('.page').count()
  const there = []
  const back = []
  for (let run = 0; run <= runs; run++) {
    const times = [await tap(first, depth + 1, shows)]
    await sleep(700)
    times.push(await tap(page.locator('.bar-back').last(), depth))
    await sleep(300)
    if (!run) continue // the first time fetches the page's code
    there.push(times[0])
    back.push(times[1])
  }
  await context.close()
  return { there, back }
}

/** Scrolls back through a long list and counts the frames that the processor held up. */
export async function longScroll(browser, at) {
  const { context, page } = await open(browser, at)
  await sleep(500)
  const cdp = await slowDown(context, page)
  await page.evaluate(() => {
    const frames = (window.__frames = { all: 0, slow: [] })
    const count = () => requestAnimationFrame(() => (frames.all++, count()))
    count()
    new PerformanceObserver(list =>
      frames.slow.push(...list.getEntries().map(frame => frame.duration)),
    ).observe({ type: 'long-animation-frame' })
  })
  for (let swipe = 0; swipe < 12; swipe++)
    await cdp.send('Input.synthesizeScrollGesture', {
      ...{ x: 195, y: 400, yDistance: 3000, speed: 6000, gestureSourceType: 'touch' },
    })
  const { all, slow } = await page.evaluate(() => window.__frames)
  await context.close()
  return { frames: all, slow: slow.length, slowest: Math.max(0, ...slow) }
}
