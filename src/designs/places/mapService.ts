import gcoord from 'gcoord'
import { getText } from '@/phone/http'
import type { Position } from '@/phone/location'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { settings } from '@/settings'
import { log } from '@/utils/log'

/** The company has two keys for the maker of the maps; the second one serves when the first is missing or used up. */
export type KeyType = '0' | '1'

/** "0001": there is none of this type. */
export const GetMapKeyFv_V1 = (stLx: KeyType) =>
  serviceCall<string>('GetMapKeyFv_V1', {
    ...loginFields(),
    strMaptype: 'tengxun',
    strAppname: 'doruz',
    stLx,
  })

/** A position of the phone as Chinese maps draw it (GCJ-02); one outside China stays as it is. */
export function transformWGS84ToGCJ02({ latitude, longitude }: Position): Position {
  const [x, y] = gcoord.transform([longitude, latitude], gcoord.WGS84, gcoord.GCJ02)
  return { latitude: y, longitude: x }
}

/** Where somebody is, on the map and in words. */
export interface Place extends Position {
  address: string
  /** The landmark nearby; where there is none, the address. */
  title: string
}

/** What the maker of the maps answers to those who have a key; nothing when that can't be read. */
export async function askMaps<Answer>(path: string, query: Record<string, string>) {
  try {
    const text = await getText(`${settings.mapService}/ws/${path}?${new URLSearchParams(query)}`, 15_000)
    return JSON.parse(text) as Partial<Answer> | null
  } catch {
    // The error might name the address, with the key in it.
    log('warn', 'The map service gave no answer')
  }
}

interface Found {
  result?: {
    location?: { lat?: number; lng?: number }
    formatted_addresses?: { standard_address?: string }
    address_reference?: { landmark_l2?: { title?: string } }
  }
}

/** What lies at a position of the map; nothing without an address, and when the key is refused or used up. */
export async function placeAt({ latitude, longitude }: Position, key: string): Promise<Place | undefined> {
  const answer = await askMaps<Found>('geocoder/v1/', { location: `${latitude},${longitude}`, key })
  const { location, formatted_addresses, address_reference } = answer?.result ?? {}
  const address = formatted_addresses?.standard_address
  if (!address || !location?.lat || !location.lng) return
  const title = address_reference?.landmark_l2?.title || address
  return { latitude: location.lat, longitude: location.lng, address, title }
}
