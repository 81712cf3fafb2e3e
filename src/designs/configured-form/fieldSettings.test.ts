/*
 * Checks how a company's field settings become the rows, places and controls of a form, for new
 * and for stored records. All tests but one go through `startForm` and look at its `blocks` and
 * `places`; two of them pass a finished row on to `controlOf`, and one table calls `storedValue`
 * alone. The position of a list in the settings matters: the first is the main block, a later one
 * is supplementary.
 */
import { expect, test } from 'vitest'
import { type FieldSettings, startForm, type StoredRecord } from './fieldSettings'
import type { FormRow } from './formRows'
import { controlOf } from './inputKinds'
import { storedValue } from './storedValue'

/**
 * Only the district carries defaults, for the province and city above it. `moreProvince` is laid
 * out for a supplementary block, so records know it as `jg`.
 */
const district = { zdmc: 'qx', txfs: '区县', strDefaultSf: '浙江省', strDefaultCs: '杭州市' }
const province = { zdmc: 'sf', txfs: '省份' }
const moreProvince = { zdmc: '籍贯', zdbs: 'jg', txfs: '省份' }

// An empty record differs from none: with `{}` the district reads as a stored '', and 浙江省 comes in
// only because no province field is offered. In the last case `jg` is absent and reads as '',
// which must not overwrite the 江苏省 that the first block put into `strSf`.
test.each<[string, FieldSettings[][], StoredRecord | undefined, string]>([
  ['a new record starts with the default', [[province, district]], undefined, '浙江省'],
  ['a stored value wins over the default', [[province, district]], { sf: '江苏省' }, '江苏省'],
  ['a stored empty one stays empty', [[province, district]], { sf: '' }, ''],
  ['without a field of its own the default helps to choose', [[district]], {}, '浙江省'],
  [
    'an empty value further down takes nothing away',
    [[province], [moreProvince]],
    { sf: '江苏省' },
    '江苏省',
  ],
])('province: %s', (_, settings, record, strSf) =>
  expect(startForm(settings, { record }).places.strSf).toBe(strSf),
)

// Zero is the edge: 数字 with '0' gives '0', while 文本 passes over the same number and ends with ''.
// A `valuestr` of '0' is a non-empty string and so counts.
test.each([
  [{ txfs: '数字', valuefloatint: '0', valuestr: '' }, '0'],
  [{ txfs: '文本', valuefloatint: '0' }, ''],
  [{ txfs: '文本', valuefloatint: '0', valuestr: '0' }, '0'],
  [{ txfs: '日期', valuedate: '2024-03-05T08:09:10', valuefloatint: '0' }, '2024-03-05'],
  [{ txfs: '客户选择', gldxnr: '李建国', valuefloatint: '201', valuestr: '旧名' }, '李建国'],
  [{ txfs: '大文本', valuetext: '一\r\n二', valuedate: '2024-03-05T00:00:00' }, '一\r\n二'],
])('%o holds "%s"', (field, value) => expect(storedValue(field)).toBe(value))

test('stored values are read as the form shows them', () => {
  const settings = [
    { zdmc: 'a', txfs: '日期' },
    { zdmc: 'b', txfs: '房源', sfqt: '1' },
    { zdmc: 'c', txfs: '文本' },
    { zdmc: 'd', txfs: '数字', mrz: '5' },
    { zdmc: 'e', txfs: '客户选择', sfqt: '0' },
  ]
  // `d` has no value in the record, so it reads as '' and its default 5 stays out. The words for a
  // missing link empty `b`, after trimming, and `e`, which is a link by its kind despite `sfqt`
  // '0'.
  const record = { a: '2024/3/4 0:00:00', b: ' 对象已删除 ', c: '对象已删除', d: undefined, e: '编号为空' }
  const [rows] = startForm([settings], { record }).blocks
  expect(rows!.map(row => row.khvalue)).toEqual(['2024-03-04', '', '对象已删除', '', ''])
})

test('what the service says in the place of a setting is none; a record keeps its words', () => {
  const none = { btxts: '暂无', dw: '暂无', mrz: '暂无' }
  const settings = [
    { zdmc: 'a', xmmc: '面积', ...none },
    { zdmc: 'b', value: '暂无', ...none },
  ]
  const [[area, stored]] = startForm([settings]).blocks as [[FormRow, FormRow]]
  expect(area).toMatchObject({ btxts: '面积', dw: '', khvalue: '' })
  expect(stored.khvalue).toBe('暂无')
})

test('settings may bring what the record holds, and the ids of its links', () => {
  const settings = [
    { zdmc: 'a', txfs: '数字', mrz: '5', value: '0' },
    { zdmc: 'b', txfs: '房源', sfqt: '1', value: '翠湖花园', valuefloatint: '7' },
    { zdmc: 'c', txfs: '省份', value: '江苏省' },
    { ...district, value: '' },
    { zdmc: 'd', txfs: '数字', mrz: '5' },
  ]
  // Each field is new or stored by its own `value` here. The stored '' of the district keeps its
  // default province from replacing 江苏省, but no city field is offered, so 杭州市 is still taken.
  const { blocks, places } = startForm([settings])
  expect(blocks[0]!.map(row => row.khvalue)).toEqual(['0', '翠湖花园', '江苏省', '', '5'])
  expect(blocks[0]![1]!.valuefloatint).toBe('7')
  expect(places).toMatchObject({ strSf: '江苏省', strCs: '杭州市' })
})

// The comma at the end of 'a,b,' must go before splitting, or a third, empty option would appear.
test.each<[string, Partial<FieldSettings>, object]>([
  [
    'options are chosen',
    { txfs: '数字', xzcs: '1', selectxx: 'a,b,' },
    { by: 'options', options: ['a', 'b'] },
  ],
  ['several of a text', { txfs: '文本', xzcs: '1', selectxx: 'a', kdl: 'width_check_k' }, { several: true }],
  [
    'but not of a number',
    { txfs: '数字', xzcs: '1', selectxx: 'a', kdl: 'width_check_k' },
    { several: false },
  ],
  ['without options it is typed', { txfs: '文本', xzcs: '1' }, { by: 'line' }],
  ['a range without bounds is typed', { txfs: '区间选择' }, { by: 'line' }],
  [
    'another form is a linked record',
    { txfs: '房源', sfqt: '1', nbdid: '3' },
    { by: 'picker', prompt: '点击选择信息' },
  ],
  ['without a form there is nothing to link to', { txfs: '房源', sfqt: '1' }, { by: 'line' }],
  ['anything else is a line', { txfs: '房源' }, { by: 'line' }],
])('%s', (_, settings, control) => {
  const [rows] = startForm([[{ zdmc: 'a', txfs: '', ...settings }]]).blocks
  expect(controlOf(rows![0]!)).toMatchObject(control)
})

test.each([undefined, ''])('a field whose prompt is %o is asked for by its label', btxts => {
  const [row] = startForm([[{ zdmc: 'dh', xmmc: '电话', btxts }]]).blocks[0]!
  expect(row!.btxts).toBe('电话')
})

test('a supplementary field has neither options nor links, and goes by its other name', () => {
  const settings = {
    zdmc: '工作单位',
    zdbs: 'gzdw',
    txfs: '文本',
    xzcs: '1',
    selectxx: 'a',
    sfqt: '1',
    mrz: 'x',
  }
  // The empty first list is needed: it moves the field to index 1, where the supplementary rules
  // apply and `mrz` is ignored.
  const [row] = startForm([[], [settings]]).blocks[1]!
  expect(row).toMatchObject({ xmmc: '工作单位', zdmc: 'gzdw', khvalue: '', sfqt: '' })
  expect(controlOf(row!)).toMatchObject({ by: 'line' })
})
