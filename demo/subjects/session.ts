import type { Company, Subject } from '../company.ts'
import { now } from '../dates.ts'
import { ok, operations, refused } from '../operations.ts'
import { departmentName, type Employee } from './staff.ts'

/** One login. Removing it ends it: the client then signs in again by itself. */
interface Session {
  token: string
  /** The employee's id. */
  ygid: string
  /** The service asks the client to renew its login; stays until the client says that it has. */
  renew: boolean
}

/** A follow-up that an employee must write before anything else. */
interface DemandedFollowUp {
  ygid: string
  bdlb: string
  bdbh: string
  /** What the follow-up is demanded for. */
  mkmc: string
}

/** Where services differ in how they treat logins. */
interface LoginRules {
  /** What every operation answers to a login that has ended, such as a bare "0001". */
  refusal?: { code: string; message?: string }
  /** The connection value that the next login hands out. */
  nextConn?: string
  /** Those that it has replaced: they still name the company, but no login counts with them. */
  formerConns: string[]
}

declare module '../company.ts' {
  interface Company {
    sessions: Session[]
    logins: LoginRules
    demandedFollowUps: DemandedFollowUp[]
  }
}

/** Signs an employee in and returns the new session. */
function openSession(company: Company, employee: Employee): Session {
  const former = company.sessions.findLast(session => session.ygid === employee.id)
  const session = {
    token: crypto.randomUUID().replaceAll('-', ''),
    ygid: employee.id,
    renew: former?.renew ?? false,
  }
  company.sessions.push(session)
  const { nextConn = company.conn, formerConns } = company.logins
  if (nextConn !== company.conn) formerConns.push(company.conn)
  company.conn = nextConn
  return session
}

export const session: Subject = {
  tables: { sessions: () => [], logins: () => ({ formerConns: [] }), demandedFollowUps: () => [] },

  operations: operations({
    Login_MiniProgrameAppFv: {
      needs: ['userName', 'strPassword'],
      enciphered: true,
      answer({ fields, service }) {
        const phone = service.decipher(fields.userName)
        const password = service.decipher(fields.strPassword)
        for (const company of service.companies) {
          const employee = company.employees.find(one => one.ygdh === phone && one.password === password)
          if (!employee) continue
          if (employee.zt !== '在职') return refused('0003', '该账号已停用，请联系管理员')
          const { token } = openSession(company, employee)
          const { id, bmbh, ygxm, ygdh, zstp, zw } = employee
          const { gsmc, conn, dbid, appid, IsShwzh, xcxshzt } = company
          return ok({
            xcxtoken: token,
            xcxtokensj: now(),
            webname: `${service.origin}/pictures`,
            webname2: `${service.origin}/filehost`,
            id,
            bmbh,
            ygxm,
            ygdh,
            zstp,
            zwmc: zw,
            bmmc: departmentName(company, bmbh),
            gsmc,
            conn,
            dbid,
            appid,
            IsShwzh,
            xcxshzt,
          })
        }
        return refused('0003', '手机号或密码不正确')
      },
    },

    GetEditionAndSxMessageFv_V1: {
      needs: ['lj', 'strToken', 'strXcxid', 'strDbid'],
      answer: ({ company, user }) =>
        ok(`${company.edition}&&${company.sessions.some(one => one.ygid === user.id && one.renew) ? 1 : 0}`),
    },

    UpdateSxMessageFv: {
      needs: ['lj', 'strToken', 'strXcxid', 'strDbid'],
      answer({ company, user }) {
        for (const one of company.sessions) if (one.ygid === user.id) one.renew = false
        return ok()
      },
    },

    CheckLoginQzgjFv: {
      needs: ['lj', 'strToken'],
      answer({ company, user }) {
        const demanded = company.demandedFollowUps.find(one => one.ygid === user.id)
        return demanded ? refused('0001', '请先填写跟进', { value: demanded }) : ok()
      },
    },
  }),
}
