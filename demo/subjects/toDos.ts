/*
 * Gathers an employee's reminders and tasks into one message, taking the numbers from counters
 * that subjects register by name on the company.
 */
import type { Subject } from '../company.ts'
import { day, isBetween } from '../dates.ts'
import { ok, operations } from '../operations.ts'

/**
 * Not done reads the same as still open.
 */
const states: Record<string, string> = { 0: '未完成', 1: '已完成', 2: '未完成' }

/** What waits for an employee, from all the subjects that count it. */
export const toDos: Subject = {
  counters: {
    /** The reminders that belong to records. */
    fytxvalue: (company, user) =>
      company.reminders.filter(
        one =>
          one.bdlb === '14' && one.txrbh === user.id && one.sfcl === '0' && isBetween(one.txsj, '', day()),
      ).length,
  },

  operations: operations({
    GetDbrwMessage: {
      needs: ['lj', 'strToken'],
      answer({ company, user }) {
        // A name that no subject has registered counts as 0.
        const counted = ['fytxvalue', 'kytxvalue', 'qyxxvalue', 'rcjhvalue'].map(name => [
          name,
          { txcount: company.counters[name]?.(company, user) ?? 0 },
        ])
        // The count below is that of this shortened list, so it is 8 at most.
        const tasks = company.smartTasks.filter(one => one.zxrbh === user.id).slice(0, 8)
        // `rwid` carries the template's number; the task's own id is in `fprwid`.
        const txvalue = tasks.map(({ id, rwmc, rwmbid, zxzt }) => ({
          ...{ rwmc, rwzt: states[zxzt], rwlx: '智能任务', rwid: rwmbid, fprwid: id },
          ...{ zxbmbh: user.bmbh, zxrbh: user.id },
        }))
        return ok('', {
          ...Object.fromEntries(counted),
          dbrwvalue: { txcount: tasks.length, txvalue: txvalue.length ? txvalue : '' },
        })
      },
    },
  }),
}
