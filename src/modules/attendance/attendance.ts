import type { Person } from '@/designs/company/departments'
import { noReply, rowsIn, rowsOf, serviceCall } from '@/service/call'
import { loginFields, readerFields, session } from '@/service/session'
import { dayOf, readTime, today } from '@/utils/dates'

/** When somebody came ("上班") or went ("下班"), or a note about a day ("考勤说明"). */
export interface ClockRecord {
  id: string
  kqlx: string
  /** When it happened, and when it should have. */
  fhsj?: string
  wcsj?: string
  kqrq?: string
  kqsm?: string
  /** Whose it is. */
  kqbmbh?: string
  kqbmmc?: string
  kqrbh?: string
  kqygxm?: string
}

/** A month's records; `month` is YYYY-MM. */
const GetDzkqByYgidFv = ({ ygbh, bmbh }: Person, month: string) =>
  serviceCall<ClockRecord[]>('GetDzkqByYgidFv', {
    lj: session.conn,
    ygbh,
    bmbh,
    strYear: month.slice(0, 4),
    strMonth: Number(month.slice(5)),
  })

/** The first ten records of a day (YYYY-MM-DD). There may be none. */
export async function GetKqglListFv({ ygbh, bmbh }: Person, date: string) {
  const [year, month, day] = date.split('-').map(Number)
  const reply = await serviceCall<ClockRecord[]>('GetKqglListFv', {
    ...readerFields(),
    year,
    month,
    day,
    strbmbh: bmbh,
    strygbh: ygbh,
    PageNo: 1,
    PageSize: 10,
  })
  return { ...reply, value: rowsIn(reply) }
}

/** One record, for editing. */
export const GetKqglByIdFv = (strKqid: string) =>
  serviceCall<ClockRecord[]>('GetKqglByIdFv', { ...loginFields(), strKqid })

/** Adds a note about a day. The service files it under the user. */
export const AddKqsmFv = (strKqrq: string, strKqsm: string) =>
  serviceCall<string>('AddKqsmFv', { ...loginFields(), strKqrq, strKqsm })

/** Changes a note. */
export const UppdateKqsmFv = (strKqid: string, strKqsm: string) =>
  serviceCall('UppdateKqsmFv', { ...loginFields(), strKqid, strKqsm })

/** Changes a clock record: its two times (HH:mm, or empty) and its note. */
export function ModifyKqglFv(
  strKqid: string,
  record: Partial<ClockRecord> & { clocked: string; scheduled: string; strKqsm: string },
) {
  const [strHour, strMinute] = record.clocked.split(':')
  const [strHours, strMinutes] = record.scheduled.split(':')
  return serviceCall('ModifyKqglFv', {
    lj: session.conn,
    Czlx: 2,
    strToken: session.token,
    strKqid,
    strKqlx: record.kqlx,
    strBmbh: record.kqbmbh,
    strYgbh: record.kqrbh,
    strKqrq: record.kqrq,
    strHour,
    strMinute,
    strHours,
    strMinutes,
    strKqsm: record.strKqsm,
  })
}

/** "迟到", "早退" or "正常"; empty where there is nothing to judge. */
export function statusOf<Time extends string | number>(kqlx: string, clocked?: Time, scheduled?: Time) {
  if (kqlx === '下班') return !clocked || (scheduled && clocked < scheduled) ? '早退' : '正常'
  if (kqlx !== '上班' || !clocked) return ''
  return scheduled && clocked > scheduled ? '迟到' : '正常'
}

export const colours = { normal: '#53D3A8', wrong: '#FF6B79' }

/** The colours of the days of a month: whoever came and went in time at least once had a normal day. */
export function marksOf(records: readonly ClockRecord[]) {
  const days = new Map<string, Set<string>>()
  for (const { kqrq, kqlx, fhsj, wcsj } of records) {
    if (kqlx === '考勤说明') continue
    const day = dayOf(kqrq)
    const normal = days.get(day) ?? new Set()
    // Some services leave out the day.
    const [clocked, scheduled] = [fhsj, wcsj].map(time =>
      time ? Number(readTime(time) ?? readTime(`${day} ${time}`) ?? 0) : 0,
    )
    if (statusOf(kqlx, clocked, scheduled) === '正常') normal.add(kqlx)
    days.set(day, normal)
  }
  // The day isn't over yet.
  return Object.fromEntries(
    [...days]
      .map(([day, normal]) => [day, normal.size === 2 ? colours.normal : colours.wrong] as const)
      .filter(([day, colour]) => day !== today() || colour === colours.normal),
  )
}

/** The same for somebody's month; nothing when no answer came. */
export async function monthMarks(person: Person, month: string) {
  const reply = await GetDzkqByYgidFv(person, month)
  return reply.code === noReply ? undefined : marksOf(rowsOf(reply))
}
