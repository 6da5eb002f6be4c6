/*
 * Runs plan changes against a fake service and checks their effect on cached diary data and their
 * handling of lost answers. Each test opens a screen with the composables it needs, writes through
 * them, and then looks at the number of reads, the cached days or the outcome of the write.
 */
import { useQuery } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'

import { addDaysToDate, formatLocalDate } from '@/core/dates'
import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useDiaryDay } from './diaryQueries'
import { clientPlan, ownPlan } from './planScope'
import { useRecommendSupplements, useUpdateMacros } from './queries'
import { provideDiaryScope, selfScope } from './scope'

const targets = { calories: 1800, protein: 120, fat: 60, carbs: 190, trainingDayMacros: null }

test('new targets are compared with the diary at once and when the service has caught up', async () => {
  await startFakeService()
  const readSummary = vi.fn(() => Promise.resolve({}))
  const { result: macros } = await openScreen(() => {
    // The screen keeps this query in use, so each invalidation makes it read again and can be
    // counted.
    useQuery({ queryKey: queryKeys.food.trainer.summary('anna', 'day'), queryFn: readSummary })
    return useUpdateMacros(clientPlan('anna'))
  })
  expect(readSummary).toHaveBeenCalledTimes(1)
  await macros.mutateAsync(targets)
  await vi.waitFor(() => expect(readSummary).toHaveBeenCalledTimes(2))
  // The third read comes after the delay of 2000 ms, hence the longer limit.
  await vi.waitFor(() => expect(readSummary).toHaveBeenCalledTimes(3), { timeout: 3000 })
})

test('own days are measured by new targets before they are read again, but not those of the past', async () => {
  // The old targets have 1500 calories and no variant for training days.
  const { trainingDayMacros: _, ...former } = { ...targets, calories: 1500 }
  let isSlow = false
  await startFakeService(({ method, url }) => {
    if (method === 'PUT') return new Response(null, { status: 204 })
    // From here on reads never answer, so changed targets can only come from the cache.
    if (isSlow) return new Promise(() => undefined)
    // The address ends with the day, and a date such as 2026-04-16 has ten characters.
    const date = url.slice(-10)
    const dayType = 'training'
    return { date, dayType, target: former, restTarget: former, totals: former, entries: [] }
  })
  const today = formatLocalDate(new Date())
  const { result } = await openScreen(() => {
    provideDiaryScope(selfScope)
    // Yesterday, today and tomorrow.
    const days = [-1, 0, 1].map((ahead) => useDiaryDay(addDaysToDate(today, ahead)))
    return { days, macros: useUpdateMacros(ownPlan) }
  })
  const readTargets = () => result.days.map(({ data }) => data.value?.target?.calories)
  await vi.waitFor(() => expect(readTargets()).toEqual([1500, 1500, 1500]))
  isSlow = true
  const trainingDayMacros = { ...former, calories: 2100 }
  await result.macros.mutateAsync({ ...targets, trainingDayMacros })
  // Yesterday keeps its 1500. The other two are training days, so they take 2100 and not the plain
  // 1800.
  expect(readTargets()).toEqual([1500, 2100, 2100])
})

test('a change counts as saved when only its answer was lost', async () => {
  let plan = { ...targets, recommendations: null, supplements: ['Омега-3'], waterIntake: null }
  let isWorking = true
  await startFakeService(async (request) => {
    if (request.method === 'GET') return plan
    // The change is stored although the answer below is a 504. With `isWorking` off the answer is
    // the same, but the plan stays as it was.
    if (isWorking) plan = { ...plan, ...(await request.json()) }
    return new Response(null, { status: 504 })
  })
  const { result } = await openScreen(() => ({
    macros: useUpdateMacros(ownPlan),
    supplements: useRecommendSupplements(ownPlan),
  }))
  await result.macros.mutateAsync({ ...targets, calories: 2000 })
  await result.supplements.mutateAsync(['Креатин'])
  // The plan that is read after the failure now lacks the change, so the write has to reject.
  isWorking = false
  await expect(result.supplements.mutateAsync(['Цинк'])).rejects.toThrow()
})
