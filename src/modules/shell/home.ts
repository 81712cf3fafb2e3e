import { plainCall, serviceCall } from '@/service/call'
import { loginFields, readerFields, session } from '@/service/session'
import { dayOf } from '@/utils/dates'
import type { MenuRow } from './ModuleMenuTable'

/** A follow-up that must be written before anything else. */
export interface DemandedFollowUp {
  /** What it is about: kind and id. */
  bdlb: string
  bdbh: string
  /** What demands it. */
  mkmc: string
}

/** "0001": a follow-up is demanded. */
export const CheckLoginQzgjFv = () => serviceCall<DemandedFollowUp>('CheckLoginQzgjFv', loginFields())

interface Counter {
  txcount: string
}

/** How much is new. */
export const GetMenuMessageFv = () =>
  serviceCall<
    never,
    {
      /** Unread mail, due reminders, plans, unread chat messages, new posts. */
      qyxxvalue: Counter
      kytxvalue: Counter
      rcjhvalue: Counter
      wlvalue: Counter
      gzqvalue: Counter
    }
  >('GetMenuMessageFv', loginFields())

/** The tiles that the employee has saved, in their order. */
export const GetAppMkpzByYgbhXcXFv_V1 = (strLy: 'index' | 'more') =>
  serviceCall<MenuRow[]>('GetAppMkpzByYgbhXcXFv_V1', { ...loginFields(), strLy })

/** A picture of the company's app and the name of its place. The first row also carries the app's name and icon. */
interface FaceRow {
  id: string
  ggmc: string
  ggtplj: string
  xcxname?: string
  xcxtb?: string
}

export const GetGgwgllistXqFv = (strDbid = session.dbid) =>
  serviceCall<FaceRow[]>('GetGgwgllistXqFv', { lj: session.conn, strDbid })

/** What the personal card and the profile page show. */
export interface EmployeeCard {
  /** Photo, name, department and position. */
  zstp?: string
  ygxm?: string
  bmmc?: string
  zw?: string
  /** A text about today, the time since joining, the days left in the month. */
  time?: string
  rzsj?: string
  sysj?: string
  /** The employee's number, and the pictures of the qualification certificate and the WeChat code. */
  ygbh?: string
  cyzgzzp?: string
  wxewm?: string
}

export const GetYgxxxqFv = () => serviceCall<EmployeeCard[]>('GetYgxxxqFv', loginFields())

/** The news that pops up over the home page. */
export interface PopUpNews {
  newid: string
  newdjbmmc: string
  newdjygxm: string
  newbt: string
  newdjsj: string
  /** The body, as HTML. */
  newnr: string
}

/** The news to show now. Without any, and for an ended login, the answer has no fields. */
export async function GetXwtkFv(): Promise<PopUpNews | undefined> {
  const text = await plainCall('GetXwtkFv', readerFields())
  if (!text?.includes('@@@@&&&&@@@@')) return
  const [newid, newdjbmmc = '', newdjygxm = '', , newbt = '', , newdjsj = '', newnr = ''] =
    text.split('@@@@&&&&@@@@')
  return { newid: newid!, newdjbmmc, newdjygxm, newbt, newdjsj: dayOf(newdjsj), newnr }
}

/** The user has read the news and doesn't want to see it again. */
export const UpdateXwtkFv = (xwid: string) => plainCall('UpdateXwtkFv', { ...readerFields(), xwid })
