import type { Company, Subject } from '../company.ts'
import { day, now } from '../dates.ts'
import { none, ok, operations, refused } from '../operations.ts'
import { keepFile, picture } from './uploads.ts'

interface Department {
  id: string
  bmmc: string
  /** The department above; "0" at the top. */
  sjbmbh: string
}

export interface Employee {
  id: string
  ygxm: string
  /** The number on the employee's badge. */
  ygbh: string
  ygdh: string
  password: string
  bmbh: string
  /** A second department that also lists this employee; empty for most. */
  jzbmbh: string
  /** Position and role. */
  zw: string
  js: string
  /** "在职" or "离职". */
  zt: string
  dzyj: string
  zstp: string
  /** Pictures of the certificate and of the employee's own WeChat code. */
  cyzgzzp: string
  wxewm: string
  /** Day of joining. */
  rzrq: string
}

declare module '../company.ts' {
  interface Company {
    departments: Department[]
    /** The first four are a saleswoman, her manager, the director and a trainee, in every company. */
    employees: Employee[]
  }
}

type DepartmentSeed = [id: string, bmmc: string, sjbmbh: string]
type EmployeeSeed = [ygxm: string, bmbh: string, zw: string, js: string, yearsHere: number, jzbmbh?: string]

const agency: { departments: DepartmentSeed[]; employees: EmployeeSeed[] } = {
  departments: [
    ['1', '总经办', '0'],
    ['2', '销售中心', '0'],
    ['3', '城西大区', '2'],
    ['4', '翠苑店', '3'],
    ['5', '文新店', '3'],
    ['6', '滨江大区', '2'],
    ['7', '江南店', '6'],
    ['8', '江南店新房组', '7'],
    ['9', '权证部', '0'],
    ['10', '财务部', '0'],
    ['11', '人事行政部', '0'],
    ['12', '培训部', '0'],
  ],
  employees: [
    ['王敏', '4', '置业顾问', '置业顾问', 3],
    ['李建华', '4', '店长', '店长', 7],
    ['陈国栋', '1', '总经理', '总经理', 11],
    ['张磊', '4', '见习顾问', '实习生', 0],
    ['刘洋', '4', '高级置业顾问', '置业顾问', 4],
    ['刘洋', '7', '置业顾问', '置业顾问', 1],
    ['赵倩', '5', '店长', '店长', 6],
    ['孙浩然', '5', '置业顾问', '置业顾问', 2],
    ['周婷', '7', '店长', '店长', 5],
    ['吴志强', '8', '新房专员', '置业顾问', 2],
    ['郑晓燕', '2', '销售总监', '销售总监', 8],
    ['冯雪', '3', '大区经理', '销售总监', 7],
    ['沈佳怡', '9', '权证专员', '职能', 4, '10'],
    ['许文斌', '10', '财务主管', '职能', 9],
    ['马丽娟', '11', '人事经理', '职能', 6],
    ['高峰', '5', '置业顾问', '置业顾问', 3],
    ['林可欣', '7', '置业顾问', '置业顾问', 1],
    ['何俊', '6', '大区经理', '销售总监', 5],
  ],
}

const smallAgency: typeof agency = {
  departments: [
    ['501', '管理部', '0'],
    // Forms offer the employees of the department with this number.
    ['2', '销售部', '0'],
    ['503', '华东组', '2'],
    ['504', '翠苑店', '503'],
  ],
  employees: [
    ['何静', '504', '客户经理', '置业顾问', 2],
    ['罗毅', '504', '主管', '店长', 5],
    ['方海涛', '501', '总经理', '总经理', 9],
    ['谢雨桐', '504', '助理', '实习生', 0],
  ],
}

/** Gone from the company, still named in old rows. */
const former = '高峰'

function seedEmployees(company: Company): Employee[] {
  const [staff, firstId, phone] =
    company.dbid === '10021' ? [agency, 101, 13800000001] : [smallAgency, 601, 13900000001]
  return staff.employees.map(([ygxm, bmbh, zw, js, yearsHere, jzbmbh = ''], i) => ({
    id: String(firstId + i),
    ygxm,
    ygbh: `A${String(firstId + i).padStart(4, '0')}`,
    ygdh: String(phone + i),
    password: 'demo1234',
    bmbh,
    jzbmbh,
    zw,
    js,
    zt: ygxm === former ? '离职' : '在职',
    dzyj: `a${firstId + i}@example.com`,
    // One in six has no photo, so that the stand-in is seen too.
    zstp: i % 6 === 5 ? '' : picture(`portrait-${ygxm}`),
    cyzgzzp: js === '置业顾问' ? picture(`certificate-${ygxm}`) : '',
    wxewm: i % 2 ? '' : picture(`code-${firstId + i}`),
    rzrq: day(-365 * yearsHere - 40 - i * 9),
  }))
}

export const departmentName = (company: Company, id: string) =>
  company.departments.find(department => department.id === id)?.bmmc ?? ''

/** An employee by id; rows keep the ids of people and look up the rest. */
export const employeeOf = (company: Company, id: string) => company.employees.find(one => one.id === id)

/** How replies name a person; the texts are empty when there is no such employee. */
export function personOf(company: Company, id: string) {
  const { ygxm = '', zstp = '', bmbh = '' } = employeeOf(company, id) ?? {}
  return { ygxm, zstp, bmbh, bmmc: departmentName(company, bmbh) }
}

/** Whether a department is another one or lies anywhere below it. */
export function isWithin(company: Company, id: string, above: string): boolean {
  const department = company.departments.find(one => one.id === id)
  return !!department && (id === above || isWithin(company, department.sjbmbh, above))
}

/** Is an employee the one whom a list is filtered by, or one of that department? */
export const isOneOf = (
  company: Company,
  id: string,
  { strBmbh, strYgbh }: { strBmbh: string; strYgbh: string },
) =>
  (!strYgbh || id === strYgbh) &&
  (!strBmbh || isWithin(company, employeeOf(company, id)?.bmbh ?? '', strBmbh))

const present = (company: Company) => company.employees.filter(one => one.zt === '在职')

const departmentTree = (company: Company) =>
  company.departments.map(({ id, bmmc }) => ({
    id,
    bmmc,
    ygxx: present(company)
      .filter(one => one.bmbh === id || one.jzbmbh === id)
      .map(({ id, ygxm, zstp, zw, js, zt, dzyj, ygdh }) => ({ id, ygxm, zstp, zw, js, zt, dzyj, ygdh })),
  }))

const pictureSlots = { '0': 'zstp', '1': 'cyzgzzp', '2': 'wxewm' } as const

export const staff: Subject = {
  tables: {
    departments: company =>
      (company.dbid === '10021' ? agency : smallAgency).departments.map(([id, bmmc, sjbmbh]) => ({
        id,
        bmmc,
        sjbmbh,
      })),
    employees: seedEmployees,
  },

  operations: operations({
    GetListQyygbmbFv: { needs: ['lj'], answer: ({ company }) => ok(departmentTree(company)) },
    GetListQyygbmb: { needs: ['lj'], answer: ({ company }) => ok(departmentTree(company)) },

    GetBmListFv: {
      needs: ['lj'],
      answer: ({ company }) =>
        ok(
          company.departments.map(({ id, bmmc, sjbmbh }) => ({
            id,
            mc: bmmc,
            sjbmbh,
            lx: '部门',
            ygsl: String(present(company).filter(one => one.bmbh === id).length),
          })),
        ),
    },

    /** `strLx` 1 departments, 2 the employees of one department and those below it, 3 both as a tree. */
    GetListBmygFv: {
      needs: ['lj', 'strLx', 'strBmid'],
      answer({ company, fields }) {
        if (fields.strLx === '1') return ok(company.departments.map(({ id, bmmc }) => ({ id, bmmc })))
        if (fields.strLx === '2') {
          const people = present(company).filter(one => isWithin(company, one.bmbh, fields.strBmid))
          return people.length ? ok(people.map(({ id, ygxm, zstp }) => ({ id, ygxm, zstp }))) : none()
        }
        return ok(
          departmentTree(company).map(department => ({
            ...department,
            ygxx: department.ygxx.map(one => ({ ...one, checkedxx: 'false' })),
          })),
        )
      },
    },

    GetYgxxxqFv: {
      needs: ['lj', 'strToken'],
      answer({ company, user }) {
        const { id, ygxm, ygbh, ygdh, zw, js, dzyj, zstp, cyzgzzp, wxewm, bmbh, rzrq } = user
        const today = new Date(`${day()}T12:00`)
        const lastDay = new Date(today.getFullYear(), today.getMonth() + 1, 0).getDate()
        const days = Math.round((Date.parse(day()) - Date.parse(rzrq)) / 86_400_000)
        const years = Math.floor(days / 365)
        return ok([
          {
            id,
            ygxm,
            ygbh,
            ygdh,
            zw,
            js,
            dzyj,
            zstp,
            cyzgzzp,
            wxewm,
            bmbh,
            bmmc: departmentName(company, bmbh),
            time: today.toLocaleDateString('zh-CN', { month: 'long', day: 'numeric', weekday: 'long' }),
            rzsj: years ? `${years}年${days % 365}天` : `${days}天`,
            sysj: String(lastDay - today.getDate()),
          },
        ])
      },
    },

    /** `strTplx` 0 the photo, 1 the certificate, 2 the WeChat code. */
    ModifyYgxxFv: {
      at: 'filehost',
      needs: ['lj', 'strToken', 'strDbid', 'strTplx', 'file'],
      answer({ company, user, fields, file }) {
        const slot = pictureSlots[fields.strTplx as keyof typeof pictureSlots]
        if (!slot) return refused('0001', '没有这种图片')
        user[slot] = keepFile(company, file)
        return ok(user[slot])
      },
    },

    ModifyYgMmFv: {
      needs: ['lj', 'strToken', 'strYMm', 'strXMm', 'strDbid'],
      answer({ user, fields }) {
        if (fields.strYMm !== user.password) return refused('0003', '原密码不正确')
        if (fields.strXMm.length < 6) return refused('0003', '新密码不能少于6位')
        user.password = fields.strXMm
        return { returnModel: { code: '1000', message: '密码修改成功', value: now() } }
      },
    },
  }),
}
