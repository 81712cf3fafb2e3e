import type { Company, Subject } from '../company.ts'
import { at } from '../dates.ts'
import { turn } from '../formFields.ts'
import { operations, page, type Reply } from '../operations.ts'
import { may } from './rights.ts'
import { type Employee, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** An employee was at a place for an object. */
export interface SignIn {
  id: string
  bdlb: string
  bdbh: string
  ygbh: string
  ddmc: string
  dddz: string
  jingdu: string
  weidu: string
  bz: string
  djsj: string
  pictures: string[]
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    signIns: SignIn[]
  }
}

const places = [
  ['翠湖花园南门', '浙江省杭州市西湖区翠苑街道文一路翠湖花园南门保安亭'],
  ['翠苑店', '杭州市西湖区文一路8号'],
]

export function signInsOf(
  company: Company,
  user: Employee,
  fields: { strBdlb: string; strBdbh: string; PageNo: string; PageSize: string },
): Reply {
  const rows = company.signIns.filter(one => one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh)
  const reply = page(rows, fields, ({ ygbh, pictures, ...row }) => {
    const { ygxm, zstp, bmmc } = personOf(company, ygbh)
    return { ...row, ygxm, zstp, bmmc, qdtplist: pictures.map(tplj => ({ tplj })) }
  })
  if (!rows.length) reply.returnModel.message = '暂无签到信息'
  reply.returnModel.xzqx = may(company, user, '签到管理', '查看') ? 1 : 0
  return reply
}

export const signIns: Subject = {
  tables: {
    signIns: ({ newId, employees, records }) =>
      records.slice(0, 2).flatMap(({ id: bdbh }, k) =>
        Array.from({ length: k ? 1 : 12 }, (_, i): SignIn => {
          const [ddmc, dddz] = turn(places, i + k)
          return {
            id: newId(),
            bdlb: '14',
            bdbh,
            ygbh: turn(employees, i * 5).id,
            ddmc: ddmc!,
            dddz: dddz!,
            jingdu: '120.13',
            weidu: '30.28',
            bz: i % 2 ? '' : '带客户看房',
            djsj: at(-i, '14:25'),
            pictures: [1, 2, 3, 4, 5].slice(0, i % 2 ? 0 : 5 - i).map(n => picture(`flat-${i + n}`)),
          }
        }),
      ),
  },

  operations: operations({
    GetZnjlQdxxByIdFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid', 'PageNo', 'PageSize'],
      answer: ({ company, user, fields }) => signInsOf(company, user, fields),
    },
  }),
}
