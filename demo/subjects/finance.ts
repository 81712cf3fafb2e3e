/*
 * Keeps deals, receipts and payments on the company, lists them by page with filters and sums, and
 * approves them or takes that back. The list operations check the right to view, narrow the rows
 * down and hand them to page, which shapes each shown row with dealRow, receiptRow or paymentRow.
 * The three longer lists share the filters in fits and add their own, while the two lists by
 * object match only the linked object. The operations that modify find one row and leave the
 * change to approve, the only function here that writes to a row after seeding.
 */
import type { Company, Subject } from '../company.ts'
import { at, isBetween, now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { ok, operations, refused, type Reply } from '../operations.ts'
import { objectOf } from './objects.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** What deals, receipts and payments have in common. */
interface Entry {
  id: string
  /** "1" = approved, by whom and when. */
  sfsh: string
  /**
   * Set and cleared together with shsj and sfsh by approve, so an entry that isn't approved has
   * both empty.
   */
  shrbh: string
  shsj: string
  djsj: string
  /** The paths of its attachments; an empty one never arrived. */
  files: string[]
}

interface Deal extends Entry {
  /** Type and number of the contract, its day, amount and remark, and what has been received. */
  htlx: string
  htbh: string
  cjrq: string
  htje: number
  bz: string
  fysk: number
  /**
   * The id of a customer; dealRow looks up the name for each reply.
   */
  khid: string
  /** Who made it, entered it and changed it last, and when. */
  cjrbh: string
  djrbh: string
  xgrbh: string
  xgsj: string
  /** The electronic signature: "0" = none; "0" = under way or done; its progress, number and the signed contract. */
  tempsfcz: string
  tempsfyx: string
  temphtjd: string
  tempcontractid: string
  htdz: string
}

/**
 * A kind and an id within that kind, which mean something only together. Both are empty when the
 * entry is linked to nothing.
 */
interface OfObject {
  bdlb: string
  bdbh: string
}

interface Receipt extends Entry, OfObject {
  /** Numbers of contract, receipt and invoice. */
  htbh: string
  sjbh: string
  fpbh: string
  /** Who paid how much, why, how and when. */
  fkfmc: string
  skje: number
  skyy: string
  fkfs: string
  skbz: string
  sksj: string
  skrbh: string
  /** How much of the performance is allocated, in percent; its amount, and what cost and performance come to. */
  fcbl: number
  yjje: number
  cbjeAndcyjje: number
}

/**
 * Mirrors Receipt under names of its own, which is why the two need separate row functions and
 * filters but can share page and approve.
 */
interface Payment extends Entry, OfObject {
  /** Numbers of voucher and invoice. */
  pzbh: string
  fphm: string
  /** What was paid, how much, why, how, when and to whom. */
  fkxm: string
  fkje: number
  fkyy: string
  zffs: string
  fkbz: string
  fksj: string
  skfmc: string
  fkrbh: string
}

declare module '../company.ts' {
  interface Company {
    /** All newest first. */
    deals: Deal[]
    receipts: Receipt[]
    payments: Payment[]
  }
}

const files = [
  [
    '/uploads/files/转账凭证.pdf',
    picture('flat-1'),
    '/uploads/files/签约现场.mp4',
    '/uploads/files/通话.wav',
  ],
  [],
  [picture('flat-2'), '', picture('flat-3'), '/uploads/files/客户确认.wav'],
  ['/uploads/files/合同扫描件.JPG', '/uploads/files/补充说明', '/uploads/files/收据.txt'],
  [],
]

/** Half belong to the first employee, the others to the rest of the sales staff in turn. */
function keeper(company: Company, i: number) {
  // For an odd i, (i + 1) / 2 is whole and grows by one each time: 1, 3, 5 give 1, 2, 3. So the
  // sales staff are gone through without gaps.
  const sales = company.employees.filter(one => ['置业顾问', '店长'].includes(one.js))
  return (i % 2 ? turn(sales, (i + 1) / 2) : company.employees[0]!).id
}

/**
 * Every third entry, beginning with the second, is approved by the second employee. Dates are
 * counted back by i, which puts the newest entry first.
 */
function entry(company: Company, i: number): Entry {
  const approved = i % 3 === 1
  return {
    id: company.newId(),
    sfsh: approved ? '1' : '0',
    shrbh: approved ? company.employees[1]!.id : '',
    shsj: approved ? past(-i, '17:20') : '',
    djsj: past(-i, '09:40'),
    files: turn(files, i),
  }
}

const signatures = [
  ['0', '0', '已完成', ''],
  ['1', '0', '已完成', '/uploads/files/买卖合同.pdf'],
  ['1', '0', '待客户签署', ''],
  ['1', '1', '', ''],
  ['', '', '', ''],
  ['1', '0', '已完成', ''],
] as const

function seedDeals(company: Company): Deal[] {
  return Array.from({ length: 48 }, (_, i): Deal => {
    // Progress and contract number go together: where temphtjd is empty, tempcontractid stays
    // empty too.
    const [tempsfcz, tempsfyx, temphtjd, htdz] = turn([...signatures], i)
    // Every twelfth deal has no amount. The others rise by 1250, so i = 2 gives 32500, which
    // counts as received in full because its factor is 1.
    const htje = i % 12 === 11 ? 0 : 30000 + i * 1250
    return {
      ...entry(company, i),
      htlx: i % 8 === 7 ? '' : turn(company.valueLists['合同类型']!, i),
      htbh: `HT${202400 - i}`,
      cjrq: at(-i - 2, '00:00'),
      htje,
      bz: i % 4 ? '' : '业主要求尽快过户',
      fysk: htje * turn([0, 0.5, 1, 0.8], i),
      khid: turn(company.customers, i).id,
      cjrbh: keeper(company, i),
      djrbh: company.employees[1]!.id,
      xgrbh: i % 5 ? '' : company.employees[2]!.id,
      xgsj: i % 5 ? '' : past(-i, '11:00'),
      tempsfcz,
      tempsfyx,
      temphtjd,
      tempcontractid: temphtjd && String(88000 + i),
      htdz,
    }
  })
}

/** So many on the first customer, then so many on the first record, one on a deal, the others on further customers or on nothing. */
function objectAt(company: Company, i: number, onCustomer: number, onRecord: number): OfObject {
  // Receipts pass 10 and 6: 0 to 9 go to the first customer, 10 to 15 to the first record and 16
  // to a deal. Payments pass 4 and 12, so their deal is number 16 as well.
  if (i < onCustomer) return { bdlb: '6', bdbh: company.customers[0]!.id }
  if (i < onCustomer + onRecord) return { bdlb: '14', bdbh: company.records[0]!.id }
  if (i === onCustomer + onRecord) return { bdlb: '21', bdbh: '401' }
  // From 17 on, every sixth entry, such as 17 and 23, is linked to nothing.
  return i % 6 === 5 ? { bdlb: '', bdbh: '' } : { bdlb: '6', bdbh: turn(company.customers, i).id }
}

/** Allocated percent, amount of the performance, cost and performance. */
const shares = [
  [100, 9000, 10000],
  [80, 9000, 10000],
  [100, 10000, 9000],
  [0, 0, 0],
  [120, 8000, 8000],
] as const

function seedReceipts(company: Company): Receipt[] {
  return Array.from({ length: 46 }, (_, i): Receipt => {
    const [fcbl, yjje, cbjeAndcyjje] = turn([...shares], i)
    // Amount, reason, method and date are each missing at a different interval, so most rows lack
    // at most some of them. Empty texts and zero amounts reach the client as null.
    return {
      ...entry(company, i),
      ...objectAt(company, i, 10, 6),
      htbh: `HT${202400 - i}`,
      sjbh: `SJ${5000 + i}`,
      fpbh: i % 2 ? '' : `FP${7000 + i}`,
      fkfmc: turn(company.customers, i).khmc,
      skje: i % 9 === 8 ? 0 : 5000 + i * 320,
      skyy: i % 7 === 5 ? '' : turn(company.valueLists['收款原因']!, i),
      fkfs: i % 7 === 6 ? '' : turn(company.valueLists['支付方式']!, i),
      skbz: i % 3 ? '' : '<b>首期款</b>已到账，\r\n\t余款下月付清。',
      sksj: i % 11 === 10 ? '' : past(-i, '14:05'),
      skrbh: keeper(company, i),
      fcbl,
      yjje,
      cbjeAndcyjje,
    }
  })
}

function seedPayments(company: Company): Payment[] {
  // Built like the receipts, with gaps at the same intervals. The payee is filled in for even i
  // only, so i / 2 is a whole index.
  return Array.from({ length: 46 }, (_, i): Payment => ({
    ...entry(company, i),
    ...objectAt(company, i, 4, 12),
    pzbh: `PZ${3000 + i}`,
    fphm: i % 2 ? '' : `FP${9000 + i}`,
    fkxm: turn(['渠道佣金', '办证代缴', '客户退款'], i),
    fkje: i % 9 === 8 ? 0 : 800 + i * 90,
    fkyy: i % 7 === 5 ? '' : turn(company.valueLists['付款原因']!, i),
    zffs: i % 7 === 6 ? '' : turn(company.valueLists['支付方式']!, i),
    fkbz: i % 3 ? '' : '按合同约定\r\n<i>第二期</i>\t支付',
    fksj: i % 11 === 10 ? '' : past(-i, '16:30'),
    skfmc: i % 2 ? '' : turn(['杭州安家渠道服务有限公司', '市不动产登记中心'], i / 2),
    fkrbh: keeper(company, i),
  }))
}

/** Empty texts, and amounts of nothing, come as null. */
const withNulls = (row: object) =>
  Object.fromEntries(Object.entries(row).map(([name, value]) => [name, value === '' ? null : value]))

function attachments({ id, files }: Entry) {
  // The id is the entry's id with the position appended: entry 70 with two files gives 700 and
  // 701. A file with an empty path keeps its row and gets null as its path.
  const rows = files.map((wjlj, i) => ({ id: `${id}${i}`, wjmc: '附件', wjlj: wjlj || null }))
  // An entry without files gets an empty text here, not an empty array.
  return rows.length ? rows : ''
}

/**
 * Picks the fields that the rows need and renames gldxlx to newbdmc on the way.
 */
const linked = (company: Company, { bdlb, bdbh }: OfObject) => {
  const { gldxnr, gldxlx: newbdmc, newbdid, sfygj, sfytx } = objectOf(company, bdlb, bdbh)
  return { gldxnr, newbdmc, newbdid, sfygj, sfytx }
}

/** The person in charge of a row, under the names of its kind: `cj`, `sk`, `fk`. */
function inCharge(company: Company, prefix: string, id: string) {
  const { ygxm, bmmc, zstp } = personOf(company, id)
  // The prefix becomes part of the key: cj gives cjrmc, cjbmmc and cjrzstp.
  return { [`${prefix}rmc`]: ygxm, [`${prefix}bmmc`]: bmmc, [`${prefix}rzstp`]: zstp }
}

function dealRow(company: Company, deal: Deal) {
  // A deal whose customer can't be found gets an empty name, which withNulls later turns into
  // null.
  const { khmc = '' } = company.customers.find(one => one.id === deal.khid) ?? {}
  // withNulls replaces only empty texts, so an amount of 0 has to become null here. What is still
  // owed is worked out from the stored numbers and stays 0 when all is paid.
  return {
    ...deal,
    gldxnr: khmc,
    khmc,
    htje: deal.htje || null,
    fwsk: deal.htje - deal.fysk,
    cjbmbh: personOf(company, deal.cjrbh).bmbh,
    ...inCharge(company, 'cj', deal.cjrbh),
  }
}

/**
 * Receipts send their id as ID, in capitals, and the destructuring removes the small one. That is
 * why page takes the attachments from the original row and not from this result.
 */
function receiptRow(company: Company, { id: ID, ...receipt }: Receipt) {
  return {
    ...receipt,
    ID,
    skje: receipt.skje || null,
    skmdbh: personOf(company, receipt.skrbh).bmbh,
    ...linked(company, receipt),
    ...inCharge(company, 'sk', receipt.skrbh),
  }
}

function paymentRow(company: Company, payment: Payment) {
  return {
    ...payment,
    fkje: payment.fkje || null,
    fkbmbh: personOf(company, payment.fkrbh).bmbh,
    ...linked(company, payment),
    ...inCharge(company, 'fk', payment.fkrbh),
  }
}

/** One page, with what all rows found amount to. After the last page there is nothing left to count. */
function page<Row extends Entry>(
  company: Company,
  rows: Row[],
  { PageNo, PageSize }: Record<'PageNo' | 'PageSize', string>,
  prepare: (company: Company, row: Row) => object,
  je?: (rows: Row[]) => number | string,
): Reply {
  // Pages count from 1. With 46 rows and 20 to a page, page 3 asks for 40 to 60 and gets the last
  // 6.
  const end = Number(PageNo) * Number(PageSize)
  const shown = rows.slice(end - Number(PageSize), end)
  // Applies to a search that finds nothing as well as to a page past the end.
  if (!shown.length) return refused('0001', '暂无数据', { count: 0, zjcount: 0, je: '' })
  // files is set to undefined because JSON leaves such fields out; fjlist takes its place. count
  // is the number of rows on this page, zjcount that of all rows found, and je is present only if
  // the caller passed a function for it.
  return ok(
    shown.map(row => ({ ...withNulls(prepare(company, row)), files: undefined, fjlist: attachments(row) })),
    { count: shown.length, zjcount: rows.length, ...(je && { je: je(rows) }) },
  )
}

const noRight = () => refused('1001', '没有查看权限', { count: 0 })
/**
 * Rounds to two decimals, which removes what binary fractions add: 0.1 and 0.2 give 0.3. No rows
 * give 0.
 */
const sumOf = (amounts: number[]) => Math.round(amounts.reduce((sum, one) => sum + one, 0) * 100) / 100

type Common = Record<
  'strBmbh' | 'strYgbh' | 'strRqlx' | 'strKssj' | 'strJssj' | 'strHtzt' | 'strGjz' | 'strGjzlx',
  string
>
const commonFields = [
  ...(['lj', 'strToken', 'strBmbh', 'strYgbh', 'strRqlx', 'strKssj', 'strJssj', 'strHtzt'] as const),
  ...(['strGjz', 'strGjzlx', 'PageNo', 'PageSize'] as const),
]

/** The filters that all three lists have; `people` are those whom department and employee can mean. */
function fits(company: Company, row: Entry, people: string[], fields: Common): boolean {
  // The request names the columns to search, so the row is read by name, and a name that it
  // doesn't have gives undefined.
  const texts = row as unknown as Record<string, string | undefined>
  // Once a date column is asked for, rows with no date in it drop out, even if both bounds are
  // empty.
  const date = texts[fields.strRqlx]
  // An unknown keyword column counts as empty text, so it matches only when the keyword is empty
  // too. Spaces around the keyword are ignored.
  return (
    people.some(id => isOneOf(company, id, fields)) &&
    (!fields.strRqlx || (!!date && isBetween(date, fields.strKssj, fields.strJssj))) &&
    (!fields.strHtzt || row.sfsh === fields.strHtzt) &&
    (texts[fields.strGjzlx] ?? '').includes(fields.strGjz.trim())
  )
}

/** Bounds that are no numbers are none. */
const isBetweenAmounts = (amount: number, { strGjz2, strGjz3 }: Record<'strGjz2' | 'strGjz3', string>) =>
  !(amount < parseFloat(strGjz2)) && !(amount > parseFloat(strGjz3))

/** "0" nothing, "1" less than all, "2" all, "3" more. */
const portion = (part: number, whole: number) =>
  !part ? '0' : part < whole ? '1' : part === whole ? '2' : '3'

/** `Czlx` "1" approves a row, "2" takes that back. */
function approve(company: Company, user: Employee, module: string, Czlx: string, row?: Entry, owner = '') {
  // A missing row is refused like a missing right. The row's owner is passed on, so the answer can
  // depend on whose entry it is.
  if (!row || !may(company, user, module, '审核', owner)) return refused('0001', '没有审核权限')
  const approved = Czlx === '1'
  // Changes the stored row itself, so the next list shows it. Taking an approval back also clears
  // who gave it and when.
  Object.assign(row, {
    sfsh: approved ? '1' : '0',
    shrbh: approved ? user.id : '',
    shsj: approved ? now() : '',
  })
  return ok()
}

/**
 * Kind and id must both match, as the same id might occur under two kinds.
 */
const ofObject = <Row extends OfObject>(rows: Row[], fields: Record<'strBdlb' | 'strBdbh', string>) =>
  rows.filter(one => one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh)

/**
 * None of the three seeds reads another's table, but they need employees, customers, records and
 * value lists to be there first.
 */
export const finance: Subject = {
  tables: { deals: seedDeals, receipts: seedReceipts, payments: seedPayments },

  operations: operations({
    GetCjglListFv: {
      at: 'filehost',
      needs: [...commonFields, 'strBmlx', 'strHtlx', 'strSkzk', 'strDzq'],
      answer({ company, user, fields }) {
        if (!may(company, user, '成交管理', '查看')) return noRight()
        // The general right only opens the list; each deal is then checked again with its own
        // cjrbh. fits gets the deal merged with its finished row, so that the customer's name,
        // which the deal doesn't store, can be searched.
        const found = company.deals.filter(deal => {
          // strBmlx picks one of these people. Without it, a deal fits if any of the four matches
          // the department and employee.
          const roles = { cj: deal.cjrbh, dj: deal.djrbh, xg: deal.xgrbh, sh: deal.shrbh }
          const role = roles[fields.strBmlx as keyof typeof roles]
          const signed = deal.temphtjd === '已完成'
          // One deal can answer to several filter values: with tempsfcz "1" and finished progress
          // it is found under "1" and "2". A tempsfcz of "0" outweighs the progress and leaves
          // only "0".
          const signature = deal.tempsfcz === '0' ? ['0'] : ['1', signed ? '2' : '3']
          return (
            may(company, user, '成交管理', '查看', deal.cjrbh) &&
            fits(
              company,
              { ...deal, ...dealRow(company, deal) },
              fields.strBmlx ? [role] : Object.values(roles),
              fields,
            ) &&
            (!fields.strHtlx || deal.htlx === fields.strHtlx) &&
            (!fields.strSkzk || portion(deal.fysk, deal.htje) === fields.strSkzk) &&
            (!fields.strDzq || signature.includes(fields.strDzq))
          )
        })
        // Sums over all deals found, not only those on the page, joined by commas: contract
        // amounts, received, still owed. Deals of 30000 with nothing received and 31250 with 15625
        // received give "61250,15625,45625".
        return page(company, found, fields, dealRow, rows =>
          [
            sumOf(rows.map(one => one.htje)),
            sumOf(rows.map(one => one.fysk)),
            sumOf(rows.map(one => one.htje - one.fysk)),
          ].join(),
        )
      },
    },

    GetSkglListFv: {
      needs: [...commonFields, 'strFkfs', 'strYjfp', 'strSkyy', 'strGjz2', 'strGjz3'],
      answer({ company, user, fields }) {
        if (!may(company, user, '收款管理', '查看')) return noRight()
        // The request's name for the payer isn't a field of a receipt. Without this translation
        // fits would find no such column, and any keyword would exclude every row.
        const strGjzlx = fields.strGjzlx === 'fkdw' ? 'fkfmc' : fields.strGjzlx
        // The allocated percentage is compared with 100, so 0, 80, 100 and 120 fall under "0",
        // "1", "2" and "3".
        const found = company.receipts.filter(
          one =>
            may(company, user, '收款管理', '查看', one.skrbh) &&
            fits(company, one, [one.skrbh], { ...fields, strGjzlx }) &&
            (!fields.strFkfs || one.fkfs === fields.strFkfs) &&
            (!fields.strSkyy || one.skyy === fields.strSkyy) &&
            (!fields.strYjfp || portion(one.fcbl, 100) === fields.strYjfp) &&
            isBetweenAmounts(one.skje, fields),
        )
        return page(company, found, fields, receiptRow, rows => sumOf(rows.map(one => one.skje)))
      },
    },

    GetFkglListFv: {
      needs: [...commonFields, 'strZffs', 'strFkyy', 'strGjz2', 'strGjz3'],
      answer({ company, user, fields }) {
        if (!may(company, user, '付款管理', '查看')) return noRight()
        // The same translation as for receipts, here for the payee.
        const strGjzlx = fields.strGjzlx === 'skdw' ? 'skfmc' : fields.strGjzlx
        const found = company.payments.filter(
          one =>
            may(company, user, '付款管理', '查看', one.fkrbh) &&
            fits(company, one, [one.fkrbh], { ...fields, strGjzlx }) &&
            (!fields.strZffs || one.zffs === fields.strZffs) &&
            (!fields.strFkyy || one.fkyy === fields.strFkyy) &&
            isBetweenAmounts(one.fkje, fields),
        )
        return page(company, found, fields, paymentRow, rows => sumOf(rows.map(one => one.fkje)))
      },
    },

    GetSkglListByBdlbFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      // No sum function is passed, so a page with rows has no je.
      answer: ({ company, user, fields }) =>
        may(company, user, '收款管理', '查看')
          ? page(company, ofObject(company.receipts, fields), fields, receiptRow)
          : noRight(),
    },

    GetFkglListByBdlbFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer: ({ company, user, fields }) =>
        may(company, user, '付款管理', '查看')
          ? page(company, ofObject(company.payments, fields), fields, paymentRow)
          : noRight(),
    },

    ModifyCjxxFv: {
      needs: ['lj', 'strToken', 'Czlx', 'strCjid'],
      answer({ company, user, fields }) {
        const deal = company.deals.find(one => one.id === fields.strCjid)
        // If no deal has this id, both arguments are undefined and approve refuses.
        return approve(company, user, '成交管理', fields.Czlx, deal, deal?.cjrbh)
      },
    },

    ModifySkxxFv: {
      needs: ['lj', 'strToken', 'Czlx', 'strId'],
      answer({ company, user, fields }) {
        const receipt = company.receipts.find(one => one.id === fields.strId)
        // The owner is whoever is in charge of the receipt, not whoever approved it.
        return approve(company, user, '收款管理', fields.Czlx, receipt, receipt?.skrbh)
      },
    },

    ModifyFkxxFv: {
      needs: ['lj', 'strToken', 'Czlx', 'strId'],
      answer({ company, user, fields }) {
        const payment = company.payments.find(one => one.id === fields.strId)
        return approve(company, user, '付款管理', fields.Czlx, payment, payment?.fkrbh)
      },
    },
  }),
}
