/*
 * Answers the lists of stored records: the main list with its many filters, the list of records
 * under another object, and the list of matches for a record; it also deletes records. Listing
 * narrows `company.records` in stored order, hands the result to `page`, and turns records into
 * rows with `listRow`. The main list adds `markedRow`, whose content depends on the asking
 * employee. Filters arrive as strings, many of them packed with semicolons, and `fitsMore` unpacks
 * them for each record.
 */
import type { Company, Subject } from '../company.ts'
import { linkId, pairs } from '../formFields.ts'
import { ok, operations, page, refused } from '../operations.ts'
import type { RecordForm } from './recordForms.ts'
import { fits, formOf, type FormRecord, maySeeForm, ownerOf, recordFilters, wholeAddress } from './records.ts'
import { may } from './rights.ts'
import type { Employee } from './staff.ts'

/**
 * The form must exist, or reading `mkmc` throws. Rights are asked for by this name, not by the
 * form's id.
 */
const formName = (company: Company, bdid: string) => company.forms.find(one => one.id === bdid)!.mkmc

/** Whether an employee may see a record's confidential fields. */
export const mayReveal = (company: Company, user: Employee, { bdid, djrbh }: FormRecord) =>
  may(company, user, formName(company, bdid), '查看保密信息', djrbh)

/** A record as all lists tell it. */
function listRow(company: Company, record: FormRecord, origin: string) {
  // A value gets its unit appended, so 89.5 with ㎡ becomes "89.5㎡", while an empty one stays empty
  // rather than showing a bare unit. Members spread or written later win over a field of the same
  // name.
  const { fields, listed, site, followed } = formOf(company, record)
  return {
    ...Object.fromEntries(
      fields.map(({ name, dw }) => [name, record.values[name] && record.values[name] + dw]),
    ),
    ...ownerOf(company, record),
    xcxlbxsx: listed.join(','),
    tp: wholeAddress(origin, record.tp),
    sfygj: followed ? '1' : '0',
    sfytx: followed ? '1' : '0',
    wzsjsfxs: site ? '1' : '0',
    sfsj: record.sjsj ? '1' : '0',
    wzsj: record.sjsj ? `${record.sjsj.slice(5, 10)}上架` : '未上架',
  }
}

/** What the main list tells beside that. */
function markedRow(company: Company, user: Employee, record: FormRecord) {
  const { confidential, pools, tags } = formOf(company, record)
  const marks = Object.entries(record.marks)
  // A tag's number is its place in the form's tags plus one. Numbers above 10 become empty but
  // keep their comma, so `znjlbqCount` stays in step with `znjlbq`: for flats, the tags 急 and 拍卖
  // (first and eleventh) give "急,拍卖," and "1,,".
  const colours = record.tags.map(tag => tags.indexOf(tag) + 1)
  return {
    id: record.id,
    bHaveBm: confidential.length ? 'True' : 'False',
    bCkbm: mayReveal(company, user, record) ? 'True' : 'False',
    strmgbmcs: confidential.length ? `;${confidential.join(';')};` : '',
    Sjzdstr: marks.map(([name]) => `${name};`).join(''),
    Sjzdstr2: marks.map(([, colour]) => `${colour};`).join(''),
    znjlbq: record.tags.map(tag => `${tag},`).join(''),
    znjlbqCount: colours.map(number => `${number > 10 ? '' : number},`).join(''),
    sfsc: record.keptBy.includes(user.id) ? '1' : '0',
    bGsp: pools ? 'True' : 'False',
    gp: record.gp,
    syts: record.syts,
  }
}

/**
 * Stored numbers may have thousands separators: "1,280" becomes 1280. A missing or empty value
 * counts as 0, so it passes an upper bound but fails a positive lower one.
 */
const number = (text = '') => Number(text.replaceAll(',', ''))

/**
 * `as const` keeps the literal names, from which `MoreFilters` takes its keys.
 */
const moreFilters = [
  ...(['strBdbh', 'strBdlb', 'strSfsj', 'strBq', 'strLbmrxstjzd', 'strLbmrxstjzdgx'] as const),
  ...(['strLbmrxstjzdzjh', 'strSzss', 'strMinsz', 'strMaxsz', 'strQttj', 'strQttjvalue'] as const),
  ...(['strGlxx', 'strGlyw', 'strPcid', 'strSf', 'strCs', 'strQx', 'strPq'] as const),
  ...(['strMparameter0', 'strMparameter1', 'strMparameter2', 'strMparameter3'] as const),
  ...(['strMpdata0', 'strMpdata1', 'strMpdata2', 'strMpdata3'] as const),
]
type MoreFilters = Record<(typeof moreFilters)[number], string>

/**
 * Dropping empty pieces lets ";a;b;" and "a;b" mean the same. Use it only where a piece's position
 * doesn't matter.
 */
const parts = (text: string) => text.split(';').filter(Boolean)

/**
 * A record must pass every condition here. Most are skipped when their filter is empty, but
 * `strGlyw` must say 不限 to be skipped, unless `strGlxx` is 关联信息.
 */
function fitsMore(company: Company, record: FormRecord, form: RecordForm, filters: MoreFilters): boolean {
  const { values } = record
  // Names and words each come in four chunks that must be joined in order before they are paired.
  // The extra ID entry lets a search ask for a record's id, which must match exactly; other words
  // need only occur in the value.
  const whole = (key: 'strMparameter' | 'strMpdata') =>
    ([0, 1, 2, 3] as const).map(chunk => filters[`${key}${chunk}`]).join('')
  const words = pairs(whole('strMparameter'), whole('strMpdata'), [...form.fields, { name: 'ID' }])

  // Whether the value is among those named; the relation then decides what that means. With 不等于
  // and 是, a record holding 是 gives true here and is left out.
  const shown = filters.strLbmrxstjzdzjh.split(',').includes(values[filters.strLbmrxstjzd] ?? '')
  // These keep their empty pieces, because bounds belong to the names in `strSzss` by position.
  // For "面积;售价" with minimums ";300", 面积 has no lower bound and 售价 must be at least 300.
  const [low, high] = [filters.strMinsz.split(';'), filters.strMaxsz.split(';')]
  // A condition with a list is known by the list's name, so 客户来源 filters the field 房源来源. An
  // unknown name finds no condition and filters nothing.
  const condition = form.filters.conditions.find(({ name, list }) => (list || name) === filters.strQttj)
  const wanted = parts(filters.strQttjvalue)
  const informing = filters.strGlxx === '附件' ? company.attachments : company.followUps
  // With 有 the record needs at least one such item; with a value other than 有 or 不限 it must have
  // none.
  const informed = informing.some(({ bdlb, bdbh }) => bdlb === '14' && bdbh === record.id)
  // The keys are field names. Several choices within one level are alternatives, but every level
  // with a choice must match.
  const regions = { 省份: filters.strSf, 城市: filters.strCs, 区县: filters.strQx, 片区: filters.strPq }

  return (
    Object.entries(words).every(([name, word]) =>
      name === 'ID' ? record.id === word : values[name]?.includes(word),
    ) &&
    (!filters.strBdbh || form.fields.some(({ name }) => values[linkId(name)] === filters.strBdbh)) &&
    (!filters.strSfsj || filters.strSfsj === (record.sjsj ? '1' : '0')) &&
    parts(filters.strBq).every(tag => record.tags.includes(tag)) &&
    (!filters.strLbmrxstjzd || shown === (filters.strLbmrxstjzdgx === '等于')) &&
    filters.strSzss.split(';').every((name, i) => {
      if (!name) return true
      const value = number(values[name])
      return (!low[i] || value >= Number(low[i])) && (!high[i] || value <= Number(high[i]))
    }) &&
    (!condition || !wanted.length || wanted.includes(values[condition.name] ?? '')) &&
    (filters.strGlyw === '不限' ||
      filters.strGlxx === '关联信息' ||
      informed === (filters.strGlyw === '有')) &&
    Object.entries(regions).every(([name, chosen]) => !chosen || parts(chosen).includes(values[name] ?? ''))
  )
}

const noRight = () => refused('1001', '没有查看权限', { count: 0, zjcount: 0, nextpage: 0 })

export const recordLists: Subject = {
  operations: operations({
    GetznjllistFv_V6: {
      needs: ['lj', 'strToken', 'strBdid', ...recordFilters, ...moreFilters, 'PageNo', 'PageSize'],
      // The right is checked before the form's setup, so somebody without it learns nothing about
      // the latter. A form with no fields, such as the parking one, has nothing to list and is
      // refused.
      answer({ company, user, fields, service }) {
        const form = company.recordForms[fields.strBdid]!
        if (!maySeeForm(company, user, fields.strBdid)) return noRight()
        if (!form.listed.length) return refused('0002', '没有设置显示项')
        const found = company.records.filter(
          one =>
            one.bdid === fields.strBdid && fits(company, one, fields) && fitsMore(company, one, form, fields),
        )
        const reply = page(found, fields, one => ({
          ...listRow(company, one, service.origin),
          ...markedRow(company, user, one),
        }))
        // A given `strPcid` goes back unchanged; otherwise the value is built from user and form,
        // and so is the same on each such request.
        Object.assign(reply.returnModel, { value2: fields.strPcid || `${user.id}-${fields.strBdid}` })
        return reply
      },
    },

    /** The records that were entered under another object, whatever that is. */
    GetznjllistFv_V1: {
      needs: ['lj', 'strToken', 'strBdid', 'strBdbh', ...recordFilters, 'PageNo', 'PageSize'],
      answer({ company, user, fields, service }) {
        if (!maySeeForm(company, user, fields.strBdid)) return noRight()
        const found = company.records.filter(
          one => one.bdid === fields.strBdid && one.bdbh === fields.strBdbh && fits(company, one, fields),
        )
        return page(found, fields, one => listRow(company, one, service.origin))
      },
    },

    /** The records of form `strPpbdid` that suit record `strJlid`, the best first. */
    GetznpplistFv: {
      needs: ['lj', 'strToken', 'strBdid', 'strJlid', 'strPpbdid', 'PageNo', 'PageSize'],
      answer({ company, fields, service }) {
        // A form that isn't among the matched ones yields an empty page rather than a refusal.
        const suits = company.recordForms[fields.strBdid]!.matched.includes(fields.strPpbdid)
        const found = company.records.filter(
          one => suits && one.bdid === fields.strPpbdid && one.id !== fields.strJlid,
        )
        // The score falls by 19 with each place in the whole result, not in the page: 95, 76, 57,
        // 38, 19, then 0 for all that follow.
        return page(found, fields, one => ({
          ...listRow(company, one, service.origin),
          ppd: Math.max(0, 95 - found.indexOf(one) * 19),
        }))
      },
    },

    DeleteZnjlByIdFv: {
      at: 'filehost',
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid', 'strBdmc'],
      answer({ company, user, fields }) {
        // A missing record and a missing right get the same reply.
        const record = company.records.find(one => one.id === fields.strBdbh)
        if (!record || !may(company, user, fields.strBdmc, '删除', record.djrbh))
          return refused('0001', '删除失败')
        company.records.splice(company.records.indexOf(record), 1)
        return ok()
      },
    },
  }),
}
