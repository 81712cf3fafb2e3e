/*
 * Checks which page a tile opens and which tiles are offered. `menuTarget` finds the page by name;
 * `savedTiles` and `catalogueTiles` filter the rows and write the page into `blz2`.
 */
import { expect, test } from 'vitest'
import { catalogueTiles, type MenuRow, menuTarget, savedTiles } from './ModuleMenuTable'

const row = (fields: Partial<MenuRow>): MenuRow => ({ id: '5', yjmkmc: '', mkmc: '', mktb: '', ...fields })

const pages = (rows: MenuRow[]) => rows.map(tile => tile.blz2)

// Only "0" keeps `strCurZnrw=1` away; empty and absent both add it. "客户 " with its space is no
// known name, so the sent page stays. "constructor" would find an inherited member in a plain
// object, but not in a `Map`.
test.each([
  [{ mkmc: '日程计划' }, '/packageA/pages/Company/RcjhList/RcjhList?currentTab=2'],
  [{ mkmc: '智能任务', blz1: '0' }, '/packageB/pages/Khxx/ZnrwList/ZnrwList?'],
  [{ mkmc: '智能任务', blz1: '' }, '/packageB/pages/Khxx/ZnrwList/ZnrwList?strCurZnrw=1'],
  [{ mkmc: '智能任务' }, '/packageB/pages/Khxx/ZnrwList/ZnrwList?strCurZnrw=1'],
  [{ mkmc: '客户 ', blz2: '/sent' }, '/sent'],
  [{ mkmc: 'constructor' }, undefined],
])('%j opens %s', (fields, page) => expect(menuTarget(row(fields))).toBe(page))

test('a saved form is shown with the page it was saved with, unless it is hidden', () => {
  // An empty `blz4` shows the tile whatever `sfxs` says, and "暂无" counts as empty.
  const saved = [
    row({ mkmc: '客户', blz4: '', sfxs: 'True', lx: '9' }),
    row({ mkmc: '跟进', blz4: '暂无' }),
    row({ mkmc: '楼盘', blz4: '/form?mkmc=楼盘', sfxs: 'False' }),
    row({ mkmc: '楼盘', blz4: '/form?mkmc=楼盘', sfxs: 'True' }),
  ]
  expect(pages(savedTiles(saved))).toEqual([
    '/pages/Khxx/KhxxList/KhxxList?',
    '/packageB/pages/Khxx/KhgjList/KhgjList',
    '/form?mkmc=楼盘',
  ])
})

test('the catalogue offers modules and visible forms', () => {
  const form = '/packageC/pages/Znbd/ZnjlList/ZnjlList'
  const offered = catalogueTiles([
    row({ mkmc: '客户', lx: '1', blz4: '/other', sfxs: 'True' }),
    row({ mkmc: '楼盘', lx: '2', sfxs: 'False' }),
    row({ mkmc: 'R&D 100%+#1', lx: '2', sfxs: 'False' }),
    row({ mkmc: '车位', lx: '2', sfxs: 'True' }),
    row({ mkmc: '客户', lx: '3', sfxs: 'False' }),
  ])
  expect(pages(offered).slice(0, 2)).toEqual(['/pages/Khxx/KhxxList/KhxxList?', `${form}?mkmc=楼盘&bdid=5`])
  // Parsing the query shows that &, #, % and + survive in the name.
  const query = new URLSearchParams(offered[2]?.blz2?.split('?')[1])
  expect([...query]).toEqual([
    ['mkmc', 'R&D 100%+#1'],
    ['bdid', '5'],
  ])
  // 车位 is hidden and `lx` "3" is neither module nor form, so 3 of 5 remain.
  expect(offered).toHaveLength(3)
})
