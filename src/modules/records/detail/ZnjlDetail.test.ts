/*
 * Opens the detail page of a record in a simulated app and compares it with the demo company's
 * data: confidential fields, calls, entries to other pages, tags and marks, rights, and the parts
 * that are loaded again. Most tests start with `openRecord`, change the demo data or interrupt one
 * operation, and then tap. `comeBack` stands in for a page on top that reports a change: the
 * number it leaves in `onloadsx` decides what the detail page does on return. The demo data must
 * therefore be changed before `comeBack` is called.
 */
import { expect, test } from 'vitest'
import { goBack, stack } from '@/framework/pages'
import { settings } from '@/settings'
import { gone, openApp, opened, page, see, tap, visibleText } from '@/testing/app'
import type { Demo } from '../../../../demo'
import type { Company } from '../../../../demo/company'

/** Flats of the demo company. */
const flats = { full: '301', followUpDemanded: '307', refused: '304', gone: '999' }

/**
 * Who is logged in, which flat is opened, and what is changed in the demo data beforehand;
 * `openRecord` has defaults for the first two.
 */
interface Opening {
  as?: string
  flat?: keyof typeof flats
  prepare?: (company: Company, demo: Demo) => void
}

async function openRecord({ as = '陈国栋', flat = 'full', prepare }: Opening = {}) {
  const strJlid = flats[flat]
  const app = await openApp({
    as,
    above: '/pages/Khxx/KhxxList/KhxxList',
    at: '/packageC/pages/Znbd/ZnjlDetail/ZnjlDetail',
    query: { strJlid, strBdid: '31', strBdmc: '房源' },
    // Runs on the first demo company, the one whose records the tests compare with.
    prepare: demo => prepare?.(demo.companies[0], demo),
  })
  // `find` gives undefined for an id that the company lacks, and the `!` conceals it, so a test of
  // a missing flat must not use `record`.
  return { ...app, record: app.company.records.find(({ id }) => id === strJlid)! }
}

/** Opens a record of another form. */
const openForm = (strJlid: string, strBdid: string, strBdmc: string) =>
  openApp({
    as: '陈国栋',
    at: '/packageC/pages/Znbd/ZnjlDetail/ZnjlDetail',
    query: { strJlid, strBdid, strBdmc },
  })

/**
 * The query that most pages opened from the record receive. It names the flat `full`, so it fits
 * only tests that open that one.
 */
const address = { strBdlb: '14', strBdbh: flats.full, strBdid: '31', strBdmc: '房源' }

/** The page on top leaves a number in the one below and goes back. */
function comeBack(onloadsx: number) {
  // Set before `goBack`, while the detail page is still second from the top. In these tests 1
  // reads the fields anew, 2 the sign-ins, 3 the tags, 5 the pictures, 6 the files and 7 the
  // videos; 4 reports a follow-up and reveals the confidential fields.
  stack.at(-2)!.fields.onloadsx = onloadsx
  goBack()
}

/** The value that stands beside a label. */
const valueOf = (label: string) =>
  page().getByText(label, { selector: 'dt' }).nextElementSibling!.textContent.trim()

test('shows a record’s fields, and all confidential ones after one leave', async () => {
  const { record, asked } = await openRecord()
  await see('基本信息')
  expect(['房号', '产权人身份证', '底价说明', '车位数'].map(valueOf)).toEqual([
    '******',
    '******',
    '******',
    '0个',
  ])
  // One button reveals all the fields, so there must not be one for each.
  expect(page().getAllByLabelText('显示保密信息')).toHaveLength(1)
  await tap('显示保密信息')
  await see(record.values['产权人身份证']!)
  expect(valueOf('房号')).toBe('1202')
  expect(asked('ZnjlCkbmFv')).toMatchObject([{ strJlid: record.id, strBdid: '31' }])

  // The fields are read anew after a change, and hidden as before.
  record.values['装修'] = '豪装'
  // The page opened here doesn't matter; something has to lie on top for `comeBack` to return
  // from.
  await tap('附件')
  comeBack(1)
  await see('豪装')
  expect(valueOf('房号')).toBe('******')
  page().getByLabelText('显示保密信息')
  page().getByLabelText('隐号拨打')
  // The whole record is asked for once, on opening; reading the fields anew uses another
  // operation.
  expect(asked('GetZnjlXqListByIdFv_V1')).toHaveLength(1)
})

test('a demanded follow-up comes before confidential fields and before a call', async () => {
  const { record, company } = await openRecord({ as: '王敏', flat: 'followUpDemanded' })
  const object = { strBdlb: '14', strBdbh: record.id }
  await tap('显示保密信息')
  await expect.poll(opened).toEqual(['GjAddQz', { strBmcklx: '6', ...object }])
  // The return with 4 reveals the fields without a second tap on the button.
  comeBack(4)
  await see(record.values['产权人身份证']!)

  // The follow-up written for the fields doesn't cover the call: another is demanded, with a
  // different `strBmcklx` and the numbers for the call in the query.
  await tap('隐号拨打')
  await expect.poll(opened).toEqual([
    'GjAddQz',
    {
      strBmcklx: '4',
      ...object,
      yhbddh: record.values['业主电话'],
      fhphone: company.employees[0]!.ygdh,
      bindNbr: company.callAccounts[0]!.zjhm_hw,
      sfsx_hw: '1',
    },
  ])
})

// A plain sentence from the service is shown as it is. HTML, JSON without a message and an empty
// body all give the general text.
test.each([
  ['该记录已被删除！', '该记录已被删除！'],
  ['登录信息已失效！', '登录信息已失效！'],
  ['<html><body>Service Unavailable</body></html>', '操作失败,请重新操作'],
  ['{"returnModel":{"code":"0001"}}', '操作失败,请重新操作'],
  ['', '操作失败,请重新操作'],
])('%j reveals nothing', async (body, text) => {
  const { demo } = await openRecord()
  await see('基本信息')
  demo.interrupt('ZnjlCkbmFv', { body })
  await tap('显示保密信息')
  await see(text)
  expect(valueOf('房号')).toBe('******')
})

test('a hidden number is called through the switchboard, by those who are connected to it', async () => {
  const { company, record, asked } = await openRecord()
  await tap('隐号拨打')
  // The company writes down only calls whose signature is right.
  await expect
    .poll(() => company.calls[0])
    .toMatchObject({ bdbh: record.id, calleeNum: record.values['业主电话'] })

  // The app is opened anew with an account that has no number in `zjhm_hw`, which makes the same
  // tap end in a refusal.
  await openRecord({ prepare: company => (company.callAccounts[2]!.zjhm_hw = '') })
  await tap('隐号拨打')
  await see('用户暂没有开通隐号拨打权限')
  expect(asked('GetBdysbhQzgjFv')).toHaveLength(1)
})

/**
 * Pairs a page with its query, which is `address` unless given; `as const` keeps the pair a tuple
 * that can be spread into a row of `exits`.
 */
const list = (name: string, query: object = address) => [name, query] as const
const exits: [entry: string, page: string, query: object][] = [
  ['附件', ...list('ZnjlFj')],
  ['工作圈', ...list('ZnjlGzrz')],
  ['跟进列表', ...list('ZnjlGjxx')],
  ['提醒列表', ...list('ZnjlTxxx')],
  ['图片列表', ...list('ZnjlTp')],
  ['户型图', ...list('ZnjlHxTp')],
  ['视频列表', ...list('ZnjlSp')],
  ['跟进任务', ...list('ZnjlRwxx')],
  ['动态列表', ...list('ZnjlDtxx')],
  ['日程列表', ...list('ZnjlRcxx')],
  ['智能任务', ...list('ZnrwSubList')],
  ['申请列表', ...list('WdsqSubList')],
  ['付款列表', ...list('FkglSubList')],
  ['收款列表', ...list('SkglSubList')],
  ['约看列表', ...list('YkglSublList')],
  ['带看列表', ...list('DkglSubList')],
  ['面访列表', ...list('ZnjlMfList')],
  ['流程列表', ...list('LcjdSubList')],
  ['托管合同', ...list('ZnjlSuList', { mkmc: '托管合同', bdid: '33', strBdbh: '301', strBdlb: '14' })],
  ['更多签到记录', ...list('SignSubList')],
  ['更多相关图片', ...list('ZnjlTp')],
  ['签到', ...list('SignZnjlAdd')],
  ['李建国', ...list('KhxxDetail', { strKyid: '201' })],
  ['修改房源', ...list('ZnjlUpdate', { strBdmc: '房源', strBdid: '31', strJlid: '301' })],
  [
    '微聊归属人',
    ...list('WlListNbXq', { strFyid: '0', SourcePage: 'znxq', strToygbh: '101', strFromygbh: '103' }),
  ],
]

test('every entry, button and link opens its page for this record', async () => {
  await openRecord()
  await see('相关人员')
  // The anchors keep "签到" from matching "更多签到记录"; the optional part admits buttons whose name
  // begins with "托管".
  const named = (entry: string) => page().queryByRole('button', { name: new RegExp(`^(托管 ?)?${entry}$`) })
  for (const [entry, name, query] of exits) {
    // Entries without a button on the page itself are found in the menu under "更多".
    if (!named(entry)) await tap('更多')
    named(entry)!.click()
    // The message names the entry, as a failure inside the loop would not tell which one it was.
    await expect.poll(opened, { message: entry }).toEqual([name, query])
    goBack()
  }
  await tap('智能匹配')
  await tap('新房项目')
  const match = { mkmc: '新房项目', strBdid: '31', strPpbdid: '32', strJlid: '301', strBdlb: '14' }
  expect(opened()).toEqual(['ZnjlZnpp', match])
})

test('the public page is shared, wherever the entry stands', async () => {
  await openRecord()
  await tap('分享')
  await tap('转发给好友')
  await see('链接已复制到剪贴板，请粘贴到微信中分享')
  expect(await navigator.clipboard.readText()).toBe(
    `${settings.publicShareHost}/doruz/appznbdfx.aspx?webappper=webapp10021&ly=ewm&strDbid=10021` +
      '&ygid=103&jlid=301&bdid=31&ymly=znjldetail&wzxqyxs=2',
  )
  // For this form "分享" is reached through the menu, while the flat above has it on the page.
  await openForm('401', '32', '新房项目')
  await tap('更多')
  await tap('分享')
  await tap('专题分享')
  expect(opened()).toMatchObject(['ZnjlZtfx', { strJlid: '401', strBdid: '32', strYgbh: '103' }])
})

test('new pictures, videos and files show up alone', async () => {
  const { company, asked } = await openRecord()
  await see('相关附件')
  // With the demo data emptied, a section disappears only if its own part was really loaded again.
  company.objectPictures = []
  company.videos = []
  company.attachments = []
  for (const [code, heading] of [
    [5, '相关图片'],
    [6, '相关附件'],
    [7, '相关视频'],
  ] as const) {
    await tap(`更多${heading}`)
    comeBack(code)
    await see('相关人员')
    await gone(heading)
  }
  // Still the single request from the opening: three returns have not loaded the whole record
  // again.
  expect(asked('GetZnjlXqListByIdFv_V1')).toHaveLength(1)
})

test('the linked record opens on top; what happens there stays there', async () => {
  const { record } = await openRecord()
  await tap(record.values['所属项目']!)
  expect(opened()[1]).toMatchObject({
    strJlid: record.values['所属项目id'],
    strBdid: '32',
    strBdmc: '新房项目',
  })
  // The record below receives the 4 and shows its own confidential fields, as the next lines
  // check.
  comeBack(4)
  await see('底价说明')
  expect(valueOf('房号')).not.toBe('******')
})

test('a linked customer is only named', async () => {
  // Links the first record to a customer instead.
  await openRecord({ prepare: ({ records }) => Object.assign(records[0]!, { bdlb: '6', bdbh: '202' }) })
  const name = await see('王雅琴')
  // The name stands in no button, so there is nothing to tap.
  expect(name.closest('button')).toBeNull()
})

test('tags and marks change after a question', async () => {
  const { record, asked } = await openRecord()
  await tap('急售')
  await see('确定取消急售吗？')
  await tap('确定')
  await see('急售成功!')
  await expect.poll(() => page().getByLabelText('急售').getAttribute('aria-pressed')).toBe('false')
  expect(record.tags).not.toContain('急')
  // The list below is told of the change in the same way as `comeBack` tells the detail page.
  expect(stack.at(-2)!.fields.onloadsx).toBe(1)

  // One mark is off and one is on at first, so both directions are covered.
  for (const [mark, question, pressed] of [
    ['收藏', '确定设置收藏吗？', 'true'],
    ['置顶', '确定取消置顶吗？', 'false'],
  ] as const) {
    await tap(mark)
    await see(question)
    await tap('确定')
    await expect.poll(() => page().getByLabelText(mark).getAttribute('aria-pressed')).toBe(pressed)
  }
  const sent = { strBdlb: '14', strBdbh: record.id }
  // `Czlx` tells the kinds apart: 3 for a tag, 1 for "收藏", 2 for "置顶". `flag` is 1 to set and 0 to
  // cancel, and only a tag sends its name.
  expect(asked('ZnbqBqScZdCzFv')).toMatchObject([
    { ...sent, Czlx: '3', flag: '0', strBqmc: '急售' },
    { ...sent, Czlx: '1', flag: '1', strBqmc: '' },
    { ...sent, Czlx: '2', flag: '0', strBqmc: '' },
  ])

  await tap('近地铁')
  await see('确定设置近地铁吗？')
  await tap('确定')
  const tag = { strJlid: record.id, strBqmc: '近地铁', strBdlb: '14' }
  // Setting this tag opens a page of its own after the question, whereas cancelling "急售" was done
  // on the spot.
  await expect.poll(opened).toEqual(['biaoqian_set', tag])
})

test('the last tag takes its holder along', async () => {
  const { demo } = await openRecord()
  await see('急人')
  // Both lists of tags are null, not empty, and the page has to cope with that.
  const marks = { sfsc: 0, pxbh: 0, bzdqx: 1, znjlbq: null, znjlbqlist: null }
  demo.interrupt('GetZnjlBqxxIdFv', { body: JSON.stringify({ returnModel: { code: '1000', value: marks } }) })
  await tap('附件')
  comeBack(3)
  await gone('急人')
})

test('a part that can’t be loaded again stays as it was, and is asked for again', async () => {
  const { demo, company } = await openRecord()
  await see('签到记录')
  // The changed remark tells a fresh load from the old content.
  company.signIns.find(({ bdbh }) => bdbh === '301')!.bz = '取钥匙'
  demo.interrupt('GetZnjlQdxxByIdFv', { drop: true })
  await tap('签到')
  // `comeBack` writes to the page below the top one, so the new page must be there first;
  // otherwise the number would land in the list.
  await expect.poll(() => opened()[0]).toBe('SignZnjlAdd')
  comeBack(2)
  await see('网络请求失败，请重试')
  // The old remark is still there beside the error; `getByText` throws if it is not.
  page().getByText('带客户看房')
  await tap('重试')
  await see('取钥匙')
})

test('what is said of parts that can’t be loaded again goes as soon as each of them has loaded', async () => {
  const { demo } = await openRecord()
  await see('签到记录')
  // Loads one part again, 2 the sign-ins or 5 the pictures, and tells whether the error message is
  // there afterwards.
  const load = async (part: number, fails: boolean) => {
    const operation = part === 2 ? 'GetZnjlQdxxByIdFv' : 'GetZnjlTpxxByIdFv_V2'
    if (fails) demo.interrupt(operation, { drop: true })
    await tap('附件')
    comeBack(part)
    await gone('加载中...')
    return !!page().queryByText('网络请求失败，请重试')
  }
  expect(await load(2, true)).toBe(true)
  expect(await load(2, false)).toBe(false)
  expect(await load(2, true)).toBe(true)
  expect(await load(5, true)).toBe(true)
  // The pictures have loaded, but the sign-ins failed two steps earlier, so the message stays
  // until they load too.
  expect(await load(5, false)).toBe(true)
  expect(await load(2, false)).toBe(false)
})

test.each([
  ['refused', '王敏', '该记录未通过审核，您没有查看权限'],
  ['gone', '陈国栋', '该记录已被删除！'],
] as const)('a %s record shows only why', async (flat, as, text) => {
  await openRecord({ flat, as })
  await see(text)
  expect(visibleText()).not.toMatch('基本信息|附件')
})

test('whoever has few rights reads of each what is missing', async () => {
  await openRecord({
    as: '张磊',
    // Adds a row that takes the right to add sign-ins from this employee, for the last refusal in
    // the table below.
    prepare: ({ rights }) => rights.push({ ygid: '104', mkmc: '签到管理', qxmc: '新增', fw: '无' }),
  })
  await see('基本信息')
  // Missing rights show in two ways: these three controls are absent, while those below stay and
  // answer a tap with the reason.
  expect(page().queryByLabelText('显示保密信息')).toBeNull()
  expect(page().queryByLabelText('隐号拨打')).toBeNull()
  expect(page().queryByLabelText('置顶')).toBeNull()
  for (const [control, refusal] of [
    ['修改房源', '该用户没有修改房源权限'],
    ['急售', '没有取消权限！'],
    ['近地铁', '没有设置权限！'],
    ['附件', '暂无附件权限!'],
    ['工作圈', '暂无工作圈权限!'],
    ['签到', '该用户没有签到权限'],
  ] as const) {
    await tap(control)
    await see(refusal)
  }
})

test('whoever may change only some fields gets the form for those', async () => {
  // With 102 in `djrbh` this user gets the form for some fields, `ZnjlBfUpdate`, in place of
  // `ZnjlUpdate`.
  await openRecord({ as: '王敏', prepare: ({ records }) => (records[0]!.djrbh = '102') })
  await tap('修改房源')
  expect(opened()[0]).toBe('ZnjlBfUpdate')
})

test('a contract has two lists, and so no further menu', async () => {
  await openForm('501', '33', '托管合同')
  await see('提醒')
  // With nothing left for the menu, the tap is answered by a message.
  await tap('更多')
  await see('没有更多菜单!')
})
