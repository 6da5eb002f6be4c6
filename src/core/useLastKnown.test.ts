/*
 * Visits a dashboard on several simulated days to check which stored answer stands in for today's.
 * The first two visits load an answer each and leave it in the device's storage. The third starts
 * while the server is marked as degraded, so it has to show the newest stored day, and then gets
 * its own answer once the server is healthy.
 */
import { useQuery, VueQueryPlugin } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { page } from 'vitest/browser'
import { defineComponent, h } from 'vue'

import { clearKeyValues } from '@/testing/clearKeyValues'

import { markServerDegraded, markServerHealthy } from './connectivity'
import { useToday } from './dates'
import { keys } from './keyValues'
import { createAppQueryClient } from './queryClient'
import { queryKeys } from './queryKeys'
import { useLastKnown } from './useLastKnown'

const fetchStreak = vi.fn<() => Promise<{ streak: number }>>()

const Home = defineComponent(() => {
  const { queryScope } = useToday('Europe/Moscow')
  const query = useQuery(() => ({
    queryKey: queryKeys.my.dashboard(queryScope.value),
    queryFn: fetchStreak,
  }))
  // Called without the scope, the key fits the answers of any day, whereas the query above asks
  // for one day only.
  const earlier = useLastKnown(query, queryKeys.my.dashboard())
  return () => [
    h('p', `Сегодня: ${query.data.value?.streak}`),
    earlier.value &&
      h('p', `${new Date(earlier.value.updatedAt).getDate()}-го: ${earlier.value.data.streak}`),
  ]
})

async function openPage() {
  // A new client for each visit, so an earlier answer can come only from storage, not from memory.
  const queryClient = createAppQueryClient(() => 'authz:anna')
  return render(Home, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
}

beforeEach(async () => {
  await clearKeyValues()
  markServerHealthy()
  // Vitest runs a returned function after the test, which restores the clock and the server state
  // even if it failed.
  return () => {
    markServerHealthy()
    vi.useRealTimers()
  }
})

test('the next day without a connection shows the newest day there is, until today is there', async () => {
  for (const day of [14, 15]) {
    // Only `Date` is faked. Real timers must go on, because rendering and the polling below depend
    // on them.
    vi.useFakeTimers({ now: new Date(`2026-04-${day}T12:00:00+03:00`), toFake: ['Date'] })
    fetchStreak.mockResolvedValueOnce({ streak: day })
    const { unmount } = await openPage()
    await expect.element(page.getByText(`Сегодня: ${day}`)).toBeVisible()
    // Waits until the answer is stored before the page goes away: one key after the 14th, two
    // after the 15th.
    await vi.waitFor(async () => expect(await keys()).toHaveLength(day - 13))
    await unmount()
  }

  // The 16th is skipped, so the newest stored day isn't simply yesterday.
  vi.useFakeTimers({ now: new Date('2026-04-17T12:00:00+03:00'), toFake: ['Date'] })
  markServerDegraded()
  await openPage()
  const earlier = page.getByText('15-го: 15')
  await expect.element(earlier).toBeVisible()

  let answer: (dashboard: { streak: number }) => void = () => undefined
  // The answer is held back to show that the earlier day stays visible while today's is loading.
  fetchStreak.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)))
  markServerHealthy()
  // Two calls belong to the earlier visits, so the third is today's first and wasn't made while
  // the server was degraded.
  await vi.waitFor(() => expect(fetchStreak).toHaveBeenCalledTimes(3))
  await expect.element(earlier).toBeVisible()
  answer({ streak: 17 })
  await expect.element(page.getByText('Сегодня: 17')).toBeVisible()
  await expect.element(earlier).not.toBeInTheDocument()
})
