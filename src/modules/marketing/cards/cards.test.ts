/*
 * Tests business cards at two levels. First the layouts are computed directly, with made-up
 * character widths, so that positions and line breaks can be checked exactly. Then the form, the
 * choice of a template and the list of cards are driven through the opened app against a demo
 * service. Those tests compare what the page shows with what the demo's company has stored, and
 * `demo.interrupt` makes a named call fail on the way. Waiting with `pass` is part of the
 * sequence, since a successful save holds back the next one.
 */
import { waitFor } from '@testing-library/vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { stack } from '@/framework/pages'
import { storage } from '@/phone/storage'
import { choose, found, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../../demo'
import { cardOf } from './cards'
import { drawShapes, type Shape, shapesOf } from './layouts'

const at = (name: string) => `/packageD/pages/Qrsz/${name}/${name}`

beforeEach(() => {
  // A canvas on which every character is as wide as high.
  const context = {
    font: '',
    // The size is what `parseInt` reads from the front of the font, so two characters at "28px"
    // are 56 wide. An emoji has the length 2 and counts double.
    measureText: (text: string) => ({ width: text.length * parseInt(context.font) }),
  }
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never)
})

/**
 * The card is empty but for the given texts; pictures and rules are dropped from its shapes.
 */
const textsOn = (mpmbid: string, texts: object) =>
  shapesOf({ ...cardOf({}), mpmbid, ...texts })!.flatMap(shape => ('text' in shape ? [shape] : []))

test.each([
  ['short', '1', { dz: '一'.repeat(14) }, /^地址/, [[`地址：${'一'.repeat(14)}`, 125, 900]]],
  [
    'too long for its line',
    '1',
    { dz: '一'.repeat(30) },
    /^地址/,
    [[`地址：${'一'.repeat(13)}...`, 125, 900]],
  ],
  [
    'with a rest that begins a third line',
    '8',
    { zyyw: '一'.repeat(40) },
    /一/,
    [
      [`主营业务：${'一'.repeat(17)}`, 25, 1130],
      ['一'.repeat(22), 25, 1160],
      ['一', 25, 1190],
    ],
  ],
  ['of wide characters', '4', { dz: '🏠'.repeat(9) }, /🏠/, [[`${'🏠'.repeat(7)}...`, 125, 848]]],
  [
    'a company that fills its line',
    '5',
    { gsmc: '一'.repeat(19) },
    /一/,
    [[`${'一'.repeat(14)}...`, 0, 230]],
  ],
  ['a short company', '5', { gsmc: '一'.repeat(10) }, /一/, [['一'.repeat(10), 144, 230]]],
])('a text on a card: %s', (_, template, texts, which, lines) => {
  const found = textsOn(template, texts).filter(({ text }) => which.test(text))
  expect(found.map(({ text, x, y }) => [text, x, y])).toEqual(lines)
})

test('a photo is seen only between its corners, and a head that didn’t come leaves its disc', () => {
  const done: string[] = []
  // Notes each method call with its arguments; assignments such as `fillStyle` are accepted but
  // not noted.
  const context = new Proxy({} as CanvasRenderingContext2D, {
    get:
      (_, name) =>
      (...values: unknown[]) =>
        done.push([name, ...values].join(' ')),
    set: () => true,
  })
  const shapes = shapesOf({ ...cardOf({}), mpmbid: '7' })!.slice(-1) as Shape[]
  drawShapes(context, shapes, { zyzp: 'photo' as never })
  expect(done.join()).toBe(
    'save,beginPath,lineTo 0 0,lineTo 795 -45,lineTo 750 710,lineTo -45 755,clip,drawImage photo -45 0 840 845,restore',
  )

  done.length = 0
  // The head comes first in template 2: 240 wide at 25, 160, which puts the centre at 145, 280
  // with a radius of 120.
  drawShapes(context, shapesOf({ ...cardOf({}), mpmbid: '2' })!.slice(0, 1), {})
  expect(done.join()).toBe('save,beginPath,arc 145 280 120 0 6.283185307179586,fill,clip,restore')
})

/**
 * The page `my` lies below the form, so a way back that no question stops can be told by where it
 * ends.
 */
const openOwn = (how: Parameters<typeof openApp>[0] = {}) =>
  openApp({ at: at('Wdmp'), above: '/pages/my/my', ...how })
/**
 * Each layout writes this label, so the preview is found whatever the template.
 */
const preview = () => page().getByText('扫码关注').closest('svg')!
/**
 * In drawing order, with the background first.
 */
const picturesShown = () => [...preview().querySelectorAll('image')].map(image => image.getAttribute('href')!)

test('texts are on the card once they are saved, and a save that succeeded holds the next one back for a while', async () => {
  const { company, asked, demo } = await openOwn()
  await type('请输入姓名信息', '王 & 敏?')
  expect(preview().textContent).not.toContain('王 & 敏?')
  // Spoils one call only. The next attempt succeeds at once, so a refused save starts no waiting
  // time.
  demo.interrupt('SetWdmpFv', { refuse: { code: '0001' } })
  await tap('保存名片设置')
  await see('我的名片设置失败!')
  await tap('保存名片设置')
  await see('我的名片设置成功!')
  expect(company.businessCards[0]!.xm).toBe('王 & 敏?')
  expect(preview().textContent).toContain('王 & 敏?')

  await tap('保存名片设置')
  await see('操作过于频繁，请5秒后再试')
  // The refused save and the successful one; the third tap didn't reach the service.
  expect(asked('SetWdmpFv')).toHaveLength(2)
  await pass(5000)
  await type('请输入主营信息', '只做 翠苑=文新')
  await tap('生成名片')
  // The picture is made from what is typed, even if it isn't saved yet, and characters such as
  // `&`, `?` and `=` must survive in the page's query.
  expect(opened()).toEqual([
    'DownMp',
    expect.objectContaining({ strMbid: '1', strXm: '王 & 敏?', strZyyw: '只做 翠苑=文新' }),
  ])

  await tap('返回')
  await tap('保存名片设置')
  await see('我的名片设置成功!')
  await pass(1500)
  // Nothing is left to be asked about.
  await tap('返回')
  expect(opened()[0]).toBe('my')
})

test('only texts that are not stored yet are asked about on the way back', async () => {
  await openOwn()
  await type('请输入职务信息', '店长')
  await tap('返回')
  await tap('取消')
  await tap('保存名片设置')
  await see('我的名片设置成功!')
  await pass(1500)
  await type('请输入主营信息', '学区房')
  await tap('返回')
  await see('内容还没有提交，是否离开?')
  await tap('取消')
  // Outlasts the waiting time that the first save began, or the next one would be held back.
  await pass(5000)
  await tap('保存名片设置')
  await see('我的名片设置成功!')
  await pass(1500)
  await tap('返回')
  expect(opened()[0]).toBe('my')
})

test('the service’s word for nothing doesn’t get onto a card', async () => {
  await openOwn({
    prepare: ({ companies: [company] }) => Object.assign(company.businessCards[0]!, { dzyj: '暂无' }),
  })
  await see('邮件：')
  expect(page().getByLabelText('邮件')).toHaveProperty('value', '')
})

test('nothing can be saved over a card that could not be read', async () => {
  const { company } = await openOwn({ prepare: demo => demo.interrupt('GetMdmpXqFv', { drop: true }) })
  await see('网络请求失败，请重试')
  // A save sends all seven texts, so a form left empty by a failed reading would wipe the stored
  // ones.
  expect(page().queryByText('保存名片设置')).toBeNull()
  await tap('重试')
  await tap('保存名片设置')
  await see('我的名片设置成功!')
  expect(company.businessCards[0]).toMatchObject({ xm: '王敏', gsmc: company.gsmc })
})

test('whoever has no card yet makes one, and chooses its template', async () => {
  const { company, demo } = await openOwn({ as: '张磊' })
  await see('请先填写员工信息再设置模板')
  await see(/您还没有设置名片/)
  await type('请输入姓名信息', '张磊')
  await tap('保存名片设置')
  await see('我的名片设置成功!')

  await tap('选择模板')
  await tap('模板3')
  await see('名片模板设置成功!')
  const card = company.businessCards.find(({ xm }) => xm === '张磊')
  expect(card).toMatchObject({ mpmbid: 3 })
  // Template 3 shows a head and a code but no logo: a placeholder stands for the missing head, the
  // employee's QR code for the missing code.
  expect(picturesShown()).toEqual([
    expect.stringMatching(/ground-3/),
    expect.stringMatching(/Nulltx/),
    expect.stringMatching(/crmewm.*ygid=104/),
  ])
  await tap('生成名片')
  // For the finished picture the QR code replaces the missing head too, unlike in the preview.
  expect(storage.get('strTx3')).toMatch(/crmewm.*ygid=104/)

  stack.pop()
  demo.interrupt('UpdateWdmpmbFv', { refuse: { code: '0003', message: '模板已停用' } })
  await tap('选择模板')
  await tap('模板5')
  await see('模板已停用')
  expect(picturesShown()[0]).toMatch(/ground-3/)
})

test('a picture is stored at once; what the service refuses doesn’t stay on the page', async () => {
  const { company, demo } = await openOwn()
  const file = new File(['picture'], 'me.png', { type: 'image/png' })
  await tap('修改我的头像')
  await choose(file)
  await see('头像修改成功!')
  const stored = company.businessCards[0]!.tx!
  expect(company.uploads.at(-1)).toMatchObject({ path: stored, name: 'me.png' })
  // Template 1 draws the logo before the head, so behind the background the head has index 2.
  expect(picturesShown()[2]).toContain(stored)

  demo.interrupt('ModifyWdmptpFv', { refuse: { code: '0003' } })
  await tap('修改我的头像')
  await choose(file)
  await see('头像修改失败!')
  expect(page().getByText('我的头像').closest('section')!.querySelector('img')!.src).toContain(stored)

  await tap('删除公司logo')
  await see('您确定要删除名片上的公司Logo吗')
  await tap('确定')
  await waitFor(() => expect(page().queryByLabelText('删除公司logo')).toBeNull())
  expect(company.businessCards[0]).toMatchObject({ gslogo: null, tx: stored })
  // Pictures are stored as soon as they are chosen, so there is nothing to ask about.
  await tap('返回')
  expect(opened()[0]).toBe('my')
})

test.each([{ code: '0001' }, { code: '1001' }, { code: '1001', message: '请重新登录' }, { code: '9999' }])(
  'a card that is refused with %j since the login has ended is not saved empty',
  async refusal => {
    const { company, asked } = await openOwn({
      prepare({ companies: [company] }) {
        // Ends the login, so that the card is refused with the code of this row. Codes other than
        // "1000" can also mean that there is no card yet; taken that way, the form would come up
        // empty and a save would lose the name.
        company.sessions.length = 0
        company.logins.refusal = refusal
      },
    })
    await type('请输入职务信息', '店长')
    await tap('保存名片设置')
    await see('我的名片设置成功!')
    expect(asked('SetWdmpFv')[0]).toMatchObject({ strXm: '王敏', strZw: '店长' })
    expect(company.sessions).toHaveLength(1)
  },
)

test('a refused picture is no success, whatever else has changed the card', async () => {
  const { company, demo } = await openOwn()
  await see('我的头像')
  // The stored picture now differs from the one on the page, so comparing the two would make the
  // refused upload look successful.
  company.businessCards[0]!.tx = '/uploads/pics/elsewhere.png'
  demo.interrupt('ModifyWdmptpFv', { refuse: { code: '0003' } })
  await tap('修改我的头像')
  await choose(new File(['me'], 'me.png', { type: 'image/png' }))
  await see('头像修改失败!')
})

test('what became of a card is told as it was, also when a reply got lost', async () => {
  const { company, demo } = await openOwn()
  demo.interrupt('ModifyWdmptpFv', { loseAnswer: true })
  await tap('修改我的头像')
  await choose(new File(['picture'], 'me.png', { type: 'image/png' }))
  await see('头像修改成功!')

  // The deletion itself succeeds and only the reading of the pictures fails, which must not be
  // told as a failed deletion.
  demo.interrupt('GetMdmpTpXqFv', { drop: true })
  await tap('删除公司logo')
  await tap('确定')
  await waitFor(() => expect(page().queryByLabelText('删除公司logo')).toBeNull())
  expect(page().queryByText('操作失败,请重新操作')).toBeNull()
  expect(company.businessCards[0]!.gslogo).toBeNull()

  demo.interrupt('SetWdmpFv', { loseAnswer: true })
  await tap('保存名片设置')
  await see('网络请求失败，请重试')
  // A save without a reply starts no waiting time either, so it can be repeated at once.
  await tap('保存名片设置')
  await see('我的名片设置成功!')
})

const openList = (as?: string) => openApp({ as, at: at('WdmpList') })

test('a colleague’s card carries the colleague’s own code, and only one’s own can be changed', async () => {
  const { company, asked } = await openList('陈国栋')
  const plain = company.businessCards[6]!
  await see(found(company.businessCards))
  expect(asked('GetMdmpListFv')).toEqual([
    expect.objectContaining({ strRqlx: '', strKssj: expect.stringMatching(/^\d{4}-\d\d-\d\d$/) }),
  ])
  expect(page().getAllByText('修改')).toHaveLength(1)
  await tap('赵倩的名片')
  await see('请先设置名片模板再下载!')
  await tap('孙浩然的名片')
  expect(opened()[0]).toBe('DownMp')
  // The code carries the number of the card's owner, not that of the employee who is signed in.
  expect(storage.get('strWxewm3')).toContain(`ygid=${plain.ygbh}`)
})

test('one’s own card is changed in the form below the list, where typed texts still stand', async () => {
  await openOwn()
  await type('请输入职务信息', '店长')
  await tap('名片列表')
  await tap('修改')
  await see('保存名片设置')
  // `my` and the form: the list was left again, instead of a second form being opened above it.
  expect(stack).toHaveLength(2)
  expect(page().getByDisplayValue('店长')).toBeTruthy()
})

test('no picture is made of a card without its background', async () => {
  const prepare = ({ companies: [company] }: Demo) =>
    Object.assign(company.businessCards[0]!, { mpmbbjt: 'mpmb/missing.png' })
  await openApp({ at: at('WdmpList'), prepare })
  await tap('王敏的名片')
  await see('背景图片加载失败')
  expect(page().queryByText('生成名片')).toBeNull()
})

test('who may delete a card does so after a question, and the list comes anew', async () => {
  const { company } = await openList()
  await see(found(company.businessCards))
  await tap(/^删除/)
  await tap('确定')
  await see('信息删除成功!')
  await pass(1000)
  // The expected count is taken after the deletion, so a list that wasn't loaded anew would fail
  // here.
  await see(found(company.businessCards))
  expect(company.businessCards[0]!.xm).toBe('李建华')
  await tap(/^删除/)
  await see('该用户没有删除权限')
})
