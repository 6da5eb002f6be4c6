import { expect, test, vi } from 'vitest'
import { ref } from 'vue'

import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useReorderTrainingDays } from './dayMutations'
import { useLaunchAhead } from './launchQuery'
import { clientPlans } from './plans'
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

test('whatever is changed in a program, the launch is read again only once it is left', async () => {
  const requests = await startFakeService(({ url }) =>
    url.endsWith('/workout-launch') ? { clients: [] } : { trainingDays: [] },
  )
  const countLaunches = () => requests.filter((request) => request.endsWith('launch')).length
  const page = ref('program')
  const { result, queryClient } = await openScreen(() => {
    useLaunchAhead(true, () => page.value)
    return { program: useKnownProgram('program'), reorder: useReorderTrainingDays(clientPlans) }
  })
  const settle = () => vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await vi.waitFor(() => expect(countLaunches()).toBe(1))
  await settle()
  for (let press = 0; press < 5; press += 1) {
    // eslint-disable-next-line no-await-in-loop -- one click after another
    await result.reorder.mutateAsync({ programId: 'program', orderedDayIds: ['b', 'a'] })
  }
  await settle()
  expect(countLaunches()).toBe(1)

  page.value = 'clients'
  await vi.waitFor(() => expect(countLaunches()).toBe(2))
  await settle()
  page.value = 'program'
  await settle()
  expect(countLaunches()).toBe(2)
})
