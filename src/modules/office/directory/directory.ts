import { picture } from '@/service/addresses'
import { type Reply, rowsOf, serviceCall } from '@/service/call'
import { session } from '@/service/session'
import { given } from '@/utils/util'

/** A department or an employee, by `lx`. */
interface StaffDirectoryRow {
  id: string
  mc?: string
  lx?: string
  /** Of an employee: photo, phone, number on the badge, position and mail address. */
  zstp?: string
  ygdh?: string
  ygbh?: string
  zw?: string
  dzyj?: string
}

const GetTxlListFv = (strSjbmbh: string, strGjz: string) =>
  serviceCall<StaffDirectoryRow[]>('GetTxlListFv', { lj: session.conn, strSjbmbh, strGjz })

/** A row, and whether a keyword has found it: then it is a person, whatever else it says. */
const directoryRow = (row: StaffDirectoryRow, found: boolean) => ({
  ...given(row),
  zstp: picture(row.zstp),
  found,
  isPerson: found || row.lx === '员工',
})
export type DirectoryRow = ReturnType<typeof directoryRow>

/** What stands directly in a department, people first; with a keyword whom it finds in the whole company. */
export async function directoryRows(department: string, keyword: string): Promise<Reply<DirectoryRow[]>> {
  const reply = await GetTxlListFv(keyword ? '' : department, keyword)
  const rows = rowsOf(reply).map(row => directoryRow(row, !!keyword))
  return {
    ...reply,
    value: [...rows.filter(row => row.isPerson), ...rows.filter(row => !row.isPerson && row.lx === '部门')],
  }
}
