/*
 * Runs the list of posts, the page of a single post and the page of posts on an object inside the
 * opened app, and compares what is shown with what was requested and stored. `prepare` changes the
 * demo company's data for the test. `part` finds the block around a text and `act` taps a button
 * in it and confirms the question. A change then takes effect in the list after a pause, so tests
 * pass 1500 ms before they look again. `asked` returns the requests of one operation and `company`
 * holds the stored data.
 */
import { waitFor, within } from '@testing-library/vue'
import { expect, test } from 'vitest'
import { goBack, stack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import { newPost } from '../../../demo/subjects/posts'

const folder = '/packageA/pages/Company'
const feed = `${folder}/GzrzList/GzrzList`

/** The newest post, comment or forwarded post that says this, with its actions. */
async function part(says: RegExp) {
  // `getAllByText` throws while nothing matches, which makes `waitFor` try again. Where several
  // match, the first on the page counts.
  const [text] = await waitFor(() => page().getAllByText(says))
  // `closest` stops at the innermost block: a comment's `li`, a forwarded post's `.inset`, or else
  // the whole `article`.
  return within(text!.closest<HTMLElement>('li, .inset, article')!)
}

/** Does something with it, after the question that names it. */
async function act(says: RegExp, action: string, word = action) {
  // The part is looked up afresh, as a reload may have replaced its elements. An article also
  // holds the buttons of its comments and of a post forwarded in it, so the first match is taken.
  // `word` differs from `action` where the question says more than the button.
  const [button] = await (await part(says)).findAllByLabelText(action)
  button!.click()
  await see(`确定${word}此条信息吗?`)
  await tap('确定')
}

test('the feed is asked for by tab and keyword, and shows markup as text', async () => {
  const { asked } = await openApp({
    at: feed,
    prepare: ({ companies: [{ posts }] }) =>
      (posts.find(({ fbrbh }) => fbrbh !== '101')!.nr = '<b>加粗</b>试一下 <img src=x onerror=alert(1)>'),
  })
  await see(/约了周末复看/)
  await tap('我的关注')
  // Still the one request from opening the page: tapping this tab has not sent another.
  expect(asked('getGzqListXxFv')).toHaveLength(1)
  await type('关键字', '<b>')
  await tap('搜索')
  await see('共1条记录')
  // The pattern contains the tags themselves. It matches displayed text, so it would fail if the
  // markup had become elements.
  await see(/<b>加粗<\/b>试一下 <img src=x onerror=alert\(1\)>/)
  await tap('我的新增')
  await see('暂无数据')
  // The keyword survives the change of tab, and the page number starts at 1. Numbers are compared
  // as strings here, the form in which `asked` returns them.
  const query = { Gzqlx: '5', strGjz: '<b>', PageNo: '1', PageSize: '10' }
  expect(asked('getGzqListXxFv').at(-1)).toMatchObject(query)
})

test('where the service writes 暂无 a post names nobody and nothing, but its text may say so', async () => {
  const none = '暂无'
  const nothing = {
    fbrmc: none,
    fbrbh: none,
    bddxmc: none,
    tempsflike: none,
    dianzansfyd: none,
    zfyyid: none,
  }
  const comment = { id: '2', gzqid: '1', nr: '好', hfrmc: none }
  const value = [{ id: '1', nr: none, ...nothing, fhxx: { count: 1, value: [comment] } }]
  const body = JSON.stringify({ returnModel: { code: '1000', count: 1, zjcount: 1, value } })
  await openApp({ at: feed, prepare: demo => demo.interrupt('getGzqListXxFv', { body }) })
  const post = await part(/^暂无$/)
  // The one match left is the post's own text, which `written` puts back after `given` has cleared
  // the row. The empty names, the object and the comment's author must not add a second.
  expect(page().getAllByText(/暂无/)).toHaveLength(1)
  expect(post.queryByLabelText('私信')).toBeNull()
  post.getByLabelText('点赞')
  post.getByLabelText('转送')
})

test('a long post is folded until its reader wants it whole', async () => {
  await openApp({
    at: feed,
    prepare({ companies: [company] }) {
      // The code [微笑] takes up characters 198 to 201, so a cut after 200 would split it. The
      // folded text is expected to end before it, at 197.
      company.posts = [newPost(company, '101', `${'长'.repeat(197)}[微笑]${'长'.repeat(99)}完`, {})]
    },
  })
  // The code of a picture isn't cut to pieces.
  await see(/^长{197}\.\.\.$/)
  await tap('展开')
  await see(/^长{99}完$/)
  // Unfolding happens in place; the tap must not open the post's own page.
  expect(opened()[0]).toBe('GzrzList')
})

test('what is done with a post asks first, tells its outcome and loads the list again', async () => {
  const { company, asked } = await openApp({ at: feed })
  const sold = company.posts.find(({ fl }) => fl)!
  await act(/恭喜王敏/, '点赞')
  await see('点赞此条信息成功!')
  // Matches `reloadsAfter` in `postAction`: the changed label appears once the list has been
  // loaded again.
  await pass(1500)
  const liked = await (await part(/恭喜王敏/)).findByLabelText('取消点赞')
  expect(liked.textContent).toContain('1')
  await act(/恭喜王敏/, '收藏')
  await pass(1500)
  await (await part(/恭喜王敏/)).findByLabelText('取消收藏')
  expect(sold).toMatchObject({ likes: [{ ygid: '101' }], keptBy: ['101'] })

  await act(/恭喜王敏/, '删除')
  await see('删除此条信息失败!')
  const unused = { strNr: '', strGkfw: '', strHfid: '', strAtrbh: '' }
  // `ModifyGzqFv` fills fields that an action doesn't use with empty strings, so they are sent
  // empty instead of being left out.
  expect(asked('ModifyGzqFv').at(-1)).toMatchObject({ Czlx: '7', strGzqid: sold.id, ...unused })
  await pass(1500)
  await act(/很满意/, '删除')
  await see('删除此条信息成功!')
  await pass(1500)
  await gone(/很满意/)
})

test('each way out leads to its page, with the post or comment that it belongs to', async () => {
  const { company } = await openApp({ at: feed })
  const flat = company.posts.find(({ files }) => files.length === 2)!
  const sold = company.posts.find(({ fl }) => fl)!
  const reply = { strHfid: sold.comments[0]!.id, strHfnr: '张磊' }
  const ways: [says: RegExp, action: string, name: string, query: object][] = [
    [/恭喜王敏/, '评语', 'GzrzsPlxxs', { strGzqid: sold.id, Czlx: '2' }],
    [/太厉害了/, '回复', 'GzrzsPlxxs', { strGzqid: sold.id, Czlx: '3', ...reply }],
    // Stands first inside the post that forwards it.
    [/翠湖花园新上/, '转送', 'GzrzZs', { strGzqid: flat.id }],
    [/翠湖花园新上/, '查看原文', 'GzrzXq', { strGzqid: flat.id }],
  ]
  // The ways share one opened app, so each round goes back to the list before the next text is
  // looked up. Opening takes a moment, hence the polling.
  for (const [says, action, name, query] of ways) {
    await act(says, action)
    await expect.poll(opened).toEqual([name, query])
    goBack()
  }
  // The single button belongs to the post inside, which the loop has just forwarded; the post
  // around it offers none of its own.
  expect((await part(/这套性价比很高/)).getAllByLabelText('转送')).toHaveLength(1)

  ;(await part(/翠湖花园新上/)).getByLabelText('私信').click()
  // This way out asks no question, so the button is clicked directly instead of through `act`.
  const chat = { strFyid: '0', strToygbh: '102', strFromygbh: '101', SourcePage: 'gzq' }
  await expect.poll(opened).toEqual(['WlListNbXq', chat])
})

test('under review posts have no actions of their own', async () => {
  // The stored value is JSON, so the string "1" carries its own quotes.
  await openApp({ at: feed, prepare: () => localStorage.setItem('IsShwzh', '"1"') })
  await see(/恭喜王敏/)
  expect(page().queryByLabelText('收藏')).toBeNull()
  expect(page().queryByLabelText('转送')).toBeNull()
  expect(page().getAllByLabelText('查看原文')).not.toHaveLength(0)
  expect(page().getAllByLabelText('回复')).not.toHaveLength(0)
  await tap('新增')
  await see('暂无权限')
})

test('likes are new until their list was open', async () => {
  const { company } = await openApp({ at: feed })
  // Narrows the list to one post, because `findByLabelText` fails when several buttons match.
  await type('关键字', '锦旗')
  await tap('搜索')
  await see('共1条记录')
  const likes = await page().findByLabelText('查看点赞信息')
  expect(likes.className).toContain('news')
  likes.click()
  await see('李建华')
  // Ten is one full page of `GetDzListFv`.
  expect(page().getAllByRole('article')).toHaveLength(10)
  expect(company.posts.some(({ likes }) => likes.some(({ isNew }) => isNew))).toBe(false)
  goBack()
  await expect.poll(() => page().queryByLabelText('查看点赞信息')?.className).not.toMatch('news')
})

test('a single post colours only the mentions in its comments, and leaves with its deletion', async () => {
  const { company, asked } = await openApp({
    as: '陈国栋',
    above: feed,
    at: `${folder}/GzrzXq/GzrzXq`,
    query: { strGzqid: '1' },
    prepare({ companies: [{ posts }] }) {
      const [post] = posts
      const comment = { id: '2', nr: '@[王敏]好的【喜报】', hfsj: post!.fbsj, hfrbh: '104', atrbh: '0' }
      // Changes the post in place, so it keeps its author and text while getting the id that the
      // query names and a single comment.
      Object.assign(post!, { id: '1', comments: [comment] })
    },
  })
  await see(/@\[李建华\]/)
  await see('@王敏')
  await see('好的【喜报】')
  await act(/很满意/, '收藏')
  await pass(1500)
  await page().findByLabelText('已收藏')
  // This page sends the post's range along, whereas the list leaves `strGkfw` empty.
  expect(asked('ModifyGzqFv').at(-1)).toMatchObject({ Czlx: '5', strGkfw: '公开' })
  // The button reads 删除 but the question names 删除回复, as `removeComment` overrides the label alone.
  await act(/好的/, '删除', '删除回复')
  await see('删除回复此条信息成功!')
  await pass(1500)
  await gone('@王敏')
  await act(/很满意/, '删除')
  await see('删除此条信息成功!')
  expect(company.posts.some(({ id }) => id === '1')).toBe(false)
  await pass(1500)
  // The page closes itself after the deletion, which leaves the list beneath it as the whole
  // stack.
  await expect.poll(() => stack).toHaveLength(1)
  await see(/恭喜王敏/)
  expect(visibleText()).not.toContain('很满意')
})

test('a post on an object is stored once although its reply was lost, and can be deleted', async () => {
  const { company, demo, asked } = await openApp({
    at: '/packageC/pages/Znbd/ZnjlGzrz/ZnjlGzrz',
    query: { strBdlb: '14', strBdbh: '301' },
  })
  await see(/翠湖花园新上一套三居/)
  await tap('新增')
  await type('内容', '钥匙已取')
  await tap('咖啡')
  demo.interrupt('ModifyGzqFv_V1', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('新增工作圈成功!')
  // The first attempt was stored and just its answer was lost. The second tap reports success
  // without sending the post again.
  expect(asked('ModifyGzqFv_V1')).toHaveLength(1)
  await pass(1500)
  const stored = { nr: '钥匙已取[咖啡]', bdlb: '14', bdbh: '301', gkfw: '公开' }
  expect(company.posts[0]).toMatchObject(stored)
  await act(/钥匙已取/, '删除')
  await pass(1500)
  await gone(/钥匙已取/)
})
