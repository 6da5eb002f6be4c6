import { expect, test } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { useCloneSystemExercises } from './queries'

test('of several base exercises each one tells its own outcome', async () => {
  await startFakeService(({ method, url }) => {
    const loses = url.includes('/lost/') || url.includes('/arrived/')
    if (loses) throw new TypeError('Failed to fetch')
    if (url.includes('/refused/')) return new Response(null, { status: 400 })
    if (method === 'POST') return 'copy'
    if (url.includes('searchTerm=lost')) return new Response(null, { status: 403 })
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
