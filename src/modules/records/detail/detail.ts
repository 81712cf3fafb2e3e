import type { LinkedObject } from '@/designs/company/linkedObject'
import type { StoredValue } from '@/designs/configured-form/storedValue'
import type { MenuEntry } from '@/designs/detail/menu'
import type { RecordVideo } from '@/designs/media/attachments'
import type { SignIn } from '@/designs/places/signIns'
import type { Section } from '@/designs/records/records'
import { answered, plainCall, type Reply, serviceCall } from '@/service/call'
import type { CallBinding } from '@/service/privacyCall'
import { loginFields, session } from '@/service/session'
import type { Flag } from '@/utils/flag'

/** The record that the page is about, as most requests and pages name it. */
export interface RecordAddress {
  strBdlb: string
  strBdbh: string
  strBdid: string
  /** Name of its form. */
  strBdmc: string
}

/** A field of the record's form, with what the record holds in it. */
export interface RecordField extends StoredValue {
  zdmc: string
  /** Other rows than "填写项" stand for lists of further records. */
  gllx?: string
  kdl?: string
  /** Unit. */
  dw?: string
  /** "0" = everybody may see the value; and whether others may have it shown. */
  sfyc?: Flag
  bckbm?: Flag
  /** The value is a number for calls through the switchboard. */
  sfyyh?: Flag
  /** "1" = typed as HTML, with tabs and line breaks that mean nothing. */
  Sfhtml?: Flag
}

/** A tag that the form offers. */
export interface RecordTag {
  Name: string
  /** What its mark shows. */
  Name2: string
  /** Number of its colour. */
  Count?: string
  bHavebq?: Flag
  /** The user may set it and take it away. */
  bSzbqqx?: Flag
}

/** Who answers for a tag that the record carries. */
export interface TagHolder {
  Name2: string
  bqmc: string
  bqrmc?: string
  bqbmmc?: string
  bqrbh?: string
  bqrdh?: string
  /** When it ends; "0" = it has ended. */
  bqjssj?: string
  sfyx?: Flag
  bqms?: string
  bSzbqqx?: Flag
}

/** The tags and the user's own marks. */
interface RecordMarks {
  /** One of the user's favourites; above 0 = on top of the list; whether the user may put it there. */
  sfsc?: Flag
  pxbh?: Flag
  bzdqx?: Flag
  znjlbq?: RecordTag[]
  znjlbqlist?: TagHolder[]
}

export type Role = 'dj' | 'cj' | 'xg' | 'sh' | 'sj'
/** Name, department, employee number and phone of each, and when they did what their role says. */
type People = { [Field in `${Role}${'rmc' | 'bmmc' | 'rbh' | 'rdh' | 'sj'}`]?: string }

/** An entry of the menu; "智能匹配" carries joined lists of the forms whose records are matched with this one. */
export interface RecordMenuEntry extends MenuEntry {
  bdid?: string
  bdmc?: string
  tp?: string
}

export interface RecordDetail extends RecordMarks, People, Partial<LinkedObject> {
  /** The fields; `message` is the title under which the record is shared. */
  znjlzdxx?: Section<RecordField>
  /** How the public page shows the record. */
  wzxqyxs?: string
  /** The user may change the record, change some of its fields, see its attachments, its posts and its sign-ins. */
  bxgqx?: Flag
  bbfxgqx?: Flag
  fjmenuqx?: Flag
  gzqmenuqx?: Flag
  qdmenuqx?: Flag
  /** The user may see confidential fields, and call through the switchboard. */
  bmcksxqx?: Flag
  ysbhqx?: Flag
  yhbdxx?: CallBinding
  /** `xzqx`: the user may see them. */
  znjlqdxx?: Section<SignIn> & { xzqx?: Flag }
  znjltpxx?: Section<{ tplj?: string }>
  znjlspxx?: Section<RecordVideo>
  /** `blz4`: cover of a video. */
  znjlfjxx?: Section<{ wjlj?: string; blz4?: string }>
  znjlgllb?: RecordMenuEntry[]
  /** "1" approved, "2" refused; and whether the record stands on the company's site. */
  sfsh?: Flag
  sfsj?: Flag
  /** Kind and name of the object that the record is linked to. */
  gldxlx?: string
  gldxnr?: string
}

/** How requests name the record: like any object, or by itself. */
const byObject = ({ strBdbh, strBdlb, strBdid }: RecordAddress): object => ({ strBdbh, strBdlb, strBdid })
const byId = ({ strBdbh, strBdid }: RecordAddress) => ({ strJlid: strBdbh, strBdid })

/** Everything about one record. "0001" and "1001" say in words why it can't be shown. */
export const GetZnjlXqListByIdFv_V1 = (record: RecordAddress) =>
  serviceCall<RecordDetail>('GetZnjlXqListByIdFv_V1', {
    ...loginFields(),
    ...byId(record),
    strDbid: session.dbid,
  })

/** One part of it anew. Without rows the service answers with another code than "1000", which is no failure. */
const section =
  (operation: string, name: keyof RecordDetail, paging: object, address = byObject) =>
  async (record: RecordAddress): Promise<Reply<Partial<RecordDetail>>> => {
    const reply = await serviceCall(operation, { ...loginFields(), ...address(record), ...paging })
    return answered(reply, { [name]: reply })
  }

export const GetZnjlQdxxByIdFv = section('GetZnjlQdxxByIdFv', 'znjlqdxx', { PageNo: 1, PageSize: 2 })
export const GetZnjlTpxxByIdFv_V2 = section('GetZnjlTpxxByIdFv_V2', 'znjltpxx', { PageNo: 6 })
export const GetZnjlSpxxByIdFv_V2 = section('GetZnjlSpxxByIdFv_V2', 'znjlspxx', { PageNo: 6 })
export const GetZnjlwjxxByIdFv = section('GetZnjlwjxxByIdFv', 'znjlfjxx', { PageNo: 1, PageSize: 6 }, byId)

export async function GetZnjlBqxxIdFv(record: RecordAddress) {
  const reply = await serviceCall<RecordMarks>('GetZnjlBqxxIdFv', { ...loginFields(), ...byId(record) })
  // The last tag that goes leaves no list behind.
  return { ...reply, value: { znjlbq: undefined, znjlbqlist: undefined, ...reply.value } }
}

/** `Czlx` 1 favourite, 2 top, 3 tag; `flag` 1 sets it, 0 takes it away. */
export const ZnbqBqScZdCzFv = (
  { strBdlb, strBdbh }: RecordAddress,
  Czlx: 1 | 2 | 3,
  flag: 0 | 1,
  strBqmc = '',
) => serviceCall('ZnbqBqScZdCzFv', { ...loginFields(), Czlx, strBdlb, strBdbh, flag, strBqmc })

/** What the service says when somebody wants to see the confidential fields. */
export async function ZnjlCkbmFv(record: RecordAddress) {
  const body = await plainCall('ZnjlCkbmFv', { ...loginFields(), ...byId(record) })
  if (body === undefined) return { refusal: '网络请求失败，请重试' }
  const text = body.trim()
  if (text === 'True') return 'followUpFirst'
  if (['该记录已被删除！', '登录信息已失效！'].includes(text)) return { refusal: text }
  // A leave is a bare word; an error page or a reply of another kind is none.
  return /^[^<{[]{1,20}$/.test(text) ? 'allowed' : { refusal: '操作失败,请重新操作' }
}

/** "1000": the call may be placed. Any other code: the user must write a follow-up first. */
export const GetBdysbhQzgjFv = (record: RecordAddress) =>
  serviceCall('GetBdysbhQzgjFv', { ...loginFields(), ...byObject(record) })
