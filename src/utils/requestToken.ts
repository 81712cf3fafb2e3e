import { md5 } from '@noble/hashes/legacy.js'
import { bytesToHex, utf8ToBytes } from '@noble/hashes/utils.js'
import { requestToken } from '@/settings'
import { getTime } from './util'

export const getPswId = () => requestToken

export const getToken = (time: string) => bytesToHex(md5(utf8ToBytes(time + getPswId())))

export const getKo = () => '0000'

/** Adds to the fields of a request what proves that it comes from the app. */
export function tokenAndKo<Fields extends object>(fields: Fields) {
  const time = getTime()
  return Object.assign(fields, { ko: getKo(), time, token: getToken(time) })
}
