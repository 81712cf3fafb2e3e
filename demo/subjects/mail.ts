/*
 * Runs the mailbox between a demo company's employees: seeded letters, a counter of unread mail,
 * and calls that list, open, mark as read and send. A mail is one row for one sender and one
 * recipient, so writing to several people makes several rows. Outbox and inbox are the same table,
 * filtered by fsrbh or jsrbh. Opening a mail leaves sfyd alone; UpdateQyxxSfydFv sets it, and the
 * counter falls with it.
 */
import type { Company, Subject } from '../company.ts'
import { at, isBetween, now, past } from '../dates.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { customerOf } from './customers.ts'
import { may } from './rights.ts'
import { type Employee, personOf } from './staff.ts'
import { picture } from './uploads.ts'

interface Mail {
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
  /** The first mail of the thread that a reply belongs to. */
  blz1?: string
  /** What it is about: "客源" a customer by id, or "房源" a listing. */
  xxbh?: string
  xxid?: string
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
  ['本月业绩目标确认', '<p>请确认各自的目标，有问题今天内找我。</p>'],
  ['客户投诉已处理', '<p>已与客户电话沟通，对方表示满意。谢谢配合！</p>'],
  ['公寓项目佣金调整', '<p>自下月起按成交总价的 1.8% 结算。</p>'],
]

/** What the others don't show: a thread, objects that mails are about, pictures and files, texts as they were typed. */
function particularMails(company: Company): Mail[] {
  const [sales, manager] = company.employees
  const to = { fsrbh: manager!.id, jsrbh: sales!.id, sfyd: '0' }
  const from = { fsrbh: sales!.id, jsrbh: manager!.id, sfyd: '1' }
  // The id is drawn before the mails are built, because both replies name it in blz1 while the
  // first mail of the thread is put together further down.
  const first = company.newId()
  const mails: Omit<Mail, 'id'>[] = [
    {
      ...from,
      bt: '回复[客户想再看一次房]',
      nr: '好的，\n我约明天下午三点。',
      fssj: at(-2, '09:20'),
      blz1: first,
    },
    {
      ...to,
      bt: '回复[回复[客户想再看一次房]]',
      nr: '三点可以，\n钥匙在店里。',
      fssj: at(-2, '09:41'),
      blz1: first,
    },
    {
      ...to,
      bt: '翠湖花园6幢1202户型图',
      nr: `<p>户型图如下：</p><p><img src="${picture('plan-1')}" alt="户型图"></p>
        <p>附件：<a href="/uploads/files/户型说明.pdf">户型说明</a>、<a href="${fileHost}/uploads/files/价目.xls">价目</a></p>`,
      fssj: at(-3, '08:15'),
      xxbh: '房源',
      xxid: company.records[0]!.id,
    },
    {
      ...to,
      bt: '请各位同事核对本月考勤并于周五前确认',
      nr: '<p>有出入的请找人事。</p>',
      fssj: at(-3, '08:10'),
    },
    {
      ...to,
      bt: '请各位同事核对本月考勤并于本周五前确认',
      nr: '<p>有出入的请找人事。</p>',
      fssj: at(-3, '08:05'),
    },
  ]
  return [
    {
      ...to,
      id: first,
      bt: '客户想再看一次房',
      nr: '<p>他对朝南的那套很满意，想带家人再看一次。</p>',
      fssj: at(-2, '09:05'),
      xxbh: '客源',
      xxid: company.customers[0]!.id,
    },
    ...mails.map(one => ({ id: company.newId(), ...one })),
  ]
}

/** Stands in the bodies for the address of the file host, which depends on where the demo company runs. */
export const fileHost = '{filehost}'

/**
 * Anything but 客源 is looked up among the records. A customer or record that isn't found gives
 * undefined rather than an error.
 */
const aboutOf = (company: Company, { xxbh, xxid = '' }: Mail) =>
  xxbh === '客源'
    ? customerOf(company, xxid)?.khmc
    : company.records.find(record => record.id === xxid)?.title

/** Whom a mail goes to: one employee, or everybody with one of the roles or positions. */
function recipients(company: Company, { strSjrlx, strJsYgbh }: Record<'strSjrlx' | 'strJsYgbh', string>) {
  // strSjrlx picks the property to compare (0 id, 1 js, 2 zw), and strJsYgbh holds the wanted
  // values, separated by commas. Filtering the employees instead of walking the values means that
  // a person named twice gets one mail. An index beyond 2 leaves key undefined, so nobody matches
  // and AddQyxxFv refuses.
  const names = strJsYgbh.split(',')
  const key = (['id', 'js', 'zw'] as const)[Number(strSjrlx)]!
  return company.employees.filter(one => one.zt === '在职' && names.includes(one[key]))
}

/** A mail is read by those between whom it went. */
export const mailOf = (company: Company, user: Employee, id: string) =>
  company.mails.find(one => one.id === id && [one.fsrbh, one.jsrbh].includes(user.id))

export const mail: Subject = {
  tables: {
    mails(company) {
      const [sales, manager, director, trainee] = company.employees
      const senders = [manager!, director!, trainee!, manager!, director!]
      const letterbox = Array.from({ length: 16 }, (_, i) => {
        const [bt, nr] = letters[i % letters.length]!
        const from = senders[i % senders.length]!
        // The mails with i = 3, 7, 11 and 15 are sent by the first employee; the others come in to
        // that person, so both boxes have something to show.
        const [fsrbh, jsrbh] = i % 4 === 3 ? [sales!.id, from.id] : [from.id, sales!.id]
        // The hour runs from 17 down to 9 and starts again, the minutes go from 10 to 55, so just
        // the hour needs padding: i = 8 gives 09:34. Two digits matter because the times are
        // sorted as text.
        const fssj = past(-i, `${String(17 - (i % 9)).padStart(2, '0')}:${10 + i * 3}`)
        return { id: company.newId(), bt, nr, fssj, fsrbh, jsrbh, sfyd: i % 3 ? '1' : '0' }
      })
      // particularMails reads the first customer and the first record, so those tables have to be
      // filled before this one.
      return [...letterbox, ...particularMails(company)]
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
        // filter makes a new array, so the sort below leaves the table in its own order. Sorting
        // is needed because AddQyxxFv appends new mails at the end, while the list shows the
        // latest first.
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

    GetQyxxxxByIDFv: {
      needs: ['lj', 'token', 'strId'],
      answer({ company, user, fields }) {
        // A mail between two other people is answered like one that doesn't exist.
        const found = mailOf(company, user, fields.strId)
        if (!found) return none()
        // The body nr isn't part of this answer, though the list rows carry it. The id goes out as
        // ID, in capitals.
        const { id, bt, fssj, fsrbh, jsrbh, blz1, xxbh, xxid } = found
        const from = personOf(company, fsrbh)
        const to = personOf(company, jsrbh)
        return ok([
          {
            ID: id,
            bt,
            fssj,
            fsbmbh: from.bmbh,
            fsbmmc: from.bmmc,
            fsrbh,
            fsrmc: from.ygxm,
            jsbmbh: to.bmbh,
            jsbmmc: to.bmmc,
            jsrbh,
            jsrmc: to.ygxm,
            blz1,
            xxbh,
            xxid,
            xxbh1: aboutOf(company, found),
          },
        ])
      },
    },

    UpdateQyxxSfydFv: {
      needs: ['lj', 'strToken', 'strYjid'],
      answer({ company, user, fields }) {
        const found = mailOf(company, user, fields.strYjid)
        // A missing mail is covered as well, since undefined doesn't equal the user's id. The
        // sender is refused too, so looking at one's own outbox can't clear the recipient's unread
        // mark.
        if (found?.jsrbh !== user.id) return refused('0001', '邮件不存在')
        found.sfyd = '1'
        return ok()
      },
    },

    /** `strSjrlx` 0 one employee, 1 roles, 2 positions. */
    AddQyxxFv: {
      needs: ['lj', 'strToken', 'strJsbmbh', 'strJsYgbh', 'strBt', 'strNr', 'sreBlz1', 'strSjrlx'],
      answer({ company, user, fields }) {
        if (!may(company, user, '企业信箱', '写信')) return refused('0001', '该用户没有写信权限')
        const people = recipients(company, fields)
        if (!people.length) return refused('0001', '没有找到收件人')
        const { strBt: bt, strNr: nr, sreBlz1: blz1 } = fields
        // Each recipient gets a row with its own id and sfyd '0', so one person's reading doesn't
        // mark the mail as read for the rest. The answer returns the id of the first row.
        const sent = people.map(({ id: jsrbh }) => ({
          id: company.newId(),
          bt,
          nr,
          fssj: now(),
          fsrbh: user.id,
          jsrbh,
          sfyd: '0',
          blz1,
        }))
        company.mails.push(...sent)
        return { returnModel: { code: '1000', message: '发送成功', value: sent[0]!.id } }
      },
    },
  }),
}
