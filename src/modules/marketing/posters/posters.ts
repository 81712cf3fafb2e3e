import { serviceCall } from '@/service/call'
import { loginFields, session } from '@/service/session'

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

export const GetHbZtListFv = (strGjz: string, PageNo: number) =>
  serviceCall<{ ztname?: string }[]>('GetHbZtListFv', { ...loginFields(), strGjz, PageNo, PageSize: 15 })

/** Puts the signed-in employee's name, telephone and QR code on a poster of 750 × 1334. */
export function drawPoster(context: CanvasRenderingContext2D, { code }: { code?: HTMLImageElement }) {
  context.font = '22px sans-serif'
  context.fillStyle = '#fff'
  context.fillText(session.dlygxm, 10, 1264)
  context.fillText(session.dlygdh, 10, 1304)
  if (code) context.drawImage(code, 600, 1184, 140, 140)
}
