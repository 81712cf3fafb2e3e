import type { LinkedObject } from '@/designs/company/linkedObject'
import type { Option } from '@/designs/company/valueLists'
import type { RowAction } from '@/designs/list/rowActions'
import { recordRight } from '@/designs/page/rightCheck'
import { momentsOf } from '@/designs/parts/timeline'
import type { Query } from '@/framework/pages'
import { fileHostCall, listOf, type RequestFields, rowsOf, serviceCall } from '@/service/call'
import { loginFields, session, unaskedLogin } from '@/service/session'
import { dayOf, exactTime, today } from '@/utils/dates'
import { cleanText, cut, delHtmlTag, given } from '@/utils/util'
import { slotsOfProcess, slotsOfStep, type SlotTexts } from './slots'

/** One step of a process. */
interface ProcessStep extends SlotTexts {
  id: string
  jdmc?: string
  /** "0" open, "1" completed, "2" it has ended the process; by whom, when, and the remark. */
  sfwc?: string
  wcrmc?: string
  wcsj?: string
  bz?: string
  /** "true" = the process waits for it; "true" = it is late. */
  bCurrentStep?: string
  bGuoqi?: string
  /** Who shall handle it, and from when to when. */
  jbbmbh?: string
  jbbmmc?: string
  jbrbh?: string
  jbrmc?: string
  yjkssj?: string
  yjwcsj?: string
  /** "1" = approved. */
  sfsh?: string
  /** How many later steps have taken effect. */
  nshsl?: string
  /** "True" = the user may handle it, change it, approve it; "true" = it can be handled now. */
  bclqx?: string
  bxgqx?: string
  bshqx2?: string
  bclbtn?: string
  /** Its state, and the colour of that. */
  zglczttxt2?: string
  zglcztcolor2?: string
}

/** What a company does step by step, such as to sell a flat, under way on an object. */
export interface Process extends LinkedObject, SlotTexts {
  id: string
  /** Name of its scheme. */
  lcfamc?: string
  /** Who started it, and when. */
  cjsj?: string
  cjrmc?: string
  cjbmbh?: string
  cjrbh?: string
  /** "1" = approved. */
  sfsh?: string
  /** Its state, and the colour of that. */
  zglczttxt?: string
  zglcztcolor?: string
  /** How the first step has ended, as `sfwc`. */
  glsfsh?: string
  /** How far it has come, as HTML; and a word of that with its colour. */
  strdqjd?: string
  strWczt?: string
  strWcztcolor?: string
  /** The name of a record's form. */
  newbdmc?: string
  gllclist?: ProcessStep[]
  /** On its own page: how much of it is done in percent, and how many days it takes. */
  nWcjdbfb?: string
  ZDays?: string
}

/** The filters as they stand when the list opens. */
export const processFilters = () => ({
  strBmlx: '',
  strBmbh: '',
  strYgbh: '',
  strRqlx: '',
  strKssj: today(),
  strJssj: today(),
  strSfsh: '',
  strZglczt: '',
  /** The id of a kind of object, see `GetLcGllxFv`. */
  strBdlb: '',
  strGjz: '',
  strGjzlx: 'lcmc',
})

/** One page of the processes that the user may see. */
export const GetLcjdListFv = (filters: ReturnType<typeof processFilters>, PageNo: number) =>
  serviceCall<Process[]>('GetLcjdListFv', { ...loginFields(), ...filters, strBdbh: '', PageNo, PageSize: 10 })

/** One page of the processes of one object. */
export const GetLcjdListByBdlbBdbhFv = ({ strBdlb, strBdbh }: Query, PageNo: number) =>
  serviceCall<Process[]>('GetLcjdListByBdlbBdbhFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    PageNo,
    PageSize: 10,
  })

/** The kinds of object that processes run on. */
export async function GetLcGllxFv(): Promise<Option[]> {
  const kinds = rowsOf(await serviceCall<{ Id: string; Name: string }[]>('GetLcGllxFv', loginFields()))
  return kinds.map(({ Id, Name }) => ({ label: cut(Name, 6), value: Id }))
}

export const GetLcjdByIdFv = (strId: string) =>
  serviceCall<Process[]>('GetLcjdByIdFv', { ...loginFields(), strId })

/** Deletes a process with all its steps. */
const DelLcjdFv = (strId: string) => fileHostCall('DelLcjdFv', { ...unaskedLogin(), lj: session.conn, strId })

export const deletion: RowAction<ProcessRow> = {
  label: '删除',
  icon: 'gzq_sc',
  right: ({ cjbmbh = '', cjrbh = '' }) => recordRight('流程进度', '删除', { bmbh: cjbmbh, ygbh: cjrbh }),
  ask: '是否删除该条信息?',
  request: ({ id }) => DelLcjdFv(id),
  done: ['流程进度删除成功'],
  failed: { '0001': '流程进度删除失败' },
  reloadsAfter: 1500,
}

/** `Czlx` 1 handles a step, 2 changes its handler and planned end, 3 approves it. What isn't among the `fields` goes empty. */
export const ModifyLcjdFv = (strId: string, Czlx: 1 | 2 | 3, fields: RequestFields) =>
  serviceCall('ModifyLcjdFv', {
    ...loginFields(),
    Czlx,
    strId,
    strSfwc: '',
    strBz: '',
    strSfsh: '',
    strYjwcsj: '',
    strJbbmbh: '',
    strJbrbh: '',
    strTsbd: '',
    ...fields,
  })

/** A step ready to be shown. */
function stepRow(sent: ProcessStep) {
  const step = given(sent)
  return {
    ...step,
    bz: delHtmlTag(step.bz),
    wcsj: exactTime(step.wcsj),
    yjkssj: dayOf(step.yjkssj),
    yjwcsj: dayOf(step.yjwcsj),
    slots: slotsOfStep(step.id, step),
  }
}
export type StepRow = ReturnType<typeof stepRow>

/** A process ready to be shown. */
export function processRow(sent: Process) {
  const process = given(sent)
  const steps = listOf(process.gllclist).map(stepRow)
  return {
    ...process,
    cjsj: exactTime(process.cjsj),
    gldxnr: cleanText(process.gldxnr),
    progress: coloured(process.strdqjd, process.strWczt, process.strWcztcolor),
    slots: slotsOfProcess(process.id, process),
    steps,
    moments: momentsOf(process.glsfsh, steps, ({ sfwc, bCurrentStep }) => ({
      state: sfwc,
      current: bCurrentStep === 'true',
    })),
  }
}
export type ProcessRow = ReturnType<typeof processRow>

/** Colours the first place where a word stands in an HTML text, not counting what stands inside a tag. */
export function coloured(html = '', word = '', colour = '') {
  const parts = html.split(/(<[^>]*>)/)
  const place = word ? parts.findIndex((part, place) => place % 2 === 0 && part.includes(word)) : -1
  if (place >= 0)
    parts[place] = parts[place]!.replace(
      word,
      () => `<span style="color:${colour};margin-right:3px">${word}</span>`,
    )
  return parts.join('')
}
