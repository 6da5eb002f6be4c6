import { QueryClient, useMutation } from '@tanstack/vue-query'
import { expect, test } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { ApiError } from './errors'
import { setErrorToaster } from './errorToast'
import { changeAnswer, useWrite } from './queryHooks'

const refuse = (detail?: string) => () =>
  Promise.reject(new ApiError(500, detail === undefined ? null : { detail }))
const listNothing = () => []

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
  changeAnswer<number[]>(queryClient, ['weights'], (weights) => [...weights, 79])
  const state = queryClient.getQueryState(['weights'])
  expect(state).toMatchObject({ data: [80, 79], dataUpdatedAt: 1, isInvalidated: true })
})
