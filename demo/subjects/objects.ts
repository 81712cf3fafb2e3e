import type { Company, Subject } from '../company.ts'
import { ok, operations } from '../operations.ts'
import { type Customer, customerOf, mayOnCustomer } from './customers.ts'
import { may } from './rights.ts'
import type { Employee } from './staff.ts'

/** What rows tell of the object that they belong to. */
interface LinkedObject {
  /** The kind's name (of a record its form's), the object's text and id. */
  gldxlx: string
  gldxnr: string
  gldxid: string
  /** A record's form, and whether that keeps follow-ups and reminders. */
  newbdid: string
  sfygj: string
  sfytx: string
  khbh: string
  xqmc: string
}

export function objectOf(company: Company, bdlb: string, bdbh: string): LinkedObject {
  const none = { gldxnr: '', gldxid: bdbh, newbdid: '', sfygj: '', sfytx: '', khbh: '', xqmc: '' }
  if (bdlb === '6') {
    const customer = company.customers.find(one => one.id === bdbh)
    const { khmc: gldxnr = '', khbh = '', xqmc = '' }: Partial<Customer> = customer ?? {}
    return { ...none, gldxlx: '客户', gldxnr, khbh, xqmc }
  }
  if (bdlb === '14') {
    const record = company.records.find(one => one.id === bdbh)
    const form = company.forms.find(one => one.id === record?.bdid)
    const flags = { newbdid: form?.id ?? '', sfygj: '1', sfytx: '1' }
    return { ...none, ...flags, gldxlx: form?.mkmc ?? '', gldxnr: record?.title ?? '' }
  }
  if (bdlb === '18') {
    const enterprise = company.enterprises.find(one => one.id === bdbh)
    return { ...none, gldxlx: '企业名录', gldxnr: enterprise?.qymc ?? '' }
  }
  return { ...none, gldxlx: bdlb === '21' ? '成交' : '', gldxnr: bdlb === '21' ? '翠湖花园 3幢 1101' : '' }
}

/** Whether an employee may do something to a row of an object: as the row's owner or on the whole customer. */
export function mayChange(
  company: Company,
  user: Employee,
  mkmc: string,
  qxmc: string,
  { bdlb, bdbh }: { bdlb: string; bdbh: string },
  owners: string[] = [],
): boolean {
  if (owners.some(owner => may(company, user, mkmc, qxmc, owner))) return true
  const customer = bdlb === '6' ? customerOf(company, bdbh) : undefined
  if (customer) return mayOnCustomer(company, user, mkmc, qxmc, customer)
  return !owners.length && may(company, user, mkmc, qxmc)
}

const kinds = [
  { bdmc: '客户', bdlb: '6' },
  { bdmc: '房源与项目记录', bdlb: '14' },
  { bdmc: '企业名录', bdlb: '18' },
]

export const objects: Subject = {
  operations: operations({
    /** The kinds of object that rows can belong to: `strLx` gj follow-ups, tx reminders, gjrw tasks. */
    GetGldxFv: {
      needs: ['lj', 'strToken', 'strLx'],
      answer: ({ fields }) => ok(fields.strLx === 'gj' ? kinds : kinds.slice(0, 2)),
    },
  }),
}
