import { session } from '@/service/session'

/** Puts the signed-in employee's name, telephone and QR code on a poster of 750 × 1334. */
export function drawPoster(context: CanvasRenderingContext2D, { code }: { code?: HTMLImageElement }) {
  context.font = '22px sans-serif'
  context.fillStyle = '#fff'
  context.fillText(session.dlygxm, 10, 1264)
  context.fillText(session.dlygdh, 10, 1304)
  if (code) context.drawImage(code, 600, 1184, 140, 140)
}
