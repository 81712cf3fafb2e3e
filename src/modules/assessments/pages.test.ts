/*
 * Runs the pages that open above the list of assessments: `LhjlXq` shows one, `LhjlDp` reviews it,
 * `LhjlHb` reports on it. `openOn` finds the assessment by name in the demo's data and puts its id
 * into the page's query. The tests then work through visible texts and labels, and compare the
 * fields of `ModifyLhjlFv` and the demo's rows. Two rules recur: a form that could not read its
 * assessment offers nothing to send, and text that the user left alone goes back unchanged.
 */
import { fireEvent, waitFor } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { choose, gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import type { Demo } from '../../../demo'
import type { Assessment } from '../../../demo/subjects/assessments'

const at = (name: string) => `/packageE/pages/Company/${name}/${name}`

/** Opens a page on the assessment of this name. */
const openOn = (
  name: string,
  lhmc: string,
  { as = '李建华', prepare }: { as?: string; prepare?: (demo: Demo) => void } = {},
) => {
  // The id is known only once the demo exists, so `prepare` writes it into this same object; a
  // copy handed to `openApp` would keep the empty one.
  const query = { strLhid: '', strLhmc: lhmc }
  return openApp({
    as,
    above: at('LhJlList'),
    at: at(name),
    query,
    prepare(demo) {
      query.strLhid = demo.companies[0].assessments.find(one => one.lhmc === lhmc)!.id
      prepare?.(demo)
    },
  })
}

test('an assessment that could not be read shows that, and nothing like one', async () => {
  await openOn('LhjlXq', '本月带看', { prepare: demo => demo.interrupt('GetLhxxByIdFv_V1', { drop: true }) })
  await see('网络请求失败，请重试')
  expect(visibleText()).not.toContain('未点评')
  await tap('重试')
  await see('关联的客户信息')
})

test('a review of no stars is one, and its text goes back as it came', async () => {
  // Tags, a line break and bare "<" and ">" together: the field shows plain text, yet the
  // untouched review has to be sent back with its markup.
  const stored = '<p>组织得好 </p>\r\n<p>单价<5万, 面积>90平</p>'
  const { company, asked } = await openOn('LhjlDp', '社区活动', {
    prepare: ({ companies }) =>
      Object.assign(
        companies[0].assessments.find(one => one.lhmc === '社区活动')!,
        { dpnr: stored },
      ),
  })
  await tap('4星')
  // Zero stars is a choice, unlike none at all, which the next test sees refused.
  await tap('0星')
  expect(page().getByLabelText<HTMLTextAreaElement>('量化点评').value).toBe('组织得好 \n单价<5万, 面积>90平')
  const submit = page().getByText('提交')
  await fireEvent.click(submit)
  await fireEvent.click(submit)
  await see('操作信息成功!')
  // The third click falls between the message and the return to the list; with the two before it,
  // one call is still all that may go out.
  await fireEvent.click(submit)
  await pass(500)
  await vi.waitFor(() => expect(opened()[0]).toBe('LhJlList'))
  expect(asked('ModifyLhjlFv')).toMatchObject([{ Czlx: '2', strBdlb: '31', strLhwcpx: '0', strDpnr: stored }])
  expect(company.assessments.find(one => one.lhmc === '社区活动')!.lhwcpx).toBe('0')
})

test('a review needs its stars, and the stored one', async () => {
  const { asked } = await openOn('LhjlDp', '本月带看', {
    prepare: demo => demo.interrupt('GetLhxxSByIdFv', { refuse: { code: '0001', message: '读取失败' } }),
  })
  await see('读取失败')
  // With no way to submit, a review that wasn't read can't be overwritten.
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await type('请输入量化点评', '继续努力')
  await tap('提交')
  // It stands over the field that reads the same.
  await waitFor(() => expect(page().getAllByText('请选择量化完成评星')).toHaveLength(2))
  expect(asked('ModifyLhjlFv')).toEqual([])
})

/**
 * Returns the demo's own row, so assigning to it changes what the service will answer.
 */
const stored = ({ companies }: Demo, lhmc: string) => companies[0].assessments.find(one => one.lhmc === lhmc)!
const picture = (name: string) => new File([name], `${name}.png`, { type: 'image/png' })
const sent = (asked: (operation: string) => object[]) =>
  vi.waitFor(() => expect(asked('ModifyLhjlFv')).toHaveLength(1))

test.each([
  ['今日回访', '未达标'],
  ['新房&二手房联动', '已达标'],
  ['钥匙委托', '已达标'],
  ['独家委托', '未达标'],
])('the report of %s begins with "%s"', async (name, result) => {
  await openOn('LhjlHb', name, { as: '王敏' })
  expect((await waitFor(() => page().getByLabelText('量化考核结果'))).textContent.trim()).toBe(result)
})

// Markup and 暂无 are texts that tidying for display would alter; only the number is touched here,
// so both must go back as stored.
test.each(['单价<5万, 面积>90平\r\n<p>下周 再约</p>', '暂无'])(
  'a changed number leaves a report’s text %j as it was, and links only what is asked for',
  async text => {
    const { demo, asked } = await openOn('LhjlHb', '本月带看', {
      as: '王敏',
      prepare: demo => Object.assign(stored(demo, '本月带看'), { khqkhb: text }),
    })
    await see('关联的客户信息')
    expect(page().queryByText('关联的房源')).toBeNull()
    await type('汇报完成数据', '12')
    const submit = page().getByText('提交')
    await fireEvent.click(submit)
    await fireEvent.click(submit)
    await see('信息操作成功!')
    await pass(500)
    await vi.waitFor(() => expect(opened()[0]).toBe('LhJlList'))
    const { customers } = stored(demo, '本月带看')
    // Without this, an empty list would make the comparison of `strBdbh` prove nothing.
    expect(customers).toHaveLength(2)
    expect(asked('ModifyLhjlFv')).toMatchObject([
      { Czlx: '1', strBdlb: '6', strBdbh: customers.join(), strHbzt: '2', strKhhbz: '12', strKhqkhb: text },
    ])
  },
)

test('a report that could not be read can’t be sent', async () => {
  await openOn('LhjlHb', '本月带看', {
    as: '王敏',
    prepare: demo => demo.interrupt('GetLhxxByIdFv', { drop: true }),
  })
  await see('网络请求失败，请重试')
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('提交')
})

test.each<[string, Partial<Assessment>, RegExp]>([
  ['客户', { strglbdlb: '6' }, /张志远/],
  ['房源', { strglbdlb: '14' }, /^丰潭印象/],
])('%s are linked in their picker, and what was typed stays', async (_, setting, another) => {
  const { asked } = await openOn('LhjlHb', '上周新增房源', {
    as: '王敏',
    // Starts with nothing linked, so the id sent is that of the picked row; "6" leads to the
    // customers' picker, "14" to that of the form's records.
    prepare: demo => Object.assign(stored(demo, '上周新增房源'), { customers: [], records: [], ...setting }),
  })
  await see('暂无关联信息')
  await type('请输入汇报具体情况', '两组客户')
  await tap('添加')
  await tap(another)
  await tap('保存')
  await gone('暂无关联信息')
  await tap('提交')
  await sent(asked)
  // Digits alone, with no comma: exactly one row is linked.
  expect(asked('ModifyLhjlFv')).toMatchObject([
    { strBdlb: setting.strglbdlb, strBdbh: expect.stringMatching(/^\d+$/), strKhqkhb: '两组客户' },
  ])
})

test('without its last linked row a report links nothing', async () => {
  const { asked } = await openOn('LhjlHb', '上周新增房源', {
    as: '王敏',
    // Cuts the list in place after its first record, which the next tap removes.
    prepare: demo => stored(demo, '上周新增房源').records.splice(1),
  })
  await tap(/^删除翠湖花园/)
  await see('暂无关联信息')
  await tap('返回')
  await see('内容还没有提交，是否离开?')
  await tap('取消')
  await tap('提交')
  await sent(asked)
  expect(asked('ModifyLhjlFv')).toMatchObject([{ strBdlb: '14', strBdbh: '' }])
})

test('pictures are stored apart from the report; a lost one is sent again alone', async () => {
  const { demo, company, asked } = await openOn('LhjlHb', '本月带看', { as: '王敏' })
  const pictures = () => page().queryAllByLabelText(/^删除图片/)
  const add = async () => {
    // The second 添加 on the page is the one for pictures.
    await fireEvent.click(page().getAllByText('添加')[1]!)
    await see('确定添加相关图片吗？')
    await tap('确定')
    await tap('默认空')
  }
  await see('图片资料')
  await type('请输入汇报具体情况', '两组客户')
  await add()
  // This first choice is abandoned by going back and must cause no upload; the typed text has to
  // survive the detour.
  await choose(picture('a'))
  await see(/提示:以下图片/)
  await tap('返回')
  await gone(/提示:以下图片/)
  expect(page().getByDisplayValue('两组客户')).toBeTruthy()

  await add()
  await choose(picture('a'), picture('b'))
  demo.interrupt('AddImageForAndroidFv_V2', { drop: true })
  await see(/提示:以下图片/)
  await tap('提交')
  await see('未上传')
  // Spoils the reading of the new list, not an upload, so it has to be set before the submit that
  // completes them.
  demo.interrupt('GetTpxxByBdlbBdbhFv', { drop: true })
  await expect.poll(() => page().getAllByText('提交')[0]).toHaveProperty('disabled', false)
  await tap('提交')
  await gone(/提示:以下图片/)
  // One lost call and two stored pictures; the abandoned one adds none.
  expect(asked('AddImageForAndroidFv_V2')).toHaveLength(3)
  // The new list got lost: the last one that arrived stays.
  await see('网络请求失败，请重试')
  expect(pictures().length).toBeGreaterThan(2)
  await tap('重试')
  await expect
    .poll(() => company.objectPictures.filter(one => one.bdlb === '31' && !one.tpmc))
    .toHaveLength(4)
  expect(page().getByDisplayValue('两组客户')).toBeTruthy()
  expect(asked('ModifyLhjlFv')).toEqual([])
})

test('a picture and a file are deleted by their ids, and only by whose they are', async () => {
  const { company, asked } = await openOn('LhjlHb', '本月带看', { as: '王敏' })
  const [first] = company.objectPictures.filter(({ bdlb }) => bdlb === '31')
  const shown = () =>
    document.querySelector(`.page:last-of-type img[src*="${first!.tplj.split('/').at(-1)}"]`)
  await tap('删除图片1')
  await see('是否删除此图片？')
  expect(shown()).not.toBeNull()
  await tap('确定')
  await see('图片资料删除成功')
  expect(shown()).toBeNull()
  expect(asked('DeleteTpByIdFv')).toEqual([expect.objectContaining({ strId: first!.id })])
  await tap('删除文件2')
  await see('是否删除此附件？')
  await tap('确定')
  await see('文件资料删除成功')

  await openOn('LhjlHb', '本月带看', { as: '李建华' })
  await see('图片资料')
  // The page of the one who reports has at least two 添加; for another employee one is left.
  expect(visibleText().match(/添加/g)).toHaveLength(1)
  expect(page().queryByLabelText('删除图片1')).toBeNull()
})
