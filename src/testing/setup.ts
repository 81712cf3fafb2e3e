import 'fake-indexeddb/auto'
import { cleanup, configure } from '@testing-library/vue'
import { afterEach, beforeEach, vi } from 'vitest'
import { at } from '../../demo/dates'

// Many files run at once, and the first page of each has to be compiled.
configure({ asyncUtilTimeout: 5000 })

// Time passes as usual, and at once where a test says so (see `pass`). It is always evening: what the demo company did
// today has its own hours.
beforeEach(() => {
  vi.useFakeTimers({
    now: Date.parse(`${at(0, '21:00')}+08:00`),
    shouldAdvanceTime: true,
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'],
  })
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

// Pages in frames are not fetched, and links don't lead out of the test.
const { happyDOM } = window as unknown as { happyDOM: { settings: { navigation: object } } }
Object.assign(happyDOM.settings.navigation, {
  disableMainFrameNavigation: true,
  disableChildFrameNavigation: true,
  disableFallbackToSetURL: true,
})

// Nothing keeps the phone of a test busy.
window.requestIdleCallback = action => {
  action({ didTimeout: false, timeRemaining: () => 50 })
  return 0
}
