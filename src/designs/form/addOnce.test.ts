/*
 * Checks that an entry whose save lost its connection is neither doubled nor missing after the
 * next "提交". The `forms` table tells how each page is opened and filled in, which request saves it
 * and where its rows lie; `open` carries that out and notes the rows present by then, so that
 * `stored` yields only what came later. A test sets `interrupt` before it taps "提交", waits for the
 * failure and taps again, and then counts the rows. The single tests after the table-driven one
 * cover the question to the user, a form that was left, equal entries and similar ones.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openPage, userGoesBack } from '@/framework/pages'
import { choose, openApp, opened, page, pass, see, tap, type } from '@/testing/app'
import type { Company } from '../../../demo/company'
import { at, day } from '../../../demo/dates'

const customer = { strBdlb: '6', strBdbh: '201' }
const record = { strBdlb: '14', strBdbh: '301' }
const here = {
  address: '浙江省杭州市西湖区文三路',
  strDdmc: '文三路',
  longitude: '120.125',
  latitude: '30.2805',
}
const photo = () => new File(['photo'], 'photo.png', { type: 'image/png' })

/** How each form is filled in, by whom, what saves it, and where the company keeps what it adds. */
interface Form {
  as?: string
  at: string
  query?: Record<string, string>
  fill?(): Promise<unknown>
  save: string
  /**
   * Has to hand out the company's own row objects, not copies: `open` tells new rows from old ones
   * by identity.
   */
  rows(company: Company): object[]
  /** Nothing tells for certain whether an entry is the one that got lost. */
  asks?: true
}

/**
 * Takes the first button that isn't pressed yet, whichever record that is. `findAllByRole` waits
 * for the list and throws when it stays empty, so `one` is there.
 */
const chooseRecord = async (label: string) => {
  await tap(label)
  await tap('房源')
  await tap('添加')
  const [one] = await page().findAllByRole('button', { pressed: false })
  one!.click()
  await tap('保存')
}

const company = '/packageA/pages/Company'
const forms: Record<string, Form> = {
  LeaveListAdd: {
    at: '/packageA/pages/AttendanceManagement',
    // Nothing is entered: the form goes out as it opens, and waiting for "事假" keeps "提交" from
    // being tapped too early.
    fill: () => see('事假'),
    save: 'ModifyQjglFv',
    rows: ({ leaves }) => leaves,
  },
  OutgoingAdd: {
    at: '/packageA/pages/AttendanceManagement',
    async fill() {
      await tap('外出类型')
      await tap('办证')
    },
    save: 'ModifyWcglFv',
    rows: ({ outings }) => outings,
  },
  RcjhAdd: {
    at: company,
    query: customer,
    fill: () => type('请输入日程内容', '复看'),
    save: 'AddOrUpdateRcjhFv_V1',
    rows: ({ plans }) => plans,
  },
  AttendanceNoteAddOrUpdate: {
    at: '/packageA/pages/AttendanceManagement',
    query: { lx: '1', kqrq: day() },
    fill: () => type('考勤说明', '外出培训'),
    save: 'AddKqsmFv',
    rows: ({ clockRecords }) => clockRecords,
  },
  WorktTimeAdd: {
    as: '陈国栋',
    at: '/packageA/pages/AttendanceManagement',
    async fill() {
      await type('考勤名称', '深夜班')
      for (const time of ['开始时间', '结束时间']) {
        await tap(time)
        await tap('确定')
      }
    },
    save: 'ModifyBcsjszFv',
    rows: ({ shifts }) => shifts,
  },
  ZwzjAdd: {
    at: company,
    fill: () => type(/工作内容/, '带看三十组'),
    save: 'AddOrUpdateDpgzzjFv',
    rows: ({ summaries }) => summaries,
  },
  ZnjlDtxxAdd: {
    at: '/packageC/pages/Znbd',
    query: record,
    fill: () => type('动态详情', '业主同意降价'),
    save: 'ModifyDtxxFv',
    rows: ({ recordEntries }) => recordEntries,
  },
  KhtxAdd: {
    at: '/packageB/pages/Khxx',
    query: customer,
    async fill() {
      await tap('提醒类型')
      await tap('回访')
      await type('提醒内容', '确认时间')
    },
    save: 'ModifyTxxxFv_V1',
    rows: ({ reminders }) => reminders,
  },
  ZnjlRwxxAdd: {
    at: '/packageC/pages/Znbd',
    query: record,
    fill: () => type('请输入任务说明', '带客户看房'),
    save: 'ModifyRwxxFv',
    rows: ({ followUpTasks }) => followUpTasks,
  },
  YkglAdd: {
    at: '/packageB/pages/Khxx',
    query: customer,
    async fill() {
      await chooseRecord('约看信息')
      await tap('约看时间')
      await tap('10:00')
    },
    save: 'ModifyYkjlFv',
    rows: ({ appointments }) => appointments,
  },
  DkxxAdd: {
    at: '/packageB/pages/Khxx',
    query: customer,
    async fill() {
      await chooseRecord('带看信息')
      await type('带看评价', '采光好')
    },
    save: 'ModifyDkjlFv',
    rows: ({ viewings }) => viewings,
  },
  ZnjlMfAdd: {
    at: '/packageC/pages/Znbd',
    query: customer,
    async fill() {
      await tap('预计面访时间')
      await tap('09:30')
    },
    save: 'ModifyMfjlFv',
    rows: ({ visits }) => visits,
  },
  WdsqAdd: {
    at: company,
    query: { strId: '', strLcmc: '费用报销' },
    fill: () => type('报销金额', '88'),
    save: 'AddWdsqFv',
    rows: ({ applications }) => applications,
    asks: true,
  },
  YjAdd: {
    at: company,
    async fill() {
      await tap('接收类型')
      await tap('职务')
      await tap('收件人')
      await tap('总经理')
      await tap('确定')
      // The "&" here and the "<" in the next text are what the test later stores as "&amp;" and
      // "&lt;", so the form has to know its mail again in that spelling.
      await type('主题', '报价 & 户型')
      await type('邮件内容', '首付<30万')
    },
    save: 'AddQyxxFv',
    rows: ({ mails }) => mails,
    asks: true,
  },
  SignAdd: {
    at: '/packageD/pages/Qdxx',
    query: here,
    fill: () => see('拜访客户'),
    save: 'AddYgQdjlFv_V2',
    rows: ({ signIns }) => signIns,
    asks: true,
  },
  YjHf: {
    at: company,
    query: { strbmbh: '4', strYgbh: '102', strBt: '看房', strygxm: '李建华', strblz1: '1' },
    fill: () => type('回复内容', '首付<30万'),
    save: 'AddQyxxFv',
    rows: ({ mails }) => mails,
  },
  GzrzZs: {
    at: company,
    query: { strGzqid: '1' },
    fill: () => type('理由', '值得一看'),
    save: 'ModifyGzqFv',
    rows: ({ posts }) => posts,
  },
  GzrzsPlxxs: {
    at: company,
    query: { strGzqid: '1' },
    fill: () => type('评语内容', '一起加油'),
    save: 'ModifyGzqFv',
    // The array is new on each call, but the comments in it are the same objects, so the
    // comparison in `open` still holds.
    rows: ({ posts }) => posts.flatMap(({ comments }) => comments),
  },
  ZnjlGzrzAdd: {
    at: '/packageC/pages/Znbd',
    query: record,
    fill: () => type('内容', '钥匙已取'),
    save: 'ModifyGzqFv_V1',
    rows: ({ posts }) => posts,
  },
  GzrzAdd: {
    at: company,
    async fill() {
      await tap('添加图片')
      await choose(photo())
      // The picture is read after `choose`; only its button shows that the form has it.
      await page().findByRole('button', { name: '图片1' })
    },
    save: 'ModifyGzqFv',
    rows: ({ posts }) => posts,
    asks: true,
  },
}

async function open(name: string) {
  const { as, at, query, ...form } = forms[name]!
  const app = await openApp({
    as,
    above: '/pages/my/my',
    at: `${at}/${name}/${name}`,
    query,
    // In here `company` is the demo company's data, not the path of that name above. The fourth
    // post gets the id that the queries with `strGzqid: '1'` ask for, and WdsqAdd gets the id of
    // the application type named in its query. Both must be set before the page opens.
    prepare({ companies: [company] }) {
      company.posts[3]!.id = '1'
      if (name === 'WdsqAdd')
        query!.strId = company.applicationTypes.find(({ lcmc }) => lcmc === query!.strLcmc)!.id
    },
  })
  await form.fill?.()
  // A copy, since `rows` may return the live array, which grows with the save. Without it the new
  // row would count as an old one and `stored` would stay empty.
  const before = [...form.rows(app.company)]
  return { ...app, ...form, stored: () => form.rows(app.company).filter(row => !before.includes(row)) }
}

// Picking a photo needs an object URL; a fixed one makes the tests independent of what their DOM
// offers.
beforeEach(() => {
  URL.createObjectURL = vi.fn(() => 'blob:1')
  URL.revokeObjectURL = vi.fn()
})

const isLost = /^(网络请求失败，请重试|新增失败)$/

// Pairs every form with both failures: after `loseAnswer` the row is stored and only the reply is
// missing, after `drop` nothing was stored.
test.each(
  Object.keys(forms).flatMap(name => (['loseAnswer', 'drop'] as const).map(how => [name, how] as const)),
)('what %s adds is there once after a lost connection (%s)', async (name, how) => {
  const app = await open(name)
  app.demo.interrupt(app.save, { [how]: true })
  await tap('提交')
  await see(isLost)
  // So the service may list what was left empty, and what HTML has signs for.
  for (const row of app.stored() as Record<string, unknown>[])
    for (const [field, value] of Object.entries(row))
      if (typeof value === 'string') row[field] = value.replace('&', '&amp;').replace('<', '&lt;') || '暂无'
  // The loop changed the rows in place, so `stored` still counts them, while the form now has to
  // recognise the altered texts.
  await tap('提交')
  // Only a row that was found raises the question. After `drop` there is none, so even these forms
  // save again without asking.
  if (app.asks && how === 'loseAnswer') {
    await see('上次提交没有收到回复，21:00保存的一条看来就是它。是否再新增一条?')
    await tap('不新增')
  }
  await expect.poll(() => opened()[0], { timeout: 9000 }).not.toBe(name)
  // After `loseAnswer` this is the row of the first save, after `drop` that of the second.
  expect(app.stored()).toHaveLength(1)
})

/** Sends a form whose save was stored without an answer, so that the next "提交" asks. */
async function loseAnswer(name: string) {
  const app = await open(name)
  app.demo.interrupt(app.save, { loseAnswer: true })
  await tap('提交')
  await see(isLost)
  return app
}

test('whoever closes the question is back in the form, and what was found once is not found again', async () => {
  const { demo, asked, save, stored } = await loseAnswer('WdsqAdd')
  await pass(2000)
  await tap('提交')
  await see(/看来就是它/)
  expect(page().queryByText(/数据提交中/)).toBeNull()
  // Going back answers neither yes nor no. The form must stay open, send nothing and show no
  // outcome, and it still has to remember the lost save, since the next "提交" asks again.
  userGoesBack()
  await see('提交')
  await pass(2000)
  expect(page().queryByRole('status')).toBeNull()
  expect([opened()[0], asked(save).length]).toEqual(['WdsqAdd', 1])

  demo.interrupt(save, { drop: true })
  await tap('提交')
  await tap('再新增一条')
  await see(isLost)
  // No question this time: "再新增一条" marked the first row as a different entry, and the dropped save
  // left no other. So the form saves at once, which makes two rows: the one without an answer and
  // this one.
  await tap('提交')
  await see('新增费用报销成功')
  expect(stored()).toHaveLength(2)
})

test('whoever has left the form can’t say what was stored: nothing more is sent', async () => {
  const { demo, asked, save } = await loseAnswer('GzrzAdd')
  // Holds up the search for the lost entry, so that the user can leave while it is still running.
  demo.interrupt('getGzqListXxFv', { delay: 500 })
  await tap('提交')
  userGoesBack()
  await tap('确定')
  await pass(3000)
  // The one save is the first, unanswered one. Neither a second save nor the image request may
  // follow once the page is gone.
  expect([opened()[0], asked(save).length, asked('AddImageForAndroidFv').length]).toEqual(['my', 1, 0])
})

test('the same task entered twice is stored twice, although the second one got lost', async () => {
  const { demo, save, stored, fill } = await open('ZnjlRwxxAdd')
  await tap('提交')
  await expect.poll(() => opened()[0]).toBe('my')
  // A new page of the same component shares the ids added earlier. The search after the dropped
  // save therefore passes over the first task, although its text is equal, and the second one is
  // sent again.
  openPage('/packageC/pages/Znbd/ZnjlRwxxAdd/ZnjlRwxxAdd', record)
  await fill!()
  demo.interrupt(save, { drop: true })
  await tap('提交')
  await see(isLost)
  await tap('提交')
  await expect.poll(() => opened()[0]).toBe('my')
  expect(stored()).toHaveLength(2)
})

test.each(['drop', 'loseAnswer'] as const)(
  'a plan is known among those of its customer, and else among all that were entered that day (%s)',
  async how => {
    for (const query of [customer, {}]) {
      // `open` reads the query from the shared table, so it is replaced there before each opening.
      forms.RcjhAdd!.query = query
      const { company, demo, save, stored } = await open('RcjhAdd')
      const same = {
        ...company.plans[0]!,
        ...customer,
        nr: '复看',
        kssj: `${day()}T08:00:00`,
        djrbh: '101',
        djrbh2: '101',
      }
      // Equal in text but for another customer and with another entry time: it must not be taken
      // for the lost plan.
      company.plans.push({ ...same, id: 'other', bdlb: '6', bdbh: '202', djsj: at(-9, '09:00') })
      for (let i = 0; i < 12; i++)
        company.plans.push({ ...same, id: `${i}`, nr: '带看', djsj: at(0, '09:00') })
      // The plans pushed above came after the snapshot in `open`, so this is already 1 + 12 = 13,
      // and 14 are expected at the end.
      const before = stored().length
      demo.interrupt(save, { [how]: true })
      await tap('提交')
      await see(isLost)
      await tap('提交')
      await see('新增日程成功')
      expect(stored()).toHaveLength(before + 1)
    }
  },
)
