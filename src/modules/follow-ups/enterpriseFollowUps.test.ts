/*
 * Drives the pages for follow-ups on an enterprise entry from the user's side and checks what
 * reaches the demo company. Pages given as `above` lie under the page at `at` in the stack, so a
 * test can look at `fields.onloadsx` of the lower ones to see whether they were told of a change.
 * `asked` gives the requests made under a service name, and `interrupt` makes calls of that name
 * fail in a chosen way.
 */
import { expect, test } from 'vitest'
import { openPage, stack } from '@/framework/pages'
import { openApp, opened, page, see, tap, type } from '@/testing/app'

const object = { strBdlb: '18', strBdbh: '901' }
const at = (name: string) => `/packageD/pages/Qrsz/${name}/${name}`
const entry = `${at('QymlXq')}?strId=901`
const list = `${at('QymlgjList')}?strBdlb=18&strBdbh=901`

const openList = (as?: string) => openApp({ as, above: entry, at: list })

test('a follow-up is deleted by those who may, and the entry below learns of it', async () => {
  const { company, asked } = await openList('陈国栋')
  // The id is read before the deletion, because the follow-up can't be looked up afterwards.
  const { id } = company.followUps.find(({ bdbh }) => bdbh === '901')!
  await tap('删除')
  await see('是否删除跟进信息?')
  await tap('确定')
  await see('跟进删除成功')
  const nothing = { strBdbh: '', strGjfs: '', strGjnr: '', strDjsj: '' }
  // `toEqual` also fails on an additional filled field, so a deletion sends no object, text or
  // time along. `Czlx` is recorded as the text "3", though the helper is typed for the number 3.
  expect(asked('AddOrUpdateQymcGjxxFv')).toEqual([
    { lj: company.conn, Czlx: '3', strGjid: id, strBdlb: '26', ...nothing },
  ])
  expect(company.followUps.some(one => one.id === id)).toBe(false)
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
})

test('others don’t get to the question', async () => {
  await openList('张磊')
  await tap('删除')
  await see('该用户没有删除跟进权限')
  expect(page().queryByRole('dialog')).toBeNull()
})

test('a new follow-up needs a way and a text, and shows on both pages below', async () => {
  const { company, asked } = await openApp({ above: [entry, list], at: at('QymlGjxxAdd'), query: object })
  await tap('提交')
  await see('请选择跟进方式')
  await tap('跟进方式')
  await tap('微信')
  await tap('提交')
  await see('请输入跟进内容')
  await type('跟进内容', '第一行\n第二行')
  await tap('提交')
  // The second tap comes before the success is awaited; the single request below shows that it
  // sends nothing.
  await tap('提交')
  await see('新增跟进成功')
  expect(asked('AddOrUpdateQymcGjxxFv')).toHaveLength(1)
  expect(company.followUps[0]).toMatchObject({
    bdlb: '18',
    bdbh: '901',
    gjfs: '微信',
    gjnr: '第一行\r\n第二行',
  })
  expect(stack.slice(0, 2).map(({ fields }) => fields.onloadsx)).toEqual([1, 1])
  // The list returns only after the success message has had its time, hence the longer timeout.
  await expect.poll(() => opened()[0], { timeout: 3000 }).toBe('QymlgjList')
  await see(/第一行/)
})

test('what was stored although no answer came is not sent again', async () => {
  const { demo, company, asked } = await openApp({ above: list, at: at('QymlGjxxAdd'), query: object })
  const before = company.followUps.length
  await tap('跟进方式')
  await tap('电话')
  await type('跟进内容', '约了周五上门')
  demo.interrupt('AddOrUpdateQymcGjxxFv', { loseAnswer: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('新增跟进成功')
  // The save was stored although its answer was lost, so the second tap has to recognise it
  // instead of sending another.
  expect(asked('AddOrUpdateQymcGjxxFv')).toHaveLength(1)
  expect(company.followUps).toHaveLength(before + 1)
})

test('the same text may be entered twice, also when the second one gets lost on its way', async () => {
  const { demo, company } = await openApp({ above: list, at: at('QymlGjxxAdd'), query: object })
  const before = company.followUps.length
  async function add() {
    await tap('跟进方式')
    await tap('电话')
    await type('跟进内容', '无人接听')
    await tap('提交')
  }
  await add()
  await expect.poll(() => opened()[0], { timeout: 3000 }).toBe('QymlgjList')
  openPage(at('QymlGjxxAdd'), object)
  await see('提交')
  // This save never arrives. On the retry, the equal text stored by the first `add` must not be
  // mistaken for it.
  demo.interrupt('AddOrUpdateQymcGjxxFv', { drop: true })
  await add()
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('新增跟进成功')
  expect(company.followUps).toHaveLength(before + 2)
})

test('a stored follow-up is changed only once it has been read', async () => {
  const { company } = await openApp({
    above: list,
    at: at('QymlGjxxUpdate'),
    query: { ...object, strGjid: '1' },
    prepare({ companies: [company], interrupt }) {
      const followUp = company.followUps.find(({ bdbh }) => bdbh === '901')!
      Object.assign(followUp, { id: '1', gjfs: '面谈', gjnr: '原来的内容' })
      interrupt('GetGjxxByIdFv', { drop: true })
      interrupt('AddOrUpdateQymcGjxxFv', { refuse: { code: '0001' } })
    },
  })
  await see('网络请求失败，请重试')
  // Without the stored values there is nothing to submit; saving now could overwrite the follow-up
  // with an empty draft.
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await type('跟进内容', '改过的内容')
  await tap('提交')
  await see('修改跟进失败!')
  await tap('提交')
  await see('修改跟进成功')
  expect(company.followUps.find(({ id }) => id === '1')).toMatchObject({ gjfs: '面谈', gjnr: '改过的内容' })
})
