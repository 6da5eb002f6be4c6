import { expect, test } from 'vitest'

import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useKnownProgram } from './queries'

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
const renewed = (allowedSubstitutions: string[], others: object = {}) => ({
  ...others,
  id: 'program',
  name: 'Новое имя',
  trainingDays: [
    { id: 'upper', exercises: [{ id: 'press', exerciseName: 'Жим лёжа', allowedSubstitutions }] },
  ],
})

test.each([
  ['tells of a program what is not known yet', undefined, renewed([])],
  [
    'renews a program that is older, and keeps what it does not tell',
    1000,
    renewed(['дожим'], { status: 'Active' }),
  ],
  ['leaves a program alone that was asked for later', 3000, known],
])('a launch %s', async (_, updatedAt, expected) => {
  await startFakeService(() => new Promise(() => undefined))
  const { result, queryClient } = await openScreen(() => useKnownProgram('program').data)
  const launch = { clients: [{ program: launched, resultsByDay: [] }] }
  queryClient.setQueryData(queryKeys.workoutLaunch.data(), launch, { updatedAt: 2000 })
  const key = queryKeys.programs.assignedDetail('program')
  if (updatedAt) queryClient.setQueryData(key, known, { updatedAt })
  expect(result.value).toEqual(expected)
})
