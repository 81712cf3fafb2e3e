/*
 * Drives the pages of viewings through the whole app, against a demo company held in memory. The
 * tests open a page above the customer list, act as a user by visible texts and labels, then
 * compare both what was asked of the service and what the company holds afterwards. Interruptions
 * set on the demo make single operations fail, so that partial saves and retries can be checked.
 * Preparations change the company's data, and those that pick a row or count pictures rely on the
 * order of its arrays.
 */
import { within } from '@testing-library/vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { stack, userGoesBack } from '@/framework/pages'
import { choose, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../demo'
import type { Company } from '../../../demo/company'
import { picturesOf } from '../../../demo/subjects/albums'

/**
 * The object that pages are opened with by default; expected requests spread it too, so a changed
 * value changes both sides.
 */
const customer = { strBdlb: '6', strBdbh: '201' }

interface Opening {
  as?: string
  query?: object
  prepare?(company: Company, demo: Demo): void
}

/**
 * The query is copied for each opening, so that a page can't alter the shared `customer`.
 * `prepare` gets the first company and the demo itself, the latter for interruptions.
 */
const open = (name: string, { as = '陈国栋', query = customer, prepare }: Opening = {}) =>
  openApp({
    as,
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: `/packageB/pages/Khxx/${name}/${name}`,
    query: { ...query },
    prepare: demo => prepare?.(demo.companies[0], demo),
  })

/**
 * Each file has its own name as its content, so that no two picked pictures are alike.
 */
async function pick(...names: string[]) {
  await tap('添加图片')
  await choose(...names.map(name => new File([name], `${name}.png`, { type: 'image/png' })))
}

/**
 * Category "28" holds the pictures of viewings. Each is traced by its path to the upload, giving
 * pairs such as ["a.png", "带看图片"]; a picture without an upload here has undefined for its name.
 */
const stored = (company: Company, id: string) =>
  picturesOf(company, '28', id).map(({ tplj, tpmc }) => [
    company.uploads.find(({ path }) => path === tplj)?.name,
    tpmc,
  ])

// Gives every picked picture a preview address of its own, blob:1, blob:2 and so on, starting
// again for each test.
beforeEach(() => {
  let count = 0
  URL.createObjectURL = vi.fn(() => `blob:${++count}`)
  URL.revokeObjectURL = vi.fn()
})

test('an appointment becomes one viewing, and only a missing picture is sent again', async () => {
  const { demo, company, asked } = await open('YkglSublList', {
    prepare(company) {
      const [first] = company.appointments
      company.appointments = [Object.assign(first!, { sfdk: '0', ykbdbh: ['302', '301'] })]
      company.viewings = []
    },
  })
  await tap('转带看')
  await see(/翠湖花园 6幢/)
  // Records that come from an appointment are fixed: none of them offers to be removed.
  expect(page().queryByLabelText(/^删除/)).toBeNull()
  await tap('提交')
  await see('请先输入带看评价')
  await type('带看评价', '采光好')
  await pick('a', 'b', 'c')
  // The viewing itself is saved and the refusal hits the pictures after the first, which leaves
  // the form half done for the second try.
  demo.interrupt('AddImageForAndroidFv_V2', { after: 1, refuse: { code: '1001' } })
  await tap('提交')
  await see('该用户没有上传图片权限')
  // The list below already knows: nobody can make a second viewing of it.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
  await see(/内容已保存/)

  await tap('提交')
  await see('带看新增成功')
  // The list holds exactly one request although 提交 was tapped again after the refusal. The records
  // keep the appointment's order, 302 before 301.
  expect(asked('ModifyDkjlFv_V1')).toEqual([
    {
      ...customer,
      lj: company.conn,
      Czlx: '1',
      strDkbdbh: '302,301',
      strDkbdlb: '14',
      strDksj: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/),
      strDkpj: '采光好',
      strDkid: '',
      strYkid: company.appointments[0]!.id,
    },
  ])
  // Sorted, since the order of arrival doesn't matter here. Three entries for three picks also
  // show that the picture that had got through wasn't sent twice.
  const names = stored(company, company.viewings[0]!.id)
  expect(names.sort()).toEqual(['a', 'b', 'c'].map(name => [`${name}.png`, '带看图片']))
  await see('已带看')
  expect(page().queryByText('转带看')).toBeNull()
})

test('records of an appointment that could not be loaded are asked for again', async () => {
  const query = { ...customer, strYkid: '1', strYkbdlb: '14', strYkbdbh: '301' }
  const { demo } = await open('YkglDkxxAdd', {
    query,
    prepare: (_, demo) => demo.interrupt('GetYkZDkxqFv', { drop: true }),
  })
  await see(/网络请求失败，请重试/)
  // The second try is answered, but with a refusal. The form then stands without records, and
  // submitting names that as what is missing.
  demo.interrupt('GetYkZDkxqFv', { refuse: { code: '0001' } })
  await tap('重试')
  await tap('提交')
  await see('请选择带看信息!')
})

// Either the request or its answer gets lost. In the second case the viewing may already be stored
// when the user tries again, so the retry must not add another.
test.each(['drop', 'loseAnswer'] as const)(
  'a new viewing is there once after a lost connection (%s), however long the next try took',
  async how => {
    const { demo, company } = await open('DkglSubList', { prepare: company => (company.viewings = []) })
    await tap('新增')
    await tap('带看信息')
    await tap('房源')
    await tap('添加')
    const [record] = await page().findAllByRole('button', { pressed: false })
    record!.click()
    await tap('保存')
    await type('带看评价', '采光好\n楼层低')
    demo.interrupt('ModifyDkjlFv', { [how]: true })
    await tap('提交')
    await see('网络请求失败，请重试')
    await pass(5000)
    await tap('提交')
    await see('新增带看成功')
    // Matching an array also compares its length, so this proves a single viewing. The line break
    // typed as \n is stored as \r\n.
    expect(company.viewings).toMatchObject([{ dkbdbh: ['301'], dkpj: '采光好\r\n楼层低' }])
    await see(/采光好/)
  },
)

test('an edited viewing keeps each picture under the theme that it was picked for', async () => {
  const { company, asked } = await open('DkglSubList', {
    prepare: company => (company.viewings = company.viewings.slice(0, 1)),
  })
  const { id } = company.viewings[0]!
  // Counted before anything is deleted; the comparison at the end finds the new pictures by it.
  const before = stored(company, id).length
  await tap('编辑')
  await see('带看图片(原来的)')
  await tap('删除图片1')
  await see('是否删除此图片?')
  // The list below is marked for reloading while the question is still open, before the deletion
  // is confirmed.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)
  await tap('确定')
  await see('图片删除成功!')
  expect(asked('DeleteTpWjxxFv')).toMatchObject([{ strLx: '0', strMacdz: '', strZjmc: '' }])

  // 客厅 is kept as the picture's name, whereas 默认空 stands for no theme and ends as 带看图片.
  for (const [theme, name] of [
    ['客厅', 'a'],
    ['默认空', 'b'],
  ] as const) {
    await tap('添加图片')
    await tap(theme)
    await choose(new File([name], `${name}.png`, { type: 'image/png' }))
    await page().findByText('选择还未上传的图片展示')
  }
  await type('带看评价', '')
  await tap('提交')
  await see('请先输入带看评价')
  await type('带看评价', '再看一次')
  await tap('提交')
  await see('操作成功')
  // One request only: the try with an empty evaluation never reached the service. An edit leaves
  // the records out, so strDkbdbh goes empty.
  expect(asked('ModifyDkjlFv')).toMatchObject([
    { ...customer, Czlx: '2', strDkbdbh: '', strDkpj: '再看一次', strDkid: id },
  ])
  // One old picture was deleted, so the new ones start at before - 1: with 3 at first, 2 remain at
  // places 0 and 1 and the new ones follow from 2.
  expect(stored(company, id).slice(before - 1)).toEqual([
    ['a.png', '客厅'],
    ['b.png', '带看图片'],
  ])
  await see('再看一次')
})

test.each([
  ['1000', 'are none of its own: only 默认空 is offered'],
  ['0001', 'can’t be read: nothing is asked'],
])('a picture is added to a viewing whose themes (%s) %s', async code => {
  await open('DkglSubList', {
    prepare(company, demo) {
      company.viewings = company.viewings.slice(0, 1)
      demo.interrupt('GetTpztByIdFv', { refuse: { code } })
    },
  })
  await tap('编辑')
  await tap('添加图片')
  if (code === '1000') await tap('默认空')
  await choose(new File(['a'], 'a.png', { type: 'image/png' }))
  // The field can be in the document while hidden, so finding its text isn't enough; an empty
  // display style shows that it is visible.
  const waiting = page().getByText('选择还未上传的图片展示').closest<HTMLElement>('.form-field')!
  await vi.waitFor(() => expect(waiting.style.display).toBe(''))
  // Leaving with a picture that hasn't been sent must bring up a warning.
  userGoesBack()
  await see(/还没有提交/)
})

test('a viewing that could not be read can’t be saved over', async () => {
  await open('DkxxUpdate', {
    query: { ...customer, strDkid: '1' },
    prepare: (_, demo) => demo.interrupt('GetDkxxByIdFv', { drop: true }),
  })
  await see('网络请求失败，请重试')
  // Without the button, a form that was never filled can't overwrite the stored viewing with empty
  // fields.
  expect(page().queryByText('提交')).toBeNull()
})

test.each([
  ['DkglSubList', 'DkglXqckSubList', 'GetDkxqSubListFv'],
  ['DkglList', 'DkglXqckList', 'GetDkxqListFv'],
])('%s leads to the records of a viewing, and a tap on one leads back', async (list, records, operation) => {
  const { company, asked } = await open(list, {
    // The service finds a viewing by its time, in the very form that it has sent.
    prepare: ({ viewings: [first] }) => (first!.dksj = `${first!.dksj.slice(0, 10)}T9:10:00.122`),
  })
  const { dkbdbh, dksj, dkrbh } = company.viewings[0]!
  await tap(`带看${dkbdbh.length}次`)
  await expect.poll(() => page().queryAllByText(/创建:/).length).toBe(dkbdbh.length)
  expect(opened()[0]).toBe(records)
  // The list of all viewings asks by object, time and leader, the list of one object by the record
  // numbers themselves. The time goes out with only its T replaced: T9:10:00.122 becomes a blank
  // and 9:10:00.122, with neither the hour padded nor the milliseconds cut.
  expect(asked(operation)).toMatchObject([
    list === 'DkglList'
      ? { strBdbh: '201', strDksj: dksj.replace('T', ' '), strDkrbh: dkrbh, strDkbmbh: '4' }
      : { strBdbh: dkbdbh.join(), strBdlb: '14' },
  ])
  page().getAllByText(/创建:/)[0]!.click()
  await see(list === 'DkglList' ? /共\d+条记录/ : '带看列表')
})

test.each([
  ['DkglSubList', customer],
  ['DkglList', { strBdlb: '', strBdbh: '' }],
])('%s deletes a viewing, as the right of its owner allows', async (list, object) => {
  const { company, asked } = await open(list, {
    // Leaves the viewings of one customer, so that both lists show the same cards and place 4
    // means the same viewing in each.
    prepare: company => (company.viewings = company.viewings.filter(({ bdbh }) => bdbh === customer.strBdbh)),
  })
  const first = company.viewings[4]!
  const cards = await page().findAllByRole('article')
  within(cards[4]!).getByText('删除').click()
  await tap('确定')
  await see('信息删除成功!')
  // The right is checked for the employee who entered the viewing, not for the one who led it.
  expect(asked('CheckMkczqxFv')).toMatchObject([{ strMkmc: '带看管理', strYgbh: first.djrbh }])
  // Only the list of one object names that object; the list of all sends both of its fields empty.
  expect(asked('ModifyDkjlFv')).toMatchObject([{ Czlx: '3', ...object, strDkid: first.id, strDksj: '' }])
  expect(company.viewings).not.toContain(first)
})

test('who may not add a viewing is told so', async () => {
  await open('DkglSubList', { as: '张磊' })
  await tap('新增')
  await see('该用户没新增带看权限')
})
