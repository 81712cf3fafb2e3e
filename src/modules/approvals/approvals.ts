import type { LinkedObject } from '@/designs/company/linkedObject'
import { momentsOf } from '@/designs/parts/timeline'
import { openPage, type Query } from '@/framework/pages'
import { picture } from '@/service/addresses'
import { fileHostCall, listOf, serviceCall } from '@/service/call'
import { loginFields, session, unaskedLogin } from '@/service/session'
import { exactTime, timeOf, today } from '@/utils/dates'
import { cleanText, cut, given } from '@/utils/util'

/** One of the reviews that an application passes, one after another. */
export interface ReviewNode {
  id: string
  zdmc?: string
  /** "1" passed, "2" rejected, anything else pending; who said so, when and why. */
  sfsh?: string
  shrmc?: string
  shsj?: string
  yjjy?: string
  /** "0" as long as no later node is in effect. */
  nshsl?: string
  /** "True" in any of them: the user may review it. */
  bshqx1?: string
  bshqx2?: string
  bshqx3?: string
  bshqx4?: string
  bshqx5?: string
}

/** What somebody has applied for. */
export interface Application extends LinkedObject {
  id: string
  /** The name of its type. */
  lcmc?: string
  /** "1" passed, "2" rejected, "0" or nothing while it is under review. */
  sfsh?: string
  /** "0" as long as no node is in effect. */
  nysh?: string
  /** The applicant: numbers and names of department and employee, and the photo. */
  sqbmbh?: string
  sqrbh?: string
  sqrmc?: string
  sqbmmc?: string
  sqrzstp?: string
  sqsj?: string
  /** The state that leads to the first node. */
  glsfsh?: string
  gllclist?: ReviewNode[]
  /** What it is for. */
  blz4?: string
  /** The name of its object's kind. */
  newbdmc?: string
}

/** An application as the owner of files. */
export const ownerOf = (strBdbh: string) => ({ strBdlb: '13', strBdbh })

/** The filters as they stand when the list opens: on what the user has applied for. */
export const applicationFilters = () => ({
  /** Whom department and employee are about: "sqrbh" the applicant, "djrbh" who entered it. */
  strBmlx: 'sqrbh',
  strBmbh: session.dlbmbh,
  strYgbh: session.dlygbh,
  strRqlx: '',
  strKssj: today(),
  strJssj: today(),
  /** State of review; "3" waits for the user. */
  strSfsh: '',
  /** "yes": waits for the user; the user was told of it. */
  strMysp: '',
  strMycs: '',
  strGjz: '',
  strGjzlx: 'lcmc',
})

/** One page of the applications that the user may see. */
export const GetWdsqListFv = (
  filters: ReturnType<typeof applicationFilters>,
  PageNo: number,
  PageSize = 10,
) => serviceCall<Application[]>('GetWdsqListFv', { ...loginFields(), ...filters, PageNo, PageSize })

/** One page of those about one object. */
export const GetWdsqListByBdldFv = ({ strBdlb, strBdbh }: Query, PageNo: number) =>
  serviceCall<Application[]>('GetWdsqListByBdldFv', {
    ...loginFields(),
    strBdlb,
    strBdbh,
    PageNo,
    PageSize: 10,
  })

export const DelWdsqFv = (strId: string) =>
  fileHostCall('DelWdsqFv', { ...unaskedLogin(), lj: session.conn, strId })

const states: Record<string, { text: string; icon: string; colour: string }> = {
  0: { text: '审核中', icon: 'blackyuan', colour: 'var(--text)' },
  1: { text: '通过', icon: 'yclgreen2', colour: '#04aa78' },
  2: { text: '驳回', icon: 'bhred', colour: '#ff1320' },
}

/** A review as the timelines show it. */
export function reviewStep(sent: ReviewNode) {
  const { zdmc = '', sfsh, shrmc = '', shsj, yjjy = '', ...node } = given(sent)
  /** Who decided it, and when. */
  const decided = `${shrmc}于${timeOf(shsj)}`
  return { ...node, zdmc, state: sfsh, decided, yjjy }
}

/** What a list says about one. */
export function outcomeOf({ zdmc, state, decided, yjjy }: ReturnType<typeof reviewStep>) {
  if (state === '1') return `${zdmc}：${decided}通过该申请!`
  if (state === '2') return `${zdmc}：${decided}驳回该申请！`
  return zdmc + (yjjy ? '：未通过！' : '：还未审核！')
}

/** An application as the lists show it. */
export function applicationRow(sent: Application) {
  const application = given(sent)
  return {
    ...application,
    sqrmc: cut(application.sqrmc, 5),
    sqbmmc: cut(application.sqbmmc, 5),
    photo: picture(application.sqrzstp),
    sqsj: exactTime(application.sqsj),
    mark: states[application.sfsh || '0'],
    moments: momentsOf(application.glsfsh, listOf(application.gllclist).map(reviewStep), step => ({
      ...step,
      current: !!step.yjjy,
    })),
    blz4: cleanText(application.blz4),
    gldxnr: cleanText(application.gldxnr),
  }
}
export type ApplicationRow = ReturnType<typeof applicationRow>

export const openApplication = ({ id: strId, lcmc: strLcmc }: Pick<Application, 'id' | 'lcmc'>) =>
  openPage('/packageA/pages/Company/WdsqXq/WdsqXq', { strId, strLcmc })
