/*
 * Opens the page of one application in a running app and checks what its reviewer and its
 * applicant read and may do there. `open` first rebuilds that application in the demo's data; the
 * tests then tap through the pages and compare the text shown, the calls recorded by `asked`, and
 * the demo's own rows. `demo.interrupt` spoils one call of the named operation, after which the
 * service answers as usual, so it has to stand before the step that causes the call.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { choose, openApp, opened, page, see, tap, visibleText } from '@/testing/app'
import type { Demo } from '../../../demo'
import type { Application, ReviewNode } from '../../../demo/subjects/applications'
import { of } from '../../../demo/subjects/media'

const at = (name: string) => `/packageA/pages/Company/${name}/${name}`

/** Opens an application of 王敏 whose one node, or three, 李建华 reviews. */
async function open(
  as: string,
  { states = '0', prepare }: { states?: string; prepare?(one: Application, demo: Demo): void } = {},
) {
  let application!: Application
  const app = await openApp({
    as,
    above: at('WdsqList'),
    at: at('WdsqXq'),
    query: { strId: '7', strLcmc: '费用报销' },
    prepare(demo) {
      const [company] = demo.companies
      const [me, manager] = company.employees
      // The id has to equal `strId` above. The demo's own row is changed in place, so a test can
      // later read from `application` what the service stored.
      application = Object.assign(company.applications[0]!, { id: '7', sqrbh: me!.id })
      // One node for each character: "11" makes nodes 1 and 2, both in state 1.
      application.nodes = [...states].map((sfsh, i): ReviewNode => ({
        id: String(i + 1),
        zdmc: `审核${i + 1}`,
        reviewers: [manager!.id],
        sfsh,
        shrbh: manager!.id,
        shsj: '2026-03-04T10:20:30',
        yjjy: '',
      }))
      company.attachments = []
      prepare?.(application, demo)
    },
  })
  await see(/发起申请/)
  return { ...app, application }
}

beforeEach(() => {
  let count = 0
  URL.createObjectURL = vi.fn(() => `blob:${++count}`)
  URL.revokeObjectURL = vi.fn()
})

const decided = '审核1：李建华于2026-03-04 10:20'
// State and opinion alone don't settle the text: a rejection has a colon after 驳回审核 for the
// reviewer and none for the applicant, and an undecided node with an opinion names reviewer and
// time to the applicant only.
test.each([
  ['1', '同意', '李建华', `${decided}通过审核同意`],
  ['1', '同意', '王敏', `${decided}通过审核同意`],
  ['2', '太贵', '李建华', `${decided}驳回审核:太贵`],
  ['2', '太贵', '王敏', `${decided}驳回审核太贵`],
  ['0', '缺发票', '李建华', '审核1 审核缺发票'],
  ['0', '缺发票', '王敏', '审核1 李建华于2026-03-04 10:20未通过，审批意见： 缺发票'],
  ['0', '', '李建华', '审核1 审核'],
  ['0', '', '王敏', '审核1'],
])('a node in state %s with the opinion "%s" tells %s "%s"', async (state, yjjy, as, text) => {
  await open(as, { states: state, prepare: ({ nodes }) => (nodes[0]!.yjjy = yjjy) })
  const step = document.querySelector('.page:last-of-type .timeline li:last-child')!
  expect(step.textContent!.replace(/\s+/g, ' ').trim()).toBe(text)
  const mayReview = as === '李建华'
  expect(!!step.querySelector('button')).toBe(mayReview)
})

test('a decision is told, stored once, and shown by both pages below', async () => {
  const { application, demo, asked } = await open('李建华')
  await tap('审核')
  expect(opened()[1]).toMatchObject({ strId: '1', strNshsl: '0', strSfsh: '0', strYjjy: '' })
  await tap('标为未审核')
  await tap('驳回')
  // Without leaving the field.
  const field = page().getByLabelText<HTMLTextAreaElement>('审批意见')
  // Sets the value with an `input` event alone, so a form that waits for `change` or blur would
  // send the old text.
  field.value = '缺发票 & 明细'
  field.dispatchEvent(new Event('input'))
  demo.interrupt('ShWdsqFv', { refuse: { code: '0001' } })
  await tap('提交')
  await see('操作失败!')
  demo.interrupt('ShWdsqFv', { refuse: { code: '0003', message: '流程已撤回' } })
  await tap('提交')
  await see('流程已撤回')
  // Two taps at once may store only one decision: two refusals and one success make the three
  // calls counted below.
  await Promise.all([tap('提交'), tap('提交')])
  await see('操作成功!')
  expect(application.nodes).toMatchObject([{ sfsh: '2', yjjy: '缺发票 & 明细' }])
  expect(asked('ShWdsqFv')).toHaveLength(3)
  // From the bottom up: the list and the application are marked to load again, the review page
  // itself is not.
  expect(stack.map(({ fields }) => fields.onloadsx)).toEqual([1, 1, undefined])
  await see(/驳回审核:/)
})

test.each([['0'], [undefined]])('a node is locked by a later one, and when nobody says (%s)', async nshsl => {
  const { asked } = await open('李建华', {
    states: '11',
    // For "0" the demo's own answer with two decided nodes stands; otherwise a handwritten answer
    // with a single node takes its place.
    prepare(_, demo) {
      if (nshsl !== undefined) return
      const node = { id: '1', zdmc: '审核1', sfsh: 1, bshqx5: 'True' }
      const value = [{ id: '7', sqrmc: '王敏', gllclist: [node] }]
      demo.interrupt('GetWdsqXqFv', { body: JSON.stringify({ returnModel: { code: '1000', value } }) })
    },
  })
  await tap(/^审核1/)
  await see('后续审核节点已经生效，本节点无法变更！')
  await tap('关闭')
  expect(opened()[0]).toBe('WdsqXq')
  expect(asked('ShWdsqFv')).toEqual([])
})

test('what the service calls 暂无 is neither shown nor led to', async () => {
  const none = '暂无'
  await open('王敏', {
    prepare(_, demo) {
      const field = { zdmc: '用途', zdvalue: '接待', zdmclength: 4, bdlb: none, gldxnr: none }
      const node = {
        id: '1',
        zdmc: '审核1',
        sfsh: 1,
        shrmc: '李建华',
        shsj: '2026-03-04T10:20:30',
        yjjy: none,
      }
      const value = [
        { id: '7', sqrmc: '王敏', sqbmmc: none, newbdmc: none, glzdxwb: [field], gllclist: [node] },
      ]
      demo.interrupt('GetWdsqXqFv', { body: JSON.stringify({ returnModel: { code: '1000', value } }) })
    },
  })
  // Proves that the handwritten answer has arrived; on an empty page the next check would pass
  // without testing anything.
  expect(visibleText()).toContain('接待')
  // The page's own 暂无相关附件 contains the word too and is taken out first.
  expect(visibleText().replace('暂无相关附件', '')).not.toMatch(/暂无|关联对象/)
})

test('what was shown stays when it can’t be loaded again', async () => {
  const { demo } = await open('王敏')
  demo.interrupt('GetWdsqXqFv', { drop: true })
  // The same mark that a decision leaves on the pages below; setting it by hand makes the page
  // load again.
  stack.at(-1)!.fields.onloadsx = 1
  await see('网络请求失败，请重试')
  expect(visibleText()).toContain('审核1')
})

const picture = (name: string) => new File([name.repeat(1500)], `${name}.png`, { type: 'image/png' })

// With two themes the user is asked and the chosen one is sent; with none or one the pictures go
// at once and without a theme, even when that one is 合同.
test.each<[string[], string[], string]>([
  [[], [], ''],
  [['合同'], [], ''],
  [['合同', '证件'], ['确定', '证件'], '证件'],
])('with the themes %o pictures are added as %o says', async (themes, taps, theme) => {
  const { company, demo, asked } = await open('王敏', {
    prepare: (_, { companies: [company] }) => (company.mediaThemes['13'] = themes),
  })
  await see('暂无相关附件')
  await vi.waitFor(() => expect(asked('GetTpztByIdFv')).toHaveLength(1))
  await tap('添加')
  for (const name of taps) await tap(name)
  await choose(picture('a'), picture('b'))
  await see(/提示:以下图片为上传前的展示图/)
  demo.interrupt('AddFileForAndroidFv_V1', { refuse: { code: '0003', message: '空间不足' } })
  await tap('提交')
  await see('空间不足')
  await see('未上传')
  await vi.waitFor(() => expect(page().getByText('提交')).toHaveProperty('disabled', false))
  await tap('提交')
  await see('附件上传完毕!')
  // One refusal and two stored pictures make three; sending a stored one again would make four.
  expect(asked('AddFileForAndroidFv_V1')).toHaveLength(3)
  expect(asked('AddFileForAndroidFv_V1')[0]).toMatchObject({ strTpmc: theme, strLx: theme, strWjdx: '1' })
  expect(of(company.attachments, '13', '7')).toHaveLength(2)
  await see('添加')
})

test('only the applicant adds files, and only while it is under review', async () => {
  await open('李建华')
  expect(page().queryByText('添加')).toBeNull()
  await open('王敏', { states: '1' })
  expect(page().queryByText('添加')).toBeNull()
})
