/*
 * Describes lists for the pages under a customer, a record or an entry of the enterprise
 * directory. Each exported function takes the page's query and hands `subList` the request for one
 * page of rows, the step that turns a sent row into a shown one, and, where the list allows it,
 * adding and the actions on a row. Actions get the prepared row, so whatever their rights and
 * requests read must survive `prepareRow`. Reminders take their actions from `reminderActions`,
 * and pages adjust them through `Differences`.
 */
import { type Call, callRow } from '@/designs/calls/calls'
import type { RowAction } from '@/designs/list/rowActions'
import { type SubList, subList } from '@/designs/list/subList'
import { customerRight, moduleRight, recordRight } from '@/designs/page/rightCheck'
import { openPage, type Query } from '@/framework/pages'
import { hostedFile, movedPicture, picture } from '@/service/addresses'
import { serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import {
  AddOrUpdateQymcGjxxFv,
  deleteFollowUp,
  type FollowUpRow,
  followUpRow,
  GetGjxxByKyidFv,
  GetZnjlGjxxByIdFv_V1,
  ZdGjxxFv,
} from './followUps'
import {
  GetTxxxByKyidFv,
  GetZnjlTxxxByIdFv,
  reminderActions,
  reminderRow,
  type ReminderWays,
} from './reminders'

/*
 * What belongs to one customer or one record, for the pages that list it. `query` is what the page was opened with;
 * `currentTab` says under which of its tabs the list stands, so that the forms lead back there.
 */

/** Puts a follow-up before the others, or back among them. */
const pinning = (strBdlb: string, strBdbh: string) =>
  (
    [
      ['置顶', '1', '确认将当前跟进排到第一位吗？', 'icon_zhiding'],
      ['取消置顶', '0', '确认取消该跟进的置顶吗？', 'icon_zhiding1'],
    ] as const
  ).map(([label, strZd, ask, icon]): RowAction<FollowUpRow> => ({
    label,
    icon,
    ask,
    colour: 'var(--orange)',
    // Exactly one of the two shows on a row: "置顶" has `strZd` "1", so it needs `pinned` false,
    // while "取消置顶" has "0" and needs it true.
    visible: ({ pinned }) => pinned === (strZd === '0'),
    // The object comes from the page's query, only the follow-up's id from the row.
    request: ({ id }) => ZdGjxxFv(strBdlb, strBdbh, id, strZd),
    done: [`${label}成功!`],
    failed: { '0001': `${label}失败!` },
  }))

export const customerFollowUps = ({ strBdlb = '', strBdbh = '', kybh }: Query, currentTab: string) =>
  subList({
    noRight: false,
    load: (_, pageNo) => GetGjxxByKyidFv(strBdbh, pageNo),
    prepareRow: one => followUpRow(one, { photo: picture(one.ygtp), way: Infinity, calls: true }),
    add: {
      // There is no row yet when adding, so the right is asked for the page's customer; the
      // actions below ask for the customer named in their row.
      right: () => customerRight('新增跟进', strBdbh),
      open: () =>
        openPage('/packageB/pages/Khxx/KhgjAdd/KhgjAdd', { strBdlb, strBdbh, khbh: kybh, currentTab }),
    },
    actions: [
      {
        label: '编辑',
        icon: 'yellowedit2',
        atHead: true,
        right: ({ bdbh }) => customerRight('修改跟进', bdbh),
        // The form gets category and number from the row too, so it edits under the same customer
        // whose right was checked.
        open: ({ id, bdlb, bdbh }) =>
          openPage('/packageB/pages/Khxx/KhgjUpdate/KhgjUpdate', {
            strid: id,
            strBdlb: bdlb,
            strBdbh: bdbh,
            currentTab,
          }),
      },
      {
        label: '删除',
        icon: 'gzq_sc',
        ask: ' 是否删除跟进信息?',
        right: ({ bdbh }) => customerRight('删除跟进', bdbh),
        request: deleteFollowUp,
        failed: { '0001': '跟进删除失败' },
        tellsBelow: 1,
      },
      ...pinning(strBdlb, strBdbh),
    ],
  })

const GetThjlByKyidFv = (strKyid: string, PageNo: number) =>
  serviceCall<Call[]>('GetThjlByKyidFv', {
    ...loginFields(),
    strKyid,
    PageNo,
    PageSize: 10,
  })

/**
 * Calls can only be looked at, hence neither `add` nor actions. When the service refuses them, the
 * list stays empty and says why.
 */
export const customerCalls = ({ strBdbh = '' }: Query) =>
  subList({
    noRight: { text: '用户没有查看权限', empties: true },
    load: (_, pageNo) => GetThjlByKyidFv(strBdbh, pageNo),
    prepareRow: call => callRow(call),
  })

export const recordFollowUps = ({ strBdlb = '', strBdbh = '' }: Query, currentTab: string) => {
  // Rights to a record's follow-up depend on who entered it, not on the record: department and
  // number come from the row, and go empty where the row lacks them.
  const right = (action: string, { djbmbh2, djrbh2 }: FollowUpRow) =>
    recordRight('跟进信息', action, { bmbh: djbmbh2 ?? '', ygbh: djrbh2 ?? '' })
  return subList({
    noRight: false,
    load: (_, pageNo) => GetZnjlGjxxByIdFv_V1(strBdlb, strBdbh, pageNo),
    prepareRow: one => followUpRow(one, { photo: hostedFile(one.ygtp), pictures: true }),
    add: {
      right: () => moduleRight('跟进信息', '新增', '该用户没有新增跟进权限'),
      open: () => openPage('/packageC/pages/Znbd/ZnjlGjxxAdd/ZnjlGjxxAdd', { strBdlb, strBdbh, currentTab }),
    },
    actions: [
      {
        label: '编辑',
        icon: 'yellowedit2',
        atHead: true,
        right: row => right('修改', row),
        // Unlike the customer's list, this passes on the object of the page's query, not the
        // row's.
        open: ({ id }) =>
          openPage('/packageC/pages/Znbd/ZnjlGjxxUpdate/ZnjlGjxxUpdate', {
            strid: id,
            strBdlb,
            strBdbh,
            currentTab,
          }),
      },
      {
        label: '删除',
        icon: 'gzq_sc',
        ask: ' 是否删除跟进信息?',
        right: row => right('删除', row),
        request: deleteFollowUp,
        done: ['跟进删除成功', 500],
        failed: { '0001': ['跟进删除失败', 500] },
        tellsBelow: 1,
      },
      ...pinning(strBdlb, strBdbh),
    ],
  })
}

/** Everyone may add to those of an entry of the enterprise directory, and change them. */
export const enterpriseFollowUps = ({ strBdlb = '', strBdbh = '' }: Query) =>
  subList({
    noRight: false,
    // The same request as for a record's follow-ups; the category in `strBdlb` tells them apart.
    load: (_, pageNo) => GetZnjlGjxxByIdFv_V1(strBdlb, strBdbh, pageNo),
    prepareRow: one => followUpRow(one, { photo: picture(one.ygtp) }),
    add: { open: () => openPage('/packageD/pages/Qrsz/QymlGjxxAdd/QymlGjxxAdd', { strBdlb, strBdbh }) },
    actions: [
      {
        label: '编辑',
        icon: 'yellowedit2',
        atHead: true,
        // This form expects the follow-up's id as `strGjid`, where the other edit forms get
        // `strid`.
        open: ({ id }) =>
          openPage('/packageD/pages/Qrsz/QymlGjxxUpdate/QymlGjxxUpdate', { strGjid: id, strBdlb, strBdbh }),
      },
      {
        label: '删除',
        icon: 'gzq_sc',
        ask: ' 是否删除跟进信息?',
        // Deleting is the one action here that asks for a right.
        right: () => moduleRight('企业名录', '删除跟进'),
        // The category is fixed here and doesn't follow the `strBdlb` that the page was opened
        // with.
        request: ({ id }) => AddOrUpdateQymcGjxxFv(3, { strGjid: id, strBdlb: '26' }),
        done: ['跟进删除成功', 500],
        failed: { '0001': ['跟进删除失败', 500] },
        tellsBelow: 1,
      },
    ],
  })

/** How a page differs from the others that list reminders. */
interface Differences extends Partial<ReminderWays> {
  /**
   * Left out by pages without tabs; the forms then get it as undefined.
   */
  currentTab?: string
  /**
   * Read by `customerReminders` alone, as is `user`; a record's list keeps its own setting.
   */
  noRight?: SubList['noRight']
  /** Whom refusals speak of. */
  user?: string
}

/**
 * `ways` is spread last, so a page can replace any of the settings given to `reminderActions`. A
 * replacement is whole: a page that passes its own `edit` must name `currentTab` in it again if
 * the form needs it.
 */
export const customerReminders = (
  { strBdlb = '', strBdbh = '', kybh }: Query,
  { currentTab, noRight = false, user = '该用户', ...ways }: Differences,
) => {
  // The action serves both as the right's name and in the refusal: "新增提醒" with the default user
  // gives "该用户没有新增提醒权限", with "用户" it gives "用户没有新增提醒权限".
  const right = (action: string, strKyid: string) =>
    customerRight(action, strKyid, `${user}没有${action}权限`)
  return subList({
    noRight,
    load: (_, pageNo) => GetTxxxByKyidFv(strBdbh, pageNo),
    prepareRow: one => reminderRow(one, picture(movedPicture(one.zstp))),
    add: {
      right: () => right('新增提醒', strBdbh),
      open: () =>
        openPage('/packageB/pages/Khxx/KhtxAdd/KhtxAdd', { strBdlb, strBdbh, khbh: kybh, currentTab }),
    },
    actions: reminderActions({
      // The short name from `reminderActions` is completed here, "修改" to "修改提醒". Handling is asked
      // about as well, unlike in a record's list.
      right: (action, { bdbh }) => right(`${action}提醒`, bdbh),
      edit: { currentTab },
      // The two zeros replace the empty texts that `ModifyTxxxFv` would otherwise send for the
      // repetition.
      deletion: ({ bdbh }) => ({ strBdlb, strBdbh: bdbh, strSfzqtx: 0, strJgsz: 0 }),
      tellsBelow: 1,
      ...ways,
    }),
  })
}

/** A record's reminders belong to the module of its form, and everyone may handle them. */
export const recordReminders = (
  { strBdlb = '', strBdbh = '', strBdmc = '' }: Query,
  { currentTab, ...ways }: Differences,
) =>
  subList({
    noRight: false,
    load: (_, pageNo) => GetZnjlTxxxByIdFv(strBdlb, strBdbh, pageNo),
    prepareRow: one => reminderRow(one, hostedFile(one.txygtp)),
    add: {
      // `strBdmc` names the module and appears in the refusal, so "房源" gives "该用户没有新增房源权限".
      right: () => moduleRight(strBdmc, '新增', `该用户没有新增${strBdmc}权限`),
      open: () => openPage('/packageB/pages/Khxx/KhtxAdd/KhtxAdd', { strBdlb, strBdbh, currentTab }),
    },
    actions: reminderActions({
      // Undefined means that no question is asked, which opens handling to everyone. Changing and
      // deleting go by whoever wrote the reminder.
      right: (action, { djbmbh2, djrbh2 }) =>
        action === '处理'
          ? undefined
          : recordRight(strBdmc, action, { bmbh: djbmbh2 ?? '', ygbh: djrbh2 ?? '' }),
      edit: { strBdlb, strBdbh, currentTab },
      // `strBdbh` isn't named, so `ModifyTxxxFv` sends it empty; the reminder is found by its id.
      deletion: () => ({ strBdlb, strSfzqtx: 0, strJgsz: 0 }),
      deletedFor: 500,
      tellsBelow: 1,
      ...ways,
    }),
  })
