/** What a step tells of itself: "1" it is done, "2" everything ended there; of the others, somebody is at it. */
interface State {
  state?: string
  current?: boolean
}

const outcomes: Record<string, { dot: string; line: string }> = {
  1: { dot: 'greenyuan_small', line: '#00b800' },
  2: { dot: 'redyuan_small', line: '#ca0005' },
}

/** The moments of something that goes from step to step, for `Timeline`: how it began, which has no step, and the steps. */
export function momentsOf<Step>(
  begun: string | undefined,
  steps: readonly Step[],
  stateOf: (step: Step) => State,
) {
  const lineTo = (step: Step) => outcomes[stateOf(step).state ?? '']?.line ?? '#96989c'
  return [
    { dot: 'huangseyuan_small', line: outcomes[begun ?? '']?.line ?? '#bd5100', step: undefined },
    ...steps.map((step, place) => {
      const { state = '', current } = stateOf(step)
      const next = steps[place + 1]
      return {
        dot: outcomes[state]?.dot ?? (current ? 'yellowyuan_small' : 'huiseyuan_small'),
        /** In the colour of the step that it leads to. */
        line: next && lineTo(next),
        step,
      }
    }),
  ]
}
