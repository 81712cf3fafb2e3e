import { openPage } from '@/framework/pages'
import type { StepRow } from './processes'

const pages = '/packageD/pages/Cwxx'

/** A step whose state isn't known stays as it is; an empty text would count as "0", and free it. */
const unknown = 'unknown'

/** Opens the page on which a step is handled; with "1" it is titled as being looked at. */
export const openHandling = (step: StepRow, Czlx: '0' | '1') =>
  openPage(`${pages}/LcjdCl/LcjdCl`, {
    strJdmc: step.jdmc,
    strId: step.id,
    strJbrbh: step.jbrbh,
    Czlx,
    nshsl: step.nshsl ?? unknown,
    strSfsh: step.sfsh ?? unknown,
    bclqx: step.bclqx,
  })

export const openChange = (step: StepRow) =>
  openPage(`${pages}/LcjdUpdate/LcjdUpdate`, {
    strJdmc: step.jdmc,
    strId: step.id,
    strJbbmbh: step.jbbmbh,
    strJbrbh: step.jbrbh,
    strJbbmmc: step.jbbmmc,
    strJbrmc: step.jbrmc,
    strYjkssj: step.yjkssj,
    strYjwcsj: step.yjwcsj,
  })

export const openApproval = (step: StepRow) =>
  openPage(`${pages}/LcjdSh/LcjdSh`, { strJdmc: step.jdmc, strId: step.id, strSfsh: step.sfsh })
