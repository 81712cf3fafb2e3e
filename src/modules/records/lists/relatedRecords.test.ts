/*
 * Opens two lists that hang on another record, those entered under it and those that match it, and
 * checks the requests, the shown texts and the pages that taps lead to. The demo data is changed
 * in `prepare`, before the page loads.
 */
import { expect, test } from 'vitest'
import { openApp, opened, page, see, tap, visibleText } from '@/testing/app'

const folder = '/packageC/pages/Znbd'

type Prepare = NonNullable<Parameters<typeof openApp>[0]>['prepare']

const openKeys = (as?: string, strBdbh = '301', prepare?: Prepare) =>
  openApp({
    prepare,
    as,
    at: `${folder}/ZnjlSuList/ZnjlSuList`,
    query: { mkmc: '钥匙登记', bdid: 35, strBdbh, strBdlb: 14 },
  })

test('the records under another one are listed page by page, and one can be added', async () => {
  const { asked } = await openKeys('王敏', '301', ({ companies }) => {
    // Three values make a row of two: the empty 用途 leaves no gap between the " | " that
    // `listedRow` puts in.
    companies[0].records.find(({ bdid }) => bdid === '35')!.values = {
      借用人: '王敏',
      用途: '',
      是否归还: '否',
    }
  })
  await see('钥匙登记列表')
  await see('王敏 | 否')
  // The form keeps no follow-ups.
  expect(visibleText()).not.toContain('跟进')
  // The call passes `PageNo` as a number, but the request carries it as text.
  expect(asked('GetznjllistFv_V1')[0]).toMatchObject({
    strBdid: '35',
    strBdbh: '301',
    strGjz: '',
    PageNo: '1',
  })
  await tap('新增')
  await expect
    .poll(opened)
    .toEqual([
      'ZnjlAdd',
      { strBdmc: '钥匙登记', strBdid: '35', strBdbh: '301', strBdlb: '14', Ymly: 'ZnjlSuList' },
    ])
  // The space at the end belongs to the name of the right; the comparison is exact.
  expect(asked('GetPopedomSubMkqxFv')[0]).toMatchObject({ strMkmc: '钥匙登记', strQxmc: '新增 ' })
})

test('without records there is a notice, and without the right a refusal that names the form', async () => {
  await openKeys('张磊', '999')
  await see('暂无数据')
  await tap('新增')
  await see('该用户没有新增钥匙登记权限')
})

test('a match says how well it suits, also when it does not at all, and opens under its own form', async () => {
  await openApp({
    at: `${folder}/ZnjlZnpp/ZnjlZnpp`,
    query: { mkmc: '新房项目', strPpbdid: 32, strBdid: 31, strJlid: 301, strBdlb: 14 },
    prepare: ({ companies }) => (companies[0].recordForms['32']!.site = true),
  })
  await page().findAllByText('匹配度:0%')
  expect(visibleText()).not.toMatch(/跟进|登记|上架/)
  await tap(/云栖澜庭/)
  // The page gets 32, the form of the match, not 31, the form of the record it was matched with.
  expect(opened()).toMatchObject(['ZnjlDetail', { strBdid: '32', strBdmc: '新房项目', sfygj: '1' }])
})
