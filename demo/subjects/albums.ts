import type { Company, Subject } from '../company.ts'
import { now } from '../dates.ts'
import { ok, operations, refused } from '../operations.ts'
import { may } from './rights.ts'
import { keepFile, picture } from './uploads.ts'

/** A picture that belongs to an object, such as a follow-up ("26"). */
export interface ObjectPicture {
  id: string
  bdlb: string
  bdbh: string
  /** Its theme. */
  tpmc: string
  tplj: string
  djrbh: string
  djsj: string
}

declare module '../company.ts' {
  interface Company {
    objectPictures: ObjectPicture[]
  }
}

export const picturesOf = (company: Company, bdlb: string, bdbh: string) =>
  company.objectPictures.filter(one => one.bdlb === bdlb && one.bdbh === bdbh)

export const albums: Subject = {
  tables: {
    /** Every tenth follow-up has two pictures. */
    objectPictures: company =>
      company.followUps
        .filter((one, i) => !one.thid && i % 10 === 4)
        .flatMap(({ id, gjrbh, gjsj }, i) =>
          [0, 1].map(k => ({
            id: company.newId(),
            bdlb: '26',
            bdbh: id,
            tpmc: '跟进图片',
            tplj: picture(`flat-${i * 2 + k}`),
            djrbh: gjrbh,
            djsj: gjsj,
          })),
        ),
  },

  operations: operations({
    AddImageForAndroidFv: {
      at: 'filehost',
      needs: ['strDbid', 'lj', 'strToken', 'strYgbh', 'strBmbh', 'strBdlb', 'strBdbh', 'strTpmc', 'file'],
      may: ['strBz', 'strDdmc', 'strDddz', 'strJingdu', 'strWeidu'],
      answer({ company, user, fields, file }) {
        if (!may(company, user, '图片', '上传')) return refused('1001', '该用户没有上传图片权限')
        if (!fields.strBdbh) return refused('0001', '没有这条信息')
        const row = {
          id: company.newId(),
          bdlb: fields.strBdlb,
          bdbh: fields.strBdbh,
          tpmc: fields.strTpmc,
          tplj: keepFile(company, file),
          djrbh: user.id,
          djsj: now(),
        }
        company.objectPictures.push(row)
        return ok(row.tplj)
      },
    },
  }),
}
