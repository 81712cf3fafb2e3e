import type { Subject } from '../company.ts'
import { at, isBetween } from '../dates.ts'
import { operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { personOf } from './staff.ts'

export interface Mail {
  id: string
  /** Subject and body (HTML). */
  bt: string
  nr: string
  /** Time of sending. */
  fssj: string
  /** Sender and recipient (employee ids). */
  fsrbh: string
  jsrbh: string
  /** "1" = read. */
  sfyd: string
}

declare module '../company.ts' {
  interface Company {
    mails: Mail[]
  }
}

const letters: [subject: string, body: string][] = [
  ['本周六带看集合安排', '<p>周六上午 9:00 在<b>翠苑店</b>门口集合，请提前准备好钥匙和鞋套。</p>'],
  ['李先生的贷款材料还差一份流水', '<p>银行要求补近六个月的工资流水，麻烦提醒客户周三前送来。</p>'],
  ['新房项目培训资料', '<p>附上云栖里项目的户型和价目，<br>周五之前请看完。</p>'],
  ['钥匙登记提醒', '<p>翠湖花园 6 幢 1202 的钥匙今天要还回店里。</p>'],
  ['六月业绩目标确认', '<p>请确认各自的目标，有问题今天内找我。</p>'],
  ['客户投诉已处理', '<p>已与客户电话沟通，对方表示满意。谢谢配合！</p>'],
  ['公寓项目佣金调整', '<p>自下月起按成交总价的 1.8% 结算。</p>'],
]

export const mail: Subject = {
  tables: {
    mails(company) {
      const [sales, manager, director, trainee] = company.employees
      const senders = [manager!, director!, trainee!, manager!, director!]
      return Array.from({ length: 16 }, (_, i) => {
        const [bt, nr] = letters[i % letters.length]!
        const from = senders[i % senders.length]!
        const [fsrbh, jsrbh] = i % 4 === 3 ? [sales!.id, from.id] : [from.id, sales!.id]
        const fssj = at(-i, `${String(17 - (i % 9)).padStart(2, '0')}:${10 + i * 3}`)
        return { id: company.newId(), bt, nr, fssj, fsrbh, jsrbh, sfyd: i % 3 ? '1' : '0' }
      })
    },
  },

  counters: {
    qyxxvalue: (company, user) =>
      company.mails.filter(one => one.jsrbh === user.id && one.sfyd !== '1').length,
  },

  operations: operations({
    /** `lx` 1 the outbox, 2 the inbox; `yjzt` "0" unread, "1" read. */
    GetQyxxListFv: {
      needs: ['lj', 'token', 'lx', 'bmbh', 'ygbh', 'kssj', 'jssj', 'yjzt', 'gjz', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '企业信箱', '查看')) return refused('1001', '该用户没有查看权限')
        const mine = fields.lx === '1' ? 'fsrbh' : 'jsrbh'
        const rows = company.mails
          .filter(one => one[mine] === user.id && one.bt.includes(fields.gjz))
          .filter(one => !fields.yjzt || one.sfyd === fields.yjzt)
          .filter(one => isBetween(one.fssj, fields.kssj, fields.jssj))
          .sort((a, b) => b.fssj.localeCompare(a.fssj))
        return page(rows, fields, one => {
          const from = personOf(company, one.fsrbh)
          const to = personOf(company, one.jsrbh)
          return {
            ...one,
            fsygxm: from.ygxm,
            fsygtp: from.zstp,
            fsbmmc: from.bmmc,
            jsygxm: to.ygxm,
            jsygtp: to.zstp,
            jsbmmc: to.bmmc,
            jsbmbh: to.bmbh,
          }
        })
      },
    },
  }),
}
