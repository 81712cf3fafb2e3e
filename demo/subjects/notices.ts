/*
 * Fills a demo company with notices and answers the requests that list them, fetch a body and
 * handle the pop-up on the home page. The list request filters and sorts `company.notices` and
 * adds the author's details to each row. The pop-up works in two steps over shared state: one
 * request finds a notice whose `readBy` lacks the user, the other puts the user there, after which
 * that notice no longer pops up for them.
 */
import type { Subject } from '../company.ts'
import { isBetween, past } from '../dates.ts'
import { ok, operations, page } from '../operations.ts'
import { fileHost, mailOf } from './mail.ts'
import { isWithin, personOf } from './staff.ts'
import { picture } from './uploads.ts'

interface Notice {
  id: string
  /** Title and body (HTML). */
  bt: string
  nr: string
  /** Times of registration and of the last change. */
  djsj: string
  xgsj: string
  /** The author's employee id. */
  djrbh: string
  /** Kind and category, from the lists "新闻公告类别" and "公告分类". */
  lb: string
  /**
   * Seeded as "重要" or "普通".
   */
  fl: string
  /** "1" = pinned to the top. */
  sfzd: string
  /** The notice pops up on the home page, but not for these employees (ids). */
  popUp?: { readBy: string[] }
}

declare module '../company.ts' {
  interface Company {
    notices: Notice[]
  }
}

/**
 * The order matters: the seed derives date, author, category, pin and pop-up from an entry's
 * position. A text put in front becomes the newest, pinned one that pops up.
 */
const textsFor = (best: string): [title: string, kind: string, body: string][] => [
  [
    '关于假期值班安排的通知',
    '公司公告',
    `<p>各门店：</p><p>假期共<b>三天</b>，门店安排轮流值班，值班表请在周四前交到人事行政部。</p>
     <p><img src="${picture('office')}" alt="办公室"></p>
     <p>详情见<a href="/uploads/files/holiday.txt">值班要求</a>。</p>`,
  ],
  [
    '恭喜翠苑店拿下本月第十单！',
    '业绩喜报',
    '<p>翠苑店全体同事齐心协力，提前完成月度目标。<span style="color:#e64340">再接再厉！</span></p>',
  ],
  [
    '公积金贷款额度调整解读',
    '行业新闻',
    '<p>首套家庭最高额度上调，&nbsp;多子女家庭可再上浮 20%。</p><ul><li>适用于本月起受理的申请</li></ul>',
  ],
  ['新人带看礼仪培训报名', '培训通知', '<p>本周五 14:00，三楼会议室。请新同事都来参加。</p>'],
  [`本周优秀员工：${best}`, '业绩喜报', '<p>三天内完成两单，客户评价五星。</p>'],
  ['消防演练通知', '公司公告', '<p>周三 16:00，各门店请留一人值守。</p>'],
  ['二手房交易税费速查表', '行业新闻', '<p>满五唯一、满二和不满二的税费对照，供带看时参考。</p>'],
  ['新系统操作视频上线', '培训通知', '<p>每段三分钟，在知识库里观看。</p>'],
  ['下午上班时间调整', '公司公告', '<p>自下周一起，下午改为 13:30 上班。</p>'],
  ['下月业绩目标发布', '公司公告', '<p>各门店目标见店长邮件。</p>'],
  ['合同用印流程更新', '公司公告', '<p>从下周起，用印申请统一在手机上提交，<i>纸质单据不再受理</i>。</p>'],
  ['滨江大区新店即将开业', '公司公告', '<p>江南店搬到新址，欢迎大家来坐坐。</p>'],
]

export const notices: Subject = {
  tables: {
    notices(company) {
      // The sixth employee may be missing; the fourth notice then goes to the manager like the
      // others at odd indexes.
      const [sales, manager, director, , , plain] = company.employees
      // Each notice is four days older than the one before, and the hour cycles through 9, 8 and
      // 7: index 2 gives eight days ago at 07:30. Its change follows on the same day at 17:45.
      return textsFor(sales!.ygxm).map(([bt, lb, nr], i) => ({
        id: company.newId(),
        bt,
        nr,
        lb,
        djsj: past(-i * 4, `0${9 - (i % 3)}:30`),
        xgsj: past(-i * 4, '17:45'),
        // One author has no photo.
        djrbh: (i === 3 && plain ? plain : i % 2 ? manager! : director!).id,
        fl: i % 3 ? '普通' : '重要',
        sfzd: i === 0 ? '1' : '0',
        // The saleswoman has seen it, so that the first screen of most tries is free.
        popUp: i === 0 ? { readBy: [sales!.id] } : undefined,
      }))
    },
  },

  operations: operations({
    /** `rqlx` "1" by registration, "2" by change; `gjzlx` "bt" searches titles, "nr" bodies. */
    GetGgtzListFv: {
      needs: [
        'lj',
        'token',
        'lb',
        'fl',
        'gjzlx',
        'gjz',
        'rqlx',
        'kssj',
        'jssj',
        'bmbh',
        'PageNo',
        'PageSize',
      ],
      answer({ company, fields }) {
        const { lb, fl, gjz, rqlx, kssj, jssj, bmbh } = fields
        // An empty filter lets everything through; an empty `gjz` does so because each string
        // includes ''. The department asked for is compared with the author's, as a notice has
        // none itself. Pinned notices come first, then the latest registration. `filter` has made
        // a new array by then, so sorting leaves the company's own order alone.
        const rows = company.notices
          .filter(one => (!lb || one.lb === lb) && (!fl || one.fl === fl))
          .filter(one => (fields.gjzlx === 'nr' ? one.nr : one.bt).includes(gjz))
          .filter(one => !rqlx || isBetween(rqlx === '2' ? one.xgsj : one.djsj, kssj, jssj))
          .filter(one => !bmbh || isWithin(company, personOf(company, one.djrbh).bmbh, bmbh))
          .sort((a, b) => b.sfzd.localeCompare(a.sfzd) || b.djsj.localeCompare(a.djsj))
        return page(rows, fields, one => {
          const { ygxm, bmmc, zstp } = personOf(company, one.djrbh)
          // Blanks out `popUp` so that the row doesn't carry the ids of those who have read it.
          return { ...one, popUp: undefined, djygxm: ygxm, djbmmc: bmmc, djygtp: zstp }
        })
      },
    },

    /** The body of a notice ("ggtz") or a mail ("qyxx"). */
    GetGgtzXqNrFv: {
      needs: ['lj', 'token', 'strLx', 'strId'],
      answer({ company, user, fields, service }) {
        const { strLx, strId } = fields
        // Any `strLx` but "qyxx" means a notice. Mails are looked up with the user, notices by id
        // alone.
        const found =
          strLx === 'qyxx' ? mailOf(company, user, strId) : company.notices.find(one => one.id === strId)
        // Points file addresses in the body at this service's own `/filehost`. An unknown id gives
        // an empty body, not a refusal.
        return (found?.nr ?? '').replaceAll(fileHost, `${service.origin}/filehost`)
      },
    },

    GetXwggXqNr: {
      needs: ['lj', 'token', 'strLx', 'strId'],
      answer: ({ company, fields }) => company.notices.find(one => one.id === fields.strId)?.nr ?? '',
    },

    GetXwtkFv: {
      needs: ['lj', 'token'],
      expired: '登陆失效',
      answer({ company, user }) {
        // Takes the first unread one in the list's order, so several pop-ups would appear one
        // after another as each is marked read.
        const news = company.notices.find(one => one.popUp && !one.popUp.readBy.includes(user.id))
        if (!news) return ''
        const { ygxm, bmmc } = personOf(company, news.djrbh)
        // The answer is plain text without field names, so the order of the parts and the
        // separator are its format. With nothing to show it is an empty string.
        return [news.id, bmmc, ygxm, company.gsmc, news.bt, news.lb, news.djsj, news.nr].join('@@@@&&&&@@@@')
      },
    },

    UpdateXwtkFv: {
      needs: ['lj', 'token', 'xwid'],
      answer({ company, user, fields }) {
        // An unknown id or a notice without a pop-up changes nothing and is still answered with
        // `ok`. A repeated call adds the id again, which makes no difference to the `includes`
        // test.
        company.notices.find(one => one.id === fields.xwid)?.popUp?.readBy.push(user.id)
        return ok()
      },
    },
  }),
}
