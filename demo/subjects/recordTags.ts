/*
 * Keeps what employees attach to a record: tags with a holder, a place ahead of the others, and a
 * mark as favourite. A tag lives in two places, its character in `record.tags` and its details in
 * `company.tagHolders`, joined by record id and tag, so the writing operations change both
 * together. Requests name a tag by its long name, which `tagOf` turns back into the character.
 * `marksOf` gathers all of it into one reply.
 */
import type { Company, Subject } from '../company.ts'
import { day } from '../dates.ts'
import { turn } from '../formFields.ts'
import { ok, operations, refused } from '../operations.ts'
import { formOf, type FormRecord } from './records.ts'
import { mayEdit } from './recordSaves.ts'
import { type Employee, employeeOf, personOf } from './staff.ts'

/** Who answers for a tag that a record carries, until when, and why. */
interface TagHolder {
  jlid: string
  /** The tag as the form lists it. */
  tag: string
  bqrbh: string
  /** Empty = for good. */
  bqjssj: string
  bqms: string
}

declare module '../company.ts' {
  interface Company {
    tagHolders: TagHolder[]
    /** The records that stand before the others of their form, with their order. */
    pinnedRecords: Record<string, number>
  }
}

/** Lists show a tag by one character. */
const names: Record<string, string> = {
  急: '急售',
  学: '学区房',
  铁: '近地铁',
  独: '独家委托',
  满: '满五唯一',
  钥: '有钥匙',
  降: '降价',
  新: '新上',
  荐: '推荐',
  优: '优质',
}
const nameOf = (tag: string) => names[tag] ?? tag
/**
 * Searches the form's own tags, so a name that the form doesn't offer gives undefined. "急售" finds
 * 急; a tag without an entry in `names` is found by itself.
 */
const tagOf = (company: Company, record: FormRecord, name: string) =>
  formOf(company, record).tags.find(tag => nameOf(tag) === name)

const holderOf = (company: Company, record: FormRecord, tag: string) =>
  company.tagHolders.find(one => one.jlid === record.id && one.tag === tag)

/** The marks of a record, as its page shows them. */
export function marksOf(company: Company, user: Employee, record: FormRecord) {
  const mayChange = mayEdit(company, user, record)
  // Goes through the form's tags, set or not. The first ten are numbered 1 to 10, later ones get
  // an empty `Count`.
  const rows = formOf(company, record).tags.map((tag, i) => ({
    Name: nameOf(tag),
    Name2: tag,
    Count: i < 10 ? i + 1 : '',
    bHavebq: record.tags.includes(tag) ? 1 : 0,
    bSzbqqx: mayChange ? 1 : 0,
  }))
  // Goes through the tags that the record carries; one without a holder gets empty texts and,
  // having no end, counts as valid. Ends are compared as text: "2024-05-10T00:00:00" is longer
  // than "2024-05-10" and so not below it, which keeps the tag valid through its last day.
  const holders = record.tags.map(tag => {
    const { bqrbh = '', bqjssj = '', bqms = '' } = holderOf(company, record, tag) ?? {}
    const { ygxm, bmmc } = personOf(company, bqrbh)
    return {
      Name2: tag,
      bqmc: nameOf(tag),
      bqrmc: ygxm,
      bqbmmc: bmmc,
      bqrbh,
      bqrdh: employeeOf(company, bqrbh)?.ygdh ?? '',
      bqjssj,
      sfyx: bqjssj && bqjssj < day() ? '0' : '1',
      bqms,
      bSzbqqx: mayChange ? 'True' : 'False',
    }
  })
  return {
    sfsc: record.keptBy.includes(user.id) ? 1 : 0,
    pxbh: company.pinnedRecords[record.id] ?? 0,
    bzdqx: mayChange ? 1 : 0,
    znjlbq: rows.length ? rows : '',
    znjlbqlist: holders.length ? holders : '',
  }
}

const recordOf = (company: Company, id: string) => company.records.find(one => one.id === id)

export const recordTags: Subject = {
  tables: {
    // The first tag belongs to the record's owner. The second ended three days ago, so `marksOf`
    // shows it as expired; the third has no end, and the others run for 30 more days.
    tagHolders: ({ employees, records }) =>
      records.flatMap(({ id, tags, djrbh }) =>
        tags.map((tag, i) => ({
          jlid: id,
          tag,
          bqrbh: i ? turn(employees, i).id : djrbh,
          bqjssj: i === 1 ? `${day(-3)}T00:00:00` : i === 2 ? '' : `${day(30)}T00:00:00`,
          bqms: i === 1 ? '业主已出国，暂停带看' : '',
        })),
      ),
    pinnedRecords: ({ records }) => ({ [records[0]!.id]: 3 }),
  },

  operations: operations({
    GetZnjlBqxxIdFv: {
      needs: ['lj', 'strToken', 'strJlid', 'strBdid'],
      answer({ company, user, fields }) {
        const record = recordOf(company, fields.strJlid)
        return record ? ok(marksOf(company, user, record)) : refused('0001', '该记录已被删除！')
      },
    },

    /** `Czlx` 1 favourite, 2 top, 3 tag; `flag` "1" sets it, "0" takes it away. A tag is set by `ZnbqByBdlbBdbhFv`. */
    ZnbqBqScZdCzFv: {
      needs: ['lj', 'strToken', 'Czlx', 'strBdlb', 'strBdbh', 'flag', 'strBqmc'],
      answer({ company, user, fields: { Czlx, strBdbh, flag, strBqmc } }) {
        const record = recordOf(company, strBdbh)
        // Favourites belong to the user, so they need no right to edit the record.
        if (!record || (Czlx !== '1' && !mayEdit(company, user, record))) return refused('0001', '操作失败')
        if (Czlx === '1') {
          // Taking the user out first keeps the id from standing twice when a favourite is set
          // again.
          record.keptBy = record.keptBy.filter(id => id !== user.id)
          if (flag === '1') record.keptBy.push(user.id)
        } else if (Czlx === '2') {
          // The 0 covers an empty table, where the maximum would be -Infinity; the first pin then
          // gets 1. After the seeded 3 the next one gets 4.
          const last = Math.max(0, ...Object.values(company.pinnedRecords))
          if (flag === '1') company.pinnedRecords[record.id] = last + 1
          else delete company.pinnedRecords[record.id]
        } else {
          const tag = tagOf(company, record, strBqmc)
          record.tags = record.tags.filter(one => one !== tag)
          // A holder goes only when both record and tag match. A name that gives no tag matches
          // nothing, and the answer is still ok.
          company.tagHolders = company.tagHolders.filter(one => one.jlid !== record.id || one.tag !== tag)
        }
        return ok()
      },
    },

    /** A tag that the record doesn't carry yet answers "0001". */
    ZnbqXqByBdlbBdbhFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid', 'strBqmc'],
      answer({ company, fields }) {
        const record = recordOf(company, fields.strBdbh)
        const tag = record && tagOf(company, record, fields.strBqmc)
        const holder = tag && holderOf(company, record, tag)
        // A missing record, an unknown name and a missing holder all end here, since each step
        // passes undefined on.
        if (!holder) return refused('0001', '没有设置该标签')
        const { ygxm, bmbh, bmmc } = personOf(company, holder.bqrbh)
        const { bqjssj, bqms, bqrbh } = holder
        return ok([
          { bqjssj: bqjssj || null, bqms: bqms || null, bqbmbh: bmbh, bqrbh, bqbmmc: bmmc, bqrmc: ygxm },
        ])
      },
    },

    ZnbqByBdlbBdbhFv: {
      needs: [
        ...(['lj', 'strToken', 'strBdlb', 'strBdbh', 'strSfxrq', 'strBqjssj', 'strBqbmbh'] as const),
        ...(['strBqrbh', 'strBqms', 'strBqmc'] as const),
      ],
      answer({ company, user, fields: { strBdbh, strSfxrq, strBqjssj, strBqrbh, strBqms, strBqmc } }) {
        const record = recordOf(company, strBdbh)
        const tag = record && tagOf(company, record, strBqmc)
        if (!tag || !mayEdit(company, user, record)) return refused('0001', '操作失败')
        const bqjssj = strSfxrq === '1' ? `${strBqjssj}T00:00:00` : ''
        // Dropping the old holder before adding the new one keeps one per record and tag, which
        // `holderOf` relies on, as it takes the first it finds.
        company.tagHolders = company.tagHolders.filter(one => one.jlid !== record.id || one.tag !== tag)
        company.tagHolders.push({ jlid: record.id, tag, bqrbh: strBqrbh, bqjssj, bqms: strBqms })
        if (!record.tags.includes(tag)) record.tags.push(tag)
        return ok()
      },
    },
  }),
}
