/** A time as the service writes it: YYYY-MM-DDTHH:mm:ss, as the clocks of China show it. */
const written = (time: number) => new Date(time + 8 * 3_600_000).toISOString().slice(0, 19)

const moment = (time: string) => Date.parse(`${time}+08:00`)

/** The day `days` from today (before it, when negative): YYYY-MM-DD. */
export const day = (days = 0) => written(Date.now() + days * 86_400_000).slice(0, 10)

/** A time of such a day: `at(-1, '09:30')` is yesterday at half past nine. */
export const at = (days: number, time: string) => `${day(days)}T${time}:00`

/**
 * Such a time for what has happened: never still to come, at whatever hour the company is opened. Times that today
 * hasn't reached are moved to the two hours before now, in their order.
 */
export function past(days: number, time: string): string {
  const [wanted, midnight] = [moment(at(days, time)), moment(at(0, '00:00'))]
  if (wanted < midnight) return at(days, time)
  const room = Math.min(Date.now() - midnight, 7_200_000)
  const restOfDay = 1 - (wanted - midnight) / 86_400_000
  return written(Math.min(wanted, Date.now() - room * restOfDay))
}

/** The time `minutes` ago; without minutes, now. */
export const now = (minutes = 0) => written(Date.now() - minutes * 60_000)

/** The time `seconds` after another one. */
export const after = (time: string, seconds: number) => written(moment(time) + seconds * 1000)

/** A day as some pages send it, such as 2024-3-4, in the form of `day()`. */
const padded = (date: string) =>
  date
    .slice(0, 10)
    .trim()
    .split('-')
    .map(part => part.padStart(2, '0'))
    .join('-')

/** Whether a time lies on one of the days from `first` to `last`; an empty day is no limit. */
export const isBetween = (time: string, first: string, last: string) =>
  (!first || padded(time) >= padded(first)) && (!last || padded(time) <= padded(last))
