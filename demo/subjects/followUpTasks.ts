/*
 * Keeps the tasks that employees give each other on customers, records and other objects, and
 * answers the requests that list, show and change them. Seeding fills company.followUpTasks, which
 * the operations then read and alter in place. A list request goes from filtering and sorting to
 * taskRow, which adds names, details of the object and what the asking user may do. A change finds
 * its task by id, asks mayOnTask for the right and then stores what sentTask or completion makes
 * of the request.
 */
import type { Company, Subject } from '../company.ts'
import { at, day, isBetween, now } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { mayChange, objectOf } from './objects.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'

/** Work on an object that one employee gives to another. */
interface FollowUpTask {
  id: string
  /** The object's category and number. */
  gjlx: string
  gjbh: string
  /** Who gave it to whom, and when. */
  fprbh: string
  zxrbh: string
  fpsj: string
  /** Deadline, type and description. */
  zxqx: string
  rwlx: string
  rwsm: string
  /** "1" = done, by whom and when. */
  rwsfwc: string
  wcrbh: string
  wcrqsj: string
}

declare module '../company.ts' {
  interface Company {
    followUpTasks: FollowUpTask[]
  }
}

const texts = [
  '回访客户，确认周末看房时间',
  '<p>收集<b>购房资格证明</b>和近三个月流水</p>',
  '带客户复看 1202 室，提前和业主约好钥匙',
  '核对合同条款，和客户确认首付款的到账日期；如果贷款审批额度不足，先和银行沟通补充材料，再约下一次签约时间',
  '拍摄房源实景照片',
  '过户资料预审',
]

/** Due yesterday, today, tomorrow and never; the service writes some dates without leading zeros. */
function deadline(i: number) {
  // The position decides: i = 5 gives yesterday, 8 no deadline and 9 a day six days ahead. Both 2
  // and 7 mean tomorrow, but 2 takes the form without leading zeros and 7 the one with 00:00.
  const days = [-1, 0, 1, undefined, 6][i % 5]
  if (days === undefined) return ''
  return i % 10 === 2 ? day(days).replace(/-0/g, '-') : at(days, '00:00')
}

function seedTasks(company: Company): FollowUpTask[] {
  const [me, manager, director] = company.employees
  const task = (i: number, gjlx: string, gjbh: string): FollowUpTask => {
    // With i = 7 the task is done (7 % 4 = 3) and its executor is drawn from the whole staff (7 %
    // 3 = 1); with i = 3 it is done by the first employee. A done task names its executor as the
    // one who finished it.
    const done = i % 4 === 3
    const executor = i % 3 === 1 ? turn(company.employees, i) : me!
    return {
      id: company.newId(),
      gjlx,
      gjbh,
      fprbh: turn([manager!, director!, me!], i).id,
      zxrbh: executor.id,
      fpsj: at(-i - 1, '09:20'),
      zxqx: deadline(i),
      rwlx: turn(company.valueLists['任务类型']!, i),
      rwsm: turn(texts, i),
      rwsfwc: done ? '1' : '0',
      wcrbh: done ? executor.id : '',
      wcrqsj: done ? at(-1, '16:10') : '',
    }
  }
  // Customers with an empty zt are left out. One customer with a zt and one record must exist,
  // since the two long lists below are built on their ids.
  const [customer, ...others] = company.customers.filter(one => one.zt)
  const [record, ...records] = company.records
  return [
    ...Array.from({ length: 22 }, (_, i) => task(i, '6', customer!.id)),
    ...Array.from({ length: 21 }, (_, i) => task(i + 2, '14', record!.id)),
    ...others.slice(0, 5).map((one, i) => task(i, '6', one.id)),
    ...records.slice(0, 5).map((one, i) => task(i, '14', one.id)),
    task(1, '18', '901'),
  ]
}

/**
 * Compares the times as text, which gives their order in time only while fpsj keeps one
 * fixed-width format.
 */
const newestFirst = (a: FollowUpTask, b: FollowUpTask) => b.fpsj.localeCompare(a.fpsj)

/**
 * filter makes a new array, so sorting here leaves the order of company.followUpTasks alone.
 */
const tasksOf = (company: Company, gjlx: string, gjbh: string) =>
  company.followUpTasks.filter(one => one.gjlx === gjlx && one.gjbh === gjbh).sort(newestFirst)

/**
 * For categories other than 14 the result is undefined; mayOnTask then has no second way to grant
 * the right, and taskRow takes the giver as owner.
 */
const recordOf = (company: Company, { gjlx, gjbh }: FollowUpTask) =>
  gjlx === '14' ? company.records.find(one => one.id === gjbh) : undefined

/** Those whom it concerns, whoever has the right on the customer, and on a record's tasks whoever has it there. */
function mayOnTask(company: Company, user: Employee, right: string, task: FollowUpTask) {
  const object = { bdlb: task.gjlx, bdbh: task.gjbh }
  if (mayChange(company, user, '跟进任务', right, object, [task.fprbh, task.zxrbh])) return true
  // Here the right is asked under the name of the record's form, for the employee in the record's
  // djrbh. Without a record no form is found, and the && below stops before record is read.
  const record = recordOf(company, task)
  const form = company.forms.find(one => one.id === record?.bdid)
  return !!form && may(company, user, form.mkmc, right, record!.djrbh)
}

/** A task as replies show it. Nobody's and nothing's texts are null. */
function taskRow(company: Company, user: Employee, { id, ...task }: FollowUpTask) {
  // For the role fp this reads task.fprbh and gives fprmc, fpbmbh and fpbmmc, so the prefixes must
  // fit the field names of the task as well as those of the reply.
  const person = (role: 'fp' | 'zx' | 'wc') => {
    const { ygxm, bmbh, bmmc } = personOf(company, task[`${role}rbh`])
    return { [`${role}rmc`]: ygxm || null, [`${role}bmbh`]: bmbh || null, [`${role}bmmc`]: bmmc || null }
  }
  const { newbdid, gldxlx, gldxnr, gldxid, sfygj, sfytx } = objectOf(company, task.gjlx, task.gjbh)
  const owner = recordOf(company, { id, ...task })?.djrbh ?? task.fprbh
  // The id was taken off the task because the reply carries it as ID; it is put back here since
  // mayOnTask takes a whole task.
  const allowed = (right: string) => (mayOnTask(company, user, right, { id, ...task }) ? 'True' : 'False')
  return {
    ...task,
    ...person('fp'),
    ...person('zx'),
    ...person('wc'),
    ID: id,
    zxqx: task.zxqx || null,
    wcrqsj: task.wcrqsj || null,
    fpygtp: personOf(company, task.fprbh).zstp || null,
    zxygtp: personOf(company, task.zxrbh).zstp || null,
    newbdid,
    gldxlx,
    gldxnr,
    gldxid,
    newsfygj: sfygj,
    newsfytx: sfytx,
    djrbh2: owner,
    djbmbh2: personOf(company, owner).bmbh,
    xgqx: allowed('修改'),
    clqx: allowed('处理'),
  }
}

/**
 * The literal names kept by "as const" give sentTask the type of its parameter, so a field that it
 * reads must be listed here.
 */
const writerFields = [
  ...(['lj', 'strToken', 'Czlx', 'strBdlb', 'strBdbh', 'strRwid', 'strFpbmbh', 'strFprbh'] as const),
  ...(['strZxbmbh', 'strZxrbh', 'strZxqx', 'strRwlx', 'strRwsm', 'strRwsfwc'] as const),
  ...(['strWcbmbh', 'strWcrbh', 'strWcrqsj'] as const),
]

/** What a request says of a task; one that isn't done has nobody who did it. */
const sentTask = (sent: Record<(typeof writerFields)[number], string>) => ({
  fprbh: sent.strFprbh,
  zxrbh: sent.strZxrbh,
  zxqx: sent.strZxqx,
  rwlx: sent.strRwlx,
  rwsm: sent.strRwsm,
  ...completion(sent.strRwsfwc === '1', sent.strWcrbh, sent.strWcrqsj),
})

/**
 * Keeps the done state, the person and the time in step: for a task that isn't done, whatever was
 * passed for the other two is dropped.
 */
const completion = (done: boolean, wcrbh: string, wcrqsj: string) =>
  done ? { rwsfwc: '1', wcrbh, wcrqsj } : { rwsfwc: '0', wcrbh: '', wcrqsj: '' }

export const followUpTasks: Subject = {
  tables: { followUpTasks: seedTasks },

  operations: operations({
    GetRwxxListFv: {
      needs: [
        ...(['lj', 'strToken', 'strGjz', 'strGjzlx', 'strBmlx', 'strBmbh', 'strYgbh', 'strRqlx'] as const),
        ...(['strKssj', 'strJssj', 'strWczt', 'strGjlx', 'strRwlx', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '跟进任务', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const { strBmlx, strRqlx, strKssj, strJssj } = fields
        const found = company.followUpTasks.filter(one => {
          // "fp" compares the chosen department or employee with the giver, "zx" with the
          // executor; any other value accepts a match on either.
          const people = { fp: [one.fprbh], zx: [one.zxrbh] }[strBmlx] ?? [one.fprbh, one.zxrbh]
          // Without a kind of date the range says nothing.
          const date = one[strRqlx as 'fpsj']
          // The first test is the asking user's right and looks at giver and executor whatever
          // strBmlx says. Empty filters let everything pass, but once strRqlx names a date field,
          // a task without that date drops out.
          return (
            [one.fprbh, one.zxrbh].some(id => may(company, user, '跟进任务', '查看', id)) &&
            people.some(id => isOneOf(company, id, fields)) &&
            (!strRqlx || (!!date && isBetween(date, strKssj, strJssj))) &&
            (!fields.strWczt || one.rwsfwc === fields.strWczt) &&
            (!fields.strGjlx || one.gjlx === fields.strGjlx) &&
            (!fields.strRwlx || one.rwlx === fields.strRwlx) &&
            one.rwsm.includes(fields.strGjz.trim())
          )
        })
        return page(found.sort(newestFirst), fields, one => taskRow(company, user, one))
      },
    },

    GetRwxxByKyidFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '跟进任务', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const found = tasksOf(company, fields.strBdlb, fields.strBdbh)
        return page(found, fields, one => taskRow(company, user, one))
      },
    },

    GetZnjlRwxxByIdFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        const found = tasksOf(company, fields.strBdlb, fields.strBdbh)
        return page(found, fields, one => taskRow(company, user, one))
      },
    },

    GetRwxxByIdFv: {
      needs: ['lj', 'strToken', 'strRwid', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        const task = company.followUpTasks.find(one => one.id === fields.strRwid)
        return task ? ok([taskRow(company, user, task)]) : none()
      },
    },

    /** `Czlx` 1 adds a task on the object, 2 changes, 3 deletes, 4 handles the task `strRwid`, 5 takes that back. */
    ModifyRwxxFv: {
      needs: writerFields,
      answer({ company, user, fields }) {
        const { Czlx, strBdlb: bdlb, strBdbh: bdbh } = fields
        if (Czlx === '1') {
          // There is no task yet, so the right is asked on the object alone, without a giver or
          // executor.
          if (!mayChange(company, user, '跟进任务', '新增', { bdlb, bdbh }))
            return refused('1001', '没有新增任务权限')
          const id = company.newId()
          // The object and the time of giving are set only here. sentTask contains neither, so a
          // later change can't move the task to another object or renew fpsj.
          company.followUpTasks.unshift({ id, gjlx: bdlb, gjbh: bdbh, fpsj: now(), ...sentTask(fields) })
          return ok(id)
        }
        const task = company.followUpTasks.find(one => one.id === fields.strRwid)
        if (!task) return refused('0001', '没有这条任务')
        // Changing is open to those who may change or handle. An unknown Czlx gets an empty list,
        // for which some() is false, so it ends in the refusal.
        const rights = { 2: ['修改', '处理'], 3: ['删除'], 4: ['处理'], 5: ['处理'] }[Czlx] ?? []
        if (!rights.some(right => mayOnTask(company, user, right, task)))
          return refused('1001', `没有${rights[0]}任务权限`)
        // Handling (4) records the current user and time, and 5 passes false to completion, which
        // clears both. A change (2) takes the done state from the request instead.
        if (Czlx === '3') company.followUpTasks.splice(company.followUpTasks.indexOf(task), 1)
        else if (Czlx === '2') Object.assign(task, sentTask(fields))
        else Object.assign(task, completion(Czlx === '4', user.id, now()))
        return ok()
      },
    },
  }),
}
