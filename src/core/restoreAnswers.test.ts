/*
 * Plays several visits on one device, each with a new query client, to check what a page shows
 * before the service answers.
 */
import { QueryObserver } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi } from 'vitest'

import { clearKeyValues } from '@/testing/clearKeyValues'

import { keys } from './keyValues'
import { createAppQueryClient } from './queryClient'
import { restoreAnswers } from './restoreAnswers'

/**
 * The root has to be one of `PERSISTED_ROOTS`, or nothing would be stored.
 */
const queryKey = ['demo']
const fetchDemo = vi.fn<() => Promise<string>>()

/** Opens a page; `begin` is the answer that it shows first. */
async function openPage(scope: string) {
  // Comes before restoring, which uses the app's current client and scope.
  const queryClient = createAppQueryClient(() => scope)
  await restoreAnswers([queryKey])
  const observer = new QueryObserver(queryClient, { queryKey, queryFn: fetchDemo })
  // Taken before subscribing, which starts the request.
  const begin = observer.getCurrentResult().data
  observer.subscribe(() => undefined)
  return { begin, observer }
}

beforeEach(clearKeyValues)

test('a page begins with what its owner was told at the last visit, and asks for news', async () => {
  fetchDemo.mockResolvedValueOnce('Ready')
  expect((await openPage('anna')).begin).toBeUndefined()
  // Storing ends after the answer is shown, and the next visits depend on it.
  await vi.waitFor(async () => expect(await keys()).toHaveLength(1))

  fetchDemo.mockResolvedValue('Absent')
  expect((await openPage('boris')).begin).toBeUndefined()
  const { begin, observer } = await openPage('anna')
  expect(begin).toBe('Ready')
  await vi.waitFor(() => expect(observer.getCurrentResult().data).toBe('Absent'))
})
