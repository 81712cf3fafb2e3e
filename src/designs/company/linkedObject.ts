import { openPage } from '@/framework/pages'
import { rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { cleanText, cut, missingLinks } from '@/utils/util'
import type { Option } from './valueLists'

/** The object that a row belongs to, as most rows carry it. */
export interface LinkedObject {
  /** Category and id: "6" a customer, "14" a record, "18" an entry of the enterprise directory. */
  bdlb: string
  bdbh: string
  /** Its name. */
  gldxnr?: string
  /** A record's form, and whether that keeps follow-ups and reminders. */
  newbdid?: string
  sfygj?: string
  sfytx?: string
}

/** What names the object, `otherwise` where the service has no name. One that was deleted has none and is no link. */
export const objectName = (name: string | undefined, otherwise = '') =>
  missingLinks.includes(name ?? '') ? '' : cleanText(name) || otherwise

/** Opens the object's own page; `kind` is the kind's name, for a record that of its form. */
export function openLinked({ bdlb, bdbh, newbdid, sfygj, sfytx }: LinkedObject, kind?: string) {
  switch (bdlb) {
    case '6':
      return openPage('/pages/Khxx/KhxxDetail/KhxxDetail', { strKyid: bdbh })
    case '14': {
      const query = { strJlid: bdbh, strBdid: newbdid, strBdmc: kind, sfygj, sfytx }
      return openPage('/packageC/pages/Znbd/ZnjlDetail/ZnjlDetail', query)
    }
    case '18':
      return openPage('/packageD/pages/Qrsz/QymlXq/QymlXq', { strId: bdbh })
  }
}

/**
 * The kinds of object that a list can be filtered by, long names cut short; `strLx`: "gj" follow-ups, "tx" reminders,
 * "gjrw" tasks.
 */
export async function GetGldxFv(strLx: 'gj' | 'tx' | 'gjrw'): Promise<Option[]> {
  const fields = { ...loginFields(), strLx }
  const kinds = rowsOf(await serviceCall<{ bdmc: string; bdlb: string }[]>('GetGldxFv', fields))
  return kinds.map(({ bdmc, bdlb }) => ({ label: cut(bdmc, 6), value: bdlb }))
}
