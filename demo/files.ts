/*
 * The files that the company has from the start, made from their names: documents that their programs
 * open, and call recordings.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { UploadedFile } from './operations.ts'

const page = (body: string) => `<html><meta charset="utf-8"><body>${body}</body></html>`

const documents: Record<string, [type: string, text: string]> = {
  txt: ['text/plain;charset=utf-8', '值班时间：9:00 至 18:00。\r\n每店至少两人，交接时登记钥匙。\r\n'],
  doc: ['application/msword', page('<h1>例会议程</h1><ol><li>上周成交</li><li>本周重点房源</li></ol>')],
  xls: [
    'application/vnd.ms-excel',
    page('<table><tr><th>小区</th><th>单价</th></tr><tr><td>翠湖花园</td><td>42000</td></tr></table>'),
  ],
  pdf: ['application/pdf', pdf('Floor plan: 3 bedrooms, 128 m2')],
}

/** A file of the asked kind, or nothing for a kind that the company hasn't got. */
export function makeFile(path: string): UploadedFile | undefined {
  const name = path.split('/').at(-1)!
  const kind = path.split('.').at(-1)!
  if (kind === 'wav') return { name, type: 'audio/wav', bytes: makeRecording() }
  // Three seconds in a living room.
  if (kind === 'mp4')
    return {
      name,
      type: 'video/mp4',
      bytes: new Uint8Array(readFileSync(join(import.meta.dirname, 'room.mp4'))),
    }
  const [type, text] = documents[kind] ?? []
  return text ? { name, type: type!, bytes: new TextEncoder().encode(text) } : undefined
}

function pdf(line: string): string {
  const content = `BT /F1 24 Tf 60 760 Td (${line}) Tj ET`
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${content.length}>>stream\n${content}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ]
  let text = '%PDF-1.4\n'
  const offsets = objects.map((object, i) => {
    const offset = text.length
    text += `${i + 1} 0 obj${object}endobj\n`
    return `${String(offset).padStart(10, '0')} 00000 n \n`
  })
  return `${text}xref\n0 6\n0000000000 65535 f \n${offsets.join('')}trailer<</Size 6/Root 1 0 R>>\nstartxref\n${text.length}\n%%EOF`
}

/** Four seconds of two voices, as tones: a WAV file with 8000 samples of one byte a second. */
export function makeRecording(): Uint8Array<ArrayBuffer> {
  const rate = 8000
  const length = 4 * rate
  const bytes = new Uint8Array(44 + length)
  const header = new DataView(bytes.buffer)
  const text = (offset: number, value: string) => bytes.set(new TextEncoder().encode(value), offset)
  text(0, 'RIFF')
  header.setUint32(4, 36 + length, true)
  text(8, 'WAVEfmt ')
  header.setUint32(16, 16, true)
  header.setUint16(20, 1, true)
  header.setUint16(22, 1, true)
  header.setUint32(24, rate, true)
  header.setUint32(28, rate, true)
  header.setUint16(32, 1, true)
  header.setUint16(34, 8, true)
  text(36, 'data')
  header.setUint32(40, length, true)
  for (let i = 0; i < length; i++) {
    const second = i / rate
    const pitch = second % 2 < 1 ? 180 : 260
    const syllable = Math.max(0, Math.sin(second * 20))
    bytes[44 + i] = 128 + 50 * syllable * Math.sin(2 * Math.PI * pitch * second)
  }
  return bytes
}
