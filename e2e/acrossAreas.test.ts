/*
 * Follows one post through two areas of the app and two separate phones. The first user writes it
 * from a record; the colleague finds it in the general list, opens the record from there, sees the
 * post again in the record's own list, and returns step by step.
 */
import { expect, test } from 'vitest'
import { openPhone } from './phone.ts'

test('a post about a record reaches a colleague, leads to the record, and its list keeps its place', async () => {
  const phone = await openPhone()
  await phone.tap('房源')
  await phone.tap(/^翠湖花园 6幢 1202/)
  await phone.see('相关人员')
  await phone.tap('工作圈')
  await phone.tap(phone.page.getByRole('button', { name: '新增', exact: true }).filter({ visible: true }))
  await phone.type('跟大家说点什么呢?', '房东周六在家，随时可以看房')
  await phone.tap('提交')
  await phone.see('房东周六在家，随时可以看房')

  const colleague = await openPhone({ as: '李建华' })
  // The tiles come after the rest of the home page.
  await colleague.see('智能任务')
  await colleague.tap('工作圈')
  await colleague.onPage('工作日志列表')
  await colleague.see('房东周六在家，随时可以看房')
  const posts = colleague.page.locator('.list-area').filter({ visible: true })
  // Moves the list off its top, so that the last check can tell a kept place from a list that was
  // built anew and starts at 0. The locator is resolved at each use, and finds the list that is
  // visible then.
  await posts.evaluate(area => area.scrollTo(0, 40))
  await colleague.tap(/^翠湖花园 6幢 1202/)
  await colleague.onPage('房源')
  await colleague.see('相关人员')
  await colleague.tap('工作圈')
  await colleague.see('工作圈列表')
  await colleague.see('房东周六在家，随时可以看房')
  await colleague.tapBack()
  await colleague.onPage('房源')
  await colleague.tapBack()
  await colleague.see('房东周六在家，随时可以看房')
  expect(await posts.evaluate(area => area.scrollTop)).toBeGreaterThan(0)
}, 60_000)
