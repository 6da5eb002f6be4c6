/*
 * Runs the exercise hooks on a screen against a fake service that answers by method and URL, so
 * lost answers, refusals and slow reads can be produced at will. The cloning tests count outcomes
 * and POST requests; the last one follows a list from the data on the device to the service's
 * answer.
 */
import { useQueryClient } from '@tanstack/vue-query'
import { expect, test } from 'vitest'
import { nextTick, ref } from 'vue'

import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'

import { useSearchAhead } from './catalogue'
import { squat } from './exercise.fixture'
import { useCloneSystemExercise, useCloneSystemExercises, useExercises } from './queries'

test('of several base exercises each one tells its own outcome', async () => {
  // Remembers the URLs already read, so the first look for a name finds nothing and the same look
  // after a lost answer can find something.
  const looked = new Set<string>()
  await startFakeService(({ method, url }) => {
    const loses = url.includes('/lost/') || url.includes('/arrived/')
    // The request fails without an answer, which leaves open whether the copy was made; the 400
    // below is a definite refusal.
    if (loses) throw new TypeError('Failed to fetch')
    if (url.includes('/refused/')) return new Response(null, { status: 400 })
    if (method === 'POST') return 'copy'
    // Looked for before copying, and again after a lost answer.
    const isFirst = !looked.has(url)
    looked.add(url)
    if (isFirst) return { items: [] }
    // For "lost" even the second look fails, so its outcome stays unknown and it goes into
    // `lostCount`.
    if (url.includes('searchTerm=lost')) return new Response(null, { status: 403 })
    // This copy belongs to "arrived", so its lost POST counts as a success: with "added" that
    // makes two.
    return { items: [{ id: 'new', systemExerciseId: 'arrived' }] }
  })
  const { result: cloning } = await openScreen(useCloneSystemExercises)
  const exercises = ['added', 'arrived', 'refused', 'lost'].map((id) => ({ id, name: id }))
  expect(await cloning.mutateAsync(exercises)).toEqual({
    addedCount: 2,
    failedCount: 1,
    lostCount: 1,
  })
})

test.each([
  ['has its name', ['Присед'], 0],
  ['was renamed', ['Присед с паузой'], 0],
  ['was renamed and then deleted', [], 1],
])('a base exercise whose copy %s is not copied twice', async (_, names, count) => {
  // The cached copy carries the new name, while the clone is asked for by the base name "Присед".
  // `names` is what the service still holds: in the second case only the new name finds the copy,
  // in the third neither does, so one POST follows.
  const copy = { ...squat, name: 'Присед с паузой', systemExerciseId: 'base' }
  const requests = await startFakeService(({ method, url }) => {
    const term = new URL(url).searchParams.get('searchTerm')
    const items = names.filter((name) => name === term).map((name) => ({ ...copy, name }))
    return method === 'GET' ? { items, totalCount: items.length } : 'new'
  })
  const { result: cloning, queryClient } = await openScreen(useCloneSystemExercise)
  queryClient.setQueryData(queryKeys.exerciseCatalog.intro(), { trainerExercises: [copy] })
  await cloning.mutateAsync({ id: 'base', name: 'Присед' })
  expect(requests.filter((request) => request.startsWith('POST'))).toHaveLength(count)
})

test('a new exercise is found while the catalogue is still being read again', async () => {
  const catalogueKey = queryKeys.exerciseCatalog.intro()
  const added = { ...squat, id: 'added', name: 'Присед у стены' }
  // Only reads with a search term are answered; the others stay pending, which keeps the
  // catalogue's refetch running to the end of the test.
  await startFakeService(({ url }) =>
    url.includes('searchTerm=') && !url.endsWith('searchTerm=')
      ? { items: [squat, added], totalCount: 2 }
      : new Promise(() => undefined),
  )
  const search = ref({ searchTerm: 'жим' })
  const { result, queryClient } = await openScreen(() => {
    const client = useQueryClient()
    client.setQueryData(catalogueKey, { trainerExercises: [squat], systemExercises: [] })
    void client.invalidateQueries({ queryKey: catalogueKey })
    return useExercises(search, { findAhead: useSearchAhead().findOwn })
  })
  await expect.poll(() => queryClient.isFetching({ queryKey: catalogueKey })).toBe(1)
  search.value = { searchTerm: 'присед' }
  await nextTick()
  // One tick after the change the list comes from the old catalogue, which lacks `added`; the
  // service's answer then brings it in.
  expect(result.data.value?.items).toEqual([squat])
  await expect.poll(() => result.data.value?.items).toEqual([squat, added])
})
