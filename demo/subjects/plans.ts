import type { Company, Subject } from '../company.ts'
import { after, at, day, isBetween, now } from '../dates.ts'
import { turn } from '../formFields.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { may } from './rights.ts'
import { type Employee, employeeOf, isOneOf, personOf } from './staff.ts'

/** Something that an employee is going to do, once or again and again. Flags are "1" or "0". */
interface Plan {
  id: string
  /** The customer or record that it concerns; most concern none. */
  bdlb: string
  bdbh: string
  nr: string
  /** Start and end; a plan may have none. */
  kssj: string
  jssj: string
  sfwc: string
  /** Comes again every `jgsz` `jgdw`. */
  sfzqrc: string
  jgsz: string
  jgdw: string
  /** The days on which a repeating plan was done, and the start that it had then. */
  wcrqtext: string
  oldkssj: string
  /** Whose plan it is, and who wrote it. */
  djrbh: string
  djrbh2: string
  djsj: string
  xgsj: string
}

declare module '../company.ts' {
  interface Company {
    plans: Plan[]
  }
}

const texts = [
  '陪李先生复看翠湖花园',
  '整理本周带看反馈',
  // 60 characters, and one more.
  '九点到翠苑店集合，检查钥匙、鞋套和名片；十点带客户看三套两居室，中午前把反馈发到工作群，下午和业主沟通价格，约好周末复看',
  '九点到翠苑店集合，检查钥匙、鞋套和名片；十点带客户看三套两居室，中午前把反馈发到工作群，下午和业主沟通价格，约好周末复看。',
  '给业主回电话，\r\n确认委托价格',
]

/** Most are the first employee's and lie around today; the first customer and the first record have some of their own. */
function seedPlans(company: Company): Plan[] {
  const [me, manager] = company.employees
  const plan = (given: Partial<Plan>): Plan => {
    const kssj = given.kssj ?? at(0, '09:00')
    const whose = given.djrbh ?? me!.id
    return {
      id: company.newId(),
      ...{ bdlb: '', bdbh: '', nr: texts[0]!, kssj, jssj: kssj, sfwc: '0' },
      ...{ sfzqrc: '0', jgsz: '0', jgdw: '天', wcrqtext: '', oldkssj: kssj },
      ...{ djrbh: whose, djrbh2: whose, djsj: at(-3, '18:00'), xgsj: at(-3, '18:00') },
      ...given,
    }
  }
  const monthStart = `${day().slice(0, 7)}-01T08:30:00`
  const tenth = monthStart.replace('01T', '10T').slice(0, 10)
  const [customer] = company.customers.filter(one => one.zt)
  const [record] = company.records
  return [
    // Done on the 10th, which is no reason to take the 1st for done.
    plan({
      ...{ nr: '晨会', kssj: monthStart, jssj: monthStart, oldkssj: monthStart },
      ...{ sfzqrc: '1', jgsz: '1', wcrqtext: `${tenth.replace('-0', '-')};` },
    }),
    plan({
      ...{ nr: '回访本周看过房的客户', kssj: at(-6, '16:00'), oldkssj: at(-6, '16:00') },
      ...{ sfzqrc: '1', jgsz: '3', wcrqtext: `${day(-3)};${day()};` },
    }),
    plan({ nr: '盘点钥匙', kssj: at(1, '18:00'), sfzqrc: '1', jgsz: '0' }),
    plan({ nr: '去房管局取证', kssj: at(0, '14:00'), jssj: at(0, '16:30'), jgsz: '3' }),
    plan({ nr: '等客户定下签约时间', kssj: '', jssj: '', oldkssj: '' }),
    plan({ nr: '店长交办：核对委托合同', kssj: at(2, '10:00'), djrbh2: manager!.id }),
    ...Array.from({ length: 14 }, (_, i) =>
      plan({
        nr: turn(texts, i),
        kssj: at((i % 9) - 4, `${10 + (i % 8)}:00`),
        sfwc: i % 3 ? '0' : '1',
        djrbh: i % 5 === 4 ? turn(company.employees, i).id : me!.id,
      }),
    ),
    ...Array.from({ length: 12 }, (_, i) =>
      plan({ bdlb: '6', bdbh: customer!.id, nr: turn(texts, i), kssj: at(i - 20, '11:00'), sfwc: '1' }),
    ),
    ...[0, 1].map(i =>
      plan({ bdlb: '14', bdbh: record?.id ?? '', nr: turn(texts, i), kssj: at(i + 1, '15:00') }),
    ),
  ]
}

const dayOf = (time: string) => time.slice(0, 10)

/** Without leading zeros, as some pages wrote the days in `wcrqtext`. */
const short = (date: string) => date.replaceAll('-0', '-')

const doneDays = ({ wcrqtext }: Plan) => wcrqtext.split(';').filter(Boolean).map(short)

/** Does a plan fall on this day? */
function fallsOn({ kssj, sfzqrc, jgsz, jgdw }: Plan, date: string) {
  const start = dayOf(kssj)
  if (!start || date < start) return false
  const every = sfzqrc === '1' ? Number(jgsz) : 0
  if (date === start || !every) return date === start
  const [from, to] = [new Date(`${start}T12:00:00Z`), new Date(`${date}T12:00:00Z`)]
  if (['天', '周'].includes(jgdw)) {
    const days = Math.round((Number(to) - Number(from)) / 86_400_000)
    return days % (jgdw === '周' ? every * 7 : every) === 0
  }
  const months = (to.getUTCFullYear() - from.getUTCFullYear()) * 12 + to.getUTCMonth() - from.getUTCMonth()
  return from.getUTCDate() === to.getUTCDate() && months % (jgdw === '年' ? every * 12 : every) === 0
}

/** A repeating plan as such counts as done with its first day. */
const isDone = (plan: Plan, date = dayOf(plan.kssj)) =>
  plan.sfzqrc === '1' ? doneDays(plan).includes(short(date)) : plan.sfwc === '1'

/** A plan as replies show it; of a repeating one lists by day give a row for each of its days. */
function planRow(company: Company, plan: Plan, date?: string) {
  const whose = personOf(company, plan.djrbh)
  return {
    ...plan,
    sfwc: isDone(plan) ? 1 : 0,
    kssj: plan.kssj || null,
    kssj2: date ? date + plan.kssj.slice(10) : null,
    djrmc: whose.ygxm,
    djmdbh: whose.bmbh,
    djbmmc: whose.bmmc,
    djbmbh2: personOf(company, plan.djrbh2).bmbh,
  }
}

const mayOnPlan = (company: Company, user: Employee, right: string, { djrbh, djrbh2 }: Plan) =>
  [djrbh, djrbh2].some(owner => may(company, user, '日程计划', right, owner))

const visiblePlans = (company: Company, user: Employee) =>
  company.plans.filter(plan => mayOnPlan(company, user, '查看', plan))

/** The plans of some days, by day and hour. */
const occurrences = (plans: Plan[], dates: string[]) =>
  dates.flatMap(date =>
    plans
      .filter(plan => fallsOn(plan, date))
      .sort((a, b) => a.kssj.slice(11).localeCompare(b.kssj.slice(11)))
      .map(plan => ({ plan, date })),
  )

const latestFirst = (a: Plan, b: Plan) => b.kssj.localeCompare(a.kssj)

const saveFields = [
  ...(['lj', 'strToken', 'Czlx', 'strId', 'strSfwc', 'strKssj', 'strJssj', 'strBmbh', 'stYgbh'] as const),
  ...(['strNr', 'sfzqrc', 'strGgsz', 'strGgdw'] as const),
]

/** Times are sent as YYYY-MM-DD HH:mm. */
const time = (sent: string) => `${sent.replace(' ', 'T')}:00`

const sentPlan = (sent: Record<(typeof saveFields)[number], string>) => ({
  nr: sent.strNr,
  kssj: time(sent.strKssj),
  jssj: time(sent.strJssj),
  sfzqrc: sent.sfzqrc,
  jgsz: sent.strGgsz,
  jgdw: sent.strGgdw,
  djrbh: sent.stYgbh,
  xgsj: now(),
})

const isTime = (sent: string) => /^\d{4}-\d\d-\d\d \d\d:\d\d$/.test(sent)

/** A save names one day of a repeating plan: it is done or open, and the plan keeps its other days. */
function change(plan: Plan, sent: ReturnType<typeof sentPlan>, done: boolean) {
  const date = dayOf(sent.kssj)
  const start = fallsOn(plan, date) ? dayOf(plan.kssj) : date
  const kssj = start + sent.kssj.slice(10)
  const jssj = after(kssj, (Date.parse(sent.jssj) - Date.parse(sent.kssj)) / 1000)
  const days = doneDays(plan).filter(one => one !== short(date))
  Object.assign(plan, sent, { sfwc: done ? '1' : '0', kssj, jssj })
  if (plan.sfzqrc !== '1') return
  plan.wcrqtext = [...days, ...(done ? [short(date)] : [])].map(one => `${one};`).join('')
  if (done) plan.oldkssj = kssj
}

export const plans: Subject = {
  tables: { plans: seedPlans },

  counters: {
    /** The user's open plans of today. */
    rcjhvalue: (company, user) =>
      company.plans.filter(one => one.djrbh === user.id && fallsOn(one, day()) && !isDone(one, day())).length,
  },

  operations: operations({
    /** `Lblx` 1 every plan once, 2 the days of the range, 3 today and the six days after it. */
    GetRcjhListFv: {
      needs: [
        ...(['lj', 'strToken', 'Lblx', 'strRqlx', 'strKssj', 'strJssj', 'strJhzt', 'strBmbh'] as const),
        ...(['stYgbh', 'strGjz', 'PageNo', 'PageSize'] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '日程计划', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const { Lblx, strRqlx, strKssj, strJssj, strJhzt, strBmbh, stYgbh: strYgbh } = fields
        const isState = (done: boolean) => !strJhzt || done === (strJhzt === '1')
        const found = visiblePlans(company, user).filter(
          one => isOneOf(company, one.djrbh, { strBmbh, strYgbh }) && one.nr.includes(fields.strGjz.trim()),
        )
        if (Lblx === '1') {
          const inRange = (one: Plan) =>
            !strRqlx || isBetween(one[strRqlx as 'kssj'] || '0', strKssj, strJssj)
          const rows = found.filter(one => inRange(one) && isState(isDone(one))).sort(latestFirst)
          return page(rows, fields, one => planRow(company, one))
        }
        const week = Array.from({ length: 7 }, (_, i) => day(i))
        const dates = Lblx === '3' ? week : [strKssj.replace(/\b\d\b/g, '0$&')]
        const rows = occurrences(found, dates).filter(({ plan, date }) => isState(isDone(plan, date)))
        return page(rows, fields, ({ plan, date }) => planRow(company, plan, date))
      },
    },

    GetMonthRcjhListFv: {
      needs: ['lj', 'strToken', 'strYear', 'strMonth'],
      answer({ company, user, fields }) {
        const month = `${fields.strYear}-${fields.strMonth.padStart(2, '0')}`
        const days = Array.from({ length: 31 }, (_, i) => `${month}-${String(i + 1).padStart(2, '0')}`)
        const found = visiblePlans(company, user)
        const planned = days.filter(date => !isNaN(Date.parse(date)) && found.some(one => fallsOn(one, date)))
        return ok(planned.map(date => `${date.replaceAll('-', '')};`).join(''))
      },
    },

    GetZnjlRcxxByIdFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, fields }) {
        const found = company.plans.filter(one => one.bdlb === fields.strBdlb && one.bdbh === fields.strBdbh)
        return page(found.sort(latestFirst), fields, one => planRow(company, one))
      },
    },

    GetRcjhByIdFv: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        const plan = company.plans.find(one => one.id === fields.strId)
        if (!plan) return none()
        if (!mayOnPlan(company, user, '修改', plan)) return refused('1001', '没有修改权限')
        return ok([planRow(company, plan)])
      },
    },

    AddOrUpdateRcjhFv_V1: {
      needs: [...saveFields, 'strBdlb', 'strBdbh'],
      answer({ company, user, fields }) {
        if (!employeeOf(company, fields.stYgbh) || !isTime(fields.strKssj)) return refused('0001', '新增失败')
        const { strBdlb: bdlb, strBdbh: bdbh } = fields
        const sent = sentPlan(fields)
        const id = company.newId()
        company.plans.push({
          ...{ id, bdlb, bdbh, ...sent, sfwc: '0', wcrqtext: '', oldkssj: sent.kssj },
          ...{ djrbh2: user.id, djsj: sent.xgsj },
        })
        return ok(id)
      },
    },

    AddOrUpdateRcjhFv: {
      needs: saveFields,
      answer({ company, user, fields }) {
        const plan = company.plans.find(one => one.id === fields.strId)
        if (!plan || !isTime(fields.strKssj) || !mayOnPlan(company, user, '修改', plan))
          return refused('0001', '修改失败')
        change(plan, sentPlan(fields), fields.strSfwc === '1')
        return ok()
      },
    },

    DeleteRcjhFv: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        const plan = company.plans.find(one => one.id === fields.strId)
        if (!plan || !mayOnPlan(company, user, '删除', plan)) return refused('0001', '删除失败')
        company.plans.splice(company.plans.indexOf(plan), 1)
        return ok()
      },
    },
  }),
}
