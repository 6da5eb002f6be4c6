/*
 * Checks how the workout launch and a separately read program keep each other up to date in the
 * query cache. The first group places a launch in the cache and looks at the program; the second
 * lets the program's answer arrive after the launch and counts how often the launch is requested.
 */
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'

import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useLaunchAhead, useWorkoutLaunch } from './launchQuery'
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

// The launch dates from 2000. A program from 1000 takes over its names and loses the removed day,
// but keeps its status and substitutions, which the launch lacks. A program from 3000 is newer and
// stays as it is.
test.each([
  ['tells of a program what is not known yet', undefined, renewed([])],
  [
    'renews a program that is older, and keeps what it does not tell',
    1000,
    renewed(['дожим'], { status: 'Active' }),
  ],
  ['leaves a program alone that was asked for later', 3000, known],
])('a launch %s', async (_, updatedAt, expected) => {
  // The service never answers, so the result can come only from the cache.
  await startFakeService(() => new Promise(() => undefined))
  const { result, queryClient } = await openScreen(() => useKnownProgram('program').data)
  const launch = { clients: [{ program: launched, resultsByDay: [] }] }
  queryClient.setQueryData(queryKeys.workoutLaunch.data(), launch, { updatedAt: 2000 })
  const key = queryKeys.programs.assignedDetail('program')
  if (updatedAt) queryClient.setQueryData(key, known, { updatedAt })
  expect(result.value).toEqual(expected)
})

const entry = { id: 'press', originalExerciseId: 'bench', exerciseName: 'Жим' }
const running = {
  id: 'program',
  name: 'Весна',
  status: 'Active',
  trainingDays: [{ id: 'upper', name: 'Верх', order: 1, exercises: [entry] }],
}
const withEntry = (changes: object) => ({
  ...running,
  trainingDays: [{ ...running.trainingDays[0], exercises: [{ ...entry, ...changes }] }],
})

// The last number is the expected count of launch requests: 1 if the program's answer could be
// merged, 2 if the launch had to be read again. An empty object matches any entry, so those cases
// rest on the count.
test.each([
  ['has changed an exercise', withEntry({ note: 'Беречь плечо' }), { note: 'Беречь плечо' }, 1],
  ['is as it was', running, {}, 1],
  // Results depend on the exercise, so `workout-launch` has to be read again.
  ['has another exercise', withEntry({ originalExerciseId: 'row' }), {}, 2],
  ['is over', { ...running, status: 'Completed' }, {}, 2],
  ['is gone', new Response(null, { status: 404 }), {}, 2],
  ['has begun', { ...running, id: 'new' }, {}, 2],
])('with a program that %s the launch keeps up', async (_, told, expected, count) => {
  const requests = await startFakeService(({ url }) => {
    const { id, name, trainingDays } = running
    // The card leaves out the status, as a launch tells less about a program than the program's
    // own answer.
    const card = { clientId: 'anna', program: { id, name, trainingDays }, resultsByDay: [] }
    return url.endsWith('/workout-launch') ? { clients: [card] } : told
  })
  const countLaunches = () => requests.filter((request) => request.endsWith('launch')).length
  const page = ref('home')
  const programId = ref('')
  const { result, queryClient } = await openScreen(() => {
    useLaunchAhead(true, () => page.value)
    useKnownProgram(programId)
    // This reader is disabled and makes no request itself. It sees the launch that useLaunchAhead
    // puts into the shared cache.
    return useWorkoutLaunch({ enabled: false })
  })
  const settle = () => vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  await vi.waitFor(() => expect(result.data.value?.clients).toHaveLength(1))
  // Without the pause both answers could carry the same millisecond, and neither would be the
  // later one.
  await new Promise((resolve) => setTimeout(resolve, 5)) // the later answer counts
  // A Response has no id of its own, so the 404 case asks for the running program.
  programId.value = 'id' in told ? told.id : 'program'
  // Waits for the second request to start, since nothing may be fetching yet and settle would pass
  // too early.
  await vi.waitFor(() => expect(requests).toHaveLength(2))
  await settle()
  page.value = 'clients'
  // Gives the change of page time to cause another launch request. Without it, an unwanted one
  // could be missed by the count.
  await new Promise((resolve) => setTimeout(resolve, 50))
  await settle()
  expect(countLaunches()).toBe(count)
  expect(result.data.value?.clients[0]?.program.trainingDays[0]?.exercises[0]).toMatchObject(
    expected,
  )
})
