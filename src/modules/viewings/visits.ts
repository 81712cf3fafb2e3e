import type { LinkedObject } from '@/designs/company/linkedObject'
import type { Option } from '@/designs/company/valueLists'
import type { FieldSettings } from '@/designs/configured-form/fieldSettings'
import { FieldValuePacking } from '@/designs/configured-form/FieldValuePacking'
import { storedPictures } from '@/designs/media/storedPictures'
import type { Query } from '@/framework/pages'
import { hostedFile } from '@/service/addresses'
import { fileHostCall, type RequestFields, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { timeOf } from '@/utils/dates'
import { given } from '@/utils/util'
import { listFilters } from './listFilters'

/** A meeting with a client, planned and then held; it belongs to a customer or to a record. */
export interface Visit extends LinkedObject {
  id: string
  /** Who entered it: names, photo, numbers of department and employee under one of two names; and when. */
  djrmc?: string
  djbmmc?: string
  djrzstp?: string
  djbmbh?: string
  djrbh?: string
  djbmbh2?: string
  djrbh2?: string
  djsj?: string
  /** Planned and actual time, place and remark. */
  yjdfsj?: string
  sjdfsj?: string
  dfdd?: string
  bz?: string
  /** "1" = it has taken place; "1" = it has been audited. */
  sfdf?: string
  sfsh?: string
  /** Its object's kind. */
  bdmc?: string
  tplist?: { id: string; tplj?: string }[]
}

/** One page of the visits of the object that a page was opened with. */
export const GetMfxxByBdlbBdbhFv = ({ strBdlb, strBdbh, strBdid }: Query, PageNo: number, PageSize = 10) =>
  serviceCall<Visit[]>('GetMfxxByBdlbBdbhFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    strBdid,
    PageNo,
    PageSize,
  })

export const visitFilters = {
  ...listFilters,
  strGjzlx: 'dfdd',
  /** Which of a visit's people: "djr" who entered, "shr" who audited it. */
  strBmlx: 'djr',
  /** "1" visited, "0" not; "1" audited, "0" not; category of the object. */
  strSfdf: '',
  strSfsh: '',
  strBdlb: '',
}

/** One page of the visits that the user may see. */
export const GetMfxxListFv = (filters: typeof visitFilters, PageNo: number) =>
  serviceCall<Visit[]>('GetMfxxListFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

/** The kinds of object that visits belong to. */
export async function GetMfGllxFv(): Promise<Option[]> {
  const kinds = await serviceCall<{ Name: string; Id: string }[]>('GetMfGllxFv', loginFields())
  return rowsOf(kinds).map(({ Name, Id }) => ({ label: Name, value: Id }))
}

/** One visit, for editing. */
export const GetMfxxByIdFv = (strMfid: string, strBdlb: string) =>
  serviceCall<Visit[]>('GetMfxxByIdFv', { ...loginFields(), strMfid, strBdlb })

/** The fields that the company has set up for visits to a record. */
export const GetYfBgzdFv = ({ strBdlb, strBdbh }: Query) =>
  serviceCall<FieldSettings[]>('GetYfBgzdFv', { ...loginFields(), strBdbh, strBdlb, strDbid: session.dbid })

const visitFields = (Czlx: number, fields: RequestFields): RequestFields => ({
  ...loginFields(),
  Czlx,
  strBdlb: '',
  strBdbh: '',
  strYjdfsj: '',
  strDfdd: '',
  strSjdfsj: '',
  strBz: '',
  strMfid: '',
  ...FieldValuePacking([], 6),
  strSfdf: 0,
  strSfsh: 0,
  ...fields,
})

/** `Czlx` 1 adds a visit, 2 changes the visit `strMfid`, 4 says how it went. `value` is its id. What isn't given goes empty. */
export const ModifyMfjlFv = (Czlx: 1 | 2 | 4, fields: RequestFields) =>
  serviceCall<string>('ModifyMfjlFv', visitFields(Czlx, fields))

/** Deletes one, with its pictures; the list of one object names that. */
export const deleteVisit = ({ id: strMfid }: Pick<Visit, 'id'>, { strBdlb, strBdbh }: Query = {}) =>
  fileHostCall('ModifyMfjlFv', visitFields(3, { strMfid, strBdlb, strBdbh }))

/** `strSfsh` "1" audits a visit, "0" takes that back. */
export const auditVisit = ({ id: strMfid }: Pick<Visit, 'id'>, strSfsh: '0' | '1') =>
  fileHostCall('ModifyMfjlFv', visitFields(5, { strMfid, strSfsh }))

/** A visit ready to be shown; `address` leads to its photo and pictures. */
export function visitRow(sent: Visit, address = hostedFile) {
  const visit = given(sent)
  return {
    ...visit,
    photo: address(visit.djrzstp),
    djsj: timeOf(visit.djsj),
    yjdfsj: timeOf(visit.yjdfsj),
    sjdfsj: timeOf(visit.sjdfsj),
    audit:
      visit.sfsh === '1'
        ? { text: '已审核', icon: 'yclgreen2', colour: 'var(--green)' }
        : { text: '未审核', icon: 'wsj', colour: 'var(--soft)' },
    pictures: storedPictures(visit.tplist, address),
  }
}
export type VisitRow = ReturnType<typeof visitRow>
