/*
 * Fills in the form for a new record and follows it to the page that a save leads to, against the
 * demo service. Its fields hang together: an estate brings its address and district and clears
 * what belonged to a former one, and a chosen record brings its places along. Later cases delay,
 * drop or refuse requests and check what is sent, what is held back and what the user is told.
 * pass lets time go by where a message, a late reply or a waiting period has to run out.
 */
import { expect, test } from 'vitest'
import { userGoesBack } from '@/framework/pages'
import { gone, openApp, opened, page, pass, see, tap, type, visibleText } from '@/testing/app'
import { field } from '../../../../demo/formFields'

const folder = '/packageC/pages/Znbd'
const at = `${folder}/ZnjlAdd/ZnjlAdd`

type Opening = NonNullable<Parameters<typeof openApp>[0]>
/**
 * The opening is spread last, so a case's own query replaces the default one as a whole and has to
 * name the form again.
 */
const openForm = (opening: Opening = {}) =>
  openApp({ at, query: { strBdmc: '房源', strBdid: 31 }, ...opening })

/**
 * 归属人 is a label of the form, so seeing it again tells that the picker has closed and the next tap
 * reaches the form.
 */
async function choose(row: string, ...taps: string[]) {
  for (const words of [row, ...taps]) await tap(words)
  await see('归属人')
}

const chooseEstate = () => choose('小区名称', '滨江区', '长河', '江南春晓', '确定')

test('a new record has a number, an owner and typed places, and leads to its own page', async () => {
  const { company, asked } = await openForm()
  const count = company.records.length
  await tap('手动输入')
  await type('栋座', '东楼')
  await chooseEstate()
  await type('房号', '顶层')
  await tap('查 重')
  // Names and values are joined in the same order with ,@, after every one, so the third name, 房号,
  // goes with the third value, 顶层.
  expect(opened()).toMatchObject([
    'ZnjlSelect',
    { strGjzlx: '小区名称,@,栋座,@,房号,@,', strGjz: '江南春晓,@,东楼,@,顶层,@,', strSfcc: '1' },
  ])
  await see('暂无重复数据')
  userGoesBack()
  await see('归属人')

  // Numbers follow the count of flats, filled up to six digits: with 4 flats the form opens with
  // FY000005 and a refresh gives FY000006.
  const flats = company.records.filter(({ bdid }) => bdid === '31').length
  const [first, second] = [1, 2].map(more => `FY${String(flats + more).padStart(6, '0')}`)
  await page().findByDisplayValue(first!)
  await tap('刷新')
  await page().findByDisplayValue(second!)
  await tap('刷新')
  // The service knows the field by the number that it began with.
  await expect.poll(() => asked('GetZnjlBhFv').map(({ strBhzdmc }) => strBhzdmc)).toEqual([first, first])

  await choose('归属人', '文新店', '赵倩', '确定')
  // Opening the picker again and cancelling must leave the first choice in place, which is the
  // owner stored below.
  await tap('归属人')
  await tap('江南店')
  await tap('取消')
  await tap('提交')
  await see('新增房源成功')
  expect(company.records).toHaveLength(count + 1)
  // The newest record stands first in the company's list; other cases rely on this too.
  const [record] = company.records
  expect(record).toMatchObject({
    bdid: '31',
    bdlb: '',
    bdbh: '',
    djrbh: company.employees.find(({ ygxm }) => ygxm === '赵倩')!.id,
    title: '江南春晓 东楼 顶层',
    values: { 房源编号: second, 地址: '长河路58号', 区县: '滨江区', 独家委托: '否', 房源状态: '在售' },
  })
  // The form gives way to the record's page some time after the message of success.
  await pass(1500)
  expect(opened()).toEqual([
    'ZnjlDetail',
    { strJlid: record!.id, strBdid: '31', strBdmc: '房源', sfygj: '1', sfytx: '1' },
  ])
})

test('an estate of the same name in another district takes nothing over from the former one', async () => {
  const { company } = await openForm({
    prepare({ companies: [company] }) {
      const estate = company.estates.find(({ xqmc }) => xqmc === '江南春晓')!
      // The copy keeps the name and differs in district, area and address, so a comparison by name
      // alone would take both for the same estate.
      company.estates.push({ ...estate, qx: '西湖区', pq: '古荡', dz: '古荡路1号' })
    },
  })
  await chooseEstate()
  await choose('栋座', '3幢')
  // The same one again changes nothing.
  await chooseEstate()
  await see('3幢')
  await choose('小区名称', '西湖区', '古荡', '江南春晓', '确定')
  // 3幢 was chosen for the former estate and must not be saved with this one.
  await gone('3幢')
  await choose('栋座', '1幢')
  await tap('提交')
  await see('新增房源成功')
  expect(company.records[0]!.values).toMatchObject({
    小区名称: '江南春晓',
    区县: '西湖区',
    地址: '古荡路1号',
    栋座: '1幢',
  })
})

// 手动输入 switches between two values of the field: the typed one starts empty, and the chosen 3幢 is
// back after the second tap.
test('what was chosen for a place and what was typed are kept apart', async () => {
  await openForm()
  await chooseEstate()
  await choose('栋座', '3幢')
  await tap('手动输入')
  const input = await page().findByPlaceholderText('请输入栋座')
  expect(input).toHaveProperty('value', '')
  await tap('手动输入')
  await see('3幢')
})

test('a chosen record brings its places along, and pickers go by them', async () => {
  await openForm({
    query: { strBdmc: '托管合同', strBdid: 33 },
    // The form gets places of its own here, so that the chosen record has something to fill.
    prepare: ({ companies }) =>
      companies[0].recordForms['33']!.fields.push(
        field('小区名称', '小区名称', '小区选择'),
        field('栋座', '栋座', '栋座选择'),
      ),
  })
  await tap('托管房源')
  await tap(/翠湖花园/)
  await see('归属人')
  expect(page().getByLabelText('小区名称').textContent.trim()).toBe('翠湖花园')
  await tap('栋座')
  // The picker for buildings is opened with the estate that came with the record, though nobody
  // chose it by hand.
  expect(opened()).toMatchObject(['DzDyFhSelect', { strXqmc: '翠湖花园' }])
})

test('a value that another record has is stored and only warned of, unless it was changed meanwhile', async () => {
  const { demo, company, asked } = await openForm()
  await type('产权证号', company.records[0]!.values['产权证号']!)
  await see(/产权证号“.*”已有记录/)
  // Lets the first warning go, which the check for 已有记录 further down would otherwise find.
  await pass(1500)

  demo.interrupt('ZnjlZdValueSfcfFv', { delay: 200 })
  await choose('用途', '公寓')
  await see('公寓')
  demo.interrupt('ZnjlZdValueSfcfFv', { drop: true })
  await choose('用途', '别墅')
  // Outlasts the reply held back for 200 ms. It is about 公寓, which has been replaced by then, and
  // must not raise a warning; the lost check of 别墅 stays silent too.
  await pass(300)
  expect(visibleText()).toContain('别墅')
  expect(visibleText()).not.toContain('已有记录')
  expect(
    asked('ZnjlZdValueSfcfFv')
      .map(({ strZdValue }) => strZdValue)
      .slice(1),
  ).toEqual(['公寓', '别墅'])

  // The save decides.
  await chooseEstate()
  // While typing, the duplicate was just a warning; now the service refuses the record until the
  // number is changed.
  await tap('提交')
  await see(/产权证号“.*”已存在/)
  await type('产权证号', '新证')
  await tap('提交')
  await see('新增房源成功')
})

test('after a save without a reply the user learns why the next one has to wait', async () => {
  const { demo, asked } = await openForm()
  await chooseEstate()
  // What is typed at the very moment when a form appears wasn't meant for it.
  await pass(100)
  await type('面积', '89')
  demo.interrupt('AddZnjlFv_V1', { drop: true })
  await tap('提交')
  await see('新增失败')
  await pass(100)
  // Whoever wants the message away doesn't mean the form.
  userGoesBack()
  await see(/还没有提交/)
  await tap('取消')
  // Ten seconds are too short: the next tap sends nothing and says that no result has come, since
  // the lost save may have been stored. After three more minutes the form sends again.
  await pass(10_000)
  await tap('提交')
  await see(/没有收到结果/)
  expect(asked('AddZnjlFv_V1')).toHaveLength(1)
  await pass(180_000)
  await tap('提交')
  await see('新增房源成功')
})

test('a record that belongs to another one leads back to their list, and both pages below load again', async () => {
  const { company, asked } = await openApp({
    above: [
      `${folder}/ZnjlSuList/ZnjlSuList?mkmc=钥匙登记&bdid=35&strBdbh=301`,
      `${folder}/ZnjlSuList/ZnjlSuList?mkmc=钥匙登记&bdid=35&strBdbh=302`,
    ],
    at,
    query: { strBdmc: '钥匙登记', strBdid: 35, strBdbh: 302, strBdlb: 14, Ymly: 'ZnjlSuList' },
  })
  await choose('借用人', '翠苑店', '李建华')
  await tap('提交')
  await see('新增钥匙登记成功')
  await pass(1500)
  await see(/李建华 \|/)
  expect(company.records[0]).toMatchObject({ bdlb: '14', bdbh: '302' })
  await pass(500)
  userGoesBack()
  // The first two loads come from opening the lists. The list of 302 loads again after the save,
  // that of 301 when the user goes back to it.
  await expect
    .poll(() => asked('GetznjllistFv_V1').map(({ strBdbh }) => strBdbh))
    .toEqual(['301', '302', '302', '301'])
})

test('without the settings there is nothing to send; a form without fields can be sent', async () => {
  const { company, asked } = await openForm({
    as: '陈国栋',
    query: { strBdmc: '车位(停用)', strBdid: 34 },
    // Two refusals, one for the opening and one for the tap on 提交, which asks for the settings
    // again instead of sending a form without them.
    prepare: demo =>
      demo.interrupt('GetZnjlLrszFv_V1', { refuse: { code: '0001', message: '设置读取失败' }, times: 2 }),
  })
  await see('设置读取失败')
  await tap('提交')
  await expect.poll(() => page().getAllByText('设置读取失败')).toHaveLength(2)
  expect(asked('AddZnjlFv_V1')).toEqual([])
  await tap('重试')
  await gone('加载中...')
  await tap('提交')
  await see('新增车位(停用)成功')
  expect(company.records[0]!.values).toEqual({})
})

test('whoever taps 提交 before the fields have come sees them first', async () => {
  const { asked } = await openForm({
    prepare(demo) {
      // With no field required, an empty form would pass, so nothing but the missing settings can
      // hold the first tap back.
      for (const one of demo.companies[0].recordForms['31']!.fields) one.sfbt = '0'
      demo.interrupt('GetZnjlLrszFv_V1', { delay: 300 })
    },
  })
  await tap('提交')
  await see('小区名称')
  // Gives a save that was merely postponed the time to show up; the early tap must be dropped.
  await pass(300)
  expect(asked('AddZnjlFv_V1')).toEqual([])
  await tap('提交')
  await see('新增房源成功')
})

test('fields that no longer fit are named before anything is sent', async () => {
  const { asked } = await openForm({
    prepare({ companies }) {
      const { fields } = companies[0].recordForms['31']!
      // A hundred filled fields are more than a save can carry. The message names the last ones
      // and asks whether to go on, and until then nothing is sent.
      for (let i = 1; i <= 100; i++) fields.push(field(`附加${i}`, `附加${i}`, '文本', { mrz: '值' }))
    },
  })
  await chooseEstate()
  await tap('提交')
  await see(/附加99、附加100.*继续/)
  expect(asked('AddZnjlFv_V1')).toEqual([])
})
