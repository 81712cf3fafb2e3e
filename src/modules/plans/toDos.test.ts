/*
 * Opens the page of what waits for the user in the demo app and reads its counts. One test changes
 * the company's data behind the open page and pulls it down; the other sets up bad replies before
 * it opens.
 */
import { fireEvent } from '@testing-library/vue'
import { expect, test } from 'vitest'
import { openApp, opened, page, see, tap } from '@/testing/app'
import type { Demo } from '../../../demo'

const open = (prepare: (demo: Demo) => void = () => {}) =>
  openApp({ at: '/packageA/pages/DbrwList/DbrwList', prepare })

test('what waits for the user is counted again when the page is pulled down', async () => {
  const { company } = await open()
  await see('日程计划')
  const unread = () => page().getByRole('button', { name: /^未读邮件/ }).textContent
  // Without a count to begin with, the 0 below would prove nothing.
  expect(unread()).not.toBe('未读邮件0')
  company.mails = []
  const content = document.querySelector('.content')!
  await fireEvent.touchStart(content, { touches: [{ clientY: 100 }] })
  await fireEvent.touchEnd(content, { changedTouches: [{ clientY: 200 }] })
  await expect.poll(unread).toBe('未读邮件0')
  await tap(/^日程计划/)
  expect(opened()).toEqual(['RcjhList', { currentTab: '2' }])
})

test('what is counted shows whatever the code says; missing sets count as nothing, and a lost reply can be asked for again', async () => {
  await open(demo => {
    // Interruptions are used up in order: this one meets the opening, the next the retry.
    demo.interrupt('GetDbrwMessage', { drop: true })
    demo.interrupt('GetDbrwMessage', {
      body: '{"returnModel":{"code":"0001","kytxvalue":{"txcount":3},"dbrwvalue":{"txvalue":""}}}',
    })
  })
  await see('网络请求失败，请重试')
  await tap('重试')
  await see('待处理房源提醒')
  expect(page().getAllByText('0')).toHaveLength(3)
})
