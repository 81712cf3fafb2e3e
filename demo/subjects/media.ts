/*
 * Stores the floor plans, videos and attachments that belong to records and other objects, and
 * answers the calls that list, upload, change and delete them. Each item carries the kind and id
 * of its object, and of picks an object's items by that pair. Uploads check a right, hand the file
 * to keepFile and store the path it returns in a new row. Deleting works on the company's own
 * arrays, either one item by id or everything of one object.
 */
import type { Company, Subject } from '../company.ts'
import { now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused, type UploadedFile } from '../operations.ts'
import { mediaRights, wholeList } from './albums.ts'
import { may } from './rights.ts'
import { type Employee, personOf } from './staff.ts'
import { keepFile, picture, small, uploadFields } from './uploads.ts'

/**
 * bdlb and bdbh together say which object an item belongs to, and neither is enough alone. The
 * seeds here write '14' as bdlb with a record's id as bdbh.
 */
interface OfObject {
  id: string
  bdlb: string
  bdbh: string
}

/** A floor plan of a record: its name, remark, rooms, halls, baths, area and orientation. */
interface FloorPlan extends OfObject {
  tplj: string
  tpmc: string
  tpbz: string
  js: string
  jt: string
  jw: string
  mj: string
  cx: string
  /** "2" = the record's cover. */
  blz3: string
}

interface Video extends OfObject {
  splj: string
  /** Its type. */
  splx: string
  /** Width, height, "0" when it isn't upright, and the path of its cover. */
  blz1: string
  blz2: string
  blz3: string
  blz4: string
}

interface Attachment extends OfObject {
  wjmc: string
  /** Its size in KB. */
  wjdx: string
  wjlj: string
  wjlx: string
  wjbz: string
  djrbh: string
  djsj: string
}

declare module '../company.ts' {
  interface Company {
    floorPlans: FloorPlan[]
    videos: Video[]
    /** Newest first. */
    attachments: Attachment[]
    /** How many videos the company may store. */
    videoLimit: number
  }
}

/**
 * Name and size, parted by a space, so a name can't contain one. 物业说明 ends in a space, which makes
 * its size ''.
 */
const files = [
  '委托合同.pdf 212',
  '客厅实拍.png 96',
  '看房视频.mp4 23',
  '业主语音.wav 32',
  '产证复印件.JPG 180',
  '物业说明 ',
  '看房须知.txt 1',
]

function seedAttachments(company: Company): Attachment[] {
  const [first, ...others] = company.records
  const file = (bdbh: string, i: number): Attachment => {
    const [wjmc, wjdx] = turn(files, i).split(' ') as [string, string]
    // The test is case-sensitive: 客厅实拍.png gets a path from picture, while 产证复印件.JPG stays among
    // the files. The path keeps the ending that wjmc loses.
    const folder = wjmc.endsWith('.png') ? 'pics' : 'files'
    return {
      id: company.newId(),
      bdlb: '14',
      bdbh,
      wjmc: wjmc.replace(/\.\w+$/, ''),
      wjdx,
      wjlj: folder === 'pics' ? picture(`flat-${i}`) : `/uploads/files/${wjmc}`,
      wjlx: i % 2 ? '其他' : '合同',
      wjbz: '',
      djrbh: turn(company.employees, i * 5).id,
      djsj: past(-i, '16:20'),
    }
  }
  // Twelve files on the first record are more than the six that mediaSections shows. Of the other
  // records one in three gets a file, and i counts anew after the filter.
  return [
    ...Array.from({ length: 12 }, (_, i) => file(first!.id, i)),
    ...others.filter((_, i) => i % 3 === 0).map((one, i) => file(one.id, i)),
  ]
}

/**
 * Gives a new array of the same row objects. Changing a row therefore changes the table, as
 * UpdateHxTpxxFv does, but removing one from the result doesn't, which is why clear goes back to
 * the table.
 */
export const of = <Row extends OfObject>(rows: Row[], bdlb: string, bdbh: string) =>
  rows.filter(one => one.bdlb === bdlb && one.bdbh === bdbh)

const floorPlanFields = ['strTpmc', 'strBz', 'strMj', 'strCx', 'strJs', 'strJt', 'strJw'] as const

/**
 * The id and the picture's path are not among these columns, so UpdateHxTpxxFv can assign the
 * result over a stored row without losing them.
 */
const floorPlan = (fields: Record<(typeof floorPlanFields)[number], string>) => ({
  tpmc: fields.strTpmc,
  tpbz: fields.strBz,
  mj: fields.strMj,
  cx: fields.strCx,
  js: fields.strJs,
  jt: fields.strJt,
  jw: fields.strJw,
})

export function addAttachment(
  company: Company,
  user: Employee,
  { strBdlb: bdlb, strBdbh: bdbh }: { strBdlb: string; strBdbh: string },
  file: UploadedFile,
  more: Partial<Attachment>,
) {
  // Both checks come before keepFile, so a refused upload stores no file.
  if (!may(company, user, '附件', '上传')) return refused('1001', '该用户没有上传附件权限')
  if (!bdbh) return refused('0001', '没有这条信息')
  // more is spread last, so what an upload knows replaces the blanks and what it leaves out stays
  // ''. The row then goes to the front, as the table is kept newest first.
  const row: Attachment = {
    id: company.newId(),
    bdlb,
    bdbh,
    wjmc: '',
    wjdx: '',
    wjlj: keepFile(company, file),
    wjlx: '',
    wjbz: '',
    djrbh: user.id,
    djsj: now(),
    ...more,
  }
  company.attachments.unshift(row)
  return ok(row.wjlj)
}

/**
 * djrbh is taken out of the row and comes back together with the uploader's name and department. A
 * size that isn't known, stored as '', goes out as null.
 */
export const attachmentRow = (company: Company, { djrbh, ...row }: Attachment) => {
  const { ygxm, bmbh, bmmc } = personOf(company, djrbh)
  const owner = { djrbh, djrmc: ygxm, djmdbh: bmbh, djmdmc: bmmc }
  return { ...row, ...owner, wjdx: row.wjdx || null, blz1: null, blz2: null, blz3: null, blz4: null }
}

/** What a record's page shows of its videos and attachments. */
export const mediaSections = (company: Company, bdlb: string, bdbh: string) => ({
  znjlspxx: videoSection(company, bdlb, bdbh).returnModel,
  znjlfjxx: page(of(company.attachments, bdlb, bdbh), { PageNo: '1', PageSize: '6' }, one =>
    attachmentRow(company, one),
  ).returnModel,
})

/**
 * Shows at most the first six videos. An object without videos gets none() rather than an empty
 * list.
 */
function videoSection(company: Company, bdlb: string, bdbh: string) {
  const rows = of(company.videos, bdlb, bdbh).slice(0, 6)
  return rows.length ? ok(rows) : none()
}

const kinds = {
  '0': 'objectPictures',
  '1': 'attachments',
  '2': 'floorPlans',
  '4': 'videos',
} as const

/** Deletes one item by its kind and id. */
const deletion = operations({
  DeleteWjxxFv: {
    at: 'filehost',
    needs: ['lj', 'strToken', 'strLx', 'strId', 'strMacdz', 'strZjmc'],
    answer({ company, user, fields }) {
      // strLx picks the table through kinds, and rows is that table itself, so the splice changes
      // the company's data. findIndex gives -1 for an unknown id, and without the check splice(-1,
      // 1) would remove the last row.
      const rows: OfObject[] = company[kinds[fields.strLx as keyof typeof kinds]]
      const place = rows.findIndex(one => one.id === fields.strId)
      if (place < 0) return refused('0002', '记录不存在，无法删除!')
      if (!may(company, user, '图片', '删除')) return refused('0001', '该用户没有删除权限')
      rows.splice(place, 1)
      return ok()
    },
  },
}).DeleteWjxxFv!

/** Deletes all items of one object. */
function clear(rows: OfObject[], { strBdlb, strBdbh }: { strBdlb: string; strBdbh: string }) {
  // The rows to delete are collected first, since splicing the table while walking it would skip
  // the row after each removed one. Finding nothing to delete counts as a failure.
  const going = of(rows, strBdlb, strBdbh)
  for (const one of going) rows.splice(rows.indexOf(one), 1)
  return going.length ? ok() : refused('0001', '删除失败')
}

export const media: Subject = {
  tables: {
    // The six records get 3, 0, 1, 3, 0 and 1 plans, which covers several, none and one. The first
    // plan of a record is its cover, and a third one has nothing but its picture.
    floorPlans: company =>
      company.records.slice(0, 6).flatMap(({ id: bdbh }, i) =>
        Array.from({ length: [3, 0, 1][i % 3]! }, (_, k): FloorPlan => ({
          id: company.newId(),
          bdlb: '14',
          bdbh,
          tplj: picture(`plan-${k}`),
          tpmc: ['三室两厅南北通透', '默认空', ''][k]!,
          tpbz: k ? '' : '主卧朝南',
          js: k === 2 ? '' : '3',
          jt: k === 2 ? '' : '2',
          jw: k === 2 ? '' : '1',
          mj: k === 2 ? '' : '128㎡',
          cx: k === 2 ? '' : '南',
          blz3: k ? '0' : '2',
        })),
      ),
    // The eight records get 4, 0, 1 and 2 videos, then the same again, 14 altogether.
    videos: company =>
      company.records.slice(0, 8).flatMap(({ id: bdbh }, i) =>
        Array.from({ length: [4, 0, 1, 2][i % 4]! }, (_, k): Video => ({
          id: company.newId(),
          bdlb: '14',
          bdbh,
          splj: '/uploads/files/room.mp4',
          splx: k ? '室内' : '',
          blz1: '480',
          blz2: '270',
          blz3: '0',
          // The service makes the cover some time after the upload.
          blz4: k === 1 ? '' : small(picture(`flat-${i + k + 1}`)),
        })),
      ),
    attachments: seedAttachments,
    // A limit of 0 makes SpLimitInfoFv refuse even while no video is stored.
    videoLimit: ({ dbid }) => (dbid === '10858' ? 0 : 100),
  },

  operations: {
    ...operations({
      GetHxtCxByIdFv: {
        needs: ['lj', 'strToken', 'strBdbh', 'strBdlb'],
        answer: () => ok(['南', '北', '东', '西', '南北', '东南'].map(mc => ({ mc }))),
      },

      GetZnjlHxTpxxByIdFv: {
        needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid'],
        answer: ({ company, user, fields }) =>
          wholeList(company, user, of(company.floorPlans, fields.strBdlb, fields.strBdbh)),
      },

      AddImageForAndroidHxtFv: {
        at: 'filehost',
        needs: [...uploadFields, ...floorPlanFields],
        answer({ company, user, fields, file }) {
          // The right is checked before the file is kept. A new plan starts with blz3 '0', so an
          // upload doesn't move the cover.
          if (!may(company, user, '图片', '上传')) return refused('1001', '该用户没有上传图片权限')
          const { strBdlb: bdlb, strBdbh: bdbh } = fields
          const tplj = keepFile(company, file)
          company.floorPlans.push({
            id: company.newId(),
            bdlb,
            bdbh,
            tplj,
            ...floorPlan(fields),
            blz3: '0',
          })
          return ok(tplj)
        },
      },

      UpdateHxTpxxFv: {
        needs: ['lj', 'strToken', 'strId', ...floorPlanFields, 'strSffm', 'strBdlb', 'strBdbh'],
        answer({ company, user, fields }) {
          // The plan has to belong to the object named in the request; an id from another object
          // is refused like a missing one.
          const plans = of(company.floorPlans, fields.strBdlb, fields.strBdbh)
          const row = plans.find(one => one.id === fields.strId)
          if (!row || !may(company, user, '图片', '上传')) return refused('0001', '修改失败')
          // It comes as it was stored, or switched on or off.
          const isCover = ['1', '2'].includes(fields.strSffm)
          // The old cover is cleared before the row is written, because the row is itself one of
          // plans and would otherwise lose its new mark. That leaves the object with one cover.
          // Another value of strSffm unmarks just this row, after which there may be no cover.
          if (isCover) for (const one of plans) one.blz3 = '0'
          Object.assign(row, floorPlan(fields), { blz3: isCover ? '2' : '0' })
          return ok()
        },
      },

      GetZnjlSpxxByIdFv_V1: {
        needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid'],
        answer: ({ company, user, fields }) =>
          wholeList(company, user, of(company.videos, fields.strBdlb, fields.strBdbh)),
      },
      GetZnjlSpxxByIdFv_V2: {
        needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid', 'PageNo'],
        answer: ({ company, fields }) => videoSection(company, fields.strBdlb, fields.strBdbh),
      },

      SpLimitInfoFv: {
        needs: ['lj', 'strToken', 'strDbid'],
        // Counts the videos of the whole company, not of one record. With a limit of 100, 99
        // stored videos pass and 100 are refused.
        answer: ({ company }) =>
          company.videos.length < company.videoLimit ? ok() : refused('0001', '公司的视频数量已达上限'),
      },

      AddVideoForAndroidFv: {
        at: 'filehost',
        needs: [...uploadFields, 'strPlat', 'strIsPortrait', 'strOrientation', 'strSplx', 'strDkh'],
        answer({ company, user, fields, file }) {
          if (!mediaRights(company, user).xzqx) return refused('1001', '该用户没有上传视频权限')
          const splj = keepFile(company, file)
          // Width, height and cover stay '' at this point, and strIsPortrait goes into blz3 as it
          // comes.
          company.videos.push({
            id: company.newId(),
            bdlb: fields.strBdlb,
            bdbh: fields.strBdbh,
            splj,
            splx: fields.strSplx,
            blz1: '',
            blz2: '',
            blz3: fields.strIsPortrait,
            blz4: '',
          })
          return ok(splj)
        },
      },

      GetZnjlwjxxByIdFv: {
        needs: ['lj', 'strToken', 'strJlid', 'strBdid', 'PageNo', 'PageSize'],
        answer({ company, user, fields }) {
          // The right depends on the module of the form, so strBdid has to name a known form;
          // otherwise the same refusal follows. The files are then looked up under the fixed bdlb
          // '14'.
          const form = company.forms.find(one => one.id === fields.strBdid)
          if (!form || !may(company, user, form.mkmc, '查看')) return refused('1001', '没有查看权限')
          return page(of(company.attachments, '14', fields.strJlid), fields, one =>
            attachmentRow(company, one),
          )
        },
      },

      AddFileForAndroidFv_V1: {
        at: 'filehost',
        needs: [...uploadFields, 'strTpmc', 'strBz', 'strLx', 'strWjdx'],
        answer: ({ company, user, fields, file }) =>
          addAttachment(company, user, fields, file, {
            wjmc: fields.strTpmc,
            wjbz: fields.strBz,
            wjlx: fields.strLx,
            wjdx: fields.strWjdx,
          }),
      },
      AddFjVideoForAndroidFv: {
        at: 'filehost',
        needs: [...uploadFields, 'strSplx', 'strDkh'],
        // Just the type is passed on, so name and size stay '' and attachmentRow shows the size as
        // null.
        answer: ({ company, user, fields, file }) =>
          addAttachment(company, user, fields, file, { wjlx: fields.strSplx }),
      },

      DeleteTpFv: {
        at: 'filehost',
        needs: ['lj', 'strToken', 'strBdlb', 'strBdbh'],
        answer: ({ company, fields }) => clear(company.objectPictures, fields),
      },
      DeleteFjFv: {
        at: 'filehost',
        needs: ['lj', 'strToken', 'strBdlb', 'strBdbh'],
        answer: ({ company, fields }) => clear(company.attachments, fields),
      },
    }),
    DeleteWjxxFv: deletion,
    /** The same for viewings, visits and process steps. */
    DeleteTpWjxxFv: deletion,
  },
}
