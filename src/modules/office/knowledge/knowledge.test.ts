/*
 * Checks the knowledge list against the demo company's own entries: by type and keyword, without
 * types, and after a request that failed.
 */
import { expect, test } from 'vitest'
import { goBack } from '@/framework/pages'
import { found, openApp, page, see, tap, type } from '@/testing/app'

const at = '/packageA/pages/Company/KnowledgeList/KnowledgeList'

test('entries are found by type and keyword, and their links lie on the file host', async () => {
  const { company, asked } = await openApp({ at })
  await tap('二手房过户流程')
  expect((await page().findByAltText<HTMLImageElement>('办理窗口')).src).toContain('/pictures/uploads/')
  goBack()
  await type('关键字', '带看')
  // The keyword is combined with the type that is selected, so nothing is found until another type
  // is tapped.
  await see('暂无数据!')
  await tap('销售技巧')
  // The expected number is counted from the demo data, so it follows when entries are added there.
  const ofType = company.knowledge.filter(({ zslx }) => zslx === '销售技巧')
  await see(found(ofType.filter(({ bt }) => bt.includes('带看'))))
  expect(asked('GetZskListFv').at(-1)).toMatchObject({ zslx: '销售技巧', gjz: '带看', PageNo: '1' })
  await type('关键字', '')
  await see(found(ofType))
})

test('a company without types has no entries; types that did not come are asked for again', async () => {
  const { asked } = await openApp({
    at,
    prepare: ({ companies }) => (companies[0].valueLists['知识类型'] = []),
  })
  await see('暂无数据!')
  // Entries are asked for by type, so without one there is no request at all.
  expect(asked('GetZskListFv')).toEqual([])

  // This opens a second app, whose request for the types is dropped; the retry then gets through.
  await openApp({ at, prepare: demo => demo.interrupt('GetWycsByCsmcFv', { drop: true }) })
  await tap('重试')
  await see('二手房过户流程')
})
