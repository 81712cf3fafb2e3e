/*
 * Takes appointments through the demo app: choosing what is to be seen, saving, changing,
 * deleting, sharing and filtering. `open` starts a page as a given user after `prepare` has
 * changed the demo company, and `only` reduces that company to one appointment. The tests then
 * compare the texts on the page with the requests in `asked` and with what the company holds in
 * the end. Lost connections are set up through `demo.interrupt`, before the tap that runs into
 * them. Two tables check the slots and `appointmentRow` without any page.
 */
import { expect, test } from 'vitest'
import { userGoesBack } from '@/framework/pages'
import { openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import type { Demo } from '../../../demo'
import type { Company } from '../../../demo/company'
import { day } from '../../../demo/dates'
import { type Appointment, appointmentRow } from './appointments'
import { HalfHourSlots } from './moment'

const customer = { strBdlb: '6', strBdbh: '201' }
const at = (name: string) => `/packageB/pages/Khxx/${name}/${name}`

interface Opening {
  as?: string
  query?: object
  prepare?(company: Company, demo: Demo): void
}

/**
 * The query is copied, so that a page can't change the `customer` that the tests share.
 */
const open = (name: string, { as = '陈国栋', query = customer, prepare }: Opening = {}) =>
  openApp({
    as,
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: at(name),
    query: { ...query },
    prepare: demo => prepare?.(demo.companies[0], demo),
  })

/** Leaves a single appointment, changed for the test. */
const only =
  (change: Partial<Company['appointments'][number]> = {}) =>
  (company: Company) => {
    // `sfdk` is set before `change`, which can therefore override it.
    const [one] = company.appointments
    company.appointments = [Object.assign(one!, { sfdk: '0' }, change)]
  }

/**
 * Starts on the form of an appointment and ends there again. The rows are fetched once, before the
 * first click, so that a row that becomes pressed doesn't shift the ones still to be clicked.
 */
async function chooseRecords(form: string, count: number) {
  await tap('约看信息')
  await tap(form)
  await tap('添加')
  const rows = await page().findAllByRole('button', { pressed: false })
  for (const row of rows.slice(0, count)) row.click()
  await tap('保存')
  await see('约看时间')
}

// From 06:00 to 22:30 there are 17 hours with two slots each, which makes 34.
test('half hours are offered from six in the morning to half past ten at night', () => {
  expect([HalfHourSlots.length, HalfHourSlots[0], ...HalfHourSlots.slice(-3)]).toEqual([
    34,
    '06:00',
    '21:30',
    '22:00',
    '22:30',
  ])
})

/**
 * Lists that belong together by position: the first record is "1" with form "31" and flags "1" and
 * "0", the second is "2" with form "32" and flags "0" and "1".
 */
const two = { ykbdlb: '14', ykbdbh: '1,2', newbdid2: '31,32', sfygj2: '1,0', sfytx2: '0,1' }
test.each<[string, Partial<Appointment>, object[]]>([
  [
    'each with what opens it',
    { ...two, gldxnr2: '翠湖花园,云栖澜庭', bdmc2: '房源,新房项目' },
    [
      { bdlb: '14', bdbh: '1', gldxnr: '翠湖花园', bdmc: '房源', newbdid: '31', sfygj: '1', sfytx: '0' },
      { bdlb: '14', bdbh: '2', gldxnr: '云栖澜庭', bdmc: '新房项目', newbdid: '32', sfygj: '0', sfytx: '1' },
    ],
  ],
  [
    'as a plain text when a name has a comma',
    { ...two, gldxnr2: '翠湖花园 701,702,云栖澜庭', bdmc2: '房源,新房项目' },
    [{ bdlb: '', bdbh: '', gldxnr: '翠湖花园 701,702,云栖澜庭' }],
  ],
  [
    'customers without forms',
    { ykbdlb: '6', ykbdbh: '1,2', gldxnr2: '李建国,王雅琴' },
    [
      { bdlb: '6', bdbh: '1' },
      { bdlb: '6', bdbh: '2' },
    ],
  ],
  ['nothing', { ykbdlb: '14', ykbdbh: '', gldxnr2: '' }, []],
])('an appointment names what is to be seen: %s', (_, row, booked) => {
  // Names are split at commas too. "翠湖花园 701,702,云栖澜庭" would give three names for two records, so
  // no name can be matched to a record and the whole text stays as one entry without a link.
  expect(appointmentRow({ id: '1', bdlb: '6', bdbh: '1', ...row }).booked).toMatchObject(booked)
})

test('an appointment is made for records of two forms, changed and deleted', async () => {
  const { company, asked } = await open('YkglSublList', { prepare: company => (company.appointments = []) })
  await see('暂无数据')
  await tap('新增')
  await see('约看信息')
  await tap('提交')
  await see('请选择约看信息!')
  await chooseRecords('房源', 2)
  await chooseRecords('新房项目', 1)
  // Leaving with unsaved records brings up a question, and "取消" stays on the form with all three
  // of them.
  userGoesBack()
  await see(/还没有提交/)
  await tap('取消')
  const names = page().getAllByLabelText(/^删除/)
  expect(names).toHaveLength(3)
  // Two records of the first form and one of the second were chosen. Without the first, "302" and
  // the project remain, which is what `strYkbdbh` has to list below.
  names[0]!.click()
  await tap('提交')
  await see('请选择约看时间!')
  await tap('约看时间')
  await tap('21:30')
  // The emptied title isn't sent as such: `appointmentFields` falls back to `keptTitle`, hence
  // "约看分享合集" in the request.
  await type('分享标题', '')
  await type('分享描述', '地铁口集合')
  await tap('提交')
  await see('约看信息新增成功')
  const project = company.records.find(one => one.bdid === company.forms[1]!.id)!
  expect(asked('ModifyYkjlFv')).toEqual([
    {
      lj: company.conn,
      Czlx: '1',
      ...customer,
      strYkbdbh: `302,${project.id}`,
      strYkbdlb: '14',
      strYksj: `${day()} 21:30:00.000`,
      strYkfxbt: '约看分享合集',
      strYkfxnr: '地铁口集合',
      strYkid: '',
    },
  ])
  await see(project.title)
  await see('未带看')

  await tap('编辑')
  await type('分享描述', '')
  await tap('提交')
  await see('约看信息修改成功')
  // A change sends the time, the texts and the appointment's own id, while the customer and the
  // records go empty. The description, unlike the title, can be emptied.
  expect(asked('ModifyYkjlFv')[1]).toMatchObject({
    Czlx: '2',
    strBdlb: '',
    strBdbh: '',
    strYkbdbh: '',
    strYksj: `${day()} 21:30:00.000`,
    strYkfxnr: '',
    strYkid: expect.stringMatching(/\d/),
  })
  await see('未带看')

  await tap('删除')
  await see('确定删除此条信息吗？')
  await tap('确定')
  await see('信息删除成功!')
  await pass(1000)
  await see('暂无数据')
})

test('a stored time between the half hours goes back as it came', async () => {
  // 09:15 is none of the half hour slots. The form must keep it all the same, or saving without a
  // change would move the appointment.
  const { company } = await open('YkglSublList', { prepare: only({ yksj: `${day(2)}T09:15:00` }) })
  await tap('编辑')
  await see('09:15')
  await tap('提交')
  await see('约看信息修改成功')
  expect(company.appointments[0]!.yksj).toBe(`${day(2)}T09:15:00`)
})

test('an appointment that could not be read can’t be saved until it has been', async () => {
  const { demo } = await open('YkglSublList', { prepare: only() })
  demo.interrupt('GetYkxxByYkidFv', { drop: true })
  await tap('编辑')
  await see('网络请求失败，请重试')
  // Without "提交" an empty form can't overwrite the stored appointment. It appears once the retry
  // has read the data.
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('提交')
})

// "提交" is tapped twice in both cases, yet the company must end up with one appointment.
test.each(['drop', 'loseAnswer'] as const)(
  'after a lost connection (%s) an appointment is there once',
  async how => {
    const { demo, company } = await open('YkglSublList', { prepare: company => (company.appointments = []) })
    await tap('新增')
    await chooseRecords('房源', 1)
    await tap('约看时间')
    await tap('10:00')
    demo.interrupt('ModifyYkjlFv', { [how]: true })
    await tap('提交')
    await see('网络请求失败，请重试')
    await tap('提交')
    await see('未带看')
    expect(company.appointments).toHaveLength(1)
  },
)

test('forms that could not be loaded are asked for again; an object may have none', async () => {
  const { demo } = await open('YkglAdd', {
    prepare: (_, demo) => demo.interrupt('GetYkxxByBdlbBdbhFv', { drop: true }),
  })
  await see('加载失败，点击重试')
  // Interrupted a second time because "提交" asks for the forms again when they are missing. The tap
  // on "约看信息" after that gets them.
  demo.interrupt('GetYkxxByBdlbBdbhFv', { drop: true })
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('约看信息')
  await tap('房源')
  await see('添加')

  // No forms is a valid answer, so the user is asked to choose records and doesn't read of a
  // network failure. The reply with code "1000" and an empty list below must lead to the same
  // text.
  await open('YkglAdd', { query: { strBdlb: '6', strBdbh: '264' } })
  await tap('提交')
  await see('请选择约看信息!')

  const body = JSON.stringify({ returnModel: { code: '1000', value: [] } })
  await open('YkglAdd', { prepare: (_, demo) => demo.interrupt('GetYkxxByBdlbBdbhFv', { body }) })
  await tap('提交')
  await see('请选择约看信息!')
})

test('an appointment can be shared, unless nobody is known to have made it', async () => {
  const { company } = await open('YkglSublList', { prepare: only({ ykrbh: '101' }) })
  await tap('分享')
  await see('链接已复制到剪贴板，请粘贴到微信中分享')
  // The clipboard must hold the bare address, since `URL` throws on any text around it. `ygid` is
  // "101", who made the appointment, and not the user who shares it.
  const address = new URL(await navigator.clipboard.readText())
  expect(address.pathname).toMatch(/\/doruz\/ykxx_bdfx_xcx.html$/)
  expect(Object.fromEntries(address.searchParams)).toMatchObject({
    webappper: 'webapp10021',
    fxid: company.appointments[0]!.id,
    ygid: '101',
  })
  await open('YkglSublList', { prepare: only({ ykrbh: '' }) })
  // Waits until the row is drawn. Otherwise "分享" would be absent merely because nothing is there
  // yet.
  await see('转带看')
  expect(page().queryByText('分享')).toBeNull()
})

test('who may not is told so, in the words of each list', async () => {
  const rights = (...names: string[]) => ({
    as: '张磊',
    // Each name adds a right with the range "无" for employee "104". Called without names it adds
    // nothing, so the first list is refused by the rights that the demo already has.
    prepare: (company: Company) =>
      names.forEach(qxmc => company.rights.push({ ygid: '104', mkmc: '*', qxmc, fw: '无' })),
  })
  await open('YkglSublList', rights())
  for (const [action, refusal] of [
    ['新增', '该用户没有新增权限'],
    ['编辑', '该用户没有修改权限'],
    ['删除', '该用户没有删除权限'],
  ] as const) {
    await tap(action)
    await see(refusal)
  }
  expect(opened()[0]).toBe('YkglSublList')
  // The list of one customer says "查看约看" where the list of all appointments says "查看", and the
  // latter also shows "暂无权限" on the page.
  await open('YkglSublList', rights('查看'))
  await see('该用户没有查看约看权限')
  await open('YkglList', rights('查看'))
  await see('该用户没有查看权限')
  await see('暂无权限')
})

test('the list of all appointments is filtered, and deletes as the right of who made one allows', async () => {
  const { company, asked } = await open('YkglList', { query: {} })
  await see(`共${company.appointments.length}条记录`)
  const start = { strRqlx: '', strKssj: '', strJssj: '', strBmbh: '', strYgbh: '', strGjz: '' }
  expect(asked('GetYkglListFv')[0]).toMatchObject({ ...start, strGjzlx: 'ykfxbt' })
  expect(page().queryByText('分享')).toBeNull()

  const [first] = company.appointments
  await tap('删除')
  await tap('确定')
  await see('信息删除成功!')
  // Matching against an array of one also proves that the right was asked for once, and for the
  // employee who made the appointment.
  expect(asked('CheckMkczqxFv')).toMatchObject([{ strQxmc: '删除', strYgbh: first!.ykrbh }])
  expect(asked('DeleteYkxxById')).toMatchObject([{ strId: first!.id }])

  const dates = () => {
    const { strRqlx, strKssj, strJssj } = asked('GetYkglListFv').at(-1)!
    return [strRqlx, strKssj, strJssj]
  }
  // The first eight characters keep year and month: "2031-05-17" becomes "2031-05-", and with "01"
  // the first of that month.
  const month = [`${day().slice(0, 8)}01`, day()]
  await tap('日期')
  await tap('约看时间')
  await tap('确定')
  await expect.poll(dates).toEqual(['yksj', ...month])
  await tap('日期')
  await tap(/^全部$/)
  // "全部" empties the kind of date, while the range still goes along in this request. Choosing
  // "约看时间" again afterwards starts without days, so both ends are empty.
  await expect.poll(dates).toEqual(['', ...month])
  await tap('日期')
  await tap('约看时间')
  await tap('确定')
  await expect.poll(dates).toEqual(['yksj', '', ''])
})
