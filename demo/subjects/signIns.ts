/*
 * Records where employees were and when, and shows these sign-ins by record or by person and day.
 * New ones go to the front of the company's list, and the lists sent out are filtered from it,
 * paged, and turned into rows by signInRow. Photos come in separate calls afterwards, which name
 * the sign-in by the id that add returned. What an employee may see of others on the daily list
 * follows from the role and department, through scopeOf and maySee.
 */
import type { Company, Subject } from '../company.ts'
import { at, day, now, past } from '../dates.ts'
import { turn } from '../formFields.ts'
import { Misuse, none, ok, operations, page, refused, type Reply } from '../operations.ts'
import { may } from './rights.ts'
import { type Employee, employeeOf, isWithin, personOf } from './staff.ts'
import { keepFile, picture, uploadFields } from './uploads.ts'

/** An employee was at a place: for a customer, for records of a form, or for nothing. */
interface SignIn {
  id: string
  bdlb: string
  /** The numbers of several records are joined by ",". */
  bdbh: string
  ygbh: string
  ddmc: string
  dddz: string
  jingdu: string
  weidu: string
  /** The type that was chosen: one of the company's list, or a form. */
  lx: string
  bz: string
  djsj: string
  pictures: string[]
}

declare module '../company.ts' {
  interface Company {
    /** Newest first. */
    signIns: SignIn[]
  }
}

/**
 * Each entry is a name followed by its address; the seeding unpacks them in that order.
 */
const places = [
  ['翠湖花园南门', '浙江省杭州市西湖区翠苑街道文一路翠湖花园南门保安亭'],
  ['翠苑店', '杭州市西湖区文一路8号'],
]

/** Addresses of 18, 19 and 24 characters. */
const visited = [
  ['文三雅居', '浙江省杭州市西湖区文三路408号东门'],
  ['学府里三期', '浙江省杭州市西湖区文三路1408号东门'],
  ['古荡湾小区', '浙江省杭州市西湖区古荡街道天目山路226号东大门'],
]

/**
 * Reads employees, records and customers, so those tables must be filled before this one.
 */
function seedSignIns({ newId, employees, records, customers }: Company): SignIn[] {
  // The first record gets twelve sign-ins and the second just one.
  const onRecords = records.slice(0, 2).flatMap(({ id: bdbh }, k) =>
    Array.from({ length: k ? 1 : 12 }, (_, i): SignIn => {
      const [ddmc, dddz] = turn(places, i + k)
      // Odd rows have neither a note nor pictures. In even rows the slice ends at 5 - i, and a
      // negative end counts from the back: row 0 has five pictures, row 4 one, row 6 four again,
      // and row 10 none.
      return {
        id: newId(),
        bdlb: '14',
        bdbh,
        ygbh: turn(employees, i * 5).id,
        ddmc: ddmc!,
        dddz: dddz!,
        jingdu: '120.13',
        weidu: '30.28',
        lx: '房源',
        bz: i % 2 ? '' : '带客户看房',
        djsj: at(-i - 1, '14:25'),
        pictures: [1, 2, 3, 4, 5].slice(0, i % 2 ? 0 : 5 - i).map(n => picture(`flat-${i + n}`)),
      }
    }),
  )

  /** What somebody did today; the twelfth has neither a position nor anything else. */
  const today = ({ id: ygbh }: Employee, count: number) =>
    Array.from({ length: count }, (_, i): SignIn => {
      const [ddmc, dddz] = turn(visited, i)
      // Reached only by a person with twelve sign-ins, who thereby gets one without a time, which
      // isOf must still count as today's.
      const bare = i === 11
      // Odd rows are visits to customers, even ones plain attendance. The position moves a little
      // from row to row: row 1 lies 7 / 400 = 0.0175 east and 5 / 500 = 0.01 north of row 0.
      return {
        id: newId(),
        bdlb: i % 2 ? '6' : '',
        bdbh: i % 2 ? turn(customers, i).id : '',
        ygbh,
        ddmc: ddmc!,
        dddz: dddz!,
        jingdu: bare ? '' : String(120.12 + ((i * 7) % 12) / 400),
        weidu: bare ? '' : String(30.27 + ((i * 5) % 12) / 500),
        lx: i % 2 ? '拜访客户' : '考勤打卡',
        bz: i ? '' : '早会后出发',
        djsj: bare ? '' : past(0, `${String(8 + i).padStart(2, '0')}:05`),
        pictures: i ? [] : [picture('building-3'), picture('flat-2')],
      }
    }).reverse()

  // The company must have at least three employees, since the assertions below hide a missing one
  // from the type checker.
  const [me, manager, director] = employees
  return [...today(me!, 3), ...today(manager!, 12), ...today(director!, 1), ...onRecords]
}

/**
 * The employee's id and the raw picture list are taken out of the row and replaced by name,
 * portrait, department and picture objects. An empty time or note is sent as null.
 */
const signInRow = (company: Company, { ygbh, pictures, ...row }: SignIn) => {
  const { ygxm, zstp, bmmc } = personOf(company, ygbh)
  return {
    ...row,
    djsj: row.djsj || null,
    bz: row.bz || null,
    ygxm,
    zstp,
    bmmc,
    qdtplist: pictures.map(tplj => ({ tplj })),
  }
}

export function signInsOf(
  company: Company,
  user: Employee,
  fields: { strBdlb: string; strBdbh: string; PageNo: string; PageSize: string },
): Reply {
  // The joined numbers are split before comparing, so that a sign-in for "112,30" is found under
  // 30 but not under 12.
  const rows = company.signIns.filter(
    one => one.bdlb === fields.strBdlb && one.bdbh.split(',').includes(fields.strBdbh),
  )
  // Paging comes first because the message and the xzqx flag are then written into the reply that
  // it built.
  const reply = page(rows, fields, row => signInRow(company, row))
  if (!rows.length) reply.returnModel.message = '暂无签到信息'
  reply.returnModel.xzqx = may(company, user, '签到管理', '查看') ? 1 : 0
  return reply
}

/** Whose sign-ins an employee may see: those of one department, of all ("") or only the own ones. */
function scopeOf({ js, bmbh }: Employee) {
  // The three outcomes must be kept apart: undefined means no colleagues at all, while the empty
  // text is the widest scope. A plain truthiness test would confuse them.
  if (js === '实习生') return undefined
  return js === '总经理' ? '' : bmbh
}

function maySee(company: Company, user: Employee, ygbh: string) {
  // One's own sign-ins are visible whatever the scope. The department test runs only for a
  // non-empty scope, so an intern's undefined never reaches isWithin.
  const scope = scopeOf(user)
  return (
    ygbh === user.id || scope === '' || (!!scope && isWithin(company, personOf(company, ygbh).bmbh, scope))
  )
}

/** A sign-in without a time counts as one of today. */
const isOf = ({ djsj }: SignIn, date: string) => (djsj ? djsj.slice(0, 10) : day()) === date

const placeFields = ['strDdmc', 'strDddz', 'strJingdu', 'strWeidu'] as const
/**
 * Serves both as the operations' list of required fields and as the source of the field names in
 * the type that add accepts.
 */
const savedFields = [
  ...(['lj', 'strToken', 'strBmbh', 'strYgbh', 'strBdlb', 'strBdbh', 'strLx', 'strBz'] as const),
  ...placeFields,
]
const photoFields = [...uploadFields, 'strTpmc', 'strBz', ...placeFields] as const

function add(company: Company, user: Employee, fields: Record<(typeof savedFields)[number], string>) {
  if (!may(company, user, '签到管理', '新增')) return refused('0001', '没有签到权限')
  // Number gives 0 for an empty text and NaN for one that is no number, so both are turned away
  // here, as is a coordinate of exactly 0; "120.13" passes.
  if (!Number(fields.strJingdu) || !Number(fields.strWeidu) || !fields.strDddz)
    throw new Misuse('A sign-in has to say where it happened')
  const id = company.newId()
  // Put at the front because the list runs newest first. The person is taken from the login, not
  // from strYgbh. Line breaks in the note all become "\r\n", and an existing pair is matched
  // whole, so it is not doubled.
  company.signIns.unshift({
    id,
    bdlb: fields.strBdlb,
    bdbh: fields.strBdbh,
    ygbh: user.id,
    ddmc: fields.strDdmc,
    dddz: fields.strDddz,
    jingdu: fields.strJingdu,
    weidu: fields.strWeidu,
    lx: fields.strLx,
    bz: fields.strBz.replace(/\r?\n/g, '\r\n'),
    djsj: now(),
    pictures: [],
  })
  // The client needs this id to attach photos.
  return ok(id)
}

function addPhoto(
  company: Company,
  user: Employee,
  { strBdlb, strBdbh }: { strBdlb: string; strBdbh: string },
  file: Parameters<typeof keepFile>[1],
) {
  // For photos strBdbh holds the id of the sign-in itself, and strBdlb has to be "12"; any other
  // value is answered as if the sign-in did not exist.
  const found = company.signIns.find(one => one.id === strBdbh && strBdlb === '12')
  if (!found) return refused('0001', '签到信息不存在')
  if (found.ygbh !== user.id) return refused('1001', '没有上传图片权限')
  // The file is kept only after both checks, so a refused upload stores nothing. Pictures stay in
  // the order of their arrival.
  found.pictures.push(keepFile(company, file))
  return ok()
}

export const signIns: Subject = {
  tables: { signIns: seedSignIns },

  operations: operations({
    GetZnjlQdxxByIdFv: {
      needs: ['lj', 'strToken', 'strBdbh', 'strBdlb', 'strBdid', 'PageNo', 'PageSize'],
      answer: ({ company, user, fields }) => signInsOf(company, user, fields),
    },

    GetQdglCountFv: {
      needs: ['lj', 'strToken', 'strBmbh', 'strYgbh', 'strQdrq', 'strLx', 'strId'],
      answer: ({ company, fields }) =>
        ok(company.signIns.filter(one => one.ygbh === fields.strYgbh && isOf(one, fields.strQdrq)).length),
    },

    /** What somebody did on a day, from the morning on; or the one sign-in `strId`. */
    GetQdglListFv: {
      needs: [
        ...(['lj', 'strToken', 'strBmbh', 'strYgbh', 'strQdrq', 'PageNo', 'PageSize'] as const),
        ...(['strLx', 'strId'] as const),
      ],
      answer({ company, user, fields }) {
        // With strId given, person and day are ignored.
        const found = company.signIns.filter(one =>
          fields.strId ? one.id === fields.strId : one.ygbh === fields.strYgbh && isOf(one, fields.strQdrq),
        )
        // For a single sign-in the owner is read from the row found, so the right is checked
        // against the real owner. An unknown id has no owner and ends in an empty page.
        const owner = fields.strId ? found[0]?.ygbh : fields.strYgbh
        if (owner && !maySee(company, user, owner)) return refused('1001', '没有查看签到权限', { count: 0 })
        // The stored order is newest first, so it is turned round to run from the morning on.
        // Reversing in place is harmless to the company's list because filter returned a new
        // array.
        return page(found.reverse(), fields, row => signInRow(company, row))
      },
    },

    GetCkqdQx: {
      needs: ['lj', 'strToken', 'strYgbh'],
      answer({ company, fields }) {
        const asked = employeeOf(company, fields.strYgbh)
        const scope = asked && scopeOf(asked)
        // Compared with undefined because an empty scope is a valid answer, meaning every
        // department. An unknown employee is refused in the same way as an intern.
        return scope === undefined ? refused('1001', '没有查看其他员工签到的权限') : ok(scope)
      },
    },

    /** The forms at whose records people sign in. */
    GetZnjlQdMenuFv: {
      needs: ['lj', 'strToken'],
      answer({ company }) {
        const forms = company.forms.slice(0, 2)
        return forms.length ? ok(forms.map(({ id, mkmc }) => ({ id, bdmc: mkmc }))) : none()
      },
    },

    AddYgQdjlFv: {
      needs: savedFields,
      answer: ({ company, user, fields }) => add(company, user, fields),
    },
    /** `strQdlx` "1": of a type of the company's list, "2": at records of a form. */
    AddYgQdjlFv_V2: {
      needs: [...savedFields, 'strQdlx'],
      answer: ({ company, user, fields }) => add(company, user, fields),
    },

    AddImageForAndroidQdFv: {
      at: 'filehost',
      needs: photoFields,
      answer: ({ company, user, fields, file }) => addPhoto(company, user, fields, file),
    },
    AddImageForAndroidQdFv_V1: {
      at: 'filehost',
      needs: [...photoFields, 'strQdlx'],
      answer: ({ company, user, fields, file }) => addPhoto(company, user, fields, file),
    },
  }),
}
