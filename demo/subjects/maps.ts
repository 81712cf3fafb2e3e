import type { Company, Subject } from '../company.ts'
import { turn } from '../formFields.ts'
import { ok, operations, refused } from '../operations.ts'

declare module '../company.ts' {
  interface Company {
    /** The keys for the maker of the maps, by type; a test takes one away. */
    mapKeys: Partial<Record<string, string>>
    /** Those that have been used too often today. */
    mapKeysUsedUp: string[]
  }
}

const streets = '文一路 文二路 文三路 天目山路 古翠路 教工路 学院路 丰潭路 莫干山路'.split(' ')
const landmarks = '翠湖花园 文三雅居 学府里 古荡湾小区 玉泉公寓 嘉绿名邸 丰潭印象 西城广场'.split(' ')

/** What lies at a position: around the town every place has an address and most have a name, abroad none has. */
export function addressAt(latitude: number, longitude: number) {
  if (longitude < 73 || longitude > 135 || latitude < 18 || latitude > 54) return { dddz: '' }
  const cell = Math.floor(latitude * 500) * 7 + Math.floor(longitude * 500)
  const dddz = `浙江省杭州市西湖区${turn(streets, cell)}${(cell % 190) + 1}号`
  return { dddz, ddmc: cell % 8 === 7 ? undefined : turn(landmarks, cell) }
}

/** A picture of the map: every one shows the same streets. */
const streetMap = `<svg xmlns="http://www.w3.org/2000/svg" width="256" height="256"><path fill="#f3f1ea" d="M0 0h256v256H0z"/>
  <path fill="#d3e8c8" d="M26 26h70v62H26z"/><path fill="#c3dcf2" d="M150 162h106v40H150z"/>
  <path stroke="#fff" stroke-width="12" d="M0 128h256M128 0v256"/>
  <path stroke="#fff" stroke-width="5" d="M0 12h256M12 0v256M190 0v128M0 216h128"/></svg>`

export const maps: Subject = {
  tables: { mapKeys: () => ({ '0': 'demo-map-key-0', '1': 'demo-map-key-1' }), mapKeysUsedUp: () => [] },

  operations: operations({
    GetMapKeyFv_V1: {
      needs: ['lj', 'strToken', 'strMaptype', 'strAppname', 'stLx'],
      answer({ company, fields }) {
        const key = company.mapKeys[fields.stLx]
        return key ? ok(key) : refused('0001', '没有可用的地图密钥')
      },
    },

    /** The addresses of a record; some forms have none. */
    GetZnjlDtFv: {
      needs: ['lj', 'strToken', 'strId', 'strBdid'],
      answer({ company, fields }) {
        const {
          城市 = '',
          区县 = '',
          地址,
        } = company.records.find(one => one.id === fields.strId)?.values ?? {}
        return 地址 ? ok(`${城市}${区县}${地址};${城市}${区县};`) : refused('0001', '没有地址')
      },
    },
  }),

  routes(app, companies: Company[]) {
    app.get('/map/tiles/*', c =>
      c.body(streetMap, 200, { 'Content-Type': 'image/svg+xml', 'Cache-Control': 'max-age=86400' }),
    )

    /** Why a key doesn't serve. */
    function refusal(key = '') {
      if (!companies.some(company => Object.values(company.mapKeys).includes(key)))
        return { status: 311, message: 'key格式错误' }
      if (companies.some(company => company.mapKeysUsedUp.includes(key)))
        return { status: 121, message: '此key每日调用量已达到上限' }
    }

    /** Says what lies at a position, or where an address lies. */
    app.get('/map/ws/geocoder/v1/', c => {
      const { location = '', address, key } = c.req.query()
      const refused = refusal(key)
      if (refused) return c.json(refused)
      if (address) {
        const number = [...address].reduce((sum, letter) => sum + letter.codePointAt(0)!, 0)
        const [lat, lng] = [30.26 + (number % 40) / 1000, 120.1 + (number % 70) / 1000]
        return c.json({ status: 0, message: 'query ok', result: { location: { lat, lng } } })
      }
      const [lat = 0, lng = 0] = location.split(',').map(Number)
      const { dddz, ddmc } = addressAt(lat, lng)
      return c.json({
        status: 0,
        message: 'query ok',
        result: {
          location: { lat, lng },
          formatted_addresses: { standard_address: dddz },
          address_reference: ddmc ? { landmark_l2: { title: ddmc } } : {},
        },
      })
    })

    /** The places of a kind around a position, the nearest first; the farther apart the rarer they are. */
    app.get('/map/ws/place/v1/search', c => {
      const { boundary = '', keyword = '', key } = c.req.query()
      const refused = refusal(key)
      if (refused) return c.json(refused)
      const [lat = 0, lng = 0] = boundary.replace('nearby(', '').split(',').map(Number)
      const apart = { 公交站: 40, 学校: 150, 医疗: 290 }[keyword] ?? 90
      const data = Array.from({ length: keyword === '娱乐' ? 0 : 8 }, (_, i) => ({
        title: `${turn(landmarks, i)}${keyword}`,
        location: {
          lat: lat + (Math.sin(i * 2.4) * apart * (i + 1)) / 111_000,
          lng: lng + (Math.cos(i * 2.4) * apart * (i + 1)) / 96_000,
        },
        _distance: apart * (i + 1),
      }))
      return c.json({ status: 0, message: 'query ok', count: data.length, data })
    })
  },
}
