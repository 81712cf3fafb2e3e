import { type Person, signedInPerson } from '@/designs/company/departments'
import type { Option } from '@/designs/company/valueLists'
import { clockText, dateText, dayOf, exactTime, now, presentTime, readTime, today } from '@/utils/dates'
import { halves, hourOf, hoursOf, sixty, wheelsAt } from './clock'
import type { Outing } from './outings'

/** What both forms of an outing fill in. The customer stands among the fields of the page. */
export const newOuting = () => ({
  strWclx: '',
  strWcsj: presentTime(),
  person: signedInPerson(),
  strBz: '',
  /** "1" = back since `strFhsj`. */
  strSffh: '',
  strFhsj: '',
  /** Only on the day itself it can be said that somebody is back. */
  mayReturn: true,
})
export type OutingDraft = ReturnType<typeof newOuting>

export function storedOuting(outing: Outing): OutingDraft {
  const { wcbmbh: bmbh = '', wcbmmc: bmmc = '', wcygbh: ygbh = '', wcygxm: ygxm = '' } = outing
  const person: Person = { bmbh, bmmc, ygbh, ygxm }
  const isBack = outing.sffh === '1'
  return {
    strWclx: outing.wclx ?? '',
    strWcsj: exactTime(outing.wcsj),
    person,
    strBz: outing.bz ?? '',
    strSffh: isBack ? '1' : '0',
    strFhsj: isBack ? exactTime(outing.fhsj) : presentTime(),
    mayReturn: dayOf(outing.wcsj) >= today(),
  }
}

/** The customer of a visit, as the picker names it. */
export const noCustomer = { strKhid: '', strKhbh: '', strKhmc: '' }

export const isVisit = ({ strWclx }: Pick<OutingDraft, 'strWclx'>) => strWclx === '拜访'

export const outingFields = (draft: OutingDraft, customer: typeof noCustomer) => ({
  strWclx: draft.strWclx,
  strWcsj: draft.strWcsj,
  strBmbh: draft.person.bmbh,
  strYgbh: draft.person.ygbh,
  strKhid: isVisit(draft) ? customer.strKhid : '',
  strKhbh: isVisit(draft) ? customer.strKhbh : '',
  strKhmc: isVisit(draft) ? customer.strKhmc : '',
  strBz: draft.strBz,
})

const weekdays = '日一二三四五六'

/** The days around today. */
function days(): Option[] {
  const date = now()
  return Array.from({ length: 401 }, (_, place) => {
    const day = new Date(date.getFullYear(), date.getMonth(), date.getDate() + place - 200)
    const name = place === 200 ? '今天' : `周${weekdays[day.getDay()]}`
    return { label: `${day.getMonth() + 1}月${day.getDate()}日 ${name}`, value: dateText(day) }
  })
}

/** The wheels of a day and a time on it. */
export function dayTimeWheel() {
  const offered = days()
  return {
    start: [today(), ...wheelsAt(now())],
    columns: ([, half]: readonly string[]) => [offered, halves, hoursOf(half), sixty],
  }
}

/** What the wheels say, in the form in which the service has always got it; the seconds are those of now. */
export function wheelTime([day = '', half, hour, minute]: readonly string[]) {
  const date = day.split('-').map(Number).join('-')
  return `${date}  ${hourOf(half, hour)}:${minute}:${clockText(now()).slice(6)}`
}

/** Reads such a time, as well as one that was stored. */
export const readWheelTime = (text = '') => readTime(text.replace(/  +/, ' '))
