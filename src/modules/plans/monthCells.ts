/** A day of the month strip, or of a week that reaches into the month. */
export interface MonthCell {
  month: 'pre' | 'current' | 'next'
  date: number
  /** "日" to "六", for the month's own days. */
  weekday?: string
}

export const getDateLen = (year: number, month: number) => new Date(year, month, 0).getDate()

/** A month in weeks from Sunday on: five of them, or up to its last day where five don't hold it. */
export function monthCells(year: number, month: number): MonthCell[] {
  const before = new Date(year, month - 1).getDay()
  const end = before + getDateLen(year, month)
  return Array.from({ length: Math.max(35, end) }, (_, place) => {
    const day = new Date(year, month - 1, 1 - before + place)
    const date = day.getDate()
    if (place < before) return { month: 'pre', date }
    if (place >= end) return { month: 'next', date }
    return { month: 'current', date, weekday: '日一二三四五六'[day.getDay()] }
  })
}
