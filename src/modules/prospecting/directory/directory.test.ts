/*
 * Tests the list of the enterprise directory and the page of one entry against the demo service.
 * `openList` returns once the first load has ended, so that the requests `asked` gives, oldest
 * first, can be counted from a settled state. The list's tests change filters and compare the
 * latest request with them; those of the entry's page check that the entry and its follow-ups
 * load, fail and reload apart from each other.
 */
import { expect, test } from 'vitest'
import { goBack, stack } from '@/framework/pages'
import { gone, openApp, opened, page, see, tap, type, visibleText } from '@/testing/app'

/**
 * Taken from the parameter of `openApp`, so it follows any change there; NonNullable removes the
 * undefined of an argument that may be left out.
 */
type Prepare = NonNullable<Parameters<typeof openApp>[0]>['prepare']

/**
 * Waits for the count and for the end of loading. Without a name, `asked` gives the requests for
 * the list.
 */
async function openList(prepare?: Prepare) {
  const { asked, ...app } = await openApp({ at: '/packageD/pages/Qrsz/QymlList/QymlList', prepare })
  await see(/共\d+条记录/)
  await gone('加载中...')
  return { ...app, asked: (operation = 'GetQymcListFv') => asked(operation) }
}
/**
 * The tabs bear what is chosen, cut after four characters: "余杭未来科技城" reads "余杭未来...", while "1-2年"
 * fits whole.
 */
const tabs = () =>
  page()
    .getAllByRole('tab')
    .map(({ textContent }) => textContent)

test('opens with the default city, and sends what was chosen', async () => {
  const { asked, company } = await openList()
  const empty = {
    strPq: '',
    strClnx: '',
    strSchy: '',
    strYwyx: '',
    strYwwz: '',
    strZj1: '',
    strZj2: '',
    strGjz: '',
  }
  // This is the only request so far, so the list has waited for the default city instead of
  // loading once without it. Numbers arrive as texts.
  expect(asked()).toEqual([
    {
      ...{ lj: company.conn, strDbid: company.dbid, ...empty, strGjzlx: 'qymc' },
      ...{ strSzcs: '杭州市', PageNo: '1', PageSize: '10' },
    },
  ])

  await tap('区县')
  await tap('余杭未来科技城')
  await tap('成立年限')
  await tap('1-2年')
  await tap('所处行业')
  await tap('软件和信息服务')
  expect(tabs()).toEqual(['余杭未来...', '1-2年', '软件和信...', '更多'])
  // The tab is now named after its choice, so it has to be found by that; "全部" clears it again.
  await tap('1-2年')
  await tap('全部')
  await tap('更多')
  await type('注册资本最小', '100')
  await tap('搜索')
  // What is typed under "更多" counts only after "确定": a search from outside still sends no least
  // capital.
  await expect.poll(() => asked().at(-1)).toMatchObject({ strPq: '余杭未来科技城', strZj1: '' })
  await tap('更多')
  // The first "有" belongs to the e-mail address, hence strYwyx below.
  page().getAllByRole('button', { name: '有' })[0]!.click()
  await tap('确定')
  await tap('企业名称')
  await tap('法人')
  await type('请输入法人信息', '周')
  await tap('搜索')
  const chosen = { strPq: '余杭未来科技城', strClnx: '', strSchy: '软件和信息服务' }
  await expect
    .poll(() => asked().at(-1))
    .toMatchObject({ ...chosen, strZj1: '100', strYwyx: '1', strGjz: '周', strGjzlx: 'fddbr' })

  await tap('更多')
  expect(page().getByLabelText<HTMLInputElement>('注册资本最小').value).toBe('100')
  await tap('重置')
  // "重置" clears what lies under "更多" and nothing else: area, industry and the searched text stay.
  await expect.poll(() => asked().at(-1)).toMatchObject({ ...chosen, strZj1: '', strYwyx: '', strGjz: '周' })
  expect(tabs()).toEqual(['余杭未来...', '全部', '软件和信...', '更多'])
})

test('the list waits until a city is chosen, which drops the area of the former one', async () => {
  const { asked, demo } = await openList()
  await tap('区县')
  await tap('滨江区')
  await tap('滨江区')
  // The answer for "宁" takes 200 ms and so comes after the one for "火星". The wait of 250 ms below
  // gives it time to arrive, and it must not replace the newer result.
  demo.interrupt('GetQymcCitySearchFv', { delay: 200 })
  await type('所在城市', '宁')
  await type('所在城市', '火星')
  await see('暂无搜索城市信息')
  await new Promise(resolve => setTimeout(resolve, 250))
  expect(page().queryByText('宁波市')).toBeNull()
  // Without a text there are the cities that resemble the chosen one.
  await type('所在城市', '')
  await see('杭州市')
  // One request came from opening and one from choosing the area; typing a city has caused none.
  expect(asked()).toHaveLength(2)

  await type('所在城市', '宁')
  await tap('宁波市')
  await page().findByRole('button', { name: '鄞州区' })
  // The area belonged to the former city, where no company of the new one would match it, so it is
  // emptied in the same request.
  expect(asked().at(-1)).toMatchObject({ strSzcs: '宁波市', strPq: '' })
  expect(tabs()[0]).toBe('区县')
})

// A lost request and a refused one must end alike: the list loads without a city, and the retry in
// a tab brings both the choices and a second load with the default city.
test.each([{ drop: true }, { refuse: { code: '0001' } }] as const)(
  'without the choices (%o) the list comes all the same, and they are offered again',
  async how => {
    const { asked } = await openList(demo => demo.interrupt('GetQymcSearchFv', how))
    expect(asked()).toMatchObject([{ strSzcs: '' }])
    await tap('所处行业')
    await tap('重试')
    await see('餐饮业')
    await expect.poll(asked).toMatchObject([{}, { strSzcs: '杭州市' }])
  },
)

test('phones are masked by their length, and shown when the service allows it', async () => {
  const { demo, company } = await openList(({ companies: [company] }) => {
    Object.assign(company.enterprises[1]!, { gddh: '暂无', yx: '暂无' })
    company.enterprises[3]!.dh = '暂无'
  })
  // Eleven digits are masked in the middle, while numbers of eight and twelve stay whole. The
  // fourth company has no number, so the pattern below finds no digits and gives an empty text.
  const phones = ['139****0001', '87654321', '057187654321', '', '137****0005']
  const shown = [...document.querySelectorAll('.list-card')].map(
    card => /联系方式([\d*]*)/.exec(card.textContent.replace(/\s/g, ''))![1],
  )
  expect(shown.slice(0, 5)).toEqual(phones)

  const reveal = (place: number) => page().getAllByRole('button', { name: '查看电话' })[place]!.click()
  const { dh, gddh, yx } = company.enterprises[0]!
  reveal(0)
  expect((await page().findByRole('dialog')).textContent).toContain(
    `联系电话：${dh}\n其他电话：${gddh}\n邮箱：${yx}`,
  )
  await tap('关闭')
  reveal(1)
  // "关闭" is the label of the button that follows, so nothing stands after "邮箱：". The line for the
  // other phone is left out altogether.
  expect((await page().findByRole('dialog')).textContent).toContain('联系电话：87654321\n邮箱：关闭')
  await tap('关闭')

  // A refusal shows the service's own message in place of the dialog.
  demo.interrupt('GetQymcCkDhFv', { refuse: { code: '0003', message: '今天不能再查看' } })
  reveal(0)
  await see('今天不能再查看')
  expect(page().queryByRole('dialog')).toBeNull()
})

const entry = '/packageD/pages/Qrsz/QymlXq/QymlXq'

test('an entry leads to its follow-ups, and loads only them again', async () => {
  const { asked } = await openApp({ at: entry, query: { strId: '901' } })
  await see('杭州云启网络科技有限公司')
  await tap('新增')
  expect(opened()).toEqual(['QymlGjxxAdd', { strBdlb: '18', strBdbh: '901' }])
  // Sets by hand the mark that tells a page to load again when it is returned to, since no
  // follow-up is really added here.
  stack.at(-2)!.fields.onloadsx = 1
  goBack()
  await expect.poll(() => asked('GetQymcGjxxByIdFv')).toHaveLength(2)
  expect(asked('GetQymcXqFv')).toHaveLength(1)
  await tap('更多跟进记录')
  expect(opened()).toEqual(['QymlgjList', { strBdlb: '18', strBdbh: '901' }])
})

test('an unknown entry says so, and one without follow-ups has no more of them', async () => {
  await openApp({ at: entry, query: { strId: '5' } })
  await see('重试')
  // One stands for the entry and one for its follow-ups.
  await expect.poll(() => page().getAllByText('暂无数据')).toHaveLength(2)
  expect(page().queryByLabelText('更多跟进记录')).toBeNull()
  expect(visibleText()).not.toContain('法人')
})

test('an entry that got lost can be loaded again, beside its follow-ups', async () => {
  await openApp({
    at: entry,
    query: { strId: '901' },
    // Has to be set before the page opens, because the entry is requested right then.
    prepare: demo => demo.interrupt('GetQymcXqFv', { drop: true }),
  })
  await see('网络请求失败，请重试')
  // The follow-ups are there although the entry failed, so neither waits for the other.
  await see('更多')
  await tap('重试')
  await see('杭州云启网络科技有限公司')
})
