/*
 * Supplies the add icon and the edit and delete entries for application lists. Both entries check
 * a right against the row's applicant; the edit page then also needs a review that hasn't taken
 * effect.
 */
import type { RowAction } from '@/designs/list/rowActions'
import { moduleRight, recordRight } from '@/designs/page/rightCheck'
import { openPage, usePage } from '@/framework/pages'
import { type ApplicationRow, DelWdsqFv } from './approvals'

/** The add icon of both lists; `object` is what the new application is about. */
export const adding = (object?: Record<string, unknown>) => ({
  right: () => moduleRight('我的申请', '新增', '该用户没有新增申请权限'),
  open: () => openPage('/packageA/pages/Company/WdsqAddList/WdsqAddList', object),
})

/**
 * Takes the action first and the row later, so one function serves both entries; missing numbers
 * go as empty texts.
 */
const right = (action: string) => (row: ApplicationRow) =>
  recordRight('我的申请', action, { bmbh: row.sqbmbh ?? '', ygbh: row.sqrbh ?? '' })

/** What can be done with a row. */
export function useApplicationActions(): RowAction<ApplicationRow>[] {
  const page = usePage()
  return [
    {
      label: '编辑',
      icon: 'yellowedit2',
      atHead: true,
      right: right('修改'),
      // Only "0" opens the page: a row without `nysh` is refused just like one with "1".
      open({ id: strsqid, lcmc: strLcmc, nysh }) {
        if (nysh !== '0') return page.say('当审核节点已经生效,不能修改')
        openPage('/packageA/pages/Company/WdsqUpdate/WdsqUpdate', { strsqid, strLcmc })
      },
    },
    {
      label: '删除',
      icon: 'gzq_sc',
      right: right('删除'),
      ask: '是否删除该条信息?',
      request: ({ id }) => DelWdsqFv(id),
      done: ['我的申请删除成功', 1500],
      failed: { '0001': '我的申请删除失败' },
      reloadsAfter: 1500,
    },
  ]
}
