/*
 * Tests the map around a record through what Leaflet puts into the document: its tooltips and
 * marker icons. Searches finish some time after the tap, so counts are polled rather than read
 * once.
 */
import { expect, test } from 'vitest'
import { openApp, see, tap } from '@/testing/app'
import type { Demo } from '../../../../demo'
import { zoomFor } from './surroundings'

const open = (strBdbh: string, prepare?: (demo: Demo) => void) =>
  openApp({
    at: '/packageC/pages/Znbd/ZnjlDetailDt/ZnjlDetailDt',
    query: { strBdlb: '14', strBdbh, strBdid: '31' },
    prepare,
  })

const labels = () => [...document.querySelectorAll('.leaflet-tooltip')].map(one => one.textContent)
const pins = () => document.querySelectorAll('.leaflet-marker-icon').length

test.each([
  [500, 18],
  [501, 16],
  [2000, 16],
  [2001, 13],
])('what lies %i metres away is seen at zoom %i', (metres, zoom) => expect(zoomFor(metres)).toBe(zoom))

test('the places of a kind stand around the record', async () => {
  await open('301')
  await tap('教育')
  await expect.poll(labels).toHaveLength(8)
  expect(labels()[0]).toBe('翠湖花园学校')
  // Eight places and the record's own pin make nine; a search without results leaves just that
  // one.
  expect(pins()).toBe(9)
  await tap('娱乐')
  await expect.poll(pins).toBe(1)
})

test('once the first key is used up the next search has the other one', async () => {
  const { company, asked } = await open('301')
  await tap('教育')
  await expect.poll(pins).toBe(9)
  // From here the first key is refused, so the next search reports it used up and fetches key "1";
  // the tap after that searches with it.
  company.mapKeysUsedUp.push(company.mapKeys['0']!)
  await tap('娱乐')
  await expect.poll(() => asked('GetMapKeyFv_V1').map(({ stLx }) => stLx)).toEqual(['0', '1'])
  expect(pins()).toBe(9)
  await tap('娱乐')
  await expect.poll(pins).toBe(1)
})

test('nothing is searched around a record without a place, and a tap looks for it again', async () => {
  // Refuses one call: the tap on 公交 asks for the place again and then finds it.
  await open('301', demo => demo.interrupt('GetZnjlDtFv', { refuse: { code: '0001' } }))
  await see('请先设置地图城市！')
  await tap('公交')
  await expect.poll(pins).toBe(9)
})
