import { addressUnder, staticFile } from '@/service/addresses'
import { serviceCall, singleRow } from '@/service/call'
import { loginFields, session } from '@/service/session'
import { dayOf } from '@/utils/dates'
import { given, textOf } from '@/utils/util'

/** A poster of the library: its picture and theme. */
interface Poster {
  id: string
  tplj?: string
  zt?: string
}

/** Theme, category and order of the library, as it opens. */
export const posterFilters = () => ({ strZt: '', strLx: '', strSort: '' })

export const GetHbListFv = ({ strZt, strLx, strSort }: ReturnType<typeof posterFilters>, PageNo: number) =>
  serviceCall<Poster[]>('GetHbListFv', { ...loginFields(), strZt, strLx, strSort, PageNo, PageSize: 9 })

export const GetHbZtListFv = ({ strGjz }: { strGjz: string }, PageNo: number) =>
  serviceCall<{ ztname?: string }[]>('GetHbZtListFv', { ...loginFields(), strGjz, PageNo, PageSize: 15 })

/** Puts the signed-in employee's name, telephone and QR code on a poster of 750 × 1334. */
export function drawPoster(context: CanvasRenderingContext2D, { code }: { code?: HTMLImageElement }) {
  context.font = '22px sans-serif'
  context.fillStyle = '#fff'
  context.fillText(session.dlygxm, 10, 1264)
  context.fillText(session.dlygdh, 10, 1304)
  if (code) context.drawImage(code, 600, 1184, 140, 140)
}

/** What the poster about a deal says. */
interface GoodNews {
  /** A line of its own, in the place of the customer's name. */
  xbms?: string
  khmc?: string
  /** "2" also names amount, maker and day. */
  xblx?: string
  htje?: string
  cjrmc?: string
  cjrq?: string
}

export async function getGzqXbFv(strCjid = '') {
  const reply = await serviceCall<GoodNews[]>('getGzqXbFv', { ...loginFields(), strCjid })
  return singleRow(reply, given)
}

/** Address of the picture of the company's QR code; empty when there is none. */
export async function GetWzQrcodeFv() {
  const { code, value } = await serviceCall<string>('GetWzQrcodeFv', {
    ...loginFields(),
    strDbid: session.dbid,
  })
  return code === '1000' ? addressUnder(staticFile('/'), textOf(value)) : ''
}

/** The lines of the good news, above and below the QR code. */
export function goodNewsLines({ xbms, khmc = '', xblx, htje = '', cjrmc = '', cjrq }: GoodNews) {
  const line = xbms || `${khmc}签约成交!`
  return xblx === '2'
    ? { above: [line, `金额:${htje}元`], below: `${cjrmc} ${dayOf(cjrq)}` }
    : { above: [line], below: '感谢信任 携手共赢!' }
}

/** Puts the good news on its background of 356 × 776. */
export function drawGoodNews(context: CanvasRenderingContext2D, news: GoodNews, code?: HTMLImageElement) {
  const { above, below } = goodNewsLines(news)
  context.fillStyle = '#cf392b'
  context.textAlign = 'center'
  context.font = '26px sans-serif'
  context.fillText('热烈祝贺', 178, 300)
  context.font = '15px sans-serif'
  above.forEach((line, index) => context.fillText(line, 178, 335 + 30 * index))
  const y = 335 + 30 * above.length
  if (code) context.drawImage(code, 113, y, 130, 130)
  context.fillText(below, 178, code ? y + 150 : y)
}
