/*
 * Seeds each company's smart tasks and answers the operations that list, show, comment on, delete,
 * handle and edit them. Tasks are read through `maySee` and come out as rows built by `taskRow`;
 * changes look a task up, ask `mayOnTask` for the fitting right and then alter what
 * `company.smartTasks` holds. Handling also stores a batch in `company.taskBatches`, whose number
 * later uploads refer to, so tasks are handled first and their pictures sent afterwards. The
 * seeding reads customers, records, employees and templates off the company, so these have to be
 * there before it runs.
 */
import type { Company, Subject } from '../company.ts'
import { at, day, isBetween, now } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { picturesOf } from './albums.ts'
import { objectOf } from './objects.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'
import { filesOf, seedMedia } from './taskMedia.ts'

/** Work that the service makes from a template for one employee; flags are "1" or "0". */
export interface SmartTask {
  id: string
  rwmc: string
  /**
   * May hold HTML or nothing: the second seeded text is a paragraph with bold words, the fourth is
   * empty.
   */
  rwsm: string
  /** Its template. */
  rwmbid: string
  /** The object that it concerns; some concern none. */
  bdlb: string
  /**
   * Number of the object within the kind `bdlb`; the two are looked up as a pair.
   */
  bdbh: string
  /** Who is to do it, from which day to which. */
  zxrbh: string
  zxrq: string
  /**
   * Empty when there is no deadline, and then `isOverdue` is false.
   */
  zxqxrq: string
  /** "0" open, "1" done, "2" not done; who said so, when, and what there was to tell. */
  zxzt: string
  /**
   * Set to the user who handled the task, who need not be the `zxrbh` that it was given to.
   */
  wcrbh: string
  wcsj: string
  wcqkfk: string
  /** 0 to 5 stars, empty until somebody has commented on it. */
  rwwcpx: string
  dprbh: string
  dpsj: string
  dpnr: string
  /** Whether pictures and files are asked for, and whether all colleagues may see it. */
  xsctp: string
  xscwj: string
  sfgk: string
  /** "1" = comes again every `jgsz` `jgdw`, for so many days or without end. */
  cfrw: string
  jgsz: string
  jgdw: string
  yxts: string
  strfprq: string
  strendrq: string
  /** Why it can't be handled. */
  locked: string
}

declare module '../company.ts' {
  interface Company {
    taskTemplates: { id: string; mbmc: string }[]
    smartTasks: SmartTask[]
    /** Tasks that were handled together, by the number that their pictures are sent under. */
    taskBatches: Record<string, string[]>
  }
}

const names: [rwmc: string, rwsm: string][] = [
  ['每日客户回访', '回访昨天看过房的客户，记录意向变化'],
  ['房源实景拍摄', '<p>拍摄<b>客厅、主卧、厨房</b>各两张</p>'],
  ['委托合同归档', '上传委托合同和产证复印件'],
  ['钥匙盘点', ''],
]

/** What is asked for, turn by turn: nothing, pictures, files, both. */
const demands = ['00', '10', '01', '11']

/**
 * The features of a task follow from remainders of its index, so that a short list shows many
 * combinations. Index 9: 9 % 6 = 3, so it is done; 9 % 12 = 9, so it has a comment with 0 stars; 9
 * % 4 = 1, so it asks for pictures but no files and doesn't repeat; 9 % 3 = 0, so all may see it.
 */
function seedTasks(company: Company): SmartTask[] {
  const [me, manager] = company.employees
  const customers = company.customers.filter(one => one.zt)
  const task = (i: number, [bdlb, bdbh]: [string, string], zxrbh = me!.id): SmartTask => {
    const [rwmc, rwsm] = turn(names, i)
    // Remainder 3 is done, 4 is not done, the others are open. The dates below use the same
    // remainder: 1 was due yesterday and is still open, hence overdue, and 5 has no deadline.
    const state = ['0', '0', '0', '1', '2', '0'][i % 6]!
    const handled = state !== '0'
    // Done ones are commented on with 4 stars or none.
    const commented = i % 12 === 3 ? '4' : i % 12 === 9 ? '0' : ''
    const repeats = i % 4 === 0
    // Multiples of 8 are multiples of 4 too, so a limited task also repeats: 0 and 8 run for 30
    // days, 4 and 12 without end.
    const limited = i % 8 === 0
    // The `commented &&` fields rely on "0" being a non-empty and therefore true string: a comment
    // with 0 stars still gets its author and time, while "" is passed on as "".
    return {
      id: company.newId(),
      rwmc,
      rwsm,
      rwmbid: company.taskTemplates[i % names.length]?.id ?? '',
      bdlb,
      bdbh,
      zxrbh,
      zxrq: at(i % 6 === 1 ? -3 : handled ? -2 : 0, '00:00'),
      zxqxrq: i % 6 === 5 ? '' : at([0, -1, 2, 0, -1][i % 6]!, '00:00'),
      zxzt: state,
      wcrbh: handled ? zxrbh : '',
      wcsj: handled ? at(-1, '17:45') : '',
      wcqkfk: handled ? turn(['已完成，客户反馈良好', '业主不在家，改约下周'], i + 1) : '',
      rwwcpx: commented,
      dprbh: commented && manager!.id,
      dpsj: commented && at(-1, '18:30'),
      dpnr: commented === '4' ? '跟进及时，继续保持' : '',
      xsctp: demands[i % 4]![0]!,
      xscwj: demands[i % 4]![1]!,
      sfgk: i % 3 ? '0' : '1',
      cfrw: repeats ? '1' : '0',
      jgsz: repeats ? '3' : '0',
      jgdw: repeats ? '天' : '',
      yxts: limited ? '30' : '',
      strfprq: limited ? at(-5, '00:00') : '',
      strendrq: limited ? at(25, '00:00') : '',
      locked: '',
    }
  }
  const first: [string, string] = ['6', customers[0]!.id]
  // Fourteen tasks of the first employee on one customer, up to eight on records, one each for up
  // to eight colleagues, then one on another kind of object and one on none.
  const tasks = [
    ...Array.from({ length: 14 }, (_, i) => task(i, first)),
    ...company.records.slice(0, 8).map((one, i) => task(i, ['14', one.id])),
    ...company.employees.slice(1, 9).map((one, i) => task(i, ['6', turn(customers, i).id], one.id)),
    task(0, ['18', '902']),
    task(2, ['', '']),
  ]
  // The index here is the place in the whole list, not the `i` that `task` was given: the first
  // task on a record was made with 0 but comes here as 14.
  tasks.forEach((one, i) => seedMedia(company, one, i))
  // Relies on the task without an object being last; one appended after it would get the lock
  // instead.
  Object.assign(tasks.at(-1)!, { rwmc: '季度考核材料', locked: '该任务正在考核中，暂不能处理' })
  return tasks
}

/**
 * Dates are compared as text. A due date made of today's day and a time sorts after the bare day,
 * so a task due today isn't overdue yet.
 */
const isOverdue = ({ zxzt, zxqxrq }: SmartTask) => zxzt === '0' && !!zxqxrq && zxqxrq < day()

/**
 * The right is asked with regard to the employee whom the task is for, so the answer can depend on
 * whose task it is.
 */
const mayOnTask = (company: Company, user: Employee, right: string, task: SmartTask) =>
  may(company, user, '智能任务', right, task.zxrbh)

/**
 * A task open to all passes without a question about rights. The list operations still ask for the
 * general right to look, without an owner, before they come here.
 */
const maySee = (company: Company, user: Employee, task: SmartTask) =>
  task.sfgk === '1' || mayOnTask(company, user, '查看', task)

/**
 * The role goes in front of the keys so that three people fit into one row: 'zx' gives `zxrmc`,
 * `zxbmbh` and `zxbmmc`. An id that belongs to nobody gives empty texts, which become null.
 */
const person = (company: Company, role: 'zx' | 'wc' | 'dp', id: string) => {
  const { ygxm, bmbh, bmmc } = personOf(company, id)
  return { [`${role}rmc`]: ygxm || null, [`${role}bmbh`]: bmbh || null, [`${role}bmmc`]: bmmc || null }
}

/** A task as replies show it; what is empty comes as null. */
function taskRow(company: Company, user: Employee, { locked, ...task }: SmartTask) {
  // `locked` is split off in the parameter, so it stays out of the row and is put back just for
  // the call of `mayOnTask`. In the row "0" stays "0", being a non-empty string; "" becomes null.
  const { gldxlx, gldxnr, gldxid, newbdid, sfygj, sfytx } = objectOf(company, task.bdlb, task.bdbh)
  return {
    ...Object.fromEntries(Object.entries(task).map(([field, value]) => [field, value || null])),
    ...person(company, 'zx', task.zxrbh),
    ...person(company, 'wc', task.wcrbh),
    ...person(company, 'dp', task.dprbh),
    mbmc: company.taskTemplates.find(one => one.id === task.rwmbid)?.mbmc ?? null,
    tpcounts: picturesOf(company, '25', task.id).length,
    wjcounts: filesOf(company, task.id).length,
    clqx: mayOnTask(company, user, '处理', { locked, ...task }) ? 'True' : 'False',
    gldxlx,
    gldxnr,
    gldxid,
    newbdid,
    sfygj,
    sfytx,
  }
}

/**
 * `Pxbh` is the index into this list, so the places must not move. In the fourth order tasks
 * without a deadline come first, since "" sorts before other text. The first order breaks ties by
 * id, the higher one first.
 */
const orders: ((a: SmartTask, b: SmartTask) => number)[] = [
  (a, b) => b.zxrq.localeCompare(a.zxrq) || Number(b.id) - Number(a.id),
  (a, b) => a.zxrq.localeCompare(b.zxrq),
  (a, b) => b.zxrq.localeCompare(a.zxrq),
  (a, b) => a.zxqxrq.localeCompare(b.zxqxrq),
  (a, b) => b.zxqxrq.localeCompare(a.zxqxrq),
]

/** What tasks can be linked to. */
const linkTypes = [
  { Id: '1', Name: '客户', bdlb: '6' },
  { Id: '2', Name: '智能记录', bdlb: '14' },
]

/**
 * Made apart from the other operations so that two names can share one handler.
 */
const one = operations({
  GetZnRwxxByIdFv: {
    needs: ['lj', 'strToken', 'strRwid', 'PageNo', 'PageSize'],
    // A task that doesn't exist and one that the user may not see get the same answer, so the
    // reply doesn't tell which it was.
    answer({ company, user, fields }) {
      const task = company.smartTasks.find(({ id }) => id === fields.strRwid)
      return task && maySee(company, user, task) ? ok([taskRow(company, user, task)]) : none()
    },
  },
}).GetZnRwxxByIdFv!

export const smartTasks: Subject = {
  tables: {
    // The second company has set up no templates.
    taskTemplates: company =>
      company.dbid === '10021' ? names.map(([mbmc]) => ({ id: company.newId(), mbmc })) : [],
    smartTasks: seedTasks,
    // Starts empty; handling tasks fills it, and the uploads in `taskMedia` look batches up in it.
    taskBatches: () => ({}),
  },

  operations: {
    GetZnRwxxByIdFv: one,
    GetZnRwxxByIdFv_V2: one,

    ...operations({
      GetZnRwxxListFv_V2: {
        needs: [
          ...(['lj', 'strToken', 'strGjz', 'strGjzlx', 'strBmlx', 'strBmbh', 'strYgbh', 'strRqlx'] as const),
          ...(['strKssj', 'strJssj', 'strWczt', 'strBdlb', 'strBdbh', 'strRwmbi', 'Pxbh'] as const),
          ...(['PageNo', 'PageSize'] as const),
        ],
        answer({ company, user, fields }) {
          if (!may(company, user, '智能任务', '查看')) return refused('1001', '没有查看权限', { count: 0 })
          const { strBmlx, strRqlx, strKssj, strJssj, strWczt } = fields
          // The client sends the `Id` of a link type, the tasks store its `bdlb`: "1" looks for
          // "6", "2" for "14". Anything else gives undefined, and the kind isn't filtered.
          const category = linkTypes.find(({ Id }) => Id === fields.strBdlb)?.bdlb
          const found = company.smartTasks.filter(one => {
            const { zxrbh, wcrbh, dprbh } = one
            // `strBmlx` says whose department or number is meant: the doer, the handler or the
            // commenter. With any other value it is enough that one of the three fits.
            const people = { zx: [zxrbh], cl: [wcrbh], dp: [dprbh] }[strBmlx] ?? [zxrbh, wcrbh, dprbh]
            // Without a kind of date the range says nothing.
            const date = one[strRqlx as 'zxrq']
            // An empty filter lets every task through. State "3" isn't stored but worked out by
            // `isOverdue`; an overdue task is still found under "0" as well. Once a kind of date
            // is chosen, tasks without that date drop out. `strGjzlx` has to name a field that
            // holds text.
            return (
              maySee(company, user, one) &&
              people.some(id => isOneOf(company, id, fields)) &&
              (!strRqlx || (!!date && isBetween(date, strKssj, strJssj))) &&
              (!strWczt || (strWczt === '3' ? isOverdue(one) : one.zxzt === strWczt)) &&
              (!category || one.bdlb === category) &&
              (!fields.strBdbh || one.bdbh === fields.strBdbh) &&
              (!fields.strRwmbi || one.rwmbid === fields.strRwmbi) &&
              one[fields.strGjzlx as 'rwmc'].includes(fields.strGjz.trim())
            )
          })
          // An empty `Pxbh` becomes 0 and a place outside the list gives undefined, so both end at
          // the first order. Sorting in place leaves `company.smartTasks` alone, because `filter`
          // has made a new array.
          const order = orders[Number(fields.Pxbh)] ?? orders[0]
          return page(found.sort(order), fields, one => taskRow(company, user, one))
        },
      },

      GetZnRwxxListByBdlbFv: {
        needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
        answer({ company, user, fields }) {
          if (!may(company, user, '智能任务', '查看')) return refused('1001', '没有查看权限', { count: 0 })
          // Unlike the list above, this one compares `strBdlb` with the stored kind itself, so
          // customers are "6" here and not "1".
          const found = company.smartTasks.filter(
            one => one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh && maySee(company, user, one),
          )
          return page(found.sort(orders[0]), fields, one => taskRow(company, user, one))
        },
      },

      GetZnrwRwmbFv: {
        needs: ['lj', 'strToken'],
        // A company without templates gets an empty text, not an empty list.
        answer: ({ company }) => ok(company.taskTemplates.length ? company.taskTemplates : ''),
      },
      GetZnrwGllxFv: {
        needs: ['lj', 'strToken'],
        answer: () => ok(linkTypes.map(({ Id, Name }) => ({ Id, Name }))),
      },
      GetZnrwGldxFv: {
        needs: ['lj', 'strToken'],
        answer: ({ company }) => ok(company.forms.map(({ id, mkmc }) => ({ id, bdmc: mkmc }))),
      },

      /** `strCzlx` 1 comments on the task `strRwid`, 2 deletes it, 3 handles it, or several joined by ",". */
      ModifyZnRwxxFv: {
        at: ({ strCzlx }) => (strCzlx === '2' ? 'filehost' : undefined),
        needs: [
          ...(['lj', 'strToken', 'strRwid', 'strRwwcpx', 'strDpnr', 'strCzlx'] as const),
          ...(['strZxzt', 'strWcqkfk'] as const),
        ],
        answer({ company, user, fields }) {
          // Several ids are accepted for handling alone. For a comment or a deletion the whole
          // text is one id, so "7,9" matches no task there.
          const ids = fields.strCzlx === '3' ? fields.strRwid.split(',') : [fields.strRwid]
          const tasks = company.smartTasks.filter(({ id }) => ids.includes(id))
          // Every id must match a task of its own. An unknown id is refused, and so is a repeated
          // one: "7,7" makes two ids but finds one task. This comes before any change, so a bad id
          // leaves all the tasks as they were.
          if (tasks.length !== ids.length) return refused('0001', '没有这条任务')
          const right = { 1: '点评', 2: '删除', 3: '处理' }[fields.strCzlx]!
          if (!tasks.every(one => mayOnTask(company, user, right, one)))
            return refused('1001', `没有${right}任务权限`)
          if (fields.strCzlx === '2') {
            company.smartTasks = company.smartTasks.filter(one => !tasks.includes(one))
            return ok()
          }
          if (fields.strCzlx === '1') {
            const { strRwwcpx: rwwcpx, strDpnr: dpnr } = fields
            // One id was looked up and found, so the first entry exists. A new comment replaces
            // the earlier one, with its author and time.
            Object.assign(tasks[0]!, { rwwcpx, dpnr, dprbh: user.id, dpsj: now() })
            return ok()
          }
          // One locked task holds up the whole batch, and its own text is the message. It is
          // looked for before the loop so that no task is changed when the batch is refused.
          const locked = tasks.find(one => one.locked)
          if (locked) return refused('0002', locked.locked)
          const { strZxzt: zxzt, strWcqkfk: wcqkfk } = fields
          for (const one of tasks) Object.assign(one, { zxzt, wcqkfk, wcrbh: user.id, wcsj: now() })
          // A single task gets a batch too. The caller receives the number and sends it as
          // `strBdbh` with the uploads.
          const batch = company.newId()
          company.taskBatches[batch] = ids
          return ok(batch)
        },
      },

      UpdateZnRwxxFv: {
        needs: [
          ...(['lj', 'strToken', 'strRwid', 'strRwsm', 'strRwmc'] as const),
          ...(['strSfgk', 'strXsctp', 'strXscwj'] as const),
        ],
        answer({ company, user, fields }) {
          const task = company.smartTasks.find(({ id }) => id === fields.strRwid)
          if (!task) return refused('0001', '没有这条任务')
          if (!mayOnTask(company, user, '修改', task)) return refused('1001', '没有修改任务权限')
          // All five fields are overwritten with what was sent, so an empty one clears the old
          // value. State, dates and doer stay.
          Object.assign(task, {
            rwmc: fields.strRwmc,
            rwsm: fields.strRwsm,
            sfgk: fields.strSfgk,
            xsctp: fields.strXsctp,
            xscwj: fields.strXscwj,
          })
          return ok()
        },
      },
    }),
  },
}
