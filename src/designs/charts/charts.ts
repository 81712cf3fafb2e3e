// The library is large: only `Chart.vue` imports this file, when there is something to draw; others import its types.
// A further kind of chart: add it, with what it needs, to `use` and its options to `ChartOptions`.
import {
  BarChart,
  type BarSeriesOption,
  LineChart,
  type LineSeriesOption,
  PieChart,
  type PieSeriesOption,
} from 'echarts/charts'
import {
  GridComponent,
  type GridComponentOption,
  type LegendComponentOption,
  LegendPlainComponent,
  TitleComponent,
  type TitleComponentOption,
  TooltipComponent,
  type TooltipComponentOption,
} from 'echarts/components'
import { type ComposeOption, init, use } from 'echarts/core'
import { SVGRenderer } from 'echarts/renderers'

use([
  LineChart,
  PieChart,
  BarChart,
  GridComponent,
  LegendPlainComponent,
  TitleComponent,
  TooltipComponent,
  SVGRenderer,
])

export type ChartOptions = ComposeOption<
  | LineSeriesOption
  | PieSeriesOption
  | BarSeriesOption
  | GridComponentOption
  | LegendComponentOption
  | TitleComponentOption
  | TooltipComponentOption
>

/** What all charts have in common, as long as their options say nothing else. */
const theme: ChartOptions = {
  textStyle: { color: '#000', fontSize: 10 },
  title: { left: 'center', top: 0, textStyle: { color: '#000', fontSize: 15 } },
  // The labels of the axes lie within it.
  grid: { outerBoundsMode: 'same', outerBoundsContain: 'axisLabel' },
  legend: { top: 0, bottom: 'auto', itemHeight: 14, textStyle: { color: '#000', fontSize: 11 } },
  tooltip: {
    // Else its text would be read as HTML.
    renderMode: 'richText',
    confine: true,
    backgroundColor: 'rgba(39,39,39,0.9)',
    borderColor: '#333',
    borderWidth: 1,
    textStyle: { color: '#fff', fontSize: 12 },
  },
}

/** Draws into an element, and follows its size. */
export function openChart(element: HTMLElement) {
  const chart = init(element, theme)
  const resized = new ResizeObserver(() => {
    // A covered page has no size.
    if (element.clientWidth) chart.resize()
  })
  resized.observe(element)

  return {
    show: (options: ChartOptions) => chart.setOption(options, { notMerge: true }),
    close() {
      resized.disconnect()
      chart.dispose()
    },
  }
}
