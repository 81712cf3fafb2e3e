/*
 * Serves the entry and editing of records: it describes a form's fields, gives out automatic
 * numbers, checks for duplicates, and stores new or changed values. Saving follows one order:
 * check the right, unpack the sent chunks with `sentValues`, refuse duplicates of unique fields,
 * and only then write the values and derive the title from them. Both updates share `change` for
 * the later steps. Numbers are worked out from the stored records on each request, with no counter
 * kept.
 */
import type { Company, Subject } from '../company.ts'
import { now } from '../dates.ts'
import {
  chunkNames,
  type Field,
  isLink,
  linkId,
  sentValues,
  singleBlock,
  writeValues,
} from '../formFields.ts'
import { Misuse, ok, operations, refused } from '../operations.ts'
import { formOf, type FormRecord, titleOf } from './records.ts'
import { may } from './rights.ts'
import type { Employee } from './staff.ts'

const recordOf = ({ records }: Company, id: string) => records.find(one => one.id === id)

/** Whether an employee may change a record as a whole, or in part. */
export const mayEdit = (company: Company, user: Employee, { bdid, djrbh }: FormRecord, right = '修改') =>
  may(company, user, company.forms.find(one => one.id === bdid)!.mkmc, right, djrbh)

/** The next number of a field, `ahead` of those that records have. */
function nextNumber(company: Company, bdid: string, { name, numbered }: Field, ahead = 1): string {
  // Only the digits at the end count, so "FY000012" gives 12 and a missing value 0. The highest
  // one plus `ahead` is padded to six digits: FY000013, or FY000001 while there are no records.
  const digits = (value = '') => Number(/\d+$/.exec(value)?.[0] ?? 0)
  const taken = company.records.filter(one => one.bdid === bdid).map(one => digits(one.values[name]))
  return numbered!.prefix + String(Math.max(0, ...taken) + ahead).padStart(6, '0')
}

/** The form's fields; those with automatic numbers bring the next one. */
function fieldRows(company: Company, bdid: string, more: (field: Field) => object) {
  const { fields } = company.recordForms[bdid]!
  // `singleBlock` may answer a string instead of rows, which is passed on as it is. Otherwise row
  // i must describe field i, since `more` gets its field by position.
  const rows = singleBlock(fields)
  return typeof rows === 'string' ? rows : rows.map((row, i) => ({ ...row, ...more(fields[i]!) }))
}

/**
 * `bhsfzd` is "1" only for a numbered field that can't be typed, such as 房源编号; 钥匙编号 brings a
 * number too, but with "0". The "6" agrees with the padding in `nextNumber`.
 */
const numbering = (company: Company, bdid: string, field: Field) =>
  field.numbered
    ? {
        zzbhzdname: nextNumber(company, bdid, field),
        bhsfzd: field.numbered.typed ? '0' : '1',
        bhqsgs: '6',
        qz: field.numbered.prefix,
      }
    : { zzbhzdname: null, bhsfzd: '0', bhqsgs: '', qz: '' }

/** A stored value stands in one of five members, by the kind of its field. */
function storedValue(record: FormRecord, field: Field) {
  const value = record.values[field.name] ?? ''
  // Each return below starts from these blanks and fills in what suits the field's kind.
  const none = { valuestr: '', valuetext: null, valuedate: null, valuefloatint: 0, gldxnr: '', gldxid: '' }
  // Links come before the test for emptiness, so an empty link has the number 0, while other empty
  // fields have null. The id is stored under a name of its own, beside the shown text.
  if (isLink(field)) {
    const id = record.values[linkId(field.name)] ?? ''
    return { ...none, valuefloatint: Number(id), gldxnr: value, gldxid: id }
  }
  if (!value) return { ...none, valuefloatint: null }
  // Only the day is kept, with the time set to midnight.
  if (field.txfs === '日期') return { ...none, valuedate: `${value.slice(0, 10)}T00:00:00` }
  // `Number` would give NaN for "1,280", so the separators go first.
  if (['数字', '小数'].includes(field.txfs))
    return { ...none, valuefloatint: Number(value.replaceAll(',', '')) }
  if (['大文本', '富文本'].includes(field.txfs)) return { ...none, valuetext: value }
  return { ...none, valuestr: value }
}

/** The fields of a stored record, and among them the lists of records that belong to it. */
export function storedFields(company: Company, record: FormRecord) {
  // `linked` holds form ids. The lists made from them further down follow the order of
  // `company.forms`, not that of `linked`.
  const { confidential, linked } = formOf(company, record)
  const rows = fieldRows(company, record.bdid, field => ({
    bdid: record.bdid,
    sfxg: field.sfxg,
    sfyc: confidential.includes(field.name) ? '1' : '0',
    // Short ones share a line on the record's page.
    ...(/数字|小数|选择/.test(field.txfs) && { kdl: '' }),
    ...storedValue(record, field),
  }))
  // With no rows there is nowhere to put the linked lists, so they are left out too.
  if (typeof rows === 'string') return rows
  const lists = company.forms.filter(({ id }) => linked.includes(id))
  // The linked lists stand right after the first field. The "g" before a form's id marks these
  // rows off from a plain form id.
  return [
    ...rows.slice(0, 1),
    ...lists.map(({ id, mkmc }) => ({ id: `g${id}`, zdmc: mkmc, txfs: mkmc, gllx: '关联表单', nbdid: id })),
    ...rows.slice(1),
  ]
}

/** The field whose value another record has already. */
const taken = (company: Company, bdid: string, values: Record<string, string>, except?: FormRecord) =>
  company.recordForms[bdid]!.unique.find(
    name =>
      values[name] &&
      company.records.some(one => one !== except && one.bdid === bdid && one.values[name] === values[name]),
  )

const isTaken = (name: string, value: string) => refused('0002', `${name}“${value}”已存在`)

/**
 * Builds its reply by hand to carry a message of its own; `value` is empty unless a caller has
 * something to return.
 */
const done = (message: string, value = '') => ({ returnModel: { code: '1000', message, value } })

/**
 * The duplicate check runs before anything is written, so a refused change leaves the record as it
 * was. The record itself is excepted, or sending back its own unchanged number would be refused.
 * The title is derived again because it depends on the values.
 */
function change(company: Company, user: Employee, record: FormRecord, values: Record<string, string>) {
  const form = formOf(company, record)
  const name = taken(company, record.bdid, values, record)
  if (name) return isTaken(name, values[name]!)
  writeValues(record.values, values, form.fields)
  Object.assign(record, { title: titleOf(form, record.values), xgrbh: user.id, xgsj: now() })
  return done('修改成功')
}

export const recordSaves: Subject = {
  operations: operations({
    GetZnjlLrszFv_V1: {
      needs: ['lj', 'strToken', 'strBdid'],
      answer: ({ company, fields: { strBdid } }) =>
        ok(fieldRows(company, strBdid, field => numbering(company, strBdid, field))),
    },

    /** A new number for a field that is known by the number that the form began with. */
    GetZnjlBhFv: {
      needs: ['lj', 'strToken', 'strBdid', 'strBhzdmc', 'strSzcd', 'strQz'],
      answer({ company, fields: { strBdid, strBhzdmc, strQz } }) {
        // The request names no field, so it is found by its prefix together with the number that
        // is next for it now.
        const field = company.recordForms[strBdid]!.fields.find(
          one => one.numbered?.prefix === strQz && nextNumber(company, strBdid, one) === strBhzdmc,
        )
        if (!field) return refused('0001', '没有这个编号字段')
        // One beyond the number that the form began with: if the highest stored is FY000012, the
        // form began with FY000013 and gets FY000014.
        return ok(nextNumber(company, strBdid, field, 2))
      },
    },

    /** Does another record of the form have this value? */
    ZnjlZdValueSfcfFv: {
      needs: ['lj', 'strToken', 'strBdid', 'strZdname', 'strZdValue'],
      answer({ company, fields: { strBdid, strZdname, strZdValue } }) {
        // An empty value never counts as a duplicate. Any field can be asked about, whether or not
        // the form lists it as unique.
        const found = company.records.some(
          one => one.bdid === strBdid && !!strZdValue && one.values[strZdname] === strZdValue,
        )
        return found ? refused('0002', `${strZdname}“${strZdValue}”已有记录`) : ok()
      },
    },

    /** Answers the new record's id, and whether its form keeps follow-ups and reminders. */
    AddZnjlFv_V1: {
      needs: [
        ...(['lj', 'strToken', 'strBdid', 'strBdlb', 'strBdbh', 'strDjbmbh', 'strDjrbh'] as const),
        ...chunkNames('', 10),
      ],
      // The right to add is asked for by the form's name, with no owner, as there is no record
      // yet. Both refusals come before an id is drawn or anything is stored.
      answer({ company, user, fields }) {
        const { strBdid, strBdlb, strBdbh, strDjrbh } = fields
        const form = company.recordForms[strBdid]!
        const { mkmc } = company.forms.find(one => one.id === strBdid)!
        if (!may(company, user, mkmc, '新增')) return refused('1001', `没有新增${mkmc}权限`)
        const values = sentValues(fields, '', 10, form.fields)
        const name = taken(company, strBdid, values)
        if (name) return isTaken(name, values[name]!)

        // `djrbh` comes from the request and is what later checks of rights pass on as the
        // record's owner; `cjrbh` is the employee who sends it.
        const record: FormRecord = {
          id: company.newId(),
          bdid: strBdid,
          title: '',
          values: {},
          tp: '',
          shzt: '0',
          djrbh: strDjrbh,
          cjrbh: user.id,
          xgrbh: '',
          shrbh: '',
          sjrbh: '',
          djsj: now(),
          xgsj: '',
          shsj: '',
          sjsj: '',
          bdlb: strBdlb,
          bdbh: strBdbh,
          gp: '0',
          syts: '30',
          tags: [],
          keptBy: [],
          marks: {},
        }
        // Values must be written before the title is made from them.
        writeValues(record.values, values, form.fields)
        record.title = titleOf(form, record.values)
        // New records go to the front, so lists show them first without sorting.
        company.records.unshift(record)
        const followed = form.followed ? '1' : '0'
        // The id is followed by the same flag twice: "1,1" after it for flats, "0,0" for key
        // loans, whose form has `followed` off.
        return done(`新增${mkmc}成功`, [record.id, followed, followed].join(','))
      },
    },

    GetZnjlZdByIdFv: {
      needs: ['lj', 'strToken', 'strJlid', 'strBdid'],
      answer({ company, fields }) {
        const record = recordOf(company, fields.strJlid)
        return record ? ok(storedFields(company, record)) : refused('0001', '该记录不存在')
      },
    },
    GetZnjlZdByIdFv_V1: {
      needs: ['lj', 'strToken', 'strJlid', 'strBdid'],
      answer({ company, fields }) {
        const record = recordOf(company, fields.strJlid)
        return record ? ok(storedFields(company, record)) : refused('0001', '该记录不存在')
      },
    },

    /** Both change only the fields that they are sent. */
    UpdateZnjlFv_V1: {
      needs: ['lj', 'strToken', 'strBdid', 'strJlid', ...chunkNames('', 10)],
      // The form is taken from the stored record, not from `strBdid`.
      answer({ company, user, fields }) {
        const record = recordOf(company, fields.strJlid)
        if (!record) return refused('0001', '该记录不存在')
        if (!mayEdit(company, user, record)) return refused('1001', '没有修改权限')
        return change(company, user, record, sentValues(fields, '', 10, formOf(company, record).fields))
      },
    },
    UpdateBfZnjlFv: {
      needs: ['lj', 'strToken', 'strBdid', 'strJlid', ...chunkNames('', 4)],
      // A partial edit asks for a right of its own and takes 4 chunks instead of 10.
      answer({ company, user, fields }) {
        const record = recordOf(company, fields.strJlid)
        if (!record) return refused('0001', '该记录不存在')
        if (!mayEdit(company, user, record, '部分修改')) return refused('1001', '没有修改权限')
        const all = formOf(company, record).fields
        const values = sentValues(fields, '', 4, all)
        // One field whose `sfxg` isn't "1" stops the whole edit, since the throw comes before
        // `change` writes anything. 售价 may be sent, as it is declared with "1".
        const locked = all.find(({ name, sfxg }) => name in values && sfxg !== '1')
        if (locked) throw new Misuse(`"${locked.name}" may not be changed in a partial edit`)
        return change(company, user, record, values)
      },
    },
  }),
}
