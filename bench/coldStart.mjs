import { setTimeout as sleep } from 'node:timers/promises'

/** A cheap phone on a mobile network. */
export const cpuSlowdown = 4
const network = { offline: false, latency: 60, downloadThroughput: 9e6 / 8, uploadThroughput: 9e6 / 8 }
const quietMs = 1000
const limitMs = 60_000

// Without a graphics chip, a higher pixel density would mostly measure software drawing.
export const phone = {
  viewport: { width: 390, height: 844 },
  deviceScaleFactor: 1,
  isMobile: true,
  hasTouch: true,
  serviceWorkers: 'block',
  ignoreHTTPSErrors: true,
}

/** Lists wait a second before they ask for the next page. That is no work, so a long list is filled without it. */
export function skipPauses() {
  const wait = window.setTimeout
  window.setTimeout = (action, ms, ...rest) => wait(action, ms === 1000 ? 0 : ms, ...rest)
}

/** Runs in the page before its own scripts. */
function watchPage(selector) {
  if (window !== top) return
  const seen = (window.__pageLoad = { usable: 0, tasks: [] })
  new PerformanceObserver(list => {
    for (const { startTime, duration } of list.getEntries()) seen.tasks.push(startTime + duration)
  }).observe({ type: 'longtask', buffered: true })
  const look = () => {
    const shown = [...document.querySelectorAll(selector)].some(element => element.getClientRects().length)
    // A timer set inside a frame callback fires after that frame was drawn.
    if (shown) setTimeout(() => (seen.usable = performance.now()))
    else requestAnimationFrame(look)
  }
  requestAnimationFrame(look)
}

function readPage() {
  return {
    ...window.__pageLoad,
    now: performance.now(),
    origin: performance.timeOrigin,
    loaded: performance.getEntriesByType('navigation')[0].loadEventEnd,
    firstPaint: performance.getEntriesByName('first-contentful-paint')[0]?.startTime ?? 0,
  }
}

/**
 * Opens a page with an empty cache and measures until it is idle. `selector` names what must be on the screen before
 * it counts as usable; with `scroll` the page is scrolled down until that exists.
 */
export async function coldStart(browser, { url, selector, scroll = false, storageState }) {
  const context = await browser.newContext({ ...phone, storageState })
  try {
    const page = await context.newPage()
    const cdp = await context.newCDPSession(page)
    const requests = new Map()
    let clockOffset
    let lastNetwork = Date.now()
    cdp.on('Network.requestWillBeSent', ({ requestId, request, timestamp, wallTime }) => {
      if (!request.url.startsWith('http')) return
      clockOffset ??= wallTime - timestamp
      requests.set(requestId, {})
    })
    cdp.on('Network.loadingFinished', ({ requestId, timestamp, encodedDataLength }) => {
      lastNetwork = Date.now()
      const request = requests.get(requestId)
      if (request)
        Object.assign(request, { ended: (timestamp + clockOffset) * 1000, bytes: encodedDataLength })
    })
    cdp.on('Network.loadingFailed', ({ requestId }) => requests.delete(requestId))
    await cdp.send('Network.enable')
    await cdp.send('Network.emulateNetworkConditions', network)
    await cdp.send('Emulation.setCPUThrottlingRate', { rate: cpuSlowdown })
    // The processor's own time: what else the machine does hardly counts.
    await cdp.send('Performance.enable', { timeDomain: 'threadTicks' })
    const taskSeconds = async () =>
      (await cdp.send('Performance.getMetrics')).metrics.find(metric => metric.name === 'TaskDuration').value
    await page.addInitScript(watchPage, selector)
    if (scroll) await page.addInitScript(skipPauses)

    await page.mouse.move(195, 600)
    const workBefore = await taskSeconds()
    const deadline = Date.now() + limitMs
    await page.goto(url, { waitUntil: 'commit' })
    let seen
    for (;;) {
      if (Date.now() > deadline)
        throw new Error(`${url}: no idle page showing "${selector}" after ${limitMs / 1000} s`)
      await sleep(scroll ? 50 : 250)
      const busy = [...requests.values()].some(r => !r.ended) || Date.now() - lastNetwork < quietMs / 2
      if (busy && !scroll) continue
      seen = await page.evaluate(readPage)
      if (scroll && !seen.usable && seen.firstPaint) await page.mouse.wheel(0, 2000)
      if (busy || !seen.loaded || !seen.usable) continue
      if (seen.now - Math.max(seen.loaded, seen.firstPaint, seen.usable, ...seen.tasks) > quietMs) break
    }
    const work = ((await taskSeconds()) - workBefore) * 1000
    const usable = Math.max(seen.usable, seen.firstPaint)
    const needed = [...requests.values()].filter(r => r.ended <= seen.origin + usable)
    return { usable, work, kilobytes: needed.reduce((sum, { bytes }) => sum + bytes, 0) / 1000 }
  } finally {
    await context.close()
  }
}
