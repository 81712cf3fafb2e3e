/*
 * Keeps a running log of notes in one array, `company.recordEntries`, and answers requests to
 * list, open, add, change and delete them. A note points at its object by the pair `bdlb` and
 * `bdbh`, and listing matches on both. Staff details are looked up from `djrbh` while a listing is
 * answered, so the note itself stores just that id. Adding and deleting alter the array in place.
 */
import type { Subject } from '../company.ts'
import { now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { personOf } from './staff.ts'

/** What somebody noted in a record's running log; the text may be HTML. */
interface RecordEntry {
  id: string
  bdlb: string
  bdbh: string
  dtfl: string | null
  dtxq: string
  djrbh: string
  djsj: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    recordEntries: RecordEntry[]
  }
}

const texts = [
  '业主来电，价格可以再谈。',
  '<p>已与业主签订 <b>独家委托</b>，</p>\r\n<p>期限三个月。&nbsp;</p>',
  '钥匙已交到翠苑店，看房请先登记。周末上午业主在家，工作日随时可以看，但需要提前一小时打电话给物业。',
]

export const recordEntries: Subject = {
  tables: {
    // All 13 notes hang on the first record, so its list can fill more than one short page. Notes
    // 0, 3, 6, 9 and 12 get a `dtfl`, the others null.
    recordEntries: ({ newId, employees, records }) =>
      Array.from({ length: 13 }, (_, i) => ({
        id: newId(),
        bdlb: '14',
        bdbh: records[0]!.id,
        dtfl: i % 3 ? null : '价格变动',
        dtxq: turn(texts, i),
        djrbh: turn(employees, i % 2 ? i : 0).id,
        djsj: past(-i, '16:05'),
      })),
  },

  operations: operations({
    GetZnjlDtxxByIdFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '动态信息', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const rows = company.recordEntries.filter(
          one => one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh,
        )
        return page(rows, fields, row => {
          const { ygxm, zstp, bmbh, bmmc } = personOf(company, row.djrbh)
          return { ...row, djrmc: ygxm, ygtp: zstp, djbmmc: bmmc, djbmbh2: bmbh, djrbh2: row.djrbh }
        })
      },
    },

    GetDtxxByIdFv: {
      needs: ['lj', 'strToken', 'strDtid', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        const entry = company.recordEntries.find(one => one.id === fields.strDtid)
        // The single note still goes out as a list of one.
        return entry ? ok([entry]) : none()
      },
    },

    /** `Czlx` 1 adds, 2 changes, 3 deletes. */
    ModifyDtxxFv: {
      needs: ['lj', 'strToken', 'Czlx', 'strDtid', 'strBdlb', 'strBdbh', 'strDtxq'],
      answer({ company, user, fields: { Czlx, strDtid, strBdlb: bdlb, strBdbh: bdbh, strDtxq: dtxq } }) {
        if (Czlx === '1') {
          const [id, djrbh, djsj] = [company.newId(), user.id, now()]
          // Putting the note at the front keeps the array newest first, since listing filters it
          // without sorting.
          company.recordEntries.unshift({ id, bdlb, bdbh, dtfl: null, dtxq, djrbh, djsj })
          return ok()
        }
        const entry = company.recordEntries.find(one => one.id === strDtid)
        if (!entry) return refused('0001', '没有这条动态')
        // A change replaces the text alone; `djrbh` and `djsj` still tell who first wrote the note
        // and when.
        if (Czlx === '2') entry.dtxq = dtxq
        else company.recordEntries.splice(company.recordEntries.indexOf(entry), 1)
        return ok()
      },
    },
  }),
}
