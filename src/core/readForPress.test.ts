/*
 * Checks that a reading for a press is sent at once and that the answer asked for last is the one
 * shown. The fake service holds each answer until the test releases it: `waiting[0]` belongs to
 * the first request, whether it came from the screen or the press, so a later request can be
 * answered first.
 */
import { useQuery, type QueryKey } from '@tanstack/vue-query'
import { afterEach, expect, test, vi } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { markServerDegraded, markServerHealthy } from './connectivity'
import { apiClient, readJson } from './http'
import { readForPress } from './readForPress'

const queryKey: QueryKey = ['steps']
const queryFn = ({ signal }: { signal: AbortSignal }) =>
  readJson(apiClient.get('steps', { signal }))

/** Answers that wait until the test sends them, oldest first. */
let waiting: ((answer: unknown) => void)[]

async function open() {
  waiting = []
  await startFakeService(() => new Promise((resolve) => waiting.push(resolve)))
  const screen = await openScreen(() => useQuery({ queryKey, queryFn }))
  return { ...screen, shown: () => screen.result.data.value }
}

const untilAsked = (times: number) => vi.waitFor(() => expect(waiting).toHaveLength(times))

// Without this, queries in the following tests would begin paused.
afterEach(markServerHealthy)

test('what is read for a press is sent while queries wait, and shown', async () => {
  markServerDegraded()
  const { result, queryClient, shown } = await open()
  expect(result.isPaused.value).toBe(true)
  const reading = readForPress(queryClient, { queryKey, queryFn })
  // The screen's query is paused, so this one request comes from the press.
  await untilAsked(1)
  waiting[0]?.(7000)
  await expect(reading).resolves.toBe(7000)
  await expect.poll(shown).toBe(7000)
})

test('an older answer that comes late does not replace it', async () => {
  const { queryClient, shown } = await open()
  await untilAsked(1)
  // Sets the two sending times apart. They are compared with `<` in milliseconds, so with equal
  // ones the screen's request wouldn't count as older.
  await new Promise((resolve) => setTimeout(resolve, 5))
  // Without a `queryFn`, the one in the screen's cached query is used.
  const reading = readForPress(queryClient, { queryKey })
  await untilAsked(2)
  waiting[1]?.(7000)
  await expect(reading).resolves.toBe(7000)
  waiting[0]?.(5000)
  // Checking earlier could pass merely because the late answer hadn't been handled yet.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  expect(shown()).toBe(7000)
})

test('it does not replace what was read after a change in the meantime', async () => {
  const { queryClient, shown } = await open()
  await untilAsked(1)
  waiting[0]?.(5000)
  await expect.poll(shown).toBe(5000)
  const reading = readForPress(queryClient, { queryKey })
  await untilAsked(2)
  await new Promise((resolve) => setTimeout(resolve, 5))
  void queryClient.invalidateQueries({ queryKey })
  await untilAsked(3)
  // The third request was sent after the press, so this answer must not cancel it, and its 7000 is
  // shown last.
  waiting[1]?.(6000)
  await reading
  waiting[2]?.(7000)
  await expect.poll(shown).toBe(7000)
})
