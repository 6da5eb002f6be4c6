import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { UnknownOutcomeError } from './errors'
import { SENDINGS } from './lostAnswers'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('nothing is sent again once people have read that the outcome is unknown', async () => {
  const send = vi.fn(async () => {
    await new Promise((resolve) => setTimeout(resolve, 5000))
    throw new TypeError('Failed to fetch')
  })
  const told = expect(SENDINGS.sendAgain(send)).rejects.toBeInstanceOf(UnknownOutcomeError)
  await vi.advanceTimersByTimeAsync(15_000)
  await told
  const tries = send.mock.calls.length
  expect(tries).toBeGreaterThan(1)
  await vi.advanceTimersByTimeAsync(120_000)
  expect(send).toHaveBeenCalledTimes(tries)
})
