/*
 * Keeps the targets set for employees and answers requests to list, open, report on, review and
 * delete them. Seeding lays short seeds over common defaults and hangs pictures and files on some
 * rows under type '31', the key by which they are later read and deleted. The state of a target
 * follows from hbzt and jsrq, and the list filter and its counters share isExpired so that both
 * agree. Replies grow in layers: assessmentRow for the list, wholeRow for one target, and chart on
 * top in one variant. A review closes a target to further reports.
 */
import type { Company, Subject } from '../company.ts'
import { at, day, isBetween, now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { picturesOf } from './albums.ts'
import { customerRow } from './customers.ts'
import { attachmentRow, of } from './media.ts'
import { choiceRow } from './records.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** A target that the company has set for an employee. */
export interface Assessment {
  id: string
  lhmc: string
  mbmc: string
  /** What is counted, and among what. */
  lhxm: string
  strfwms: string
  tjfw: string
  khmb: string
  dw: string
  strkhlx: string
  /**
   * Both are dates without a time. An empty jsrq means no end: the target never expires and stays
   * current once it has begun.
   */
  ksrq: string
  jsrq: string
  /**
   * The employee who has to meet the target. Rights are tested against this id, while dprbh holds
   * the reviewer.
   */
  khrbh: string
  cjsj: string
  /** "0" not reported, "1" met, "2" missed; the reported value and text, and when. */
  hbzt: string
  khhbz: string
  khqkhb: string
  khhbsj: string
  /** In percent. */
  fwcd: string
  /** What the service has counted itself, in four parts; "0" = it counts nothing. */
  zdtj: string
  sfzdtj: string
  /** 0 to 5 stars, empty until somebody has reviewed it. */
  lhwcpx: string
  dprbh: string
  dpsj: string
  dpnr: string
  /** What a report links: "6" customers, "14" records of a form. */
  strglbdlb: string
  strglbdbh: string
  /**
   * Ids only. A report fills at most one of these two lists and empties the other.
   */
  customers: string[]
  records: string[]
  /** Whether a report offers pictures, and files. */
  xsctp: string
  xscwj: string
  /** Periods of the chart. */
  njls: string
}

declare module '../company.ts' {
  interface Company {
    assessments: Assessment[]
  }
}

/**
 * Whatever a seed leaves out comes from the defaults in seedAssessments.
 */
type Given = Partial<Assessment>

const reported = (hbzt: '1' | '2', khhbz: string, khqkhb: string): Given => ({
  hbzt,
  khhbz,
  khqkhb,
  khhbsj: at(-1, '17:30'),
})
/**
 * Zero stars still count as a review, because "0" is a non-empty string; only "" means not
 * reviewed.
 */
const reviewed = (lhwcpx: string, dpnr: string): Given => ({ lhwcpx, dpnr, dpsj: past(0, '08:45') })

/** What makes each one different. The first belong to the first employee, the rest to colleagues. */
const seeds = (): Given[] => [
  { lhmc: '本月带看', fwcd: '45.5', zdtj: '已带看; 10 ;20; 9 ', njls: '3', strglbdlb: '6' },
  { lhmc: '今日回访', ksrq: day(), jsrq: day(), fwcd: '99.5', zdtj: '已回访;0;20;19', njls: '1' },
  { lhmc: '上周新增房源', jsrq: day(-1), fwcd: '', sfzdtj: '0', strglbdlb: '14' },
  { lhmc: '长期维护老客户', jsrq: '', fwcd: '0', sfzdtj: '0', strglbdlb: '6', xscwj: '0' },
  {
    lhmc: '新房&二手房联动',
    lhxm: '直接汇报',
    ksrq: day(),
    jsrq: day(),
    fwcd: '100',
    sfzdtj: '0',
    strglbdlb: '14',
  },
  {
    lhmc: '钥匙委托',
    fwcd: '130',
    ...reported('1', '26', '<p>翠湖花园 12 把</p><p>江畔云庐 14 把</p>'),
    strglbdlb: '6',
  },
  {
    lhmc: '独家委托',
    fwcd: '60',
    ...reported('2', '6', '单价<5万, 面积>90平 的业主还在犹豫\r\n下周再约'),
    strglbdlb: '14',
    xsctp: '0',
  },
  { lhmc: '社区活动', ...reported('1', '2', '活动两场'), ...reviewed('4', '组织得好\r\n注意留存名单') },
  { lhmc: '客户转介绍', ...reported('2', '0', ''), ...reviewed('0', ''), xsctp: '0', xscwj: '0' },
  { lhmc: '朋友圈推广', fwcd: '20', strkhlx: '每天' },
  { lhmc: '电话量', fwcd: '80', zdtj: '已拨打;0;300;240', dw: '通' },
  { lhmc: '签约套数', fwcd: '50', zdtj: '已签约;0;2;1', dw: '套' },
  { lhmc: '佣金收入', fwcd: '75', dw: '万元' },
  { lhmc: '区域带看', fwcd: '30', strglbdlb: '6' },
  { lhmc: '门店接待', ...reported('1', '18', '全部登记'), fwcd: '90' },
]
/**
 * Counted from the top of the list, so a seed inserted there pushes the twelfth over to a
 * colleague. The seeds at index 12, 13 and 14 reach turn with 0, 1 and 2.
 */
const ownSeeds = 12

/**
 * Employees, customers and at least one record must exist already, since the form is taken from
 * the first record. The picture and attachment tables must exist too, because seedMedia pushes
 * into them.
 */
function seedAssessments(company: Company): Assessment[] {
  // The third employee is skipped and the manager appears only as reviewer, so neither gets a
  // target here.
  const [me, manager, , ...others] = company.employees
  const customers = company.customers.slice(0, 4).map(({ id }) => id)
  const form = company.records[0]!.bdid
  // All linked records come from one form, because strglbdbh can name just one.
  const records = company.records.filter(one => one.bdid === form).map(({ id }) => id)
  const rows = seeds().map((seed, i): Assessment => {
    const links = seed.strglbdlb ?? ''
    // The seed is spread last, so its values win over the defaults. Links follow its strglbdlb:
    // "6" gives the first two customers, "14" up to three records and their form's id.
    return {
      id: company.newId(),
      lhmc: '',
      mbmc: '置业顾问月度量化',
      lhxm: '带看次数',
      strfwms: '本人客户',
      tjfw: i % 3 ? '公开' : '',
      khmb: '20',
      dw: '次',
      strkhlx: '',
      ksrq: day(-9),
      jsrq: day(12),
      khrbh: i < ownSeeds ? me!.id : turn(others, i - ownSeeds).id,
      cjsj: at(-10, '09:00'),
      hbzt: '0',
      khhbz: '',
      khqkhb: '',
      khhbsj: '',
      fwcd: '10',
      zdtj: '',
      sfzdtj: '1',
      lhwcpx: '',
      dprbh: seed.lhwcpx ? manager!.id : '',
      dpsj: '',
      dpnr: '',
      strglbdlb: links,
      strglbdbh: links === '14' ? form : '',
      customers: links === '6' ? customers.slice(0, 2) : [],
      // One about customers has kept the records of an earlier setting.
      records: links === '14' ? records.slice(0, 3) : i === 0 ? records.slice(0, 1) : [],
      xsctp: '1',
      xscwj: '1',
      njls: '0',
      ...seed,
    }
  })
  // Runs once the rows have their ids, which the media rows store as bdbh.
  rows.slice(0, ownSeeds).forEach(one => seedMedia(company, one))
  return rows
}

/** The first has pictures and files of all kinds, most have none. */
function seedMedia(company: Company, { id: bdbh, lhmc, khrbh: djrbh }: Assessment) {
  // Matched by title, so renaming one of these two seeds would leave it without media.
  if (!['本月带看', '钥匙委托'].includes(lhmc)) return
  const row = { bdlb: '31', bdbh, djrbh, djsj: now(600) }
  // Gives flat-4 with a title and flat-5 without one, which pictureRows then sends as null.
  for (const [i, tpmc] of ['业绩截图', ''].entries())
    company.objectPictures.push({
      ...row,
      id: company.newId(),
      tpmc,
      tpbz: '',
      tplj: picture(`flat-${i + 4}`),
      sffm: '0',
    })
  const names = ['带看记录.pdf', '看房视频.mp4', '客户语音.wav', '现场.MP4'].map(
    name => `/uploads/files/${name}`,
  )
  for (const wjlj of [picture('flat-6'), ...names])
    company.attachments.push({ ...row, id: company.newId(), wjmc: '', wjdx: '', wjlj, wjlx: '', wjbz: '' })
}

/**
 * The dates compare as text, which works because year, month and day stand in that order. A target
 * due today has not expired yet, and one that has been reported never does.
 */
const isExpired = ({ hbzt, jsrq }: Assessment) => hbzt === '0' && !!jsrq && jsrq < day()

/** All, not reported in time yet, expired, missed, met, reviewed. */
const counters = (rows: Assessment[]) =>
  [
    () => true,
    (one: Assessment) => one.hbzt === '0' && !isExpired(one),
    isExpired,
    (one: Assessment) => one.hbzt === '2',
    (one: Assessment) => one.hbzt === '1',
    (one: Assessment) => !!one.lhwcpx,
  ]
    .map(test => rows.filter(test).length)
    .join()

/**
 * Asks for the right over the employee being assessed, so a user may hold it for one target and
 * lack it for another.
 */
const mayOn = (company: Company, user: Employee, right: string, { khrbh }: Assessment) =>
  may(company, user, '我的量化', right, khrbh)

/**
 * An empty date stays empty instead of becoming a bare "T00:00:00".
 */
const serviceTime = (date: string) => date && `${date}T00:00:00`

/** An assessment as replies show it; what is empty comes as null. */
function assessmentRow(company: Company, user: Employee, one: Assessment) {
  const { ygxm, bmbh, bmmc, zstp } = personOf(company, one.khrbh)
  // Keeps the two id lists out of the row; wholeRow sends them as full rows instead. Of the texts,
  // "" becomes null below while "0" stays, being a non-empty string.
  const texts = Object.entries(one).filter(([, value]) => typeof value === 'string')
  return {
    ...Object.fromEntries(texts.map(([field, value]) => [field, value || null])),
    ksrq: serviceTime(one.ksrq),
    jsrq: serviceTime(one.jsrq) || null,
    khrmc: ygxm,
    khbmbh: bmbh,
    khbmmc: bmmc,
    khrzstp: zstp || null,
    fclqx: mayOn(company, user, '汇报', one) ? 'True' : 'False',
  }
}

/** The same with all that belongs to it. */
function wholeRow(company: Company, user: Employee, one: Assessment, origin: string) {
  const form = company.forms.find(({ id }) => id === one.strglbdbh)
  // These come in the order of the company's table, not of the links, and an id whose record is
  // gone simply drops out.
  const records = company.records.filter(({ id }) => one.records.includes(id))
  return {
    ...assessmentRow(company, user, one),
    fwcd2: one.fwcd || null,
    bdmc: form?.mkmc ?? null,
    khlist: one.customers.map(id => {
      const row = customerRow(
        company,
        company.customers.find(customer => customer.id === id)!,
      )
      return { ...row, blz4: row.ztys }
    }),
    bdlist: records.map((record, i) => {
      // The id goes out as jlid, and xcxlbxsx2 takes the place of xcxlbxsx. The flags are spread
      // after the row, so they win over fields of the same name.
      const { id: jlid, xcxlbxsx2, ...row } = choiceRow(company, record, origin) as Record<string, unknown>
      const flags = { sfygj: '1', sfytx: '1', blz4: company.forms.find(({ id }) => id === record.bdid)?.mkmc }
      // The third has nothing to be called by.
      return { ...row, ...flags, jlid, xcxlbxsx: i === 2 ? '' : xcxlbxsx2 }
    }),
    tplist: pictureRows(company, one.id),
    wjlist: fileRows(company, one.id),
  }
}

/**
 * Type '31' is fixed here and in fileRows, and has to match what seedMedia writes.
 */
const pictureRows = (company: Company, id: string) =>
  picturesOf(company, '31', id).map(({ id: ID, tplj, tpmc }) => ({ ID, tplj, tpmc: tpmc || null }))
const fileRows = (company: Company, id: string) =>
  of(company.attachments, '31', id).map(one => attachmentRow(company, one))

/**
 * Serves as the axis and as the dates of the target line, so the two can't drift apart. The chart
 * needs two periods or more: njls "3" draws it, while "1", "0" and "" give null names and no data.
 */
const periods = ['2026-01', '2026-02', '2026-03']

/** Two lines; the second lacks a point, and has another one twice. */
const chart = ({ njls }: Assessment) =>
  Number(njls) > 1
    ? {
        strNames: '目标,完成',
        strXcanshu: periods.join(),
        strDatas: [
          ...periods.map(rq => ({ ztmc: '目标', rq, cc: '20' })),
          { ztmc: '完成', rq: '2026-01', cc: '12' },
          { ztmc: '完成', rq: '2026-03', cc: '17' },
          { ztmc: '完成', rq: '2026-03', cc: '99' },
        ],
      }
    : { strNames: null, strXcanshu: null, strDatas: [] }

const found = (company: Company, id: string) => company.assessments.find(one => one.id === id)

const needsOne = ['lj', 'strToken', 'strLhid'] as const

/** Deletes a picture or a file of an assessment by its id. */
const deletion = (table: 'objectPictures' | 'attachments') =>
  operations({
    one: {
      at: 'filehost',
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        // This is the company's own array under a type that fits both tables, so the splice below
        // changes the stored data.
        const rows: { id: string; bdlb: string; bdbh: string }[] = company[table]
        const place = rows.findIndex(one => one.id === fields.strId && one.bdlb === '31')
        // Without a match place is -1, no owner is found and the request is refused before the
        // splice, where -1 would remove the last row. Only the assessed employee may delete; mayOn
        // plays no part.
        const owner = found(company, rows[place]?.bdbh ?? '')?.khrbh
        if (owner !== user.id) return refused('0001', '删除失败')
        rows.splice(place, 1)
        return ok()
      },
    },
  }).one!

export const assessments: Subject = {
  tables: { assessments: seedAssessments },

  operations: {
    DeleteTpByIdFv: deletion('objectPictures'),
    DeleteFjByIdFv: deletion('attachments'),

    ...operations({
      GetLhxxListFv: {
        needs: [
          ...(['lj', 'strToken', 'strRqlx', 'strKssj', 'strJssj', 'strBmlx', 'strBmbh', 'strYgbh'] as const),
          ...(['strGjz', 'strGjzlx', 'strSfhb', 'strTjfw', 'PageNo', 'PageSize'] as const),
        ],
        answer({ company, user, fields }) {
          if (!may(company, user, '我的量化', '查看')) return refused('1001', '没有查看权限', { count: 0 })
          const { strRqlx, strKssj, strJssj, strBmlx, strSfhb } = fields
          const rows = company.assessments.filter(one => {
            // "kh" looks at the assessed employee and "dp" at the reviewer. Other values look at
            // both, and one match is enough.
            const people = { kh: [one.khrbh], dp: [one.dprbh] }[strBmlx] ?? [one.khrbh, one.dprbh]
            // strRqlx names the date field itself, except for "dqhb", which asks for the targets
            // running today. An empty date, such as khhbsj before a report, is never in range.
            const date = one[strRqlx as 'ksrq']
            // Both ends are included, so a target that starts and ends today is current.
            const isCurrent = one.ksrq <= day() && (!one.jsrq || one.jsrq >= day())
            const isDated = strRqlx === 'dqhb' ? isCurrent : !!date && isBetween(date, strKssj, strJssj)
            // A strSfhb of "3" asks for the expired ones, and "0" leaves those out, so the two
            // lists don't overlap.
            return (
              mayOn(company, user, '查看', one) &&
              people.some(id => isOneOf(company, id, fields)) &&
              (!strRqlx || isDated) &&
              (!strSfhb || (strSfhb === '3' ? isExpired(one) : one.hbzt === strSfhb && !isExpired(one))) &&
              (!fields.strTjfw || one.tjfw === fields.strTjfw) &&
              one[fields.strGjzlx as 'lhmc'].includes(fields.strGjz.trim())
            )
          })
          const reply = page(rows, fields, one => assessmentRow(company, user, one))
          // Counted before paging, so the numbers cover the whole filtered list. The twelve seeds
          // of the first employee alone give "12,7,1,2,2,2": open, expired, missed and met add up
          // to twelve, and the two reviewed ones are counted a second time.
          return { returnModel: { ...reply.returnModel, je: counters(rows) } }
        },
      },

      GetLhxxByIdFv_V1: {
        needs: needsOne,
        answer({ company, user, fields, service }) {
          const one = found(company, fields.strLhid)
          return one ? ok([{ ...wholeRow(company, user, one, service.origin), ...chart(one) }]) : none()
        },
      },
      GetLhxxByIdFv: {
        needs: needsOne,
        answer({ company, user, fields, service }) {
          const one = found(company, fields.strLhid)
          return one ? ok([wholeRow(company, user, one, service.origin)]) : none()
        },
      },
      GetLhxxSByIdFv: {
        needs: needsOne,
        answer({ company, fields }) {
          const one = found(company, fields.strLhid)
          // Null tells that no review stands, whereas zero stars go out as "0".
          return one ? ok([{ lhwcpx: one.lhwcpx || null, dpnr: one.dpnr || null }]) : none()
        },
      },

      /** `Czlx` 1 reports, 2 reviews, 3 deletes the assessment `strId`. */
      ModifyLhjlFv: {
        // Deleting is answered at another place than reporting and reviewing, although the name is
        // the same.
        at: ({ Czlx }) => (Czlx === '3' ? 'filehost' : undefined),
        needs: [
          ...(['lj', 'strToken', 'Czlx', 'strBdlb', 'strBdbh', 'strId', 'strHbzt', 'strKhhbz'] as const),
          ...(['strKhqkhb', 'strLhwcpx', 'strDpnr'] as const),
        ],
        answer({ company, user, fields }) {
          const one = found(company, fields.strId)
          if (!one) return refused('0001', '没有这条量化信息')
          // Used twice: as the right to test and as the word in the refusal.
          const right = { 1: '汇报', 2: '点评', 3: '删除' }[fields.Czlx]!
          if (!mayOn(company, user, right, one)) return refused('0002', `没有${right}权限`)
          if (fields.Czlx === '3') {
            company.assessments = company.assessments.filter(other => other !== one)
            return ok()
          }
          // A review needs no report before it. A later one replaces the former, and its author
          // becomes the reviewer.
          if (fields.Czlx === '2') {
            const { strLhwcpx: lhwcpx, strDpnr: dpnr } = fields
            Object.assign(one, { lhwcpx, dpnr, dprbh: user.id, dpsj: now() })
            return ok()
          }
          // Stands after the review branch, so a review can still be changed while a report no
          // longer can.
          if (one.lhwcpx) return refused('0002', '该量化已点评，不能再汇报')
          // Splitting "" gives one empty string, which the filter removes: "" becomes [], and
          // "a,b," becomes ["a", "b"].
          const linked = fields.strBdbh.split(',').filter(Boolean)
          // Both lists are replaced whole. With "a,b", type "6" sets the customers and empties the
          // records, "14" does the reverse, and any other type empties both.
          Object.assign(one, {
            hbzt: fields.strHbzt,
            khhbz: fields.strKhhbz,
            khqkhb: fields.strKhqkhb,
            khhbsj: now(),
            customers: fields.strBdlb === '6' ? linked : [],
            records: fields.strBdlb === '14' ? linked : [],
          })
          return ok()
        },
      },

      GetTpxxByBdlbBdbhFv: {
        needs: ['lj', 'strToken', 'strBdlb', 'strBdbh'],
        answer({ company, fields }) {
          const rows = pictureRows(company, fields.strBdbh)
          return rows.length ? ok(rows) : none()
        },
      },
      GetWjxxByBdlbBdbhFv: {
        needs: ['lj', 'strToken', 'strBdlb', 'strBdbh'],
        answer({ company, fields }) {
          const rows = fileRows(company, fields.strBdbh)
          return rows.length ? ok(rows) : none()
        },
      },
    }),
  },
}
