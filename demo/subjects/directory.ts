/*
 * Answers the address book one level at a time, or searches it by keyword. Departments and people
 * come in one list, told apart by `lx`.
 */
import type { Subject } from '../company.ts'
import { none, ok, operations } from '../operations.ts'
import type { Employee } from './staff.ts'

const personRow = ({ id, ygxm, zstp, ygdh, ygbh, zw, dzyj }: Employee) => ({
  id,
  mc: ygxm,
  lx: '员工',
  zstp,
  ygdh,
  ygbh,
  zw,
  dzyj,
})

export const directory: Subject = {
  operations: operations({
    /** What stands directly in a department ("0" the company), or with a keyword the people whom it finds. */
    GetTxlListFv: {
      needs: ['lj', 'strSjbmbh', 'strGjz'],
      answer({ company, fields: { strSjbmbh, strGjz } }) {
        // Filtered first, so that neither browsing nor searching shows staff with another status.
        const present = company.employees.filter(one => one.zt === '在职')
        // A keyword searches the whole company and ignores `strSjbmbh`. Without one,
        // subdepartments precede people, and someone with a `jzbmbh` appears under that department
        // too.
        const rows = strGjz
          ? present.filter(one => one.ygxm.includes(strGjz) || one.ygdh.includes(strGjz)).map(personRow)
          : [
              ...company.departments
                .filter(one => one.sjbmbh === strSjbmbh)
                .map(({ id, bmmc: mc }) => ({ id, mc, lx: '部门', zstp: null })),
              ...present.filter(one => one.bmbh === strSjbmbh || one.jzbmbh === strSjbmbh).map(personRow),
            ]
        return rows.length ? ok(rows) : none()
      },
    },
  }),
}
