/*
 * Drives the page stack through the whole app, with the code of some routes replaced by small
 * probe pages. Before each test the notes are emptied and `below` is launched and awaited, so a
 * test begins with one page on the stack. Probes write to `moments` and leave their `Page` in
 * `pages`, through which a test acts as the page itself.
 */
import { render, screen } from '@testing-library/vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, onUnmounted, ref } from 'vue'
import App from '@/App.vue'
import { routes } from '@/routes'
import { backCloses, goBack, openPage, type Page, relaunch, stack, usePage, userGoesBack } from './pages'

const [below, above] = ['pages/about/about', 'packageF/pages/FangChan/KssjList/KssjList']
let moments: string[]
let pages: Record<string, Page<{ onloadsx: number }>>

/** A page that notes what happens to it. */
const probe = (name: string) =>
  defineComponent(() => {
    const page = usePage({ onloadsx: 0 })
    pages[name] = page
    moments.push(`${name} loads`)
    // The field is read at the moment of showing, so `below shows 1` proves that the value was
    // written before that.
    page.onShow(() => moments.push(`${name} shows ${page.fields.onloadsx}`))
    page.onHide(() => moments.push(`${name} hides`))
    onUnmounted(() => moments.push(`${name} unloads`))
    return () => h('p', name)
  })

beforeEach(async () => {
  moments = []
  pages = {}
  for (const [name, path] of Object.entries({ below, above })) {
    // `loadView` keeps a component once it has loaded, so a later test can meet an earlier test's
    // probe. That works because probes look up `moments` and `pages` anew whenever they note
    // something.
    routes.get(path)!.view = () => Promise.resolve({ default: probe(name) })
  }
  relaunch(below)
  render(App)
  await screen.findByText('below')
})

test('a covered page stays alive, is shown again, and finds what was written into it', async () => {
  openPage(above, { name: '锦绣&花园 #1 100%+' })
  await screen.findByText('above')
  expect(pages.above!.query.name).toBe('锦绣&花园 #1 100%+')
  pages.above!.tellBelow({ onloadsx: 1 })
  goBack()
  await vi.waitFor(() => expect(moments).toContain('above unloads'))
  // Unloading is left out because it waits for Vue to redraw, while `goBack` tells `below` at
  // once. There is no `above hides`: `change` tells only a page that stays on the stack.
  expect(moments.filter(moment => !moment.endsWith('unloads'))).toEqual([
    'below loads',
    'below shows 0',
    'below hides',
    'above loads',
    'above shows 0',
    'below shows 1',
  ])
})

test('what a page meant to do later is dropped once the user has left it', async () => {
  openPage(above)
  await screen.findByText('above')
  const late = vi.fn()
  pages.above!.after(1000, late)
  pages.above!.say('已保存', 1000).then(late)
  userGoesBack()
  await vi.advanceTimersByTimeAsync(2000)
  expect(late).not.toHaveBeenCalled()
  // A page that was left can't take another one with it.
  pages.above!.back()
  expect(stack).toHaveLength(1)
})

test('the way back first closes what lies over the page, and a question then has no answer', async () => {
  openPage(above)
  await screen.findByText('above')
  const answer = pages.above!.ask('是否删除?')
  const close = vi.fn()
  // Called outside a component, this falls to the visible page and lands above the question's
  // closer. So it takes three steps to leave: `close`, the question, the page. The fourth finds
  // nothing.
  backCloses(close)
  userGoesBack()
  expect(close).toHaveBeenCalled()
  userGoesBack()
  expect(await answer).toBeUndefined()
  expect(stack).toHaveLength(2)
  userGoesBack()
  expect(stack).toHaveLength(1)
  expect(userGoesBack()).toBe(false)
})

test('what arrives late over a covered page does not take the way back from the page above', async () => {
  const arrived = ref(false)
  const close = vi.fn()
  const Layer = defineComponent(() => {
    // Within a component's setup `backCloses` takes the injected page, here the covered one, and
    // not the top of the stack.
    onUnmounted(backCloses(close))
    return () => h('p', 'layer')
  })
  routes.get('pages/my/my')!.view = async () => ({ default: () => h('div', [arrived.value && h(Layer)]) })
  relaunch('pages/my/my')
  openPage(above)
  await screen.findByText('above')
  arrived.value = true
  await screen.findByText('layer')
  userGoesBack()
  expect(stack).toHaveLength(1)
  expect(close).not.toHaveBeenCalled()
  userGoesBack()
  expect(close).toHaveBeenCalled()
})

test('what leads to no page is told where the user is', async () => {
  openPage('/packageZ/pages/Later/Later?id=1')
  await screen.findByText('页面不存在，请更新应用或检查链接')
  expect(stack).toHaveLength(1)
})

test('who presses the back key while a saved form closes does not leave the app', async () => {
  openPage(above)
  await screen.findByText('above')
  pages.above!.back()
  // With no click under way, strayTaps puts a closer on `below` that puts itself back whenever it
  // is popped. Both presses meet it and give true, until its 500 ms are over.
  expect([userGoesBack(), userGoesBack()]).toEqual([true, true])
  await vi.advanceTimersByTimeAsync(500)
  expect(userGoesBack()).toBe(false)
})

test('a page whose code can not be fetched says so and can be tried again', async () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const path = 'packageF/pages/FangChan/KsjlList/KsjlList'
  const view = vi
    .fn()
    .mockRejectedValueOnce(new Error('offline'))
    .mockResolvedValue({ default: probe('late') })
  routes.get(path)!.view = view
  openPage(path)
  ;(await screen.findByText('重试')).click()
  await screen.findByText('late')
  expect(moments.at(-1)).toBe('late shows 0')
  quiet.mockRestore()
})

test.each([
  [
    'a path from the service opens as it stands',
    '/pages/about/about?mkmc=A+B&bdid=3&rate=100%',
    { mkmc: 'A+B', bdid: '3', rate: '100%' },
  ],
  ['an encoded one is read', 'pages/about/about?mkmc=%E4%BA%8C%E6%89%8B%26%E7%A7%9F', { mkmc: '二手&租' }],
])('%s', (_, address, query) => {
  openPage(address)
  // The page is on the stack before its code has arrived, so nothing is awaited. Pairs are parted
  // before they are decoded, which keeps the `%26` inside its value.
  expect(stack.at(-1)!.query).toEqual(query)
})
