import type { Company, Subject } from '../company.ts'
import { after, isBetween, now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { Misuse, none, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { isOneOf, personOf } from './staff.ts'

/** Somebody is out of the office; of the type "拜访", at a customer's. */
interface Outing {
  id: string
  ygbh: string
  wclx: string
  wcsj: string
  /** "1" = back, since when. */
  sffh: string
  fhsj: string
  /** The customer's id; empty for other types. */
  khid: string
  bz: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    outings: Outing[]
  }
}

/** Texts of 60 and 61 characters, a short one and none. */
const remark =
  '先到客户公司核对合同条款，再陪客户去银行办理按揭面签，结束后顺路到学府里取钥匙，预计下午四点前回店，如有事请打电话联系。'
const remarks = ['取合同', remark, `我${remark}`, '']

function seedOutings(company: Company): Outing[] {
  const [me, manager] = company.employees
  return Array.from({ length: 14 }, (_, i): Outing => {
    const wclx = turn(['拜访', '办证', '带看'], i)
    const wcsj = past(-i, '09:00')
    // The one of today and that of yesterday aren't back yet.
    const back = i > 1
    return {
      id: company.newId(),
      ygbh: turn([me!, me!, manager!], i).id,
      wclx,
      wcsj,
      sffh: back ? '1' : '0',
      // One stayed away for 26 hours and a half.
      fhsj: back ? after(wcsj, i === 3 ? 95_415 : 9000) : '',
      khid: wclx === '拜访' ? turn(company.customers, i).id : '',
      bz: turn(remarks, i),
    }
  })
}

function outingRow(company: Company, { ygbh, ...row }: Outing) {
  const { ygxm, zstp, bmbh, bmmc } = personOf(company, ygbh)
  const customer = company.customers.find(one => one.id === row.khid)
  return {
    ...row,
    fhsj: row.fhsj || null,
    khid: row.khid || null,
    khbh: customer?.khbh ?? null,
    khmc: customer?.khmc ?? null,
    bz: row.bz || null,
    wcygbh: ygbh,
    wcbmbh: bmbh,
    wcbmmc: bmmc,
    wcygxm: ygxm,
    wczstp: zstp || null,
  }
}

/** A time as the pages send it: also with two blanks, and month and day without leading zeros. */
function sentTime(text: string) {
  const [, date, clock] =
    /^(\d{4}-\d{1,2}-\d{1,2}) {1,2}((?:[01]\d|2[0-3]):[0-5]\d:[0-5]\d)$/.exec(text) ?? []
  if (!date) throw new Misuse(`"${text}" is no time of an outing`)
  const padded = date.split('-').map(part => part.padStart(2, '0'))
  return `${padded.join('-')}T${clock}`
}

const module = '外出管理'

export const outings: Subject = {
  tables: { outings: seedOutings },

  operations: operations({
    /** `rqlx` "1": by the time of leaving, "2": by that of the return. */
    GetWcglListFv: {
      needs: ['lj', 'token', 'rqlx', 'kssj', 'jssj', 'strbmbh', 'strygbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, module, '查看')) return refused('1001', '没有查看外出的权限', { count: 0 })
        const { strbmbh: strBmbh, strygbh: strYgbh } = fields
        const found = company.outings.filter(one => {
          const date = fields.rqlx === '2' ? one.fhsj : one.wcsj
          return (
            may(company, user, module, '查看', one.ygbh) &&
            isOneOf(company, one.ygbh, { strBmbh, strYgbh }) &&
            (!fields.rqlx || (!!date && isBetween(date, fields.kssj, fields.jssj)))
          )
        })
        return page(found, fields, row => outingRow(company, row))
      },
    },

    GetWcglByIdFv: {
      needs: ['lj', 'strToken', 'strWcid'],
      answer({ company, fields }) {
        const found = company.outings.find(one => one.id === fields.strWcid)
        return found ? ok([outingRow(company, found)]) : none()
      },
    },

    /** `Czlx` 1 adds an outing; of `strWcid` 2 changes it, 3 notes the return, 4 deletes it. */
    ModifyWcglFv: {
      needs: [
        ...(['lj', 'Czlx', 'strToken', 'strWcid', 'strWclx', 'strWcsj', 'strBmbh', 'strYgbh'] as const),
        ...(['strKhid', 'strKhbh', 'strKhmc', 'strBz', 'strSffh', 'strFhsj'] as const),
      ],
      answer({ company, fields }) {
        const { Czlx } = fields
        const found = company.outings.find(one => one.id === fields.strWcid)
        if (Czlx !== '1' && !found) return refused('0001', '外出信息不存在')
        if (Czlx === '4') {
          company.outings.splice(company.outings.indexOf(found!), 1)
          return ok()
        }
        if (Czlx === '3') {
          Object.assign(found!, { sffh: '1', fhsj: now() })
          return ok()
        }
        const back = fields.strSffh === '1'
        const given = {
          ygbh: fields.strYgbh,
          wclx: fields.strWclx,
          wcsj: sentTime(fields.strWcsj),
          sffh: back ? '1' : '0',
          fhsj: back ? sentTime(fields.strFhsj) : '',
          khid: fields.strKhid,
          bz: fields.strBz.replace(/\r?\n/g, '\r\n'),
        }
        if (found) Object.assign(found, given)
        else company.outings.unshift({ id: company.newId(), ...given })
        return ok()
      },
    },
  }),
}
