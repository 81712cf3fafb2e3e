/*
 * Opens pages that show today's data and checks that showing one again repeats its request only
 * once the date has changed.
 */
import { expect, test, vi } from 'vitest'
import { openApp } from '@/testing/app'
import { day } from '../../../demo/dates'

test.each([
  ['/pages/index/index', {}, 'GetMenuMessageFv', () => ({})],
  ['/packageB/pages/Khxx/KhtxList/KhtxList', {}, 'GetKytxListFv_V3', () => ({ kssj: day(), jssj: day() })],
  [
    '/packageA/pages/Company/RcjhList/RcjhList',
    { currentTab: '2' },
    'GetRcjhListFv',
    () => ({ strKssj: day(), strJssj: day() }),
  ],
  ['/packageA/pages/DbrwList/DbrwList', {}, 'GetDbrwMessage', () => ({})],
])('%s meets the new day when it is next shown', async (at, query, operation, dates) => {
  const { asked } = await openApp({ at, query })
  const shown = () => document.dispatchEvent(new Event('visibilitychange'))
  await expect.poll(() => asked(operation)).toHaveLength(1)
  // Still the same day, so this must add no request.
  shown()
  // One day in milliseconds: `today()` now differs from the `opened` that the page kept.
  vi.setSystemTime(Date.now() + 86_400_000)
  shown()
  await expect.poll(() => asked(operation)).toHaveLength(2)
  // `dates` is called only here, so `day()` is worked out after the clock has moved.
  expect(asked(operation)[1]).toMatchObject(dates())
})
