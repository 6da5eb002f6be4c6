/*
 * Starts and ends a deload through useDeload in each of three scopes, checking the cached program
 * after both steps and then the requests sent, while a fake service answers 204 to everything.
 */
import { expect, test } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { clientScope, selfScope, trainerScope } from './scope'
import { useDeload } from './storedChanges'

test.each([
  [clientScope, 'my/program'],
  [trainerScope, 'programs'],
  [selfScope, 'my-training'],
])('a deload is there at once, until it ends', async (scope, path) => {
  const requests = await startFakeService(() => new Response(null, { status: 204 }))
  const { result, queryClient } = await openScreen(() => useDeload(scope))
  const session = { trainingDayId: 'd', recordedDate: '2030-05-01' }
  // Same training day on another date, so it must survive both steps: a deload is matched by day
  // and date together.
  const other = { ...session, recordedDate: '2030-04-01', reasonId: 1 }
  const queryKey = scope.keys.program('p')
  queryClient.setQueryData(queryKey, { workoutDeloads: [other] })
  const deload = { ...session, reasonId: 3 } as const
  await result.start.mutateAsync({ programId: 'p', ...deload })
  expect(queryClient.getQueryData(queryKey)).toEqual({ workoutDeloads: [other, deload] })
  await result.end.mutateAsync({ programId: 'p', ...session })
  expect(queryClient.getQueryData(queryKey)).toEqual({ workoutDeloads: [other] })
  expect(requests).toEqual([
    `POST ${path}/p/deload`,
    `POST ${path}/p/deload/complete?trainingDayId=d&recordedDate=2030-05-01`,
  ])
})
