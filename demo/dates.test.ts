/*
 * Opens a demo at four hours of one day and searches its companies, as JSON, for times later than
 * that hour.
 */
import { expect, test, vi } from 'vitest'
import { openDemo } from './index.ts'

/** What is planned, due or ends; everything else has happened. */
const ahead =
  /^(kssj|jssj|oldkssj|yksj|yjdfsj|txsj|jrrq|ksrq|jsrq|zxqx|zxqxrq|strendrq|bqjssj|yjkssj|yjwcsj|wcsj)$/

test.each(['00:00:30', '07:40:00', '13:00:00', '23:59:00'])(
  'what has happened isn’t still to come when the company is opened at %s',
  time => {
    vi.setSystemTime(`2026-03-31T${time}+08:00`)
    const companies = JSON.stringify(openDemo({ cipherKey: 'a-key-of-32-letters-for-the-test' }).companies)
    const dated = [...companies.matchAll(/"(\w+)":"(\d{4}-\d\d-\d\d(?:T\d\d:\d\d:\d\d)?)/g)]
    const happened = dated.filter(([, field]) => !ahead.test(field!))
    expect(happened.length).toBeGreaterThan(1000)
    // The comparison is between texts: a bare day is the beginning of the time beside it and sorts
    // before it, so today without an hour counts as happened.
    expect(happened.filter(([, , when]) => when! > `2026-03-31T${time}`).map(([text]) => text)).toEqual([])
  },
)
