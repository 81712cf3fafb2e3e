/*
 * Tests registration, delivery and removal on the app's shared `EventBus`. That object outlives a
 * single test, so its handlers are taken off after each one.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { EventBus, pageEvents } from './EventBus'

afterEach(() => {
  EventBus.$off('customerUpdated')
  vi.restoreAllMocks()
})

const emit = () => EventBus.$emit('customerUpdated', { refresh: true })

test('every registration is called, in order, until it is removed', () => {
  const calls: string[] = []
  const first = () => calls.push('first')
  const second = () => calls.push('second')
  EventBus.$on('customerUpdated', first)
  EventBus.$on('customerUpdated', second)
  EventBus.$on('customerUpdated', first)
  emit()
  expect(calls).toEqual(['first', 'second', 'first'])

  // Takes off both registrations of `first`, since `$off` filters by identity. The new function on
  // the next line equals none and removes nothing, so the second event adds only 'second' to the
  // three calls before.
  EventBus.$off('customerUpdated', first)
  EventBus.$off('customerUpdated', () => {})
  emit()
  expect(calls.slice(3)).toEqual(['second'])

  EventBus.$off('customerUpdated')
  emit()
  expect(calls).toHaveLength(4)
})

test('what a handler adds or removes counts from the next event on', () => {
  const added = vi.fn()
  // Runs in the middle of an event. `$emit` still walks the old list, so `removed` is called once
  // more and `added` not yet; the next event reaches `added` alone.
  const once = vi.fn(() => {
    EventBus.$off('customerUpdated', once)
    EventBus.$off('customerUpdated', removed)
    EventBus.$on('customerUpdated', added)
  })
  const removed = vi.fn()
  EventBus.$on('customerUpdated', once)
  EventBus.$on('customerUpdated', removed)
  emit()
  expect([once, removed, added].map(handler => handler.mock.calls.length)).toEqual([1, 1, 0])
  emit()
  expect([once, removed, added].map(handler => handler.mock.calls.length)).toEqual([1, 1, 1])
})

test('a handler that fails keeps no other from its event', () => {
  // Keeps the expected failure out of the test's output and shows that it was logged.
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const next = vi.fn()
  EventBus.$on('customerUpdated', () => {
    throw new Error('broken')
  })
  EventBus.$on('customerUpdated', next)
  emit()
  expect(next).toHaveBeenCalledWith({ refresh: true })
  expect(error).toHaveBeenCalled()
})

test('wrong names and payloads do not compile', () => {
  // @ts-expect-error an event of the other channel
  EventBus.$emit('ygSelected', {})
  // @ts-expect-error a payload without its fields
  pageEvents.$emit('ygSelected', { strJsYgmc: '王敏' })
})
