import { clockText, dateText, readTime, twoDigits } from '@/utils/dates'
import type { TextLike } from '@/utils/util'

/** A day and the half hour at which something begins. */
export interface Moment {
  date: string
  /** One of `HalfHourSlots`, unless it was stored elsewhere. */
  slot: string
}

export const HalfHourSlots = Array.from({ length: 34 }, (_, place) => {
  const hour = twoDigits(6 + Math.floor(place / 2))
  return `${hour}:${place % 2 ? '30' : '00'}`
})

/** A time of the service; without one both parts are empty. */
export function storedMoment(text: TextLike): Moment {
  const time = readTime(text)
  return { date: time ? dateText(time) : '', slot: time ? clockText(time).slice(0, 5) : '' }
}

/** As visits send it; empty unless both parts are there. */
export const momentText = ({ date, slot }: Moment) => (date && slot ? `${date} ${slot}` : '')

/** Do two texts name the same time? */
export const isSameTime = (one: TextLike, other: TextLike) =>
  Number(readTime(one) ?? 0) === Number(readTime(other) ?? 0)

/** What a moment lacks, in the words of the form. */
export function momentFault(of: string, { date, slot }: Moment) {
  if (!date) return `请选择${of}日期!`
  if (!slot) return `请选择${of}时间!`
}
