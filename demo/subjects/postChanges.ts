/*
 * Writes to the work circle's posts and lists who likes one. A request either adds a post through
 * `add`, or finds one by `strGzqid` and passes it to the handler that `changes` holds for its
 * `Czlx`. Handlers alter the shared `company.posts` in place and report success by a truthy
 * result. Input that breaks the protocol throws `Misuse`, while a missing post or a change that
 * isn't allowed is answered with a refusal.
 */
import type { Company, Subject } from '../company.ts'
import { now } from '../dates.ts'
import { Misuse, ok, operations, page, refused } from '../operations.ts'
import { objectOf } from './objects.ts'
import { newPost, type Post } from './posts.ts'
import { type Employee, personOf } from './staff.ts'

const changeFields = [
  'lj',
  'strToken',
  'Czlx',
  'strGzqid',
  'strNr',
  'strGkfw',
  'strHfid',
  'strAtrbh',
] as const
type Change = Record<(typeof changeFields)[number], string>

/**
 * `more` is spread last, so a forward can set `zfyyid` and an object post its `bdlb` and `bdbh`
 * over the defaults of `newPost`. An empty `strAtrbh` becomes "0", which stands for no mention.
 */
function add(company: Company, user: Employee, fields: Change, more: Partial<Post> = {}) {
  const { strNr, strGkfw, strAtrbh } = fields
  if (!strNr || !['公开', '本部门'].includes(strGkfw)) throw new Misuse('A post needs strNr and strGkfw')
  const post = newPost(company, user.id, strNr, { gkfw: strGkfw, atrbh: strAtrbh || '0', ...more })
  company.posts.unshift(post)
  return ok(post.id)
}

/** Whoever wrote it, and the director, may take it away. */
const mayDelete = (user: Employee, author: string) => user.id === author || user.js === '总经理'

/** What the codes of `Czlx` do with a post that is there. */
const changes: Record<string, (company: Company, user: Employee, post: Post, fields: Change) => unknown> = {
  // A comment, and a reply to one.
  '2': (company, user, post, fields) => comment(company, user, post, fields),
  '3': (company, user, post, fields) =>
    post.comments.some(({ id }) => id === fields.strHfid) && comment(company, user, post, fields),
  '5': (_, { id }, post) => post.keptBy.push(id),
  '6': (_, { id }, post) => (post.keptBy = post.keptBy.filter(one => one !== id)),
  '7': (company, user, post) =>
    mayDelete(user, post.fbrbh) && company.posts.splice(company.posts.indexOf(post), 1),
  '8'(_, user, post, { strHfid }) {
    const place = post.comments.findIndex(({ id, hfrbh }) => id === strHfid && mayDelete(user, hfrbh))
    // Without the check, a `place` of -1 would make `splice` remove the last comment.
    return place >= 0 && post.comments.splice(place, 1)
  },
  '10': (_, { id }, post) => (post.likes = post.likes.filter(({ ygid }) => ygid !== id)),
  '11': (_, { id }, post) =>
    post.likes.some(({ ygid }) => ygid === id) || post.likes.push({ ygid: id, dzsj: now(), isNew: true }),
}

/**
 * Gives the new number of comments, at least 1, which the caller takes as success. A reply is
 * stored like a comment, without the id that it answers.
 */
function comment(company: Company, user: Employee, post: Post, { strNr }: Change) {
  if (!strNr) throw new Misuse('A comment needs strNr')
  return post.comments.push({ id: company.newId(), nr: strNr, hfsj: now(), hfrbh: user.id, atrbh: '0' })
}

export const postChanges: Subject = {
  operations: operations({
    /** 1 a new post, 2 a comment, 3 a reply, 4 a forward, 5 and 6 keep, 7 and 8 delete, 10 and 11 like. */
    ModifyGzqFv: {
      needs: changeFields,
      answer({ company, user, fields }) {
        if (fields.Czlx === '1') return add(company, user, fields)
        const post = company.posts.find(({ id }) => id === fields.strGzqid)
        if (!post) return refused('0001', '信息不存在')
        // Handled here and not in `changes`, because it leaves the found post alone and answers
        // with the new post's id.
        if (fields.Czlx === '4') return add(company, user, fields, { zfyyid: post.id })
        const change = changes[fields.Czlx]
        if (!change) throw new Misuse(`ModifyGzqFv knows no Czlx ${fields.Czlx}`)
        // Arrays are truthy even when empty, so taking back a like that was never given still
        // succeeds; `false` comes from a missing comment or a lacking right.
        return change(company, user, post, fields) ? ok() : refused('0001', '操作失败')
      },
    },

    /** A new post on an object. */
    ModifyGzqFv_V1: {
      needs: [...changeFields, 'strBdlb', 'strBdbh'],
      // `Czlx` isn't read here: each call adds a post.
      answer({ company, user, fields }) {
        const { strBdlb: bdlb, strBdbh: bdbh } = fields
        const { gldxlx, gldxnr, newbdid } = objectOf(company, bdlb, bdbh)
        const object = { bdlb, bdbh, bddxmc: gldxlx, bddxmc2: gldxnr, bddxmc3: newbdid }
        return add(company, user, fields, object)
      },
    },

    /** Who likes a post. Its author has seen them then. */
    GetDzListFv: {
      needs: ['lj', 'strToken', 'strGzqid', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        const post = company.posts.find(({ id }) => id === fields.strGzqid)
        // Clears the mark on all likes, not just those of the asked page, so `dianzansfyd` turns
        // to "0" for the author.
        if (post?.fbrbh === user.id) for (const like of post.likes) like.isNew = false
        return page(post?.likes ?? [], fields, ({ ygid, dzsj }) => {
          const { ygxm, bmmc, zstp } = personOf(company, ygid)
          return { dzrmc: ygxm, dzbmmc: bmmc, dzsj, dzzstp: zstp }
        })
      },
    },
  }),
}
