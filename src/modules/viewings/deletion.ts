import type { RowAction } from '@/designs/list/rowActions'
import { recordRight } from '@/designs/page/rightCheck'
import type { Reply } from '@/service/call'
import type { Owner } from '@/service/rights'

interface Deletion<Row> {
  module: '约看管理' | '带看管理' | '面访管理'
  owner(row: Row): Owner
  request(row: Row): Promise<Reply>
  /** How long the user reads that it has gone, before the list loads again. */
  ms?: number
}

/** Deletes a row, if the user may do so with what belongs to its owner. */
export const deletion = <Row>({ module, owner, request, ms = 1000 }: Deletion<Row>): RowAction<Row> => ({
  label: '删除',
  icon: 'gzq_sc',
  right: row => recordRight(module, '删除', owner(row)),
  ask: '确定删除此条信息吗？',
  request,
  done: ['信息删除成功!', ms],
  failed: { '0001': '信息删除失败!' },
  reloadsAfter: ms,
})
