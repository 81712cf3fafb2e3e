import type { Company, Subject } from '../company.ts'
import { at, now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { ok, operations, page, refused } from '../operations.ts'
import { picturesOf } from './albums.ts'
import { type Employee, personOf } from './staff.ts'
import { picture, small } from './uploads.ts'

/** A post of the work circle. */
export interface Post {
  id: string
  /** The text, with emoji codes and at most one mention. */
  nr: string
  fbsj: string
  /** The author's employee id. */
  fbrbh: string
  /** "公开" or "本部门". */
  gkfw: string
  /** The object that the post is tied to; for a deal's good news, the deal. */
  bdlb: string
  bdbh: string
  /** Its kind or form, its name, and the form's id. */
  bddxmc: string
  bddxmc2: string
  bddxmc3: string
  /** "成交喜报" = the good news of a deal. */
  fl: string
  /** The mentioned employee's id, or "0". */
  atrbh: string
  pictures: string[]
  files: { wjlj: string; wjmc: string }[]
  /** The post that this one forwards, or "0". */
  zfyyid: string
  comments: Comment[]
  /** Who has read it, likes it, and keeps it (employee ids). The author sees which likes are new. */
  readBy: string[]
  likes: { ygid: string; dzsj: string; isNew?: boolean }[]
  keptBy: string[]
}

interface Comment {
  id: string
  nr: string
  hfsj: string
  hfrbh: string
  atrbh: string
}

declare module '../company.ts' {
  interface Company {
    posts: Post[]
  }
}

/** A post of an employee, now and on nothing, unless `more` says otherwise. */
export const newPost = (company: Company, fbrbh: string, nr: string, more: Partial<Post>): Post => ({
  id: company.newId(),
  nr,
  fbsj: now(),
  fbrbh,
  gkfw: '公开',
  bdlb: '',
  bdbh: '',
  bddxmc: '',
  bddxmc2: '',
  bddxmc3: '',
  fl: '',
  atrbh: '0',
  zfyyid: '0',
  pictures: [],
  files: [],
  comments: [],
  readBy: [fbrbh],
  likes: [],
  keptBy: [],
  ...more,
})

function seedPosts(company: Company): Post[] {
  const [sales, manager, director, trainee, colleague = sales] = company.employees as [
    Employee,
    ...Employee[],
  ]
  const post = (author: Employee | undefined, nr: string, fbsj: string, more: Partial<Post> = {}) =>
    newPost(company, author!.id, nr, { fbsj, ...more })
  const comment = (author: Employee | undefined, nr: string, hfsj: string): Comment => ({
    id: company.newId(),
    nr,
    hfsj,
    hfrbh: author!.id,
    atrbh: '0',
  })
  const form = company.forms[0]!
  const customer = company.customers[0]!
  const record = company.records[0]!

  const flat = post(
    manager,
    '翠湖花园新上一套三居，南北通透，业主急售，欢迎带客户来看！[强]',
    at(-1, '15:20'),
    {
      bdlb: '14',
      bdbh: record.id,
      bddxmc: form.mkmc,
      bddxmc2: record.title,
      bddxmc3: form.id,
      pictures: ['flat-1', 'flat-2', 'flat-3', 'flat-4'].map(picture),
      files: [
        { wjlj: '/uploads/files/price-list.xls', wjmc: '价格对比表.xls' },
        { wjlj: '/uploads/files/floor-plan.pdf', wjmc: '户型说明.pdf' },
      ],
      comments: [
        comment(sales, '下午带客户过去[OK]', at(-1, '15:42')),
        comment(manager, `@[${sales.ygxm}]钥匙在店里`, at(-1, '15:50')),
      ],
      likes: [{ ygid: sales.id, dzsj: at(-1, '16:00') }],
    },
  )
  const offer = post(director, '本月新房团购方案，请转给有意向的客户。', at(-6, '09:00'), {
    pictures: ['building-1', 'building-2'].map(picture),
    files: [{ wjlj: '/uploads/files/offer.docx', wjmc: '团购方案.docx' }],
  })
  return [
    post(
      sales,
      `@[${manager!.ygxm}]${customer.khmc}对翠湖花园很满意，\r\n约了周末复看[握手]`,
      past(0, '08:50'),
      {
        bdlb: '6',
        bdbh: customer.id,
        bddxmc: '客户',
        bddxmc2: customer.khmc,
        atrbh: manager!.id,
      },
    ),
    post(
      director,
      `【喜报】恭喜${sales.ygxm}签下锦绣江南 128 平三居！大家一起加油[胜利][胜利]`,
      past(0, '08:15'),
      {
        bdlb: '21',
        bdbh: '401',
        fl: '成交喜报',
        comments: [comment(trainee, '太厉害了，向您学习[强]', past(0, '08:31'))],
      },
    ),
    post(colleague, '这套性价比很高，有同类需求的客户可以推荐。', at(-1, '17:05'), { zfyyid: flat.id }),
    flat,
    post(trainee, '今天第一次独立带看，收获满满[呲牙]', at(-2, '19:10'), { pictures: [picture('flat-5')] }),
    post(director, '本周例会改到周二上午 9:30，请各店长准时参加。', at(-3, '10:00'), {
      files: [{ wjlj: '/uploads/files/meeting.doc', wjmc: '会议议程.doc' }],
    }),
    post(sales, '雨天路滑，带看的同事注意安全。', at(-4, '07:40'), { gkfw: '本部门' }),
    post(sales, '收到客户送来的锦旗，谢谢大家一起跑的每一趟！[爱心]', at(-5, '18:20'), {
      likes: turnedOver(company, 12).map(({ id }, i) => ({
        ygid: id,
        dzsj: at(-4, `09:${10 + i}`),
        isNew: i > 8,
      })),
    }),
    post(manager, '同类房源业主也可以参考这份资料。', at(-5, '11:00'), { zfyyid: offer.id }),
    offer,
    post(colleague, '这条转得好，大家都看看。', at(-6, '10:30'), { zfyyid: '1' }),
    post(manager, `@[${sales.ygxm}]和@[${trainee!.ygxm}]明天一起去拜访这家公司`, at(-7, '16:00'), {
      bdlb: '18',
      bdbh: '901',
      bddxmc: '企业名录',
      bddxmc2: '杭州云启网络科技有限公司',
      atrbh: sales.id,
    }),
    post(trainee, '今天跟了三组客户，整理了一份笔记：\r\n首付 < 三成的先问公积金 [店里]', at(-8, '12:00')),
    // Written by someone who isn't known any more.
    newPost(company, '1', '新的合同模板，请以此为准。', {
      fbsj: at(-9, '09:00'),
      files: [
        { wjlj: '/uploads/files/A.PDF', wjmc: 'A.PDF' },
        { wjlj: '/uploads/files/README', wjmc: 'README' },
      ],
    }),
    ...Array.from({ length: 12 }, (_, i) =>
      post(i % 3 ? sales : manager, turn(visits, i), at(-10 - i, '14:30'), {
        bdlb: '6',
        bdbh: customer.id,
        bddxmc: '客户',
        bddxmc2: customer.khmc,
      }),
    ),
  ]
}

const visits = ['第一次带看，客户喜欢朝南的户型。', '陪客户看了学校和菜场[OK]', '客户想再比较一下价格。']

/** So many employees, from the second on and over again where the company has fewer. */
const turnedOver = ({ employees }: Company, count: number) =>
  Array.from({ length: count }, (_, i) => turn(employees.slice(1), i))

/** Whether a post is meant for an employee. */
const reaches = (company: Company, post: Post, user: Employee) =>
  post.gkfw === '公开' || personOf(company, post.fbrbh).bmbh === user.bmbh

/** Rows as replies hold lists within a row. */
const listed = <Row>(value: Row[]) => ({ count: value.length, value })

/** A post as the service sends it to an employee. */
function postRow(company: Company, post: Post, user: Employee): object {
  const { pictures, files, comments, readBy, likes, keptBy, ...row } = post
  const author = personOf(company, post.fbrbh)
  const shown = [...pictures, ...picturesOf(company, '4', post.id).map(({ tplj }) => tplj)]
  const forwarded = company.posts.filter(one => one.id === post.zfyyid)
  return {
    ...row,
    fbrmc: author.ygxm || '暂无',
    fbbmmc: author.bmmc || '暂无',
    fbzstp: author.zstp || '暂无',
    sfygj: '1',
    sfytx: '1',
    sfyhd: readBy.includes(user.id) ? '0' : '1',
    tpxx: listed(shown.map(path => ({ tplj: small(path), bigtplj: path }))),
    wjxx: listed(files),
    zfxx: { returnModel: { code: '1000', ...listed(forwarded.map(one => postRow(company, one, user))) } },
    fhxx: listed(
      comments.map(comment => {
        const { ygxm, bmmc, zstp } = personOf(company, comment.hfrbh)
        return { ...comment, gzqid: post.id, hfrmc: ygxm, hfbmmc: bmmc, hfzstp: zstp }
      }),
    ),
    sfsc: keptBy.includes(user.id) ? 1 : 0,
    templikenum: likes.length,
    tempsflike: likes.some(like => like.ygid === user.id) ? '1' : '',
    dianzansfyd: post.fbrbh === user.id && likes.some(({ isNew }) => isNew) ? '1' : '0',
  }
}

/** The asked page of posts, the newest first. */
const postPage = (
  company: Company,
  user: Employee,
  rows: Post[],
  fields: { PageNo: string; PageSize: string },
) =>
  page(
    rows.sort((a, b) => b.fbsj.localeCompare(a.fbsj)),
    fields,
    post => postRow(company, post, user),
  )

export const posts: Subject = {
  tables: { posts: seedPosts },

  counters: {
    gzqvalue: (company, user) =>
      company.posts.filter(post => reaches(company, post, user) && !post.readBy.includes(user.id)).length,
  },

  operations: operations({
    /** `Gzqlx` 1 all that reaches the user, 3 the own department, 4 kept, 5 the user's own, 6 liked. */
    getGzqListXxFv: {
      needs: ['lj', 'strToken', 'Gzqlx', 'strGjz', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        const tabs: Record<string, (post: Post) => boolean> = {
          '1': () => true,
          '3': post => personOf(company, post.fbrbh).bmbh === user.bmbh,
          '4': post => post.keptBy.includes(user.id),
          '5': post => post.fbrbh === user.id,
          '6': post => post.likes.some(like => like.ygid === user.id),
        }
        const rows = company.posts
          .filter(post => reaches(company, post, user) && tabs[fields.Gzqlx]?.(post))
          .filter(post => post.nr.includes(fields.strGjz))
        return postPage(company, user, rows, fields)
      },
    },

    /** The posts on one object. */
    getZnjlGzqListXxFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'strGjz', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        const rows = company.posts.filter(
          post =>
            post.bdlb === fields.strBdlb && post.bdbh === fields.strBdbh && reaches(company, post, user),
        )
        return postPage(company, user, rows, fields)
      },
    },

    getGzqListXqFv: {
      needs: ['lj', 'strToken', 'strGzqid'],
      answer({ company, user, fields }) {
        const post = company.posts.find(({ id }) => id === fields.strGzqid)
        return post ? ok([postRow(company, post, user)]) : refused('0001', '信息不存在')
      },
    },
  }),
}
