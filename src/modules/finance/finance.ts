import type { LinkedObject } from '@/designs/company/linkedObject'
import type { Filters, OwnTab } from '@/designs/filters/filters'
import type { RowAction } from '@/designs/list/rowActions'
import { storedAttachment } from '@/designs/media/attachments'
import { recordRight } from '@/designs/page/rightCheck'
import { hostedFile } from '@/service/addresses'
import { listOf, type Reply } from '@/service/call'
import type { Owner } from '@/service/rights'
import { dayOf, today } from '@/utils/dates'
import { cleanText, cut } from '@/utils/util'

/* What deals, receipts and payments have in common. */

export interface Entry {
  /** "1" = approved. */
  sfsh?: string
  fjlist?: { wjlj?: string }[]
  /** The name of the object that it belongs to. */
  gldxnr?: string
}

/** A receipt or payment belongs to a customer, a record or something else. */
export interface LinkedEntry extends Entry, LinkedObject {
  /** The name of a record's form. */
  newbdmc?: string
}

interface InCharge {
  photo: string
  name?: string
  department?: string
  /** The entry's time, as far as it is shown. */
  time: string
}

/** What `FinanceCard` shows of an entry. */
export const entryRow = ({ sfsh, fjlist, gldxnr }: Entry, { photo, name, department, time }: InCharge) => ({
  approved: sfsh === '1',
  gldxnr: cleanText(gldxnr),
  attachments: listOf(fjlist)
    .filter(({ wjlj }) => hostedFile(wjlj))
    .map(({ wjlj }) => storedAttachment(wjlj)),
  photo,
  name: cut(name, 5),
  department: cut(department, 5),
  time,
  today: dayOf(time) === today(),
})
export type EntryRow = ReturnType<typeof entryRow>

export interface Approval<Row> {
  module: string
  /** What the outcome begins with. */
  word?: string
  owner(row: Row): Owner
  request(row: Row, Czlx: 1 | 2): Promise<Reply>
}

/** Approves an entry that isn't, or takes that back. Both need the same right. */
export const approvalActions = <Row extends EntryRow>({ module, word = '', owner, request }: Approval<Row>) =>
  ([1, 2] as const).map((Czlx): RowAction<Row> => {
    const label = Czlx === 1 ? '审核' : '取消审核'
    return {
      label,
      icon: Czlx === 1 ? 'shxx' : 'qxshxx',
      colour: '#ff9774',
      visible: ({ approved }) => approved === (Czlx === 2),
      right: row => recordRight(module, '审核', owner(row), `该用户没有${label}权限`),
      ask: `是否${label}该条信息?`,
      request: row => request(row, Czlx),
      done: [`${word}${label}成功`],
      failed: { '0001': `${word}${label}失败` },
      reloadsAfter: 1500,
    }
  })

/** The filters as they stand when a list opens; the range counts once a kind of date is chosen. */
export const startFilters = () => ({
  strBmbh: '',
  strYgbh: '',
  strRqlx: '',
  strKssj: today(),
  strJssj: today(),
  /** "1" approved, "0" not. */
  strHtzt: '',
  /** Keyword; `strGjzlx` is the field that it is looked for in. */
  strGjz: '',
})

/** Its panel is `AmountPanel`, in the slot "amount". */
export const amountTab = (label: string, filters: Filters): OwnTab => ({
  panel: 'own',
  label,
  slot: 'amount',
  filtering: () => !!(filters.strGjz2 || filters.strGjz3),
})
