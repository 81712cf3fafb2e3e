/*
 * Checks the main list of a form, from the filters that a company sets up to the rows that are
 * drawn. Most tests run the whole app: `openList` opens the page, and its `next` ties an action to
 * the one request that it should cause, so that filters are judged by what the service is asked.
 * The tests at the end call `znjlRow` and `filtersOf` directly with small replies, where missing
 * parts, the word 暂无 and lists matched by position matter.
 */
import { expect, test, vi } from 'vitest'
import { userGoesBack } from '@/framework/pages'
import { found, gone, openApp, opened, page, see, tap, type, visibleText } from '@/testing/app'
import { firstOfMonth, today } from '@/utils/dates'
import { filtersOf } from './filterSets'
import { znjlRow } from './lists'

const at = '/packageC/pages/Znbd/ZnjlList/ZnjlList'

type Opening = NonNullable<Parameters<typeof openApp>[0]>

async function openList(opening: Opening = {}) {
  const app = await openApp({ at, query: { mkmc: '房源', bdid: 31 }, ...opening })
  const questions = () => app.asked('GetznjllistFv_V6')
  return {
    ...app,
    questions,
    /** What the list says when it shows the flats in one of these states, or all. */
    total(...states: string[]) {
      const flats = app.company.records.filter(one => one.bdid === '31')
      return found(flats.filter(({ values }) => !states.length || states.includes(values['房源状态']!)))
    },
    /** What the list was asked for, once it has been asked again. */
    async next(act: () => Promise<unknown>) {
      // The count is taken before the action, so `act` has to be passed as a function and not be
      // started by the caller. An action that loads the list twice or not at all fails here.
      const before = questions().length
      await act()
      await expect.poll(() => questions().length).toBe(before + 1)
      await gone('加载中...')
      return questions().at(-1)!
    },
  }
}

test('the list begins with what the company has set up, and can be searched', async () => {
  const { questions, next, total } = await openList()
  await see(total('在售'))
  // Much of this comes from the setup: the first search field becomes `strGjzlx`, the list's own
  // condition fills the three `strLbmrxstjzd` fields, and province and city are those to begin
  // with. `strPcid` is still empty, as no reply has come yet.
  expect(questions()[0]).toMatchObject({
    strBdid: '31',
    strGjz: '',
    strGjzlx: '小区名称',
    strBmlx: 'djrbh',
    strRqlx: '',
    strKssj: firstOfMonth(),
    strJssj: today(),
    strLbmrxstjzd: '房源状态',
    strLbmrxstjzdgx: '等于',
    strLbmrxstjzdzjh: '在售',
    strGlxx: '关联信息',
    strGlyw: '不限',
    strMparameter0: '',
    strSf: '浙江省',
    strCs: '杭州市',
    strPcid: '',
  })
  await tap('小区名称')
  // ID is not among the fields of the setup; `filtersOf` adds it after them.
  await tap('ID')
  await type('请输入ID信息', '303')
  const found = await next(() => tap('搜索'))
  // The service gets its word back.
  expect(found).toMatchObject({ strGjzlx: 'ID', strGjz: '303', strPcid: '101-31' })
  await see('共1条记录')
})

test('a department loads at once, and another one drops the employee', async () => {
  const { next, company, total } = await openList()
  await see(total('在售'))
  const [seller] = company.employees
  await tap('员工')
  expect(await next(() => tap('翠苑店'))).toMatchObject({ strBmbh: seller!.bmbh, strYgbh: '' })
  expect(await next(() => tap('王敏'))).toMatchObject({ strYgbh: seller!.id })
  // The tab now bears the name of the chosen employee, so this opens it again.
  await tap('王敏')
  expect(await next(() => tap('文新店'))).toMatchObject({ strYgbh: '' })
})

test('everything under 更多 is sent as the service reads it, and 重置 returns to the start', async () => {
  const { next, questions, total } = await openList()
  await see(total('在售'))
  await tap('更多')
  await type('请输入地址', '路')
  await type('请输入业主', '李')
  await tap('已上架')
  // Tags are joined without a ";" at the end, as their group has `endsBare`: 急 and 满 give "急;满".
  await tap('急')
  await tap('满')
  await tap('关联信息')
  await tap('附件')
  await type('面积最大', '130')
  await type('售价最小', '300')
  await tap('装修')
  // Names and limits are matched by position. 面积 has only a maximum and 售价 only a minimum, so
  // "面积;售价" goes with ";300" and "130;", where the empty place keeps the other in line. Both
  // keywords fit into the first chunk of five, which leaves `strMparameter1` empty.
  const sent = {
    // The list's own condition still stands in its field.
    strLbmrxstjzd: '房源状态',
    strMparameter0: '地址,@,业主',
    strMpdata0: '路,@,李',
    strMparameter1: '',
    strSfsj: '1',
    strBq: '急;满',
    strGlxx: '附件',
    strSzss: '面积;售价',
    strMinsz: ';300',
    strMaxsz: '130;',
    strQttj: '装修',
    // What is marked at first counts.
    strQttjvalue: '精装;',
  }
  expect(await next(() => tap('确定'))).toMatchObject(sent)

  await tap('更多')
  // Emptying the field gives up the list's own condition. Typing the same value again, as below,
  // restores it instead of adding a keyword, because `confirm` compares name and value with the
  // setup.
  await type('请输入房源状态', '')
  expect(await next(() => tap('确定'))).toMatchObject({ strLbmrxstjzd: '', strLbmrxstjzdzjh: '' })
  await tap('更多')
  await type('请输入房源状态', '在售')
  expect(await next(() => tap('确定'))).toMatchObject(sent)

  await tap('更多')
  const { strPcid, ...reset } = await next(() => tap('重置'))
  expect(strPcid).toBe('101-31')
  // `strPcid` comes from an earlier reply and is no filter, so it is left out on both sides;
  // `toEqual` ignores a key that is undefined.
  expect(reset).toEqual({ ...questions()[0], strPcid: undefined })
})

test('a condition of the list without values stays as long as its field is empty', async () => {
  const { next, total } = await openList({
    prepare({ companies }) {
      companies[0].recordForms['31']!.filters.shown = { name: '业主', relation: '不等于', values: [] }
    },
  })
  await see(total())
  await tap('更多')
  // The empty field equals the condition's empty values, so the condition still counts as
  // untouched. Once 李 is typed they differ: the condition is dropped and 李 goes out as an ordinary
  // keyword.
  expect(await next(() => tap('确定'))).toMatchObject({ strLbmrxstjzd: '业主', strLbmrxstjzdgx: '不等于' })
  await tap('更多')
  await type('请输入业主', '李')
  expect(await next(() => tap('确定'))).toMatchObject({ strLbmrxstjzd: '', strMpdata0: '李' })
})

test('a return from any page leaves every choice and typed text as it was', async () => {
  const { next, total } = await openList()
  await see(total('在售'))
  await tap('更多')
  await type('请输入地址', '路')
  await tap('急')
  await tap('城市')
  // 杭州市 was set from the start, so choosing it again takes it away. That is why 区县 asks for a city
  // below, until 杭州市 is chosen once more.
  await tap('杭州市')
  await next(() => tap('确定'))
  await tap('片区')
  await see('请先选择区县信息!')
  await tap('区县')
  await see('请先选择城市信息!')
  await tap('城市')
  await tap('杭州市')
  // The region counts at once; what is typed waits for 确定.
  expect(await next(() => tap('确定'))).toMatchObject({
    strCs: '杭州市',
    strBq: '急',
    strMparameter0: '',
    strPcid: '',
  })
  await tap('关联对象')
  await tap(/云栖澜庭/)
  await see('云栖澜庭')
  // This 确定 belongs to 更多 and at last sends 路, which was typed before the visits to the other
  // pages.
  expect(await next(() => tap('确定'))).toMatchObject({
    strMpdata0: '路',
    strBq: '急',
    strBdlb: '14',
    strBdbh: '401',
  })
})

test('a keyword that the service could not tell from the next one is refused', async () => {
  const { questions, total } = await openList()
  await see(total('在售'))
  await tap('更多')
  // ",@," separates the keywords in a request, so this text would arrive as two values and shift
  // those after it.
  await type('请输入地址', '1,@,2')
  await tap('确定')
  await see('地址不能包含“,@,”')
  // The only request is the one from the opening; a refused 确定 must not load the list.
  expect(questions()).toHaveLength(1)
})

test('a form without search fields has its condition as text, and neither 更多 nor a search', async () => {
  const { company, questions } = await openList({ query: { mkmc: '钥匙登记', bdid: 35 } })
  // Counted with the form's own condition, 是否归还 不等于 是, so records without an entry there belong to
  // it, too.
  const lent = company.records.filter(({ bdid, values }) => bdid === '35' && values['是否归还'] !== '是')
  await see(found(lent))
  expect(questions()[0]).toMatchObject({ strLbmrxstjzd: '是否归还', strLbmrxstjzdgx: '不等于', strGjzlx: '' })
  expect(page().queryByText('更多')).toBeNull()
  expect(page().queryByText('搜索')).toBeNull()
  await tap('新增')
  await expect.poll(opened).toEqual(['ZnjlAdd', { strBdmc: '钥匙登记', strBdid: '35' }])
})

test('a list that is not set up, one that may not be seen, and one that cannot be asked for say so', async () => {
  await openList({ query: { mkmc: '车位(停用)', bdid: 34 } })
  await see('请先在pc端设置小程序显示项')
  await see('暂无列表显示项')

  await openList({ prepare: ({ companies }) => (companies[0].rights = []) })
  await see('该用户没有查看权限')
  await see('暂无权限')

  const { total } = await openList({
    // A refused setup is not remembered: `load` clears `asked`, so 重试 sends the question again
    // instead of returning the old failure.
    prepare: demo => demo.interrupt('GetZnjlSearchFv_V2', { refuse: { code: '0001', message: '读取失败' } }),
  })
  await see('读取失败')
  await tap('重试')
  await see(total('在售'))
})

test('only its owner or a manager deletes a record, after a question', async () => {
  const { company, asked, total } = await openList()
  await see(total('在售'))
  // Kept before the deletion, since afterwards another record stands first.
  const [own] = company.records
  const deletes = page().getAllByRole('button', { name: '删除' })
  deletes[2]!.click()
  // The refusal comes at once, without the question that the user's own record leads to.
  await see('该用户没有删除权限')
  deletes[0]!.click()
  await see('是否删除此条信息?')
  // The card below the button stays closed.
  expect(opened()[0]).toBe('ZnjlList')
  await tap('确定')
  await see('删除成功')
  await see(total('在售'))
  expect(asked('DeleteZnjlByIdFv')).toMatchObject([{ strBdbh: own!.id, strBdlb: '14', strBdmc: '房源' }])
  expect(company.records).not.toContain(own)
})

test('a record leads to its page, and a change there loads the list again', async () => {
  const { questions } = await openList()
  await tap(/翠湖花园/)
  expect(opened()).toMatchObject([
    'ZnjlDetail',
    { strJlid: '301', strBdid: '31', strBdmc: '房源', sfygj: '1', sfytx: '1' },
  ])
  await tap('藏')
  await tap('确定')
  await vi.waitFor(() => expect(visibleText()).not.toContain('是否'))
  userGoesBack()
  // One request is from the opening, the other from the return after the change.
  await expect.poll(() => questions()).toHaveLength(2)
})

/**
 * `xcxlbxsx` names the fields to show, in their order. 户型 has no value here and is therefore left
 * out, even where it is listed as hidden.
 */
const record = { xcxlbxsx: '房号,售价,户型', 房号: '1202', 售价: '296万元' }
const text = (row: Parameters<typeof znjlRow>[0]) =>
  znjlRow(row)
    .fields.map(one => one.text)
    .join(' ')

// A value turns into "***" only if `bHaveBm` is "True", `bCkbm` is anything but "True", an empty
// text included, and `strmgbmcs` names the field between semicolons. 暂无 counts as no value, so
// that field disappears.
test.each([
  [{ bHaveBm: 'True', bCkbm: 'False', strmgbmcs: ';房号;户型;' }, '*** 296万元'],
  [{ bHaveBm: 'True', bCkbm: '', strmgbmcs: ';房号;' }, '*** 296万元'],
  [{ bHaveBm: 'True', bCkbm: 'True', strmgbmcs: ';房号;' }, '1202 296万元'],
  [{ bHaveBm: 'False', bCkbm: 'False', strmgbmcs: ';房号;' }, '1202 296万元'],
  [{ 房号: '暂无' }, '296万元'],
])('%o shows "%s"', (more, shown) => expect(text({ ...record, ...more })).toBe(shown))

test('marks and tags have the colours that stand at their place', () => {
  const row = znjlRow({
    ...record,
    Sjzdstr: '户型;售价;房号;',
    Sjzdstr2: '0;1;;',
    znjlbq: '急,新,',
    znjlbqCount: ',2,',
    sfsc: '1',
    bGsp: 'True',
    gp: '0',
    syts: '3',
  })
  // The marks follow the order of the shown fields, not that of `Sjzdstr`. 房号 is third there and
  // finds an empty place, which gives green; 售价 is second and finds "1", which gives red.
  expect(row.fields.map(({ mark }) => mark)).toEqual(['green', 'red'])
  expect(row.tags).toEqual([{ text: '急', colour: '' }, { text: '新', colour: '2' }, { text: '藏' }])
  expect(row.pool?.name).toBe('私盘(3天)')
})

test('a record without tags and days has neither', () => {
  const row = znjlRow({ ...record, znjlbq: '暂无', bGsp: 'True', gp: '1', syts: '暂无' })
  expect([row.tags, row.pool?.name]).toEqual([[], '公盘'])
})

// Without search fields the condition is split at "@@@". Its values stay untouched, down to the
// last comma.
test('a condition that comes as one text goes out as it came', () =>
  expect(filtersOf({ count1: '0', value1: '状态@@@等于@@@在售,在租,' }).shown).toEqual({
    strLbmrxstjzd: '状态',
    strLbmrxstjzdgx: '等于',
    strLbmrxstjzdzjh: '在售,在租,',
  }))

// A count of 0 outweighs whatever stands beside it, be it "x" or a list with a field. 暂无 has to
// count as missing, or it would become the name of a field in the condition.
test.each([
  { count1: '0', value1: '', count3: '0', value3: '', count6: '0', value6: 'x' },
  { count1: '0', value1: [{ zdmc: '地址' }] },
  { value1: '暂无', value2: '暂无', value4: '暂无', count6: '1', value6: '暂无' },
])('sets that are missing or empty filter nothing: %o', sets => {
  expect(filtersOf(sets)).toEqual({
    searched: [],
    shown: { strLbmrxstjzd: '', strLbmrxstjzdgx: '', strLbmrxstjzdzjh: '' },
    ranges: [],
    conditions: [],
    information: [],
    onSite: false,
    linked: false,
    levels: [],
    region: { strSf: '', strCs: '' },
  })
})
