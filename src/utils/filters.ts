import { type TextLike, textOf } from './util'

function shorten(text: TextLike, from: number, to: number) {
  const whole = textOf(text)
  return whole.slice(from, to) + (whole.length > to - from ? '...' : '')
}

/** What views do to texts while they draw. The utilities of the same names are for page logic. */
export const filters = {
  numberFormat: (number: number) => number.toFixed(2),

  /** The range, with "..." when the text is longer; the first mark of a metro and of a bus stop are left out. */
  SubingStr: (text: TextLike, from: number, to: number) =>
    shorten(textOf(text).replace('[地铁站]', '').replace('[公交站]', ''), from, to),

  SubingStr2: (text: TextLike, from: number, to: number) => textOf(text).slice(from, to),

  /** "阳光花园小区" becomes "阳光..小区". */
  SubingStr3: (text: string) => (text.length > 4 ? `${text.slice(0, 2)}..${text.slice(-2)}` : text),

  SubingStr4: shorten,

  getTags: (text: TextLike) => textOf(text).split(';'),

  /** Where the part begins, or -1. */
  IsContain: (text: TextLike, part: string) => textOf(text).indexOf(part),
}
