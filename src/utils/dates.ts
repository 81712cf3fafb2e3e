import { getTime, GetTimeStr, getYesdayToday, type TextLike } from './util'

/** 2024-03-05 */
export const today = () => getTime(1)

/** 2024-3-4, without zeros: so these two have always been sent. */
export const yesterday = () => getYesdayToday(1)
export const tomorrow = () => getYesdayToday(3)

/** 2024-03-05 08:09:10 */
export const presentTime = () => getTime(3)

const part = (from: number, to: number) => (time: TextLike) => GetTimeStr(time, from, to)

// What pages show of a service time; an absent one is an empty text.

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
