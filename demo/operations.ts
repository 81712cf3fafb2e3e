import type { Company } from './company.ts'
import type { Employee } from './subjects/staff.ts'

/** What an operation is given. */
interface Call<Field extends string> {
  company: Company
  /** The signed-in employee; there is none where no token is asked for. */
  user: Given<Field, TokenField, Employee>
  /** The fields that the operation names; those it `may` have are empty when they weren't sent. */
  fields: Record<Field, string>
  /** The uploaded file, where `needs` names "file". */
  file: Given<Field, 'file', UploadedFile>
  service: Service
}

export type OtherHost = 'filehost' | 'ai'

export interface Operation<Field extends string = string> {
  /** The fields of the request. A token field asks for a login, "file" for an upload. */
  needs: readonly Field[]
  /** Fields that some pages leave out. */
  may?: readonly Field[]
  /** The host beside the business service that answers this operation; by its fields where one code of it owns files. */
  at?: OtherHost | ((fields: Record<Field, string>) => OtherHost | undefined)
  /** The reply travels enciphered. */
  enciphered?: true
  /** What the operation says when the login has ended, where that isn't the usual refusal. */
  expired?: string
  /** An envelope, or the text of a plain reply. */
  answer(call: Call<Field>): Reply | string
}

export interface UploadedFile {
  name: string
  type: string
  bytes: Uint8Array<ArrayBuffer>
}

/** What all companies have in common. */
export interface Service {
  companies: Company[]
  /** The address under which the client reached the service, such as "http://localhost:5173". */
  origin: string
  decipher(text: string): string
}

export interface Reply {
  returnModel: { code: string; message: string; value: unknown; [more: string]: unknown }
}

export const tokenFields = ['strToken', 'token', 'strtoken'] as const
type TokenField = (typeof tokenFields)[number]
type Given<Field, Name, Value> = [Extract<Field, Name>] extends [never] ? undefined : Value

/** Declares operations by name; each one's `fields` are those it names itself. */
export const operations = <Fields extends Record<string, string>>(all: {
  [Name in keyof Fields]: Operation<Fields[Name]>
}) => all as unknown as Record<string, Operation>

export const ok = (value: unknown = '', more: object = {}): Reply => ({
  returnModel: { code: '1000', message: '操作成功', value, ...more },
})

export const refused = (code: string, message: string, more: object = {}): Reply => ({
  returnModel: { code, message, value: '', ...more },
})

/** Nothing found. */
export const none = (zjcount = 0) => refused('0001', '暂无数据', { count: 0, zjcount, nextpage: 0 })

/** The asked page of the rows; `prepare` makes a stored row into the reply's. */
export function page<Row>(
  rows: Row[],
  fields: { PageNo: string; PageSize: string },
  prepare: (row: Row) => unknown = row => row,
): Reply {
  const end = Number(fields.PageNo) * Number(fields.PageSize)
  const shown = rows.slice(end - Number(fields.PageSize), end)
  if (!shown.length) return none(rows.length)
  return ok(shown.map(prepare), {
    count: shown.length,
    zjcount: rows.length,
    nextpage: end < rows.length ? 1 : 0,
  })
}

/** A request that no correct client sends. Its sentence goes to the developer, not to the user. */
export class Misuse extends Error {
  constructor(
    message: string,
    readonly status: 400 | 404 = 400,
  ) {
    super(message)
  }
}
