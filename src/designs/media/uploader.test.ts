/*
 * Drives `useUploads` through a small form in the running app, with a demo service whose answers
 * can be disturbed per operation. A first `store` asks what the owner has and then sends. After a
 * lost answer the next one asks again, compares contents, and sends only what can't be shown to
 * have arrived. The tests count requests and read back the stored bytes, so both a missing picture
 * and a double one are noticed.
 */
import { expect, test } from 'vitest'
import { defineComponent, h } from 'vue'
import { goBack } from '@/framework/pages'
import { addPages, type Route } from '@/framework/views'
import { serviceCall } from '@/service/call'
import { Login_MiniProgrameAppFv } from '@/service/login'
import { endSession, loginFields } from '@/service/session'
import { AddImageForAndroidFv } from '@/service/upload'
import { choose, openApp, page, pass, see, tap } from '@/testing/app'
import { useUploads } from './uploader'
import UploadGrid from './UploadGrid.vue'

let prepare = (file: File): File | Promise<File> => file

/** A form with nothing but pictures, of a record that is saved already. */
const form = defineComponent(() => {
  // The arrow looks `prepare` up at each call, so a test can replace it without another form.
  const pictures = useUploads({ max: 3, prepare: file => prepare(file) })
  const owner = { strBdlb: '26', strBdbh: '7', strTpmc: '跟进图片' }
  const store = () =>
    pictures.store(
      ({ file }, progress) => AddImageForAndroidFv(file, owner, progress),
      () => serviceCall('GetZnjlTpxxByIdFv_V1', { ...loginFields(), ...owner, strBdid: '' }),
    )
  return () => [h(UploadGrid, { uploads: pictures }), h('button', { onClick: store }, '提交')]
})
const route: Route = { path: 'test/form/form', title: '', bar: '#fff', view: async () => ({ default: form }) }
addPages([route])

/**
 * The content of each file is its name: 'a' and 'b' have the same size and differ only in their
 * bytes, while 'cc' differs in size too.
 */
const photos = (...names: string[]) =>
  names.map(name => new File([name], `${name}.png`, { type: 'image/png' }))
const names = () => page().queryAllByRole('button', { name: /^图片/ }).length
const removable = () =>
  page()
    .queryAllByRole('button', { name: /^删除/ })
    .map(button => button.getAttribute('aria-label'))

test('no more pictures than allowed are taken, and one that is removed makes room', async () => {
  await openApp({ at: route.path })
  await tap('添加图片')
  // Four are chosen for a room of three; `pick` cuts the choice down itself, whatever the chooser
  // gives back.
  await choose(...photos('a', 'b', 'c', 'd'))
  await expect.poll(names).toBe(3)
  expect(page().queryByRole('button', { name: '添加图片' })).toBeNull()
  await tap('删除图片2')
  await see('提交')
  expect(names()).toBe(2)
  expect(page().queryByRole('button', { name: '添加图片' })).not.toBeNull()
})

test('each picture is stored once; a second attempt sends only those that have not arrived', async () => {
  const { demo, company, asked } = await openApp({ at: route.path })
  const stored = () =>
    company.objectPictures
      .filter(({ bdlb, bdbh }) => bdlb === '26' && bdbh === '7')
      .map(({ tplj }) => new TextDecoder().decode(company.uploads.find(({ path }) => path === tplj)!.bytes))
  await tap('添加图片')
  await choose(...photos('a', 'b', 'cc'))
  await expect.poll(names).toBe(3)
  // The interruptions meet the uploads in order: 'a' is stored but its answer is lost, 'b' never
  // arrives, and 'cc' goes through.
  demo.interrupt('AddImageForAndroidFv', { loseAnswer: true })
  demo.interrupt('AddImageForAndroidFv', { drop: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  expect(stored().toSorted()).toEqual(['a', 'cc'])
  // The marks stay on the very pictures without an answer.
  expect(removable()).toEqual(['删除图片1', '删除图片2'])
  // As long as nobody knows what has arrived, nothing is sent.
  demo.interrupt('GetZnjlTpxxByIdFv_V1', { drop: true })
  await tap('提交')
  // The first attempt looked once already, as the form doesn't set `newOwner`; this is the second
  // look. The pause after it leaves time for an upload that must not happen, so the count stays at
  // three.
  await expect.poll(() => asked('GetZnjlTpxxByIdFv_V1')).toHaveLength(2)
  await pass(100)
  expect(asked('AddImageForAndroidFv')).toHaveLength(3)
  await tap('提交')
  await expect.poll(removable).toEqual([])
  expect(stored().toSorted()).toEqual(['a', 'b', 'cc'])
  // Three uploads from the first attempt and one more for 'b'; 'a' was found by its content and
  // not sent again.
  expect(asked('AddImageForAndroidFv')).toHaveLength(4)
})

const lost = { loseAnswer: true } as const
const dropped = { drop: true } as const
const refused = (code: string) => ({ refuse: { code, message: '系统繁忙' } })

// Each letter of `had` and `sent` is one picture, and `stored` is everything the service holds at
// the end. For 'aa' with one dropped and one lost, a single new copy is found for two files sent;
// 1 is fewer than 2, so neither counts as arrived, both go again, and three copies remain.
test.each([
  { case: 'the owner had the same one', had: 'a', sent: 'a', uploads: [dropped], stored: 'aa' },
  { case: 'it has arrived beside the same one', had: 'a', sent: 'a', uploads: [lost], stored: 'aa' },
  {
    case: 'nobody knows what the owner had',
    had: 'a',
    sent: 'a',
    uploads: [dropped],
    looks: [dropped],
    stored: 'aa',
  },
  { case: 'the others have its size', sent: 'abc', uploads: [lost], stored: 'abc' },
  { case: 'the others are the same', sent: 'aaa', uploads: [lost], stored: 'aaa' },
  { case: 'only the others have arrived', sent: 'aaa', uploads: [dropped], stored: 'aaa' },
  { case: 'nobody knows which of two has arrived', sent: 'aa', uploads: [dropped, lost], stored: 'aaa' },
  { case: 'the user may not look', sent: 'a', uploads: [dropped], looks: [{}, refused('1001')], stored: 'a' },
  {
    case: 'the look fails at first',
    sent: 'a',
    uploads: [lost],
    looks: [{}, refused('9999')],
    tries: 3,
    stored: 'a',
  },
])(
  'a picture without an answer, where $case',
  async ({ had = '', sent, uploads, looks = [], tries = 2, stored }) => {
    const { demo, company } = await openApp({ at: route.path })
    // These go up before any interruption is set, so they use none of them up.
    for (const file of photos(...had))
      await AddImageForAndroidFv(file, { strBdlb: '26', strBdbh: '7', strTpmc: '跟进图片' })
    await tap('添加图片')
    await choose(...photos(...sent))
    await expect.poll(names).toBe(sent.length)
    for (const how of uploads) demo.interrupt('AddImageForAndroidFv', how)
    // An empty entry leaves the first look undisturbed, so that the refusal meets the second.
    for (const how of looks) demo.interrupt('GetZnjlTpxxByIdFv_V1', how)
    // Two tries expect only the first message; three expect the refused look's message as well,
    // and then a last attempt that succeeds.
    for (const failure of ['网络请求失败，请重试', '系统繁忙'].slice(0, tries - 1)) {
      await tap('提交')
      await see(failure)
    }
    await tap('提交')
    await expect.poll(removable).toEqual([])
    const contents = company.uploads.map(({ bytes }) => new TextDecoder().decode(bytes))
    expect(contents.toSorted().join('')).toBe(stored)
  },
)

test('what is ready to be sent only when somebody else has signed in is not sent in their name', async () => {
  const { asked } = await openApp({ at: route.path, above: '/pages/my/my' })
  let ready!: () => void
  // Holds the file back until `ready` is called, so that the user can change in between.
  prepare = file => new Promise(resolve => (ready = () => resolve(file)))
  await tap('添加图片')
  await choose(...photos('a'))
  await expect.poll(names).toBe(1)
  await tap('提交')
  goBack()
  endSession()
  await Login_MiniProgrameAppFv('13800000002', 'demo1234')
  // `prepare` runs only after the owner has been looked up, so `ready` may not be there yet.
  await expect.poll(() => ready).toBeDefined()
  ready()
  await pass(100)
  // The user is compared once more after preparing, directly before sending, and the store goes on
  // although its page was left.
  expect(asked('AddImageForAndroidFv')).toEqual([])
})
