/*
 * Decides who may do what. Each employee gets a copy of the rows of their role, and `may` looks
 * through them for a module, a right and, if given, the owner of the record. Other subjects call
 * `may` directly, while requests go through `check`, which first makes sure that the service has
 * such a right at all and finds the asker by id. Role settings are a separate, simpler table that
 * `roleSetting` reads.
 */
import type { Company, Subject } from '../company.ts'
import { Misuse, ok, operations, refused } from '../operations.ts'
import { type Employee, employeeOf, isWithin } from './staff.ts'

/** What an employee may do; the last row that fits decides. */
interface Right {
  ygid: string
  /** Module and right; "*" = every one. */
  mkmc: string
  qxmc: string
  /** On whose records: "全部", "本部门" (with the departments below), "本人", or "无". */
  fw: '全部' | '本部门' | '本人' | '无'
}

/** An additional right of a role, such as that to change the app's face. */
interface RoleSetting {
  /**
   * Compared with the role in the employee's own `js`.
   */
  js: string
  zdmc: string
  /** "0" = not granted. */
  value: string
}

declare module '../company.ts' {
  interface Company {
    rights: Right[]
    roleSettings: RoleSetting[]
  }
}

/** Every right that the service knows. Some pages ask with a trailing blank. */
const known: Record<string, string[]> = {
  客户管理: ['查看', '新增', '修改', '删除'],
  跟进信息: ['查看', '新增', '修改', '删除'],
  提醒信息: ['查看', '新增', '修改', '删除', '处理'],
  跟进任务: ['查看', '新增', '修改', '删除', '处理'],
  智能任务: ['查看', '新增', '修改', '删除', '处理', '点评'],
  带看管理: ['查看', '新增', '修改', '删除'],
  约看管理: ['查看', '新增', '修改', '删除'],
  面访管理: ['查看', '新增', '修改', '删除', '审核'],
  动态信息: ['查看', '新增', '修改', '删除'],
  签到管理: ['查看', '新增', '新增 '],
  外出管理: ['查看', '新增', '修改', '删除'],
  请假管理: ['查看', '新增', '修改', '删除', '审核'],
  班次时间: ['查看', '新增', '修改', '删除'],
  日程计划: ['查看', '新增', '修改', '删除'],
  // The plans of one customer.
  日程: ['查看', '新增', '修改', '删除'],
  工作总结: ['查看', '新增', '修改', '删除', '点评'],
  我的申请: ['查看', '新增', '修改', '删除'],
  企业信箱: ['查看', '写信'],
  Ai笔记: ['查看', '删除'],
  收款管理: ['查看', '审核'],
  付款管理: ['查看', '审核'],
  成交管理: ['查看', '审核'],
  流程进度: ['查看', '新增', '删除'],
  我的名片: ['修改', '删除'],
  需求留言: ['查看', '删除', '处理'],
  使用统计: ['查看', '删除'],
  企业名录: ['查看', '删除跟进'],
  考试题库: ['查看', '审核', '取消审核', '删除'],
  考试试卷: ['查看', '审核', '取消审核', '答题', '评分', '删除'],
  考试记录: ['查看', '删除'],
  我的量化: ['查看', '删除', '点评', '汇报'],
  通话信息: ['查看', '播放'],
}
/**
 * Holds for the modules of the company's own forms, which `known` doesn't list.
 */
const ofForms = ['查看', '新增', '新增 ', '修改', '删除']

/**
 * General rows must stand before special ones, since the last that fits wins. For a 置业顾问, 班次时间 is
 * closed by "*" and then opened for 查看; the other way round, 查看 would be refused too. An 实习生 has
 * no row for all rights, so 修改 of 客户管理 fits none and is refused.
 */
const byRole: Record<string, Omit<Right, 'ygid'>[]> = {
  总经理: [{ mkmc: '*', qxmc: '*', fw: '全部' }],
  销售总监: [
    { mkmc: '*', qxmc: '*', fw: '本部门' },
    { mkmc: '考试试卷', qxmc: '*', fw: '全部' },
  ],
  店长: [
    { mkmc: '*', qxmc: '*', fw: '本部门' },
    { mkmc: '考试试卷', qxmc: '答题', fw: '全部' },
    { mkmc: '使用统计', qxmc: '删除', fw: '无' },
  ],
  置业顾问: [
    { mkmc: '*', qxmc: '*', fw: '本人' },
    { mkmc: '*', qxmc: '审核', fw: '无' },
    { mkmc: '*', qxmc: '点评', fw: '无' },
    // Of the company's own records.
    { mkmc: '*', qxmc: '部分修改', fw: '全部' },
    { mkmc: '考试试卷', qxmc: '答题', fw: '全部' },
    { mkmc: '考试试卷', qxmc: '评分', fw: '无' },
    { mkmc: '使用统计', qxmc: '*', fw: '无' },
    { mkmc: '班次时间', qxmc: '*', fw: '无' },
    { mkmc: '班次时间', qxmc: '查看', fw: '全部' },
  ],
  职能: [
    { mkmc: '*', qxmc: '*', fw: '本人' },
    { mkmc: '通话信息', qxmc: '*', fw: '无' },
  ],
  实习生: [
    { mkmc: '*', qxmc: '查看', fw: '本人' },
    { mkmc: '跟进信息', qxmc: '新增', fw: '本人' },
    { mkmc: '签到管理', qxmc: '*', fw: '本人' },
    { mkmc: '企业信箱', qxmc: '*', fw: '无' },
    { mkmc: '使用统计', qxmc: '*', fw: '无' },
  ],
}

/** Whether an employee has a right: at all, or on a record that `owner` (an employee's id) answers for. */
export function may(company: Company, user: Employee, mkmc: string, qxmc: string, owner?: string): boolean {
  // Blanks are cut off on both sides, so "新增 " finds the same row as "新增".
  const right = company.rights.findLast(
    one =>
      one.ygid === user.id && ['*', mkmc].includes(one.mkmc) && ['*', qxmc.trim()].includes(one.qxmc.trim()),
  )
  if (!right || right.fw === '无') return false
  // Without an owner any scope but 无 is enough, as the question is then whether the right exists
  // at all.
  if (owner === undefined || right.fw === '全部' || owner === user.id) return true
  // An owner who isn't an employee has no department, so the scope 本部门 doesn't reach them.
  const department = employeeOf(company, owner)?.bmbh
  return right.fw === '本部门' && !!department && isWithin(company, department, user.bmbh)
}

function check(company: Company, asker: string, mkmc: string, qxmc: string, owner?: string): boolean {
  const rights = known[mkmc] ?? (company.forms.some(form => form.mkmc === mkmc) ? ofForms : undefined)
  // Compared with its blank, unlike in `may`: "新增 " is known for 签到管理 but throws for 客户管理. An
  // unknown asker, by contrast, just gets false.
  if (!rights?.includes(qxmc)) throw new Misuse(`The service knows no right "${qxmc}" of "${mkmc}"`)
  const employee = employeeOf(company, asker)
  return !!employee && may(company, employee, mkmc, qxmc, owner)
}

/**
 * Taken out of `operations` as a single operation so that it can be listed under two names below.
 */
const recordCheck = operations({
  CheckMkczqxFv: {
    needs: ['lj', 'strMkmc', 'strQxmc', 'strBmbh', 'strYgbh', 'strCurrent_bmbh', 'strCurrent_ygbh'],
    answer({ company, fields }) {
      // An id that fits no employee skips the test of the department but still reaches `may` as an
      // owner, where only the scope 全部 lets it pass.
      const owner = employeeOf(company, fields.strYgbh)
      if (owner && owner.bmbh !== fields.strBmbh)
        throw new Misuse(`${owner.ygxm} isn't in the department "${fields.strBmbh}"`)
      return check(company, fields.strCurrent_ygbh, fields.strMkmc, fields.strQxmc, fields.strYgbh)
        ? ok()
        : refused('1001', '没有权限')
    },
  },
}).CheckMkczqxFv!

/** The actions on a customer, and the module that each belongs to. */
const ofCustomers: Record<string, string> = { 跟进: '跟进信息', 提醒: '提醒信息', 任务: '跟进任务' }

export const rights: Subject = {
  tables: {
    // Keeps the order of the role's rows, which `findLast` depends on. A role without an entry in
    // `byRole` would throw here.
    rights: company =>
      company.employees.flatMap(({ id, js }) => byRole[js]!.map(right => ({ ygid: id, ...right }))),
    roleSettings: () => [{ js: '总经理', zdmc: 'jjrxcxpz', value: '1' }],
  },

  operations: {
    CheckMkczqxFv: recordCheck,
    CheckMkczqx: recordCheck,
    ...operations({
      GetPopedomSubMkqxFv: {
        needs: ['lj', 'strMkmc', 'strQxmc', 'strYgbh'],
        answer: ({ company, fields }) =>
          check(company, fields.strYgbh, fields.strMkmc, fields.strQxmc) ? 'True' : 'False',
      },

      /** `strMkmc` names an action on the customer, such as "新增跟进". */
      GetKyOpCanDoFv: {
        needs: ['lj', 'strMkmc', 'strKyid', 'strCurrent_bmbh', 'strCurrent_ygbh'],
        answer({ company, fields }) {
          // "新增跟进" splits into 新增 and 跟进, which stands for the module 跟进信息. A subject without an
          // entry in `ofCustomers` is itself the module.
          const [action, subject] = [fields.strMkmc.slice(0, 2), fields.strMkmc.slice(2)]
          if (!action) return 'True'
          const customer = company.customers.find(one => one.id === fields.strKyid)
          // The employee in `whrbh` counts as owner only while `gk` is "0"; for other or unknown
          // customers the right in general decides.
          const owner = customer?.gk === '0' ? customer.whrbh : undefined
          return check(company, fields.strCurrent_ygbh, ofCustomers[subject] ?? subject, action, owner)
            ? 'True'
            : 'False'
        },
      },

      GetCurrentJsFujiaFv: {
        needs: ['lj', 'strToken', 'strZdmc'],
        answer: ({ company, user, fields }) => ok(roleSetting(company, user, fields.strZdmc)),
      },
    }),
  },
}

/**
 * A setting that the role lacks reads as "0", the same as one not granted.
 */
export const roleSetting = (company: Company, user: Employee, zdmc: string) =>
  company.roleSettings.find(one => one.js === user.js && one.zdmc === zdmc)?.value ?? '0'
