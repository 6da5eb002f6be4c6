/*
 * Replays a start on a fake clock, then a failure, and compares the names and times of the beacons
 * passed to the mocked `sendBeacon`.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { sendBeacon } from '@/core/beacon'

import { reportFrontendError, sendLoadBeacon } from './errorReports'

vi.mock('@/core/beacon', () => ({ sendBeacon: vi.fn() }))

/**
 * Calls add up during the test, so the last expectation repeats `stages` before the new entries.
 */
const sent = () => vi.mocked(sendBeacon).mock.calls.map(([{ b, t }]) => [b, Number(t)])

beforeEach(() => {
  // Error reports are also posted with `fetch`; the stub keeps them off the network.
  vi.spyOn(window, 'fetch').mockResolvedValue(new Response())
  vi.useFakeTimers({ now: 1000 })
  return () => vi.useRealTimers()
})

test('a start is traced once it is over, or as soon as it has failed', () => {
  sendLoadBeacon('main-loaded')
  vi.advanceTimersByTime(500)
  sendLoadBeacon('config-loaded')
  expect(sent()).toEqual([])
  vi.advanceTimersByTime(1500)
  const stages = [
    ['main-loaded', 1000],
    ['config-loaded', 1500],
  ]
  expect(sent()).toEqual(stages)

  sendLoadBeacon('router-ready')
  reportFrontendError('bootstrap-failure', { message: 'No storage' })
  vi.advanceTimersByTime(5000)
  expect(sent()).toEqual([...stages, ['router-ready', 3000], ['err:bootstrap-failure', 3000]])
})
