/*
 * Builds the two lists of follow-up tasks that hang on one object, a customer or a record. Both
 * share the button that adds and the row actions that delete and edit; they differ in the
 * operation that loads them and in how a right is asked for. The callers pass that question in as
 * a function, so it is put with the row at hand.
 */
import type { RowAction } from '@/designs/list/rowActions'
import { subList } from '@/designs/list/subList'
import { customerRight, moduleRight, recordRight, type RightQuestion } from '@/designs/page/rightCheck'
import { openPage, type Query } from '@/framework/pages'
import { GetRwxxByKyidFv, GetZnjlRwxxByIdFv, ModifyRwxxFv, type TaskRow, taskRow } from './followUpTasks'

/* The tasks of one customer and of one record; `query` is what the page was opened with. */

const add = ({ strBdlb, strBdbh }: Query, right: () => RightQuestion) => ({
  right,
  open: () => openPage('/packageC/pages/Znbd/ZnjlRwxxAdd/ZnjlRwxxAdd', { strBdlb, strBdbh }),
})

const actions = (
  { strBdlb, strBdbh }: Query,
  right: (action: '修改' | '删除', row: TaskRow) => RightQuestion,
): RowAction<TaskRow>[] => [
  {
    label: '删除',
    icon: 'gzq_sc',
    right: row => right('删除', row),
    ask: ' 是否删除任务信息?',
    // Nothing but the keys is given, so ModifyRwxxFv sends its other fields empty.
    request: ({ ID }) => ModifyRwxxFv(3, { strBdlb, strBdbh, strRwid: ID }),
    done: ['删除任务成功', 500],
    failed: { '0001': '删除任务失败' },
    tellsBelow: 1,
  },
  {
    label: '编辑',
    icon: 'yellowedit2',
    right: row => right('修改', row),
    open: ({ ID }) =>
      openPage('/packageC/pages/Znbd/ZnjlRwxxUpdate/ZnjlRwxxUpdate', { strRwid: ID, strBdlb, strBdbh }),
  },
]

export const customerTasks = (query: Query) =>
  subList({
    filters: query,
    load: GetRwxxByKyidFv,
    // Without expires, a task past its deadline stays 未完成 here.
    prepareRow: task => taskRow(task),
    add: add(query, () => customerRight('新增任务', query.strBdbh ?? '')),
    actions: actions(query, (action, { gjbh }) => customerRight(`${action}任务`, gjbh)),
  })

/** A record's tasks belong to the module of its form. */
export const recordTasks = (query: Query) => {
  // Names the module in each question about rights; empty if the page was opened without it.
  const { strBdmc = '' } = query
  return subList({
    noRight: false,
    filters: query,
    load: GetZnjlRwxxByIdFv,
    prepareRow: task => taskRow(task),
    add: add(query, () => moduleRight(strBdmc, '新增', '该用户没有新增任务权限')),
    actions: actions(query, (action, { djbmbh2, djrbh2 }) =>
      recordRight(strBdmc, action, { bmbh: djbmbh2 ?? '', ygbh: djrbh2 ?? '' }),
    ),
  })
}
