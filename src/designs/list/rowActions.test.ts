/*
 * Checks what a tap on a row's action leads to: the question, the page or request, the text told
 * and the reload. Each test passes one action to `offer`, which stores it before opening the page
 * whose setup reads it. That page lies above another one, so news for the page below can be seen
 * in `stack`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h } from 'vue'
import { openPage, stack } from '@/framework/pages'
import { routes } from '@/routes'
import { gone, openApp, page, pass, see, tap } from '@/testing/app'
import { type RowAction, useRowActions } from './rowActions'
import RowActions from './RowActions.vue'

const path = 'packageF/pages/FangChan/KssjList/KssjList'
const reload = vi.fn()
const rowTapped = vi.fn()
let action: Partial<RowAction<string>>

beforeEach(async () => {
  vi.clearAllMocks()
  routes.get(path)!.view = async () => ({ default: onePage })
  await openApp({ at: '/pages/my/my' })
})

/** A page that has one row with one action. */
const onePage = defineComponent(() => {
  const actions = useRowActions<string>(reload, [{ label: '处理', ...action }])
  // The article listens for taps on the row; a click on the button that bubbled up would reach
  // `rowTapped`.
  return () => h('article', { onClick: rowTapped }, h(RowActions<string>, { of: actions, row: '甲' }))
})

async function offer(given: typeof action) {
  action = given
  openPage(path)
  await see(/^处理/)
}

test('a page opens only after its question, and the row isn’t tapped', async () => {
  const open = vi.fn()
  await offer({ ask: '是否处理任务信息?', open })
  await tap('处理')
  await tap('取消')
  expect(open).not.toHaveBeenCalled()
  await tap('处理')
  await tap('确定')
  await vi.waitFor(() => expect(open).toHaveBeenCalledWith('甲'))
  expect(rowTapped).not.toHaveBeenCalled()
})

// A code with its own text gets that one, and `other` beats the service's message for 0002. A lost
// reply keeps its own message in spite of `other`.
test.each([
  ['0001', '', '处理失败'],
  ['0002', '已审核', '不能处理'],
  ['0003', '已审核', '审核后不能处理'],
  ['noReply', '网络请求失败，请重试', '网络请求失败，请重试'],
])('a refusal with %s is told', async (code, message, text) => {
  await offer({
    request: async () => ({ code, message }),
    failed: { '0001': '处理失败', '0003': ['审核后不能处理', 500], other: '不能处理' },
  })
  await tap('处理')
  await see(text)
  expect(reload).not.toHaveBeenCalled()
})

test('the reason of the service is told where the action has no text of its own', async () => {
  await offer({ request: async () => ({ code: '0002', message: '已审核' }), failed: { '0001': '处理失败' } })
  await tap('处理')
  await see('已审核')
})

test('after a success the list loads again and the page below learns what has changed', async () => {
  await offer({
    request: async () => ({ code: '1000', message: '' }),
    done: ['处理成功', 500],
    tellsBelow: 6,
  })
  await tap('处理')
  await see('处理成功')
  // Outlasts the 500 ms of the message; the reload has its own timer, with a delay of 0 here.
  await pass(600)
  await gone('处理成功')
  expect(reload).toHaveBeenCalledOnce()
  // The last entry of the stack is the list's page, so -2 is the one below it.
  expect(stack.at(-2)!.fields.onloadsx).toBe(6)
})

test('a count stands beside the picture, and something new has a mark', async () => {
  await offer({ icon: 'gzq_like2', count: () => 3, news: () => true })
  expect(page().getByRole('button', { name: '处理' }).textContent).toContain('3')
  expect(page().getByRole('button', { name: '处理' }).className).toContain('news')
})
