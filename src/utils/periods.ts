import { clockText, dateText, now } from './dates'

/** The Monday ("s") or Sunday ("e") of the week so many weeks from now. A Sunday counts to the week after it. */
export function getMonday(end: 's' | 'e', weeks = 0) {
  const date = now()
  date.setDate(date.getDate() - date.getDay() + (end === 's' ? 1 : 7) + weeks * 7)
  return dateText(date)
}

/** The first ("s") or last ("e") day of the month so many months from now. */
export function getCurrentMonth(end: 's' | 'e', months = 0) {
  const today = now()
  const month = today.getMonth() + months
  // Day 0 is the last day of the month before.
  return dateText(new Date(today.getFullYear(), end === 's' ? month : month + 1, end === 's' ? 1 : 0))
}

export const getLastMonthStartDate = () => getCurrentMonth('s', -1)

export const getLastMonthEndDate = () => getCurrentMonth('e', -1)

/** The first ("s") or last ("e") day of the year so many years from now, or both with "/" between them. */
export function getYear(end?: 's' | 'e', years = 0): string {
  const year = now().getFullYear() + years
  if (!end) return `${getYear('s', years)}/${getYear('e', years)}`
  return year + (end === 's' ? '-01-01' : '-12-31')
}

/** YYYY/MM/DD HH:mm:ss */
export const formatTime = (time: Date) => `${dateText(time).replaceAll('-', '/')} ${clockText(time)}`
