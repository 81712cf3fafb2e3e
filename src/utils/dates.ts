import type { TextLike } from './util'

/*
 * The service's times are texts, in the time of China: the present in the same form, what pages show of them, and at the
 * end the way to a `Date` and back, for what has to be compared or worked out.
 */

/** 2024-03-05 */
export const today = () => dateText(now())

/** 2024-03-01 */
export const firstOfMonth = () => `${today().slice(0, 8)}01`

/** 2024-03-05 08:09:10 */
export function presentTime() {
  const time = now()
  return `${dateText(time)} ${clockText(time)}`
}

/** The day so many days from today, 2024-3-4: without zeros, as it has always been sent. */
export function dayFromToday(days: number) {
  const date = now()
  date.setDate(date.getDate() + days)
  return `${date.getFullYear()}-${date.getMonth() + 1}-${date.getDate()}`
}

export const yesterday = () => dayFromToday(-1)
export const tomorrow = () => dayFromToday(1)

// What pages show of a service time; an absent one is an empty text.

/** 2024年3月5日 */
export function dayInWords(day: TextLike) {
  const date = readTime(day)
  return date ? `${date.getFullYear()}年${date.getMonth() + 1}月${date.getDate()}日` : ''
}

/** A service time with all its zeros: "2024/5/6 8:00:00" is "2024-05-06 08:00:00". Other texts stay. */
export function fullTime(time: TextLike) {
  const text = String(time ?? '').replace('T', ' ')
  if (!readTime(text)) return text
  return text
    .replace('日', '')
    .replace(/[/年月]/g, '-')
    .replace(/[- :](?=\d(\D|$))/g, '$&0')
}

const part = (from: number, to: number) => (time: TextLike) => fullTime(time).slice(from, to)

/** 2024-03-05 */
export const dayOf = part(0, 10)
/** 24-03-05 */
export const shortDay = part(2, 10)
/** 2024-03-05 08:09 */
export const timeOf = part(0, 16)
/** 24-03-05 08:09 */
export const shortTime = part(2, 16)
/** 2024-03-05 08:09:10 */
export const exactTime = part(0, 19)
/** 24-03-05 08:09:10 */
export const shortExactTime = part(2, 19)
/** 08:09 */
export const clockOf = part(11, 16)

/**
 * The present on the clocks of China, in whose time the service writes, wherever the phone is. As a local time, like what
 * `readTime` reads: the two can be compared. The phone's own clock is for what never leaves the phone.
 */
export function now() {
  const china = new Date(Date.now() + 8 * 3_600_000)
  return new Date(
    china.getUTCFullYear(),
    china.getUTCMonth(),
    china.getUTCDate(),
    china.getUTCHours(),
    china.getUTCMinutes(),
    china.getUTCSeconds(),
    china.getUTCMilliseconds(),
  )
}

const timeForm =
  /^(\d{4})[-/年](\d{1,2})[-/月](\d{1,2})日?(?:[T ](\d{1,2}):([0-5]?\d)(?::([0-5]?\d(?:\.\d+)?))?)?$/

/**
 * Reads the dates and times that the service and this module write, all of them as local time.
 * The built-in parser takes YYYY-MM-DD for UTC, and some phones refuse the other forms.
 */
export function readTime(text: TextLike): Date | undefined {
  const parts = timeForm.exec(String(text ?? '').trim())
  if (!parts) return
  const [, year, month, day, hours = 0, minutes = 0, seconds = 0] = parts
  const date = [Number(year), Number(month) - 1, Number(day)] as const
  const time = new Date(...date, Number(hours), Number(minutes), 0, Math.round(Number(seconds) * 1000))
  // 31 February would become a day of March.
  if (time.getMonth() === date[1] && time.getDate() === date[2]) return time
}

export const isBefore = (one: TextLike, other: TextLike) => Number(readTime(one)) < Number(readTime(other))

/** Hours, minutes, months and days as texts: 7 is "07". */
export const twoDigits = (number: number) => String(number).padStart(2, '0')

/** YYYY-MM-DD */
export const dateText = (date: Date) =>
  `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`

/** HH:mm:ss */
export const clockText = (date: Date) =>
  [date.getHours(), date.getMinutes(), date.getSeconds()].map(twoDigits).join(':')
