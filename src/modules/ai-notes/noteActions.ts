/*
 * Builds the delete, detail and share entries for note rows and hands them to `useRowActions` with
 * the caller's `reload`. The title on the detail page and on the shared card is the same
 * `sharedTitle`, which `noteRow` has already settled.
 */
import { useRowActions } from '@/designs/list/rowActions'
import { recordRight } from '@/designs/page/rightCheck'
import { publicPage, useShare } from '@/designs/page/share'
import { openPage } from '@/framework/pages'
import { session } from '@/service/session'
import { DelAibjFv, type NoteRow } from './aiNotes'

/** What can be done with a note, in whichever list it stands. */
export function useNoteActions(reload: () => void) {
  const share = useShare()
  return useRowActions<NoteRow>(reload, [
    {
      label: '删除',
      icon: 'gzq_sc',
      // The right is asked for the note's own department and maker, not for the user's.
      right: ({ cjbmbh, cjrbh }) => recordRight('Ai笔记', '删除', { bmbh: cjbmbh, ygbh: cjrbh }),
      ask: '是否删除该条信息?',
      request: ({ id }) => DelAibjFv(id),
      done: ['删除成功'],
      failed: { '0001': '删除失败' },
      reloadsAfter: 1500,
    },
    {
      label: '详情',
      icon: 'gzq_ckyw',
      open: ({ id, sharedTitle }) =>
        openPage('/packageC/pages/Znbd/znjlAibjXq/znjlAibjXq', {
          strDbid: session.dbid,
          titlefx: sharedTitle,
          ygid: session.dlygbh,
          strId: id,
        }),
    },
    {
      label: '分享',
      icon: 'gzq_zf',
      // The card names who shares it.
      open: ({ id, sharedTitle }) =>
        session.dlygbh && share({ title: sharedTitle, url: publicPage('aibjlist', id) }),
    },
  ])
}
