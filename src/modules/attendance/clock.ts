import { namedOptions } from '@/designs/company/valueLists'
import { twoDigits } from '@/utils/dates'

const range = (first: number, last: number, label: (number: number) => string = String) =>
  namedOptions(Array.from({ length: last - first + 1 }, (_, place) => label(first + place)))

export const halves = namedOptions(['上午', '下午'])
export const sixty = range(0, 59, twoDigits)
export const dayHours = range(0, 23, twoDigits)

/** The hours of half a day; noon is the twelfth of the morning. */
export const hoursOf = (half?: string) => (half === '下午' ? range(1, 11) : range(0, 12))

/** Where the wheels of half day, hour and minute stand at a time. */
export function wheelsAt(time: Date) {
  const hour = time.getHours()
  return [hour > 12 ? '下午' : '上午', String(hour > 12 ? hour - 12 : hour), twoDigits(time.getMinutes())]
}

/** The hour of the day, with two digits. */
export const hourOf = (half = '', hour = '') => twoDigits(Number(hour) + (half === '下午' ? 12 : 0))
