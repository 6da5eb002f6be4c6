/*
 * Drives the real rest timer through its actions, with a fake clock, a fake page visibility and
 * mocked signal calls. One `timer` serves the whole file, so `beforeEach` empties the storage and
 * initializes it for `anna`, and `afterEach` ends whatever still runs. The earlier tests check
 * times; the later ones check which signals are ordered or withdrawn and when the screen is kept
 * on.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

import { markServerDegraded, markServerHealthy } from '@/core/connectivity'
import { countsSilentPushes } from '@/push/countsSilentPushes'
import { clearKeyValues } from '@/testing/clearKeyValues'

import * as signal from './signal'
import { cancelRestTimerOnLogout, useRestTimer } from './useRestTimer'

vi.mock('./signal')
vi.mock('@/push/countsSilentPushes', () => ({ countsSilentPushes: vi.fn(async () => false) }))

const timer = useRestTimer()
const NOW = new Date('2030-01-07T10:00:00Z').getTime()

/**
 * The async variant also lets promise callbacks run between timeouts, which the timer's
 * asynchronous steps need.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000)
const seeStatus = () => expect.poll(() => timer.status.value)

let isVisible = true
async function show(isShown: boolean): Promise<void> {
  isVisible = isShown
  document.dispatchEvent(new Event('visibilitychange'))
  await Promise.resolve()
}

beforeEach(async () => {
  localStorage.clear()
  // Browsers send `storage` events only to other windows, so this one must be sent by hand.
  window.dispatchEvent(new StorageEvent('storage')) // drops values kept in memory
  await clearKeyValues()
  // Intervals and microtasks stay real; only the listed functions follow the fake clock.
  vi.useFakeTimers({ toFake: ['Date', 'setTimeout', 'clearTimeout'], now: NOW })
  vi.spyOn(document, 'visibilityState', 'get').mockImplementation(() =>
    isVisible ? 'visible' : 'hidden',
  )
  vi.mocked(signal.checkRestTimerSignalStatus).mockResolvedValue('idle')
  vi.mocked(signal.scheduleRestTimerSignal).mockResolvedValue('ready')
  await show(true)
  await timer.initialize('anna')
  timer.setWorkoutContext({ workoutScope: 'self:1:2', returnPath: '/workout', label: 'Ноги' })
})

afterEach(async () => {
  // Comes before the real clock returns, so that timeouts set under the fake one can still be
  // cleared there.
  await cancelRestTimerOnLogout()
  vi.useRealTimers()
})

type Action = () => Promise<void>

// The numbers are the seconds asked for, the seconds passed, then the remaining and total seconds
// after the action. With 60 s asked and 20.5 passed, +15 leaves 54.5, shown as 55, of 75 in total.
// With 48 passed, 12 − 15 would fall below zero, so 5 s remain and the total becomes 48 + 5 = 53.
test.each<[string, number, number, Action, number, number]>([
  ['as long as asked', 59.6, 0, timer.skipTimer, 0, 0],
  ['+15 s', 60, 20.5, () => timer.adjustTimer(15), 55, 75],
  ['+15 s, up to an hour', 3600, 5, () => timer.adjustTimer(15), 3600, 3600],
  ['+15 s with the hour full', 9999, 0, () => timer.adjustTimer(15), 3600, 3600],
  ['−15 s, down to 5 s', 60, 48, () => timer.adjustTimer(-15), 5, 53],
  ['−15 s with 5 s left', 60, 55, () => timer.adjustTimer(-15), 5, 60],
  ['a pause in the last moment', 1, 4.6, timer.pauseTimer, 1, 5],
  ['another timer', 60, 20, () => timer.startTimer(30), 30, 30],
])('%s', async (_, seconds, passed, act, remaining, total) => {
  // The start is limited too: 9999 becomes 3600, and 1 becomes 5, so that 4.6 s later 0.4 s are
  // left and shown as 1.
  await timer.startTimer(seconds)
  await pass(passed)
  await act()
  expect([timer.remainingSeconds.value, timer.totalSeconds.value]).toEqual([remaining, total])
})

test('a pause lasts; what goes on afterwards ends by the clock, however long the device slept', async () => {
  await timer.startTimer(60)
  await pass(15)
  // 15 of 60 s make 25, so `progress` counts the time passed, not the time left.
  expect([timer.progress.value, timer.displayTime.value]).toEqual([25, '0:45'])
  const { timerId } = timer
  const id = timerId.value
  await timer.pauseTimer()
  // Ten minutes of pause take nothing off: the 45 s left plus 15 make 1:00.
  await pass(600)
  await timer.adjustTimer(15)
  expect(timer.displayTime.value).toBe('1:00')
  await timer.resumeTimer()
  expect([timerId.value, timer.displayTime.value]).toEqual([id, '1:00'])

  // Moves the clock without firing timeouts, as when a device sleeps. The visibility changes then
  // make the timer compare itself with the clock.
  vi.setSystemTime(Date.now() + 1_800_000)
  await show(false)
  await show(true)
  await seeStatus().toBe('completed')
  await timer.addAfterCompletion()
  expect(timer.displayTime.value).toBe('0:30')

  // A rest that ended about a day ago is no longer reported as completed.
  vi.setSystemTime(Date.now() + 86_400_000)
  await show(false)
  await show(true)
  await seeStatus().toBe('idle')
})

test('a full storage stops no timer', async () => {
  // With each `setItem` failing, 60 − 20 + 15 = 55 s must still come out right.
  vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  await timer.startTimer(60)
  await pass(20)
  await timer.adjustTimer(15)
  expect(timer.displayTime.value).toBe('0:55')
  await timer.skipTimer()
  expect(timer.isActive.value).toBe(false)
})

test('the signal follows each change, and is asked for again after a failure', async () => {
  const steps: string[] = []
  const note = (step: string) => (target: { revision: number }) => {
    steps.push(`${step} ${target.revision}`)
  }
  vi.mocked(signal.scheduleRestTimerSignal).mockImplementation(async (target) => {
    note('order')(target)
    return 'ready'
  })
  vi.mocked(signal.writeRestTimerSuppression).mockImplementation(async (of) => note('drop')(of))
  vi.mocked(signal.cancelRestTimerSignal).mockImplementation(async (of) => {
    note('cancel')(of)
    return true
  })
  await timer.startTimer(60)
  expect([timer.signalStatus.value, timer.showSignalHint.value]).toEqual(['ready', true])
  await timer.adjustTimer(15)
  await timer.pauseTimer()
  await timer.resumeTimer()
  // Each order gets a new revision. Adjusting drops 1 and orders 2 without a cancel, pausing
  // cancels 2, and resuming orders 3. `splice(0)` also empties the list for the second half.
  expect(steps.splice(0)).toEqual(['order 1', 'drop 1', 'order 2', 'cancel 2', 'order 3'])

  vi.spyOn(console, 'warn').mockReturnValue()
  // This one call bypasses `note`, so the `order 4` expected at the end is the successful retry.
  vi.mocked(signal.scheduleRestTimerSignal).mockRejectedValueOnce(new Error('no network'))
  await timer.startTimer(90)
  expect(timer.signalStatus.value).toBe('schedule-failed')
  // The return from degraded to healthy sets off the new order.
  markServerDegraded()
  markServerHealthy()
  await expect.poll(() => timer.signalStatus.value).toBe('ready')
  await timer.skipTimer()
  expect(steps).toEqual(['cancel 3', 'order 4', 'cancel 4'])
})

test('while only rest signals are refused, they are ordered ever more rarely', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  // Each refusal makes the connection look degraded and healthy again 100 ms later, which invites
  // another order. Without growing waits, 20 s would hold about 200 orders instead of the four to
  // seven allowed below.
  vi.mocked(signal.scheduleRestTimerSignal).mockImplementation(async () => {
    setTimeout(markServerDegraded, 0)
    setTimeout(markServerHealthy, 100)
    throw new Error('refused')
  })
  await timer.startTimer(600)
  await pass(20)
  const { length } = vi.mocked(signal.scheduleRestTimerSignal).mock.calls
  expect(length).toBeGreaterThan(3)
  expect(length).toBeLessThan(8)
  vi.mocked(signal.scheduleRestTimerSignal).mockResolvedValue('ready')
  // Must outlast the wait that has built up by now, or the accepted order would not have gone out
  // yet.
  await pass(40)
  expect(timer.signalStatus.value).toBe('ready')
})

test('who looked elsewhere at the end hears of it by the signal, once', async () => {
  await timer.startTimer(60)
  await show(false)
  await pass(61)
  await seeStatus().toBe('completed')
  await show(true)
  // Coming back after the end must not cancel the signal, which still has to tell of it.
  expect(signal.cancelRestTimerSignal).not.toHaveBeenCalled()

  const deliver = (timerId: string | null, revision?: number) => {
    const detail: { timerId?: string; revision?: number; delivery?: Promise<boolean> } = {
      timerId: timerId ?? undefined,
      revision,
    }
    // `dispatchEvent` runs listeners synchronously, so a `delivery` promise they put into `detail`
    // can be read right after it.
    window.dispatchEvent(new CustomEvent('palvano:rest-timer-completed', { detail }))
    return detail.delivery
  }
  expect(await deliver('another')).toBe(false)
  // The id alone is not enough: revision 9 was never ordered, so this delivery is refused and
  // cancels nothing.
  expect(await deliver(timer.timerId.value, 9)).toBe(false)
  expect(await deliver(timer.timerId.value, 1)).toBe(true)
  expect(signal.cancelRestTimerSignal).toHaveBeenCalledOnce()
})

test('the screen stays on while people watch a timer that runs', async () => {
  const request = vi.spyOn(navigator.wakeLock, 'request')
  // Awaits each request made so far, so that a lock still being granted is counted too.
  const countHeld = async (): Promise<number> => {
    const locks = await Promise.all(request.mock.results.map(({ value }) => value))
    return locks.filter(({ released }) => !released).length
  }
  const seeLocks = () => expect.poll(countHeld)
  await timer.startTimer(60)
  await seeLocks().toBe(1)
  await show(false)
  await seeLocks().toBe(0)
  await show(true)
  await seeLocks().toBe(1)
  await timer.pauseTimer()
  await seeLocks().toBe(0)
  // Switched off before the browser has granted the wake lock.
  void timer.resumeTimer()
  await seeStatus().toBe('running')
  timer.setWakeLockEnabled(false)
  timer.setWakeLockEnabled(true)
  // Exactly one lock must remain after the quick off and on, neither none nor two.
  await seeLocks().toBe(1)
  await pass(61)
  await seeStatus().toBe('completed')
  await seeLocks().toBe(0)
})

test('where no push may be in vain, a page in front withdraws the signal before the end', async () => {
  vi.mocked(countsSilentPushes).mockResolvedValue(true)
  const listRevisions = (calls: { revision: number }[][]) => calls.map(([call]) => call?.revision)
  const ordered = () => listRevisions(vi.mocked(signal.scheduleRestTimerSignal).mock.calls)
  const withdrawn = () => listRevisions(vi.mocked(signal.cancelRestTimerSignal).mock.calls)
  await timer.startTimer(60)
  const [first = 0] = ordered()
  // At 54 s the signal still stands; at 56 s, with 4 s left, the visible page has withdrawn it.
  await pass(54)
  expect(withdrawn()).toEqual([])
  await pass(2)
  await expect.poll(withdrawn).toEqual([first])
  // Nobody would see the end on a hidden page, so the signal is ordered again under the next
  // revision.
  await show(false)
  await expect.poll(ordered).toEqual([first, first + 1])
  await show(true)
  await expect.poll(withdrawn).toEqual([first, first + 1])
  // Put back by hand, since `beforeEach` doesn't set this mock.
  vi.mocked(countsSilentPushes).mockResolvedValue(false)
})
