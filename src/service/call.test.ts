/*
 * Feeds raw bodies to the reply readers, directly or through a stubbed fetch, and checks the code
 * and value that pages get.
 */
import { expect, test, vi } from 'vitest'
import { htmlCall, noReply, packedHtmlCall, readReply } from './call'

const read = (returnModel: object) => readReply('GetKhxxListFv', JSON.stringify({ returnModel }))

test('numbers arrive as texts and null as nothing, also in the lists of a row', () => {
  const row = {
    gk: 0,
    khmc: null,
    sfdb: true,
    bq: [],
    lxrxx: { count: 1, value: [null, { sjhm: null, id: 7 }] },
  }
  // Strict equality tells a dropped member from one that is undefined: khmc must be gone
  // altogether.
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

// Text that only begins with a brace fails to parse and stays whole; in an object the first member
// with text counts, so the empty "data" yields to "html".
test.each([
  ['<p>正文</p>', '1000', '<p>正文</p>'],
  ['', '1000', ''],
  ['{合同}见附件', '1000', '{合同}见附件'],
  ['{"data":"","html":"<b>正文</b>"}', '1000', '<b>正文</b>'],
  ['{"data":[]}', '1000', ''],
  ['{"returnModel":{"code":"0003","message":"登录信息已失效"}}', '0003', undefined],
])('an HTML text that comes as %s', async (body, code, value) => {
  // Without a token in the fields asUser asks just once, so "0003" starts no new login.
  vi.stubGlobal('fetch', async () => new Response(body))
  const reply = await packedHtmlCall('GetGgtzXqNrFv', {})
  expect([reply.code, reply.value]).toEqual([code, value])
})

// packedHtmlCall would cut this down to its "data".
test('an answer that is itself an object in JSON is shown whole', async () => {
  const answer = '{"title":"房源标签","data":"翠湖花园"}'
  vi.stubGlobal('fetch', async () => new Response(answer))
  expect((await htmlCall('GetAilljlXqNrByDbidFv', {})).value).toBe(answer)
})
