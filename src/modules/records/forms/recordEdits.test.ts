/*
 * Plays through the two pages that change a stored record, in the running app and against demo
 * data that the tests can also read. `openEdit` puts a page above its list; a test then types and
 * taps as a user would. Results are checked on the screen, in the requests that `asked` returns
 * and in the company's records after a save.
 */
import { expect, test } from 'vitest'
import { userGoesBack } from '@/framework/pages'
import { openApp, opened, page, pass, see, tap, type } from '@/testing/app'

const folder = '/packageC/pages/Znbd'

type Opening = NonNullable<Parameters<typeof openApp>[0]>
/**
 * `query` is merged into the defaults, while any other option, such as `above`, replaces its
 * default entirely.
 */
const openEdit = (name: 'ZnjlUpdate' | 'ZnjlBfUpdate', { query, ...opening }: Opening = {}) =>
  openApp({
    at: `${folder}/${name}/${name}`,
    query: { strBdmc: '房源', strBdid: 31, strJlid: 301, ...query },
    above: `${folder}/ZnjlSuList/ZnjlSuList?mkmc=房源&bdid=31&strBdbh=1`,
    ...opening,
  })

test('a save leaves what was not touched exactly as it was', async () => {
  const { company, asked } = await openEdit('ZnjlUpdate')
  const record = company.records[0]!
  const before = { ...record.values }
  await see('(富文本,请去PC端修改内容)')
  await type('地址', '')
  await tap('提交')
  await see('修改成功')
  expect(record.values).toEqual({ ...before, 地址: '' })
  const [sent] = asked('UpdateZnjlFv_V1')
  // All values are joined because the field must not turn up under any key of the request.
  expect(Object.values(sent!).join()).not.toContain('房源介绍')
  await expect.poll(() => asked('GetznjllistFv_V1')).toHaveLength(2)
})

test('the record shows the change, and the list that it was opened from keeps its place', async () => {
  const { asked } = await openEdit('ZnjlUpdate', {
    above: [
      `${folder}/ZnjlList/ZnjlList?mkmc=房源&bdid=31`,
      `${folder}/ZnjlDetail/ZnjlDetail?strJlid=301&strBdid=31&strBdmc=房源`,
    ],
  })
  await type('产权证号', '新证2026')
  await tap('提交')
  await see('新证2026')
  await pass(500)
  userGoesBack()
  await see(/翠湖花园/)
  // The one request is from the opening; a second would mean that the list was loaded anew.
  expect(asked('GetznjllistFv_V6')).toHaveLength(1)
})

test('a link to a deleted record is empty, and then not sent; the search leaves the record itself out', async () => {
  const { company, asked } = await openEdit('ZnjlUpdate', { query: { strJlid: 303 } })
  await see('所属项目')
  expect(company.records[2]!.values['所属项目']).toBe('对象已删除')
  await tap('查 重')
  expect(opened()).toMatchObject(['ZnjlSelect', { strBdbh: '303' }])
  await see('暂无重复数据')
  await tap('返回')
  await see('所属项目')
  await tap('提交')
  await see('修改成功')
  expect(asked('UpdateZnjlFv_V1')[0]!.strMparameter3).not.toContain('所属项目')
})

test('the building of the former estate does not come back when places are typed', async () => {
  await openEdit('ZnjlUpdate')
  // This copies the chosen 6幢 into the typed places. Back at the pickers, another estate empties
  // the row but not that copy, so the third switch has to overwrite it with the row's empty value.
  await tap('手动输入')
  await page().findByDisplayValue('6幢')
  await tap('手动输入')
  for (const words of ['小区名称', '滨江区', '长河', '江南春晓', '确定']) await tap(words)
  await see('江南春晓')
  await tap('手动输入')
  expect(await page().findByPlaceholderText('请输入栋座')).toHaveProperty('value', '')
})

test('two quick taps save once, and a refused save can be corrected', async () => {
  const { demo, company, asked } = await openEdit('ZnjlUpdate')
  await type('产权证号', company.records[1]!.values['产权证号']!)
  // The delay keeps the first request open while the second tap arrives. The number typed above
  // belongs to another record, so the next attempt meets the refusal for duplicates.
  demo.interrupt('UpdateZnjlFv_V1', { refuse: { code: '0003', message: '系统繁忙' }, delay: 100 })
  await Promise.all([tap('提交'), tap('提交')])
  await see('系统繁忙')
  expect(asked('UpdateZnjlFv_V1')).toHaveLength(1)
  await tap('提交')
  await see(/产权证号“.*”已存在/)
  await type('产权证号', '新证')
  await tap('提交')
  await see('修改成功')
})

test('who may change a part sees all fields, and changes only these', async () => {
  const { company, asked } = await openEdit('ZnjlBfUpdate', { as: '王敏', query: { strJlid: 302 } })
  const record = company.records[1]!
  const before = { ...record.values }
  // 王敏 is the first employee; were the record under her own id, the test would not show the
  // limited right.
  expect(record.djrbh).not.toBe(company.employees[0]!.id)
  await see('小区名称')
  // The estate would bring its address, which may be changed.
  expect(page().getByLabelText('小区名称').matches(':disabled')).toBe(true)
  expect(page().getByLabelText('手动输入').matches(':disabled')).toBe(true)
  await type('车位数', '0')
  await tap('提交')
  await see('修改成功')
  // "0" has to be stored as a value and not be taken for an empty field.
  expect(record.values).toEqual({ ...before, 车位数: '0' })
  expect(asked('UpdateBfZnjlFv')[0]!.strMpdata0).toContain('0')
})

test('without the stored record there is nothing to send', async () => {
  await openEdit('ZnjlBfUpdate', { prepare: demo => demo.interrupt('GetZnjlZdByIdFv_V1', { drop: true }) })
  await see('网络请求失败，请重试')
  // A form without the stored values must not offer to save; 重试 reads them again.
  expect(page().queryByText('提交')).toBeNull()
  await tap('重试')
  await see('提交')
})
