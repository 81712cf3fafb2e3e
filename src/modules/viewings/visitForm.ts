import { type StoredPicture, storedPictures } from '@/designs/media/storedPictures'
import { today } from '@/utils/dates'
import { type Moment, momentFault, momentText, storedMoment } from './moment'
import type { Visit } from './visits'

/** What the forms of a visit fill in. */
interface VisitDraft {
  planned: Moment
  place: string
  actual: Moment
  remark: string
  /** "1" or "0". */
  visited: string
  audited: string
  pictures: (StoredPicture & { id: string })[]
}

export const newVisit = (): VisitDraft => ({
  planned: { date: today(), slot: '' },
  place: '',
  actual: { date: '', slot: '' },
  remark: '',
  visited: '0',
  audited: '0',
  pictures: [],
})

const flag = (text?: string) => (text === '1' ? '1' : '0')

export function storedVisit({ yjdfsj, sjdfsj, dfdd = '', bz = '', sfdf, sfsh, tplist }: Visit): VisitDraft {
  const { planned } = newVisit()
  return {
    planned: yjdfsj ? storedMoment(yjdfsj) : planned,
    place: dfdd,
    actual: storedMoment(sjdfsj),
    remark: bz,
    visited: flag(sfdf),
    audited: flag(sfsh),
    // Here they are seen in the size of lists.
    pictures: storedPictures(tplist).map(one => ({ ...one, full: one.small })),
  }
}

/** A time is sent whole or not at all. */
const half = ({ date, slot }: Moment) => !!date !== !!slot

export const planFault = ({ planned, actual }: VisitDraft) =>
  momentFault('预计面访', planned) ?? (half(actual) ? outcomeFault({ actual }) : undefined)

export const outcomeFault = ({ actual }: Pick<VisitDraft, 'actual'>) => momentFault('实际面访', actual)

/** What requests say of a visit's plan, and of how it went. */
export const planFields = ({ planned, place }: VisitDraft) => ({
  strYjdfsj: momentText(planned),
  strDfdd: place,
})
export type PlanFields = ReturnType<typeof planFields>

export const outcomeFields = ({ actual, remark, visited }: VisitDraft) => ({
  strSjdfsj: momentText(actual),
  strBz: remark,
  strSfdf: visited,
})
export type OutcomeFields = ReturnType<typeof outcomeFields>
