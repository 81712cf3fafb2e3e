import { hostedFile, movedPicture } from '@/service/addresses'
import { rowsOf, serviceCall } from '@/service/call'
import { loginFields, readerFields, session } from '@/service/session'
import { exactTime, today } from '@/utils/dates'
import { cut, delHtmlTag, given } from '@/utils/util'

export interface Mail {
  id: string
  /** Subject, body (HTML) and time of sending. */
  bt?: string
  nr?: string
  fssj?: string
  /** The sender's name, photo and department. */
  fsygxm?: string
  fsygtp?: string
  fsbmmc?: string
  /** The recipient's name, photo and department, its number, and employee number. */
  jsygxm?: string
  jsygtp?: string
  jsbmmc?: string
  jsbmbh?: string
  jsrbh?: string
  /** 1 = read. */
  sfyd?: string
}

/** The mails of an inbox that can be asked for. */
export const readFilters = [
  { value: '1', label: '今日未读' },
  { value: '2', label: '今日已读' },
  { value: '3', label: '全部未读' },
  { value: '4', label: '全部已读' },
  { value: '5', label: '全部信息' },
]

interface MailFilters {
  /** One of `readFilters`; it narrows the outbox too. */
  strGjzlx2: string
  /** A part of the subject. */
  gjz: string
}

/** One page of the user's mails; `lx` 1 the outbox, 2 the inbox. */
export function GetQyxxListFv(lx: 1 | 2, { strGjzlx2, gjz }: MailFilters, PageNo: number, PageSize = 10) {
  const day = ['1', '2'].includes(strGjzlx2) ? today() : ''
  return serviceCall<Mail[]>('GetQyxxListFv', {
    ...readerFields(),
    lx,
    bmbh: session.dlbmbh,
    ygbh: session.dlygbh,
    kssj: day,
    jssj: day,
    yjzt: { '1': '0', '2': '1', '3': '0', '4': '1' }[strGjzlx2] ?? '',
    gjz,
    PageNo,
    PageSize,
  })
}

/** A mail as it was sent. Its subject may read like the service's word for nothing. */
export const givenMail = <Row extends Partial<Mail>>(sent: Row): Row => ({ ...given(sent), bt: sent.bt })

function mailRow(sent: Mail) {
  const mail = givenMail(sent)
  return { ...mail, text: delHtmlTag(sent.nr), time: exactTime(mail.fssj) }
}

/** A mail with its sender, as an inbox shows it. */
export function receivedRow(sent: Mail) {
  const mail = mailRow(sent)
  return {
    ...mail,
    subject: cut(mail.bt, 18, 14),
    photo: hostedFile(movedPicture(mail.fsygtp)),
    person: mail.fsygxm,
  }
}

/** A mail with its recipient, as an outbox shows it. */
export function sentRow(sent: Mail) {
  const mail = mailRow(sent)
  return { ...mail, subject: mail.bt, photo: hostedFile(mail.jsygtp), person: mail.jsygxm }
}

export type MailRow = ReturnType<typeof receivedRow>

/** What the page of a mail is opened with. */
export const mailQuery = ({ fsbmmc, fsygxm, jsbmmc, jsygxm, jsbmbh, jsrbh, id }: Mail) => ({
  fsbmmc,
  fsygxm,
  jsbmmc,
  jsygxm,
  jsbmbh,
  jsrbh,
  id,
})

/** A mail as it is stored, but for its body. */
export interface MailRecord {
  ID: string
  bt: string
  fssj: string
  /** Numbers and names of the sender's department and of the sender. */
  fsbmbh: string
  fsrbh: string
  fsbmmc: string
  fsrmc: string
  /** The same of the recipient. */
  jsbmbh: string
  jsrbh: string
  jsbmmc: string
  jsrmc: string
  /** What it is about: kind ("客源" a customer, "房源" a listing), text and id. */
  xxbh: string
  xxbh1: string
  xxid: string
  /** Of a reply, the first mail of its thread. */
  blz1: string
}

export async function GetQyxxxxByIDFv(strId: string) {
  const { value, ...reply } = await serviceCall<Partial<MailRecord>[]>('GetQyxxxxByIDFv', {
    ...readerFields(),
    strId,
  })
  const [sent] = rowsOf({ value })
  return { ...reply, value: sent && givenMail(sent) }
}

/** Marks a mail as read. */
export const UpdateQyxxSfydFv = (strYjid: string) =>
  serviceCall('UpdateQyxxSfydFv', { ...loginFields(), strYjid })
