import type { Company, Subject } from '../company.ts'
import { now } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, refused, type UploadedFile } from '../operations.ts'
import { may } from './rights.ts'
import type { Employee } from './staff.ts'
import { keepFile, picture, small, uploadFields } from './uploads.ts'

/** A picture that belongs to an object, such as a follow-up ("26") or a record ("14"). */
interface ObjectPicture {
  id: string
  bdlb: string
  bdbh: string
  /** Its theme. */
  tpmc: string
  tpbz: string
  tplj: string
  /** "1" = the cover of its object. */
  sffm: string
  djrbh: string
  djsj: string
}

declare module '../company.ts' {
  interface Company {
    objectPictures: ObjectPicture[]
    /**
     * The themes that pictures and files are filed under, by category; "视频类型" are those of videos. An object's own
     * stand under both, such as "30/1024".
     */
    mediaThemes: Record<string, string[]>
  }
}

export const picturesOf = (company: Company, bdlb: string, bdbh: string) =>
  company.objectPictures.filter(one => one.bdlb === bdlb && one.bdbh === bdbh)

/** What lists of pictures, videos and files say of the user's rights, whatever their code. */
export const mediaRights = (company: Company, user: Employee) => ({
  xzqx: may(company, user, '图片', '上传') ? 1 : 0,
  scqx: may(company, user, '图片', '删除') ? 1 : 0,
})

/** All rows in one reply, with the rights; a list without rows says that there are none. */
export const wholeList = (company: Company, user: Employee, rows: unknown[]) =>
  rows.length ? ok(rows, mediaRights(company, user)) : refused('0001', '暂无数据', mediaRights(company, user))

/** The categories whose themes come as one text, and the field that holds it. */
const joined: Record<string, string> = { '14': 'tpflmc', '30': 'tpmc', '30fj': 'wjmc', '31': 'tpmc' }

function seedPictures(company: Company): ObjectPicture[] {
  const themes = company.mediaThemes['14'] ?? ['']
  const album = (bdlb: string, bdbh: string, count: number, djrbh: string, djsj: string) =>
    Array.from({ length: count }, (_, i): ObjectPicture => ({
      id: company.newId(),
      bdlb,
      bdbh,
      tpmc: bdlb === '26' ? '跟进图片' : i === 1 ? '默认空' : turn(themes, i),
      tpbz: '',
      // Some paths name the small picture already.
      tplj: i === 2 ? small(picture(`flat-${Number(bdbh) + i}`)) : picture(`flat-${Number(bdbh) + i}`),
      sffm: i || bdlb === '26' ? '0' : '1',
      djrbh,
      djsj,
    }))
  return [
    // Every tenth follow-up has two pictures.
    ...company.followUps
      .filter((one, i) => !one.thid && i % 10 === 4)
      .flatMap(({ id, gjrbh, gjsj }) => album('26', id, 2, gjrbh, gjsj)),
    ...company.records.flatMap(({ id, djrbh, djsj }, i) =>
      album('14', id, [7, 0, 1, 4][i % 4]!, djrbh, djsj),
    ),
    ...company.customers.slice(0, 3).flatMap(one => album('6', one.id, 3, one.djrbh, one.djsj)),
    ...company.chatMessages
      .filter(({ wlnr }) => wlnr === '分享图片')
      .flatMap(one => album('27', one.id, 4, one.fromygbh, one.createTime)),
  ]
}

interface PictureFields {
  strBdlb: string
  strBdbh: string
  strTpmc: string
  strBz: string
}

/** Keeps a picture of the named object, if the user may store one. */
export function addPicture(company: Company, user: Employee, fields: PictureFields, file: UploadedFile) {
  if (!may(company, user, '图片', '上传')) return refused('1001', '该用户没有上传图片权限')
  if (!fields.strBdbh) return refused('0001', '没有这条信息')
  const row = {
    id: company.newId(),
    bdlb: fields.strBdlb,
    bdbh: fields.strBdbh,
    tpmc: fields.strTpmc,
    tpbz: fields.strBz,
    tplj: keepFile(company, file),
    sffm: '0',
    djrbh: user.id,
    djsj: now(),
  }
  company.objectPictures.push(row)
  return ok(row.tplj)
}

const pictureFields = [...uploadFields, 'strTpmc'] as const
const placeFields = ['strBz', 'strDdmc', 'strDddz', 'strJingdu', 'strWeidu'] as const

export const albums: Subject = {
  tables: {
    mediaThemes: ({ dbid }): Record<string, string[]> =>
      dbid === '10858'
        ? { 视频类型: [] }
        : {
            '14': ['客厅', '卧室', '厨房', '卫生间', '小区环境照片'],
            '6': ['合影', '证件'],
            '13': ['合同', '证件'],
            '25': ['任务现场', '完成情况'],
            '28': ['客厅', '卧室'],
            '31': ['业绩截图'],
            视频类型: ['室内', '小区', '航拍'],
          },
    objectPictures: seedPictures,
  },

  operations: operations({
    GetTpztByIdFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb'],
      answer({ company, fields: { strBdbh, strBdlb } }) {
        // One record has no themes of its own.
        const ofKind = company.records[2]?.id === strBdbh ? [] : company.mediaThemes[strBdlb]
        const names = company.mediaThemes[`${strBdlb}/${strBdbh}`] ?? ofKind ?? []
        const field = joined[strBdlb]
        if (field) return ok([{ [field]: names.map(name => `${name},`).join('') }])
        return names.length ? ok(names.map(mc => ({ mc }))) : none()
      },
    },

    GetZnjlTpxxByIdFv_V1: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid'],
      answer({ company, user, fields }) {
        const rows = picturesOf(company, fields.strBdlb, fields.strBdbh)
        return wholeList(
          company,
          user,
          rows.map(({ id, tplj, tpmc, sffm }) => ({ ID: id, tplj, tpmc, sffm })),
        )
      },
    },

    AddImageForAndroidFv: {
      at: 'filehost',
      needs: pictureFields,
      may: placeFields,
      answer: ({ company, user, fields, file }) => addPicture(company, user, fields, file),
    },
    AddImageForAndroidFv_V2: {
      at: 'filehost',
      needs: [...pictureFields, ...placeFields, 'strQdlx'],
      answer: ({ company, user, fields, file }) => addPicture(company, user, fields, file),
    },

    UpdateTpxxFv: {
      needs: ['lj', 'strToken', 'strId', 'strTpmc'],
      answer({ company, user, fields }) {
        const row = company.objectPictures.find(one => one.id === fields.strId)
        if (!row || !may(company, user, '图片', '上传')) return refused('0001', '修改失败')
        row.tpmc = fields.strTpmc
        return ok()
      },
    },

    /** An object has at most one cover. */
    SetTpfmFv: {
      needs: ['lj', 'strToken', 'strId', 'strSffm', 'strBdlb', 'strBdbh'],
      answer({ company, user, fields }) {
        const pictures = picturesOf(company, fields.strBdlb, fields.strBdbh)
        const row = pictures.find(one => one.id === fields.strId)
        if (!row || !may(company, user, '图片', '上传')) return refused('0001', '设置失败')
        for (const one of pictures) one.sffm = '0'
        row.sffm = fields.strSffm
        // Lists show a record by its cover.
        const record = company.records.find(({ id }) => fields.strBdlb === '14' && id === fields.strBdbh)
        if (record && row.sffm === '1') record.tp = row.tplj
        return ok()
      },
    },
  }),
}
