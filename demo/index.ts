/*
 * The demo company: answers like the company's service, from data in memory.
 *
 * To add a subject: write `subjects/<subject>.ts` (its row types, its tables with their first rows, its
 * operations) and name it in `subjects/index.ts`. `subjects/mail.ts` shows all of it.
 */
import { type Context, Hono } from 'hono'
import { openCipher } from './cipher.ts'
import { type Company, profiles, seedCompany } from './company.ts'
import {
  Misuse,
  type Operation,
  type OtherHost,
  refused,
  type Service,
  tokenFields,
  type UploadedFile,
} from './operations.ts'
import { subjects } from './subjects/index.ts'

export interface Demo {
  /** `app.request(url, init)` works without a socket. */
  app: Hono
  /** Two tenants; most tests use the first. */
  companies: [Company, Company]
  /** Makes the next calls of an operation fail or answer differently. */
  interrupt(operation: string, how: Interruption): void
  /** What was asked, newest last, without credentials. */
  calls: { operation: string; fields: Record<string, string> }[]
}

interface Interruption {
  /** How many calls it concerns; 1 when left out. */
  times?: number
  /** How many calls pass before it begins. */
  after?: number
  /** Milliseconds before the answer. */
  delay?: number
  /** The connection is lost before the request arrives. */
  drop?: true
  /** The request does its work, but the connection is lost before the answer arrives. */
  loseAnswer?: true
  refuse?: { code: string; message?: string }
  /** This text instead of an answer, and its status if that isn't 200. */
  body?: string
  status?: 500 | 502
}

interface Options {
  cipherKey: string
  /** Hears of requests that no correct client sends, in a sentence for its developer. */
  report?: (sentence: string) => void
}

const credentials = ['userName', 'strPassword', 'strYMm', 'strXMm', ...tokenFields]

const all = new Map<string, Operation>()
for (const [name, operation] of subjects.flatMap(subject => Object.entries(subject.operations ?? {}))) {
  if (all.has(name)) throw new Error(`${name} is declared by two subjects of the demo company`)
  all.set(name, operation)
}

export function openDemo({ cipherKey, report = () => {} }: Options): Demo {
  const { encipher, decipher } = openCipher(cipherKey)
  const companies = profiles.map(seedCompany) as [Company, Company]
  const calls: Demo['calls'] = []
  const interruptions: ({ operation: string } & Interruption)[] = []

  async function answer(c: Context, host?: OtherHost): Promise<Response> {
    const name = c.req.param('operation')!
    const operation = all.get(name)
    if (!operation)
      throw new Misuse(
        `${name}: the demo company has no such operation; demo/index.ts says how to add it`,
        404,
      )

    const sent = Object.fromEntries(await c.req.formData())
    const { file, ...fields } = sent as Record<string, string> & { file?: File }
    const at = typeof operation.at === 'function' ? operation.at(fields) : operation.at
    if (at !== host)
      throw new Misuse(
        `${name} with these fields belongs to ${at ?? 'the business service'}, not to ${host ?? 'it'}`,
        404,
      )

    calls.push({
      operation: name,
      fields: Object.fromEntries(Object.entries(fields).filter(([field]) => !credentials.includes(field))),
    })
    const send = (reply: object | string) => {
      const text = typeof reply === 'string' ? reply : JSON.stringify(reply)
      return c.text(operation.enciphered ? encipher(text) : text)
    }

    const interruption = nextInterruption(name)
    if (interruption?.delay) await new Promise(resolve => setTimeout(resolve, interruption.delay))
    if (interruption?.drop) throw new ConnectionLost()
    if (interruption?.body !== undefined) return c.text(interruption.body, interruption.status)
    if (interruption?.refuse)
      return send(refused(interruption.refuse.code, interruption.refuse.message ?? ''))

    const missing = operation.needs.filter(field => (field === 'file' ? !file : fields[field] === undefined))
    if (missing.length) throw new Misuse(`${name} lacks ${missing.join(', ')}; it has ${Object.keys(fields)}`)

    const tokenField = tokenFields.find(field => operation.needs.includes(field))
    const token = tokenField && fields[tokenField]!
    const company = companyOf(name, fields, token)
    const session = company?.sessions.find(one => one.token === token)
    const user = company?.employees.find(one => one.id === session?.ygid)
    const outdated = company?.logins.formerConns.includes(fields.lj ?? fields.strLj ?? '')
    if (token !== undefined && (!user || outdated)) {
      // A login may have ended, or be older than this demo company; other texts were never a token.
      if (token && !/^[0-9a-f]{32}$/.test(token)) throw new Misuse(`${name}: ${tokenField} is no token`)
      const refusal = company?.logins.refusal
      if (refusal) return send(refused(refusal.code, refusal.message ?? ''))
      return send(operation.expired ?? refused('0003', '登录信息已失效,请重新登录'))
    }

    for (const field of operation.may ?? []) fields[field] ??= ''
    const service: Service = { companies, origin: new URL(c.req.url).origin, decipher }
    const received = file && (await receive(file))
    const reply = operation.answer({ company, user, fields, file: received, service } as never)
    if (interruption?.loseAnswer) throw new ConnectionLost()
    return send(reply)
  }

  /** The tenant that the request names; without one the login's, or the main company. */
  function companyOf(name: string, fields: Record<string, string>, token?: string): Company | undefined {
    const conn = fields.lj ?? fields.strLj
    if (!conn)
      return (
        companies.find(one => one.sessions.some(session => session.token === token)) ??
        // What anybody may see is asked for without a login.
        companies.find(one => token === undefined && one.dbid === fields.strDbid) ??
        companies[0]
      )
    const company = companies.find(one => one.conn === conn || one.logins.formerConns.includes(conn))
    if (!company) throw new Misuse(`${name}: no company has the connection value "${conn}"`)
    return company
  }

  function nextInterruption(name: string): Interruption | undefined {
    const next = interruptions.find(one => one.operation === name)
    if (!next) return undefined
    if (next.after) {
      next.after--
      return undefined
    }
    next.times = (next.times ?? 1) - 1
    if (!next.times) interruptions.splice(interruptions.indexOf(next), 1)
    return next
  }

  const app = new Hono()
  app.post('/PhoneService.asmx/:operation', c => answer(c))
  app.post('/filehost/PhoneService.asmx/:operation', c => answer(c, 'filehost'))
  app.post('/ai/PhoneService.asmx/:operation', c => answer(c, 'ai'))
  for (const subject of subjects) subject.routes?.(app, companies)
  app.onError((error, c) => {
    if (error instanceof ConnectionLost) throw error
    report(error instanceof Misuse ? error.message : (error.stack ?? error.message))
    return c.text(error.message, error instanceof Misuse ? error.status : 500)
  })

  return {
    app,
    companies,
    calls,
    interrupt: (operation, how) => void interruptions.push({ operation, ...how }),
  }
}

/** What `fetch` throws when there is no connection. */
class ConnectionLost extends TypeError {
  constructor() {
    super('Failed to fetch')
  }
}

const receive = async (file: File): Promise<UploadedFile> => ({
  name: file.name,
  type: file.type,
  bytes: new Uint8Array(await file.arrayBuffer()),
})
