import type { WorkCirclePost } from '@/designs/posts/PostMarkup'
import type { Query } from '@/framework/pages'
import { type Reply, type RequestFields, rowsOf, serviceCall, singleRow } from '@/service/call'
import { loginFields } from '@/service/session'
import { given } from '@/utils/util'

/** Where the service writes "暂无" there is nothing, but a text may say so itself. */
const written = <Row extends { nr?: string }>(row: Row): Row => ({ ...given(row), nr: row.nr })

function cleanPost(sent: WorkCirclePost): WorkCirclePost {
  const post = written(sent)
  return {
    ...post,
    zfxx: { returnModel: { value: rowsOf(post.zfxx?.returnModel).map(written) } },
    fhxx: { value: rowsOf(post.fhxx).map(written) },
  }
}

async function postsOf(operation: string, fields: RequestFields): Promise<Reply<WorkCirclePost[]>> {
  const reply = await serviceCall<WorkCirclePost[]>(operation, { ...loginFields(), ...fields })
  return { ...reply, value: rowsOf(reply).map(cleanPost) }
}

/** One page of posts: `Gzqlx` "1" all that the user follows, "3" of the department, "4" kept, "5" own, "6" liked. */
export const getGzqListXxFv = (
  { Gzqlx, strGjz = '' }: { Gzqlx: string; strGjz?: string },
  PageNo = 1,
  PageSize = 10,
) => postsOf('getGzqListXxFv', { Gzqlx, strGjz, PageNo, PageSize })

/** One page of the posts on an object. */
export const getZnjlGzqListXxFv = ({ strBdlb, strBdbh }: Query, PageNo = 1) =>
  postsOf('getZnjlGzqListXxFv', { strBdlb, strBdbh, strGjz: '', PageNo, PageSize: 10 })

/** A single post, without what the pages about one leave out. */
export async function getGzqListXqFv(strGzqid: string): Promise<Reply<WorkCirclePost>> {
  const reply = await postsOf('getGzqListXqFv', { strGzqid })
  return singleRow(reply, post => ({ ...post, fl: '', zfxx: undefined, sfyhd: '0' }))
}

const noChange = { strGzqid: '', strNr: '', strGkfw: '', strHfid: '', strAtrbh: '' }

/**
 * Changes the work circle. `Czlx` 1 adds a post and answers with its id; the others do something with the post
 * `strGzqid`: 2 comments on it, 3 replies to its comment `strHfid`, 4 forwards it, 5 keeps it and 6 no longer, 7 deletes
 * it, 8 deletes the comment, 10 takes the user's like back, 11 likes it.
 */
export const ModifyGzqFv = (
  Czlx: 1 | 2 | 3 | 4 | 5 | 6 | 7 | 8 | 10 | 11,
  change: Partial<typeof noChange>,
) => serviceCall<string>('ModifyGzqFv', { ...loginFields(), Czlx, ...noChange, ...change })

/** Adds a post on an object. */
export const ModifyGzqFv_V1 = ({ strBdlb, strBdbh }: Query, post: { strNr: string; strGkfw: string }) =>
  serviceCall<string>('ModifyGzqFv_V1', {
    ...loginFields(),
    Czlx: 1,
    ...noChange,
    ...post,
    strBdlb,
    strBdbh,
  })

interface PostLike {
  /** Who: name, department and photo. And when. */
  dzrmc?: string
  dzbmmc?: string
  dzzstp?: string
  dzsj?: string
}

/** One page of those who like a post. */
export const GetDzListFv = (strGzqid: string, PageNo: number) =>
  serviceCall<PostLike[]>('GetDzListFv', { ...loginFields(), strGzqid, PageNo, PageSize: 10 })
