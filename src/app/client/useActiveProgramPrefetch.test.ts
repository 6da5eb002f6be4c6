/*
 * Checks against a fake service that the prefetch requests nothing while it is disabled, and loads
 * the active program with its results once it is enabled.
 */
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { useActiveProgramPrefetch } from './useActiveProgramPrefetch'

test('the running program is loaded ahead with what was done of it, once that is allowed', async () => {
  const programs = [
    { id: 'past', status: 'Completed' },
    { id: 'running', status: 'Active' },
  ]
  const running = { id: 'running', trainingDays: [{ id: 'legs' }] }
  // The address that ends with `my/program` gets the list; others, those of the results included,
  // get the single program.
  const requests = await startFakeService(({ url }) =>
    url.endsWith('my/program') ? programs : running,
  )
  setActivePinia(createPinia())
  const enabled = ref(false)
  await openScreen(() => [useActiveProgramPrefetch({ enabled })])
  // Gives a premature request time to show up; checked at once, the empty list would prove little.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(requests).toEqual([])
  enabled.value = true
  await vi.waitFor(() =>
    expect(requests).toEqual([
      'GET my/program',
      'GET my/program/running',
      'GET my/workout-results/program-days-status?programId=running',
      'GET my/workout-results/day-results?programId=running&trainingDayId=legs',
    ]),
  )
})
