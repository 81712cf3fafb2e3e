/*
 * Tests the form of a new customer, from entry through saving to the detail that opens afterwards,
 * and one later edit. The form lies above the customer list, which shows whether going back asks
 * first and whether the list is up to date. fillRequired enters the three fields that a save
 * needs, and `saves` tells how many save requests went out. Interruptions in the demo service
 * stand for refusals, slow or lost replies and fields that come late.
 */
import { expect, test, vi } from 'vitest'
import { openPage, userGoesBack } from '@/framework/pages'
import { gone, openApp, page, pass, see, tap, type, visibleText } from '@/testing/app'
import { field } from '../../../demo/formFields'

type Opened = Awaited<ReturnType<typeof openApp>>
type Prepare = (demo: Opened['demo']) => void

const openForm = (prepare?: Prepare) =>
  openApp({ at: '/pages/Khxx/KhAdd/KhAdd', above: '/pages/Khxx/KhxxList/KhxxList', prepare })

/**
 * Waits for a label of the form after the last tap, so that the next step doesn't start while a
 * picker or another page is still open.
 */
async function choose(row: string, ...taps: (string | RegExp)[]) {
  for (const words of [row, ...taps]) await tap(words)
  await see('上级客户编号')
}

async function fillRequired(phone = '13712345678') {
  await type('客户名称', '赵一鸣')
  await type('电话', phone)
  await choose('业务类别', '买新房')
}

const saves = ({ asked }: Opened) => asked('AddKhxxFv_V1')

test('a customer with every kind of field is stored as entered, and an edit changes what was edited', async () => {
  const { company } = await openForm()
  await choose('意向房源', '翠湖花园 6幢 1202 四室两厅 143.2㎡ 296万元')
  await fillRequired()
  // The choice is stored as the code "1", unlike most options here, which are stored as their
  // text.
  await choose('公私客', '公客')
  await choose('上级客户编号', '李建国')
  // The introducer is kept twice, as name in `jsr` and as id in `jsrid`; the parent customer only
  // as id.
  await choose('介绍人', '张志远')
  await type('身份证号', '33010119800101001X')
  await type('家庭人口', '3')
  await type('心理价位', '285.5')
  await type('建档日期', '2026-03-04')
  await type('需求描述', '近地铁\n带车位')
  await type('备注', '<b>周末</b>看房')
  await type('工作单位', '城西医院')
  await choose('首付比例', '50')
  await choose('需求面积', '80', '120', '确定')
  // Tapped in the order 三室, 一室 but stored as "一室;三室": the result does not follow the order of the
  // taps.
  await choose('需求户型多选', '三室', '一室', '确定')
  await choose('关注因素', '学区', '地铁', '确定')
  await choose('本地房产', '有')
  // Choosing the estate fills district, area and name together, and the address 长河路58号 as well,
  // which is not typed anywhere here.
  await choose('现住小区', '滨江区', '长河', '江南春晓', '确定')
  await choose('栋座', '2幢')
  await choose('单元', '1单元')
  await choose('房号', '301')
  // These two rows store a semicolon after the last name too, "西湖区;滨江区;", unlike the multiple
  // choices above.
  await choose('意向区县', '西湖区', '滨江区', '确定')
  await choose('意向片区', '翠苑', '确定')
  await choose('服务部门', '翠苑店')
  await choose('服务员工', '李建华')
  await tap('提交')
  await see('新增客户成功')
  await pass(1500)
  await see('客户详情')

  // A new customer is put at the head of the company's list.
  const customer = company.customers[0]!
  const parent = company.customers.find(({ khmc }) => khmc === '李建国')!
  const introducer = company.customers.find(({ khmc }) => khmc === '张志远')!
  const entered = {
    khmc: '赵一鸣',
    dh: '13712345678',
    gk: '1',
    ywlb: '买新房',
    sjkhbh: parent.id,
    jsr: '张志远',
    jsrid: introducer.id,
    yxfy: '翠湖花园 6幢 1202',
    yxfyid: company.records[0]!.id,
    身份证号: '33010119800101001X',
    jtrk: '3',
    售价: '285.5',
    sfbl: '50',
    clrq: '2026-03-04',
    xqmj: '80~120',
    xqhx: '一室;三室',
    gzys: '学区;地铁',
    bdfc: '有',
    sfscgf: '是',
    dj: 'B',
    sf: '浙江省',
    cs: '杭州市',
    qx: '滨江区',
    pq: '长河',
    xqmc: '江南春晓',
    地址: '长河路58号',
    dzmc: '2幢',
    dymc: '1单元',
    fh: '301',
    yxqx: '西湖区;滨江区;',
    yxpq: '翠苑;',
    fwbm: '翠苑店',
    fwyg: '李建华',
    xqms: '近地铁\n带车位',
    bz: '<b>周末</b>看房',
    gzdw: '城西医院',
    gzcs: '杭州市',
  }
  expect(customer).toMatchObject(entered)

  openPage('/pages/Khxx/KhUpdate/KhUpdate', { strKyid: customer.id })
  // Only the parent's id is stored, yet the edit form shows its number, so it has to be looked up.
  // Seeing it also tells that the form has loaded.
  await see(parent.khbh)
  await type('微信号', 'yiming')
  await type('家庭人口', '')
  // A room belongs to its unit: changing the unit to 2单元 must empty the room 301. The other
  // entries have to survive the edit unchanged.
  await choose('单元', '2单元')
  await tap('提交')
  await see('修改客户成功')
  expect(customer).toMatchObject({ ...entered, wxh: 'yiming', jtrk: '', dymc: '2单元', fh: '' })
})

test('a missing field is named and brought into view, and nothing is sent', async () => {
  const app = await openForm()
  const scrolled = vi.spyOn(Element.prototype, 'scrollIntoView')
  await type('客户名称', '赵一鸣')
  await tap('提交')
  await see('请输入电话')
  // The element last scrolled to must be the label of the missing field, not that of another one.
  expect(scrolled.mock.contexts.at(-1)).toHaveProperty('textContent', '电话')
  expect(saves(app)).toEqual([])
})

test('quick taps send once; a refused save can be corrected at once', async () => {
  const app = await openForm()
  await fillRequired()
  // The delay leaves time for the second tap while the save is under way; the refusal then has to
  // free the form at once, since a reply did come.
  app.demo.interrupt('AddKhxxFv_V1', { refuse: { code: '0003', message: '客户名称不合规' }, delay: 200 })
  await Promise.all([tap('提交'), tap('提交')])
  await see('客户名称不合规')
  expect(saves(app)).toHaveLength(1)
  await type('客户名称', '赵二鸣')
  await tap('提交')
  await see('新增客户成功')
  expect(app.company.customers[0]).toMatchObject({ khmc: '赵二鸣', dh: '13712345678' })
  await pass(1500)
  await see('客户详情')
  // Below lies the form, which has nothing to lose any more, and the list with the new customer.
  userGoesBack()
  await see('新建客户')
  userGoesBack()
  await see('赵二鸣')
})

test.each([
  ['an option', () => choose('业务类别', '买新房')],
  ['the parent customer', () => choose('上级客户编号', /李建国/)],
])('whoever has only chosen %s is asked too before it is lost', async (_, chooseOne) => {
  await openForm()
  await chooseOne()
  await see('新建客户')
  // A choice alone, without any typing, must count as content that can be lost.
  userGoesBack()
  await see('内容还没有提交，是否离开?')
})

test('a success that the service has no words for is told all the same', async () => {
  const { demo } = await openForm()
  await fillRequired()
  // The reply has code and value but no message, so the form needs a text of its own.
  demo.interrupt('AddKhxxFv_V1', { body: JSON.stringify({ returnModel: { code: '1000', value: '201' } }) })
  await tap('提交')
  await see('操作成功')
})

test('whoever goes back while the success is told has nothing to lose', async () => {
  await openForm()
  await fillRequired()
  await tap('提交')
  await see('新增客户成功')
  // The customer is stored by now, so leaving before the detail opens must not bring up the
  // question, and the list shows the new name.
  userGoesBack()
  await see('赵一鸣')
})

test('a second customer begun in the form of the first is not lost by a slip', async () => {
  await openForm()
  await fillRequired()
  await tap('提交')
  await see('新增客户成功')
  await pass(1500)
  await see('客户详情')
  userGoesBack()
  // Typing after the save makes the form unsaved again, although it still lies there from the
  // first customer.
  await type('客户名称', '赵二鸣')
  userGoesBack()
  await see('内容还没有提交，是否离开?')
})

test('after a save without a reply the user learns why the next one has to wait', async () => {
  const app = await openForm()
  await fillRequired()
  app.demo.interrupt('AddKhxxFv_V1', { drop: true })
  await tap('提交')
  await see('新增客源失败')
  // A lost reply leaves open whether the customer was stored. Ten seconds later the form still
  // refuses to send, and only after another 180 seconds does it accept a new save.
  await pass(10_000)
  await tap('提交')
  await see(/没有收到结果/)
  expect(saves(app)).toHaveLength(1)
  await pass(180_000)
  await tap('提交')
  await see('新增客户成功')
})

test('the list below shows a customer that was stored although no reply came', async () => {
  const { demo, company } = await openForm()
  await fillRequired()
  demo.interrupt('AddKhxxFv_V1', { drop: true })
  await tap('提交')
  await see('新增客源失败')
  // Plays the part of the save that was stored: the changed name can appear in the list only if
  // the list is loaded again on the way back.
  company.customers[0]!.khmc = '赵一鸣'
  await pass(1500)
  userGoesBack()
  await tap('确定')
  await see('赵一鸣')
})

test('a customer that never left the phone can be submitted as soon as the connection is back', async () => {
  const app = await openForm()
  await fillRequired()
  // With the phone reported as offline the request can't have reached the service, so no waiting
  // time applies, unlike after a reply that was lost while online.
  const offline = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  app.demo.interrupt('AddKhxxFv_V1', { drop: true })
  await tap('提交')
  await see('新增客源失败')
  offline.mockRestore()
  await tap('提交')
  await see('新增客户成功')
})

test('a known phone leads to its customer, if the user may see it', async () => {
  const { company } = await openForm()
  const [known] = company.customers
  await fillRequired(known!.dh)
  await tap('提交')
  const notice = await page().findByRole('alert')
  // The phone stands out as an element of its own, while the notice as a whole still reads as one
  // sentence.
  expect(notice.querySelector('em')!.textContent).toBe(known!.dh)
  expect(notice.textContent).toContain(`电话${known!.dh}已存在，对应客户编号${known!.khbh}`)
  await tap(/已存在/)
  await see('客户详情')
  // The notice is still there after the visit to the customer and goes only when it is closed.
  userGoesBack()
  await tap('关闭')
  await gone(/已存在/)
})

test('the message about a duplicate is text, and another person’s customer stays closed', async () => {
  const { demo } = await openForm()
  await fillRequired()
  // The message holds markup that must appear as plain characters. The last part of `value`,
  // "False", says that the user may not open this customer.
  demo.interrupt('AddKhxxFv_V1', {
    body: JSON.stringify({
      returnModel: { code: '0002', message: '<img src=x>王先生已存在', value: '7;王先生;False' },
    }),
  })
  await tap('提交')
  await tap(/<img src=x>/)
  await see('暂无查看权限!')
})

test('"查 重" shows the customers with the same address, and changes nothing', async () => {
  const { company } = await openForm()
  const { khmc, qx, pq, xqmc } = company.customers[0]!
  await choose('现住小区', qx!, pq!, xqmc!, '确定')
  await tap('查 重')
  await see(/判重条件/)
  await tap(new RegExp(khmc))
  await see(xqmc!)
})

test('fields that no longer fit are named before anything is sent', async () => {
  const app = await openForm(({ companies }) => {
    // 50 more fields are too many for one save; the last two are left over and named. Nothing is
    // sent until the user agrees to go on without them.
    for (let i = 1; i <= 50; i++)
      companies[0].customerForm.main.push(field(`附加${i}`, `fj${i}`, '文本', { mrz: '值' }))
  })
  await fillRequired()
  await tap('提交')
  await see(/附加49、附加50.*继续/)
  expect(saves(app)).toEqual([])
  await tap('确定')
  await see('新增客户成功')
  expect(app.company.customers[0]).toMatchObject({ fj1: '值' })
})

test('the form shows before its fields have come, and nothing is submitted before they are seen', async () => {
  // Holds back the supplementary block alone, so the main block can already be used.
  const { asked } = await openForm(demo => demo.interrupt('GetKhxxBcxxszFv', { delay: 300 }))
  await choose('公私客', '公客')
  await tap('提交')
  await see('客户名称')
  // The first tap must not complain about a field while the form is incomplete; the same tap does
  // so once the fields are there.
  expect(visibleText()).not.toContain('请输入客户名称')
  await tap('提交')
  await see('请输入客户名称')
  // Tapping 提交 while the block is on its way must not ask for it a second time.
  expect(asked('GetKhxxBcxxszFv')).toHaveLength(1)
})

test.each(['0001', '0002'])(
  'a block that the company has not set up (%s) is empty, the other works',
  async code => {
    // Here these codes mean a block without fields, and saving stays possible; the contact form,
    // by contrast, accepts "1000" alone.
    const { company } = await openForm(demo => demo.interrupt('GetKhxxBcxxszFv', { refuse: { code } }))
    await fillRequired()
    await tap('提交')
    await see('新增客户成功')
    expect(company.customers[0]!.khmc).toBe('赵一鸣')
  },
)
