/*
 * Checks how failed writes are reported and how cached answers are changed in place. The first
 * test runs each write on a screen and collects the toasts that the app's mutation cache raises.
 * The other two work on a bare `QueryClient`, where `changeAnswer` and `changeAnswers` must keep
 * an answer's staleness and must not hang on the device's storage.
 */
import { QueryClient, useMutation } from '@tanstack/vue-query'
import { expect, test } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { ApiError } from './errors'
import { setErrorToaster } from './errorToast'
import { openKeyValues } from './keyValues'
import { changeAnswer, changeAnswers, useWrite } from './queryHooks'
import { setStorageScope } from './queryPersistence'

/**
 * The rejection is created only when the write is called, so none is left unhandled while the
 * table below is built.
 */
const refuse = (detail?: string) => () =>
  Promise.reject(new ApiError(500, detail === undefined ? null : { detail }))
const listNothing = () => []

// A missing `failure` differs from null: the first row falls back to a text derived from the
// error, while null silences the toast.
test.each([
  [
    'without a text',
    () => useWrite({ write: refuse(), ifLost: 'looksItself' }),
    ['Ошибка сервера'],
  ],
  [
    'with a text',
    () =>
      useWrite({
        write: refuse(),
        ifLost: 'looksItself',
        listStale: listNothing,
        failure: 'Вес не записан',
      }),
    ['Вес не записан'],
  ],
  [
    'for which the service has a reason',
    () =>
      useWrite({
        write: refuse('Дата в будущем'),
        ifLost: 'looksItself',
        listStale: listNothing,
        failure: 'Вес не записан',
      }),
    ['Дата в будущем'],
  ],
  [
    'whose screen shows it',
    () =>
      useWrite({ write: refuse(), ifLost: 'looksItself', listStale: listNothing, failure: null }),
    [],
  ],
  [
    'that somebody handles',
    () => useMutation({ mutationFn: refuse(), onError: () => undefined }),
    [],
  ],
])('a failed write %s', async (_, write, expected) => {
  const toasts: string[] = []
  setErrorToaster((text) => toasts.push(text))
  await startFakeService()
  const { result } = await openScreen<{ mutateAsync: () => Promise<unknown> }>(write)
  await expect(result.mutateAsync()).rejects.toBeInstanceOf(Error)
  expect(toasts).toEqual(expected)
})

test('an outdated answer stays outdated when it is changed', async () => {
  const queryClient = new QueryClient()
  queryClient.setQueryData(['weights'], [80], { updatedAt: 1 })
  await queryClient.invalidateQueries({ queryKey: ['weights'] })
  // `setQueryData` alone would clear the invalidated mark and set the current time, so both are
  // checked after the change.
  changeAnswer<number[]>(queryClient, ['weights'], (weights) => [...weights, 79])
  const state = queryClient.getQueryState(['weights'])
  expect(state).toMatchObject({ data: [80, 79], dataUpdatedAt: 1, isInvalidated: true })
})

test('answers are changed though another tab keeps the device’s storage busy', async () => {
  setStorageScope(() => 'scope')
  const queryClient = new QueryClient()
  queryClient.setQueryData(['weights'], [80])
  const { store, done } = (await openKeyValues()).transaction('keyval', 'readwrite')
  let isBusy = true
  // An IndexedDB transaction commits once it has no pending requests, so reads are chained to keep
  // it open and other writers waiting.
  const hold = async (): Promise<void> => {
    if (!isBusy) return
    await store.get('')
    await hold()
  }
  const holding = hold()
  await changeAnswers<number[]>(queryClient, ['weights'], (weights) => [...weights, 79])
  expect(queryClient.getQueryData(['weights'])).toEqual([80, 79])
  // Released only after the check, which proves that `changeAnswers` returned while the store was
  // still locked.
  isBusy = false
  await holding
  await done
})
