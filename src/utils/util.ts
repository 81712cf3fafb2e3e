import { dayFromToday, dayInWords, isBefore, presentTime, readTime, today, twoDigits } from './dates'
import { log } from './log'

/** What may stand where a text is expected. */
export type TextLike = string | number | null | undefined

export const textOf = (value: TextLike) => String(value ?? '')

/**
 * The present date or time as text:
 * 0 the UTC time stamp that the privacy-number calls are signed with, 1 YYYY-MM-DD, 2 YYYY年M月D日,
 * 3 and 5 YYYY-MM-DD HH:mm:ss, 4 YYYY-M-D like the other end of a week, `fun_date(6)`.
 */
export function getTime(mode: 0 | 1 | 2 | 3 | 4 | 5 = 3) {
  switch (mode) {
    case 0:
      return new Date().toISOString().replace(/\.\d+/, '')
    case 1:
      return today()
    case 2:
      return dayInWords(today())
    case 4:
      return fun_date(0)
    default:
      return presentTime()
  }
}

/** The date so many days from today, as YYYY-M-D. */
export const fun_date = dayFromToday

/** 1 yesterday, 2 today, 3 tomorrow, as YYYY-M-D. */
export const getYesdayToday = (day: 1 | 2 | 3) => fun_date(day - 2)

/** "星期一" and so on; empty when the text is no date. */
export function getWeek(date: TextLike) {
  const day = readTime(date)?.getDay()
  return day === undefined ? '' : `星期${'天一二三四五六'[day]}`
}

/** A part of a service time as it came, by which the service knows it again. What pages show is written by `dates.ts`. */
export const GetTimeStr = (time: TextLike, from: number, to: number) =>
  textOf(time).replace('T', ' ').slice(from, to)

/** The time between two moments as HH:mm:ss, the hours not limited to 24; empty unless the end is the later one. */
export function TimeDifference(start: TextLike, end: TextLike) {
  const ms = Number(readTime(end)) - Number(readTime(start))
  if (!(ms > 0)) return ''
  const seconds = Math.floor(ms / 1000)
  return [seconds / 3600, (seconds / 60) % 60, seconds % 60]
    .map(part => twoDigits(Math.floor(part)))
    .join(':')
}

export const TimeDifference2 = (a: TextLike, b: TextLike) => (isBefore(a, b) ? '已过期' : '待处理')

export const TimeDifference3 = (a: TextLike, b: TextLike) => (isBefore(a, b) ? '1' : '0')

/** 3725 seconds are "1小时2分5秒". */
export function getDuration(seconds: number) {
  const parts = [
    [seconds / 86400, '天'],
    [(seconds / 3600) % 24, '小时'],
    [(seconds / 60) % 60, '分'],
    [seconds % 60, '秒'],
  ] as const
  // When all are 0, findIndex gives -1 and the seconds stay.
  const first = parts.findIndex(([amount]) => amount >= 1)
  return parts
    .slice(first)
    .map(([amount, unit]) => Math.floor(amount) + unit)
    .join('')
}

export const SubingStr = (text: TextLike, length: number) => textOf(text).slice(0, length)

export const SubingStr2 = (text: TextLike, from: number, to: number) => textOf(text).slice(from, to)

/** What lists show of names: one of more than `over` characters ends in "..." */
export function cut(text: TextLike, over: number, kept = over - 1) {
  const whole = textOf(text)
  return whole.length > over ? `${whole.slice(0, kept)}...` : whole
}

// The service joins the values of a list with ";" or ",", often with one more at the end.

export const GetStrData = (list: TextLike) => textOf(list).replace(/;$/, '')

export const GetStrDataZH = (list: TextLike) => textOf(list).replace(/,$/, '')

export const GetStrDataTH = (list: TextLike) => textOf(list).replaceAll(';', ',')

export const GetStrDataDH = GetStrDataTH

export const GetStrDataFd = (list: TextLike) => textOf(list).replaceAll(',', ';')

/** How often a regular expression matches. */
export const countCharacter = (text: TextLike, pattern: string) =>
  textOf(text).match(new RegExp(pattern, 'g'))?.length ?? 0

export function getFileExtension(fileName: unknown) {
  if (typeof fileName === 'string' && fileName) return /\.([^.]*)$/.exec(fileName)?.[1] ?? ''
  log('warn', 'getFileExtension was called without a file name')
  return ''
}

/** Hides a phone number but for its first three digits and the last. */
export function getPhoneStr(phone: TextLike) {
  const digits = textOf(phone)
  return digits.length > 7 ? `${digits.slice(0, 3)}*******${digits.slice(-1)}` : '*******'
}

export const toFix = (value: number | string, digits: number) => Number(value).toFixed(digits)

/** A stored text as typed; the service ends its lines in its own way. */
export const linesOf = (text: TextLike) => textOf(text).replaceAll('\r\n', '\n')

/** What stands in a link that leads nowhere: nothing was chosen, or it has been deleted since. */
export const missingLinks = ['编号为空', '对象已删除']

const nothing: readonly unknown[] = ['暂无', ...missingLinks]

/** A service text fit for display: its words for nothing are no text, and lines end in a line feed alone. */
export const cleanText = (text: TextLike) => (nothing.includes(text) ? '' : linesOf(text))

/** A row without the members in whose place the service says that there is nothing. */
export const given = <Row extends object>(row: Row) =>
  Object.fromEntries(Object.entries(row).filter(([, member]) => !nothing.includes(member))) as Row

const lineEnd = /(<br\s*\/?>|<\/(p|div|li|h\d|tr)>)\n?/gi
/** "单价<5万, 面积>90平" holds none. */
const tag = /<\/?[a-z][a-z\d]*(\s+[a-z-]+(=("[^"]*"|'[^']*'|[^\s"'>]+))?)*\s*\/?>/gi

const character = (entity: string) =>
  new DOMParser().parseFromString(`<p>${entity}`, 'text/html').body.textContent

/** A text in which "&lt;" and the like stand for their characters. It stays a text, whatever they spell. */
export const decodeEntities = (text: string) => text.replace(/&#?\w+;/g, character)

/** What a text says whose author may have had an editor with markup: in its lines, and with its blanks. */
export const plainText = (html: TextLike) =>
  decodeEntities(cleanText(html).replace(lineEnd, '\n').replace(tag, '')).replaceAll('\u00a0', ' ').trimEnd()

/**
 * Tags, comments and the like, however careless, as the group; and each "<" that begins none: "利率<LPR的可以做，月供>5千"
 * is all text, and so is "利率<LPR 5年期>", since no attribute begins with a digit or a Chinese character.
 */
const signs =
  /(<(?:[!?][a-z[-][^>]*>?|\/?[a-z][\w-]*(?::\w+)?(?:[\s/]+(?:[^\s/\d<>\u0080-\uffff](?:[^<>]*|(?:"[^"]*"|'[^']*'|[^<>"'])*))?)?>))|</gi

/** HTML in which a "<" that begins no tag is written as the text that it is: browsers lose what follows it. */
export const soundHtml = (html: string) => html.replace(signs, (_, tag?: string) => tag ?? '&lt;')

const withoutTags = (html: string) => html.replace(signs, (sign, tag?: string) => (tag ? '' : sign))

/** An HTML text on one line, without tags and entities. "首付<30万,月供>5千" holds no tag. */
export const onOneLine = (html: TextLike) =>
  withoutTags(
    textOf(html).replace(/&lt;((?:(?!&lt;).)*?)&gt;/gis, (span, inner) =>
      withoutTags(`<${inner}>`) ? span : '',
    ),
  )
    .replace(/&(nbsp|#160);/g, ' ')
    .replace(/&(quot|amp|lt|gt|#8226);/g, '')
    .replace(/[\s\b]+/g, ' ')
    .trim()

/** The same as an excerpt, which has no room for blanks. */
export const delHtmlTag = (html: TextLike) => onOneLine(html).replaceAll(' ', '')

/** Do two texts say the same? What was sent may come back with markup, and "&" as "&amp;". */
export const isSameText = (one: TextLike, other: TextLike) => {
  const [a, b] = [one, other].map(text => delHtmlTag(decodeEntities(textOf(text))))
  return a === b
}

/** The names of the emoji pictures, in the order in which they are offered. */
export const emojiNames = (
  '微笑 呲牙 偷笑 发呆 抠鼻 流泪 擦汗 亲亲 坏笑 疑问 握手 抱拳 拳头 勾引 OK NO 胜利 差劲 强 弱 色 害羞 委屈 可怜 ' +
  '再见 晕 奋斗 鄙视 睡 衰 爱心 心碎 蛋糕 药 菜刀 咖啡 啤酒 示爱 炸弹 便便'
).split(' ')

/** Their codes, such as "[微笑]"; the group is the picture's name. */
export const emojiCode = new RegExp(`\\[(${emojiNames.join('|')})\\]`, 'g')

/** Puts pictures in the place of codes like "[微笑]". `root` is the address of the static files. The result is HTML. */
export const GetEmoji = (text: TextLike, root: string) =>
  textOf(text).replace(emojiCode, `<img src="${root}/fvxcxtp/emoji/$1.png" width="20" height="20">`)
