/*
 * Opens pickers above a small form and checks what they hand back. `pick` does the common work: it
 * starts an app on the `opener` page, fills the shared row arrays in `globalData`, opens the
 * picker, runs the taps, and returns the rows and page fields once the picker has closed. The
 * tables hold the cases for rows, for page fields and for ids, and the tests after them cover
 * longer ways through a single picker. Results are compared as a whole, so a value that lands in a
 * wrong row or field fails the test too.
 */
import { fireEvent, within } from '@testing-library/vue'
import { expect, test, vi } from 'vitest'
import { defineComponent } from 'vue'
import { pageEvents } from '@/designs/company/EventBus'
import { type FormRow, rowArrays, type RowOpener } from '@/designs/configured-form/formRows'
import { usePickerEvents } from '@/designs/configured-form/pickerEvents'
import { openPage, stack } from '@/framework/pages'
import type { Route } from '@/framework/views'
import { globalData } from '@/globalData'
import { storage } from '@/phone/storage'
import { routes } from '@/routes'
import { gone, openApp, page, see, tap, type } from '@/testing/app'

/**
 * A form reduced to what pickers need of it: it listens through `usePickerEvents` and shows one
 * word to wait for. It has to be entered in `routes` before `openApp` or `openPage` can reach it
 * by its path.
 */
const opener: Route = {
  path: 'opener',
  title: '表单',
  bar: '#fff',
  view: async () => ({ default: defineComponent({ setup: () => (usePickerEvents(), () => '内容') }) }),
}
;(routes as Map<string, Route>).set(opener.path, opener)

/**
 * Different forms may name the same array; the set keeps one of each, so that it is filled and
 * read once.
 */
const arrays = [...new Set(Object.values(rowArrays).flat())]
/**
 * The three value fields must be empty strings. `pick` joins them to see whether a row has
 * changed, and an undefined one would count as text.
 */
const emptyRow = { zdmc: '', txfs: '', khvalue: '', gldxid: '', valuefloatint: '' }

/**
 * Belongs to the app that the latest `pick` opened, so ids must be read from it after that call.
 */
let company: Awaited<ReturnType<typeof openApp>>['company']

/** Opens a picker above a form with three empty rows in every block, and says what has changed when it has closed. */
async function pick(
  name: string,
  query: Record<string, unknown>,
  choose: () => Promise<unknown>,
  fields = {},
  chosen?: object[],
) {
  ;({ company } = await openApp({ at: '/opener' }))
  // The form must be mounted first, or nobody would listen when the picker answers.
  await see('内容')
  Object.assign(stack[0]!.fields, fields)
  // Pickers for several choices read what is already chosen from storage, not from the query.
  if (chosen) storage.set('xzmsglist', chosen)
  // Each row is an object of its own, so a change to one can't show in another. The outer two have
  // names that a chosen record or estate can fill by itself; the nameless one in the middle is the
  // usual target.
  for (const array of arrays)
    globalData[array] = ['地址', '', '面积'].map(zdmc => ({ ...emptyRow, zdmc }) as FormRow)

  openPage(name === 'stafflist' ? '/pages/stafflist/stafflist' : `/pages/SelectList/${name}/${name}`, query)
  await choose()
  // A picker closes itself after the choice. If it were still open, the values below would be read
  // too early.
  expect(stack).toHaveLength(1)

  // Keeps the rows that hold something, under array and place. A customer with id 5 in the middle
  // row of `LrList2` gives the key "LrList2 1" and the value "李建国||5" when the id stands in
  // `valuefloatint`.
  const rows = arrays.flatMap(array =>
    globalData[array].flatMap(({ khvalue, gldxid, valuefloatint }, place) =>
      khvalue + gldxid + valuefloatint
        ? [[`${array} ${place}`, [khvalue, gldxid, valuefloatint].join('|')]]
        : [],
    ),
  )
  return { rows: Object.fromEntries(rows), fields: { ...stack[0]!.fields } }
}
/**
 * Returns a function, because the taps must wait until `pick` has opened the picker. They run one
 * after another, as a tap may bring up what the next one needs.
 */
const taps =
  (...names: (string | RegExp)[]) =>
  async () => {
    for (const name of names) await tap(name)
  }

/** Every form that has rows, the rest of the query that names a block, and the row that is then filled. */
const blocks: [RowOpener, Record<string, unknown>, string][] = [
  ['khxxadd', { listlx: '1' }, 'khxxLrList2 1'],
  ['khxxadd', { listlx: '2' }, 'khxxBcList2 1'],
  ['lxradd', { listlx: '1' }, 'lxrLrList2 1'],
  ['lxradd', { listlx: '2' }, 'lxrBcList2 1'],
  ['znjladd', {}, 'LrList2 1'],
  ['wdsqadd', {}, 'SqLrList2 1'],
  ['znjlgjadd', {}, 'GjLrList2 1'],
]

/**
 * What a picker leaves in the fields of the page below to make it load again.
 */
const reload = { onloadsx: 1 }

/** A picker, what it is opened with beside the place of the row, the taps, and what the row and the page then hold. */
const byRow: [string, Record<string, unknown>, (string | RegExp)[], string, object][] = [
  ['DanXList', { strsmc: '跟进方式' }, ['微信'], '微信||', {}],
  [
    'DuoXList',
    { strsmc: '跟进方式', strXzValue: '短信;微信' },
    [/^短信/, '电话', '确定'],
    '电话;微信||',
    reload,
  ],
  ['BmygSelect', { bmyglx: 1 }, ['翠苑店'], '翠苑店||', reload],
  ['BmygSelect', { bmyglx: 2 }, ['赵倩'], '赵倩||', reload],
  ['QjSelect', { strXzcs: '0~100~10', strXzValue: '50~60' }, ['30', '不限', '确定'], '30~不限||', reload],
  [
    'QxPqDSelect',
    { strLx: 1, strCs: '杭州市' },
    ['西湖区', '滨江区', '确定'],
    '西湖区;滨江区;||',
    { ...reload, strQxDouble: '西湖区;滨江区;' },
  ],
  [
    'QxPqDSelect',
    { strLx: 2, strCs: '西湖区;滨江区;' },
    ['文新', '长河', '确定'],
    '文新;长河;||',
    { ...reload, strPqDouble: '文新;长河;' },
  ],
  ['XqDSelect', { strXqmc: '文澜府;江畔云庐;' }, ['删除 文澜府', '确定'], '江畔云庐||', reload],
]

// Pairs each of the 8 pickers with each of the 7 blocks, 56 cases in all. The two tuples are
// joined in the order of the parameters, which is also the order of the placeholders in the title.
test.each(blocks.flatMap(block => byRow.map(picker => [...picker, ...block] as const)))(
  '%s %o, tapping %o, fills the form with %s and tells it %o: %s %o',
  async (name, query, names, value, fields, strYmlx, block, row) => {
    // `preid` is the place of the row counted from 0, so 1 is the nameless row in the middle.
    const changed = await pick(name, { ...query, strYmlx, ...block, preid: 1 }, taps(...names))
    expect(changed).toEqual({ rows: { [row]: value }, fields })
  },
)

/**
 * Serves both as what the page holds and as what the picker is opened with. Another choice empties
 * the levels below it: 江苏省 clears city, district and area, while tapping 杭州市 again leaves
 * everything as it was.
 */
const region = { strSf: '浙江省', strCs: '杭州市', strQx: '西湖区', strPq: '文新' }
/**
 * The same rule for building, unit and room: 3幢 instead of 2幢 empties unit and room, 2单元 empties
 * the room, and another room changes nothing else.
 */
const estate = {
  strQx: '西湖区',
  strPq: '文新',
  strXqmc: '文澜府',
  strDzmc: '2幢',
  strDymc: '1单元',
  strFh: '301',
}
const form = { strYmlx: 'znjladd' }

/** A picker, what the page holds and opens it with, the taps, and what the page then holds. */
const byField: [string, object, Record<string, unknown>, (string | RegExp)[], object][] = [
  [
    'BmygSelect',
    {},
    { bmyglx: 3, strYmlx: 'gzqadd' },
    ['翠苑店', '张磊'],
    { ...reload, strXzygmc: '张磊', strXzygid: '104' },
  ],
  [
    'BmygSelect',
    {},
    { bmyglx: 4, strYgbhxx: '105;113;' },
    ['张磊', '确定'],
    { strYgmc: '张磊;刘洋;沈佳怡;', strYgbhxx: '104;105;113;' },
  ],
  // 沈佳怡 is listed under two departments.
  [
    'BmygSelect',
    {},
    { bmyglx: 4, strYgbhxx: '105;113;' },
    ['沈佳怡', '确定'],
    { strYgmc: '刘洋;', strYgbhxx: '105;' },
  ],
  [
    'SfcsqxpqList',
    region,
    { strLx: 1, ...region },
    ['江苏省'],
    { strSf: '江苏省', strCs: '', strQx: '', strPq: '' },
  ],
  ['SfcsqxpqList', region, { strLx: 2, ...region }, ['杭州市'], region],
  ['SfcsqxpqList', region, { strLx: 3, ...region }, ['滨江区'], { ...region, strQx: '滨江区', strPq: '' }],
  ['SfcsqxpqList', region, { strLx: 4, ...region }, ['古荡'], { ...region, strPq: '古荡' }],
  [
    'SfcsqxpqDList',
    region,
    { strLx: 3, ...region },
    ['滨江区', '确定'],
    { ...region, ...reload, strQx: '西湖区;滨江区' },
  ],
  ['DzDyFhSelect', estate, { ...form, strLx: 1, ...estate }, ['2幢'], { ...estate, ...reload }],
  [
    'DzDyFhSelect',
    estate,
    { ...form, strLx: 1, ...estate },
    ['3幢'],
    { ...estate, ...reload, strDzmc: '3幢', strDymc: '', strFh: '' },
  ],
  ['DzDyFhSelect', estate, { ...form, strLx: 2, ...estate }, ['1单元'], { ...estate, ...reload }],
  [
    'DzDyFhSelect',
    estate,
    { ...form, strLx: 2, ...estate },
    ['2单元'],
    { ...estate, ...reload, strDymc: '2单元', strFh: '' },
  ],
  ['DzDyFhSelect', estate, { ...form, strLx: 3, ...estate }, ['402'], { ...estate, ...reload, strFh: '402' }],
  [
    'KhxxSelect',
    {},
    { strYmlx: 'khxxadd' },
    [/李建国/],
    { strsjkhbh: 'KH20240900', strsjkhid: expect.any(String) },
  ],
  [
    'KhxxSelect',
    {},
    { strYmlx: 'wcgl' },
    [/李建国/],
    { strKhmc: '李建国', strKhbh: 'KH20240900', strKhid: expect.any(String) },
  ],
  [
    'ZnjlSelect',
    {},
    { strYmlx: 'znjlmenu', bdid: 31 },
    [/翠湖花园/],
    { ...reload, strBdbhs: '301', strBdmcs: '翠湖花园 6幢 1202' },
  ],
  ['ZnjlSelect', {}, { strYmlx: 'znjladdCc', bdid: 31 }, [/翠湖花园/], {}],
  [
    'ZnjlGlSelect',
    {},
    { strYmlx: 'znjlmenu', glbdid: 33 },
    [/翠湖花园/],
    { gldxnr: '翠湖花园 6幢 1202', strBdlb: '14', strBdbh: '301' },
  ],
]

test.each(byField)('%s above a page with %o, opened with %o, tapping %o, leaves %o', async (...one) => {
  const [name, before, query, names, after] = one
  // What the page holds beforehand is the fourth argument of `pick`, though it stands second in
  // the table.
  const changed = await pick(name, query, taps(...names), before)
  // These choices go to the page itself, so all rows must stay empty.
  expect(changed).toEqual({ rows: {}, fields: after })
})

/** The ids of a chosen customer and of a chosen record in `gldxid` and `valuefloatint`: forms differ in where they look. */
const ids: [string, Record<string, unknown>, string, customer: string, record: string][] = [
  ['khxxadd', { listlx: '1' }, 'khxxLrList2 1', '#|#', '#|#'],
  ['khxxadd', { listlx: '2' }, 'khxxBcList2 1', '#|#', '#|#'],
  ['lxradd', { listlx: '1' }, 'lxrLrList2 1', '#|#', '#|'],
  ['lxradd', { listlx: '2' }, 'lxrBcList2 1', '#|#', '#|'],
  ['znjladd', {}, 'LrList2 1', '|#', '|#'],
  ['wdsqadd', {}, 'SqLrList2 1', '#|#', '#|'],
  ['znjlgjadd', {}, 'GjLrList2 1', '|#', '|#'],
]

test.each(ids)(
  'a customer or record chosen for %s %o brings its id',
  async (strYmlx, block, row, ofCustomer, ofRecord) => {
    const place = { ...block, preid: 1 }
    // For this form the customer picker needs the name `khxxadd2` to fill a row. With plain
    // `khxxadd` it sets `strsjkhbh` and `strsjkhid` on the page, as a case above shows.
    const customer = await pick(
      'KhxxSelect',
      { ...place, strYmlx: strYmlx === 'khxxadd' ? 'khxxadd2' : strYmlx },
      taps(/李建国/),
    )
    // The # in the table stands for the id: "|#" with id 5 gives "李建国||5", and "#|#" gives
    // "李建国|5|5".
    expect(customer).toEqual({
      rows: { [row]: `李建国|${ofCustomer.replaceAll('#', company.customers[0]!.id)}` },
      fields: {},
    })

    const record = await pick('ZnjlSelect', { ...place, strYmlx, bdid: 31 }, taps(/翠湖花园/))
    // The row reads like "LrList2 1"; its first part is needed to name the neighbours in the same
    // array.
    const array = row.split(' ')[0]
    // A record fills more than the row it was chosen for: the rows named 地址 and 面积 receive its
    // address and area, without an id.
    expect(record).toEqual({
      rows: {
        [`${array} 0`]: '翠苑路8号||',
        [row]: `翠湖花园 6幢 1202|${ofRecord.replaceAll('#', company.records[0]!.id)}`,
        [`${array} 2`]: `${company.records[0]!.values['面积']}||`,
      },
      fields: reload,
    })
  },
)

test.each([
  ['stays when it is confirmed as it was', ['确定'], { 'LrList2 0': '300~不限||' }],
  ['can be taken away', ['清除', '确定'], {}],
])('a range %s', async (_, names, rows) => {
  // The row itself starts empty, so "300~不限" in the result shows that the picker has handed back
  // the range it was opened with. After 清除 it hands back nothing, and the page is still told to
  // load again.
  const query = { strYmlx: 'znjladd', preid: 0, strXzcs: '100~900~50', strXzValue: '300~不限' }
  expect(await pick('QjSelect', query, taps(...names))).toEqual({ rows, fields: reload })
})

test('an employee picked by department goes into the form without loading it again', async () => {
  const query = { bmyglx: 3, strYmlx: 'wdsqadd', preid: 0 }
  const { rows, fields } = await pick('BmygSelect', query, taps('文新店', '赵倩'))
  expect(rows).toEqual({ 'SqLrList2 0': '赵倩||' })
  // The page receives the changed array itself in place of `onloadsx`.
  expect(fields).toEqual({ SqLrList2: globalData.SqLrList2 })
})

test.each([
  ['all employees of a department', '翠苑店', '全部'],
  ['the nameless entry of all departments', '全部', ''],
])('%s is nobody in particular', async (_, department, name) => {
  const { fields } = await pick('BmygSelect', { bmyglx: 3, strYmlx: 'gzqadd' }, async () => {
    await tap(department)
    // 全部 can stand among the departments as well, so the click is limited to the group of
    // employees.
    await fireEvent.click(within(page().getByRole('group', { name: '员工' })).getByText('全部'))
  })
  // The name differs, 全部 within a department and empty for all departments, but there is no
  // employee number in either case.
  expect(fields).toEqual({ ...reload, strXzygmc: name, strXzygid: '' })
})

test.each([
  [
    'another estate of the columns',
    ['西湖区', '翠苑', '翠湖花园'],
    { ...estate, strPq: '翠苑', strXqmc: '翠湖花园', strDzmc: '', strDymc: '', strFh: '' },
    '翠苑路8号',
  ],
  ['the estate that the form holds', ['西湖区', '文新', '文澜府'], estate, '文新路18号'],
])('%s goes to the form as a whole', async (_, names, after, address) => {
  // `DzIndex` is the place of the row for the address, here the first.
  const query = { strYmlx: 'lxradd', strXqmc: '文澜府', DzIndex: 0 }
  const changed = await pick('XqSelect', query, taps(...names, '确定'), estate)
  // Another estate empties building, unit and room, which belonged to the old one. Choosing the
  // estate that the form already holds keeps them.
  expect(changed).toEqual({ rows: { 'lxrLrList2 0': `${address}||` }, fields: { ...after, ...reload } })
})

test('what is typed or tapped after an estate was chosen drops it', async () => {
  // Confirming without an estate shows a message and leaves the picker open, so the test can go on
  // in it.
  const refused = async () => {
    await tap('确定')
    await see('请先选择信息,再确定返回!')
  }
  // The arrays have three rows, so 9999 is the place of none of them.
  const { fields } = await pick('XqSelect', { strYmlx: 'znjladd', DzIndex: 9999 }, async () => {
    await refused()
    // The estate is chosen first, then another district is tapped; that alone must drop the
    // choice.
    await taps('西湖区', '翠苑', '翠湖花园', '滨江区')()
    await refused()
    await type('搜索小区名称', '江')
    await tap('江畔云庐')
    // Changing the keyword drops the estate that was tapped among the earlier results.
    await type('搜索小区名称', '江南')
    await refused()
    await taps('江南春晓', '确定')()
  })
  // 长河 was never tapped: district and area come with the estate that the search has found.
  expect(fields).toMatchObject({ strXqmc: '江南春晓', strQx: '滨江区', strPq: '长河' })
})

test('several customers are chosen across searches, beginning with those of the report', async () => {
  // Neither turns up in the searches below. They must come through from storage unchanged and stay
  // in front.
  const held = [
    { id: '8', khmc: '老客户' },
    { id: '9', khmc: '旧客户' },
  ]
  const query = { strYmlx: 'lhjlhb', selectstrid: '8,9' }
  const choose = async () => {
    await tap(/李建国/)
    await type('请输入客户名称/编号', '雅琴')
    await tap('搜索')
    // The old results have to be gone before the next tap, or it could hit a list that is about to
    // be replaced.
    await gone(/李建国/)
    // 李建国 was chosen before the search. The first of his two taps takes him away and the second
    // adds him again, now behind 马雅琴.
    await taps(/马雅琴/, '取消', /李建国/, /李建国/, '保存')()
  }
  const { fields } = await pick('KhxxDSelect', query, choose, {}, held)
  const [first, second] = ['马雅琴', '李建国'].map(name => company.customers.find(one => one.khmc === name)!)
  // The order is that of choosing, and `selectstrid` lists the ids in the same order as `khlist`.
  expect(fields).toEqual({
    khlist: [
      ...held,
      expect.objectContaining({ id: first!.id, strKhid: first!.id, khmc: '马雅琴' }),
      expect.objectContaining({ id: second!.id, khmc: '李建国' }),
    ],
    selectstrid: `8,9,${first!.id},${second!.id}`,
  })
})

test('several records are chosen, beginning with rows that are known by their jlid alone', async () => {
  const choose = async () => {
    await see(/翠湖花园/)
    const [first, second] = page().getAllByRole('button', { name: /创建:/ })
    // The first record is 301, held by a row whose own id is 71. It shows as chosen, so rows are
    // matched by `jlid`.
    expect([first, second].map(row => row!.getAttribute('aria-pressed'))).toEqual(['true', 'false'])
    await fireEvent.click(first!)
    await fireEvent.click(second!)
    await tap('保存')
  }
  const query = { strBdid: 31, selectstrid: '301,303' }
  const { fields } = await pick('ZnjlDSelect', query, choose, {}, [
    { id: '71', jlid: '301' },
    { jlid: '303' },
  ])
  // 301 was tapped away and 302 added at the end. The row for 303 stays as it was given, with no
  // more than its `jlid`.
  expect(fields).toEqual({
    msglist: [{ jlid: '303' }, expect.objectContaining({ id: '302', blz1: expect.any(String) })],
    selectstrid: '303,302',
  })
})

test('an employee goes to the mail, with a telephone number when chosen from the tree', async () => {
  // The staff list answers through an event instead of the page's fields, so the test listens in
  // place of the mail form.
  const heard = vi.fn()
  pageEvents.$on('ygSelected', heard)
  await pick('stafflist', { SourcePage: 'MailAdd' }, taps('刘洋'))
  await pick('stafflist', { SourcePage: 'MailAdd' }, async () => {
    await type('搜索员工', '佳怡')
    // One person, but two entries, because she is listed under two departments.
    await see('联系人(2)')
    await see('财务部')
    await tap('沈佳怡')
  })
  // The event bus is shared, so the listener must not outlive the test.
  pageEvents.$off('ygSelected')
  const liu = { strJsbmbh: '4', strJsbmmc: '翠苑店', strJsYgbh: '105', strJsYgmc: '刘洋' }
  // One call for each choice, each with a single argument. The choice from the tree brings the
  // telephone number and `onloadsx`; the one from the search brings neither.
  expect(heard.mock.calls).toEqual([
    [{ ...liu, strJsYgdh: company.employees[4]!.ygdh, onloadsx: 1 }],
    [{ strJsbmbh: '9', strJsbmmc: '权证部', strJsYgbh: '113', strJsYgmc: '沈佳怡' }],
  ])
})

test('a picker answers only the form that opened it', async () => {
  await openApp({ at: '/opener' })
  await see('内容')
  // Two forms are now mounted that listen for the same events.
  openPage('/opener')
  openPage('/pages/SelectList/KhxxSelect/KhxxSelect', { strYmlx: 'wcgl' })
  await tap(/李建国/)
  // The stack is read from the bottom: the lower form stays untouched, and the one right below the
  // picker has the name.
  expect(stack.map(({ fields }) => fields.strKhmc)).toEqual([undefined, '李建国'])
})
