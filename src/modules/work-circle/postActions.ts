/*
 * Builds the actions that lists and pages offer on posts and comments. `postAction` supplies the
 * shared wording and the reload, and `postActions` adds to each either a `request`, sent through
 * `ModifyGzqFv`, or an `open` that leads to a form.
 */
import type { RowAction } from '@/designs/list/rowActions'
import type { WorkCirclePost, WorkCircleReply } from '@/designs/posts/PostMarkup'
import { openPage } from '@/framework/pages'
import { session } from '@/service/session'
import { ModifyGzqFv } from './workCircle'

/** Something done with a post or a comment: all of them ask and tell in the same words. */
export function postAction<Row>(word: string, how: Partial<RowAction<Row>>): RowAction<Row> {
  // `how` is spread last and so wins over the defaults: `removeComment` shows 删除 while its
  // question still says 删除回复.
  return {
    label: word,
    ask: `确定${word}此条信息吗?`,
    done: [`${word}此条信息成功!`],
    failed: { other: `${word}此条信息失败!` },
    reloadsAfter: 1500,
    ...how,
  }
}

const folder = '/packageA/pages/Company'

/** What several pages offer. Each says which `strGkfw` it sends along. */
export const postActions = (strGkfw = '') => ({
  remove: postAction<WorkCirclePost>('删除', {
    icon: 'gzq_sc',
    request: ({ id }) => ModifyGzqFv(7, { strGzqid: id, strGkfw }),
  }),
  comment: postAction<WorkCirclePost>('评语', {
    icon: 'gzq_pl',
    open: ({ id }) => openPage(`${folder}/GzrzsPlxxs/GzrzsPlxxs`, { strGzqid: id, Czlx: 2 }),
  }),
  forward: postAction<WorkCirclePost>('转送', {
    icon: 'gzq_zf',
    // Under review the expression ends at `inReview`, and no page is opened.
    open: ({ id }) => session.inReview || openPage(`${folder}/GzrzZs/GzrzZs`, { strGzqid: id }),
  }),
  keep: postAction<WorkCirclePost>('收藏', {
    icon: 'gzq_wsc',
    // The opposite condition to that of `letGo`, so a post offers one of the two.
    visible: post => !isKept(post),
    request: ({ id }) => ModifyGzqFv(5, { strGzqid: id, strGkfw }),
  }),
  letGo: postAction<WorkCirclePost>('取消收藏', {
    icon: 'gzq_ysc',
    visible: isKept,
    request: ({ id }) => ModifyGzqFv(6, { strGzqid: id, strGkfw }),
  }),

  /** With a comment. */
  reply: postAction<WorkCircleReply>('回复', {
    icon: 'gzq_pl',
    open: ({ gzqid, id, hfrmc }) =>
      openPage(`${folder}/GzrzsPlxxs/GzrzsPlxxs`, {
        strGzqid: gzqid,
        strHfid: id,
        strHfnr: hfrmc,
        Czlx: 3,
      }),
  }),
  removeComment: postAction<WorkCircleReply>('删除回复', {
    label: '删除',
    icon: 'gzq_sc',
    request: ({ gzqid, id }) => ModifyGzqFv(8, { strGzqid: gzqid, strHfid: id, strGkfw }),
  }),
})

/**
 * A missing `sfsc` counts as "0", not kept; other values count as kept.
 */
const isKept = ({ sfsc = '0' }: WorkCirclePost) => sfsc !== '0'
