/*
 * Fills a demo company with its own forms and with the home page tiles of three employees, and
 * answers the requests that list, add and remove those tiles. The fixed table of modules and the
 * company's forms together make up the full menu, while a user's home page is the part of
 * `company.tiles` that carries the user's id. Both lists pass each name through `menuRow`, which
 * settles whether it is drawn as a form or a module. Adding and removing change `company.tiles` in
 * place, so the next listing shows the result.
 */
import type { Company, Subject } from '../company.ts'
import { ok, operations, refused } from '../operations.ts'

/** A company-defined form; its records are the smart records. */
interface Form {
  id: string
  /**
   * The name is also the key by which `menuRow` recognises a form.
   */
  mkmc: string
  /** The menu group that lists it. */
  yjmkmc: string
  /** The short text drawn on its picture. */
  blz5: string
  /** "False" = the menus show it. */
  sfxs: string
}

/** A module or form that an employee has put on the home page. */
interface Tile {
  id: string
  bmbh: string
  /**
   * The employee's id. Tiles of all employees share one list, so each operation on tiles must
   * filter by it.
   */
  ygbh: string
  yjmkmc: string
  mkmc: string
  /** The target of a form's tile, as the client saved it; empty for a module. */
  blz4: string
}

declare module '../company.ts' {
  interface Company {
    forms: Form[]
    tiles: Tile[]
  }
}

/** The modules by menu group. */
const modules: Record<string, string> = {
  客户: '客户 跟进 提醒 通话 跟进任务 约看 带看 面访',
  产品: '营销海报 我的微站 我的名片',
  房产: '附近成交',
  业务: '智能任务 流程',
  托管: '需求留言',
  资产: '知识库',
  OA: '新闻 邮箱 日程计划 外出 考勤 请假 工作圈 工作总结 通讯录 签到 我的申请 Ai笔记',
  财务: '成交 收款 付款',
  统计: '使用统计 我的量化 考试记录',
  设置: '上下班时间 排班管理 考试题库 考试试卷',
  流量: '企业名录 附近老板',
}

const tilePicture = (origin: string, name: string) =>
  `${origin}/fvxcxtp/appxtmktp/${encodeURIComponent(name)}.png`

/** A module or form as both menus list it. */
function menuRow(company: Company, origin: string, mkmc: string) {
  // Forms are searched first, so a form named like a module would be listed as the form. A name
  // found in neither place still gets a module's row.
  const form = company.forms.find(one => one.mkmc === mkmc)
  return form
    ? { lx: '2', sfxs: form.sfxs, mktb: tilePicture(origin, 'form'), blz1: '0', blz5: form.blz5 }
    : {
        lx: '1',
        sfxs: 'False',
        mktb: tilePicture(origin, mkmc),
        // The second company's opens with all tasks, not with the user's own of today.
        blz1: mkmc === '智能任务' && company.dbid === '10858' ? '0' : '',
        blz5: '',
      }
}

export const menu: Subject = {
  tables: {
    // A form with `sfxs` "True" stays in the full menu's answer; the flag goes out with the row
    // instead of filtering it.
    forms: company =>
      company.dbid === '10021'
        ? [
            { id: '31', mkmc: '房源', yjmkmc: '房产', blz5: '房源', sfxs: 'False' },
            { id: '32', mkmc: '新房项目', yjmkmc: '房产', blz5: '新房', sfxs: 'False' },
            { id: '33', mkmc: '托管合同', yjmkmc: '托管', blz5: '托管', sfxs: 'False' },
            { id: '34', mkmc: '车位(停用)', yjmkmc: '资产', blz5: '车位', sfxs: 'True' },
            { id: '35', mkmc: '钥匙登记', yjmkmc: '房产', blz5: '钥匙', sfxs: 'False' },
          ]
        : [{ id: '531', mkmc: '二手房', yjmkmc: '房产', blz5: '二手', sfxs: 'False' }],

    // Needs `company.forms` and `company.employees` filled beforehand: it takes the first form and
    // the first three employees. Each of them gets the same eleven tiles.
    tiles(company) {
      const [sales, manager, director] = company.employees
      const form = company.forms[0]!
      // The form's name is split along with the others, so it must not contain a blank.
      const names = `客户 跟进 提醒 ${form.mkmc} 约看 带看 日程计划 工作圈 签到 智能任务 通话`.split(' ')
      return [sales!, manager!, director!].flatMap(({ id, bmbh }) =>
        names.map(mkmc => {
          // Whole names are compared, so 跟进 doesn't match 跟进任务. A name in no group must be the
          // form: for company 10021, 房源 falls back to the group 房产 and gets a target ending in
          // `bdid=31`, while modules get an empty one.
          const group = Object.entries(modules).find(([, names]) => names.split(' ').includes(mkmc))?.[0]
          return {
            id: company.newId(),
            bmbh,
            ygbh: id,
            mkmc,
            yjmkmc: group ?? form.yjmkmc,
            blz4: group ? '' : `/packageC/pages/Znbd/ZnjlList/ZnjlList?mkmc=${mkmc}&bdid=${form.id}`,
          }
        }),
      )
    },
  },

  operations: operations({
    GetAppMkpzByYgbhXcXFv_V1: {
      needs: ['lj', 'strToken', 'strLy'],
      answer({ company, user, service }) {
        // `pxbh` is the position among the user's own tiles, from 1, so it closes up after a
        // removal. `menuRow` is spread last but has no `blz4`, which keeps the saved target.
        const rows = company.tiles
          .filter(tile => tile.ygbh === user.id)
          .map((tile, i) => ({
            ...tile,
            mkbt: tile.mkmc,
            pxbh: String(i + 1),
            blz2: '',
            blz3: '',
            blz6: '',
            ...menuRow(company, service.origin, tile.mkmc),
          }))
        return ok(rows, { count: rows.length })
      },
    },

    GetAppMkpzXcXFv_V2: {
      needs: ['lj', 'strToken', 'IsShwzh'],
      answer({ company, service }) {
        const entries = Object.entries(modules).flatMap(([yjmkmc, names]) =>
          names.split(' ').map(mkmc => ({ id: '', yjmkmc, mkmc })),
        )
        // Modules are numbered through all groups: the eight of 客户 get 1 to 8, and 营销海报 gets 9. A
        // new module in the middle shifts the later ids. Forms keep their own.
        const rows = [
          ...entries.map((entry, i) => ({ ...entry, id: String(i + 1) })),
          ...company.forms.map(({ id, yjmkmc, mkmc }) => ({ id, yjmkmc, mkmc })),
        ].map(row => ({ ...row, ...menuRow(company, service.origin, row.mkmc), blz2: '', blz4: '' }))
        return ok(rows, { count: rows.length })
      },
    },

    /** `strLx` 1 adds a module or form, 2 removes the tile `ID`. */
    AddOrDelXtmkpzFv: {
      needs: ['lj', 'strToken', 'strLx', 'strYjmkmc', 'strMkmc', 'ID', 'strBlz4'],
      answer({ company, user, fields }) {
        // Removal searches this list too, so the id of another employee's tile is refused like an
        // unknown one.
        const mine = company.tiles.filter(tile => tile.ygbh === user.id)
        if (fields.strLx === '2') {
          const tile = mine.find(one => one.id === fields.ID)
          if (!tile) return refused('0001', '没有这个应用')
          company.tiles.splice(company.tiles.indexOf(tile), 1)
          return ok()
        }
        const { strYjmkmc: yjmkmc, strMkmc: mkmc, strBlz4: blz4 } = fields
        // Only the same name in the same group counts as a duplicate.
        if (mine.some(tile => tile.mkmc === mkmc && tile.yjmkmc === yjmkmc))
          return refused('0001', '该应用已经添加')
        company.tiles.push({ id: company.newId(), bmbh: user.bmbh, ygbh: user.id, yjmkmc, mkmc, blz4 })
        return ok()
      },
    },

    GetMenuMessageFv: {
      needs: ['lj', 'strToken'],
      answer({ company, user }) {
        const names = ['qyxxvalue', 'kytxvalue', 'rcjhvalue', 'wlvalue', 'gzqvalue']
        // A counter that the company doesn't have is reported as 0, so all five names are present
        // in the answer.
        const counted = names.map(name => [name, { txcount: company.counters[name]?.(company, user) ?? 0 }])
        return ok('', Object.fromEntries(counted))
      },
    },
  }),
}
