import { type Reply, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { timeOf } from '@/utils/dates'
import { cleanText } from '@/utils/util'
import type { usePosition } from './nearby'

/** A recorded deal. */
interface Deal {
  id: string
  /** Estate, district and area. */
  xqmc?: string
  qx?: string
  pq?: string
  /** Rooms and halls. */
  js?: string
  jt?: string
  /** Floor area in m². */
  jzmj?: string
  /** Price in 万元, or two of them joined by "-". */
  cjzj?: string
  cjrq?: string
  /** Metres from the phone. */
  dis?: string
}

export interface PriceBand {
  name: string
  value: string
  checked?: boolean
}

/** The price bands of a city. */
export const GetFjcjZjListFv = (strCity: string) =>
  serviceCall<PriceBand[]>('GetFjcjZjListFv', { ...loginFields(), strLx: 'cs', strCity })

export const dealFilters = () => ({ strHx: '', strZj: '', strMj: '', strSj: '', strGjz: '' })

export const GetFjcjListFv = (filters: Record<string, string>, PageNo: number) =>
  serviceCall<Deal[]>('GetFjcjListFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

/** The earlier deals around one, which is named by its own id. */
export const GetFjLscjListFv = (
  strXqid: string,
  position: ReturnType<typeof usePosition>['sent'],
  PageNo: number,
): Promise<Reply<Deal[]>> =>
  serviceCall('GetFjLscjListFv', { ...loginFields(), strXqid, ...position, PageNo, PageSize: 10 })

/** Yuan per m²; 0 when it isn't known. */
export function unitPrice(price: string, area: string, whole: (amount: number) => number) {
  // The last digits are the computer's own error: 50.16万 for 50m² would come to less than 10032.
  const each = (part: string) => whole(Number(((Number(part) * 10_000) / Number(area)).toPrecision(12))) || 0
  if (!price || !Number(area)) return '0'
  return price.split('-', 2).map(each).join('-')
}

/** A deal ready to be shown; `whole` makes its unit price a whole number. */
export function dealRow(deal: Deal, whole: (amount: number) => number) {
  const text = (field: keyof Deal) => cleanText(deal[field])
  const [price, area, rooms, halls] = [text('cjzj'), text('jzmj'), text('js'), text('jt')]
  const metres = text('dis')
  return {
    id: deal.id,
    estate: text('xqmc'),
    place: [text('qx'), text('pq'), (rooms && `${rooms}室`) + (halls && `${halls}厅`)]
      .filter(Boolean)
      .join(' '),
    price,
    unitPrice: unitPrice(price, area, whole),
    area,
    date: timeOf(text('cjrq')),
    distance:
      metres && `距离${Number(metres) > 1000 ? `${(Number(metres) / 1000).toFixed(2)}km` : `${metres}m`}`,
  }
}
export type DealRow = ReturnType<typeof dealRow>

const number = /^(0|\+?[1-9]\d*|[1-9]\d*\.\d*|0\.\d*[1-9]\d*)$/

/** A price range that the user has typed, in 万元: what is sent for it and how it reads; or why it can't be. */
export function customPrice(least: string, most: string) {
  if ([least, most].some(typed => typed && !number.test(typed))) return '价格只能为整数或者小数'
  if (least && most) {
    if (parseInt(least) >= parseInt(most)) return '最小值不能大于最大值！'
    return { strZj: `${least}-${most}`, label: `${least}-${most}万元` }
  }
  if (most) return { strZj: `0-${most}`, label: `${most}万元以下` }
  if (least) return { strZj: `${least}-9999999999`, label: `${least}万元以上` }
  return { strZj: '', label: '全部' }
}
