import { expect, test } from 'vitest'
import { noReply, readReply } from './call'

const read = (returnModel: object) => readReply('GetKhxxListFv', JSON.stringify({ returnModel }))

test('numbers arrive as texts and null as nothing, also in the lists of a row', () => {
  const row = {
    gk: 0,
    khmc: null,
    sfdb: true,
    bq: [],
    lxrxx: { count: 1, value: [null, { sjhm: null, id: 7 }] },
  }
  expect(read({ code: 1000, message: null, value: [row, null], zjcount: 12 })).toStrictEqual({
    code: '1000',
    message: '',
    value: [{ gk: '0', sfdb: true, bq: [], lxrxx: { count: '1', value: [{ id: '7' }] } }],
    zjcount: '12',
  })
})

test.each([undefined, '', '<html>', 'null', '[]', '{"returnModel":null}'])('%s is no reply', body =>
  expect(readReply('GetKhxxListFv', body).code).toBe(noReply),
)
