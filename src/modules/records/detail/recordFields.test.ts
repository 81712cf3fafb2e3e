/*
 * Checks how shownFields turns stored fields into rows: which stored value becomes the text, how
 * much room it takes, whether it is a phone number, and which field carries the mark that reveals.
 * The function is called directly, without opening the app.
 */
import { expect, test } from 'vitest'
import type { RecordField } from './detail'
import { shownFields } from './recordFields'

/**
 * Public unless a case says otherwise: a field without sfyc would count as confidential, since
 * anything but "0" does.
 */
const field = (zdmc: string, more: Partial<RecordField> = {}): RecordField => ({ zdmc, sfyc: '0', ...more })
const shown = (one: RecordField) => shownFields([one])[0]!

// In the HTML row three tabs shrink to one space, as 3 / 8 is rounded up, and the line breaks with
// the blanks between them become one empty line.
test.each<[string, Partial<RecordField>, string]>([
  ['a text wins over a long text', { valuestr: '短', valuetext: '长' }, '短'],
  ['a date', { txfs: '日期', valuedate: '2024-03-04T10:20:00' }, '2024-03-04'],
  ['nothing but a number', { txfs: '数字', valuefloatint: '0', valuestr: '' }, '0'],
  ['no link', { txfs: '客户选择', valuefloatint: '0' }, ''],
  ['a linked record, not its id', { valuefloatint: '12', valuestr: '1', gldxnr: '翠湖花园' }, '翠湖花园'],
  ['a linked record that has gone', { valuefloatint: '12', gldxnr: '对象已删除' }, ''],
  ['the placeholder', { valuestr: '暂无' }, ''],
  [
    'paragraphs typed as HTML',
    { txfs: '富文本', Sfhtml: '1', valuetext: '一\r\n\t \r\n二\t\t\t三' },
    '一\n\n二 三',
  ],
  ['lines', { txfs: '大文本', valuetext: '一\r\n\r\n二' }, '一\n\n二'],
])('shows %s', (_, stored, value) => expect(shown(field('标签', stored)).value).toBe(value))

// One more character in the value moves the second field from half a line to a whole one. The
// fourth is short enough for half, but sfyyh gives it a line.
test('short fields share a line; numbers for the switchboard and wide inputs have one', () => {
  const sizes = [
    field('五个字标签', { valuestr: '12345' }),
    field('五个字标签', { valuestr: '123456' }),
    field('短', { kdl: 'width_select_k' }),
    field('短', { valuestr: '1', sfyyh: '1' }),
    field('短', { valuestr: '1', kdl: 'width_textarea_x' }),
  ]
  expect(sizes.map(one => shown(one).size)).toEqual(['half', 'line', 'line', 'line', 'block'])
})

// A mobile number needs 3 to 9 as its second digit, a landline its area code; a country code and
// an extension may be added. The same digits as the name of a linked record are no phone number.
test.each([
  ['13900000001', true],
  ['12900000001', false],
  ['0571-00000016', true],
  ['+86-0571-0000016-8001', true],
  ['00000016', false],
])('is %s a phone number: %s', (valuestr, phone) => {
  expect(shown(field('电话', { valuestr })).phone).toBe(phone)
  expect(shown(field('电话', { gldxnr: valuestr })).phone).toBe(false)
})

test('lists of other records are no fields, and only the first confidential field reveals', () => {
  const fields = shownFields([
    field('托管合同', { gllx: '关联表单' }),
    field('公开', { gllx: '填写项', bckbm: 'True' }),
    // Without a text it isn't shown, and can reveal nothing.
    field('备注', { sfyc: '1', bckbm: 'True', txfs: '大文本' }),
    field('甲', { sfyc: '1', bckbm: 'True' }),
    field('乙', { sfyc: '1', bckbm: 'True' }),
  ])
  // 公开 has bckbm too but isn't confidential, and 乙 is not the first that is.
  expect(fields.map(({ label, confidential, reveals }) => [label, confidential, reveals])).toEqual([
    ['公开', false, false],
    ['甲', true, true],
    ['乙', true, false],
  ])
})
