import { expect, test } from 'vitest'
import { catalogueTiles, ModuleMenuTable, moreTile, settingsTile } from './modules/shell/ModuleMenuTable'
import { routes } from './routes'

test('every page is there once, the first one is the login', () => {
  expect(routes.size).toBe(217)
  expect(routes.keys().next().value).toBe('pages/login/login')
})

test('every tile opens a page', () => {
  const [form] = catalogueTiles([{ id: '1', yjmkmc: '房产', mkmc: '楼盘', mktb: '', lx: '2', sfxs: 'False' }])
  const targets = [...ModuleMenuTable.values(), ...[moreTile, settingsTile, form].map(tile => tile?.blz2)]
  expect(targets).toHaveLength(43)
  expect(targets.filter(target => !routes.has(String(target).slice(1).split('?')[0]!))).toEqual([])
})
