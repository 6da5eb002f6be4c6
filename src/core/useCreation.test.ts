/*
 * Plays through creations whose answer is lost, with fake timers and a list that changes only when
 * a test says so. `start` sends a request that fails like a broken connection, and `tell` then
 * acts as a finished read of the list. The tests differ in when the new record shows up: during
 * the wait, after the failure was told, or not at all.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'

import { setErrorToaster } from './errorToast'
import { useCreation } from './useCreation'

const FAILURE = 'Не удалось подключиться к серверу. Проверьте соединение и повторите.'
/** Texts of the shown toasts. */
let told: string[]

// The second callback removes a text again, so `told` holds what is still visible, not everything
// that was ever shown.
beforeEach(() => {
  told = []
  setErrorToaster(
    (text) => void told.push(text),
    (text) => void (told = told.filter((shown) => shown !== text)),
  )
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  vi.advanceTimersByTime(1000) // equal toasts within a second are merged
})

/** Starts a creation whose answer is lost. */
function start() {
  // `refetch` is a bare mock that changes neither the data nor `isFetching`, so a repeated request
  // is only counted.
  const list = {
    data: ref([{ id: 'old' }]),
    dataUpdatedAt: ref(1),
    isFetching: ref(false),
    refetch: vi.fn<() => Promise<unknown>>(),
  }
  const onFound = vi.fn<(id: string) => void>()
  const { create, isInDoubt } = useCreation(list, onFound)
  const outcome = vi.fn<(outcome: unknown) => void>()
  // Both handlers are the same mock, so it receives either the found id or the error, and the
  // rejection counts as handled.
  void create(() => Promise.reject(new TypeError('Failed to fetch'))).then(outcome, outcome)
  const tell = async (...ids: string[]): Promise<void> => {
    list.data.value = ids.map((id) => ({ id }))
    // The changed time is what marks the list as read since the failure. Without it `isInDoubt`
    // would stay true.
    list.dataUpdatedAt.value += 1
    await vi.advanceTimersByTimeAsync(0)
  }
  return { list, onFound, isInDoubt, outcome, tell }
}

test('a record that the list shows was created, and nobody hears of the lost answer', async () => {
  const { onFound, outcome, tell } = start()
  // After 4 s the creation is still waiting for the list; the last test shows that it has given up
  // by 5 s.
  await vi.advanceTimersByTimeAsync(4000)
  expect(outcome).not.toHaveBeenCalled()
  await tell('old', 'new')
  expect(outcome).toHaveBeenCalledExactlyOnceWith('new')
  expect([onFound.mock.calls, told]).toEqual([[], []])
})

test('a failure is told when the list shows nothing new, and taken back when it does later', async () => {
  const { isInDoubt, onFound, outcome, tell } = start()
  // Lets the failure be handled first. If `tell` came earlier, its new time would be taken as the
  // state before the failure, and the doubt wouldn't end.
  await vi.advanceTimersByTimeAsync(0)
  expect(isInDoubt.value).toBe(true)
  await tell('old')
  expect(outcome).toHaveBeenCalledExactlyOnceWith(expect.any(TypeError))
  expect([isInDoubt.value, told]).toEqual([false, [FAILURE]])
  // The creation has been rejected by now, so the record goes to `onFound` and the toast is
  // withdrawn.
  await tell('old', 'new')
  expect(onFound).toHaveBeenCalledExactlyOnceWith('new')
  expect(told).toEqual([])
})

test('a silent list is asked until it tells, and is not waited for that long', async () => {
  const { list, isInDoubt, outcome, tell } = start()
  await vi.advanceTimersByTimeAsync(5000)
  expect(outcome).toHaveBeenCalledExactlyOnceWith(expect.any(TypeError))
  expect([isInDoubt.value, told]).toEqual([true, [FAILURE]])
  const { length } = list.refetch.mock.calls
  // Imitates a read that fails: fetching starts and stops, but `dataUpdatedAt` stays. Each value
  // needs its own tick, or the watcher would see no change.
  for (const isFetching of [true, false]) {
    list.isFetching.value = isFetching
    await nextTick()
  }
  await vi.advanceTimersByTimeAsync(10_000)
  // The failed read sets one new timer of 3 s. Since the mock doesn't touch `isFetching`, nothing
  // sets another during the 10 s.
  expect(list.refetch).toHaveBeenCalledTimes(length + 1)

  await tell('old')
  await vi.advanceTimersByTimeAsync(10_000)
  expect(isInDoubt.value).toBe(false)
  expect(list.refetch).toHaveBeenCalledTimes(length + 1)
})
