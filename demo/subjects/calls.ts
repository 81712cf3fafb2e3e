import { createHash } from 'node:crypto'
import type { Company, Subject } from '../company.ts'
import { after, at, isBetween, now } from '../dates.ts'
import { turn } from '../formFields.ts'
import { ok, operations, page, refused } from '../operations.ts'
import { followUpOfCall } from './followUps.ts'
import { objectOf } from './objects.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'

/** A call through the company's switchboard. It also stands among its object's follow-ups. */
export interface Call {
  id: string
  /** Who dialled. */
  ygbh: string
  bdlb: string
  bdbh: string
  /** The number called, and the switchboard number that it showed. */
  calleeNum: string
  callershownum: string
  /** "1" = talked, "2" = the employee, "3" = the customer didn't pick up. */
  thjg: string
  startTime: string
  /** Empty while the call goes on. */
  endTime: string
  /** Seconds. */
  duration: string
  recordUrl: string
}

/** What an employee needs to call through the switchboard. */
interface CallAccount {
  ygid: string
  /** The number that connects a relay call; empty = the employee has none. */
  relay: string
  /** The number that privacy calls show, and the account that signs them: "1" the first, else the second. */
  zjhm_hw: string
  sfsx_hw: string
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    calls: Call[]
    callAccounts: CallAccount[]
  }
}

/** With these the client signs privacy calls; they are the demo company's own. */
const callSecrets = { first: 'DemoCallAccountOneSecret0001', second: 'DemoCallAccountTwoSecret0002' }

const results: Record<string, string> = { '1': '成功', '2': '业务员(主叫)未接听', '3': '客户(被叫)未接听' }
const switchboard = '057100000'

function seedCalls(company: Company): Call[] {
  const [sales, manager, , trainee] = company.employees
  const callers = [sales!, sales!, manager!, trainee!, ...company.employees.slice(4, 8)]
  const called = company.customers.filter(one => one.zt)
  const call = (i: number): Call => {
    const caller = turn(callers, i)
    const customer = i % 3 ? turn(called, i * 2) : called[0]!
    const talked = i % 5 !== 3
    const time = `${String(9 + (i % 9)).padStart(2, '0')}:${String((i * 7) % 50).padStart(2, '0')}`
    // The first has just ended, the second goes on.
    const start = i < 2 ? now(11) : at(-Math.ceil(i / 3), time)
    const seconds = talked ? 45 + i * 13 : 0
    return {
      id: company.newId(),
      ygbh: caller.id,
      bdlb: '6',
      bdbh: customer.id,
      calleeNum: customer.dh,
      callershownum: switchboard + String(101 + (i % 4)),
      thjg: talked ? '1' : turn(['2', '3'], i),
      startTime: start,
      endTime: i === 1 ? '' : after(start, seconds),
      duration: i === 1 || !seconds ? '' : String(seconds),
      recordUrl: talked ? `/2024/call-${i}.wav` : '',
    }
  }
  const calls = Array.from({ length: 32 }, (_, i) => call(i))
  // Recordings that lie elsewhere; a call about a record, and two about an enterprise, one of them not picked up.
  calls[5]!.recordUrl = 'https://recordings.example/call-5.wav'
  calls[10]!.recordUrl = 'http://recordings.example/call-10.wav'
  if (company.records[0]) Object.assign(calls[7]!, { bdlb: '14', bdbh: company.records[0].id })
  for (const i of [11, 13]) Object.assign(calls[i]!, { bdlb: '18', bdbh: '901' })
  return calls.sort((a, b) => b.startTime.localeCompare(a.startTime))
}

function callRow(company: Company, call: Call) {
  const { ygxm, zstp, bmbh, bmmc } = personOf(company, call.ygbh)
  const { gldxlx, gldxnr, khbh } = objectOf(company, call.bdlb, call.bdbh)
  return {
    ...call,
    ygmc: ygxm,
    ygtp: zstp,
    bmbh,
    bmmc,
    gldxlx,
    gldxnr,
    khbh,
    blz1: call.bdlb,
    blz2: call.bdbh,
    blz4: results[call.thjg]!,
  }
}

/** Writes down a call that the switchboard has just connected. */
function addCall(company: Company, user: Employee, object: { bdlb: string; bdbh: string }, callee: string) {
  const id = company.newId()
  const [startTime, callershownum] = [now(), `${switchboard}101`]
  const call: Call = {
    id,
    ygbh: user.id,
    ...object,
    calleeNum: callee,
    callershownum,
    thjg: '1',
    startTime,
    endTime: '',
    duration: '',
    recordUrl: '',
  }
  company.calls.unshift(call)
  company.followUps.unshift(followUpOfCall(company, call))
}

export const accountOf = (company: Company, user: Employee) =>
  company.callAccounts.find(one => one.ygid === user.id)

export const calls: Subject = {
  tables: {
    calls: seedCalls,
    callAccounts: company =>
      company.employees.map(({ id, js }, i) => ({
        ygid: id,
        relay: js === '总经理' ? '' : `${switchboard}2${String(i).padStart(2, '0')}`,
        zjhm_hw: `1700000${String(1000 + i)}`,
        sfsx_hw: js === '店长' ? '0' : '1',
      })),
  },

  operations: operations({
    GetKyThjlListFv: {
      needs: [
        ...(['lj', 'strToken', 'strThjg', 'strRqlx', 'strKssj', 'strJssj', 'strBmbh', 'strYgbh'] as const),
        ...(['strGjzlx', 'strGjz', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '通话信息', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const { strThjg, strRqlx, strGjzlx, strGjz } = fields
        const searched = strGjzlx === 'callershownum' ? 'callershownum' : 'khbh'
        const rows = company.calls
          .filter(
            one =>
              may(company, user, '通话信息', '查看', one.ygbh) &&
              (!strThjg || one.thjg === strThjg) &&
              isOneOf(company, one.ygbh, fields) &&
              (!strRqlx || isBetween(one.startTime, fields.strKssj, fields.strJssj)),
          )
          .map(one => callRow(company, one))
        return page(
          rows.filter(row => row[searched].includes(strGjz.trim())),
          fields,
        )
      },
    },

    GetThjlByKyidFv: {
      needs: ['lj', 'strToken', 'strKyid', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '通话信息', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const found = company.calls.filter(one => one.bdlb === '6' && one.bdbh === fields.strKyid)
        return page(found, fields, one => callRow(company, one))
      },
    },

    /** Gives the number to dial; empty for an employee without one. */
    NewCallBackFv: {
      needs: ['lj', 'strToken', 'strCalled', 'strBdlb', 'strBdbh', 'strDbid'],
      answer({ company, user, fields }) {
        const relay = accountOf(company, user)?.relay ?? ''
        if (!relay) return ok('')
        addCall(company, user, { bdlb: fields.strBdlb, bdbh: fields.strBdbh }, fields.strCalled)
        return ok(relay)
      },
    },

    NewCallBack_HwFv: {
      needs: [
        ...([
          'lj',
          'strToken',
          'callerNbr',
          'calleeNbr',
          'bindNbr',
          'strBdlb',
          'strBdbh',
          'strDbid',
        ] as const),
        ...(['nonce', 'timeSign', 'Digest', 'sfsx_hw'] as const),
      ],
      answer({ company, user, fields }) {
        const secret = fields.sfsx_hw === '1' ? callSecrets.first : callSecrets.second
        const digest = createHash('sha256').update(fields.nonce + fields.timeSign + secret)
        if (!/^[0-9A-Z]{32}$/.test(fields.nonce) || fields.Digest !== digest.digest('base64'))
          return 'Signature refused'
        const numbers = [fields.callerNbr, fields.calleeNbr, fields.bindNbr]
        if (!numbers.every(number => /^\+86\d+$/.test(number))) return 'Number refused'
        addCall(company, user, { bdlb: fields.strBdlb, bdbh: fields.strBdbh }, fields.calleeNbr.slice(3))
        return 'Success'
      },
    },
  }),
}
