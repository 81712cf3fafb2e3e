import { listOf, rowsOf, serviceCall } from '@/service/call'
import { session } from '@/service/session'

export interface Employee {
  id: string
  /** Name, photo, position, role, status, mail address and telephone. */
  ygxm: string
  zstp: string
  zw: string
  js: string
  zt: string
  dzyj: string
  ygdh: string
}

export interface Department {
  id: string
  bmmc: string
  ygxx: Employee[]
}

/** The company's departments with their employees, in the company's order. */
export const departmentTree = () => staff('GetListQyygbmbFv')

/** The same for pages that hand something over, and for the calls. */
export const GetListQyygbmb = () => staff('GetListQyygbmb')

async function staff(operation: string) {
  const reply = await serviceCall<Department[]>(operation, { lj: session.conn })
  return { ...reply, value: rowsOf(reply).map(row => ({ ...row, ygxx: listOf(row.ygxx) })) }
}

/** An employee as one of a department; requests name both. */
export interface Person {
  bmbh: string
  bmmc: string
  ygbh: string
  ygxm: string
  /** Photo. */
  zstp?: string
}

export const signedInPerson = (): Person => ({
  bmbh: session.dlbmbh,
  bmmc: session.dlbmmc,
  ygbh: session.dlygbh,
  ygxm: session.dlygxm,
  zstp: session.dlzstp,
})
