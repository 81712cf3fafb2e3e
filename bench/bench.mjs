// Builds the app and measures it beside hand-written pages with the same content: npm run bench [-- runs]
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { chromium } from 'playwright-core'
import { build } from 'vite'
import { findBrowser } from '../scripts/findBrowser.mjs'
import { coldStart } from './coldStart.mjs'
import { serveBuild } from './serve.mjs'
import { codeSizes } from './size.mjs'
import { longScroll, signIn, storePictures, taps } from './use.mjs'

/**
 * Nine rounds when no count is given; being odd, it leaves one true middle value for the medians.
 */
const runs = Number(process.argv[2] ?? 9)

/**
 * Both builds and the stored pictures land in this one temporary folder, which the server reads
 * from and the end of the run deletes.
 */
const outDir = mkdtempSync(join(tmpdir(), 'lilan-'))
const options = { mode: 'demo', logLevel: 'warn' }
const app = await build({ ...options, build: { outDir, emptyOutDir: true } })
const input = join(import.meta.dirname, 'list.html')
// Adds the list's own entry page to the same folder. `emptyOutDir` has to be false here, or the
// app built just before would be wiped. The result is not kept, so the code sizes below come from
// the app's build alone.
await build({ ...options, build: { outDir, emptyOutDir: false, rolldownOptions: { input } } })
const host = await serveBuild(outDir)
const browser = await chromium.launch({
  executablePath: findBrowser(),
  args: ['--disable-gpu', '--disable-quic'],
})

const row = (...cells) => console.log(`| ${cells.join(' | ')} |`)
/**
 * Sorts the given array in place and takes one element without averaging: index 4 of 9 values, and
 * for 10 values index 5, the upper of the two middle ones.
 */
const median = values => values.sort((a, b) => a - b)[values.length >> 1]
const kept = (value, budget) => (value <= budget ? 'kept' : 'OVER')

try {
  const sizes = codeSizes(app)
  console.log('\nCode that has to arrive, however many pages there are:\n')
  row('for', 'kB', 'budget', '')
  row('---', '---', '---', '---')
  // The verdict uses the unrounded size, so 40.04 kB is printed as 40.0 and still counts as over a
  // budget of 40.
  const codeRow = (name, kB, budget) => row(name, kB.toFixed(1), budget, kept(kB, budget))
  codeRow('the login page', sizes.start, 40)
  codeRow('home after it', sizes.home, 29)
  codeRow('the customer list after it', sizes.list, 12)
  const [largest] = sizes.pages
  codeRow(`the largest further page, ${largest.name}, beside what pages share`, largest.kB, 15)

  const [company] = host.demo.companies
  const [employee] = company.employees
  /** Gives the signed-in employee so many customers; more would only keep the demo company busy. */
  function haveCustomers(count) {
    // `host.demo` lives in this process, so rows pushed here are what the server works with,
    // without any request. The copies need ids of their own. The table only grows, which is why
    // the measurements run from few customers to many: 0, 200, then 1000.
    while (company.customers.length < count)
      company.customers.push({ ...company.customers[0], id: company.newId() })
    for (const customer of company.customers) customer.whrbh = employee.id
  }
  // Has to come before the measurements. The server looks in `outDir` before it asks the demo's
  // routes, so from here on these pictures are answered as files.
  await storePictures(browser, host.address, employee, outDir)
  const storageState = await signIn(browser, host.address, employee)

  // The budgets for `usable` and `work` are multiples of the hand-written page's time, while
  // `kilobytes` is an absolute size. A measure without a budget gets no row.
  const pages = [
    {
      name: 'login page',
      limit: { path: '/limit/login.html', selector: '.enter' },
      ours: { path: '/', selector: 'form .button' },
      budget: { usable: 1.8, work: 2.1, kilobytes: 50 },
    },
    {
      name: 'list, 10 rows',
      limit: { path: '/limit/list.html', selector: 'li:nth-child(10)' },
      ours: { path: '/bench/list.html', selector: '.khxx:last-child' },
      budget: { usable: 1.7, work: 2, kilobytes: 60 },
    },
    {
      name: 'list, scrolled to row 200',
      limit: { path: '/limit/list.html?n=200&scroll', selector: 'li:nth-child(200)' },
      ours: { path: '/bench/list.html', selector: '.list-rows:nth-child(20) .khxx:last-child' },
      budget: { work: 2 },
      scroll: true,
      customers: 200,
    },
  ]

  console.log(`\nOpened with an empty cache, on a slow phone and a mobile network (medians of ${runs}):\n`)
  row('page', 'measure', 'limit page', 'ours', 'budget', '')
  row('---', '---', '---', '---', '---', '---')
  for (const { name, limit, ours, budget, scroll, customers = 0 } of pages) {
    haveCustomers(customers)
    const measured = { limit: [], ours: [] }
    // Counts from 0 up to and including `runs`: 9 runs make ten rounds, of which nine are kept.
    // Both sides take turns within a round, so a machine that slows down meanwhile affects them
    // alike.
    for (let run = 0; run <= runs; run++) {
      for (const [side, { path, selector }] of Object.entries({ limit, ours })) {
        const result = await coldStart(browser, { url: host.address + path, selector, scroll, storageState })
        if (run) measured[side].push(result) // the first round warms the server and the browser
      }
    }
    const of = (side, measure) => median(measured[side].map(result => result[measure]))
    for (const [measure, label] of Object.entries({ usable: 'usable, ms', work: 'main thread work, ms' })) {
      if (!budget[measure]) continue
      const [least, value] = [of('limit', measure), of('ours', measure)]
      // With 600 ms for the limit page and 900 ms for ours the ratio is 1.50, which keeps a budget
      // of 1.7.
      const ratio = value / least
      row(
        ...[name, label, Math.round(least), `${Math.round(value)} (×${ratio.toFixed(2)})`],
        ...[`×${budget[measure].toFixed(1)}`, kept(ratio, budget[measure])],
      )
    }
    if (budget.kilobytes) {
      const [least, value] = [of('limit', 'kilobytes'), of('ours', 'kilobytes')]
      const [limit, verdict] = [budget.kilobytes, kept(value, budget.kilobytes)]
      row(name, 'transferred, kB', least.toFixed(1), value.toFixed(1), limit, verdict)
    }
  }

  console.log(`\nUsed on a slow phone, the pages' code being there (medians of ${runs}):\n`)
  row('from', 'to', 'there, ms', 'back, ms', 'budget', '')
  row('---', '---', '---', '---', '---', '---')
  haveCustomers(1000)
  const phone = { address: host.address, employee }
  const list = { from: 'customer list', tap: '.khxx', rows: 10 }
  const steps = [
    { from: 'home', tap: 'text="客户"', to: 'customer list' },
    { ...list, to: 'a customer' },
    // Shown without a budget: it waits for the network.
    { ...list, to: "a customer's data", shows: '.field-grid', budget: '' },
    { ...list, tap: '.add-button', to: 'the form for a new one', shows: '.form-field' },
    { ...list, from: 'customer list, 1000 rows', to: 'a customer', rows: 1000 },
  ]
  // The default of 130 ms replaces only undefined. A step with an empty budget keeps it, and its
  // verdict then stays empty too.
  for (const { from, to, budget = 130, ...step } of steps) {
    const times = await taps(browser, { ...phone, ...step, runs })
    const [there, back] = [median(times.there), median(times.back)]
    // The slower direction decides: 90 ms there and 140 ms back is over 130.
    const verdict = budget && kept(Math.max(there, back), budget)
    row(from, to, Math.round(there), Math.round(back), budget, verdict)
  }

  const { frames, slow, slowest } = await longScroll(browser, { ...phone, rows: 1000 })
  console.log(`\nScrolling through 1000 rows on a slow phone: ${slow} of ${frames} frames took over 50 ms`)
  // With a budget of 0 a single slow frame is enough for OVER.
  console.log(`(the longest ${Math.round(slowest)} ms; budget 0): ${kept(slow, 0)}`)
} finally {
  // Runs after a failed measurement as well, so that no browser, open port or temporary folder is
  // left behind.
  await browser.close()
  host.close()
  rmSync(outDir, { recursive: true })
}
