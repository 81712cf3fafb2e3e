/*
 * Tests `EventChannel` by itself, on a small channel with one event. The tests share that channel,
 * so each must leave it without handlers.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { EventChannel } from './EventChannel'

const bus = new EventChannel<{ changed: { id: string } }>()
const emit = () => bus.$emit('changed', { id: '1' })

afterEach(() => {
  bus.$off('changed')
  vi.restoreAllMocks()
})

// `first` is registered twice and so called twice per event; the channel doesn't drop duplicates.
test('every registration is called, in order, until it is removed', () => {
  const calls: string[] = []
  const first = () => calls.push('first')
  const second = () => calls.push('second')
  bus.$on('changed', first)
  bus.$on('changed', second)
  bus.$on('changed', first)
  emit()
  expect(calls).toEqual(['first', 'second', 'first'])

  bus.$off('changed', first)
  bus.$off('changed', () => {})
  emit()
  expect(calls.slice(3)).toEqual(['second'])

  // Without a handler the whole list goes, so the count stays at the four calls made so far.
  bus.$off('changed')
  emit()
  expect(calls).toHaveLength(4)
})

test('what a handler adds or removes counts from the next event on', () => {
  const added = vi.fn()
  const once = vi.fn(() => {
    bus.$off('changed', once)
    bus.$off('changed', removed)
    bus.$on('changed', added)
  })
  const removed = vi.fn()
  bus.$on('changed', once)
  // Stands behind `once` in the list, so it is already taken off when its turn comes, and is
  // called all the same.
  bus.$on('changed', removed)
  emit()
  expect([once, removed, added].map(handler => handler.mock.calls.length)).toEqual([1, 1, 0])
  emit()
  expect([once, removed, added].map(handler => handler.mock.calls.length)).toEqual([1, 1, 1])
})

test('a handler that fails keeps no other from its event', () => {
  const error = vi.spyOn(console, 'error').mockReturnValue()
  const next = vi.fn()
  bus.$on('changed', () => {
    throw new Error('broken')
  })
  // Registered after the handler that throws: it is reached only if the loop goes on past the
  // error.
  bus.$on('changed', next)
  emit()
  expect(next).toHaveBeenCalledWith({ id: '1' })
  expect(error).toHaveBeenCalled()
})

// Matters when types are checked; run as a test, it only emits to empty lists.
test('wrong names and payloads do not compile', () => {
  // @ts-expect-error an event that the channel doesn't have
  bus.$emit('removed', { id: '1' })
  // @ts-expect-error a payload without its field
  bus.$emit('changed', {})
})
