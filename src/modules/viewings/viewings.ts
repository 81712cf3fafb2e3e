import type { LinkedObject } from '@/designs/company/linkedObject'
import { storedPictures } from '@/designs/media/storedPictures'
import type { FormRecord } from '@/designs/records/records'
import type { Query } from '@/framework/pages'
import { hostedFile } from '@/service/addresses'
import { fileHostCall, type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { timeOf } from '@/utils/dates'
import { GetTimeStr, given } from '@/utils/util'
import { listFilters } from './listFilters'

/** Records that were shown to somebody; it belongs to a customer or to another record. */
interface Viewing extends LinkedObject {
  id: string
  dksj?: string
  /** The evaluation. */
  dkpj?: string
  /** Who led it: numbers, names, photo. */
  dkbmbh?: string
  dkrbh?: string
  dkrmc?: string
  dkbmmc?: string
  dkrzstp?: string
  /** Who entered it: numbers of department and employee, in the list of all viewings under other names. */
  djbmbh?: string
  djrbh?: string
  ykbmbh?: string
  ykrbh?: string
  /** What was shown: category, numbers joined by ",", and how many. */
  dkbdlb?: string
  dkbdbh?: string
  dpl?: string
  /** Its object's kind, and what opens a record. */
  bdmc?: string
  newsfygj?: string
  newsfytx?: string
  tplist?: { id: string; tplj?: string }[]
}

/** One page of the viewings of the object that a page was opened with. */
export const GetDkxxByBdlbBdbhFv = ({ strBdlb, strBdbh }: Query, PageNo: number, PageSize = 10) =>
  serviceCall<Viewing[]>('GetDkxxByBdlbBdbhFv', { ...loginFields(), strBdlb, strBdbh, PageNo, PageSize })

export const viewingFilters = { ...listFilters, strGjzlx: 'dkpj' }

/** One page of the viewings that the user may see. */
export const GetDkxxListFv = (filters: typeof viewingFilters, PageNo: number) =>
  serviceCall<Viewing[]>('GetDkxxListFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

const shownRecords = (operation: string, named: string[]) => (query: Query, PageNo: number) =>
  serviceCall<FormRecord[]>(operation, {
    ...loginFields(),
    ...Object.fromEntries(named.map(name => [name, query[name]])),
    PageNo,
    PageSize: 10,
  })

/** One page of the records with these numbers. */
export const GetDkxqSubListFv = shownRecords('GetDkxqSubListFv', ['strBdbh', 'strBdlb'])

/** One page of the records of the viewing that belongs to this object, time and leader. */
export const GetDkxqListFv = shownRecords('GetDkxqListFv', ['strBdbh', 'strDksj', 'strDkrbh', 'strDkbmbh'])

/** One viewing, for editing. */
export const GetDkxxByIdFv = (strDkid: string, strBdlb: string) =>
  serviceCall<Viewing[]>('GetDkxxByIdFv', { ...loginFields(), strDkid, strBdlb })

const viewingFields = (Czlx: 1 | 2 | 3, fields: RequestFields): RequestFields => ({
  ...loginFields(),
  Czlx,
  strBdlb: '',
  strBdbh: '',
  strDkbdbh: '',
  strDkbdlb: '14',
  strDksj: '',
  strDkpj: '',
  strDkid: '',
  ...fields,
})

/** `Czlx` 1 adds a viewing, 2 changes the viewing `strDkid`. What isn't given goes empty. */
export const ModifyDkjlFv = (Czlx: 1 | 2, fields: RequestFields) =>
  serviceCall<string>('ModifyDkjlFv', viewingFields(Czlx, fields))

/** Deletes one, with its pictures; the list of one object names that. */
export const deleteViewing = ({ id: strDkid }: Pick<Viewing, 'id'>, { strBdlb, strBdbh }: Query = {}) =>
  fileHostCall('ModifyDkjlFv', viewingFields(3, { strDkid, strBdlb, strBdbh }))

/** The records that an appointment was made for. */
export const GetYkZDkxqFv = ({ strBdlb, strBdbh, strYkbdlb, strYkbdbh, strYkid }: Query) =>
  serviceCall<FormRecord[]>('GetYkZDkxqFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    strYkbdlb,
    strYkbdbh,
    strYkid,
  })

/** Adds the viewing that the appointment `strYkid` has led to. */
export const ModifyDkjlFv_V1 = (fields: RequestFields) =>
  serviceCall<string>('ModifyDkjlFv_V1', viewingFields(1, fields))

/** A viewing ready to be shown. */
export function viewingRow(sent: Viewing) {
  const viewing = given(sent)
  return {
    ...viewing,
    object: { ...viewing, sfygj: viewing.newsfygj, sfytx: viewing.newsfytx },
    photo: hostedFile(viewing.dkrzstp),
    // Its author's own words, whatever they are.
    dkpj: sent.dkpj,
    dksj: timeOf(viewing.dksj),
    /** By which the service finds it again. */
    strDksj: GetTimeStr(viewing.dksj, 0, 23),
    pictures: storedPictures(viewing.tplist),
  }
}
export type ViewingRow = ReturnType<typeof viewingRow>
