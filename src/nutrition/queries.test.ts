import { useQuery } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'

import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useUpdateMacros } from './queries'

const targets = { calories: 1800, protein: 120, fat: 60, carbs: 190, trainingDayMacros: null }

test('new targets are compared with the diary at once and when the service has caught up', async () => {
  await startFakeService()
  const readSummary = vi.fn(() => Promise.resolve({}))
  const { result: macros } = await openScreen(() => {
    useQuery({ queryKey: queryKeys.food.trainer.summary('anna', 'day'), queryFn: readSummary })
    return useUpdateMacros('anna')
  })
  expect(readSummary).toHaveBeenCalledTimes(1)
  await macros.mutateAsync(targets)
  await vi.waitFor(() => expect(readSummary).toHaveBeenCalledTimes(2))
  await vi.waitFor(() => expect(readSummary).toHaveBeenCalledTimes(3), { timeout: 3000 })
})
