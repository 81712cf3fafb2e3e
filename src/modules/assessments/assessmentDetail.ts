import type { ChartOptions } from '@/designs/charts/charts'
import { linesOf, type Point } from '@/designs/charts/lines'
import { listOf } from '@/service/call'
import { exactTime } from '@/utils/dates'
import { plainText, type TextLike } from '@/utils/util'
import { readOne, shownAssessment, type WholeAssessment } from './assessments'
import { customerRows, recordRows, storedRecords } from './linkedRows'
import { shownFiles, shownPictures } from './media'

/** An assessment with everything that its own page shows. */
interface AssessmentDetail extends WholeAssessment {
  /** In percent. */
  fwcd?: string
  dpsj?: string
  /** Its chart: how many periods there are, the names of the lines and the places on the x axis, joined by ",". */
  njls?: string
  strNames?: string
  strXcanshu?: string
  strDatas?: Point[]
}

export const GetLhxxByIdFv_V1 = readOne<AssessmentDetail>('GetLhxxByIdFv_V1')

/** What people wrote, run together. */
const runTogether = (text: TextLike) => plainText(text).replace(/\s/g, '')

export function assessmentDetail(sent: AssessmentDetail) {
  // Here the service's own count is a number, even where there is none.
  const one = shownAssessment({ ...sent, sfzdtj: '' })
  const records = storedRecords(one.bdlist)
  const bdmc = records[0]?.blz4 as string | undefined
  const report = runTogether(one.khqkhb)
  return {
    ...one,
    reached: one.khhbz ? one.khhbz + (one.dw ?? '') : '-',
    dpsj: exactTime(one.dpsj),
    report: report && one.khhbsj ? `${report}（汇报时间：${one.khhbsj}）` : report,
    review: runTogether(one.dpnr),
    pictures: shownPictures(one.tplist),
    files: shownFiles(one.wjlist),
    customers: customerRows(listOf(one.khlist)),
    records: recordRows(records, { bdmc }),
    bdmc,
    chart: Number(one.njls) > 1 ? chartOf(one) : undefined,
  }
}

const parts = (joined?: string) => (joined ? joined.split(',') : [])

/** How the values went from period to period. */
function chartOf({ strNames, strXcanshu, strDatas }: AssessmentDetail): ChartOptions {
  const places = parts(strXcanshu)
  return {
    tooltip: { trigger: 'axis', axisPointer: { type: 'line' } },
    legend: { data: parts(strNames) },
    grid: {
      top: '20%',
      left: '6%',
      right: '4%',
      bottom: '4%',
    },
    xAxis: {
      type: 'category',
      boundaryGap: false,
      // 2026-03 reads 26-03.
      data: places.map(place => place.slice(2)),
      axisLabel: { rotate: 35, color: '#333', fontSize: 11 },
    },
    yAxis: { type: 'value' },
    series: linesOf(parts(strNames), places, listOf(strDatas)),
  }
}
