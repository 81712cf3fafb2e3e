/*
 * Answers what the detail of a customer asks for and does: its data and rights, marks, changes of
 * holder and status, the access log and applications for a lock. The changes to a customer follow
 * one path: find it, refuse if it is missing, check the right and then write to the customer
 * itself. The detail sends rights beforehand as flags, yet the operations check again for
 * themselves when they are called. Three tables that start empty take the log entries, status
 * changes and applications.
 */
import type { Company, Subject } from '../company.ts'
import { now } from '../dates.ts'
import { none, ok, type Operation, operations, refused } from '../operations.ts'
import { accountOf } from './calls.ts'
import { type Customer, customerOf, customerRow, mayOnCustomer, maySee } from './customers.ts'
import { followUpRow, followUpsOf } from './followUps.ts'
import { may } from './rights.ts'
import { type Employee, employeeOf, personOf } from './staff.ts'

/** What somebody looked at or did, as the client reports it. */
type AccessLogEntry = Record<
  'zylx' | 'zyid' | 'czlx' | 'cznr' | 'czbm' | 'czr' | 'czbmbh' | 'czrbh' | 'sj',
  string
>

/**
 * One entry for each accepted change: yzt is the status before it, zt the one after, czrbh the
 * employee who made it.
 */
interface StatusChange {
  kyid: string
  yzt: string
  zt: string
  bgly: string
  czrbh: string
  sj: string
}

/** An application to lock an object for an employee until a day. */
interface SealRequest {
  /**
   * bdlb and bdbh name the object, fprbh the employee it is meant for and sqrbh the one who
   * applied.
   */
  bdlb: string
  bdbh: string
  dqrq: string
  fprbh: string
  fpyy: string
  sqrbh: string
}

declare module '../company.ts' {
  interface Company {
    accessLog: AccessLogEntry[]
    statusLog: StatusChange[]
    sealRequests: SealRequest[]
  }
}

/** What the asking employee may do on the customer, as the detail's flags. */
function rightFlags(company: Company, user: Employee, customer: Customer) {
  const flag = (mkmc: string, qxmc: string) =>
    mayOnCustomer(company, user, mkmc, qxmc, customer) ? '1' : '0'
  // Judged by one holder instead of the customer as a whole, so bgwhrqx and bgdjrqx can differ
  // when two people hold the roles. UpdateKyztByIDFv and handOver() make the same test; if one
  // changes, the other has to follow or the flags will disagree with the refusals.
  const own = (holder: string) => (may(company, user, '客户管理', '修改', holder) ? '1' : '0')
  const change = flag('客户管理', '修改')
  return {
    ckdhqx: change,
    xzdhqx: change,
    xgdhqx: change,
    yhbdqx: change,
    xgxxqx: change,
    bgztqx: own(customer.whrbh),
    bgwhrqx: own(customer.whrbh),
    bgdjrqx: own(customer.djrbh),
    bxzgjqx: flag('跟进信息', '新增'),
    kytxqx: flag('提醒信息', '新增'),
    szzdqx: change,
    sztjqx: flag('客户管理', '审核'),
    szsdqx: change,
  }
}

/** What an employee can do with the switchboard. */
export function callSettings(company: Company, user: Employee) {
  // There may be no account: yhbd_hw and zjhm_hw are then empty and sfsx_hw is "1". The `??` steps
  // in only for a missing value, so an empty sfsx_hw of an existing account stays empty.
  const account = accountOf(company, user)
  return {
    yhbd2: '1',
    yhbd_hw: account?.zjhm_hw ? '1' : '',
    ygdh_hw: user.ygdh,
    zjhm_hw: account?.zjhm_hw ?? '',
    sfsx_hw: account?.sfsx_hw ?? '1',
  }
}

/** The menu entries that the company adds: title, icon and, for records of a form, the word on the icon and its id. */
const menuEntries = (company: Company): [title: string, icon: string, word?: string, form?: string][] => [
  ['工作圈', 'znjl2'],
  ['图片', 'znjl16'],
  ['日程', 'znjl3'],
  ['智能任务', 'znjl8'],
  ['付款', 'znjl10'],
  ['收款', 'znjl11'],
  ['约看', 'znjl12'],
  ['带看', 'znjl13'],
  ['面访', 'znjl14'],
  [company.forms[0]!.mkmc, 'znjlwhite', company.forms[0]!.blz5, company.forms[0]!.id],
]

/**
 * The keys are the customer's own fields, which mark() writes to; the words go into its refusals.
 */
const markNames = { sfzd: '置顶', scxx: '收藏', sftj: '推荐', sfsd: '锁定' }

/** Sets or clears a mark of a customer. While a colleague has it locked only the favourite can change. */
const mark = (field: keyof typeof markNames) =>
  operations({
    operation: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'Czlx', 'strMacdz', 'strZjmc'],
      // The single entry is wrapped in operations() and taken out again, so that each call of
      // mark() gives one operation, which can be registered under a name of its own.
      answer({ company, user, fields }) {
        const customer = customerOf(company, fields.strBdbh)
        if (!customer) return refused('0001', '该编号对应的信息不存在')
        const locker = personOf(company, customer.sdrbh).ygxm
        // The lock is tested before the right, so a colleague who has the right still learns who
        // holds the lock. The holder passes and can unlock; scxx skips both tests.
        if (field !== 'scxx' && customer.sfsd === '1' && customer.sdrbh !== user.id)
          return refused('0002', `该客户已被${locker}锁定，不能${markNames[field]}`)
        if (field !== 'scxx' && !mayOnCustomer(company, user, '客户管理', '修改', customer))
          return refused('1001', `没有${markNames[field]}权限`)
        customer[field] = fields.Czlx
        // Holder and time go with the lock. The test above compares sdrbh, so a lock without it
        // would shut out its owner too. Any value but "1" clears both.
        if (field === 'sfsd')
          Object.assign(
            customer,
            fields.Czlx === '1' ? { sdrbh: user.id, sdsj: now() } : { sdrbh: '', sdsj: '' },
          )
        return ok()
      },
    },
  }).operation as Operation

/** Hands a customer to another employee, as maintainer or as registrant. */
const handOver = (role: 'whrbh' | 'djrbh') =>
  operations({
    operation: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'strBmbh', 'strYgbh', 'strMacdz', 'strZjmc'],
      answer({ company, user, fields }) {
        const customer = fields.strBdlb === '6' ? customerOf(company, fields.strBdbh) : undefined
        if (!customer) return refused('0002', '该编号对应的信息不存在')
        if (customer.zt === '已成交') return refused('0001', '已成交的客户不能变更')
        if (!employeeOf(company, fields.strYgbh)) return refused('0001', '没有这个员工')
        // The right depends on the present holder of this role, so it is checked before the new
        // one is written; the next change is judged by the new holder.
        if (!may(company, user, '客户管理', '修改', customer[role])) return refused('1001', '没有变更权限')
        customer[role] = fields.strYgbh
        return ok()
      },
    },
  }).operation as Operation

/**
 * The tables fill up through WriteZyrzFv, UpdateKyztByIDFv and SqfpByBdlbBdbhFv. The named
 * operations above the spread each come from their own call of mark() or handOver().
 */
export const customerDetail: Subject = {
  tables: { accessLog: () => [], statusLog: () => [], sealRequests: () => [] },

  operations: {
    ZdxxByBdlbBdbhFv: mark('sfzd'),
    ScxxByBdlbBdbhFv: mark('scxx'),
    TjxxByBdlbBdbhFv: mark('sftj'),
    SdxxByBdlbBdbhFv: mark('sfsd'),
    ModifyWhrByBdlbBdbhFv: handOver('whrbh'),
    ModifyDjrByBdlbBdbhFv: handOver('djrbh'),

    ...operations({
      GetKhxxListByIdFv: {
        enciphered: true,
        needs: ['lj', 'token', 'kyid', 'strDbid'],
        answer({ company, user, fields }) {
          const customer = customerOf(company, fields.kyid)
          // An unknown id gets the empty reply, an existing customer that the employee may not see
          // a refusal with 1001.
          if (!customer) return none()
          if (!maySee(company, user, customer)) return refused('1001', '没有查看权限')
          const contacts = company.contacts.filter(one => one.bdlb === '6' && one.bdbh === customer.id)
          // At most the first five go out, and `count` below is the number sent: with eight
          // follow-ups it is 5.
          const latest = followUpsOf(company, '6', customer.id).slice(0, 5)
          // Later entries win over fields of the same name in the customer's row. Without contacts
          // lxrxx is an empty object that has no `value`.
          return ok({
            ...customerRow(company, customer),
            ...rightFlags(company, user, customer),
            sfxsdh: '1',
            yhbdsz: '已成交,无效',
            yhbdxx: callSettings(company, user),
            lxrxx: contacts.length ? { value: contacts } : {},
            kygj: { count: latest.length, value: latest.map(one => followUpRow(company, one)) },
          })
        },
      },

      /** The reply is the list itself. */
      GetKhxxGllbByIdFv: {
        needs: ['lj', 'strToken'],
        // Returned as finished JSON text, with the list directly under returnModel and no code or
        // message beside it. An entry without a word, such as 图片, gets txcount 0 and an empty id.
        answer: ({ company, service }) =>
          JSON.stringify({
            returnModel: menuEntries(company).map(([txtitle, icon, txtitle2 = '', id = '']) => ({
              txtitle,
              txtitle2,
              txcount: txtitle2 ? 1 : 0,
              id,
              txvalue: `${service.origin}/fvxcxtp/common/${icon}.png`,
            })),
          }),
      },

      /** Whether the employee must write a follow-up first; a privacy call waits for the same one as any call. */
      GetDhYhQzgjFv: {
        needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'strGp', 'strBmcklx'],
        answer({ company, user, fields }) {
          // "4" is looked up as "3", so one demand stored under "3" holds back both; other values
          // are compared as sent.
          const action = fields.strBmcklx === '4' ? '3' : fields.strBmcklx
          const demanded = company.actionDemands.some(
            one => one.ygid === user.id && one.bdbh === fields.strBdbh && one.strBmcklx === action,
          )
          return demanded ? refused('0001', '请先填写跟进') : ok()
        },
      },

      WriteZyrzFv: {
        needs: [
          ...(['lj', 'zylx', 'zyid', 'czlx', 'cznr', 'czbm', 'czr', 'lyip', 'macdz', 'zjmc'] as const),
          ...(['ypxlh', 'czbmbh', 'czrbh'] as const),
        ],
        // Picks out what is kept: lyip, macdz, zjmc and ypxlh are listed in `needs` but not
        // stored. The time is set here and not taken from the request.
        answer({ company, fields: { zylx, zyid, czlx, cznr, czbm, czr, czbmbh, czrbh } }) {
          company.accessLog.push({ zylx, zyid, czlx, cznr, czbm, czr, czbmbh, czrbh, sj: now() })
          return ok()
        },
      },

      /** The text for the user stands in `value`, whatever the code. */
      UpdateKyztByIDFv: {
        needs: ['lj', 'strToken', 'strKyid', 'strZt', 'strBgly', 'strMacdz', 'strZjmc'],
        answer({ company, user, fields }) {
          // The text is passed twice, as the message and as `value`.
          const failed = (code: string, value: string) => refused(code, value, { value })
          const customer = customerOf(company, fields.strKyid)
          if (!customer) return failed('0002', '该客户不存在')
          if (!may(company, user, '客户管理', '修改', customer.whrbh))
            return failed('0001', '没有变更状态权限')
          if (!company.valueLists['客户状态']!.includes(fields.strZt)) return failed('0001', '没有这个状态')
          // Logged before the customer changes, because yzt reads the old status from it. Setting
          // the status that the customer already has is logged as well.
          company.statusLog.push({
            kyid: customer.id,
            yzt: customer.zt,
            zt: fields.strZt,
            bgly: fields.strBgly,
            czrbh: user.id,
            sj: now(),
          })
          // Once this is 已成交, handOver() refuses to change either holder.
          customer.zt = fields.strZt
          return ok('变更状态成功')
        },
      },

      SqfpByBdlbBdbhFv: {
        needs: [
          ...([
            'lj',
            'strToken',
            'strBdlb',
            'strBdbh',
            'strDqrq',
            'strFpbmbh',
            'strFprbh',
            'strFpyy',
          ] as const),
          ...(['strMacdz', 'strZjmc'] as const),
        ],
        answer({ company, user, fields }) {
          const { strBdlb: bdlb, strBdbh: bdbh, strDqrq: dqrq, strFprbh: fprbh, strFpyy: fpyy } = fields
          // The day must not be empty and the employee must exist. The application is only
          // recorded: the customer's sfsd and sdrbh stay as they are.
          if (!dqrq || !employeeOf(company, fprbh)) return refused('0001', '操作失败')
          company.sealRequests.push({ bdlb, bdbh, dqrq, fprbh, fpyy, sqrbh: user.id })
          return ok()
        },
      },
    }),
  },
}
