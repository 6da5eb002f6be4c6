/*
 * Opens the same screen twice to check that program ids already looked for are remembered beyond
 * one screen.
 */
import { expect, test, vi } from 'vitest'
import { nextTick, ref } from 'vue'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { useImportsElsewhere } from './useImportsElsewhere'

test('an imported program that was deleted is looked for once, not at each visit', async () => {
  await startFakeService(() => [{ id: 'import', status: 'imported', importedProgramId: 'deleted' }])
  const programs = ref([{ id: 'other' }])

  async function looksAtVisit(): Promise<boolean> {
    const { queryClient } = await openScreen(() => {
      useImportsElsewhere({ getClientId: () => 'anna', programs, isFollowed: () => false })
      return true
    })
    const invalidate = vi.spyOn(queryClient, 'invalidateQueries')
    const [query] = queryClient.getQueryCache().getAll()
    // The result must have arrived and the watcher must have run before the calls are counted, or
    // a late invalidation would be missed.
    await expect.poll(() => query?.state.status).toBe('success')
    await nextTick()
    return invalidate.mock.calls.length > 0
  }
  await expect(looksAtVisit()).resolves.toBe(true)
  // The id is in the module's set by now, though this screen has its own query client.
  await expect(looksAtVisit()).resolves.toBe(false)
})
