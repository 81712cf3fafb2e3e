import type { Hono } from 'hono'
import type { Operation } from './operations.ts'
import { subjects } from './subjects/index.ts'
import type { Employee } from './subjects/staff.ts'

/** One tenant. Each subject adds its tables to this interface in its own file. */
export interface Company extends Profile {
  /** A new row's id: never given twice, in no table and no company. */
  newId(): string
  /** The subjects' counters by name. */
  counters: NonNullable<Subject['counters']>
}

interface Profile {
  /** The tenant's database id. */
  dbid: string
  /** The tenant's connection value, sent as `lj` or `strLj`. */
  conn: string
  gsmc: string
  /** The app's number at the service. */
  appid: string
  edition: string
  /** "1" = the app shows business data read-only: as its pages read it, and as its running state does. */
  xcxshzt: string
  IsShwzh: string
  firstId: number
}

/** One subject of the company's data: a file in `subjects/`. */
export interface Subject {
  /** What each table holds at first. A seed may read other tables, in whatever order they are listed. */
  tables?: { [Table in keyof Company]?: (company: Company) => Company[Table] }
  /** The numbers that the subject shows on the home and my pages, by their names in the reply. */
  counters?: Record<string, (company: Company, user: Employee) => number>
  operations?: Record<string, Operation>
  /** Pages and files that are fetched by their address. */
  routes?(app: Hono, companies: Company[]): void
}

export const profiles: Profile[] = [
  {
    dbid: '10021',
    conn: 'demo-yunshan',
    gsmc: '云杉房产经纪有限公司',
    appid: '21',
    edition: '6.2.0',
    xcxshzt: '0',
    IsShwzh: '0',
    firstId: 1000,
  },
  {
    dbid: '10858',
    conn: 'demo-haiping',
    gsmc: '海坪房产经纪有限公司',
    appid: '58',
    edition: '6.2.0',
    xcxshzt: '0',
    IsShwzh: '0',
    firstId: 500000,
  },
]

export function seedCompany(profile: Profile): Company {
  let lastId = profile.firstId
  const counters = Object.assign({}, ...subjects.map(subject => subject.counters))
  const company = { ...profile, counters, newId: () => String(++lastId) } as Company

  // A table is made when it is first read, so that seeds can build on one another.
  const seeds = subjects.flatMap(subject => Object.entries(subject.tables ?? {}))
  for (const [table, seed] of seeds)
    Object.defineProperty(company, table, {
      configurable: true,
      enumerable: true,
      get() {
        const value = seed(company)
        Object.defineProperty(company, table, { value, writable: true })
        return value
      },
    })
  for (const [table] of seeds) void company[table as keyof Company]
  return company
}
