/*
 * Draws the chart component with one named line, then with another, and checks its text. The
 * drawing appears with a delay, hence the waiting.
 */
import { render, waitFor } from '@testing-library/vue'
import { expect, test } from 'vitest'
import Chart from './Chart.vue'
import { linesOf } from './lines'

const lines = (name: string) => ({
  legend: {},
  xAxis: { type: 'category' as const, data: ['26-01', '26-02'] },
  yAxis: { type: 'value' as const },
  series: linesOf([name], ['2026-01', '2026-02'], [{ ztmc: name, rq: '2026-02', cc: '12000' }]),
})

test('a chart shows its lines, and others when its options change', async () => {
  const { container, rerender, unmount } = render(Chart, { props: { options: lines('二手房') } })
  await waitFor(() => expect(container.textContent).toContain('二手房'))
  // This number isn't in the data; it is a mark on the value axis, which has to reach 12000.
  expect(container.textContent).toContain('10,000')

  await rerender({ options: lines('新房') })
  await waitFor(() => expect(container.textContent).toContain('新房'))
  expect(container.textContent).not.toContain('二手房')
  unmount()
})
