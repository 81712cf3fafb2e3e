/*
 * Plays the chat between two colleagues through the app, with the demo service as the other side.
 * The tests act on the page and compare what it shows with what `company` has stored and which
 * calls were made. Much of it is about one rule: a text or picture whose request failed may have
 * arrived all the same, so it is looked for before it is sent again. Interruptions are set after
 * the chat has loaded, unless the loading itself is to fail; otherwise they could hit a different
 * request.
 */
import { fireEvent } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { choose, gone, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import { now } from '../../../../demo/dates'

const list = '/packageD/pages/Qtxx/WlListNb/WlListNb'
const at = '/packageD/pages/Qtxx/WlListNbXq/WlListNbXq'
/** 王敏 writes to 李建华, whose chat is the longest. */
const query = { strFyid: '0', strToygbh: '102', strFromygbh: '101', SourcePage: 'gzq' }

const send = async (text: string) => {
  await type('消息', text)
  await tap('发送')
}
const count = (text: string) => page().queryAllByText(text).length
const draft = () => page().getByLabelText<HTMLTextAreaElement>('消息').value
/**
 * Moves the area and fires the event itself, since the page loads older messages in answer to
 * scrolling.
 */
const pullDown = async () => {
  const area = document.querySelector('.page:last-of-type .conversation-area')!
  area.scrollTop = -1
  await fireEvent.scroll(area)
}

test('an opened chat is no longer marked as unread, and what is written there tops the list', async () => {
  await openApp({ above: '/pages/index/index', at: list })
  // The rows are told from the other buttons by a digit in their name.
  const rows = () => page().getAllByRole('button', { name: /\d/ })
  await see('李建华')
  expect(page().getByLabelText('2条未读').textContent!.trim()).toBe('2')
  await tap('周婷')
  await send('钥匙在店里')
  await see('未读')
  await tap('返回')
  await expect.poll(() => rows()[0]!.textContent).toMatch(/周婷.*钥匙在店里/)

  await tap('李建华')
  expect(opened()).toEqual(['WlListNbXq', { ...query, SourcePage: 'wlxxlist' }])
  await see('13800000002')
  await tap('返回')
  expect(page().queryByLabelText('2条未读')).toBeNull()
  // `stack[0]` is the start page below the list; it has been told by now that something changed.
  expect(stack[0]!.fields.onloadsx).toBe(1)
})

test('what somebody writes is still there after a look elsewhere', async () => {
  await openApp({ above: '/pages/index/index', at: list })
  await tap('周婷')
  await type('消息', '我看一下，')
  await tap('返回')
  await tap('李建华')
  await see('13800000002')
  // Drafts are kept by partner, so what was begun for 周婷 must not turn up here.
  expect(draft()).toBe('')
  await tap('返回')
  await tap('周婷')
  await expect.poll(draft).toBe('我看一下，')
  await tap('发送')
  await see('未读')
  expect(draft()).toBe('')

  // Nobody who signs in on the same phone sees it.
  await type('消息', '这个客户我来谈')
  // The key of a draft holds the signed-in user as well as the partner, so another login starts
  // with an empty field.
  await openApp({ as: '李建华', at, query: { ...query, strToygbh: '109' } })
  expect(draft()).toBe('')
})

test('texts sent in a hurry stand there once and in their order', async () => {
  const { company, demo } = await openApp({ at, query })
  // This message belongs to the stored chat. Once it is visible the first page has loaded, and a
  // text sent from now on can be told from older ones.
  await see('附件上传失败')
  // Only the next call is slowed down. 第二 would overtake 第一 if it didn't wait for it.
  demo.interrupt('AddWebChatNbFv', { delay: 800 })
  await send('第一')
  await send('第二')
  await see('第二')
  await expect.poll(() => company.chatMessages.slice(-2).map(({ wlnr }) => wlnr)).toEqual(['第一', '第二'])
  await gone('发送中')
  expect([count('第一'), count('第二')]).toEqual([1, 1])
})

test.each([
  ['refused', { refuse: { code: '0001', message: '内容不合规' } }, '内容不合规'],
  ['lost on its way', { drop: true }, '网络请求失败，请重试'],
] as const)('a text that was %s is there to be sent again', async (_, how, reason) => {
  const { company, demo } = await openApp({ at, query })
  await see('附件上传失败')
  demo.interrupt('AddWebChatNbFv', how)
  await send('明天见')
  await see(reason)
  // A failed text goes back into the field and its row disappears, so it never stands in both
  // places.
  expect([draft(), count('发送中')]).toEqual(['明天见', 0])
  await tap('发送')
  await see('未读')
  expect(company.chatMessages.filter(({ wlnr }) => wlnr === '明天见')).toHaveLength(1)
})

test('a text that was lost is not taken for the same one before it', async () => {
  const { demo } = await openApp({ at, query })
  await see('附件上传失败')
  await send('好的')
  await see('未读')
  await gone('发送中')
  demo.interrupt('AddWebChatNbFv', { drop: true })
  await send('好的')
  await see('网络请求失败，请重试')
  // The chat already holds one 好的 from before. The look must not take that one for the lost text,
  // so the text returns to the field and one row remains.
  expect([draft(), count('好的')]).toEqual(['好的', 1])
})

test('a text that arrived without an answer is not sent again', async () => {
  const { company, demo } = await openApp({ at, query })
  await see('附件上传失败')
  const sent = () => company.chatMessages.filter(({ wlnr }) => wlnr === '明天见').length
  // The service stores the text but its reply gets lost. The look that follows finds it, so the
  // field stays empty.
  demo.interrupt('AddWebChatNbFv', { loseAnswer: true })
  await send('明天见')
  await see('未读')
  expect([draft(), sent()]).toEqual(['', 1])

  // Nor when the connection stays away until its sender tries again.
  demo.interrupt('AddWebChatNbFv', { loseAnswer: true })
  // Now the look is lost too and nobody knows whether the text arrived, so it returns to the field
  // until the next tap.
  demo.interrupt('GetWebChatListNbXqFv', { drop: true })
  await send('明天见')
  await expect.poll(draft).toBe('明天见')
  await tap('发送')
  await gone('发送中')
  // Two are stored, one from each half of the test; a text sent again would make three.
  expect([draft(), sent(), count('明天见')]).toEqual(['', 2, 2])
})

/** What 王敏 wrote to 李建华 a moment ago, as the service lists it. */
const written = (wlnr: string) => ({
  ...{ id: 'own', fromygbh: '101', toygbh: '102', wlnr, fylx: '', fyid: '0' },
  ...{ createTime: now(), isread: '0', files: [] },
})

test.each([
  ['is listed with entities', '预算>300万 & 两房', '预算&gt;300万 &amp; 两房'],
  ['arrives after the look for it', '明天见', '明天见'],
])('a lost text that %s is not sent again', async (_, text, listed) => {
  const { company, demo, asked } = await openApp({ at, query })
  await see('附件上传失败')
  demo.interrupt('AddWebChatNbFv', { drop: true })
  await send(text)
  await expect.poll(draft).toBe(text)
  // The message turns up in the service only after the look has failed to find it. The next tap
  // has to look once more before it sends, and must match `&gt;` with the typed `>`.
  company.chatMessages.push(written(listed))
  await tap('发送')
  await gone('发送中')
  expect([draft(), asked('AddWebChatNbFv').length]).toEqual(['', 1])
})

test.each([
  ['is still loading', { delay: 3000 }],
  ['could not be loaded', { drop: true }],
] as const)('a text that gets lost while the chat %s is not taken for an older one', async (_, how) => {
  const { demo } = await openApp({
    at,
    query,
    prepare(demo) {
      // An own 好的 from before, which the page hasn't seen yet when the new one gets lost. As long
      // as the first page hasn't come, a match may be this older one and proves nothing.
      demo.companies[0].chatMessages.push(written('好的'))
      demo.interrupt('GetWebChatListNbXqFv', how)
    },
  })
  demo.interrupt('AddWebChatNbFv', { drop: true })
  await send('好的')
  // The longer timeout leaves room for the three seconds that the delayed list takes.
  await expect.poll(draft, { timeout: 9000 }).toBe('好的')
})

test('what gets lost in a chat that never loaded is sent again, whatever was written there before', async () => {
  const { company, demo } = await openApp({
    at,
    query,
    prepare(demo) {
      demo.interrupt('GetWebChatListNbXqFv', { drop: true, times: 2 })
      demo.interrupt('GetWebChatListNbHeadXqFv', { drop: true, times: 2 })
    },
  })
  await see('重试')
  demo.interrupt('AddWebChatNbFv', { drop: true })
  await send('收到')
  await expect.poll(draft).toBe('收到')
  await tap('重试')
  await see('附件上传失败')
  await see('13800000002')

  await tap('发送')
  await see('未读')
  // The history first arrived after the text was lost, so nothing in it could count as that text,
  // and it was sent again.
  expect(company.chatMessages.at(-1)).toMatchObject({ fromygbh: '101', wlnr: '收到' })
})

test('a chat in which nothing was written yet is empty, whatever the service calls that', async () => {
  await openApp({
    at,
    query,
    prepare: demo =>
      demo.interrupt('GetWebChatListNbXqFv', { refuse: { code: '0002', message: 'https://pictures' } }),
  })
  await see('13800000002')
  // The refusal carries a base address in its message, not words for the user, so it must not be
  // shown as a reason.
  expect(page().queryByText('https://pictures')).toBeNull()
  await send('在吗')
  // Only one list call was refused. Sending loads the newest page again, which brings the stored
  // messages.
  await see('附件上传失败')
})

test('the keyboard sends, but not while it ends a word', async () => {
  await openApp({ at, query })
  await type('消息', '好的')
  const field = page().getByLabelText('消息')
  // The event is cancelable so that the page can keep the line break out of the field when it
  // takes the key as "send".
  const enter = (inputType: string) =>
    fireEvent(field, new InputEvent('beforeinput', { inputType, cancelable: true, bubbles: true }))
  // While an input method is composing, input belongs to the unfinished word and the draft has to
  // stay.
  await enter('insertCompositionText')
  expect(draft()).toBe('好的')
  await enter('insertLineBreak')
  await expect.poll(draft).toBe('')
  await see('好的')
})

test('older messages come without gaps and repetitions while others write', async () => {
  const { company } = await openApp({ at, query })
  await see('附件上传失败')
  // Sorting the two numbers catches both directions: 101 to 102 and 102 to 101 both give
  // "101,102". The filter makes a copy, so `all` doesn't grow with later messages.
  const all = company.chatMessages.filter(one => [one.fromygbh, one.toygbh].sort().join() === '101,102')
  const template = all.at(-1)!
  const shown = () => document.querySelectorAll('.page:last-of-type .conversation-rows > div').length
  expect(shown()).toBe(10)
  // The service counts pages from the newest message, so these twelve push every older one back by
  // more than a page.
  for (let i = 0; i < 12; i++)
    company.chatMessages.push({ ...template, id: company.newId(), wlnr: `新消息${i}` })
  await pullDown()
  // Page 2 now holds two new messages and eight known ones, so nothing older, and page 3 is asked
  // for at once. It begins with the last two known ones and adds eight: 10 + 8 = 18.
  await expect.poll(shown).toBe(18)

  // Of the new ones more came than a page holds.
  await send('在忙')
  // The newest page is 在忙 and nine of the twelve. It shares no message with what was shown, so the
  // gap can't be closed and the chat starts afresh with these ten.
  await expect.poll(shown).toBe(10)
  // The last number is the whole chat: the messages from before, the twelve new ones and 在忙.
  for (const rows of [20, 30, all.length + 13]) {
    await pullDown()
    await expect.poll(shown).toBe(rows)
  }
  for (let i = 0; i < 12; i++) expect(count(`新消息${i}`)).toBe(1)
  await pullDown()
  await see('已经全部加载完毕')
})

test('older messages come also where some carry no time', async () => {
  const { company } = await openApp({
    at,
    query,
    // Clears the time of the messages at index 0, 3, 6 and so on. Comparing pages by time then has
    // to use the first message that has one.
    prepare: ({ companies }) => companies[0].chatMessages.forEach((one, i) => i % 3 || (one.createTime = '')),
  })
  await see('附件上传失败')
  const all = company.chatMessages.filter(one => [one.fromygbh, one.toygbh].sort().join() === '101,102')
  const shown = () => document.querySelectorAll('.page:last-of-type .conversation-rows > div').length
  for (const rows of [20, all.length]) {
    await pullDown()
    await expect.poll(shown).toBe(rows)
  }
})

test('an address in a message opens as a web page', async () => {
  // Returning an object looks like a window that did open, and keeps the test from opening a real
  // one.
  const opened = vi.spyOn(window, 'open').mockReturnValue({} as Window)
  await openApp({ at, query })
  await see('附件上传失败')
  // The address has to end before the Chinese full stop but keep its `&`, which the message's HTML
  // may hold as an entity.
  await send('见https://example.com/a?b=1&c=2。好的[OK]')
  await tap('https://example.com/a?b=1&c=2')
  expect(opened).toHaveBeenCalledWith('https://example.com/a?b=1&c=2', '_blank')
})

test('from a customer the chat begins with a card that leads back to it', async () => {
  const { asked } = await openApp({
    at,
    query: { strFyid: '201', strBdlb: '6', strToygbh: '113', SourcePage: 'khxq' },
  })
  await tap('李建国')
  expect(opened()).toEqual(['KhxxDetail', { strKyid: '201' }])
  await tap('返回')
  await send('这位客户交给你')
  await gone('发送中')
  // The card is a message of its own that goes out before the text. The text carries "0", which
  // means no object, though the category stays the same.
  expect(asked('AddWebChatNbFv').map(({ strWlnr, strFyid, strFylx }) => [strWlnr, strFyid, strFylx])).toEqual(
    [
      ['201', '201', '6'],
      ['这位客户交给你', '0', '6'],
    ],
  )
})

test('only an own message that nobody has read can be deleted', async () => {
  const { company } = await openApp({ at, query })
  await see('附件上传失败')
  expect(page().queryByLabelText('删除消息')).toBeNull()
  await send('发错了')
  await tap('删除消息')
  await see('确定删除该条记录吗')
  await tap('确定')
  await see('记录删除成功!')
  expect(count('发错了')).toBe(0)

  await send('又发错了')
  await see('未读')
  // The colleague reads the message after the page has shown it as unread. The page still offers
  // to delete it, so the service has to decide, and the row stays when it refuses.
  company.chatMessages.at(-1)!.isread = '1'
  await tap('删除消息')
  await tap('确定')
  await see('记录删除失败!')
  expect(count('又发错了')).toBe(1)
})

test('a picture that got lost is sent again, and the others are not', async () => {
  const { company, demo } = await openApp({ at, query })
  const photos = ['a', 'b'].map(name => new File([name], `${name}.png`, { type: 'image/png' }))
  await tap('发送图片')
  await choose(...photos)
  // One of the two uploads gets lost; the second tap has to make up for that one only.
  demo.interrupt('AddImageForAndroidFv', { drop: true })
  await tap('上传')
  await see('网络请求失败，请重试')
  await pass(100)
  await tap('上传')
  await see('新增微聊成功')
  await pass(1500)
  await see('未读')
  const [message, ...others] = company.chatMessages.filter(
    ({ fromygbh, wlnr }) => fromygbh === '101' && wlnr === '分享图片',
  )
  expect(others).toEqual([])
  // One message with exactly two pictures: trying again made neither a second message nor a second
  // copy of the picture that had arrived.
  expect(
    company.objectPictures.filter(({ bdlb, bdbh }) => bdlb === '27' && bdbh === message!.id),
  ).toHaveLength(2)
})

test('the same picture in a second message is sent once, although its reply got lost', async () => {
  const { demo, asked } = await openApp({ at, query })
  // The first round sends the picture normally, the second sends the same one in a new message and
  // loses the reply.
  for (const lost of [false, true]) {
    await tap('发送图片')
    await choose(new File(['a'], 'a.png', { type: 'image/png' }))
    if (lost) demo.interrupt('AddImageForAndroidFv', { loseAnswer: true })
    await tap('上传')
    if (lost) {
      await see('网络请求失败，请重试')
      await pass(100)
      await tap('上传')
    }
    await see('新增微聊成功')
    await pass(1500)
  }
  // One upload for each message. The picture of the first message doesn't stand in for the second,
  // and the lost reply leads to no third upload.
  expect(asked('AddImageForAndroidFv')).toHaveLength(2)
})

test('who goes back while pictures are on their way finds them in the chat', async () => {
  const { demo } = await openApp({ above: list, at, query })
  await see('附件上传失败')
  await tap('发送图片')
  await choose(new File(['a'], 'a.png', { type: 'image/png' }))
  // Keeps the upload under way long enough to go back in the middle of it.
  demo.interrupt('AddImageForAndroidFv', { delay: 300 })
  await tap('上传')
  await see(/^第1张图上传进度|数据上传中/)
  await tap('返回')
  // Going back leads to the chat and not past it to the list, and the message with the picture
  // still arrives there.
  expect(opened()[0]).toBe('WlListNbXq')
  await see('未读')
})

test('a text whose reply was lost is not sent again while the look for it is refused', async () => {
  const { demo, asked } = await openApp({ at, query })
  await see('附件上传失败')
  demo.interrupt('AddWebChatNbFv', { loseAnswer: true })
  // A refusal of the list is no proof that the text is missing. It returns to the field, and the
  // next tap finds it stored, so one send remains the only one.
  demo.interrupt('GetWebChatListNbXqFv', { refuse: { code: '9999' } })
  await send('明天见')
  await expect.poll(draft).toBe('明天见')
  await tap('发送')
  await gone('发送中')
  expect([draft(), asked('AddWebChatNbFv').length]).toEqual(['', 1])
})
