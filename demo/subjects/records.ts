import type { Company, Subject } from '../company.ts'
import { at, isBetween } from '../dates.ts'
import { exampleValues, type Field, field, isLink, linkId, turn } from '../formFields.ts'
import { ok, operations, page } from '../operations.ts'
import { customersAt } from './customerForm.ts'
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
}

/** How a form's records are searched, listed and chosen, by names of its fields. */
export interface RecordForm {
  fields: Field[]
  /** The fields that a keyword can be searched in, and those that a list shows. */
  searched: string[]
  listed: string[]
  /** The fields that a form takes over from a chosen record. */
  copied: string[]
  /** The forms whose records can be linked to its records. */
  linked: string[]
}

declare module '../company.ts' {
  interface Company {
    records: FormRecord[]
    /** By form id. */
    recordForms: Record<string, RecordForm>
  }
}

const flat = [
  field('小区名称', '小区名称', '小区选择', { sfbt: '1' }),
  field('栋座', '栋座', '栋座选择'),
  field('单元', '单元', '单元选择'),
  field('房号', '房号', '房号选择'),
  field('地址', '地址', '文本'),
  field('户型', '户型', '文本', { options: '两室一厅 三室两厅 四室两厅' }),
  field('面积', '面积', '小数', { dw: '㎡', examples: '89.5 128 143.2 76' }),
  field('售价', '售价', '数字', { dw: '万元', examples: '365 1,280 498 296' }),
  field('装修', '装修', '文本', { options: '毛坯 简装 精装' }),
  field('业主', '业主', '客户选择'),
  field('钥匙', '钥匙', '选择有无'),
  field('委托日期', '委托日期', '日期'),
  field('带看员工', '带看员工', '员工名称'),
]

const project = [
  field('项目名称', '项目名称', '文本', { sfbt: '1', examples: '云栖澜庭 江语宸院 未来之星 山水云邸' }),
  field('均价', '均价', '数字', { dw: '元/㎡', examples: '42,000 38,500 56,800' }),
  field('开盘日期', '开盘日期', '日期'),
  field('项目专员', '项目专员', '员工名称'),
]

const contract = (rooms: string) => [
  field('合同编号', '合同编号', '文本', { sfbt: '1', examples: 'TG2024001 TG2024002 TG2024003 TG2024004' }),
  field('托管房源', '托管房源', '房源', { nbdid: rooms }),
  field('月租金', '月租金', '数字', { dw: '元', examples: '4,500 6,200 3,800' }),
  field('到期日期', '到期日期', '日期'),
]

function seedForms(company: Company): Company['recordForms'] {
  const [first, second, third] = company.forms.map(form => form.id)
  const titled = (fields: Field[], name: string, linked: string[] = []) => {
    const names = fields.map(one => one.name)
    return { fields, searched: [name], listed: names.slice(0, 4), copied: names.slice(1, 3), linked }
  }
  if (!second || !third)
    return {
      [first!]: titled([field('商品名称', '商品名称', '文本', { examples: '茶叶礼盒 保温杯' })], '商品名称'),
    }
  return {
    [first!]: {
      fields: flat,
      searched: ['小区名称', '地址', '房号', '业主'],
      listed: ['小区名称', '栋座', '房号', '户型', '面积', '售价'],
      copied: ['小区名称', '地址', '面积', '售价'],
      linked: [second, third],
    },
    [second]: titled(project, '项目名称'),
    [third]: titled(contract(first!), '合同编号', [first!]),
  }
}

/** 30 flats and a few records of each other form. The first flat is that of the customers' first wish. */
function seedRecords(company: Company): FormRecord[] {
  const main = company.dbid === '10021'
  const forms = Object.entries(company.recordForms)
  const seeds = forms.flatMap(([bdid, form], k) =>
    Array.from({ length: k ? 6 : main ? 30 : 8 }, (_, i) => ({ bdid, form, i })),
  )
  const people = company.employees.filter(one => one.zt === '在职')
  const records = seeds.map(({ bdid, form, i }, k): FormRecord => {
    const values = exampleValues(company, form.fields, i)
    if (main && !k) Object.assign(values, { 小区名称: '翠湖花园', 栋座: '6幢', 单元: '1单元', 房号: '1202' })
    const place = [values['小区名称'], values['栋座'], values['房号']].filter(Boolean).join(' ')
    const owner = i % 2 ? turn(people, i) : people[0]!
    const reviewed = turn(['1', '0', '1', '2'], i)
    return {
      id: String((main ? 301 : 801) + k),
      bdid,
      title: place || values[form.fields[0]!.name]!,
      values,
      tp: picture(`flat-${k}`),
      shzt: reviewed,
      djrbh: owner.id,
      cjrbh: owner.id,
      xgrbh: people[1]!.id,
      shrbh: people[1]!.id,
      sjrbh: '',
      djsj: at(-i - 1, '11:10'),
      xgsj: at(-i - 1, '15:30'),
      shsj: reviewed === '0' ? '' : at(-i - 1, '18:30'),
      sjsj: '',
    }
  })
  return records
}

/** Chosen flats and customers point at each other, so this is done when both are there. */
function link(company: Company, records: FormRecord[]) {
  for (const [i, record] of records.entries())
    for (const { name, txfs, nbdid } of company.recordForms[record.bdid]!.fields) {
      const customer = txfs === '客户选择' ? turn(company.customers, i * 2) : undefined
      const choice = records.filter(one => one.bdid === nbdid)
      const other = choice.length ? turn(choice, i) : undefined
      if (!customer && !other) continue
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

function recordRow(company: Company, record: FormRecord) {
  const { values, title, ...row } = record
  const { fields, listed, copied } = company.recordForms[record.bdid]!
  const { ygxm, bmbh, bmmc } = personOf(company, record.djrbh)
  const followUp = company.followUps.find(one => one.bdlb === '14' && one.bdbh === record.id)
  return {
    ...Object.fromEntries(fields.map(one => [one.name, marked(one, values[one.name] ?? '')])),
    ...row,
    jlid: record.id,
    djrmc: ygxm,
    djbmbh: bmbh,
    djbmmc: bmmc,
    zjgjsj: followUp?.gjsj ?? null,
    xzxscs: title,
    xzldtr: copied.join(';'),
    xcxlbxsx2: listed.join(','),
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

const maySeeRecord = (company: Company, user: Employee, record: FormRecord) => {
  const form = company.forms.find(one => one.id === record.bdid)
  return !!form && may(company, user, form.mkmc, '查看')
}

/** Several joined fields are those of a duplicate check: each must hold exactly its value. */
function matches(record: FormRecord, names: string, words: string): boolean {
  if (names.includes(',@,')) {
    const values = words.split(',@,')
    return names.split(',@,').every((name, i) => record.values[name] === values[i])
  }
  if (!words.trim()) return true
  const searched = names ? [record.values[names] ?? ''] : [record.title, ...Object.values(record.values)]
  return searched.some(value => value.includes(words.trim()))
}

const fieldsOfKind = (company: Company, bdid: string, kind: string) => {
  const found = company.recordForms[bdid]?.fields.filter(one => one.txfs === kind) ?? []
  return ok(found.length ? found.map(({ name }) => ({ zdmc: name })) : '')
}

export const records: Subject = {
  tables: {
    recordForms: seedForms,
    records(company) {
      const records = seedRecords(company)
      link(company, records)
      return records
    },
  },

  operations: operations({
    GetZnjlSearchFv: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer({ company, fields }) {
        const names = company.recordForms[fields.strBdid]?.searched ?? []
        return ok(names.length ? names.map(zdmc => ({ zdmc })) : '')
      },
    },
    GetZnjlSearchRqFv: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer: ({ company, fields }) => fieldsOfKind(company, fields.strBdid, '日期'),
    },
    GetZnjlSearchYhFv: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer: ({ company, fields }) => fieldsOfKind(company, fields.strBdid, '员工名称'),
    },

    GetznjlGldxBdidFv: {
      needs: ['lj', 'strToken', 'strGlBdid'],
      answer({ company, fields }) {
        const ids = company.recordForms[fields.strGlBdid]?.linked ?? []
        const linked = company.forms.filter(form => ids.includes(form.id))
        return ok(linked.length ? linked.map(({ id, mkmc }) => ({ myid: id, bdmc: mkmc })) : '')
      },
    },

    /** Without a form it looks among the customers. `strBdbh` is left out: the record that is being edited is no duplicate of itself. */
    GetznjlSelectlistFv_V2: {
      needs: [
        ...(['lj', 'strToken', 'strBdid', 'strGjz', 'strGjzlx', 'strBmlx', 'strBmbh', 'strYgbh'] as const),
        ...(['strShzt', 'strRqlx', 'strKssj', 'strJssj', 'strBdbh', 'PageNo', 'PageSize', 'strLy'] as const),
      ],
      answer({ company, user, fields, service }) {
        const { strBdid, strBmlx, strBmbh, strYgbh, strShzt, strRqlx } = fields
        if (!strBdid) return customersAt(company, user, fields)
        const found = company.records.filter(one => {
          const people = peopleFor(company, one, strBmlx)
          const date = (one[strRqlx as 'djsj'] ?? one.values[strRqlx]) || ''
          return (
            one.bdid === strBdid &&
            one.id !== fields.strBdbh &&
            maySeeRecord(company, user, one) &&
            matches(one, fields.strGjzlx, fields.strGjz) &&
            (!strYgbh || people.includes(strYgbh)) &&
            (!strBmbh ||
              people.some(id => isWithin(company, employeeOf(company, id)?.bmbh ?? '', strBmbh))) &&
            (!strShzt || one.shzt === strShzt) &&
            (!strRqlx || (!!date && isBetween(date, fields.strKssj, fields.strJssj)))
          )
        })
        // Unlike other replies this one gives whole addresses.
        const tp = (path: string) => `${service.origin}/pictures${path}`
        return page(found, fields, one => ({ ...recordRow(company, one), tp: tp(one.tp) }))
      },
    },
  }),
}
