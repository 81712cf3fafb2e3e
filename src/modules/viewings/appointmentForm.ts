import { today } from '@/utils/dates'
import type { Appointment } from './appointments'
import { type Moment, momentText, storedMoment } from './moment'

/** What both forms of an appointment fill in. */
export interface AppointmentDraft {
  moment: Moment
  title: string
  /** A shared card needs a title: this one stays when it is emptied. */
  keptTitle: string
  text: string
}

export const newAppointment = (): AppointmentDraft => ({
  moment: { date: today(), slot: '' },
  title: '约看分享合集',
  keptTitle: '约看分享合集',
  text: '',
})

export const storedAppointment = ({
  yksj,
  ykfxbt = '',
  ykfxnr = '',
}: Partial<Appointment>): AppointmentDraft => ({
  moment: storedMoment(yksj),
  title: ykfxbt,
  keptTitle: ykfxbt,
  text: ykfxnr,
})

export const appointmentFault = ({ moment }: AppointmentDraft) =>
  momentText(moment) ? undefined : '请选择约看时间!'

/** What requests say of it. */
export const appointmentFields = ({ moment, title, keptTitle, text }: AppointmentDraft) => ({
  strYksj: `${momentText(moment)}:00.000`,
  strYkfxbt: title || keptTitle,
  strYkfxnr: text,
})
