/*
 * Runs the forms for new follow-ups and reminders as a user would, against a demo company whose
 * stored data is then inspected. `openForm` puts the form on top of its list, `write` and `pick`
 * fill it, and `interrupt` delays, refuses or loses service calls along the way. Most tests then
 * compare three things: what the page says, what the company holds, and how many requests were
 * sent. The rules for texts and tags are also checked directly through `contentFault` and
 * `tagText`.
 */
import { within } from '@testing-library/vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { openPage, stack, userGoesBack } from '@/framework/pages'
import { choose, gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import { picturesOf } from '../../../demo/subjects/albums'
import { contentFault, tagText } from './followUpForm'

/**
 * The argument of `openApp` may be left out, so its type includes undefined, which has to be
 * removed before `prepare` can be looked up.
 */
type Prepare = NonNullable<Parameters<typeof openApp>[0]>['prepare']

const customer = { strBdlb: '6', strBdbh: '201' }
const record = { strBdlb: '14', strBdbh: '301' }
/** Opens the list of an object's follow-ups, and from there the form of a new one. */
async function openForm(object = customer, prepare?: Prepare) {
  // Compared by identity: a copy of `customer` with equal values would open the pages for records.
  const [list, form] =
    object === customer
      ? ['/packageB/pages/Khxx/KhgjSubList/KhgjSubList', '/packageB/pages/Khxx/KhgjAdd/KhgjAdd']
      : ['/packageC/pages/Znbd/ZnjlGjxx/ZnjlGjxx', '/packageC/pages/Znbd/ZnjlGjxxAdd/ZnjlGjxxAdd']
  const app = await openApp({ at: list, query: { ...object, currentTab: '0' }, prepare })
  // Waits for the first load of the list, so that a new follow-up seen there later comes from a
  // further load. The object therefore needs at least one follow-up to begin with.
  await page().findAllByRole('article')
  openPage(form, { ...object, currentTab: '0' })
  const saves = () => app.asked('AddOrUpdateGjxxFv_V3')
  // Evaluated at the time of the call, with the newest follow-up at index 0. Called before the
  // save, it would give the pictures of an older one.
  const pictures = () => picturesOf(app.company, '26', app.company.followUps[0]!.id)
  return { ...app, saves, pictures }
}

async function write(text: string) {
  await tap('请选择跟进方式')
  await tap('面谈')
  await type('请输入跟进内容', text)
}

/**
 * Waits for the button of the last picture, e.g. 图片3 after three names. The number counts from an
 * empty form, so a second call on the same form would wait for the wrong button.
 */
async function pick(...names: string[]) {
  await tap('添加图片')
  await choose(...names.map(name => new File([name], `${name}.png`, { type: 'image/png' })))
  await page().findByRole('button', { name: `图片${names.length}` })
}

beforeEach(() => {
  let count = 0
  // Counts up so that no two pictures within a test get the same address.
  URL.createObjectURL = vi.fn(() => `blob:${++count}`)
  URL.revokeObjectURL = vi.fn()
})

test('a follow-up with tags, pictures and a reminder is stored once and stands in the list below', async () => {
  const { company, pictures } = await openForm()
  await write('约好周六看房\n带上家人')
  await tap('置换')
  await tap('价格敏感')
  await pick('a', 'b')
  await tap('是否提醒')
  await tap('重复提醒')
  await tap('是')
  await type('重复周期', '3')
  await tap('重复周期单位')
  await tap('周')
  await tap('提醒员工')
  await tap('江南店')
  await tap('周婷')
  await tap('确定')
  await tap('请选择同时提醒')
  await tap('李建华')
  await tap('赵倩')
  await tap('确定')
  await see('李建华;赵倩;')
  await type('请输入提醒内容', '确认时间')
  await tap('提交')

  await see(/约好周六看房/)
  await see('跟进')
  const [followUp] = company.followUps
  // The tags were tapped the other way round. `tagText` puts them in the order of the offer, and
  // each one ends with ";".
  expect(followUp).toMatchObject({ bdlb: '6', bdbh: '201', gjfs: '面谈', bq: '价格敏感;置换;' })
  expect(pictures()).toHaveLength(2)
  const id = (name: string) => company.employees.find(({ ygxm }) => ygxm === name)!.id
  const reminder = { txnr: '确认时间', txfw: '本人', sfzqtx: '1', jgsz: '3', jgdw: '周' }
  // One entry yields three reminders: first the chosen employee's, then those of the two reminded
  // at the same time, alike except for the recipient.
  expect(company.reminders.slice(0, 3)).toMatchObject(
    ['周婷', '李建华', '赵倩'].map(name => ({ ...reminder, txrbh: id(name) })),
  )
})

test('after a lost connection only the missing pictures are sent again', async () => {
  const { demo, company, saves, pictures } = await openForm()
  // Lets two uploads through and loses the third, so of a, b and c only c is missing.
  demo.interrupt('AddImageForAndroidFv', { after: 2, drop: true })
  await write('约好周六看房')
  await pick('a', 'b', 'c')
  await tap('提交')
  await see(/内容已保存/)
  expect(pictures()).toHaveLength(2)
  // What is stored can no longer be changed here, and only the lost picture can be removed.
  expect(page().getByLabelText('跟进内容')).toHaveProperty('value', '约好周六看房')
  expect(page().getAllByLabelText(/删除图片/)).toEqual([page().getByLabelText('删除图片3')])
  await tap('提交')
  await see('提醒')
  // The second tap continues with the pictures; the follow-up itself must not be saved again.
  expect(saves()).toHaveLength(1)
  // Follows each stored picture back to its upload. The exact list shows that a and b weren't sent
  // twice and that c came last.
  expect(pictures().map(({ tplj }) => company.uploads.find(({ path }) => path === tplj)!.name)).toEqual([
    'a.png',
    'b.png',
    'c.png',
  ])
})

test.each([
  ['drop', 'Asia/Shanghai'],
  ['loseAnswer', 'Asia/Shanghai'],
  ['loseAnswer', 'America/New_York'],
  ['loseAnswer', 'Pacific/Auckland'],
] as const)(
  'after a lost connection (%s, %s) nothing is stored twice, and pictures find their follow-up',
  async (way, zone) => {
    // Set before the app opens. `useAddFollowUp` hands `gjsj` over as the time of storing, and
    // finding a lost save must work on devices behind Shanghai as well as ahead of it.
    vi.stubEnv('TZ', zone)
    const { demo, company, pictures, asked } = await openForm()
    const before = company.followUps.length
    demo.interrupt('AddOrUpdateGjxxFv_V3', { [way]: true })
    await write('约好周六看房\n带上家人')
    await pick('a')
    await tap('提交')
    await see('网络请求失败，请重试')
    expect(page().getByLabelText('跟进内容')).toHaveProperty('value', '约好周六看房\n带上家人')
    // It may be there already.
    expect(stack.at(-2)!.fields.onloadsx).toBe(1)
    // Whether it is can't be told before there is a connection again.
    demo.interrupt('GetZnjlGjxxByIdFv_V1', { drop: true })
    // The lookup fails here, so this tap must not save anything: with `loseAnswer` the follow-up
    // exists already, and a blind save would double it.
    await tap('提交')
    await expect.poll(() => asked('GetZnjlGjxxByIdFv_V1')).toHaveLength(1)
    // The button has to be enabled again first, or the third tap would have no effect.
    await expect.poll(() => page().getByText('提交')).toHaveProperty('disabled', false)
    await tap('提交')
    await see(/约好周六看房/)
    await see('提醒')
    // Both ways end with one more: after `drop` the third tap has to save, after `loseAnswer` it
    // has to find what is there.
    expect(company.followUps).toHaveLength(before + 1)
    // After `loseAnswer` the id never came with a reply to the save, so the picture can only be
    // attached through the follow-up that was found.
    expect(pictures()).toHaveLength(1)
  },
)

test('what was stored before a lost answer is still found after a login that has ended meanwhile', async () => {
  const { demo, company } = await openForm()
  const before = company.followUps.length
  demo.interrupt('AddOrUpdateGjxxFv_V3', { loseAnswer: true })
  await write('约好周六看房')
  await tap('提交')
  await see('网络请求失败，请重试')
  // Lookup and save are both refused, so the second tap can't learn what became of the first.
  const ended = { refuse: { code: '0003', message: '登录信息已失效,请重新登录' } }
  demo.interrupt('GetZnjlGjxxByIdFv_V1', ended)
  demo.interrupt('AddOrUpdateGjxxFv_V3', ended)
  await tap('提交')
  await see(/也查不到是否已经保存/)
  await tap('取消')
  await pass(100)
  // Cancelling must not make the form forget the unanswered save: this tap finds the follow-up,
  // and the total grows by one, not two.
  await tap('提交')
  await see('约好周六看房')
  await see('提醒')
  expect(company.followUps).toHaveLength(before + 1)
})

test.each([
  ['再新增一条', ['约好周日看房', '约好周六看房']],
  ['不新增', ['约好周六看房']],
])('a text changed after a lost answer is the user’s to decide: %s', async (answer, texts) => {
  const { demo, company } = await openForm()
  const before = company.followUps.length
  demo.interrupt('AddOrUpdateGjxxFv_V3', { loseAnswer: true })
  await write('约好周六看房')
  await tap('提交')
  await see('网络请求失败，请重试')
  // Now the draft no longer equals what was stored, so the form can't decide alone whether this is
  // the same follow-up or another.
  await type('跟进内容', '约好周日看房')
  await tap('提交')
  await see('上次提交没有收到回复，21:00保存的一条看来就是它，但不含之后的修改。是否再新增一条?')
  await tap(answer)
  await see('约好周六看房')
  await see('提醒')
  // New follow-ups stand in front, so cutting off the last `before` leaves those of this test:
  // with 10 at first and 12 now, the first two. `before` must be above 0, as `slice(0, -0)` is
  // empty.
  expect(company.followUps.slice(0, -before).map(({ gjnr }) => gjnr)).toEqual(texts)
})

test('the same text as just before is another follow-up, also after a lost connection', async () => {
  const { demo, company } = await openForm()
  const before = company.followUps.length
  await write('拨打两次未接通')
  await tap('提交')
  await see('拨打两次未接通')
  await see('提醒')
  // Nothing is stored this time, but the lookup on the retry meets the equal text from a moment
  // ago, which must not count as this one.
  demo.interrupt('AddOrUpdateGjxxFv_V3', { drop: true })
  await tap('新增')
  await write('拨打两次未接通')
  await tap('提交')
  await see('网络请求失败，请重试')
  await tap('提交')
  await see('提醒')
  expect(company.followUps).toHaveLength(before + 2)
})

test('a reminder whose answer got lost is found, also when a follow-up has its id', async () => {
  const { demo, company } = await openForm()
  await write('约好周六看房')
  await tap('提交')
  await see('约好周六看房')
  await see('提醒')
  const before = company.reminders.length
  openPage('/packageB/pages/Khxx/KhtxAdd/KhtxAdd', customer)
  demo.interrupt('ModifyTxxxFv_V1', { loseAnswer: true })
  await tap('提醒类型')
  await tap('回访')
  await type('提醒内容', '确认时间')
  await tap('提交')
  await see('网络请求失败，请重试')
  // Gives the stored reminder the id of the follow-up saved just before. Ids of the two kinds may
  // coincide, and the lost reminder must still be recognised.
  company.reminders[0]!.id = company.followUps[0]!.id
  await tap('提交')
  await see('新增提醒成功')
  expect(company.reminders).toHaveLength(before + 1)
})

test('a stored form closes, also after a look at another page while its success was told', async () => {
  const { company } = await openForm()
  const before = company.reminders.length
  openPage('/packageB/pages/Khxx/KhtxAdd/KhtxAdd', customer)
  await tap('提醒类型')
  await tap('回访')
  await type('提醒内容', '确认时间')
  await tap('提交')
  await see('新增提醒成功')
  // Opens another page while the success message still stands, so the form's own way back comes
  // due when it isn't on top.
  await tap('同时提醒')
  await vi.waitFor(() => expect(opened()[0]).not.toBe('KhtxAdd'))
  await pass(3000)
  userGoesBack()
  // The form is still there on return and closes only then; the page that was on top in the
  // meantime was left alone.
  expect(opened()[0]).toBe('KhtxAdd')
  await vi.waitFor(() => expect(opened()[0]).toBe('KhgjAdd'))
  expect(company.reminders).toHaveLength(before + 1)

  await write('约好周六看房')
  await tap('提交')
  await see('新增跟进成功')
  openPage('/pages/about/about')
  await pass(1000)
  userGoesBack()
  expect(opened()[0]).toBe('KhgjAdd')
  await vi.waitFor(() => expect(opened()[0]).toBe('KhgjSubList'))
})

test('who goes back before the answer finds the follow-up in the lists that were open', async () => {
  const { demo } = await openApp({
    above: '/packageB/pages/Khxx/KhgjList/KhgjList',
    at: '/pages/Khxx/KhxxDetail/KhxxDetail',
    query: { strKyid: '201' },
  })
  // Four pages are open now, and three of them show the customer's follow-ups. All three have to
  // load again although the form is gone when the answer comes.
  openPage('/packageB/pages/Khxx/KhgjSubList/KhgjSubList', customer)
  openPage('/packageB/pages/Khxx/KhgjAdd/KhgjAdd', customer)
  demo.interrupt('AddOrUpdateGjxxFv_V3', { delay: 300 })
  await write('约好周六看房')
  await tap('提交')
  await see('数据提交中,请稍等')
  userGoesBack()
  await see('提醒')
  // The save is held back for 300 ms, so the list first appears without the follow-up and has to
  // load once more after the answer.
  expect(page().queryByText('约好周六看房')).toBeNull()
  await see('约好周六看房')
  await pass(500)
  for (const name of ['KhxxDetail', 'KhgjList']) {
    userGoesBack()
    expect(opened()[0]).toBe(name)
    await see('约好周六看房')
  }
})

test.each([
  ['0001', '新增跟进失败!'],
  ['0007', '客户已被锁定'],
])('after the refusal %s the form can be sent again at once, but never twice', async (code, text) => {
  const { demo, company, saves } = await openForm()
  const before = company.followUps.length
  demo.interrupt('AddOrUpdateGjxxFv_V3', { refuse: { code, message: '客户已被锁定' } })
  await write('约好周六看房')
  await tap('提交')
  await see(text)
  // The delay covers two calls, so a second request, if one went out, would overlap with the first
  // instead of following it.
  demo.interrupt('AddOrUpdateGjxxFv_V3', { delay: 100, times: 2 })
  await Promise.all([tap('提交'), tap('提交')])
  await see(/约好周六看房/)
  await see('提醒')
  // One is the refused save, the other comes from the double tap.
  expect(saves()).toHaveLength(2)
  expect(company.followUps).toHaveLength(before + 1)
})

test('a late end of the uploads leaves the page alone that the user has gone to', async () => {
  const { demo, pictures } = await openForm()
  demo.interrupt('AddImageForAndroidFv', { delay: 1000 })
  await write('约好周六看房')
  await pick('a')
  await tap('提交')
  await see(/上传/)
  userGoesBack()
  await tap('确定')
  // The follow-up is there already.
  await see(/约好周六看房/)
  openPage('/packageB/pages/Khxx/KhtxSubList/KhtxSubList', customer)
  // Longer than the delay of the upload, so its end falls while the other page is open.
  await pass(2000)
  expect(pictures()).toHaveLength(1)
  expect(opened()[0]).toBe('KhtxSubList')
})

test('who goes back during the uploads sees the pictures once they have arrived', async () => {
  const { demo } = await openForm(record)
  demo.interrupt('AddImageForAndroidFv', { delay: 300 })
  await write('业主愿意等到月底')
  await pick('a')
  await tap('提交')
  await see(/上传/)
  userGoesBack()
  // If a picture failed, nobody would be told any more.
  await see(/如果失败，离开后将丢失/)
  await tap('确定')
  // Looks the card up anew on each call, since a reload of the list may replace the element.
  const card = async () => within((await see('业主愿意等到月底')).closest('article')!)
  expect((await card()).queryByLabelText('图片1')).toBeNull()
  await vi.waitFor(async () => (await card()).getByLabelText('图片1'))
})

test('a company without ways of following up is told so, and nothing counts as saved', async () => {
  await openForm(customer, ({ companies }) => (companies[0].valueLists['跟进方式'] = []))
  await see('公司未设置跟进方式，无法新增跟进')
  // `useBackToList` shows this message for 1500 ms before it goes back.
  await pass(1500)
  expect(opened()[0]).toBe('KhgjSubList')
})

test.each([
  { drop: true },
  { refuse: { code: '0001' } },
  { refuse: { code: '1001' } },
  { refuse: { code: '9999' } },
] as const)('ways that could not be loaded (%j) are asked for again in their own field', async how => {
  const { company } = await openForm(customer, demo =>
    demo.interrupt('GetWycsByCsmcFv', { ...how, times: 2 }),
  )
  // Written before the ways have loaded. The retry concerns that field alone, and the text must
  // still be in what is saved.
  await type('请输入跟进内容', '约好周六看房')
  await tap('加载失败，点击重试')
  await tap('面谈')
  await tap('提交')
  await see('提醒')
  expect(company.followUps[0]).toMatchObject({ gjfs: '面谈', gjnr: '约好周六看房' })
})

test('a reminder needs its interval and its text; switched off it needs neither', async () => {
  const { company, saves } = await openForm()
  await tap('提交')
  await see('请选择跟进方式')
  await write('约好周六看房')
  await tap('是否提醒')
  await tap('重复提醒')
  await tap('是')
  // Clearing the interval shows the order of the checks: the interval is asked for before the text
  // of the reminder.
  await type('重复周期', '')
  await tap('提交')
  await see('请输入重复提醒数值！')
  await type('重复周期', '2')
  await tap('提交')
  await see('请输入提醒内容')
  await tap('是否提醒')
  await gone('重复周期')
  const { length } = company.reminders
  await tap('提交')
  await see(/约好周六看房/)
  // The interval of 2 was entered, but with the reminder switched off it goes out as "0" and the
  // other reminder fields go empty.
  expect(saves()[0]).toMatchObject({ sftx: '0', strTxsj: '', strTxfw: '', strJgsz: '0', strJgdw: '' })
  expect(company.reminders).toHaveLength(length)
})

test('a record’s follow-up takes the fields that the company has set up, none of them required', async () => {
  const { company } = await openForm(record)
  await write('业主愿意等到月底')
  await tap('需要复看')
  await tap('看房满意')
  await type('看房人数', '3')
  await tap('协作员工')
  await tap('翠苑店')
  await tap('李建华')
  await tap('看房时段多选')
  await tap('晚上')
  await tap('上午')
  await tap('确定')
  await tap('带看客户')
  await tap('李建国')
  await see('跟进图片')
  await tap('提交')
  await see(/业主愿意等到月底/)
  // Tags and times of day follow the order of the offer, not of the taps: 晚上 was tapped before 上午.
  // The chosen customer is stored by name and, in a field of its own, by id.
  expect(company.followUps[0]).toMatchObject({
    bq: '看房满意;需要复看;',
    extra: {
      看房人数: '3',
      协作员工: '李建华',
      看房时段: '上午;晚上',
      带看客户: '李建国',
      带看客户id: '201',
    },
  })
})

test('where one tag alone can be chosen, the next takes its place', async () => {
  const { company } = await openForm(record, ({ companies: [company] }) => {
    Object.values(company.followUpForms).forEach(form => (form.oneTag = true))
  })
  await write('业主愿意等到月底')
  await tap('需要复看')
  await tap('看房满意')
  await tap('提交')
  await see(/业主愿意等到月底/)
  // With `one` set, `tagText` leaves out the closing ";" that the several tags of a record get.
  expect(company.followUps[0]!.bq).toBe('看房满意')
})

test('where the service has no tags none is offered, whatever it calls that', async () => {
  const reply = { returnModel: { code: '1000', message: '', value: '暂无' } }
  // The value is a text here, so `GetGjbqFv` takes its branch for texts, where 暂无 must not turn
  // into a tag of that name.
  await openForm(record, demo => demo.interrupt('GetGjbqFv', { body: JSON.stringify(reply) }))
  await see('看房人数')
  // Absence proves something only after loading has ended; before that the tags would be missing
  // in any case.
  await gone('加载中...')
  expect(visibleText()).not.toMatch(/跟进标签|暂无/)
})

test.each([
  ['', '5', '', '请输入跟进内容'],
  ['a b c d', '5', '', '跟进内容不得少于5个字'],
  ['a b\u3000c\nde', '5', '', undefined],
  ['  ', '', '', undefined],
  ['客户在测试系统', '', '无人接听,测试,客户', '对不起,特殊字符 测试 不能添加,如有需要请联系管理员！'],
  ['任何内容', '', ',测试,,', undefined],
])('"%s" with at least %s characters and without "%s": %s', (text, least, words, fault) => {
  expect(contentFault(text, [least, words]) || undefined).toBe(fault)
})

test('the company’s two rules for a text are told apart', async () => {
  const { company } = await openForm(customer, ({ companies }) =>
    Object.assign(companies[0].settings, { 跟进内容字数限制: '5', 跟进内容关键字设置: '无人接听' }),
  )
  // The texts are picked to break one rule at a time: 2 characters are too few, the next has 8 but
  // contains the word, and the last has 6 without it.
  await write('已约')
  await tap('提交')
  await see('跟进内容不得少于5个字')
  await type('跟进内容', '打过两次无人接听')
  await tap('提交')
  await see(/特殊字符 无人接听 不能添加/)
  await type('跟进内容', '客户5月看房')
  await tap('提交')
  await see('新增跟进成功')
  expect(company.followUps[0]).toMatchObject({ gjnr: '客户5月看房' })
})

test('a company that forbids nothing, which its service calls 暂无, takes "暂无" like any other word', async () => {
  const { company } = await openForm(customer, ({ companies }) =>
    Object.assign(companies[0].settings, { 跟进内容字数限制: '暂无', 跟进内容关键字设置: '暂无' }),
  )
  // Taken literally, the setting 暂无 would forbid this very text, so it has to be read as empty
  // before `contentFault` sees it.
  await write('暂无意向')
  await tap('提交')
  await see('新增跟进成功')
  expect(company.followUps[0]).toMatchObject({ gjnr: '暂无意向' })
})

test('tags that were not on offer stay, the others follow the list', () => {
  const join = (names: string[]) => names.join(',')
  // "old" isn't on offer and comes first; then the offer is walked through in its own order, which
  // gives a and b and passes over c.
  expect(tagText(['b', 'old', 'a'], { names: ['a', 'b', 'c'] }, join)).toBe('old,a,b')
  expect(tagText(['old'], { names: [], one: true }, join)).toBe('old')
})

test('a slip back costs nobody what was typed or picked', async () => {
  await openForm()
  // Nothing has been entered yet, so going back closes the form without a question.
  userGoesBack()
  expect(opened()[0]).toBe('KhgjSubList')
  openPage('/packageB/pages/Khxx/KhgjAdd/KhgjAdd', { ...customer, currentTab: '0' })
  await see('提交')
  // What is typed at the very moment when a form appears wasn't meant for it.
  await pass(100)
  await write('约好周六看房')
  // 取消 keeps the form, so the second round finds it still open with its text; 确定 then leaves it.
  for (const answer of ['取消', '确定']) {
    expect(opened()[0]).toBe('KhgjAdd')
    userGoesBack()
    await see(/还没有提交/)
    expect(page().getByPlaceholderText('请输入跟进内容')).toHaveProperty('value', '约好周六看房')
    await tap(answer)
  }
  await vi.waitFor(() => expect(opened()[0]).toBe('KhgjSubList'))

  openPage('/packageB/pages/Khxx/KhgjAdd/KhgjAdd', { ...customer, currentTab: '0' })
  await see('提交')
  // A picture alone counts as input, and so does a tag alone further down.
  await pick('a')
  userGoesBack()
  await see(/还没有提交/)
  await tap('确定')

  openPage('/packageB/pages/Khxx/KhgjAdd/KhgjAdd', { ...customer, currentTab: '0' })
  await tap('置换')
  userGoesBack()
  await see(/还没有提交/)
})

test('nor does it when the save is still under way, or has just failed', async () => {
  const { demo } = await openForm()
  await see('提交')
  await pass(100)
  await write('约好周六看房')
  // The delay leaves time to go back during the save, and the refusal that follows makes the same
  // draft unsent again, so the question changes its wording.
  demo.interrupt('AddOrUpdateGjxxFv_V3', { delay: 500, refuse: { code: '0003', message: '系统繁忙' } })
  await tap('提交')
  await see('数据提交中,请稍等')
  userGoesBack()
  await see(/正在提交，如果失败，离开后将丢失/)
  await tap('取消')
  await see('系统繁忙')
  await pass(100)
  userGoesBack()
  await see(/还没有提交/)
  expect(page().getByPlaceholderText('请输入跟进内容')).toHaveProperty('value', '约好周六看房')
})
