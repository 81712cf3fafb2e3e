/*
 * Checks how `RichText` turns stored markup into a page: which taps on links are held back, how
 * addresses are completed, and which angle brackets stay text. The component is rendered without
 * the app, and a stubbed `fetch` shows which files it asks for.
 */
import { fireEvent, render, screen } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { OpenPage, openPageKey } from '@/framework/pages'
import { routes } from '@/routes'
import RichText from './RichText.vue'

/**
 * Stands in for the open page that the app would otherwise provide.
 */
const provide = { [openPageKey as symbol]: new OpenPage(routes.get('pages/my/my')!, {}) }

test('a link that leads nowhere does nothing, and a package is not downloaded', async () => {
  const get = vi.fn()
  vi.stubGlobal('fetch', get)
  const html = '<p>正文</p><a href="">空</a><a href="#a">处</a><a href="https://a.example/b/c.APK?d">包</a>'
  render(RichText, { props: { html }, global: { provide } })
  await screen.findByText('空')
  // What isn't prevented starts the app anew.
  const tap = (name: string) =>
    screen.getByText(name).dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }))
  // `dispatchEvent` returns false when a handler has prevented the default, so three times false
  // means that no link was followed. The package is recognised despite its capital letters and the
  // query behind it.
  expect([...'空处包'].map(tap)).toEqual([false, false, false])
  expect(get).not.toHaveBeenCalled()
})

test('paths lie under their base, and full addresses stay', async () => {
  const html = `
    <p>正文</p>
    <img alt="a" src="/a.png"><img alt="b" src="//cdn.example/b.png"><img alt="c" src="https://c.example/c.png">
    <a href="/f.pdf">附件</a><a href="//cdn.example/g.pdf">资料</a>`
  const { rerender } = render(RichText, {
    props: { html, base: 'https://pictures.example', linkBase: 'https://files.example' },
    global: { provide },
  })
  await screen.findByText('正文')
  expect(['a', 'b', 'c'].map(alt => screen.getByAltText<HTMLImageElement>(alt).src)).toEqual([
    'https://pictures.example/a.png',
    'https://cdn.example/b.png',
    'https://c.example/c.png',
  ])
  // A picture that fails to load is replaced by a placeholder.
  const [gone] = screen.getAllByRole<HTMLImageElement>('img')
  await fireEvent.error(gone!)
  expect(gone!.src).toMatch(/list_no_img/)

  // The 404 ends each download early; just the addresses asked for matter here.
  const get = vi.fn<(address: string) => Promise<Response>>(async () => new Response('', { status: 404 }))
  vi.stubGlobal('fetch', get)
  for (const name of ['附件', '资料']) await fireEvent.click(screen.getByText(name))
  // Without `linkBase` links fall back to `base`, so the same attachment is now fetched from the
  // pictures' address.
  await rerender({ linkBase: undefined })
  await vi.waitFor(() => expect(get).toHaveBeenCalledTimes(2))
  await fireEvent.click(screen.getByText('附件'))
  await vi.waitFor(() => expect(get).toHaveBeenCalledTimes(3))
  expect(get.mock.calls.map(([address]) => address)).toEqual([
    'https://files.example/f.pdf',
    'https://cdn.example/g.pdf',
    'https://pictures.example/f.pdf',
  ])
})

// A bracket that opens no real tag has to survive as text, even before a letter as in 面积<A栋, while
// tags later in the same text still work.
test.each([
  ['利率<LPR的可以做，请打138', '利率<LPR的可以做，请打138'],
  ['面积<A栋，总价>300万<br>见<https://a.example>', '面积<A栋，总价>300万见<https://a.example>'],
  ['利率<LPR ok <img src="x"><b>急</b>', '利率<LPR ok 急'],
  // Real markup is often careless, and stays markup.
  ['<!-- 1 --><p style="font-family:"宋体"">一</p ><IMG alt="<90平" src=a><o:p>二</o:p>', '一二'],
  [
    '<p _msttexthash="1">一</p><p "="" style="a">二</p><p ;="" class="b">三</p><img _width="9" src=a>',
    '一二三',
  ],
])('of %j people read %j', async (html, text) => {
  // The browser of these tests loses what stands before the first tag.
  const { container } = render(RichText, { props: { html: `<i></i>${html}` }, global: { provide } })
  // The empty element put in front adds no text, so the whole `textContent` can be compared.
  await vi.waitFor(() => expect(container.textContent).toBe(text))
})
