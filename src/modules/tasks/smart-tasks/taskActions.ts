import type { RowAction } from '@/designs/list/rowActions'
import { recordRight, type RightQuestion } from '@/designs/page/rightCheck'
import { openPage } from '@/framework/pages'
import { ModifyZnRwxxFv, type TaskRow } from './smartTasks'

/* What can be done with a task in the lists. Each right is asked for by the executor. */

const right = (action: string, { zxbmbh = '', zxrbh = '' }: TaskRow) =>
  recordRight('智能任务', action, { bmbh: zxbmbh, ygbh: zxrbh })

const query = ({ id, rwmc }: TaskRow) => ({ strRwid: id, strRwmc: rwmc })

export const openTask = (row: TaskRow) => openPage('/packageB/pages/Khxx/ZnrwXq2/ZnrwXq2', query(row))

export const editing: RowAction<TaskRow> = {
  label: '编辑',
  icon: 'yellowedit2',
  atHead: true,
  right: row => right('修改', row),
  open: row => openPage('/packageB/pages/Khxx/ZnrwUpdate/ZnrwUpdate', query(row)),
}

/** May the user handle all of these? It is asked once for each executor. */
export function handlingRight(rows: TaskRow[]): RightQuestion {
  const byExecutor = new Map(rows.map(row => [`${row.zxbmbh} ${row.zxrbh}`, row]))
  const questions = [...byExecutor.values()].map(row => right('处理', row))
  const answer = Promise.all(questions.map(([allowed]) => allowed)).then(
    allowed => !allowed.includes(false) && (allowed.every(Boolean) || undefined),
  )
  return [answer, questions[0]![1]]
}

/** One that is done can be handled again; one whose pictures or files are missing can't be handled. */
export const handling = ['已处理', '待处理'].map((label): RowAction<TaskRow> => ({
  label,
  colour: 'var(--blue)',
  visible: row => !row.needsPictures && !row.needsFiles && (row.zxzt === '1') === (label === '已处理'),
  right: row => right('处理', row),
  ask: ' 是否处理任务信息?',
  open: ({ id }) => openPage('/packageB/pages/Khxx/ZnrwCl/ZnrwCl', { strRwid: id }),
}))

export const commenting: RowAction<TaskRow> = {
  label: '任务点评',
  right: row => right('点评', row),
  open: row => openPage('/packageB/pages/Khxx/ZnrwDp/ZnrwDp', query(row)),
}

/** `failedFor`: how long the user reads that it failed. */
export const deleting = (failedFor: number): RowAction<TaskRow> => ({
  label: '删除',
  icon: 'gzq_sc',
  right: row => right('删除', row),
  ask: ' 是否删除任务信息?',
  request: ({ id }) => ModifyZnRwxxFv(2, { strRwid: id }),
  done: ['任务删除成功', 500],
  failed: { '0001': ['任务删除失败', failedFor] },
  reloadsAfter: 500,
  tellsBelow: 1,
})
