/*
 * Holds the route table against the source around it: the views it imports, the targets of the
 * menu tiles and the addresses written in the code. Source is searched as raw text, so an address
 * is found by how it is spelt.
 */
import { expect, test } from 'vitest'
import { catalogueTiles, ModuleMenuTable, moreTile, settingsTile } from './modules/shell/ModuleMenuTable'
import { routes } from './routes'
import table from './routes.ts?raw'

test('every page is there once and has a view, the first one is the login', () => {
  expect(routes.keys().next().value).toBe('pages/login/login')
  const views = [...table.matchAll(/import\('(.+?\.vue)'\)/g)].map(([, path]) => path!)
  // A path listed twice would be one key, leaving the map too small for its imports.
  expect(routes.size).toBe(1 + views.length)
  const files = import.meta.glob('./modules/**/*.vue')
  expect(views.filter(path => !(path in files))).toEqual([])
})

test('every tile opens a page', () => {
  const [form] = catalogueTiles([{ id: '1', yjmkmc: '房产', mkmc: '楼盘', mktb: '', lx: '2', sfxs: 'False' }])
  const targets = [...ModuleMenuTable.values(), ...[moreTile, settingsTile, form].map(tile => tile?.blz2)]
  // "/pages/a/b?x=1" is looked up as "pages/a/b"; a missing tile turns into "ndefined" and fails
  // too.
  expect(targets.filter(target => !routes.has(String(target).slice(1).split('?')[0]!))).toEqual([])
})

test('every address in the code is that of a page, and nearly all pages can be reached', () => {
  const files = import.meta.glob<string>(
    ['./**/*.{ts,vue}', '!./**/*.test.ts', '!./routes.ts', '!./testing/**'],
    {
      query: '?raw',
      import: 'default',
      eager: true,
    },
  )
  const code = Object.values(files).join('\n')
  // Matches the likes of '/pages/x/name/name', without the leading slash, as the routes are keyed.
  const addresses = code.match(/(?<=['"`]\/)(pages|package[A-F])\/[\w/]+\/(\w+)\/\2\b/g)!
  expect(addresses.filter(address => !routes.has(address))).toEqual([])

  // The second half of an address may be put together: "/folder/name/name".
  const names = new Set(code.match(/(?<=['"`/])\w+/g))
  const unreached = [...routes.keys()].map(path => path.split('/').at(-1)!).filter(name => !names.has(name))
  // Nothing in the app leads to these yet.
  const alone = ['hqtxl', 'AboutFv', 'RcjhList2', 'DbrwList', 'Sqfp', 'AIlsjl_Ck', 'ZnjlDetailDt']
  // Fails also once one of these becomes reachable: it must then leave the list.
  expect(unreached).toEqual(alone)
})
