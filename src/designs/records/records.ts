import { openPage } from '@/framework/pages'
import type { Reply } from '@/service/call'
import { exactTime } from '@/utils/dates'
import { cleanText } from '@/utils/util'

/** A record of a form that the company configures. Beside these it has a text for each of its form's fields. */
export interface FormRecord {
  /** Both are the record's id; rows of other origin may have only one of them. */
  id?: string
  jlid?: string
  /** Its form, and whether that keeps follow-ups and reminders. */
  bdid?: string
  sfygj?: string
  sfytx?: string
  /** What a form shows once the record is chosen, and the fields that it takes over, followed by ";". */
  xzxscs?: string
  xzldtr?: string
  /** The fields that lists and pickers show, joined by ",". */
  xcxlbxsx?: string
  xcxlbxsx2?: string
  /** Picture; department, name and numbers of the owner; times of its entry and of the latest follow-up. */
  tp?: string
  djbmmc?: string
  djrmc?: string
  djbmbh?: string
  djrbh?: string
  djsj?: string
  zjgjsj?: string
  [field: string]: unknown
}

/** A part of a record that has a reply of its own. */
export type Section<Row> = Partial<Reply<Row[]>>

const markers = ['数字数字', '小数小数', '@@&&@@']

/** A field's text, without the marks that some values carry. */
const fieldText = (value: unknown) =>
  cleanText(markers.reduce((text, marker) => text.replace(marker, ''), String(value ?? '')))

/** What a list shows of a record: those of the named fields that aren't empty. */
export const shownTexts = (record: FormRecord, names = '') =>
  names
    .split(',')
    .map(name => ({ name, text: fieldText(record[name]) }))
    .filter(({ text }) => text)

export type RecordRow = FormRecord & { blz1: string; djsj: string; zjgjsj: string }

/** A record ready to be shown, with its fields on one line. */
export function recordRow(record: FormRecord, names = record.xcxlbxsx2, joint = ' '): RecordRow {
  return {
    ...record,
    blz1: shownTexts(record, names)
      .map(({ text }) => text)
      .join(joint),
    djbmmc: cleanText(record.djbmmc),
    djrmc: cleanText(record.djrmc),
    djsj: exactTime(cleanText(record.djsj)),
    zjgjsj: exactTime(cleanText(record.zjgjsj)),
  }
}

/** Opens a record's own page; `strBdmc` is the name of its form. */
export const openRecord = ({ jlid, bdid, sfygj, sfytx }: FormRecord, strBdmc: string) =>
  openPage('/packageC/pages/Znbd/ZnjlDetail/ZnjlDetail', {
    strJlid: jlid,
    strBdid: bdid,
    strBdmc,
    sfygj,
    sfytx,
  })
