import type { LinkedObject } from '@/designs/company/linkedObject'
import type { Option } from '@/designs/company/valueLists'
import type { Query } from '@/framework/pages'
import { hostedFile } from '@/service/addresses'
import { type Reply, type RequestFields, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { timeOf } from '@/utils/dates'
import { GetStrData, given, textOf } from '@/utils/util'
import { listFilters } from './listFilters'

/** A time at which somebody is to be shown records; it belongs to a customer or to another record. */
export interface Appointment extends LinkedObject {
  id: string
  /** When it was entered, and for when it was made. */
  djsj?: string
  yksj?: string
  /** "1" = a viewing has come of it. */
  sfdk?: string
  /** Who entered it: numbers of department and employee. */
  djbmbh?: string
  djrbh?: string
  /** Who made it: numbers, names, photo. */
  ykbmbh?: string
  ykrbh?: string
  ykrmc?: string
  ykbmmc?: string
  ykrzstp?: string
  /** Title and text with which it is shared. */
  ykfxbt?: string
  ykfxnr?: string
  /** Its object's kind, and what opens a record. */
  bdmc?: string
  newsfygj?: string
  newsfytx?: string
  /**
   * What is to be seen: the category, then numbers, names, names and ids of their forms, and whether these keep
   * follow-ups and reminders, each joined by ",".
   */
  ykbdlb?: string
  ykbdbh?: string
  gldxnr2?: string
  bdmc2?: string
  newbdid2?: string
  sfygj2?: string
  sfytx2?: string
}

/** One page of the appointments of the object that a page was opened with. */
export const GetYkglListByBdlbBdbhFv = ({ strBdlb, strBdbh }: Query, PageNo: number, PageSize = 10) =>
  serviceCall<Appointment[]>('GetYkglListByBdlbBdbhFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    PageNo,
    PageSize,
  })

export const appointmentFilters = { ...listFilters, strGjzlx: 'ykfxbt' }

/** One page of the appointments that the user may see. */
export const GetYkglListFv = (filters: typeof appointmentFilters, PageNo: number) =>
  serviceCall<Appointment[]>('GetYkglListFv', { ...loginFields(), ...filters, PageNo, PageSize: 10 })

export const DeleteYkxxById = (strId: string) => serviceCall('DeleteYkxxById', { ...loginFields(), strId })

/** One appointment, for editing. */
export const GetYkxxByYkidFv = (strYkid: string) =>
  serviceCall<Pick<Appointment, 'yksj' | 'ykfxbt' | 'ykfxnr'>[]>('GetYkxxByYkidFv', {
    ...loginFields(),
    strYkid,
  })

/** `Czlx` 1 adds an appointment, 2 changes the time of `strYkid` and how it is shared. What isn't given goes empty. */
export const ModifyYkjlFv = (Czlx: 1 | 2, fields: RequestFields) =>
  serviceCall<string>('ModifyYkjlFv', {
    ...loginFields(),
    Czlx,
    strBdlb: '',
    strBdbh: '',
    strYkbdbh: '',
    strYkbdlb: '14',
    strYksj: '',
    strYkfxbt: '',
    strYkfxnr: '',
    strYkid: '',
    ...fields,
  })

/** The forms whose records an object can be shown: names and ids. */
export async function GetYkxxByBdlbBdbhFv({ strBdlb, strBdbh }: Query): Promise<Reply<Option[]>> {
  const fields = { ...loginFields(), strBdlb, strBdbh }
  const { value, ...reply } = await serviceCall<string>('GetYkxxByBdlbBdbhFv', fields)
  // Having none is no failure.
  if (['0001', '0002'].includes(reply.code)) return { ...reply, code: '1000', value: [] }
  const [names = [], ids = []] = textOf(value)
    .split('&&')
    .map(part => GetStrData(part).split(';'))
  const forms = names.map((label, place) => ({ label, value: ids[place] ?? '' }))
  return { ...reply, value: forms.filter(({ label, value }) => label && value) }
}

const parts = (joined?: string) => (joined ? joined.split(',') : [])

/** What is to be seen, each with the name of its form. */
function booked({ ykbdlb = '', ...row }: Appointment): (LinkedObject & { bdmc?: string })[] {
  const [ids, names] = [parts(row.ykbdbh), parts(row.gldxnr2)]
  const [forms, kinds] = [parts(row.newbdid2), parts(row.bdmc2)]
  const [followed, reminded] = [parts(row.sfygj2), parts(row.sfytx2)]
  // A name may hold a comma itself: nobody knows then which record it belongs to.
  if ([names, forms, kinds].some(({ length }) => length && length !== ids.length))
    return [{ bdlb: '', bdbh: '', gldxnr: row.gldxnr2 }]
  return names.map((gldxnr, i) => ({
    bdlb: ykbdlb,
    bdbh: ids[i]!,
    gldxnr,
    newbdid: forms[i],
    bdmc: kinds[i],
    sfygj: followed[i],
    sfytx: reminded[i],
  }))
}

/** An appointment ready to be shown. */
export function appointmentRow(sent: Appointment) {
  const appointment = given(sent)
  return {
    ...appointment,
    object: { ...appointment, sfygj: appointment.newsfygj, sfytx: appointment.newsfytx },
    booked: booked(appointment),
    state:
      appointment.sfdk === '1'
        ? { text: '已带看', icon: 'ysj', colour: '#ff6f61' }
        : { text: '未带看', icon: 'wsj', colour: 'var(--soft)' },
    photo: hostedFile(appointment.ykrzstp),
    djsj: timeOf(appointment.djsj),
    yksj: timeOf(appointment.yksj),
  }
}
export type AppointmentRow = ReturnType<typeof appointmentRow>
