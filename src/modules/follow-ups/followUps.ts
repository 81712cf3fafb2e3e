import { callLength, isCall } from '@/designs/calls/calls'
import { type LinkedObject, objectName } from '@/designs/company/linkedObject'
import { valueNames } from '@/designs/company/valueLists'
import type { FieldSettings } from '@/designs/configured-form/fieldSettings'
import { FieldValuePacking } from '@/designs/configured-form/FieldValuePacking'
import { storedPictures } from '@/designs/media/storedPictures'
import type { Query } from '@/framework/pages'
import { recording } from '@/service/addresses'
import { answered, type Reply, type RequestFields, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { presentTime, timeOf } from '@/utils/dates'
import { cleanText, cut, GetStrDataZH, given, linesOf } from '@/utils/util'
import type { StoredReminder } from './reminders'

/** What an employee noted about an object, as the lists get it. */
export interface FollowUp extends LinkedObject {
  id: string
  /** Way of following up, and what was written; see `isCall`. */
  gjfs?: string
  gjnr?: string
  gjsj?: string
  /** Follower and department: numbers and names; the photo under one of two names. */
  gjrbh: string
  gjbmbh: string
  gjrmc?: string
  gjbmmc?: string
  zstp?: string
  ygtp?: string
  /** Number and department of whoever entered it, where the object is a record. */
  djrbh2?: string
  djbmbh2?: string
  /** Name of the object's kind, of a record that of its form. */
  gjlx?: string
  /** 0 = entered on a computer. */
  lrfs?: string
  /** Above 0 = pinned. */
  pxbh?: string
  /** End of a call, and its length in seconds. */
  endTime?: string
  duration?: string
  tplist?: { tplj?: string }[]
}

/** A follow-up as it is read for editing, with the reminder that came with it. */
export interface StoredFollowUp extends StoredReminder {
  gjfs?: string
  gjnr?: string
  /** Its tags, separated by ";" or ",". */
  bq?: string
}

/** The filters of the list of all follow-ups, as they stand when it opens. */
export const followUpFilters = () => ({
  /** Kind of date; only the range itself is sent. */
  strrqlx: '',
  kssj: '',
  jssj: '',
  /** Department and number of the follower. */
  strbmbh: '',
  strygbh: '',
  /** Way of following up, category of the object, and where it was entered. */
  gjfs: '',
  gjlx: '',
  lrfs: '',
  /** Searched field and keyword. */
  gjzlx: 'khmc',
  gjz: '',
})

/** One page of the follow-ups that the user may see. */
export function GetKygjListFv(filters: ReturnType<typeof followUpFilters>, PageNo: number) {
  const { kssj, jssj, strbmbh, strygbh, gjfs, gjlx, lrfs, gjz, gjzlx } = filters
  return serviceCall<FollowUp[]>('GetKygjListFv', {
    lj: session.conn,
    token: session.token,
    kssj,
    jssj,
    strbmbh,
    strygbh,
    PageNo,
    PageSize: 10,
    gjfs,
    gjlx,
    lrfs,
    gjz,
    gjzlx,
  })
}

/** One page of a customer's follow-ups, the pinned ones first. */
export const GetGjxxByKyidFv = (strKyid: string, PageNo: number) =>
  serviceCall<FollowUp[]>('GetGjxxByKyidFv', { ...loginFields(), strKyid, PageNo, PageSize: 10 })

/** The same for any object, with pictures. */
export const GetZnjlGjxxByIdFv_V1 = (strBdlb: string, strBdbh: string, PageNo: number, PageSize = 10) =>
  serviceCall<FollowUp[]>('GetZnjlGjxxByIdFv_V1', { ...loginFields(), strBdlb, strBdbh, PageNo, PageSize })

/** `strZd` "1" puts a follow-up before the others of its object, "0" takes it back. */
export const ZdGjxxFv = (strBdlb: string, strBdbh: string, strId: string, strZd: string) =>
  serviceCall('ZdGjxxFv', { ...loginFields(), strBdlb, strBdbh, strId, strZd })

/** One follow-up with its reminder, for editing. "0001": there is none. */
export const GetGjxxByIdFv = (strId: string) =>
  serviceCall<StoredFollowUp[]>('GetGjxxByIdFv', { ...loginFields(), strId, PageNo: 1, PageSize: 1 })

/** The fields that the company has set up for follow-ups on an object. */
export const GetGjBgzdFv = (strBdlb: string, strBdbh: string) =>
  serviceCall<FieldSettings[]>('GetGjBgzdFv', { ...loginFields(), strBdbh, strBdlb, strDbid: session.dbid })

/** The tags that can be chosen; with `one` only one at a time. */
export interface TagOffer {
  names: readonly string[]
  one?: boolean
}

/** No tags are an offer too, but no answer is none. */
const offered = (reply: Reply, names: readonly string[], one?: boolean): Reply<TagOffer> =>
  answered(reply, { names: names.filter(cleanText), one })

/** What customers' follow-ups are tagged with. */
export async function customerTags() {
  const reply = await valueNames('客户跟进标签')
  return offered(reply, reply.value ?? [])
}

/** The tags for an object. A customer's come as a list; others' as a text, with "1" where one alone can be chosen. */
export async function GetGjbqFv({ strBdlb, strBdbh }: Query): Promise<Reply<TagOffer>> {
  const { conn: strLj, token: strToken } = session
  const fields = { strLj, strToken, strBdbh, strBdlb }
  const reply = await serviceCall<{ mc: string }[] | string>('GetGjbqFv', fields)
  const { value } = reply
  if (typeof value !== 'string')
    return offered(
      reply,
      rowsOf({ value }).map(({ mc }) => mc),
    )
  return offered(reply, GetStrDataZH(value).split(','), reply.message === '1')
}

/** Adds a follow-up; `value` is its id. What isn't given goes empty. */
export const AddOrUpdateGjxxFv_V3 = (fields: RequestFields) =>
  serviceCall<string>('AddOrUpdateGjxxFv_V3', {
    ...loginFields(),
    Czlx: 1,
    strGjid: '',
    strBmcklx: '',
    strSfcl: 0,
    strSfgxcl: 0,
    strDjsj: presentTime(),
    ...FieldValuePacking([], 6),
    ...fields,
  })

/** `Czlx` 2 changes, 3 deletes the follow-up `strGjid`; what isn't given goes empty. */
export const AddOrUpdateGjxxFv = (Czlx: 2 | 3, fields: RequestFields) =>
  serviceCall('AddOrUpdateGjxxFv', {
    ...loginFields(),
    Czlx,
    strGjid: '',
    strBdlb: '',
    strBdbh: '',
    strGjfs: '',
    strGjnr: '',
    sftx: 0,
    strTxfw: '',
    strTxsj: '',
    strTxbmbh: '',
    strTxrbh: '',
    strTxnr: '',
    strBmcklx: '',
    strGjbq: '',
    strSfzqtx: '',
    strJgsz: '',
    strJgdw: '',
    strSfcl: 0,
    strSfgxcl: 0,
    ...fields,
  })

export const deleteFollowUp = ({ id }: Pick<FollowUp, 'id'>) =>
  AddOrUpdateGjxxFv(3, { strGjid: id, strBdlb: '26' })

/**
 * The same for follow-ups on an entry of the enterprise directory, which have a way and a text alone: `Czlx` 1 adds one,
 * 2 changes, 3 deletes the follow-up `strGjid`. What isn't given goes empty.
 */
export const AddOrUpdateQymcGjxxFv = (Czlx: 1 | 2 | 3, fields: RequestFields) =>
  serviceCall<string>('AddOrUpdateQymcGjxxFv', {
    ...loginFields(),
    Czlx,
    strGjid: '',
    strBdlb: '',
    strBdbh: '',
    strGjfs: '',
    strGjnr: '',
    strDjsj: Czlx === 3 ? '' : presentTime(),
    ...fields,
  })

/** Where the lists of follow-ups differ. */
interface RowStyle {
  /** Address of the follower's photo. */
  photo: string
  /** How the time is written. */
  time?: typeof timeOf
  /** Characters of the longest way that is shown whole. */
  way?: number
  /** Calls can be listened to; elsewhere they are texts like the others. */
  calls?: boolean
  /** Pictures are shown with the texts. */
  pictures?: boolean
}

/** A follow-up ready to be shown. */
export function followUpRow(sent: FollowUp, { photo, time = timeOf, way = 18, calls, pictures }: RowStyle) {
  const followUp = given(sent)
  const { bdlb, gjfs, gjlx, duration } = followUp
  return {
    ...followUp,
    photo,
    gjsj: time(followUp.gjsj),
    gjrmc: cut(followUp.gjrmc, 5),
    gjbmmc: cut(followUp.gjbmmc, 13),
    gjfs: cut(gjfs, way),
    gjlx: gjlx === 'undefined' ? '' : (gjlx ?? ''),
    gldxnr: objectName(sent.gldxnr, bdlb === '18' ? '详情' : ''),
    gjnr: linesOf(sent.gjnr),
    call: calls && isCall(gjfs) ? { address: recording(sent.gjnr), length: callLength(duration) } : undefined,
    pinned: Number(followUp.pxbh) > 0,
    pictures: storedPictures(pictures ? followUp.tplist : []),
  }
}
export type FollowUpRow = ReturnType<typeof followUpRow>
