import type { ChartOptions } from '@/designs/charts/charts'
import { linesOf, type Point } from '@/designs/charts/lines'
import { listOf, type Reply, rowsOf, serviceCall } from '@/service/call'
import { loginFields } from '@/service/session'
import { twoDigits } from '@/utils/dates'
import { given } from '@/utils/util'

/** What the deals of an estate come to. The prices are yuan per m², but for those of whole flats, in 万元. */
export interface Summary {
  /** The price of the latest month and its change on the month before: "1" up, "2" down, by so many percent. */
  nian?: string
  yue?: string
  jj?: string
  bup?: string
  ffd?: string
  strColor?: string
  /** The dearest deal per m²: floor area, price, unit price and day, which is recent when the flag is "1". */
  jzmjzg?: string
  cjzjzg?: string
  cjdjzg?: string
  cjrqzg?: string
  sfdyzg?: string
  /** The cheapest one. */
  jzmjzd?: string
  cjzjzd?: string
  cjdjzd?: string
  cjrqzd?: string
  sfdyzd?: string
  /** Average price, and the days until a flat is sold: since a year, and over the last twelve months. */
  zcyear?: string
  cjdjmy?: string
  cjzqmy?: string
  cjdjzj?: string
  cjzqzj?: string
  cjdjzjColor?: string
}

/** The deal whose estate is asked about. */
interface Question {
  strCjid: string
  strXqmc: string
  strCs: string
}

/** Counts the months since the year 0; NaN for what is no date. */
function monthOf(date: string) {
  const [, year, month] = /^(\d{4})\D(\d{1,2})/.exec(date) ?? []
  return Number(year) * 12 + Number(month) - 1
}

/** The months from one date to another, both included: YYYY-MM. */
export function monthsBetween(first: string, last: string) {
  const months = []
  for (let month = monthOf(first); month <= monthOf(last); month++)
    months.push(`${Math.floor(month / 12)}-${twoDigits((month % 12) + 1)}`)
  return months
}

const space = (above: number, below: number) => ({ padding: [above, 5, below, 5] })

/** How prices have moved, as a chart. */
export async function GetFjcjHqFv({ strCjid, strXqmc, strCs }: Question): Promise<Reply<ChartOptions>> {
  const reply = await serviceCall<Point[], { value2: string }>('GetFjcjHqFv', {
    ...loginFields(),
    strCjid,
    strBdid: 0,
    strBdlb: 21,
    strDbh: 0,
    strIszx: 1,
    strCs,
  })
  const [names = '', first, last] = reply.value2?.split('&&&&') ?? []
  if (!first || !last) return { code: reply.code, message: reply.message }

  const months = monthsBetween(first, last)
  const each = (step: number) => (place: number) => place % step === 0 || place === months.length - 1
  return {
    code: '1000',
    message: '',
    value: {
      title: { text: `${strXqmc}房价走势` },
      tooltip: { trigger: 'axis', axisPointer: { type: 'line' } },
      grid: { top: '30%', left: '1%', right: '1%', bottom: '3%' },
      legend: space(35, 15),
      xAxis: {
        type: 'category',
        data: months.map(month => month.slice(2)),
        axisLabel: { rotate: 30, color: '#333', fontSize: 11, interval: each(6) },
        axisTick: { alignWithLabel: true, interval: each(4) },
      },
      yAxis: { type: 'value' },
      series: linesOf(names.split(','), months, rowsOf(reply)).map(line => ({ ...line, smooth: true })),
    },
  }
}

/** The summary, with the deals by rooms and, where there are any, by price bands as charts. */
export async function GetFjcjXqFv(question: Question) {
  const reply = await serviceCall<
    never,
    { value1: Summary[]; value2: { js?: string; je?: string }[]; value3: string }
  >('GetFjcjXqFv', { ...loginFields(), ...question })
  const [summary] = listOf(reply.value1)
  return {
    ...reply,
    value: summary && {
      ...given(summary),
      rooms: roomsChart(listOf(reply.value2)),
      bands: reply.value3 ? bandsChart(reply.value3) : undefined,
    },
  }
}

function roomsChart(rows: { js?: string; je?: string }[]): ChartOptions {
  const data = rows.map(({ js = '', je }) => ({ name: `${js}居室`, value: Number(je) || 0 }))
  const all = data.reduce((sum, { value }) => sum + value, 0) || 1
  return {
    title: { text: '成交房型占比分布 (单位：笔)' },
    color: ['#3366CC', '#DC3912', '#FF9900', '#91CC75', '#FAC858'],
    tooltip: {
      trigger: 'item',
      formatter: shown => {
        const { name, value } = shown as { name: string; value: number }
        return `${name}\n${value}  (${((value / all) * 100).toFixed(1)}%)`
      },
    },
    legend: { icon: 'circle', ...space(35, 15) },
    series: {
      type: 'pie',
      radius: '50%',
      // Below two lines of the legend.
      center: ['50%', '60%'],
      data,
      label: { formatter: '{c}' },
      emphasis: { label: { show: true }, itemStyle: { shadowBlur: 10, shadowColor: 'rgba(0, 0, 0, 0.5)' } },
    },
  }
}

function bandsChart(packed: string): ChartOptions {
  const [labels = [], counts = []] = packed.split('&&&&').map(part => part.split(';'))
  return {
    title: { text: '单价区间分布 ' },
    color: '#4CAF50',
    textStyle: { fontSize: 11 },
    tooltip: { trigger: 'axis', axisPointer: { type: 'shadow' }, textStyle: { fontSize: 11 } },
    grid: { left: '3%', right: '4%', bottom: '6%' },
    legend: { icon: 'rect', itemHeight: 10, ...space(35, 35) },
    xAxis: {
      type: 'category',
      data: labels,
      axisLabel: {
        interval: 0,
        color: '#333',
        fontSize: 11,
        formatter: label => (label.length > 5 ? `${label.slice(0, 5)}\n${label.slice(5)}` : label),
      },
      axisTick: { alignWithLabel: true },
    },
    yAxis: { type: 'value' },
    series: { type: 'bar', name: '笔数', barWidth: '50%', data: counts },
  }
}
