/*
 * Checks the dots and lines that `momentsOf` gives.
 */
import { expect, test } from 'vitest'
import { momentsOf } from './timeline'

test('each line has the colour of the step that it leads to, and the last step none', () => {
  const steps = [{ state: '1' }, { state: '2' }, { current: true }, {}]
  // Cuts 'greenyuan_small' down to 'green'.
  const shown = momentsOf('1', steps, step => step).map(({ dot, line }) => [dot.replace(/yuan.*/, ''), line])
  expect(shown).toEqual([
    ['huangse', '#00b800'],
    ['green', '#ca0005'],
    ['red', '#96989c'],
    ['yellow', '#96989c'],
    ['huise', undefined],
  ])
  // '0' has no entry in `outcomes`, so the beginning takes its own fallback colour, even without
  // steps.
  expect(momentsOf('0', [], () => ({}))).toMatchObject([{ line: '#bd5100' }])
})
