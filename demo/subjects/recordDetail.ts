/*
 * Gathers what the page of one record shows into a single reply: its fields, the people around it,
 * the user's rights, the menu, pictures and sign-ins. The main operation finds the record and its
 * form, refuses if the user may not see it, and then lets the helpers contribute one part each.
 * Some parts are spread into the reply and others sit under a key of their own. The smaller
 * operations fetch pictures alone, or tell whether a follow-up must be written before confidential
 * fields are shown or a call is made.
 */
import type { Company, Subject } from '../company.ts'
import { none, ok, operations, refused, type Reply } from '../operations.ts'
import { picturesOf } from './albums.ts'
import { callSettings } from './customerDetail.ts'
import { mediaSections } from './media.ts'
import { objectOf } from './objects.ts'
import { mayReveal } from './recordLists.ts'
import { formOf, type FormRecord } from './records.ts'
import { mayEdit, storedFields } from './recordSaves.ts'
import { marksOf } from './recordTags.ts'
import { may } from './rights.ts'
import { signInsOf } from './signIns.ts'
import { type Employee, employeeOf, personOf } from './staff.ts'

/** Fields with numbers that are called through the switchboard, and those whose texts were typed as HTML. */
const switched = ['业主电话']
const typedAsHtml = ['房源介绍']

/** The fields of a record, with what only its page is told about them. */
function detailFields(company: Company, record: FormRecord) {
  const rows = storedFields(company, record)
  // storedFields can return a text in place of rows; it is passed on as it is, and mapping it
  // would fail.
  if (typeof rows === 'string') return rows
  return rows.map((row: { zdmc?: string }) => ({
    ...row,
    bckbm: 'True',
    sfyyh: switched.includes(row.zdmc!) ? 1 : 0,
    Sfhtml: typedAsHtml.includes(row.zdmc!) ? '1' : '0',
  }))
}

/** The people around a record; the service writes "暂无" for nobody. */
function peopleOf(company: Company, record: FormRecord) {
  // The key is the prefix of a role's fields, the value the time that shows whether the role was
  // filled. "dj" and "cj" share djsj but read different ids. A new role needs a matching field
  // ending in `rbh` on the record, which the cast below hides from the type check.
  const roles = { dj: record.djsj, cj: record.djsj, xg: record.xgsj, sh: record.shsj, sj: record.sjsj }
  const fields = Object.entries(roles).map(([role, time]) => {
    // Without a time the role counts as vacant, even if an id is stored. With an empty shsj, shrmc
    // becomes "暂无", shrbh stays empty and shsj goes out as null.
    const id = time ? record[`${role}rbh` as 'djrbh'] : ''
    const { ygxm, bmbh, bmmc } = personOf(company, id)
    return {
      [`${role}rmc`]: ygxm || '暂无',
      [`${role}bmmc`]: bmmc || '暂无',
      [`${role}rbh`]: id,
      [`${role}bmbh`]: bmbh,
      [`${role}rdh`]: employeeOf(company, id)?.ygdh ?? '',
      [`${role}sj`]: time || null,
    }
  })
  return Object.assign({ sfsh: record.shzt, shyy: '', sfsj: record.sjsj ? '1' : '0' }, ...fields)
}

/** The object that a record was entered under, or the project of a flat. */
function linkedTo(company: Company, record: FormRecord) {
  // The record's own object goes first, and the project is used only if there is none. It is a
  // record too, hence the kind "14". With neither, only an empty gldxlx goes out.
  const [bdlb, bdbh] = record.bdbh ? [record.bdlb, record.bdbh] : ['14', record.values['所属项目id'] ?? '']
  return bdbh ? { ...objectOf(company, bdlb, bdbh), bdlb, bdbh } : { gldxlx: null }
}

const everyEntry =
  '分享 智能匹配 跟进 提醒 图片 户型图 视频 跟进任务 动态 日程 智能任务 申请 付款 收款 约看 带看 面访 流程'
const icons: Record<string, string> = {
  分享: 'fxwx',
  智能匹配: 'znpp',
  跟进: 'znjl4',
  提醒: 'znjl7',
  图片: 'znjl16',
  户型图: 'znjl17',
  视频: 'znjl18',
  跟进任务: 'znjl9',
  动态: 'znjl19',
  日程: 'znjl3',
  智能任务: 'znjl8',
  申请: 'znjl20',
  付款: 'znjl10',
  收款: 'znjl11',
  约看: 'znjl12',
  带看: 'znjl13',
  面访: 'znjl14',
  流程: 'znjl21',
}

/** The ways from a record to what belongs to it. Contracts have only two, projects have "分享" behind others. */
function menuOf(company: Company, record: FormRecord, origin: string) {
  // Both are lists of form ids: `matched` fills the entry 智能匹配, `linked` adds entries at the end.
  const { linked, matched } = formOf(company, record)
  // The result follows the order of company.forms, not that of the ids, and an id without a form
  // is dropped.
  const forms = (ids: string[]) => company.forms.filter(({ id }) => ids.includes(id))
  const icon = (name: string) => `${origin}/fvxcxtp/common/${name}.png`
  const joined = (list: string[]) => list.join(',')
  const place = company.forms.findIndex(({ id }) => id === record.bdid)
  // The menu depends on the place of the record's form in company.forms: the first gets every
  // entry, the second and third a short list, and all others the last text. Rearranging the forms
  // would therefore exchange the menus.
  const titles = [everyEntry, '跟进 图片 分享 动态', '跟进 提醒'][place] ?? '跟进 动态'

  // 智能匹配 makes no sense without forms to match, so it is left out when `matched` is empty.
  const offered = titles.split(' ').filter(title => title !== '智能匹配' || matched.length)
  const fixed = offered.map(title => {
    const entry = { txtitle: title, txvalue: icon(icons[title] ?? 'znjl5'), txcount: 0, txtitle2: '', id: '' }
    if (title !== '智能匹配') return entry
    // Five texts joined by commas in which the same place means the same form. Two forms give two
    // ids, two names and the same icon twice, so all five must come from this one list.
    const choice = forms(matched)
    return {
      ...entry,
      bdid: joined(choice.map(one => one.id)),
      bdmc: joined(choice.map(one => one.mkmc)),
      tp: joined(choice.map(() => icon('znjlwhite'))),
      txtitle2: joined(choice.map(one => one.blz5)),
      txtitle3: joined(choice.map(one => one.mkmc)),
    }
  })
  const ofForms = forms(linked).map(({ id, mkmc, blz5 }) => ({
    txtitle: mkmc,
    txvalue: icon('znjlwhite'),
    txcount: 1,
    txtitle2: blz5,
    txtitle3: mkmc.slice(0, 4),
    id,
  }))
  // Only records of the first form get the entries of linked forms, always behind the fixed ones.
  return [...fixed, ...(place === 0 ? ofForms : [])]
}

/**
 * Takes the content out of a finished reply, so that the page can embed what other operations
 * would answer on their own.
 */
const inner = ({ returnModel }: Reply) => returnModel

function picturesReply(company: Company, bdlb: string, bdbh: string): Reply {
  // At most six pictures go out; a record without pictures gets the empty reply, not an empty
  // list.
  const rows = picturesOf(company, bdlb, bdbh)
    .slice(0, 6)
    .map(({ tplj }) => ({ tplj }))
  return rows.length ? ok(rows) : none()
}

/** A refused record is shown only to its owner and to those who review. */
const maySeeRecord = (company: Company, user: Employee, { shzt, djrbh }: FormRecord, mkmc: string) =>
  shzt !== '2' || djrbh === user.id || may(company, user, mkmc, '审核')

/**
 * Is there an open demand on this user for this record and this kind of action? Demands are
 * matched by all four fields, so one for calls does not hold up the confidential fields.
 */
const demanded = (company: Company, user: Employee, bdbh: string, action: string) =>
  company.actionDemands.some(
    one => one.ygid === user.id && one.bdlb === '14' && one.bdbh === bdbh && one.strBmcklx === action,
  )

export const recordDetail: Subject = {
  operations: operations({
    GetZnjlXqListByIdFv_V1: {
      needs: ['lj', 'strToken', 'strJlid', 'strBdid', 'strDbid'],
      answer({ company, user, fields: { strJlid }, service }) {
        const record = company.records.find(one => one.id === strJlid)
        if (!record) return refused('0001', '该记录已被删除！')
        // mkmc is also the name under which the rights to such records are checked, so it is
        // needed before the first of them. The record's form must exist.
        const { mkmc } = company.forms.find(one => one.id === record.bdid)!
        if (!maySeeRecord(company, user, record, mkmc))
          return refused('1001', '该记录未通过审核，您没有查看权限')

        // The same yes or no goes out in two forms, 1 or 0 for some fields and "True" or "False"
        // for others.
        const flag = (allowed: boolean) => (allowed ? 1 : 0)
        const text = (allowed: boolean) => (allowed ? 'True' : 'False')
        const object = { strBdlb: '14', strBdbh: strJlid }
        // Later spreads win over earlier keys of the same name, so a new field in one of the
        // helpers can replace one above it. Sign-ins are limited to the first two by the page
        // size.
        return ok({
          znjlzdxx: { value: detailFields(company, record), message: `${mkmc} ${record.title}` },
          wzxqyxs: '2',
          bxgqx: text(mayEdit(company, user, record)),
          bbfxgqx: text(mayEdit(company, user, record, '部分修改')),
          fjmenuqx: flag(may(company, user, mkmc, '查看', record.djrbh)),
          gzqmenuqx: flag(may(company, user, '工作圈', '查看', record.djrbh)),
          qdmenuqx: flag(may(company, user, '签到管理', '查看')),
          bmcksxqx: flag(mayReveal(company, user, record)),
          ysbhqx: flag(may(company, user, mkmc, '隐号拨打', record.djrbh)),
          ...marksOf(company, user, record),
          yhbdxx: callSettings(company, user),
          znjlqdxx: inner(signInsOf(company, user, { ...object, PageNo: '1', PageSize: '2' })),
          znjlgllb: menuOf(company, record, service.origin),
          znjltpxx: inner(picturesReply(company, '14', strJlid)),
          ...mediaSections(company, '14', strJlid),
          ...peopleOf(company, record),
          ...linkedTo(company, record),
        })
      },
    },

    GetZnjlTpxxByIdFv_V2: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid', 'PageNo'],
      answer: ({ company, fields }) => picturesReply(company, fields.strBdlb, fields.strBdbh),
    },

    /** Whether the confidential fields may be shown; "True" when a follow-up must be written first. */
    ZnjlCkbmFv: {
      needs: ['lj', 'strToken', 'strJlid', 'strBdid'],
      expired: '登录信息已失效！',
      answer({ company, user, fields: { strJlid } }) {
        // Answers with a bare text where the other operations return a reply object. "4" is the
        // demand for confidential fields; the call below asks for "3".
        if (!company.records.some(one => one.id === strJlid)) return '该记录已被删除！'
        return demanded(company, user, strJlid, '4') ? 'True' : 'False'
      },
    },

    /** The same before a call through the switchboard. */
    GetBdysbhQzgjFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdid', 'strBdlb'],
      answer: ({ company, user, fields }) =>
        demanded(company, user, fields.strBdbh, '3') ? refused('0001', '请先填写跟进') : ok(),
    },
  }),
}
