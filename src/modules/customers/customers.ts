import type { StoredRecord } from '@/designs/configured-form/fieldSettings'
import { encipheredCall, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { exactTime } from '@/utils/dates'
import { given } from '@/utils/util'

/** A customer as the list gets it. */
export interface Khxx {
  id: string
  /** Number and name. */
  khbh?: string
  khmc?: string
  /** Province, city, district, area. */
  sf?: string
  cs?: string
  qx?: string
  pq?: string
  /** Time of the latest follow-up. */
  zjgjsj?: string
  /** Grade. */
  dj?: string
  /** Department and name of the maintainer. */
  whbmmc?: string
  whrmc?: string
  /** Status and its colour. */
  zt?: string
  ztys?: string
  /** Whose customer: 0 private, 1 public, else the pool; and the days until that changes. */
  gk?: string
  syts?: string
  /** Marks: pinned, recommended, locked, favourite. */
  sfzd?: string
  sftj?: string
  sfsd?: string
  scxx?: string
}

/** The filters of the list, named as the request names them, as they stand when the list opens. */
export const khxxFilters = (today: string) => ({
  /** Which of a customer's people ("wh" maintainer, "xg" last modifier, "dj" registrant), their department and number. */
  strbmlx: 'wh',
  strbmbh: '',
  strygbh: '',
  /** Kind of date, and the range that counts for it. */
  strrqlx: '',
  kssj: today,
  jssj: today,
  /** Whose customers. */
  strgsk: '',
  /** A further field, and the values wanted in it. */
  strqttj: '',
  strqttjxx: '',
  /** Searched field and keyword. */
  gjzlx: '',
  gjz: '',
})

/** One page of the customers that the user may see. */
export const GetKhxxListFv = (filters: ReturnType<typeof khxxFilters>, PageNo: number) =>
  encipheredCall<Khxx[]>('GetKhxxListFv', {
    lj: session.conn,
    token: session.token,
    ...filters,
    pxlx: 0,
    PageNo,
    PageSize: 10,
    kyid: '',
  })

/** One customer as stored, with the number (`sjkhbhid`) and the id (`sjkhbh`) of its parent. */
export const GetStoredKhxx = (kyid: string) =>
  encipheredCall<(Khxx & StoredRecord)[]>('GetKhxxListFv', {
    lj: session.conn,
    token: session.token,
    ...khxxFilters(''),
    strbmlx: '',
    pxlx: 0,
    PageNo: 1,
    PageSize: 1,
    kyid,
  })

/** What the list can be searched by. */
export const GetKhxxGjzFv = () => serviceCall<{ xmmc: string; zdmc: string }[]>('GetKhxxGjzFv', loginFields())

/** Further fields to filter by, each with the name of the list that holds its values. */
export const GetKhxxQttjFv = () =>
  serviceCall<{ xmmc: string; csxzmc: string; zdmc: string }[]>('GetKhxxQttjFv', loginFields())

/** Whose customer it is. */
export const customerKind = (gk: Khxx['gk']) => ({ 0: '私客', 1: '公客' })[Number(gk || NaN)] ?? '淘宝池'

/** The marks that are set, a character each. */
export const customerMarks = ({ sfzd, sftj, sfsd, scxx }: Pick<Khxx, 'sfzd' | 'sftj' | 'sfsd' | 'scxx'>) =>
  [
    Number(sfzd) === 1 && '顶',
    Number(sftj) === 1 && '荐',
    Number(sfsd) === 1 && '锁',
    Number(scxx) === 1 && '藏',
  ].filter(mark => mark !== false)

/** A customer ready to be shown in the list. */
export function khxxRow(sent: Khxx, position: number) {
  const customer = given(sent)
  const { khmc = '', sf, cs, qx, pq, gk, syts, zjgjsj } = customer
  const kind = customerKind(gk)
  return {
    ...customer,
    khmc,
    /** What the round badge shows, and which of its 17 colours. */
    khxs: [...khmc.trim()][0] ?? '',
    colour: (position + 1) % 17,
    region: [sf, cs, qx, pq].filter(Boolean).join('  '),
    kind,
    days: kind === '淘宝池' ? '' : `(${syts || 0}天)`,
    marks: customerMarks(customer),
    zjgjsj: exactTime(zjgjsj),
  }
}
export type KhxxRow = ReturnType<typeof khxxRow>
