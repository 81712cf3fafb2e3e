import type { Company, Subject } from '../company.ts'
import { at, isBetween, past } from '../dates.ts'
import { exampleValues, type Field, isLink, linkId, turn } from '../formFields.ts'
import { operations, page } from '../operations.ts'
import { customersAt } from './customerForm.ts'
import type { RecordForm } from './recordForms.ts'
import { may } from './rights.ts'
import { type Employee, employeeOf, isWithin, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** A record of one of the company's own forms. */
export interface FormRecord {
  id: string
  /** Its form. */
  bdid: string
  /** What other pages call it. */
  title: string
  /** A text for each field of the form, and the ids of linked records. */
  values: Record<string, string>
  tp: string
  /** "0" under review, "1" reviewed, "2" refused. */
  shzt: string
  /** Who owns, created, last changed and reviewed it, and put it on the company's site, and when. */
  djrbh: string
  cjrbh: string
  xgrbh: string
  shrbh: string
  sjrbh: string
  djsj: string
  xgsj: string
  shsj: string
  sjsj: string
  /** The object that it was entered under; empty for most. */
  bdlb: string
  bdbh: string
  /** "0" private, "1" public, "2" in the pool; and the days until that changes. */
  gp: string
  syts: string
  /** Names out of the form's tags, and the employees who keep it among their favourites. */
  tags: string[]
  keptBy: string[]
  /** Fields that have changed lately: "1" red, "0" green. */
  marks: Record<string, string>
}

declare module '../company.ts' {
  interface Company {
    records: FormRecord[]
  }
}

export const formOf = ({ recordForms }: Company, { bdid }: Pick<FormRecord, 'bdid'>) => recordForms[bdid]!

/** A flat is called by its place, any other record by its first field. */
export function titleOf({ fields }: RecordForm, values: FormRecord['values']) {
  const place = [values['小区名称'], values['栋座'], values['房号']].filter(Boolean).join(' ')
  return place || (fields[0] && values[fields[0].name]) || ''
}

/** What makes single flats different from the rest, by their place in the table. */
const specialValues: Record<number, Record<string, string>> = {
  0: { 小区名称: '翠湖花园', 栋座: '6幢', 单元: '1单元', 房号: '1202' },
  1: { 房源状态: '已售' },
  2: { 所属项目: '对象已删除' },
  4: { 所属项目: '编号为空' },
  5: { 房源状态: '暂缓', 小区名称: '钱江新城国际金融中心锦绣东方壹号院东区' },
  // Two flats in one, whose name has a comma.
  7: { 房号: '701,702' },
}

/** 30 flats and a few records of each other form. The first flat is that of the customers' first wish. */
function seedRecords(company: Company): FormRecord[] {
  const main = company.dbid === '10021'
  const forms = Object.entries(company.recordForms).filter(([, form]) => form.fields.length)
  const firstId = main ? 301 : 801
  // Each form's begin with a hundred of their own.
  const seeds = forms.flatMap(([bdid, form], k) =>
    Array.from({ length: k ? (form.searched.length ? 6 : 14) : main ? 30 : 8 }, (_, i) => ({
      id: String(firstId + 100 * k + i),
      bdid,
      form,
      i,
    })),
  )
  const people = company.employees.filter(one => one.zt === '在职')
  return seeds.map(({ id, bdid, form, i }, k): FormRecord => {
    const values = exampleValues(company, form.fields, i)
    for (const { name, numbered } of form.fields)
      if (numbered) values[name] = `${numbered.prefix}${String(i + 1).padStart(6, '0')}`
    if ('产权证号' in values) values['产权证号'] = `杭房权证字第${2024100 + i}号`
    if ('房源状态' in values) values['房源状态'] = '在售'
    if (main && !(k - i)) Object.assign(values, specialValues[i])
    const owner = i % 2 ? turn(people, i) : people[0]!
    const reviewed = turn(['1', '0', '1', '2'], i)
    const listed = form.site && i % 3 === 0
    return {
      id,
      bdid,
      title: titleOf(form, values),
      values,
      tp: i % 7 === 3 ? '' : picture(`flat-${k}`),
      shzt: reviewed,
      djrbh: owner.id,
      cjrbh: owner.id,
      xgrbh: people[1]!.id,
      shrbh: people[1]!.id,
      sjrbh: listed ? owner.id : '',
      djsj: at(-i - 1, '11:10'),
      xgsj: at(-i - 1, '15:30'),
      shsj: reviewed === '0' ? '' : at(-i - 1, '18:30'),
      sjsj: listed ? past(-i, '09:00') : '',
      // Keys are lent out of the first flat.
      bdlb: form.searched.length ? '' : '14',
      bdbh: form.searched.length ? '' : String(firstId),
      gp: turn(['0', '1', '0', '2'], i),
      syts: i % 5 ? String(30 - i) : '',
      tags: form.tags.filter((_, n) => i % 4 !== 3 && n % 4 === i % 4),
      keptBy: i % 6 ? [] : [people[0]!.id],
      marks: form.pools && i % 5 < 2 ? { 售价: String(i % 5) } : {},
    }
  })
}

/** Chosen flats and customers point at each other, so this is done when both are there. */
function link(company: Company, records: FormRecord[]) {
  for (const [i, record] of records.entries())
    for (const { name, txfs, nbdid } of formOf(company, record).fields) {
      const customer = txfs === '客户选择' ? turn(company.customers, i * 2) : undefined
      const choice = records.filter(one => one.bdid === nbdid)
      const other = choice.length ? turn(choice, i) : undefined
      if (record.values[name] || (!customer && !other)) continue
      record.values[name] = customer?.khmc ?? other!.title
      record.values[linkId(name)] = (customer ?? other)!.id
    }
  const flats = records.filter(one => one.bdid === records[0]!.bdid)
  for (const [i, customer] of company.customers.entries()) {
    const wish = turn(flats, i)
    Object.assign(customer, { yxfy: wish.title, [linkId('yxfy')]: wish.id })
  }
}

/** Numbers come with their unit and a mark, linked values with a mark. */
function marked({ txfs, dw, ...more }: Field, value: string): string {
  if (!value) return ''
  if (txfs === '数字') return `${value}${dw}数字数字`
  if (txfs === '小数') return `${value}${dw}小数小数`
  return isLink({ txfs, dw, ...more }) ? `${value}@@&&@@` : value
}

/** Who owns a record and when it was entered and last followed up, as every list tells it. */
export function ownerOf(company: Company, record: FormRecord) {
  const { ygxm, bmbh, bmmc } = personOf(company, record.djrbh)
  const followUp = company.followUps.find(one => one.bdlb === '14' && one.bdbh === record.id)
  return {
    jlid: record.id,
    bdid: record.bdid,
    djrbh: record.djrbh,
    djrmc: ygxm,
    djbmbh: bmbh,
    djbmmc: bmmc,
    djsj: record.djsj,
    zjgjsj: followUp?.gjsj ?? null,
  }
}

/** A record as those who choose one see it. */
export function choiceRow(company: Company, record: FormRecord, origin: string) {
  const { values, title, id, shzt, xgsj, tp } = record
  const { fields, listed, copied } = formOf(company, record)
  return {
    ...Object.fromEntries(fields.map(one => [one.name, marked(one, values[one.name] ?? '')])),
    id,
    shzt,
    xgsj,
    ...ownerOf(company, record),
    xzxscs: title,
    xzldtr: copied.join(';'),
    xcxlbxsx2: listed.join(','),
    tp: wholeAddress(origin, tp),
  }
}

const peopleOf = (record: FormRecord) =>
  ['djrbh', 'cjrbh', 'xgrbh', 'shrbh'].map(role => record[role as 'djrbh'])

/** The people that a user kind names: a role of the record, or a field that holds an employee's name. */
function peopleFor(company: Company, record: FormRecord, kind: string): string[] {
  if (!kind) return peopleOf(record)
  if (kind in record) return [record[kind as 'djrbh']]
  return company.employees.filter(one => one.ygxm === record.values[kind]).map(one => one.id)
}

export const maySeeForm = (company: Company, user: Employee, bdid: string) => {
  const form = company.forms.find(one => one.id === bdid)
  return !!form && may(company, user, form.mkmc, '查看')
}

/** Several joined fields are those of a duplicate check: each must hold exactly its value. */
function matches(record: FormRecord, names: string, words: string): boolean {
  if (names.includes(',@,')) {
    const values = words.split(',@,')
    return names.split(',@,').every((name, i) => record.values[name] === values[i])
  }
  if (!words.trim()) return true
  if (names === 'ID') return record.id === words.trim()
  const searched = names ? [record.values[names] ?? ''] : [record.title, ...Object.values(record.values)]
  return searched.some(value => value.includes(words.trim()))
}

/** The filters that all lists of records share. */
export const recordFilters = [
  ...(['strGjz', 'strGjzlx', 'strBmlx', 'strBmbh', 'strYgbh', 'strShzt', 'strRqlx'] as const),
  ...(['strKssj', 'strJssj'] as const),
]

export function fits(
  company: Company,
  record: FormRecord,
  {
    strGjzlx,
    strGjz,
    strBmlx,
    strBmbh,
    strYgbh,
    strShzt,
    strRqlx,
    strKssj,
    strJssj,
  }: Record<(typeof recordFilters)[number], string>,
): boolean {
  const people = peopleFor(company, record, strBmlx)
  const date = (record[strRqlx as 'djsj'] ?? record.values[strRqlx]) || ''
  return (
    matches(record, strGjzlx, strGjz) &&
    (!strYgbh || people.includes(strYgbh)) &&
    (!strBmbh || people.some(id => isWithin(company, employeeOf(company, id)?.bmbh ?? '', strBmbh))) &&
    (!strShzt || record.shzt === strShzt) &&
    (!strRqlx || (!!date && isBetween(date, strKssj, strJssj)))
  )
}

export const records: Subject = {
  tables: {
    records(company) {
      const records = seedRecords(company)
      link(company, records)
      return records
    },
  },

  operations: operations({
    /** Without a form it looks among the customers. `strBdbh` is left out: the record that is being edited is no duplicate of itself. */
    GetznjlSelectlistFv_V2: {
      needs: ['lj', 'strToken', 'strBdid', ...recordFilters, 'strBdbh', 'PageNo', 'PageSize', 'strLy'],
      answer({ company, user, fields, service }) {
        const { strBdid, strBdbh } = fields
        if (!strBdid) return customersAt(company, user, fields)
        const found = company.records.filter(
          one =>
            one.bdid === strBdid &&
            one.id !== strBdbh &&
            maySeeForm(company, user, strBdid) &&
            fits(company, one, fields),
        )
        return page(found, fields, one => choiceRow(company, one, service.origin))
      },
    },
  }),
}

/** Unlike other replies those about records give whole addresses of pictures. */
export const wholeAddress = (origin: string, path: string) => path && `${origin}/pictures${path}`
