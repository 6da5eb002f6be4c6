import { QueryClient } from '@tanstack/vue-query'
import { expect, test } from 'vitest'

import { queryKeys } from '@/core/queryKeys'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'

import { seedProgramCachesFromLaunch } from './launchQuery'

test('a launch renews what workout screens open with, and keeps what it does not tell', () => {
  const client = new QueryClient()
  const key = queryKeys.programs.assignedDetail('program')
  const press = { id: 'press', exerciseName: 'Жим', allowedSubstitutions: ['дожим'] }
  client.setQueryData(key, {
    id: 'program',
    name: 'Старое имя',
    status: 'Active',
    trainingDays: [{ id: 'upper', exercises: [press] }, { id: 'removed' }],
  })
  const launch = {
    clients: [
      {
        program: {
          id: 'program',
          name: 'Новое имя',
          trainingDays: [{ id: 'upper', exercises: [{ id: 'press', exerciseName: 'Жим лёжа' }] }],
        },
        resultsByDay: [{ dayId: 'upper', results: ['result'] }],
      },
    ],
  }
  seedProgramCachesFromLaunch(client, launch as unknown as WorkoutLaunch)

  const day = { id: 'upper', exercises: [{ ...press, exerciseName: 'Жим лёжа' }] }
  expect(client.getQueryData(key)).toEqual({
    id: 'program',
    name: 'Новое имя',
    status: 'Active',
    trainingDays: [day],
  })
  const results = client.getQueryState(queryKeys.workouts.results('program', 'upper'))
  expect(results).toMatchObject({ data: ['result'], dataUpdatedAt: 0 })
})
