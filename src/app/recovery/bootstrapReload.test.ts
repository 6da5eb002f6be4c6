/*
 * Checks the marker in tab storage that keeps a failing page from reloading in a loop. Each load()
 * yields a module with its own unset flag, while session storage carries the marker from one
 * simulated page to the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import type * as BootstrapReload from './bootstrapReload'

const KEY = 'palvano:bootstrap-recovery'
const reload = vi.fn<() => void>()

/**
 * Fakes only Date, so the dynamic imports still run on real timers.
 */
const setTime = (now: number) => void vi.useFakeTimers({ toFake: ['Date'], now })

let pageLoads = 0

/** Imports a fresh copy of the module, as after a page load; the query string bypasses the module cache. */
const load = (): Promise<typeof BootstrapReload> => {
  pageLoads += 1
  return import(/* @vite-ignore */ `./bootstrapReload.ts?page=${pageLoads}`)
}

beforeEach(() => sessionStorage.clear())
afterEach(() => void vi.useRealTimers())

test('a page reloads once, and its successor only after a while', async () => {
  const first = await load()
  setTime(1_000_000)
  expect(first.scheduleBootstrapReload('chunk-error', reload)).toBe(true)
  expect(first.isRecoveryPending()).toBe(true)
  // The marker is 20 seconds old, but the module's own flag refuses before the marker is read, so
  // it stays stored for the second page.
  setTime(1_020_000)
  expect(first.scheduleBootstrapReload('chunk-error', reload)).toBe(false)

  const second = await load()
  setTime(1_015_000)
  expect(second.scheduleBootstrapReload('chunk-error', reload)).toBe(false)
  setTime(1_015_001)
  expect(second.scheduleBootstrapReload('chunk-error', reload)).toBe(true)
  expect(reload).toHaveBeenCalledTimes(2)
})

test.each([
  ['{', null],
  ['{"reason":"boredom","startedAt":1000000}', null],
  ['{"reason":"chunk-error","startedAt":1000001}', null],
  ['{"reason":"chunk-error","startedAt":985000}', 'chunk-error'],
])('the marker %s counts as %s', async (text, reason) => {
  sessionStorage.setItem(KEY, text)
  const { readBootstrapRecoveryMarker } = await load()
  setTime(1_000_000)
  expect(readBootstrapRecoveryMarker()?.reason ?? null).toBe(reason)
  // Reading also deletes a rejected marker, so null is expected here.
  expect(sessionStorage.getItem(KEY)).toBe(reason && text)
})
