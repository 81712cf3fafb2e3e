import { picture, recording } from '@/service/addresses'
import { shortExactTime } from '@/utils/dates'
import { cut, getDuration, given } from '@/utils/util'

/** A call through the company's switchboard. */
export interface Call {
  /** Who dialled: number, department's number, names and photo. */
  ygbh: string
  bmbh: string
  ygmc?: string
  bmmc?: string
  ygtp?: string
  startTime?: string
  endTime?: string
  /** Seconds. */
  duration?: string
  recordUrl?: string
  /** Kind and name of the object that it was about, its category and id. */
  gldxlx?: string
  gldxnr?: string
  blz1: string
  blz2: string
  /** How it ended, in words. */
  blz4?: string
}

/** Is this follow-up a call through the switchboard? Its text is the path of its recording. */
export const isCall = (gjfs?: string) => gjfs === '隐号通话'

/** "1分15秒" */
export const callLength = (duration: Call['duration']) => getDuration(Number(duration) || 0)

/** A call ready to be shown. */
export function callRow(sent: Call, { time = shortExactTime } = {}) {
  const call = given(sent)
  return {
    ...call,
    photo: picture(call.ygtp),
    bmmc: cut(call.bmmc, 13, 14),
    startTime: time(call.startTime),
    shownEnd: time(call.endTime),
    duration: callLength(call.duration),
    recordUrl: recording(call.recordUrl),
    object: { bdlb: call.blz1, bdbh: call.blz2, gldxnr: call.gldxnr },
  }
}
export type CallRow = ReturnType<typeof callRow>
