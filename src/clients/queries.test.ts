/*
 * Checks which requests the client queries and mutations cause, and what they leave in the query
 * cache. A fake service answers and logs each request as a line such as `GET clients/anna`, while
 * `openScreen` runs the composables and hands back their result. As queries run asynchronously,
 * most expectations are polled with `vi.waitFor`.
 */
import { useQuery } from '@tanstack/vue-query'
import { expect, test, vi } from 'vitest'
import { ref } from 'vue'

import { useAnalytics } from '@/analytics/queries'
import { apiClient, readList } from '@/core/http'
import { queryKeys } from '@/core/queryKeys'
import type { WorkoutLaunch } from '@/domain/workoutLaunch'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useChangeClientStatus, useClient, useClients, useSetTrainerNote } from './queries'

test('filters that are not set are not sent, and a new page leaves the old one on screen', async () => {
  // Page 3 is never answered, so the total of 40 checked at the end can only come from page 2.
  const requests = await startFakeService((request) =>
    request.url.endsWith('page=3') ? new Promise(() => undefined) : { items: [], totalCount: 40 },
  )
  const filters = ref({ page: 2, searchTerm: '', statusId: null })
  const { result } = await openScreen(() => useClients(filters))
  await vi.waitFor(() => expect(result.data.value?.totalCount).toBe(40))

  filters.value = { ...filters.value, page: 3 }
  await vi.waitFor(() => expect(requests).toEqual(['GET clients?page=2', 'GET clients?page=3']))
  expect(result.data.value?.totalCount).toBe(40)
})

test('a client is asked for once the id is known', async () => {
  const requests = await startFakeService()
  const id = ref<string>()
  await openScreen(() => useClient(id))
  // Gives a premature request time to appear; without the pause, the empty list would prove
  // nothing.
  await new Promise((resolve) => setTimeout(resolve, 50))
  expect(requests).toEqual([])
  id.value = 'anna'
  await vi.waitFor(() => expect(requests).toEqual(['GET clients/anna']))
})

test('the figures of the practice follow a client into the archive', async () => {
  const requests = await startFakeService()
  const { result: archive } = await openScreen(() => {
    useAnalytics()
    return useChangeClientStatus('archive')
  })
  await vi.waitFor(() => expect(requests).toEqual(['GET analytics']))
  await archive.mutateAsync('anna')
  // Skips the first reading of the figures and the archiving request, which leaves only the
  // repeated reading.
  await vi.waitFor(() => expect(requests.slice(2)).toEqual(['GET analytics']))
})

test('a new note is read again wherever it shows', async () => {
  const requests = await startFakeService(() => ({ items: [] }))
  const { result: note } = await openScreen(() => {
    useClients({ page: 1 })
    useClients({ statusId: 3 })
    useClient('anna')
    useClient('ilya')
    return useSetTrainerNote()
  })
  await vi.waitFor(() => expect(requests).toHaveLength(4))
  // Emptied in place, because the fake service goes on adding to this same array.
  requests.length = 0
  await note.mutateAsync({ client: { id: 'anna', fullName: 'Анна' }, text: 'Любит плавать' })
  // Sorted, since the order of the repeated readings doesn't matter. Ilya's card is absent: only
  // the changed client's card and both lists are read again.
  await vi.waitFor(() =>
    expect(requests.toSorted()).toEqual([
      'GET clients/anna',
      'GET clients?page=1',
      'GET clients?statusId=3',
      'PUT clients/anna/trainer-note',
    ]),
  )
})

// The columns are the change made to anna, the clients then left in the cache, and whether that
// entry is marked as outdated. Restoring keeps the list but marks it.
test.each([
  ['archive', ['ilya'], false],
  ['pause', ['anna', 'ilya'], false],
  ['restore', ['anna', 'ilya'], true],
] as const)('after "%s" the clients to train are %j', async (change, clientIds, isOutdated) => {
  await startFakeService()
  const { result, queryClient } = await openScreen(() => useChangeClientStatus(change))
  // No query on this screen uses the key, so nothing reads it again and the mark stays visible.
  const key = queryKeys.workoutLaunch.data()
  queryClient.setQueryData(key, { clients: [{ clientId: 'anna' }, { clientId: 'ilya' }] })
  await result.mutateAsync('anna')
  const { clients } = queryClient.getQueryData<WorkoutLaunch>(key) ?? { clients: [] }
  expect(clients.map(({ clientId }) => clientId)).toEqual(clientIds)
  expect(queryClient.getQueryState(key)?.isInvalidated).toBe(isOutdated)
})

test('clients to train that were asked for before one went into the archive are read again', async () => {
  // Collects the resolvers of the held requests, so that the test decides when each one is
  // answered.
  const launches: ((clients: object[]) => void)[] = []
  await startFakeService(({ url }) =>
    url.endsWith('workout-launch') ? new Promise((resolve) => launches.push(resolve)) : {},
  )
  const queryFn = () => readList(apiClient.get('workout-launch'))
  const { result } = await openScreen(() => ({
    launch: useQuery({ queryKey: queryKeys.workoutLaunch.data(), queryFn }),
    archive: useChangeClientStatus('archive'),
  }))
  await vi.waitFor(() => expect(launches).toHaveLength(1))
  await result.archive.mutateAsync('anna')
  // This answer belongs to the request made before the archiving and still names anna. The screen
  // has to end up with the second answer, where she is missing.
  launches[0]?.([{ clientId: 'anna' }, { clientId: 'ilya' }])
  await vi.waitFor(() => expect(launches).toHaveLength(2))
  launches[1]?.([{ clientId: 'ilya' }])
  await vi.waitFor(() => expect(result.launch.data.value).toMatchObject([{ clientId: 'ilya' }]))
})
