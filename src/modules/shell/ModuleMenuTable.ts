import { staticFile } from '@/service/addresses'
import { given } from '@/utils/util'

/** A tile: a module or a form of the company's own, as the service lists it. */
export interface MenuRow {
  /** Number of the saved tile; in the catalogue, of the module or form. */
  id: string
  /** Group in which the catalogue shows it. */
  yjmkmc: string
  /** Name, shown under the picture. */
  mkmc: string
  /** Address of the picture. */
  mktb: string
  /** "1" a module of the app, "2" a form of the company's own. */
  lx?: string
  /** "False": the form is shown. */
  sfxs?: string
  /** For a form, 0 or empty: `blz5` is drawn on the picture. For "智能任务" it chooses the target. */
  blz1?: string
  /** The page that a tap opens. */
  blz2?: string
  /** The page of a saved form tile; empty for modules. */
  blz4?: string
  /** Short text on the picture of a form. */
  blz5?: string
}

/** The service names the modules of an employee; only the app knows their pages. */
export const ModuleMenuTable = new Map(
  Object.entries({
    客户: '/pages/Khxx/KhxxList/KhxxList?',
    跟进: '/packageB/pages/Khxx/KhgjList/KhgjList',
    提醒: '/packageB/pages/Khxx/KhtxList/KhtxList',
    通话: '/packageB/pages/Khxx/KhthList/KhthList',
    跟进任务: '/packageB/pages/Khxx/KhrwList/KhrwList',
    新闻: '/packageA/pages/Company/newlist/newlist',
    邮箱: '/packageA/pages/Company/YjList/YjList?',
    日程计划: '/packageA/pages/Company/RcjhList/RcjhList?currentTab=2',
    上下班时间: '/packageA/pages/AttendanceManagement/WorktTime/WorktTime?',
    排班管理: '/packageA/pages/AttendanceManagement/WorkforceManagement/WorkforceManagement?',
    外出: '/packageA/pages/AttendanceManagement/OutgoingManagement/OutgoingManagement?',
    考勤: '/packageA/pages/AttendanceManagement/Attendance/Attendance?',
    请假: '/packageA/pages/AttendanceManagement/LeaveList/LeaveList?',
    知识库: '/packageA/pages/Company/KnowledgeList/KnowledgeList?',
    工作圈: '/packageA/pages/Company/GzrzList/GzrzList?',
    工作总结: '/packageA/pages/Company/ZwzjList/ZwzjList?',
    通讯录: '/packageA/pages/Company/tellist/tellist?',
    签到: '/packageD/pages/Qdxx/Sign/Sign?',
    成交: '/packageD/pages/Cwxx/CjglList/CjglList?',
    收款: '/packageD/pages/Cwxx/SkglList/SkglList?',
    付款: '/packageD/pages/Cwxx/FkglList/FkglList?',
    我的申请: '/packageA/pages/Company/WdsqList/WdsqList?',
    智能任务: '/packageB/pages/Khxx/ZnrwList/ZnrwList?',
    约看: '/packageB/pages/Khxx/YkglList/YkglList?',
    带看: '/packageB/pages/Khxx/DkglList/DkglList?',
    面访: '/packageB/pages/Khxx/MfglList/MfglList?',
    我的量化: '/packageE/pages/Company/LhJlList/LhJlList?',
    流程: '/packageD/pages/Cwxx/LcjdList/LcjdList?',
    使用统计: '/packageD/pages/Qrsz/ZxsytjList/ZxsytjList?',
    企业名录: '/packageD/pages/Qrsz/QymlList/QymlList?',
    营销海报: '/packageD/pages/Qrsz/MyHbList/MyHbList?',
    附近成交: '/packageD/pages/Qrsz/FjCjList/FjCjList?',
    附近老板: '/packageD/pages/Qrsz/FjLbList/FjLbList?',
    我的名片: '/packageD/pages/Qrsz/Wdmp/Wdmp?',
    考试题库: '/packageF/pages/FangChan/KstkList/KstkList?',
    考试试卷: '/packageF/pages/FangChan/KssjList/KssjList?',
    考试记录: '/packageF/pages/FangChan/KsjlList/KsjlList?',
    需求留言: '/packageD/pages/Qrsz/Xqly/Xqly?',
    我的微站: '/packageD/pages/Qrsz/MyWz/MyWz?',
    Ai笔记: '/packageA/pages/Company/AibjList/AibjList?',
  }),
)

/** The page of a module. One that the app doesn't know keeps the page that the service sent, if any. */
export function menuTarget(row: MenuRow) {
  const target = ModuleMenuTable.get(row.mkmc) ?? row.blz2
  return row.mkmc === '智能任务' && row.blz1 !== '0' ? `${target}strCurZnrw=1` : target
}

/**
 * The record list of a form. The service keeps this path with the saved tile and other clients read it,
 * so only those characters of the name are encoded that would end or change it.
 */
const formTarget = ({ mkmc, id }: MenuRow) =>
  `/packageC/pages/Znbd/ZnjlList/ZnjlList?mkmc=${mkmc.replace(/[%&#+]/g, character => encodeURIComponent(character))}&bdid=${id}`

/** The tiles that the employee has saved, each with its page. */
export const savedTiles = (rows: MenuRow[]) =>
  rows
    .map(given)
    .filter(row => !row.blz4 || row.sfxs === 'False')
    .map(row => ({ ...row, blz2: row.blz4 || menuTarget(row) }))

/** The modules and forms that the employee can choose from, each with its page. */
export const catalogueTiles = (rows: MenuRow[]) =>
  rows
    .map(given)
    .filter(row => row.lx === '1' || (row.lx === '2' && row.sfxs === 'False'))
    .map(row => ({ ...row, blz2: row.lx === '1' ? menuTarget(row) : formTarget(row) }))

/** Ends the tiles of the home page. */
export const moreTile: MenuRow = {
  id: '0',
  yjmkmc: '业务管理',
  mkmc: '更多',
  mktb: staticFile('/fvxcxtp/index/more_menu.png'),
  blz2: '/pages/MoreMenu/MoreMenu?',
}

/** Stands in the catalogue for those who may change the look of the company's app. */
export const settingsTile: MenuRow = {
  id: '0',
  yjmkmc: '系统管理',
  mkmc: '配置',
  mktb: staticFile('/fvxcxtp/appxtmktp/system_menu.png'),
  blz2: '/pages/ModifySettings/ModifySettings?',
}
