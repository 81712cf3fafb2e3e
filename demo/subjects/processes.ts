/*
 * Keeps the step-by-step processes that run on a company's objects, from seeding them to listing,
 * starting, changing and deleting them. A scheme is only a template: stepsOf turns it into dated
 * steps, whose ids also name the picture and file slots in company.mediaThemes. The state of a
 * process is not stored; currentStep and stateOf work it out from the codes of its steps, and
 * processRow and stepRow build the outgoing rows from that. ModifyLcjdFv changes the stored steps
 * in place, so later reads show the result. The schemes must be filled before the processes,
 * because the seeding of processes looks at them.
 */
import type { Company, Subject } from '../company.ts'
import { day, isBetween, now } from '../dates.ts'
import { none, ok, operations, page, refused } from '../operations.ts'
import { picturesOf } from './albums.ts'
import { of } from './media.ts'
import { objectOf } from './objects.ts'
import { may } from './rights.ts'
import { type Employee, isOneOf, personOf } from './staff.ts'
import { picture } from './uploads.ts'

/** What the company does one after another, such as to sell a flat. */
interface Scheme {
  id: string
  famc: string
  steps: SchemeStep[]
}

/**
 * A template step knows only its length in days; dates come in when stepsOf places it behind the
 * step before it.
 */
interface SchemeStep {
  jdmc: string
  days: number
  /** Who handles it; else whoever has started the process. */
  jbrbh?: string
  /** The slots of its pictures and of its files; absent where it collects none. */
  pictures?: string[]
  files?: string[]
}

/**
 * A step of one running process, with its own handler, dates and marks, so changing it leaves the
 * scheme alone. An empty text stands for "not yet" in the fields about completion and approval.
 */
interface ProcessStep {
  id: string
  jdmc: string
  jbrbh: string
  yjkssj: string
  yjwcsj: string
  /** "0" open, "1" completed, "2" it has ended the process; by whom and when. */
  sfwc: string
  wcrbh: string
  wcsj: string
  bz: string
  /** "1" = approved; by whom and when. */
  sfsh: string
  shrbh: string
  shsj: string
  /** "1" = it collects pictures, and files. */
  xsctp: string
  xscwj: string
}

/** A scheme under way on an object. */
interface Process {
  id: string
  /**
   * The scheme's name, copied at the start; no id leads back from a process to its scheme.
   */
  lcfamc: string
  bdlb: string
  bdbh: string
  cjrbh: string
  cjsj: string
  steps: ProcessStep[]
}

declare module '../company.ts' {
  interface Company {
    processSchemes: Scheme[]
    /** Newest first. */
    processes: Process[]
  }
}

const [clerk, manager] = ['101', '102']

/**
 * Without ids, because the table function below draws new ones for each company.
 */
const schemes: Omit<Scheme, 'id'>[] = [
  {
    famc: '二手房交易流程',
    steps: [
      { jdmc: '签订合同', days: 2, pictures: ['签约现场', '身份证'], files: ['合同扫描件', '补充协议'] },
      { jdmc: '贷款审批', days: 7, jbrbh: clerk, pictures: ['征信报告'] },
      { jdmc: '缴税过户', days: 5, jbrbh: manager, files: ['完税证明'] },
      { jdmc: '物业交割', days: 3, pictures: [] },
    ],
  },
  {
    famc: '房源委托流程',
    steps: [
      { jdmc: '实地核验', days: 2, pictures: ['房屋实拍'] },
      { jdmc: '签订委托', days: 3, jbrbh: manager, files: ['委托书'] },
      { jdmc: '上架审核', days: 1, jbrbh: manager },
    ],
  },
  { famc: '临时流程', steps: [] },
]

/** Makes the steps of a scheme, the first of which starts so many days from today. */
function stepsOf(company: Company, { steps }: Pick<Scheme, 'steps'>, starter: string, start: number) {
  // The day on which the next step starts, counted from today; each step starts on the day the one
  // before it ends. With start 0 and lengths of 2, 7, 5 and 3 days, the planned ends fall on days
  // 2, 9, 14 and 17.
  let next = start
  return steps.map(({ jdmc, days, jbrbh = starter, pictures, files }): ProcessStep => {
    const id = company.newId()
    // The slots are registered under the new step's id, where slotsOf finds them. This stores the
    // scheme's own array, so adding a slot to one step in place would add it to the scheme as
    // well.
    company.mediaThemes[`30/${id}`] = pictures ?? []
    company.mediaThemes[`30fj/${id}`] = files ?? []
    // The order matters: the first `day(next)` must be read before `next += days` moves on to the
    // end of the step.
    const [yjkssj, yjwcsj] = [day(next), day((next += days))].map(date => `${date}T00:00:00`) as [
      string,
      string,
    ]
    // The flags ask whether a list exists, not whether it has entries: `pictures: []` gives xsctp
    // "1" without any slot, a missing key gives "0".
    return {
      ...{ id, jdmc, jbrbh, yjkssj, yjwcsj, sfwc: '0', wcrbh: '', wcsj: '', bz: '' },
      ...{ sfsh: '0', shrbh: '', shsj: '', xsctp: pictures ? '1' : '0', xscwj: files ? '1' : '0' },
    }
  })
}

const remarks = ['  客户首付<30万,月供>5千\r\n  征信  已查', '', '资料齐全']

function seedProcesses(company: Company): Process[] {
  // A company without schemes starts without processes. The others need at least three employees
  // and two records, which the casts and assertions below take for granted.
  if (!company.processSchemes.length) return []
  const [me, boss, director] = company.employees.map(({ id }) => id) as [string, string, string]

  // The number i sets the case: i % 5 gives the age and how many steps are handled, i % 4 the
  // scheme. With i = 3 the second scheme started 30 days ago and its three steps are all handled
  // and approved, so it is completed. With i = 2 nothing is handled after 6 days, and the first
  // step, planned for 2 days, is overdue.
  const process = (i: number, bdlb: string, bdbh: string, starter = me): Process => {
    // Only i = 9 takes the scheme without steps. `handled` is 2 there, but slicing an empty list
    // leaves nothing to mark.
    const scheme = schemes[i === 9 ? 2 : i % 4 === 3 ? 1 : 0]!
    const start = -[3, 12, 6, 30, 5][i % 5]!
    const steps = stepsOf(company, scheme, starter, start)
    const handled = [1, 2, 0, steps.length, 2][i % 5]!
    steps.slice(0, handled).forEach((step, k) => {
      // When i % 5 is 4, the second step ends the process; the steps after it stay open, yet none
      // of them is current.
      const ends = i % 5 === 4 && k === 1
      const done = { sfwc: ends ? '2' : '1', wcrbh: step.jbrbh, wcsj: `${day(start + 1 + k)}T15:20:00` }
      Object.assign(step, done, { bz: ends ? '客户放弃购买' : remarks[k % 3] })
      // The approval time is read from step.wcsj, so this has to come after the assignment above.
      if (i % 5 === 3 || (i % 5 === 1 && k === 1))
        Object.assign(step, { sfsh: '1', shrbh: boss, shsj: step.wcsj })
    })
    return {
      id: company.newId(),
      lcfamc: scheme.famc,
      bdlb,
      bdbh,
      cjrbh: starter,
      cjsj: `${day(start)}T09:30:00`,
      steps,
    }
  }

  const [record, other] = company.records
  const processes = [
    ...Array.from({ length: 12 }, (_, i) => process(i, '14', record!.id, i % 6 === 5 ? director : me)),
    process(1, '14', other!.id, boss),
    ...company.customers.slice(0, 3).map((one, i) => process(i, '6', one.id)),
    process(2, '18', '901', boss),
  ]
  // The places 0 and 1 count in order of creation, so the files must be added before the sort
  // below rearranges this same array. Both processes follow the first scheme, whose first step has
  // slots for pictures and files.
  seedFiles(company, processes[0]!.steps[0]!, 4)
  seedFiles(company, processes[1]!.steps[0]!, 1)
  // Comparing b with a puts the newest first, an order that AddLcjdFv keeps by inserting at the
  // front.
  return processes.sort((a, b) => b.cjsj.localeCompare(a.cjsj))
}

/** Puts so many pictures and files into the first slots of a step. */
function seedFiles(company: Company, { id: bdbh, jbrbh: djrbh }: ProcessStep, count: number) {
  const row = { bdlb: '30', bdbh, djrbh, djsj: now(600) }
  const [theme = ''] = slotsOf(company, '30', bdbh)
  const [wjmc = ''] = slotsOf(company, '30fj', bdbh)
  const paths = [
    '/uploads/files/合同.pdf',
    '/uploads/files/room.mp4',
    '/uploads/files/录音.wav',
    picture('flat-2'),
  ]
  // Each path goes with a picture of its own, from flat-4 on. A count of 4 adds four rows to both
  // tables, and a higher one adds no more, as there are only four paths.
  for (const [i, wjlj] of paths.slice(0, count).entries()) {
    const tplj = picture(`flat-${i + 4}`)
    company.objectPictures.push({ ...row, id: company.newId(), tpmc: theme, tpbz: '', tplj, sffm: '0' })
    // wjlx holds the slot that filesIn looks for, wjmc the file's name; here both get the same
    // text.
    company.attachments.push({ ...row, id: company.newId(), wjmc, wjdx: '', wjlj, wjlx: wjmc, wjbz: '' })
  }
}

/**
 * Two keys share the id of a step, `30/` for picture slots and `30fj/` for file slots. An id
 * without an entry has no slots.
 */
const slotsOf = (company: Company, bdlb: '30' | '30fj', id: string) =>
  company.mediaThemes[`${bdlb}/${id}`] ?? []

const picturesIn = (company: Company, stepId: string, slot: string) =>
  picturesOf(company, '30', stepId).filter(({ tpmc }) => tpmc === slot)
/**
 * Files are stored under kind "30" just like pictures; "30fj" occurs only in the keys of the
 * slots.
 */
const filesIn = (company: Company, stepId: string, slot: string) =>
  of(company.attachments, '30', stepId).filter(({ wjlx }) => wjlx === slot)

/** The slots of several steps, each group as three texts whose places belong together. */
function slotTexts(company: Company, steps: ProcessStep[]) {
  // Builds the three texts for one medium, with one place per slot in the same order. A step with
  // the slots 签约现场 and 身份证 and four pictures in the first gives "签约现场,身份证", then "4,0", then its
  // own id twice. The comma is the only separator, so a slot's name must not contain one.
  const texts = (bdlb: '30' | '30fj', inSlot: (company: Company, id: string, slot: string) => unknown[]) => {
    const slots = steps.flatMap(({ id }) => slotsOf(company, bdlb, id).map(slot => ({ id, slot })))
    // Without slots the names become null, while the counts and ids stay empty texts.
    return [
      slots.map(({ slot }) => slot).join() || null,
      slots.map(({ id, slot }) => inSlot(company, id, slot).length).join(),
      slots.map(({ id }) => id).join(),
    ]
  }
  const [strTwba, strTwbaC, strTwbaid] = texts('30', picturesIn)
  const [strTwba2, strTwbaC2, strTwbaid2] = texts('30fj', filesIn)
  return { strTwba, strTwbaC, strTwbaid, strTwba2, strTwbaC2, strTwbaid2 }
}

/** The step that a process waits for; there is none once a step has ended it. */
const currentStep = ({ steps }: Process) =>
  steps.some(({ sfwc }) => sfwc === '2') ? undefined : steps.find(({ sfwc }) => sfwc === '0')

/**
 * Compares year-month-day texts, whose alphabetical order is that of time. A step due today is not
 * overdue yet, and a handled one no longer can be.
 */
const isOverdue = ({ sfwc, yjwcsj }: ProcessStep) => sfwc === '0' && yjwcsj.slice(0, 10) < day()

/** The state of a process: the code that it is filtered by, its word and colour. */
function stateOf(process: Process) {
  const current = currentStep(process)
  // An ended process has no current step either, so it has to be recognised before the completed
  // ones. A process without steps is neither and comes out as "0".
  if (process.steps.some(({ sfwc }) => sfwc === '2')) return ['2', '终止', '#ca0005'] as const
  if (process.steps.length && !current) return ['1', '完结', '#00b800'] as const
  return current && isOverdue(current)
    ? (['3', '过期', '#ca0005'] as const)
    : (['0', '进行中', '#f79009'] as const)
}

/**
 * Counts the handled steps behind this one; above zero, ModifyLcjdFv no longer lets it be handled.
 * indexOf compares by identity, so `step` must be the object from this process and not a copy.
 */
const later = ({ steps }: Process, step: ProcessStep) =>
  steps.slice(steps.indexOf(step) + 1).filter(({ sfwc }) => sfwc !== '0').length

function stepRow(company: Company, user: Employee, process: Process, step: ProcessStep) {
  const handler = personOf(company, step.jbrbh)
  const isCurrent = step === currentStep(process)
  // bclqx needs only this, while bclbtn also needs the step to be the current one. In an ended
  // process no step is current, so bclbtn is "false" throughout.
  const mayHandle = step.jbrbh === user.id
  // The step's sfwc is the place in this table, so it must be "0", "1" or "2"; with another code
  // the destructuring would throw.
  const [, word, colour] = [
    ['', isOverdue(step) ? '已过期' : '未处理', isOverdue(step) ? '#ca0005' : '#96989c'],
    ['', '已完成', '#00b800'],
    ['', '已终止', '#ca0005'],
  ][Number(step.sfwc)]!
  const { strTwba, strTwbaC, strTwba2, strTwbaC2 } = slotTexts(company, [step])
  // The yes-or-no fields are texts in two spellings, "true" from String() and "True" from the
  // conditions; code that compares them depends on the case.
  return {
    ...{ id: Number(step.id), jdmc: step.jdmc, sfwc: Number(step.sfwc), sfsh: step.sfsh },
    ...{ yjkssj: step.yjkssj, yjwcsj: step.yjwcsj, wcsj: step.wcsj || null, bz: step.bz || null },
    wcrmc: personOf(company, step.wcrbh).ygxm || null,
    jbrbh: step.jbrbh,
    jbrmc: handler.ygxm,
    jbbmbh: handler.bmbh,
    jbbmmc: handler.bmmc,
    bCurrentStep: String(isCurrent),
    bGuoqi: String(isOverdue(step)),
    bclqx: mayHandle ? 'True' : 'False',
    bclbtn: String(mayHandle && isCurrent),
    bxgqx: mayModify(company, user, process) ? 'True' : 'False',
    bshqx2: mayApprove(company, user, step) ? 'True' : 'False',
    nshsl: later(process, step),
    zglczttxt2: word,
    zglcztcolor2: colour,
    ...{ strTwba, strTwbaC, strTwba2, strTwbaC2 },
  }
}

/**
 * The starter may change the steps without holding the right; others need it with regard to the
 * starter. The approval below is checked with regard to the step's handler instead.
 */
const mayModify = (company: Company, user: Employee, { cjrbh }: Process) =>
  cjrbh === user.id || may(company, user, '流程进度', '修改', cjrbh)
const mayApprove = (company: Company, user: Employee, { jbrbh }: ProcessStep) =>
  may(company, user, '流程进度', '审核', jbrbh)

function processRow(company: Company, user: Employee, process: Process) {
  const { steps, cjrbh, bdlb, bdbh } = process
  const starter = personOf(company, cjrbh)
  const { gldxlx, gldxnr, newbdid } = objectOf(company, bdlb, bdbh)
  const [, word, colour] = stateOf(process)
  const current = currentStep(process)
  // Ended steps count as handled, too. Two of four steps give 50 percent, one of three gives 33,
  // and no steps give 0 without a division by zero. sfsh is null until a step is handled, then 1
  // only if every step is approved.
  const handled = steps.filter(({ sfwc }) => sfwc !== '0').length
  // ZDays runs from the first planned start to the last planned end: 2 + 7 + 5 + 3 = 17 for the
  // first scheme. Rounding absorbs the hour by which a clock change can shift two local midnights.
  // strdqjd takes its fixed text whenever no step is current, so for ended processes as well.
  return {
    ...{ id: process.id, lcfamc: process.lcfamc, cjsj: process.cjsj, bdlb, bdbh },
    ...{ gldxnr, newbdid, newbdmc: gldxlx, sfygj: '1', sfytx: '1' },
    ...{ cjrbh, cjbmbh: starter.bmbh, cjrmc: starter.ygxm },
    sfsh: handled ? (steps.every(({ sfsh }) => sfsh === '1') ? 1 : 0) : null,
    zglczttxt: word,
    zglcztcolor: colour,
    glsfsh: Number(steps[0]?.sfwc ?? 0),
    strdqjd: current ? `<b>${current.jdmc}</b> ${word}，本节点${word}` : '全部节点已处理',
    strWczt: word,
    strWcztcolor: colour,
    ...slotTexts(company, steps),
    gllclist: steps.map(step => stepRow(company, user, process, step)),
    nWcjdbfb: steps.length ? Math.round((handled / steps.length) * 100) : 0,
    ZDays: steps.length
      ? Math.round((Date.parse(steps.at(-1)!.yjwcsj) - Date.parse(steps[0]!.yjkssj)) / 86_400_000)
      : 0,
  }
}

/** The starter, the handlers and who approved something, by the names of the filter. */
const people: Record<string, (process: Process) => string[]> = {
  cjr: ({ cjrbh }) => [cjrbh],
  jbr: ({ steps }) => steps.map(({ jbrbh }) => jbrbh),
  shr: ({ steps }) => steps.map(({ shrbh }) => shrbh),
}
/**
 * Everybody involved, in whatever role; an unapproved step contributes an empty id.
 */
const anyone = (process: Process) => Object.values(people).flatMap(of => of(process))

/**
 * The dates that a process can be filtered by, under the names that strRqlx carries. Each entry
 * returns a list, of which one date within the range is enough.
 */
const dates: Record<string, (process: Process) => string[]> = {
  cjsj: ({ cjsj }) => [cjsj],
  // Only a completed process has this date, which is that of its last step; an open or ended one
  // returns nothing and so drops out of the filter.
  lcwcsj: process => (stateOf(process)[0] === '1' ? [process.steps.at(-1)!.wcsj] : []),
  // `every` is also true for a process without steps; slice(-1) then yields an empty list where
  // reading the last step would fail.
  lcshsj: ({ steps }) => (steps.every(({ sfsh }) => sfsh === '1') ? steps.slice(-1).map(s => s.shsj) : []),
  ...Object.fromEntries(
    (['yjkssj', 'yjwcsj', 'wcsj', 'shsj'] as const).map(name => [
      name,
      ({ steps }: Process) => steps.map(step => step[name]),
    ]),
  ),
}

/**
 * The texts that a keyword is looked for in, under the names that strGjzlx carries.
 */
const texts: Record<string, (process: Process) => string[]> = {
  lcmc: ({ lcfamc }) => [lcfamc],
  jdmc: ({ steps }) => steps.map(({ jdmc }) => jdmc),
  bz: ({ steps }) => steps.map(({ bz }) => bz),
}

/** The kinds of object that processes run on; the list is filtered by their ids. */
const kinds = [
  { Id: 1, Name: '客户', bdlb: '6' },
  { Id: 2, Name: '房源项目记录', bdlb: '14' },
  { Id: 3, Name: '企业名录与商机', bdlb: '18' },
]

/**
 * Having started, handled or approved something in a process is enough to see it; everybody else
 * needs the right with regard to its starter.
 */
const maySee = (company: Company, user: Employee, process: Process) =>
  anyone(process).includes(user.id) || may(company, user, '流程进度', '查看', process.cjrbh)

/**
 * Requests name a step by its id alone, so the processes are searched for the one that owns it.
 * Both results are undefined if there is none; otherwise they are the stored objects, and changing
 * them changes the table.
 */
function findStep(company: Company, id: string) {
  const process = company.processes.find(({ steps }) => steps.some(step => step.id === id))
  return { process, step: process?.steps.find(step => step.id === id) }
}

const pictureRows = (company: Company, stepId: string, slot: string) => {
  const rows = picturesIn(company, stepId, slot)
  return rows.length ? ok(rows.map(({ tplj }) => ({ tplj }))) : none()
}
const fileRows = (company: Company, stepId: string, slot: string) => {
  const rows = filesIn(company, stepId, slot)
  return rows.length ? ok(rows.map(({ id, wjlj, wjmc }) => ({ id, wjlj, wjmc }))) : none()
}

/**
 * Moves a planned day and returns its midnight. A bare year-month-day is parsed as UTC and
 * toISOString writes UTC, so the local time zone cannot shift the day. Negative numbers go back,
 * and months carry over: the 30th of a month with 31 days plus 3 is the 2nd. `days` must be a real
 * number, or toISOString throws.
 */
const dayFrom = (date: string, days: number) =>
  `${new Date(Date.parse(date.slice(0, 10)) + days * 86_400_000).toISOString().slice(0, 10)}T00:00:00`

export const processes: Subject = {
  tables: {
    // One company gets no schemes and therefore no seeded processes. The copies are shallow: the
    // ids are new, but the `steps` arrays are shared between companies and must only be read.
    processSchemes: company =>
      company.dbid === '10858' ? [] : schemes.map(scheme => ({ id: company.newId(), ...scheme })),
    processes: seedProcesses,
  },

  operations: operations({
    GetLcjdListFv: {
      needs: [
        ...(['lj', 'strToken', 'strBmlx', 'strBmbh', 'strYgbh', 'strRqlx', 'strKssj', 'strJssj'] as const),
        ...([
          'strSfsh',
          'strZglczt',
          'strBdlb',
          'strBdbh',
          'strGjz',
          'strGjzlx',
          'PageNo',
          'PageSize',
        ] as const),
      ],
      answer({ company, user, fields }) {
        if (!may(company, user, '流程进度', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        // The filter carries an Id from `kinds`, not the code stored with a process: "2" leads to
        // "14". An unknown Id leaves this undefined, and then no process matches.
        const kind = kinds.find(({ Id }) => String(Id) === fields.strBdlb)
        const found = company.processes.filter(one => {
          const [state] = stateOf(one)
          // `every` would be true for a process without steps, so the length is tested first and
          // such a process counts as not approved.
          const isApproved = one.steps.length && one.steps.every(({ sfsh }) => sfsh === '1')
          // An empty strRqlx, strSfsh, strZglczt or strBdlb switches its condition off, and an
          // unknown strBmlx falls back to everybody involved. strRqlx, if set, must be a name in
          // `dates`; strGjzlx must be one in `texts` even without a keyword. strZglczt "4" is not
          // a state but finds what waits for this user, and "0" leaves out overdue processes,
          // which are "3".
          return (
            maySee(company, user, one) &&
            (people[fields.strBmlx] ?? anyone)(one).some(id => isOneOf(company, id, fields)) &&
            (!fields.strRqlx ||
              dates[fields.strRqlx]!(one).some(
                date => date && isBetween(date, fields.strKssj, fields.strJssj),
              )) &&
            (!fields.strSfsh || (fields.strSfsh === '1') === !!isApproved) &&
            (!fields.strZglczt ||
              (fields.strZglczt === '4'
                ? currentStep(one)?.jbrbh === user.id
                : state === fields.strZglczt)) &&
            (!fields.strBdlb || one.bdlb === kind?.bdlb) &&
            texts[fields.strGjzlx]!(one).some(text => text.includes(fields.strGjz.trim()))
          )
        })
        return page(found, fields, one => processRow(company, user, one))
      },
    },

    GetLcGllxFv: {
      needs: ['lj', 'strToken'],
      answer: () => ok(kinds.map(({ Id, Name }) => ({ Id, Name }))),
    },

    GetLcjdListByBdlbBdbhFv: {
      needs: ['lj', 'strToken', 'strBdlb', 'strBdbh', 'PageNo', 'PageSize'],
      answer({ company, user, fields }) {
        if (!may(company, user, '流程进度', '查看')) return refused('1001', '没有查看权限', { count: 0 })
        const found = of(company.processes, fields.strBdlb, fields.strBdbh)
        return page(found, fields, one => processRow(company, user, one))
      },
    },

    GetLcjdByIdFv: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        const found = company.processes.find(one => one.id === fields.strId)
        return found ? ok([processRow(company, user, found)]) : none()
      },
    },

    /** What lies in a slot: of a step of the lists, and of one on the page of its process. */
    GetLcjdTwbaTpFv: {
      needs: ['lj', 'strToken', 'strLcjlid', 'strJdid', 'strTpmc'],
      answer: ({ company, fields }) => pictureRows(company, fields.strJdid, fields.strTpmc),
    },
    GetLcjdTwbaWjFv: {
      needs: ['lj', 'strToken', 'strLcjlid', 'strJdid', 'strWjmc'],
      answer: ({ company, fields }) => fileRows(company, fields.strJdid, fields.strWjmc),
    },
    GetLcjdXqTwbaTpFv: {
      needs: ['lj', 'strToken', 'strLcid', 'strTpmc'],
      answer: ({ company, fields }) => pictureRows(company, fields.strLcid, fields.strTpmc),
    },
    GetLcjdXqTwbaWjFv: {
      needs: ['lj', 'strToken', 'strLcid', 'strWjmc'],
      answer: ({ company, fields }) => fileRows(company, fields.strLcid, fields.strWjmc),
    },

    GetLcjdLxListFv: {
      needs: ['lj', 'strToken'],
      answer({ company }) {
        const rows = company.processSchemes.map(({ id, famc }) => ({ id, famc }))
        return rows.length ? ok(rows) : none()
      },
    },

    AddLcjdFv: {
      needs: ['lj', 'strToken', 'strFaid', 'strBdlb', 'strBdbh'],
      answer({ company, user, fields }) {
        const scheme = company.processSchemes.find(one => one.id === fields.strFaid)
        if (!scheme || !may(company, user, '流程进度', '新增')) return refused('0001', '启动失败')
        // Goes to the front because the table is kept newest first and is not sorted again. The
        // first step starts today, and steps without a handler of their own fall to this user.
        company.processes.unshift({
          id: company.newId(),
          lcfamc: scheme.famc,
          bdlb: fields.strBdlb,
          bdbh: fields.strBdbh,
          cjrbh: user.id,
          cjsj: now(),
          steps: stepsOf(company, scheme, user.id, 0),
        })
        return ok()
      },
    },

    DelLcjdFv: {
      at: 'filehost',
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, user, fields }) {
        const place = company.processes.findIndex(one => one.id === fields.strId)
        // The place has to be tested first, as the right is checked against the starter of the
        // process found there.
        if (place < 0 || !may(company, user, '流程进度', '删除', company.processes[place]!.cjrbh))
          return refused('0001', '删除失败')
        company.processes.splice(place, 1)
        return ok()
      },
    },

    GetLcjdXxByIdFv: {
      needs: ['lj', 'strToken', 'strId'],
      answer({ company, fields: { strId } }) {
        // strId is the id of a step, not of a process, and its pictures and files are stored under
        // the same id. A file without a name goes out under that of its slot.
        const { step } = findStep(company, strId)
        if (!step) return none()
        const { sfwc, bz, sfsh, xsctp, xscwj } = step
        return ok([
          {
            ...{ sfwc: Number(sfwc), bz: bz || null, sfsh, xsctp: Number(xsctp), xscwj: Number(xscwj) },
            twbatplist: picturesOf(company, '30', strId).map(({ id, tplj, tpmc }) => ({
              ID: id,
              tplj,
              tpmc,
            })),
            twbafjlist: of(company.attachments, '30', strId).map(({ id, wjlj, wjmc, wjlx }) => ({
              id,
              wjlj,
              wjmc: wjmc || wjlx,
            })),
          },
        ])
      },
    },

    /** `Czlx` 1 handles a step, 2 changes its handler and planned end, 3 approves it or takes that back. */
    ModifyLcjdFv: {
      needs: [
        ...(['lj', 'strToken', 'Czlx', 'strId', 'strSfwc', 'strBz', 'strSfsh'] as const),
        ...(['strYjwcsj', 'strJbbmbh', 'strJbrbh', 'strTsbd'] as const),
      ],
      answer({ company, user, fields }) {
        const { process, step } = findStep(company, fields.strId)
        if (!process || !step) return refused('0001', '节点不存在')
        // This branch has to come before the test for an approved step below, or an approval could
        // not be taken back. A strSfsh other than "1" also clears who approved the step and when.
        if (fields.Czlx === '3') {
          if (!mayApprove(company, user, step)) return refused('0001', '没有审核权限')
          const isApproved = fields.strSfsh === '1'
          Object.assign(step, {
            sfsh: fields.strSfsh,
            shrbh: isApproved ? user.id : '',
            shsj: isApproved ? now() : '',
          })
          return ok()
        }
        // From here on an approved step is closed to requests that name it, until its approval is
        // withdrawn.
        if (step.sfsh === '1') return refused('0001', '节点已审核')

        if (fields.Czlx === '2') {
          if (!mayModify(company, user, process)) return refused('0001', '没有修改权限')
          // The shift is measured before any end moves. An end on the 10th set to the 13th gives
          // 3; with strTsbd "1" the following steps move along, so ends on the 10th, 15th and 18th
          // become the 13th, 18th and 21st. The new handler applies to the named step alone, and
          // planned starts stay. strYjwcsj should be a bare day, so that both sides are parsed as
          // UTC.
          const days = (Date.parse(fields.strYjwcsj) - Date.parse(step.yjwcsj.slice(0, 10))) / 86_400_000
          step.jbrbh = fields.strJbrbh
          const moved = fields.strTsbd === '1' ? process.steps.slice(process.steps.indexOf(step)) : [step]
          for (const one of moved) one.yjwcsj = dayFrom(one.yjwcsj, days)
          return ok()
        }

        // Reached by every Czlx other than 2 and 3. Only the step's handler gets past, and only
        // while no later step is handled, so handled steps can be reopened only from the last one
        // back.
        if (step.jbrbh !== user.id || later(process, step)) return refused('0001', '没有处理权限')
        const isHandled = fields.strSfwc !== '0'
        // A strSfwc of "0" reopens the step and clears who handled it and when, but the remark is
        // stored all the same. The pattern takes an optional carriage return along with the line
        // feed, so "\n" becomes "\r\n" and an existing "\r\n" is not doubled.
        Object.assign(step, {
          sfwc: fields.strSfwc,
          bz: fields.strBz.replace(/\r?\n/g, '\r\n'),
          wcrbh: isHandled ? user.id : '',
          wcsj: isHandled ? now() : '',
        })
        return ok()
      },
    },
  }),
}
