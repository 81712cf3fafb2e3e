import type { Texts } from './shared'

/** Something known about a flat, under the words that stand before it. */
export interface Fact {
  label: string
  value: string
}

/** The facts that there are. */
export const present = (facts: Texts): Fact[] =>
  Object.entries(facts).flatMap(([label, value]) => (value ? [{ label, value }] : []))

const joined = (texts: (string | undefined)[], by: string) => texts.filter(Boolean).join(by)

/** A number with its unit; nothing without a number. */
export const counted = (value: string | undefined, unit: string) => value && value + unit

/** "3室2厅1卫" */
export const roomsOf = (flat: Texts) =>
  joined(
    ['室', '厅', '卫'].map(room => counted(flat[room], room)),
    '',
  )

/** "3室2厅1卫/89㎡/南北" */
export const summaryOf = (flat: Texts) =>
  joined([roomsOf(flat), counted(flat['建筑面积'], '㎡'), flat['朝向']], '/')

export const areaOf = (flat: Texts) => joined([flat['区县'], flat['片区']], '/')

/** In which third of its building a floor lies. */
function GetFloorLevel(floor: number, floors: number) {
  if (!(floor >= 1 && floor <= floors)) return '未知'
  if (floor <= Math.ceil(floors / 3)) return '低层'
  return floor <= Math.ceil((floors * 2) / 3) ? '中层' : '高层'
}

/** "低层/18层" */
export const floorOf = ({ 楼层: floor, 总层: floors = '' }: Texts) =>
  floor && `${GetFloorLevel(Number(floor), Number(floors))}/${floors}层`

/** The entries of a list, which may have a ";" too many. */
export const entriesOf = (list = '') => list.split(';').filter(entry => entry.trim())

const icons: Partial<Record<string, string>> = {
  衣柜: 'yigui',
  书桌: 'shuzhuo',
  沙发: 'shafa',
  茶几: 'chaji',
  空调: 'kongtiao',
  冰箱: 'bingxiang',
  电视: 'dianshi',
  洗衣机: 'xiyiji',
  宽带: 'kuandai',
  电风扇: 'dianfengshan',
  油烟机: 'youyanji',
  灶具: 'zaoju',
  热水器: 'reshuiqi',
}

/** The icon of a furnishing; one without an icon of its own has that of the bed. */
export const GetImgByName = (name: string) => `pt_${icons[name.replace(/\s/g, '')] ?? 'chuang'}`
