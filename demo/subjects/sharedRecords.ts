/*
 * Serves shared records and topics to people without a login, and lets employees put topics
 * together. A detail page goes through sharedRecord, which looks up the record, refuses when it is
 * gone or sold, and wraps what the page's callback returns with the sharer's details and a text of
 * figures. The general page sends form fields; the sales and rental pages share one description
 * made by listing. Topics keep only record ids, resolved again at each opening, so later changes
 * to a record show. Two redirect routes turn links that name a company and an employee into
 * addresses of the app's pages.
 */
import type { Company, Subject } from '../company.ts'
import { none, ok, operations, refused, type Reply } from '../operations.ts'
import { picturesOf } from './albums.ts'
import { of } from './media.ts'
import { formOf, type FormRecord } from './records.ts'
import { employeeOf } from './staff.ts'

/** A page that anybody can open, with the records that an employee put together for it. */
interface Topic {
  id: string
  ids: string[]
  bt: string
  bz: string
  ygid: string
}

declare module '../company.ts' {
  interface Company {
    topics: Topic[]
  }
}

/** Who has no login is told where the company's files lie. */
const filesAt = (origin: string) => `${origin}/pictures`

/**
 * A sold record counts as missing, so callers need just one check for both cases.
 */
const shownRecord = ({ records }: Company, id: string) =>
  records.find(one => one.id === id && one.values['房源状态'] !== '已售')

/**
 * Kept as literal types because Asked derives the names of its fields from this list.
 */
const recordFields = ['strJlid', 'strBdid', 'strDbid', 'strBmbh', 'strYgbh'] as const

interface Asked {
  company: Company
  fields: Record<(typeof recordFields)[number], string>
  service: { origin: string }
}

/** What every page of a shared record says: who shares it, and titles and figures in one text. */
function sharedRecord(
  { company, fields, service }: Asked,
  more: (record: FormRecord) => { value: unknown; znjltpxx: Reply; [set: string]: unknown },
) {
  const record = shownRecord(company, fields.strJlid)
  if (!record) return refused('0001', '该信息已下架')
  const { 售价: price = '', 面积: area = '', 户型: layout = '' } = record.values
  // An unknown sharer is replaced by the company's first employee, so the company must have at
  // least one.
  const { ygxm, ygdh, zstp, zt } = employeeOf(company, fields.strYgbh) ?? company.employees[0]!
  // `value` goes inside the message block, while everything else from the callback ends up at the
  // top level of the reply.
  const { value, ...sets } = more(record)
  const heading = `${record.title} ${layout}`
  // A part that is itself a reply is reduced to its returnModel; a plain value such as a date text
  // has none and passes unchanged.
  const inner = Object.entries(sets).map(([name, set]) => [
    name,
    (set as Reply | undefined)?.returnModel ?? set,
  ])
  // The text has six parts in fixed places. A missing price or area leaves an empty part instead
  // of dropping it, so the later ones do not shift: a price of "120" gives "120万", none gives "".
  // A sharer who has left is still named, but without the phone number.
  return ok({
    strTpurl: filesAt(service.origin),
    djrmc: ygxm,
    djrdh: zt === '在职' ? ygdh : '暂无',
    djrzstp: zstp || '暂无',
    znjlzdxx: {
      message: [
        `好房推荐 ${heading}`,
        heading,
        price && `${price}万`,
        '万',
        area && `${area}㎡`,
        layout,
      ].join('@@@@@'),
      value,
    },
    ...Object.fromEntries(inner),
  })
}

/**
 * An empty list is answered with none() instead of an ok with no rows.
 */
const list = (rows: unknown[]) => (rows.length ? ok(rows) : none())

/** The form's fields but those that only colleagues may see. */
function openFields(company: Company, record: FormRecord) {
  // Confidential fields are named by the form itself; customer choices and the contact phone are
  // held back in addition. Rows are numbered after this filter, so pxbh runs from 1 without gaps.
  const { fields, confidential } = formOf(company, record)
  const rows = fields
    .filter(({ name, txfs }) => !confidential.includes(name) && txfs !== '客户选择' && name !== '联系电话')
    .map(({ name, txfs, dw }, i) => {
      // An empty value stays empty, so that no bare unit or time appears. Otherwise "2024-05-01"
      // in a date field becomes "2024-05-01T00:00:00", and "89" with the unit "㎡" becomes "89㎡".
      const text = record.values[name] ?? ''
      return {
        gllx: '填写项',
        jlid: record.id,
        pxbh: String(i + 1),
        xmmc: name,
        zdmc: name,
        txfs,
        kdl: ['大文本', '富文本'].includes(txfs) ? 'width_textarea' : '',
        sfrq: txfs === '日期' ? 1 : 0,
        zdvalue: text && (txfs === '日期' ? `${text}T00:00:00` : text + dw),
      }
    })
  return [...rows, { gllx: '关联表单', xmmc: '托管合同' }]
}

const furnishings = '床 衣柜 书桌 沙发 茶几 空调 冰箱 电视 洗衣机 宽带 智能门锁'.split(' ')
/**
 * Counts of 室, 厅 and 卫, in the order in which listing unpacks them. A layout that is not listed
 * leaves the three undefined.
 */
const rooms: Record<string, number[]> = { 两室一厅: [2, 1, 1], 三室两厅: [3, 2, 1], 四室两厅: [4, 2, 2] }

/** A flat as the pages for sales and rentals show it. */
function listing({ id, values }: FormRecord) {
  // Details that the record does not hold are worked out from its id, so they stay the same at
  // every opening. Id 10 gives a rent of 3000 + 1 * 500 = 3500 and floor 10 + 1 = 11; an id
  // divisible by 4 has no title.
  const number = Number(id)
  const [室, 厅, 卫] = rooms[values['户型']!] ?? []
  // The comma has to go before the conversion, since Number("1,200") is NaN. The price counts in
  // units of 10,000: 200 for 80 square metres gives 2,000,000 / 80 = 25,000 per square metre.
  const price = Number(values['售价']?.replace(',', ''))
  const { 小区名称, 面积: 建筑面积, 装修, 区县, 片区, 房源编号: 委托编号 } = values
  return {
    房源标题: number % 4 ? `${小区名称} ${values['户型']} 随时看房` : null,
    ...{ 小区名称, 室, 厅, 卫, 建筑面积, 装修, 区县, 片区, 委托编号 },
    朝向: values['朝向']?.replaceAll(';', ''),
    售总价: price,
    售单价: Math.round((price * 10_000) / Number(建筑面积)),
    月租金: 3000 + (number % 9) * 500,
    楼层: (number % 18) + 1,
    总层: 18,
    电梯: '有',
    看房方式: '提前预约',
    出租类型: '整租',
    入住日期: '随时入住',
    房源标签: '满五唯一;近地铁;学区房;',
    房屋配套: furnishings.map(name => `${name};`).join(''),
    建成年份: '2016',
    产权性质: '商品房',
    房屋类型: values['用途'],
    抵押信息: '无抵押',
    税费: '各付各税',
    建筑结构: '钢混',
    公开备注: values['房源描述'],
  }
}

/** The pictures or videos of one theme. */
const ofTheme = (company: Company, id: string, theme: string) =>
  theme === '视频'
    ? of(company.videos, '14', id).map(({ splj }) => ({ tplj: splj }))
    : picturesOf(company, '14', id)
        .filter(one => one.tpmc === theme)
        .map(({ tplj }) => ({ tplj, source: '0' }))

/**
 * Lists the distinct theme names in the order in which the pictures bring them up, leaving out
 * 默认空. 视频 follows when the record has videos, and the Set keeps it from appearing twice.
 */
function themesOf(company: Company, id: string) {
  const themes = picturesOf(company, '14', id)
    .map(one => one.tpmc)
    .filter(theme => theme !== '默认空')
  return [...new Set([...themes, ...(of(company.videos, '14', id).length ? ['视频'] : [])])]
}

/**
 * One definition serves both the sales and the rental operation, so a change here affects both.
 */
const listingPage = {
  needs: [...recordFields, 'strXqmc'] as const,
  answer: (asked: Asked) =>
    sharedRecord(asked, record => {
      const { company } = asked
      const themes = themesOf(company, record.id)
      // The first theme's pictures go along with the list of themes; those of a theme chosen later
      // come from GetZnjlTpSpByIdKhFv, which uses the same ofTheme.
      const first = themes.length ? ofTheme(company, record.id, themes[0]!) : []
      // No estate has two flats here, so that those of the same area stand for them.
      const others = company.records.filter(
        one =>
          one !== record &&
          one.values['片区'] === record.values['片区'] &&
          one.bdid === record.bdid &&
          shownRecord(company, one.id),
      )
      return {
        value: [listing(record)],
        djsj: record.djsj,
        xgsj: record.xgsj,
        znjltpxx: themes.length
          ? ok(
              themes.map(tpmc => ({ tpmc })),
              { value2: first },
            )
          : none(),
        znjltxqfy: list(others.map(one => ({ jlid: one.id, tp: one.tp, ...listing(one) }))),
      }
    }),
}

export const sharedRecords: Subject = {
  tables: { topics: () => [] },

  operations: operations({
    GetZnjlXqFxListByIdFv_V1: {
      needs: recordFields,
      answer: (asked: Asked) =>
        sharedRecord(asked, record => ({
          value: openFields(asked.company, record),
          znjltpxx: list(picturesOf(asked.company, '14', record.id).map(({ tplj }) => ({ tplj }))),
          znjlfjxx: list(of(asked.company.attachments, '14', record.id).map(({ wjlj }) => ({ wjlj }))),
        })),
    },
    GetZnjlXqFxCsListByIdFv: listingPage,
    GetZnjlXqFxCzListByIdFv: listingPage,

    GetZnjlTpSpByIdKhFv: {
      needs: ['strDbid', 'strJlid', 'strTpmc', 'strBdid', 'strLx'],
      answer: ({ company, fields }) => list(ofTheme(company, fields.strJlid, fields.strTpmc)),
    },

    /** The record that a topic begins with. */
    GetZnjlZtfxByIdFv: {
      needs: ['strJlid', 'strDbid'],
      // Unlike the detail pages, a missing or sold record gives an empty answer here, not a
      // refusal.
      answer({ company, fields, service }) {
        const record = shownRecord(company, fields.strJlid)
        if (!record) return none()
        return ok([{ id: record.id, strTpurl: filesAt(service.origin), tp: record.tp, tempbt: record.title }])
      },
    },
    AddZtfxFv: {
      needs: ['lj', 'strToken', 'strId', 'strBt', 'strBz', 'strBmbh', 'strYgbh', 'strDbid'],
      answer({ company, user, fields }) {
        // The sharer's id is sent by the client and must match the login, so nobody can share in a
        // colleague's name.
        if (fields.strYgbh !== user.id) return refused('0003', '只能以本人名义分享')
        const { strId, strBt: bt, strBz: bz } = fields
        // The ids keep the order in which they were sent; the first one is the record that the
        // topic begins with.
        const topic = { id: company.newId(), ids: strId.split(','), bt, bz, ygid: user.id }
        company.topics.push(topic)
        return ok(topic.id)
      },
    },
    GetZnjlZtfxXqByIdFv: {
      needs: ['strFxid', 'strDbid', 'strBdid'],
      answer({ company, fields, service }) {
        const topic = company.topics.find(one => one.id === fields.strFxid)
        if (!topic) return refused('0001', '')
        // Ids that match no record stay in the list as undefined, because the joined texts are
        // matched to dxid by position.
        const records = topic.ids.map(id => company.records.find(one => one.id === id))
        // A missing text becomes an empty one: titles A, none and C give "A&&&&C", which still
        // splits into three.
        const joined = (texts: (string | undefined)[]) => texts.map(text => text ?? '').join('&&')
        return ok([
          {
            dxid: topic.ids.join(','),
            tp: joined(records.map(one => one?.tp && filesAt(service.origin) + one.tp)),
            zdvalue: joined(records.map(one => one?.title)),
            bt: topic.bt,
            bz: topic.bz,
          },
        ])
      },
    },
  }),

  routes(app, companies) {
    /** What links to shared records and topics lead to: the app's own pages for everybody. */
    const leadsTo = (
      page: string,
      name: string,
      values: (query: Partial<Record<string, string>>) => Record<string, string | undefined>,
    ) =>
      app.get(`/public-share/doruz/${name}.aspx`, c => {
        const query = c.req.query()
        // The link names the company as "webapp" followed by its dbid; the bare dbid does not
        // match.
        const company = companies.find(one => `webapp${one.dbid}` === query.webappper)
        const employee = company && employeeOf(company, query.ygid ?? '')
        if (!company || !employee) return c.text('This page needs webappper and ygid', 400)
        // The page's own values are spread last, so they would win over a common field of the same
        // name.
        const fields = {
          strDbid: company.dbid,
          strBdid: query.bdid ?? '',
          strBdmc: company.forms.find(one => one.id === query.bdid)?.mkmc ?? '',
          strBmbh: employee.bmbh,
          strYgbh: employee.id,
          ...values(query),
        }
        // Values are encoded so that "&" or "=" inside them cannot split the query. An undefined
        // one is sent as an empty text, which keeps its key present.
        const text = Object.entries(fields).map(([key, value]) => `${key}=${encodeURIComponent(value ?? '')}`)
        return c.redirect(`/#/packageC/pages/Znbd/${page}/${page}?${text.join('&')}`)
      })
    // The topic link calls its id fxid, while the app's page expects strFxid.
    leadsTo('ZnjlZtfx', 'appfyfx', ({ fxid }) => ({ strSffx: '1', strFxid: fxid }))
    leadsTo('ZnjlDetailFx', 'appznbdfx', ({ jlid, wzxqyxs }) => ({ strJlid: jlid, wzxqyxs }))
  },
}
