/*
 * Checks which program a trainer's own workout is opened with and that it keeps it. A fake service
 * answers from two programs with one day each, and currentId decides which of them is the active
 * one, so a test can switch it while a page is open.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'

import { queryKeys } from '@/core/queryKeys'
import type { AuthStore } from '@/identity/authStore'
import { openScreen } from '@/testing/fakeService'
import { signInAsTrainer } from '@/testing/fakeSession'

import { emptyDraft, toDraftKey, writeDraft } from '../drafts/storage'
import { useOwnProgram } from './useOwnProgram'

const PROGRAMS = [
  { id: 'spring', trainingDays: [{ id: 'legs', exercises: [] }] },
  { id: 'summer', trainingDays: [{ id: 'arms', exercises: [] }] },
]
let currentId: string | undefined
let auth: AuthStore

beforeEach(async () => {
  currentId = 'spring'
  const session = await signInAsTrainer((path) => {
    // A path that names a program gets that one; without an id after the slash, the answer is
    // whatever is active now.
    const id = path.split('my-training/')[1] ?? currentId
    const program = PROGRAMS.find((known) => known.id === id)
    return program && Response.json(program)
  })
  auth = session.auth
})
afterEach(() => auth.$dispose())

test.each(['summer', undefined])(
  'a workout goes on by its program when that gives way to %s',
  async (nextId) => {
    const { result, queryClient } = await openScreen(() => useOwnProgram('legs'))
    await expect.poll(() => result.data.value?.id).toBe('spring')
    currentId = nextId
    const queryKey = queryKeys.selfTraining.program()
    await queryClient.invalidateQueries({ queryKey })
    // Proves that the refetch has arrived, as otherwise the last check would pass without testing
    // anything. With no active program the cache holds null.
    expect(queryClient.getQueryData(queryKey)).toBe(nextId ?? null)
    expect(result.data.value?.id).toBe('spring')
  },
)

// Summer is active in both cases. The draft for legs names spring, which therefore opens; arms has
// no draft and gets summer.
test('what was entered leads back to its program, and nothing else does', async () => {
  currentId = 'summer'
  const scope = auth.durableAuthorizationScopeId ?? ''
  const place = { mode: 'self', programId: 'spring', dayId: 'legs', date: '2027-01-02' } as const
  writeDraft(toDraftKey(scope, place), emptyDraft())
  const { result: begun } = await openScreen(() => useOwnProgram('legs'))
  await expect.poll(() => begun.data.value?.id).toBe('spring')
  const { result: fresh } = await openScreen(() => useOwnProgram('arms'))
  await expect.poll(() => fresh.data.value?.id).toBe('summer')
})
