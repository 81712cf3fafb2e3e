/*
 * Fills in the forms that add a post, comment on one and forward one, and checks that an entry is
 * stored once despite lost replies, refusals and repeated taps. `openForm` places a form above the
 * list of posts, so that leaving it shows the list. `demo.interrupt` disturbs coming calls of one
 * operation; `asked` then tells how many requests were made, and `company` what was stored.
 */
import { waitFor, within } from '@testing-library/vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, stack } from '@/framework/pages'
import { choose, openApp, opened, page, pass, see, tap, type } from '@/testing/app'

const folder = '/packageA/pages/Company'
const above = `${folder}/GzrzList/GzrzList`

const openForm = (name: string, query = {}, as = '王敏') =>
  openApp({ as, above, at: `${folder}/${name}/${name}`, query })

const text = () => page().getByLabelText<HTMLTextAreaElement>('内容').value

/** Chooses an employee for the mention: the places in the columns of departments and people. */
async function mention(department: string, employee: string) {
  // The employee is searched for within the people's column, because 全部 stands in both columns.
  // Waiting for 公开范围 ensures that the form is back before the test goes on.
  await tap('提到同事')
  await tap(department)
  const people = await page().findByLabelText('员工')
  ;(await within(people).findByText(employee)).click()
  await see('公开范围')
}

beforeEach(() => {
  // Counts from 1 again for each test, so every chosen picture gets a different address: blob:1,
  // blob:2.
  let count = 0
  URL.createObjectURL = vi.fn(() => `blob:${++count}`)
  URL.revokeObjectURL = vi.fn()
})

test('a mention stands at the head of the text, and only the latest one', async () => {
  const { company } = await openForm('GzrzAdd')
  await tap('提交')
  await see('请输入工作圈内容')
  await tap('表情')
  await tap('强')
  await mention('翠苑店', '李建华')
  expect(text()).toBe('@[李建华][强]')
  // Moves the mention into the middle of the text. Choosing 赵倩 must then remove it there and put
  // the new one at the head.
  await type('内容', '[急]先看 @[李建华][强]')
  await mention('文新店', '赵倩')
  expect(text()).toBe('@[赵倩][急]先看 [强]')
  // Choosing 全部 in both columns takes the mention away and leaves the rest of the text alone.
  await mention('全部', '全部')
  expect(text()).toBe('[急]先看 [强]')
  await mention('文新店', '赵倩')
  await tap('提交')
  await see('新增工作圈成功!')
  // A second tap after the success, while the form is still open, must not store another post; the
  // count at the end proves it.
  await tap('提交')
  await pass(1500)
  await expect.poll(() => opened()[0]).toBe('GzrzList')
  await see(/先看/)
  expect(company.posts[0]).toMatchObject({ nr: '@[赵倩][急]先看 [强]', atrbh: '107' })
  expect(company.posts.filter(({ nr }) => nr.includes('[急]'))).toHaveLength(1)
})

test('a post of nothing but a mention is not lost on the way back without a question', async () => {
  await openForm('GzrzAdd')
  await mention('翠苑店', '李建华')
  await tap('返回')
  await see('内容还没有提交，是否离开?')
})

test('whoever is no longer named is not mentioned', async () => {
  const { company } = await openForm('GzrzAdd')
  await mention('翠苑店', '李建华')
  await type('内容', '大家好')
  await tap('提交')
  await see('新增工作圈成功!')
  // The number goes by the final text: typing over the mention drops it, and "0" stands for
  // nobody.
  expect(company.posts[0]).toMatchObject({ nr: '大家好', atrbh: '0' })
})

test('a post is published once, and its missing pictures are sent again', async () => {
  const { company, demo, asked } = await openForm('GzrzAdd')
  await tap('添加图片')
  await choose(...['a', 'b'].map(name => new File([name], `${name}.png`, { type: 'image/png' })))
  await page().findByRole('button', { name: '图片2' })
  // Pictures chosen without a text fill in this one, which is also sent as their name.
  expect(text()).toBe('分享图片')
  demo.interrupt('AddImageForAndroidFv', { refuse: { code: '1001' } })
  await tap('提交')
  await see('该用户没有上传图片权限')
  await see(/内容已保存/)
  // The list beneath is already marked at this point, since the post itself exists although its
  // pictures are missing.
  expect(stack[0]!.fields.onloadsx).toBe(1)
  await pass(3000)
  await tap('提交')
  await see('新增工作圈成功!')
  expect(asked('ModifyGzqFv')).toHaveLength(1)
  const { id } = company.posts[0]!
  // One refused upload and two on the second attempt make three. The refusal stopped the first
  // attempt before its second picture.
  expect(asked('AddImageForAndroidFv')).toHaveLength(3)
  expect(asked('AddImageForAndroidFv')[0]).toMatchObject({ strBdlb: '4', strBdbh: id, strTpmc: '分享图片' })
  await pass(1500)
  const shown = (await see('分享图片')).closest('article')!
  expect(within(shown).getAllByLabelText(/^图片/)).toHaveLength(2)
})

test('large pictures reach their post, and its list, also when the form was left before', async () => {
  const { demo, asked } = await openForm('GzrzAdd')
  await tap('添加图片')
  const large = 'x'.repeat(100 * 1024)
  await choose(...['a', 'b', 'c'].map(name => new File([large], `${name}.png`, { type: 'image/png' })))
  await page().findByRole('button', { name: '图片3' })
  demo.interrupt('AddImageForAndroidFv', { times: 3, delay: 500 })
  await tap('提交')
  await see('压缩中...')
  // Leaves while the pictures are still being compressed; the uploads have to go on without the
  // form.
  goBack()
  await see('分享图片')
  // Only the first picture waits for the message to be read.
  await pass(2100)
  await expect.poll(() => asked('AddImageForAndroidFv')).toHaveLength(3)
  await pass(500)
  await waitFor(() => {
    const post = page().getByText('分享图片').closest('article')!
    expect(within(post).getAllByLabelText(/^图片/)).toHaveLength(3)
  })
})

test('a comment is sent once, however often 提交 is tapped and a reply is lost', async () => {
  const { company, demo, asked } = await openApp({ at: above })
  const post = company.posts.find(({ fl }) => fl)!
  await tap('回复')
  await tap('确定')
  await page().findByDisplayValue('@[张磊]')
  await type('评语内容', '')
  await tap('提交')
  await see('请输入评语内容')
  await type('评语内容', '@[张磊]一起加油\n明天见')
  demo.interrupt('ModifyGzqFv', { loseAnswer: true })
  await tap('提交')
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('新增信息成功!')
  await tap('提交')
  // Matching against an array also compares its length, so this proves that exactly one request
  // was made despite four taps with a text.
  expect(asked('ModifyGzqFv')).toMatchObject([{ Czlx: '3', strHfid: post.comments[0]!.id }])
  expect(post.comments).toHaveLength(2)
  await pass(1500)
  await see(/明天见/)
})

test('a post is forwarded once, also when it can’t be shown', async () => {
  const { company, demo, asked } = await openForm('GzrzZs', { strGzqid: '1' })
  await see('信息不存在')
  // Gives an existing post the id that was missing, so that 重试 finds it.
  company.posts[3]!.id = '1'
  await tap('重试')
  await see(/翠湖花园新上一套三居/)
  await tap('提交')
  await see('请输入内容')
  await type('理由', '值得一看')
  await tap('范围')
  await tap('本部门')
  demo.interrupt('ModifyGzqFv', { refuse: { code: '0001' } })
  await tap('提交')
  await see('信息操作失败!')
  demo.interrupt('ModifyGzqFv', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('新息操作成功!')
  // The refused request stored nothing and had to be repeated. The one with the lost answer was
  // stored, so the last tap adds no third.
  expect(asked('ModifyGzqFv')).toHaveLength(2)
  expect(company.posts[0]).toMatchObject({ nr: '值得一看', zfyyid: '1', gkfw: '本部门' })
})
