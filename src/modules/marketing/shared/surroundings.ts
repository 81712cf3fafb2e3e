import type { Mark } from '@/designs/places/map'
import { askMaps } from '@/designs/places/mapService'
import type { Position } from '@/phone/location'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

/** The addresses of a record, joined by ";". */
export const GetZnjlDtFv = (strId = '', strBdid = '') =>
  serviceCall<string>('GetZnjlDtFv', { ...loginFields(), strId, strBdid })

interface Point {
  lat: number
  lng: number
}
const position = ({ lat, lng }: Point): Position => ({ latitude: lat, longitude: lng })

/** Where an address lies. */
export async function positionOf(address: string, key: string) {
  const answer = await askMaps<{ result: { location?: Point } }>('geocoder/v1/', { address, key })
  const location = answer?.result?.location
  return location && position(location)
}

/** The kinds of places that can be looked for, and the words under which they are found. */
export const categories = [
  { title: '地铁', keyword: '地铁' },
  { title: '公交', keyword: '公交站' },
  { title: '教育', keyword: '学校' },
  { title: '医疗', keyword: '医疗' },
  { title: '购物', keyword: '购物' },
  { title: '娱乐', keyword: '娱乐' },
  { title: '生活', keyword: '生活' },
]

interface Answer {
  message: string
  data: { title: string; location: Point; _distance: number }[]
}

const redPin = '/vtkmlswzxcxtp/img/common/sign_location_red_icon.png'

/**
 * The nearest places within three kilometres, marked in red, and the zoom at which they can be seen; nothing without an
 * answer.
 */
export async function placesAround({ latitude, longitude }: Position, keyword: string, key: string) {
  const answer = await askMaps<Answer>('place/v1/search', {
    boundary: `nearby(${latitude},${longitude},3000,0)`,
    keyword,
    page_size: '10',
    page_index: '1',
    orderby: '_distance',
    key,
  })
  if (!answer) return
  if (answer.message === '此key每日调用量已达到上限') return 'used up'
  const places = answer.data ?? []
  return {
    marks: places.map(({ title, location }): Mark => ({
      ...position(location),
      label: title,
      pin: redPin,
    })),
    zoom: zoomFor(Math.max(places[0]?._distance ?? 0, places.at(-1)?._distance ?? 0)),
  }
}

/** The zoom at which a map shows what lies so many metres from its centre. */
export function zoomFor(metres: number) {
  if (metres > 2000) return 13
  return metres > 500 ? 16 : 18
}
