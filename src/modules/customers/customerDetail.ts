import type { FieldSettings } from '@/designs/configured-form/fieldSettings'
import { isLongText, type ShownField } from '@/designs/detail/fields'
import type { LatestFollowUp } from '@/designs/detail/latestFollowUps'
import type { MenuEntry } from '@/designs/detail/menu'
import type { ShownPerson } from '@/designs/detail/people'
import { encipheredCall, plainCall, rowsOf, serviceCall } from '@/service/call'
import type { CallBinding } from '@/service/privacyCall'
import { loginFields, session } from '@/service/session'
import { dayOf, timeOf } from '@/utils/dates'
import type { Flag } from '@/utils/flag'
import { cleanText } from '@/utils/util'
import type { Khxx } from './customers'

/** The people around a customer: maintainer, registrant, last modifier, auditor, locker, last caller. */
type Role = 'wh' | 'dj' | 'xg' | 'sh' | 'sd' | 'th'

/** Department, name, employee number and phone of each. */
type People = { [Field in `${Role}${'bmmc' | 'rmc' | 'rbh' | 'rdh'}`]?: string }

/** A customer as the detail gets it. The fields that the company configures stand in it under their own names. */
export interface KhxxDetail extends Khxx, People {
  /** Business category, source, own phone, and whether the phone's line is shown. */
  ywlb?: string
  khly?: string
  dh?: string
  sfxsdh?: Flag
  /** Name and id of the parent customer. */
  sjkhmc?: string
  sjkhbh?: string
  /** What is shown for the configured field `clrq`. */
  clrq2?: string
  /** When each of the people did what their role says; `whrgjsj`: the maintainer's latest follow-up. */
  whrgjsj?: string
  djsj?: string
  xgsj?: string
  shsj?: string
  sdsj?: string
  thsj?: string

  /** The user may see phones, add them, change them, and call through the call service. */
  ckdhqx?: Flag
  xzdhqx?: Flag
  xgdhqx?: Flag
  yhbdqx?: Flag
  /** The user may change the customer, its status, maintainer and registrant, and write follow-ups and reminders. */
  xgxxqx?: Flag
  bgztqx?: Flag
  bgwhrqx?: Flag
  bgdjrqx?: Flag
  bxzgjqx?: Flag
  kytxqx?: Flag
  /** The user may pin, recommend and lock. */
  szzdqx?: Flag
  sztjqx?: Flag
  szsdqx?: Flag

  /** Statuses, joined by ",", in which nobody calls through the call service. */
  yhbdsz?: string
  yhbdxx?: CallService

  lxrxx?: { value?: ContactRow[] }
  /** The latest follow-ups. */
  kygj?: { count?: string; value?: LatestFollowUp[] }
  [field: string]: unknown
}

/** What the user can do with the company's call service. */
interface CallService extends CallBinding {
  /** Relay calls are possible. */
  yhbd2?: Flag
}

export interface ContactRow {
  id: string
  /** Name, salutation and phone. */
  lxrmc?: string
  lxrcw?: string
  sjhm?: string
}

/** Everything about one customer. */
export const GetKhxxListByIdFv = (kyid: string) =>
  encipheredCall<KhxxDetail>('GetKhxxListByIdFv', {
    lj: session.conn,
    token: session.token,
    kyid,
    strDbid: session.dbid,
  })

/** The configured fields of the main block, and of the supplementary one. */
export const GetKhxxLrszFv = () => serviceCall<FieldSettings[]>('GetKhxxLrszFv', loginFields())
export const GetKhxxBcxxszFv = () => serviceCall<FieldSettings[]>('GetKhxxBcxxszFv', loginFields())

/** The company's own menu entries, the same for every customer. */
export async function GetKhxxGllbByIdFv() {
  const reply = await serviceCall<MenuEntry[]>('GetKhxxGllbByIdFv', loginFields())
  return { ...reply, value: rowsOf(reply).filter(({ txtitle }) => txtitle) }
}

/** What waits for the service's word: "1" seeing or changing phones, "3" a relay call, "4" a privacy-number call. */
export type GuardedAction = '1' | '3' | '4'

/** "1000": go ahead. Any other code: the user must write a follow-up first. */
export const GetDhYhQzgjFv = (customer: KhxxDetail, strBmcklx: GuardedAction) =>
  serviceCall('GetDhYhQzgjFv', { ...loginFields(), ...addressOf(customer), strGp: customer.gk, strBmcklx })

/** Asks for a number that the phone can dial to reach `strCalled`; empty when there is none. */
export const NewCallBackFv = (customer: KhxxDetail, strCalled: string) =>
  serviceCall<string>('NewCallBackFv', {
    ...loginFields(),
    strCalled,
    ...addressOf(customer),
    strDbid: session.dbid,
  })

/** Notes down that the user has seen the customer's phones. */
export const WriteZyrzFv = ({ id }: KhxxDetail) =>
  plainCall('WriteZyrzFv', {
    lj: session.conn,
    zylx: '客户',
    zyid: id,
    czlx: '查看核心',
    cznr: '查看电话',
    czbm: session.dlbmmc,
    czr: session.dlygxm,
    lyip: '',
    macdz: '',
    zjmc: '',
    ypxlh: '',
    czbmbh: session.dlbmbh,
    czrbh: session.dlygbh,
  })

const setMark = (operation: string) => (customer: KhxxDetail, Czlx: 0 | 1) =>
  serviceCall(operation, { ...loginFields(), ...addressOf(customer), Czlx, strMacdz: '', strZjmc: '' })

/** Pin, favourite, recommend, lock: 1 sets the mark, 0 takes it away. */
export const ZdxxByBdlbBdbhFv = setMark('ZdxxByBdlbBdbhFv')
export const ScxxByBdlbBdbhFv = setMark('ScxxByBdlbBdbhFv')
export const TjxxByBdlbBdbhFv = setMark('TjxxByBdlbBdbhFv')
export const SdxxByBdlbBdbhFv = setMark('SdxxByBdlbBdbhFv')

/** How a customer is named in the pages and requests that work on records of any kind. */
export const addressOf = ({ id }: Pick<KhxxDetail, 'id'>) => ({ strBdlb: '6', strBdbh: id })

/** The short fields of both blocks, then the long ones. */
export function shownFields(
  customer: KhxxDetail,
  main: readonly FieldSettings[],
  supplementary: readonly FieldSettings[],
): ShownField[] {
  const shown = ({ txfs, kdl }: FieldSettings, label: unknown, value: unknown): ShownField => {
    const field = { label: String(label ?? ''), value: String(value ?? '') }
    if (txfs === '日期') field.value = dayOf(field.value)
    if (isLongText({ txfs, kdl })) return { ...field, size: 'block' }
    return { ...field, size: field.label.length + field.value.length > 10 ? 'line' : 'half' }
  }
  const fields = [
    // The phone has a line of its own.
    ...main
      .filter(({ zdmc }) => zdmc !== 'dh')
      .map(one => {
        const value = customer[one.zdmc === 'clrq' ? 'clrq2' : one.zdmc]
        return shown(one, one.xmmc, cleanText(String(value ?? '')))
      }),
    ...supplementary.map(one => shown(one, one.zdmc, customer[one.zdbs!])),
  ]
  return [...fields.filter(({ size }) => size !== 'block'), ...fields.filter(({ size }) => size === 'block')]
}

const roles: [role: Role, title: string, time: keyof KhxxDetail][] = [
  ['wh', '维护人', 'whrgjsj'],
  ['dj', '录入人', 'djsj'],
  ['xg', '修改人', 'xgsj'],
  ['sh', '审核人', 'shsj'],
  ['sd', '锁定人', 'sdsj'],
  ['th', '通话人', 'thsj'],
]

/** As in lists, but a name that came with blanks is cut without them. */
const cut = (text: string, over: number) =>
  text.length > over ? `${text.trim().slice(0, over - 1)}...` : text

/** The people around a customer; those after the first two only when there are any. */
export const staffOf = (customer: KhxxDetail): (ShownPerson & { role: Role })[] =>
  roles
    .map(([role, title, time]) => {
      const text = (field: keyof KhxxDetail) => cleanText(String(customer[field] ?? ''))
      const name = text(`${role}rmc`)
      const department = text(`${role}bmmc`)
      return {
        role,
        title,
        name: role === 'dj' ? cut(name, 5) : name,
        department: role === 'dj' ? cut(department, 10) : department,
        number: text(`${role}rbh`),
        phone: text(`${role}rdh`),
        time: timeOf(text(time)),
      }
    })
    .filter(({ role, name }) => role === 'wh' || role === 'dj' || name)
