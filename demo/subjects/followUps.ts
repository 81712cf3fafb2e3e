/*
 * Stores what employees note about customers, records and other objects, and answers the requests
 * that list, add, edit, delete and pin these notes. Calls stand in the same table and are linked
 * by thid, while reminders live in their own table and point back by gjid. Rows for replies come
 * from followUpRow, which joins the note with its people, object, call and pictures. Adding a note
 * checks the right, stores it, then adds a reminder if asked and ends the demands that waited for
 * it. The extra fields and tags on offer depend on the object's form.
 */
import type { Company, Subject } from '../company.ts'
import { at, isBetween, now } from '../dates.ts'
import { chunkNames, type Field, field, sentValues, singleBlock, turn, writeValues } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { picturesOf } from './albums.ts'
import type { Call } from './calls.ts'
import { mayChange, objectOf } from './objects.ts'
import { addReminders, handle, reminderFields, reminderRow, sentReminder } from './reminders.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'

/** What an employee noted about an object, or a call ("隐号通话"). Its reminder stands among the reminders. */
interface FollowUp {
  id: string
  /**
   * Category and number of the object, the pair by which objectOf and followUpsOf find what
   * belongs together.
   */
  bdlb: string
  bdbh: string
  gjfs: string
  gjnr: string
  gjsj: string
  /** Who followed up, and who entered it. */
  gjrbh: string
  djrbh: string
  /** Tags, as the page sent them: separated by ";" or ",", with or without one at the end. */
  bq: string
  /** "0" entered on a computer, "1" on a phone. */
  lrfs: string
  /** Above 0 = pinned. */
  pxbh: string
  /** The call that it stands for; empty for most. */
  thid: string
  /** The values of the form's extra fields. */
  extra: Record<string, string>
}

/** A follow-up that an employee must write on an object before an action. */
interface ActionDemand {
  ygid: string
  bdlb: string
  bdbh: string
  /** "1" = see or change phone numbers, "3" = call, "4" = see a record's confidential fields. */
  strBmcklx: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    followUps: FollowUp[]
    /**
     * What employees still have to write; an entry leaves when closeDemand finds a new follow-up
     * by the same employee on the same object for the same action.
     */
    actionDemands: ActionDemand[]
    /** Extra fields and tags of follow-ups by form id; "6" stands for the customers. */
    followUpForms: Record<string, { fields: Field[]; tags: string[]; oneTag: boolean }>
  }
}

const texts = [
  '客户对翠苑片区比较满意，希望本周六下午看两套三房，价格控制在三百五十万以内。',
  '电话沟通，客户表示还在对比。\r\n下周再联系。',
  '带看两套\r\n第一套楼层偏低\r\n第二套采光好\r\n价格略高\r\n客户回去和家人商量后再答复我们',
  // 64 and 65 characters, on either side of the limit from which lists fold a text.
  '客户今天到店面谈，已经看过三套房源，对其中南北通透的一套三房很感兴趣，主要顾虑是总价和首付比例，希望我们帮忙和业主再谈一谈价格。',
  '客户今天到店面谈，已经看过三套房源，对其中南北通透的一套三房很感兴趣，主要顾虑是总价和首付比例，希望我们帮忙和业主再谈一谈价格吧。',
  '微信发送了新上房源资料，客户已收到。',
  '业主同意降价五万元，已通知客户，约明天上午再看一次。',
]

/** A call as it stands among the follow-ups. */
export const followUpOfCall = (company: Company, { id, ygbh, bdlb, bdbh, startTime }: Call): FollowUp => ({
  id: company.newId(),
  bdlb,
  bdbh,
  gjfs: '隐号通话',
  gjnr: '',
  gjsj: startTime,
  gjrbh: ygbh,
  djrbh: ygbh,
  bq: '',
  lrfs: '1',
  pxbh: '0',
  thid: id,
  extra: {},
})

/**
 * The object, the way and the text must be given; any other field is optional and replaces the
 * default that addFollowUp sets.
 */
type Noted = Pick<FollowUp, 'bdlb' | 'bdbh' | 'gjfs' | 'gjnr'> & Partial<FollowUp>

/** Writes down what an employee has just noted about an object; gives the id. */
export function addFollowUp(company: Company, { id: ygid }: Employee, noted: Noted) {
  const id = company.newId()
  // The same employee stands as the one who followed up and the one who entered it, unless noted
  // says otherwise: it is spread last and wins over these values.
  const entered = { gjsj: now(), gjrbh: ygid, djrbh: ygid, lrfs: '1', pxbh: '0' }
  // unshift keeps the table newest first, an order on which GetKygjListFv relies because it
  // doesn't sort.
  company.followUps.unshift({ id, ...entered, bq: '', thid: '', extra: {}, ...noted })
  return id
}

function seedFollowUps(company: Company): FollowUp[] {
  const [me, manager] = company.employees
  const kinds = ['电话', '微信', '面谈', '带看']
  // With i = 5 the first employee followed up and the second entered it (5 % 6 = 5); with i = 3
  // both are the same person drawn from the staff. Times run from 09 to 17 o'clock, so i = 3 gives
  // 12:05 and i = 10 gives 10:40.
  const note = (i: number, [bdlb, bdbh]: [string, string], days: number): FollowUp => ({
    id: company.newId(),
    bdlb,
    bdbh,
    gjfs: turn(kinds, i),
    gjnr: turn(texts, i),
    gjsj: at(-days - 1, `${String(9 + (i % 9)).padStart(2, '0')}:${i % 2 ? '05' : '40'}`),
    gjrbh: i % 4 === 3 ? turn(company.employees, i).id : me!.id,
    djrbh: i % 6 === 5 ? manager!.id : i % 4 === 3 ? turn(company.employees, i).id : me!.id,
    bq: turn(['价格敏感;学区需求;', '价格敏感;置换', '急需购房,投资', '', '学区需求'], i),
    lrfs: i % 3 ? '1' : '0',
    pxbh: '0',
    thid: '',
    extra: {},
  })

  const [first, ...others] = company.customers.filter(one => one.zt)
  const record = company.records[0]
  const days = Array.from({ length: 22 }, (_, i) => i)
  // The first customer's 22 notes must stay in front, because the pin below is set by position.
  // Without records the notes on the first one are simply left out.
  const notes = [
    ...days.map(i => note(i, ['6', first!.id], i)),
    ...others.flatMap((one, i) => [note(i, ['6', one.id], i), note(i + 2, ['6', one.id], i + 9)]),
    ...(record ? days.map(i => note(i + 1, ['14', record.id], i)) : []),
    ...company.records.slice(1, 12).map((one, i) => note(i, ['14', one.id], i + 3)),
    ...['901', '902'].map((id, i) => note(i, ['18', id], i + 2)),
    ...days.slice(10).map(i => note(i, ['18', '901'], i + 20)),
    note(5, ['21', '401'], 4),
  ]
  // Pins the first customer's fourth note. This has to happen before sorting, which mixes the
  // calls in and changes the positions.
  notes[3]!.pxbh = '1'
  // Needs company.calls to be filled already; calls missing at this moment would have no follow-up
  // from the seeding.
  return [...notes, ...company.calls.map(call => followUpOfCall(company, call))].sort(byTime)
}

/**
 * Compares the times as text, newest first, so gjsj must keep one fixed-width format.
 */
const byTime = (a: FollowUp, b: FollowUp) => b.gjsj.localeCompare(a.gjsj)

/** An object's follow-ups: the pinned ones, then the newest. */
export const followUpsOf = (company: Company, bdlb: string, bdbh: string) =>
  company.followUps
    .filter(one => one.bdlb === bdlb && one.bdbh === bdbh)
    .sort((a, b) => Number(b.pxbh) - Number(a.pxbh) || byTime(a, b))

export function followUpRow(company: Company, followUp: FollowUp) {
  // These three leave the row: the extra values are spread on the top level, djrbh goes out as
  // djrbh2, and thid only serves to find the call.
  const { extra, djrbh, thid, ...row } = followUp
  const { ygxm, zstp, bmbh, bmmc } = personOf(company, row.gjrbh)
  const { gldxlx, ...object } = objectOf(company, row.bdlb, row.bdbh)
  const call = company.calls.find(one => one.id === thid)
  // The order of the spreads matters: extra comes first, so a form field that shares a name with a
  // fixed one can't replace it. For a call, the address of its recording takes the place of the
  // text, and that must come after the row to win.
  return {
    ...extra,
    ...row,
    ...object,
    gjlx: gldxlx,
    gjrmc: ygxm,
    gjbmbh: bmbh,
    gjbmmc: bmmc,
    zstp,
    ygtp: zstp,
    djrbh2: djrbh,
    djbmbh2: personOf(company, djrbh).bmbh,
    ...(call && { gjnr: call.recordUrl }),
    endTime: call?.endTime ?? null,
    duration: call?.duration ?? null,
    calleeNum: call?.calleeNum ?? null,
    tplist: picturesOf(company, '26', row.id).map(({ tplj }) => ({ tplj })),
  }
}

/**
 * Records (14) go by the id of their own form, other objects by their category. A category without
 * an entry, such as 18 in the seeded data, gives undefined, which callers turn into empty lists.
 */
const formOf = (company: Company, bdlb: string, bdbh: string) =>
  company.followUpForms[bdlb === '14' ? objectOf(company, bdlb, bdbh).newbdid : bdlb]

/** One field of each kind that follow-ups and visits can have. */
export const everyKind = (company: Company) => [
  field('看房人数', '看房人数', '数字', { dw: '人' }),
  field('报价', '报价', '小数', { dw: '万元' }),
  field('下次带看日期', '下次带看日期', '日期'),
  field('协作部门', '协作部门', '部门名称'),
  field('协作员工', '协作员工', '员工名称'),
  field('看房反馈', '看房反馈', '单选录入', { csxzmc: '看房反馈' }),
  field('关注因素', '关注因素', '多选录入', { csxzmc: '关注因素' }),
  field('是否复看', '是否复看', '选择是否'),
  field('有无钥匙', '有无钥匙', '选择有无'),
  field('看房时段', '看房时段', '文本', { options: '上午 下午 晚上', several: true }),
  field('业主态度', '业主态度', '大文本'),
  field('补充说明', '补充说明', '富文本'),
  field('省份', '省份', '省份'),
  field('城市', '城市', '城市'),
  field('区县', '区县', '区县'),
  field('片区', '片区', '片区'),
  field('带看客户', '带看客户', '客户选择'),
  field('对比房源', '对比房源', company.forms[0]!.mkmc, { nbdid: company.forms[0]!.id }),
]

/**
 * The first form is required and offers every kind of field with four tags. The second is optional
 * and shows the opposite case: no extra fields, three tags, and only one of them may be chosen.
 */
function seedForms(company: Company): Company['followUpForms'] {
  const [first, second] = company.forms
  const names = '看房满意 价格偏高 楼层不合适 需要复看'.split(' ')
  return {
    '6': {
      fields: [field('意向程度', '意向程度', '文本', { options: '高 中 低' })],
      tags: [],
      oneTag: false,
    },
    [first!.id]: { fields: everyKind(company), tags: names, oneTag: false },
    ...(second && { [second.id]: { fields: [], tags: names.slice(0, 3), oneTag: true } }),
  }
}

const writerFields = [
  ...(['lj', 'strToken', 'Czlx', 'strGjid', 'strBdlb', 'strBdbh', 'strGjfs', 'strGjnr', 'sftx'] as const),
  ...(['strBmcklx', 'strGjbq', 'strSfcl', 'strSfgxcl'] as const),
  ...reminderFields,
]

/**
 * Finds the first reminder whose gjid is this follow-up; undefined when it has none.
 */
const reminderOf = (company: Company, { id }: FollowUp) => company.reminders.find(one => one.gjid === id)

export const followUps: Subject = {
  tables: {
    followUps: seedFollowUps,
    followUpForms: seedForms,
    /** The first employee must write on one of her customers, and of her records, before she sees what it hides or calls. */
    actionDemands({ employees, customers, records }) {
      const demand = (bdlb: string, bdbh: string, strBmcklx: string) => ({
        ygid: employees[0]!.id,
        bdlb,
        bdbh,
        strBmcklx,
      })
      // Taken by position, so seeding fails with fewer than 13 customers or 7 records.
      const [customer, record] = [customers[12]!.id, records[6]!.id]
      return [
        ...['1', '3'].map(action => demand('6', customer, action)),
        ...['3', '4'].map(action => demand('14', record, action)),
      ]
    },
  },

  operations: operations({
    GetKygjListFv: {
      needs: [
        ...(['lj', 'token', 'kssj', 'jssj', 'strbmbh', 'strygbh', 'PageNo', 'PageSize'] as const),
        ...(['gjfs', 'gjlx', 'lrfs', 'gjz', 'gjzlx'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '跟进信息', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        // Renamed because isOneOf expects the names strBmbh and strYgbh, while this request spells
        // them in lower case.
        const { strbmbh: strBmbh, strygbh: strYgbh, gjfs, gjlx, lrfs, gjz, gjzlx } = fields
        const found = company.followUps.filter(one => {
          const { khbh, gldxnr } = objectOf(company, one.bdlb, one.bdbh)
          // gjzlx picks the text to search. An unknown kind searches an empty text, so a keyword
          // then finds nothing, while an empty keyword still lets everything pass.
          const searched = { khbh, khmc: gldxnr, gjnr: one.gjnr }[gjzlx] ?? ''
          // For the right it is enough that the user may see the one who followed up or the one
          // who entered it; the filter by department or employee looks at the former alone.
          return (
            [one.gjrbh, one.djrbh].some(id => may(company, user, '跟进信息', '查看', id)) &&
            isBetween(one.gjsj, fields.kssj, fields.jssj) &&
            isOneOf(company, one.gjrbh, { strBmbh, strYgbh }) &&
            (!gjfs || one.gjfs === gjfs) &&
            (!gjlx || one.bdlb === gjlx) &&
            (!lrfs || one.lrfs === lrfs) &&
            searched.includes(gjz.trim())
          )
        })
        return page(found, fields, one => followUpRow(company, one))
      },
    },

    GetGjxxByKyidFv: {
      needs: ['lj', 'strToken', 'strKyid', 'PageNo', 'PageSize'],
      answer: ({ company, fields }) =>
        page(followUpsOf(company, '6', fields.strKyid), fields, one => followUpRow(company, one)),
    },

    GetZnjlGjxxByIdFv_V1: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer: ({ company, fields }) =>
        page(followUpsOf(company, fields.strBdlb, fields.strBdbh), fields, one => followUpRow(company, one)),
    },

    /** One follow-up with its reminder, for editing. */
    GetGjxxByIdFv: {
      needs: ['lj', 'strToken', 'strId', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        const followUp = company.followUps.find(one => one.id === fields.strId)
        if (!followUp) return none()
        const reminder = reminderOf(company, followUp)
        // txbmmc is sent as null when there is no reminder. In the reply the follow-up is spread
        // second, so its values win where both rows have the same name.
        const withReminder = reminder ? reminderRow(company, reminder) : { txbmmc: null }
        return ok([{ ...withReminder, ...followUpRow(company, followUp) }])
      },
    },

    GetGjBgzdFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strDbid'],
      answer: ({ company, fields }) =>
        ok(singleBlock(formOf(company, fields.strBdlb, fields.strBdbh)?.fields ?? [])),
    },

    /** Customers have a list of tags; other objects a text of them, and "1" as message when only one can be chosen. */
    GetGjbqFv: {
      needs: ['strLj', 'strToken', 'strBdbh', 'strBdlb'],
      answer({ company, fields }) {
        if (fields.strBdlb === '6') return ok(company.valueLists['客户跟进标签']!.map(mc => ({ mc })))
        // An object without a form gets no tags and the message "0".
        const { tags = [], oneTag = false } = formOf(company, fields.strBdlb, fields.strBdbh) ?? {}
        // Each tag is followed by a comma, the last one too: the second seeded form gives
        // "看房满意,价格偏高,楼层不合适,".
        const value = tags.map(tag => `${tag},`).join('')
        return { returnModel: { code: '1000', message: oneTag ? '1' : '0', value } }
      },
    },

    AddOrUpdateGjxxFv_V3: {
      needs: [...writerFields, 'strDjsj', 'strYgbhxx', ...chunkNames('', 6)],
      answer({ company, user, fields }) {
        const { strBdlb: bdlb, strBdbh: bdbh, strGjnr, strGjfs } = fields
        if (!strGjfs || !strGjnr) return refused('0001', '请填写跟进方式和内容')
        if (!mayChange(company, user, '跟进信息', '新增', { bdlb, bdbh }))
          return refused('1001', '没有新增跟进权限')
        const extraFields = formOf(company, bdlb, bdbh)?.fields ?? []
        // Starts empty and is filled by writeValues. The prefix and the count given to sentValues
        // must be the same as those given to chunkNames in needs.
        const extra = {}
        writeValues(extra, sentValues(fields, '', 6, extraFields), extraFields)
        // Brings line breaks to \r\n. The optional \r in the pattern keeps a text that already has
        // them from getting a second one.
        const gjnr = strGjnr.replace(/\r?\n/g, '\r\n')
        // The follow-up is stored before its reminder, which needs the id for its gjid.
        const id = addFollowUp(company, user, { bdlb, bdbh, gjfs: strGjfs, gjnr, bq: fields.strGjbq, extra })
        if (fields.sftx === '1')
          addReminders(
            company,
            user,
            { bdlb, bdbh, gjid: id, txlx: '回访', ...sentReminder(fields) },
            fields.strYgbhxx,
          )
        // Reached only once the follow-up is stored, so a refused request leaves the demand open.
        closeDemand(company, user.id, bdbh, fields.strBmcklx)
        return ok(id)
      },
    },

    /** `Czlx` 2 edits, 3 deletes the follow-up `strGjid`; its object stays, whatever the request says. */
    AddOrUpdateGjxxFv: {
      needs: writerFields,
      answer({ company, user, fields }) {
        const followUp = company.followUps.find(one => one.id === fields.strGjid)
        if (!followUp) return refused('0001', '没有这条跟进')
        // Anything but 3 counts as an edit.
        const right = fields.Czlx === '3' ? '删除' : '修改'
        const { gjrbh, djrbh, bdlb, bdbh } = followUp
        if (!mayChange(company, user, '跟进信息', right, followUp, [gjrbh, djrbh]))
          return refused('1001', `没有${right}跟进权限`)
        const reminder = reminderOf(company, followUp)
        // A reminder goes with its deleted follow-up, and also when an edit no longer asks for
        // one. If there was none, the filter removes nothing.
        if (fields.Czlx === '3' || (reminder && fields.sftx !== '1'))
          company.reminders = company.reminders.filter(one => one !== reminder)
        if (fields.Czlx === '3') {
          company.followUps.splice(company.followUps.indexOf(followUp), 1)
          return ok()
        }

        const gjnr = fields.strGjnr.replace(/\r?\n/g, '\r\n')
        // Only the way, the text and the tags change; time, people, pin and extra values stay as
        // they were.
        Object.assign(followUp, { gjfs: fields.strGjfs, gjnr, bq: fields.strGjbq })
        if (fields.sftx !== '1') return ok()
        if (reminder) Object.assign(reminder, sentReminder(fields))
        else {
          const row = { bdlb, bdbh, gjid: followUp.id, txlx: '回访', ...sentReminder(fields) }
          addReminders(company, user, row, '')
        }
        // Looked up again because a reminder added just above isn't in the constant reminder,
        // which was read before.
        if (fields.strSfgxcl === '1') handle(reminderOf(company, followUp)!, user, fields.strSfcl)
        return ok()
      },
    },

    /** A newly pinned follow-up comes before those pinned earlier. */
    ZdGjxxFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'strId', 'strZd'],
      answer({ company, fields }) {
        const followUp = company.followUps.find(one => one.id === fields.strId)
        if (!followUp) return refused('0001', '没有这条跟进')
        // The highest pin among the follow-ups of all objects: if that is 1, the next one gets 2
        // and followUpsOf puts it first. Pinning a pinned one again moves it up in the same way; 0
        // takes the pin off.
        const last = Math.max(...company.followUps.map(one => Number(one.pxbh)))
        followUp.pxbh = fields.strZd === '1' ? String(last + 1) : '0'
        return ok()
      },
    },
  }),
}

/** A follow-up on the object ends the demand for it, whether an action or the login waited for it. */
function closeDemand(company: Company, ygid: string, bdbh: string, action: string) {
  // True for a demand that must stay. Employee, object and action all have to match before one is
  // dropped.
  const other = (one: { ygid: string; bdbh: string }, kind: string) =>
    one.ygid !== ygid || one.bdbh !== bdbh || kind !== action
  // The same action text is compared with strBmcklx here and with mkmc below, so one value serves
  // both kinds of demand. Both lists are replaced, not altered, so a reference taken earlier still
  // shows the old entries.
  company.actionDemands = company.actionDemands.filter(one => other(one, one.strBmcklx))
  company.demandedFollowUps = company.demandedFollowUps.filter(one => other(one, one.mkmc))
}
