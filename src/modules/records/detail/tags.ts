import { openPage, usePage } from '@/framework/pages'
import { type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import type { RecordAddress } from './detail'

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

/** Sets a tag after a question: who answers for it, and until when, is entered on a page of its own. */
export function useTagSetting({ strBdbh: strJlid, strBdlb }: RecordAddress) {
  const page = usePage()
  return async (strBqmc: string) => {
    if (await page.ask(`确定设置${strBqmc}吗？`, '提示'))
      openPage('/packageC/pages/Znbd/biaoqian_set/biaoqian_set', { strJlid, strBqmc, strBdlb })
  }
}
