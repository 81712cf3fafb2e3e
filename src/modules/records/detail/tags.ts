import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'

/** A tag that a record carries: when it ends, why it is there, and who answers for it. */
interface StoredTag {
  bqjssj?: string
  bqms?: string
  bqbmbh?: string
  bqrbh?: string
  bqbmmc?: string
  bqrmc?: string
}

/** What is stored of a tag. */
export const ZnbqXqByBdlbBdbhFv = (tag: RequestFields) =>
  serviceCall<StoredTag[]>('ZnbqXqByBdlbBdbhFv', { ...loginFields(), ...tag, strBdid: '' })

/** Sets a tag, or changes what is stored of it. */
export const ZnbqByBdlbBdbhFv = (fields: RequestFields) =>
  serviceCall('ZnbqByBdlbBdbhFv', { ...loginFields(), ...fields })
