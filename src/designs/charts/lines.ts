import type { ChartOptions } from './charts'

/** One point of a line, as the service sends it: the line's name, the place on the x axis and the value. */
export interface Point {
  ztmc?: string
  rq?: string
  cc?: string
}

/** A line for each name, with a value for each place on the x axis: 0 where the service has sent none. */
export const linesOf = (names: readonly string[], places: readonly string[], points: readonly Point[]) =>
  names.map(name => ({
    type: 'line' as const,
    name,
    data: places.map(place => points.find(({ ztmc, rq }) => ztmc === name && rq === place)?.cc ?? 0),
  })) satisfies ChartOptions['series']
