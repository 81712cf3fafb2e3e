/*
 * Keeps the applications that employees file and takes them through review, from filing and
 * changing to the decision of each node and deletion. A new application copies the nodes of its
 * type, and its overall state is worked out from those nodes each time instead of being stored.
 * Nodes are decided in order, and a decision can be revised until the next node has been decided.
 * Field values are kept by field name, with a second entry for the id behind a link, while
 * attached files stand in the company's attachments under category "13" and the application's id.
 * Seeding needs the types, employees, customers, records and attachments to be there first.
 */
import type { Company, Subject } from '../company.ts'
import { at, isBetween, now, past } from '../dates.ts'
import {
  chunkNames,
  exampleValues,
  type Field,
  isLink,
  linkId,
  sentValues,
  turn,
  writeValues,
} from '../formFields.ts'
import { Misuse, none, ok, operations, page, refused } from '../operations.ts'
import { type ApplicationType, fieldRows, typeOf } from './applicationTypes.ts'
import { addAttachment, of } from './media.ts'
import { objectOf } from './objects.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'
import { picture } from './uploads.ts'

export interface ReviewNode {
  /**
   * Made anew for each application, so that a decision needs to send just this id to find both the
   * node and its application.
   */
  id: string
  zdmc: string
  /**
   * The position matters as well: rows report the right to review by place, from `bshqx1` to
   * `bshqx5`.
   */
  reviewers: string[]
  /** "0" pending, "1" passed, "2" rejected; who said so, when and why. */
  sfsh: string
  shrbh: string
  shsj: string
  yjjy: string
}

export interface Application {
  id: string
  /** Its type. */
  lxid: string
  /** The object that it is about; empty for many. */
  bdlb: string
  bdbh: string
  /** Who applies, and who entered it. */
  sqrbh: string
  djrbh: string
  sqsj: string
  /**
   * By field name. A link has two entries: its text under the name and the id under
   * `linkId(name)`.
   */
  values: Record<string, string>
  /**
   * In the order of review, which the checks on turns and locks read from the position in this
   * list.
   */
  nodes: ReviewNode[]
  /** Who else is told of it. */
  copies: string[]
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    applications: Application[]
  }
}

/**
 * An opinion alone doesn't count: a node with `yjjy` but `sfsh` "0" is still pending.
 */
const isReviewed = ({ sfsh }: ReviewNode) => sfsh !== '0'

/** An application without nodes stays as it was filed. */
function stateOf({ nodes }: Application) {
  // Needed as a case of its own, since `every` is true for an empty list and would report the
  // application as passed.
  if (!nodes.length) return ''
  // One rejection decides the whole, whatever the others say: "1", "2", "0" gives "2", while "1",
  // "1", "0" gives "0".
  if (nodes.some(({ sfsh }) => sfsh === '2')) return '2'
  return nodes.every(({ sfsh }) => sfsh === '1') ? '1' : '0'
}

/** A node's turn comes when those before it have passed. */
const mayReview = ({ nodes }: Application, node: ReviewNode, { id }: Employee) =>
  node.reviewers.includes(id) && nodes.slice(0, nodes.indexOf(node)).every(({ sfsh }) => sfsh === '1')

/**
 * A decision is fixed once a later node has built on it. With "1", "1", "0" the first node is
 * locked, but the second can still be changed.
 */
const isLocked = ({ nodes }: Application, node: ReviewNode) =>
  nodes.slice(nodes.indexOf(node) + 1).some(isReviewed)

/**
 * The spread makes new node objects, so that decisions don't end up in the type. The `reviewers`
 * array is still the type's own and must not be changed in place.
 */
const newNodes = (company: Company, { nodes }: ApplicationType): ReviewNode[] =>
  nodes.map(node => ({ ...node, id: company.newId(), sfsh: '0', shrbh: '', shsj: '', yjjy: '' }))

/** How far the first ones have come: a letter for each node, "?" pending with an opinion. */
const progress = ['', '1', '11', '2', '1?', '111', '?', '12']

function seedApplications(company: Company): Application[] {
  const types = company.applicationTypes.slice(0, 3)
  // The code below reads types by fixed positions, so a company without types stops here.
  if (!types.length) return []
  const [me, manager, director, , , noPhoto, , , , longDepartment] = company.employees
  const applicants = [me!, manager!, longDepartment!, noPhoto!]

  const application = (i: number, applicant: Employee, [bdlb, bdbh]: [string, string]): Application => {
    // Mostly the first two types: i = 0 and 3 give the second, 1 and 2 the first, and 6 the third,
    // which has no nodes.
    const type = types[i % 7 === 6 ? 2 : i % 3 ? 0 : 1]!
    const nodes = newNodes(company, type)
    // Letters beyond the type's nodes are dropped: "12" passes the first node and rejects the
    // second, but on a type with one node it just passes. A "?" is stored as "0" with a reviewer,
    // a time and an opinion, which keeps the node pending.
    for (const [k, state] of [...turn(progress, i)].entries())
      if (nodes[k])
        Object.assign(nodes[k], {
          sfsh: state === '?' ? '0' : state,
          shrbh: nodes[k].reviewers[0],
          shsj: past(-i, `1${k}:20`),
          yjjy: { '1': k ? '' : '同意', '2': '金额与合同不符', '?': '请补充合同首页' }[state],
        })
    const values = exampleValues(company, type.fields, i)
    // Runs after the example values are made, because it replaces the text of each link and adds
    // the id that belongs to it.
    for (const field of type.fields.filter(isLink)) chooseLink(company, values, field, i)
    // Some say nothing of what they are for.
    if (i % 5 === 4) for (const { name, txfs } of type.fields) if (txfs === '大文本') values[name] = ''
    return {
      id: company.newId(),
      lxid: type.id,
      bdlb,
      bdbh,
      sqrbh: applicant.id,
      djrbh: i % 4 === 1 ? manager!.id : applicant.id,
      sqsj: at(-i - 1, '09:30'),
      values,
      nodes,
      copies: i % 3 === 1 ? [me!.id, director!.id] : [],
    }
  }

  const [flat] = company.records
  const objects: [string, string][] = [
    ['', ''],
    ['6', company.customers[0]!.id],
    ['14', company.records[1]!.id],
    ['18', '901'],
  ]
  // The first dozen are all by the first employee, on changing objects; the second dozen are by
  // changing applicants, all on the first record, which gives that record a list of its own.
  const applications = [
    ...Array.from({ length: 12 }, (_, i) => application(i, me!, turn(objects, i))),
    ...Array.from({ length: 12 }, (_, i) => application(i, turn(applicants, i + 1), ['14', flat!.id])),
  ]
  // Has to come before the sort, so that these four are the first employee's applications for i =
  // 0 to 3. They get files of several kinds, pictures and others.
  for (const { id: bdbh, sqrbh: djrbh, sqsj: djsj } of applications.slice(0, 4))
    for (const [wjmc, wjlj] of [
      ['合同扫描件', picture('plan-1')],
      ['现场照片', picture('flat-2')],
      ['付款计划', '/uploads/files/付款计划.xls'],
      ['身份证复印件', '/uploads/files/身份证.JPG'],
    ] as const)
      company.attachments.push({
        ...{ id: company.newId(), bdlb: '13', bdbh, wjmc, wjlj, wjdx: '', wjlx: '', wjbz: '', djrbh, djsj },
      })
  // Compares the times as text. The sort is stable, so that applications of the same time keep the
  // order in which they were made.
  return applications.sort((a, b) => b.sqsj.localeCompare(a.sqsj))
}

function chooseLink(company: Company, values: Record<string, string>, field: Field, i: number) {
  // A link with `nbdid` points to a record of that form, one without it to a customer. The same
  // test chooses between "14" and "6" wherever a link is resolved.
  const choice = field.nbdid
    ? company.records.filter(one => one.bdid === field.nbdid).map(one => [one.id, one.title])
    : company.customers.map(one => [one.id, one.khmc])
  const [id, text] = turn(choice, i)
  Object.assign(values, { [field.name]: text, [linkId(field.name)]: id })
}

/** Links are sent as the id alone. */
function write(company: Company, values: Record<string, string>, sent: Record<string, string>, all: Field[]) {
  const named = Object.entries(sent).map(([name, value]) => {
    // Every name sent must be one of the type's fields, since the lookup is not checked.
    const field = all.find(one => one.name === name)!
    // An empty value goes through as it is, even for a link, so that no record is looked up for
    // it.
    if (!value || !isLink(field)) return [name, value]
    const text = objectOf(company, field.nbdid ? '14' : '6', value).gldxnr
    // Thrown before anything is written, so one bad link leaves all the stored values as they
    // were.
    if (!text) throw new Misuse(`"${name}" links to a record, and there is none with the id "${value}"`)
    // A link is passed on as its text and id joined by "&", such as "title&123" for the id "123".
    return [name, `${text}&${value}`]
  })
  writeValues(values, Object.fromEntries(named), all)
}

/** Who did something, as rows name people. */
function person(company: Company, role: 'sq' | 'dj', id: string) {
  // The role becomes the prefix of the keys: "sq" gives `sqrbh` and `sqrmc`, "dj" gives `djrbh`
  // and `djrmc`. Empty names and pictures turn into null, but the department's id is passed on as
  // it is.
  const { ygxm, bmbh, bmmc, zstp } = personOf(company, id)
  return {
    [`${role}rbh`]: id,
    [`${role}rmc`]: ygxm || null,
    [`${role}bmbh`]: bmbh,
    [`${role}bmmc`]: bmmc || null,
    [`${role}rzstp`]: zstp || null,
  }
}

/** What the list and the detail have in common. */
function applicationRow(company: Company, user: Employee, application: Application) {
  const { id, lxid, bdlb, bdbh, sqrbh, djrbh, sqsj, values, nodes } = application
  const { lcmc, fields } = typeOf(company, lxid)!
  const { gldxlx, gldxnr, newbdid, sfygj, sfytx } = objectOf(company, bdlb, bdbh)
  // The first long text among the type's fields stands for the whole application in lists, as
  // `blz4`; a type without one, or an empty value, gives null.
  const description = fields.find(({ txfs }) => txfs === '大文本')
  // `bshqx1` to `bshqx5` follow the places in a node's `reviewers`. With [director, manager], the
  // manager gets "True" in `bshqx2` alone, and not before the earlier nodes have passed. A decided
  // node can still say "True"; `nshsl` 1 is what tells that it is locked.
  return {
    id,
    lcmc,
    sfsh: stateOf(application),
    nysh: nodes.filter(isReviewed).length,
    ...person(company, 'sq', sqrbh),
    ...person(company, 'dj', djrbh),
    sqsj,
    djsj: sqsj,
    glsfsh: nodes[0]?.sfsh ?? '',
    blz4: (description && values[description.name]) || null,
    bdlb,
    bdbh,
    gldxnr,
    newbdid,
    newbdmc: gldxlx,
    sfygj,
    sfytx,
    gllclist: nodes.map(node => ({
      id: node.id,
      zdmc: node.zdmc,
      sfsh: Number(node.sfsh),
      shrmc: personOf(company, node.shrbh).ygxm || null,
      shsj: node.shsj || null,
      yjjy: node.yjjy || null,
      nshsl: isLocked(application, node) ? 1 : 0,
      ...Object.fromEntries(
        [0, 1, 2, 3, 4].map(place => [
          `bshqx${place + 1}`,
          node.reviewers[place] === user.id && mayReview(application, node, user) ? 'True' : 'False',
        ]),
      ),
    })),
  }
}

/**
 * The detail uses this to split the fields into two lists, so each field lands in exactly one of
 * them.
 */
const isLong = ({ txfs }: Field) => ['大文本', '富文本'].includes(txfs)

/** A field with its value, which of a linked record or customer is the id. */
function shownField(company: Company, values: Record<string, string>, field: Field) {
  const value = values[field.name] ?? ''
  // Stays empty for a link that nobody has filled in, in which case the category is left empty
  // too.
  const id = isLink(field) ? values[linkId(field.name)] : ''
  const bdlb = id ? (field.nbdid ? '14' : '6') : ''
  const { gldxnr, newbdid, gldxlx: newbdmc, sfygj, sfytx } = objectOf(company, bdlb, id ?? '')
  // `zdvalue` is the id for a filled link, but `zdmclength` counts the name and the shown text:
  // "用印份数" with "2" gives 5.
  return {
    zdmc: field.name,
    zdvalue: id || value || null,
    zdmclength: (field.name + value).length,
    sfrq: field.txfs === '日期' ? 1 : 0,
    ...{ bdlb, gldxnr, newbdid, newbdmc, sfygj, sfytx },
  }
}

const find = ({ applications }: Company, id: string) => applications.find(one => one.id === id)

/**
 * The right is checked against the applicant, not against whoever entered the application.
 */
const mayDo = (company: Company, user: Employee, right: string, { sqrbh }: Application) =>
  may(company, user, '我的申请', right, sqrbh)

/**
 * Any one of three is enough: the right to see the applicant's applications, a copy, or a place
 * among the reviewers. A reviewer sees it even before the turn has come.
 */
const maySee = (company: Company, user: Employee, one: Application) =>
  mayDo(company, user, '查看', one) ||
  one.copies.includes(user.id) ||
  one.nodes.some(({ reviewers }) => reviewers.includes(user.id))

/**
 * Without nodes the state is "" and not "0", so such an application waits for nobody.
 */
const waitsFor = (user: Employee, one: Application) =>
  stateOf(one) === '0' && one.nodes.some(node => !isReviewed(node) && mayReview(one, node, user))

const uploadFields = ['strDbid', 'lj', 'strToken', 'strBdlb', 'strBdbh', 'file'] as const

export const applications: Subject = {
  tables: { applications: seedApplications },

  operations: operations({
    GetWdsqListFv: {
      needs: [
        ...(['lj', 'strToken', 'strBmlx', 'strBmbh', 'strYgbh', 'strRqlx', 'strKssj', 'strJssj'] as const),
        ...(['strSfsh', 'strMysp', 'strMycs', 'strGjz', 'strGjzlx', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '我的申请', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const { strBmlx, strRqlx, strKssj, strJssj, strSfsh, strGjz, strGjzlx } = fields
        if (strGjzlx !== 'lcmc') throw new Misuse(`Applications can't be searched by "${strGjzlx}"`)
        const found = company.applications.filter(one => {
          // `strBmlx` says whether the staff filter looks at the applicant or at who entered it;
          // any other value tries both, and one match is enough.
          const people = { sqrbh: [one.sqrbh], djrbh: [one.djrbh] }[strBmlx] ?? [one.sqrbh, one.djrbh]
          // An empty filter lets everything through. In `strSfsh`, "3" asks for what waits for
          // this user and the others compare the state, where an application without nodes counts
          // as "0".
          return (
            maySee(company, user, one) &&
            people.some(id => isOneOf(company, id, fields)) &&
            (!strRqlx || isBetween(one.sqsj, strKssj, strJssj)) &&
            (!strSfsh || (strSfsh === '3' ? waitsFor(user, one) : (stateOf(one) || '0') === strSfsh)) &&
            (!fields.strMysp || waitsFor(user, one)) &&
            (!fields.strMycs || one.copies.includes(user.id)) &&
            typeOf(company, one.lxid)!.lcmc.includes(strGjz.trim())
          )
        })
        return page(found, fields, one => applicationRow(company, user, one))
      },
    },

    GetWdsqListByBdldFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '我的申请', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const found = company.applications.filter(
          one => one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh,
        )
        return page(found, fields, one => applicationRow(company, user, one))
      },
    },

    GetWdsqXqFv: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        const found = find(company, fields.strId)
        if (!found) return none()
        const all = typeOf(company, found.lxid)!.fields
        // Both lists keep the order of the type's fields. The long ones are cut down to name and
        // value below.
        const shown = (long: boolean) =>
          all.filter(one => isLong(one) === long).map(one => shownField(company, found.values, one))
        return ok([
          {
            ...applicationRow(company, user, found),
            glzdxwb: shown(false),
            glzddwb: shown(true).map(({ zdmc, zdvalue }) => ({ zdmc, zdvalue })),
            glfjdt: of(company.attachments, '13', found.id).map(({ wjlj, wjmc }) => ({ wjlj, wjmc })),
          },
        ])
      },
    },

    AddWdsqFv: {
      needs: [
        ...(['lj', 'strToken', 'strId', 'strBdlb', 'strBdbh', 'strSqbmbh', 'strSqrbh'] as const),
        ...chunkNames('', 4),
      ],
      answer({ company, user, fields }) {
        const type = typeOf(company, fields.strId)
        if (!type) return refused('0001', '该申请类型已停用')
        // Asked without an applicant, so this is the general right to file; the applicant may be
        // another employee than the user who enters it.
        if (!may(company, user, '我的申请', '新增')) return refused('1001', '没有新增申请权限')
        const application: Application = {
          id: company.newId(),
          lxid: type.id,
          bdlb: fields.strBdlb,
          bdbh: fields.strBdbh,
          sqrbh: fields.strSqrbh,
          djrbh: user.id,
          sqsj: now(),
          values: {},
          nodes: newNodes(company, type),
          copies: [],
        }
        // Comes before the application is added to the list: if a link is wrong, this throws and
        // no half-filled application is left behind.
        write(company, application.values, sentValues(fields, '', 4, type.fields), type.fields)
        // Added at the front, which keeps the list newest first without sorting again.
        company.applications.unshift(application)
        // The id goes back to the caller, as files are uploaded in requests of their own that name
        // their object by it.
        return ok(application.id)
      },
    },

    /** Stores what an application comes with. */
    AddWjjlForAndroidFv: {
      at: 'filehost',
      needs: [...uploadFields, 'strWjlx', 'strWjmc', 'strWjms'],
      answer: ({ company, user, fields, file }) =>
        addAttachment(company, user, fields, file, {
          wjmc: fields.strWjmc,
          wjlx: fields.strWjlx,
          wjbz: fields.strWjms,
        }),
    },

    GetSqjlZdByIdFv: {
      needs: ['lj', 'strToken', 'strSqid'],
      answer({ company, fields }) {
        const found = find(company, fields.strSqid)
        if (!found) return none()
        // For a link, the shown text goes into `zdvalue` and the id into `gldxid`; other fields
        // get an empty `gldxid`. Both replace what the blank form has there.
        const stored = (field: Field) => ({
          zdvalue: found.values[field.name] || null,
          gldxid: (isLink(field) && found.values[linkId(field.name)]) || '',
        })
        return ok(fieldRows(typeOf(company, found.lxid)!, stored))
      },
    },

    /** Changes only the fields that it is sent. */
    UpdateWdsqFv: {
      needs: ['lj', 'strToken', 'strSqid', ...chunkNames('', 4)],
      answer({ company, user, fields }) {
        const found = find(company, fields.strSqid)
        // An unknown id and a missing right get the same reply.
        if (!found || !mayDo(company, user, '修改', found)) return refused('0001', '没有修改申请权限')
        // One decided node is enough to stop changes, since a reviewer has judged the values as
        // they were. Setting that node back to "0" allows them again.
        if (found.nodes.some(isReviewed)) return refused('0003', '审核节点已经生效，不能修改')
        const all = typeOf(company, found.lxid)!.fields
        write(company, found.values, sentValues(fields, '', 4, all), all)
        // Written out in full because this reply carries a message of its own.
        return { returnModel: { code: '1000', message: '申请修改成功', value: '' } }
      },
    },

    /** The decision of one node: "0" pending again, "1" passed, "2" rejected. */
    ShWdsqFv: {
      needs: ['lj', 'strToken', 'strId', 'strSfsh', 'strYjjy'],
      answer({ company, user, fields: { strId, strSfsh: sfsh, strYjjy: yjjy } }) {
        if (!['0', '1', '2'].includes(sfsh)) throw new Misuse(`"${sfsh}" is no decision`)
        // The request names the node, not the application, so the application is found through its
        // nodes.
        const application = company.applications.find(({ nodes }) => nodes.some(({ id }) => id === strId))
        const node = application?.nodes.find(({ id }) => id === strId)
        // Three conditions: the user reviews this node, all earlier ones have passed, and no later
        // one is decided. A node that already has a decision is not refused for that, which is how
        // a reviewer can revise it.
        if (!node || !mayReview(application!, node, user) || isLocked(application!, node))
          return refused('0001', '审核失败')
        // Setting a node back to "0" also records who did it and when, but the node counts as
        // pending again.
        Object.assign(node, { sfsh, yjjy, shrbh: user.id, shsj: now() })
        return ok()
      },
    },

    /** Deletes an application, with its files. */
    DelWdsqFv: {
      at: 'filehost',
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        const found = find(company, fields.strId)
        if (!found || !mayDo(company, user, '删除', found)) return refused('0001', '删除失败')
        company.applications = company.applications.filter(one => one !== found)
        // Both parts must match for a file to go: category "13" and this application's id. Files
        // of other categories stay, even under an equal id.
        company.attachments = company.attachments.filter(one => one.bdlb !== '13' || one.bdbh !== found.id)
        return ok()
      },
    },
  }),
}
