import { QueryClient } from '@tanstack/vue-query'
import { beforeEach, expect, test } from 'vitest'

import { queryKeys } from '@/core/queryKeys'

import { seedProgramCachesFromLaunch } from './launchQuery'

const programKey = queryKeys.programs.assignedDetail('program')
const resultsKey = queryKeys.workouts.results('program', 'upper')

const press = { id: 'press', exerciseName: 'Жим', allowedSubstitutions: ['дожим'] }
const known = {
  id: 'program',
  name: 'Старое имя',
  status: 'Active',
  trainingDays: [{ id: 'upper', exercises: [press] }, { id: 'removed' }],
}
const launched = {
  id: 'program',
  name: 'Новое имя',
  trainingDays: [{ id: 'upper', exercises: [{ id: 'press', exerciseName: 'Жим лёжа' }] }],
}

let client: QueryClient

beforeEach(() => {
  client = new QueryClient()
  client.setQueryData(
    queryKeys.workoutLaunch.data(),
    {
      clients: [{ program: launched, resultsByDay: [{ dayId: 'upper', results: ['new result'] }] }],
      askedAt: 2000,
    },
    { updatedAt: 4000 }, // the answer took its time
  )
})

test('a launch lays ready what workouts begin with, as something old', () => {
  seedProgramCachesFromLaunch(client)
  expect(client.getQueryState(programKey)).toMatchObject({ data: launched, dataUpdatedAt: 0 })
  const results = client.getQueryState(resultsKey)
  expect(results).toMatchObject({ data: ['new result'], dataUpdatedAt: 0 })
})

test('a launch renews a program that is older, and keeps what it does not tell', () => {
  client.setQueryData(programKey, known, { updatedAt: 1000 })
  seedProgramCachesFromLaunch(client)
  expect(client.getQueryState(programKey)).toMatchObject({ dataUpdatedAt: 1000 })
  expect(client.getQueryData(programKey)).toEqual({
    id: 'program',
    name: 'Новое имя',
    status: 'Active',
    trainingDays: [{ id: 'upper', exercises: [{ ...press, exerciseName: 'Жим лёжа' }] }],
  })
})

test('a launch leaves a program and results alone that came after it was asked for', () => {
  client.setQueryData(programKey, known, { updatedAt: 3000 })
  client.setQueryData(resultsKey, ['newest result'], { updatedAt: 3000 })
  seedProgramCachesFromLaunch(client)
  expect(client.getQueryData(programKey)).toBe(known)
  expect(client.getQueryData(resultsKey)).toEqual(['newest result'])
})
