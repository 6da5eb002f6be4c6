/*
 * Tests the same status changes from two places, the list and the client's card, against a fake
 * service that records requests. Both sets of actions are created in one screen with live queries,
 * so the tests also see what is read again after a change. Confirmations are answered through the
 * shared dialog's handlers, without rendering it.
 */
import { useQuery } from '@tanstack/vue-query'
import { beforeEach, expect, test, vi, type MockInstance } from 'vitest'

import { useStatusChange } from '@/client-card/useStatusChange'
import { useClient } from '@/clients/queries'
import { useClientWork } from '@/clients/useClientWork'
import { setErrorToaster } from '@/core/errorToast'
import { queryKeys } from '@/core/queryKeys'
import { openScreen, startFakeService } from '@/testing/fakeService'
import { useConfirmDialog } from '@/ui/confirm'
import { toast } from '@/ui/toast'

import { useClientActions } from './useClientActions'

vi.mock('vue-router', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  useRouter: () => ({ push: () => undefined }),
}))

const anna = { id: 'anna', fullName: 'Анна Ким', isDemo: false }
const question = useConfirmDialog()
let errors: string[]
let requests: string[]
let status: number
let succeeded: MockInstance

beforeEach(async () => {
  errors = []
  status = 204
  succeeded = vi.spyOn(toast, 'success')
  setErrorToaster((text) => errors.push(text))
  // Reading always succeeds. Changes answer with `status` as it is at that moment, so a test can
  // make them fail after the screen has loaded.
  requests = await startFakeService(({ method }) =>
    method === 'GET' ? anna : new Response(null, { status }),
  )
})

/** Renders the actions with loaded queries of the client's card and the dashboard. */
async function openActions() {
  const readDashboard = vi.fn(() => Promise.resolve({}))
  const { result, queryClient } = await openScreen(() => {
    useClient('anna')
    useQuery({ queryKey: queryKeys.dashboard.summary('today'), queryFn: readDashboard })
    return { list: useClientActions(), card: useStatusChange(useClientWork()) }
  })
  // The first loading has to end before the list is emptied, or its requests would mix with those
  // of the tested action.
  await vi.waitFor(() => expect(queryClient.isFetching()).toBe(0))
  requests.length = 0
  return { ...result, readDashboard }
}

test('the list archives at once, the card asks first; the dashboard is read again', async () => {
  const { list, card, readDashboard } = await openActions()
  list.archive('anna')
  // The exact list shows that no question came first and that the card's query was refetched after
  // the change.
  await vi.waitFor(() =>
    expect(requests).toEqual(['POST clients/anna/archive', 'GET clients/anna']),
  )
  // Once on opening and once after the change.
  expect(readDashboard).toHaveBeenCalledTimes(2)
  expect(succeeded).not.toHaveBeenCalled()

  requests.length = 0
  // The promise stays pending until the question is answered, so it is awaited only after the
  // cancellation.
  const refused = card.archive('anna')
  await vi.waitFor(() => expect(question.options.value.title).toBe('Архивировать клиента?'))
  question.handleCancel()
  await refused
  expect(requests).toEqual([])

  const accepted = card.archive('anna')
  question.handleConfirm()
  await accepted
  // Only the change itself matters here; the refetches around it may vary.
  expect(requests).toContain('POST clients/anna/archive')
  expect(succeeded).toHaveBeenCalledExactlyOnceWith('Клиент архивирован')
})

test('a failed change says what failed, in one toast', async () => {
  const { list, card } = await openActions()
  status = 500
  await card.restore('anna')
  list.restore('anna')
  // Two failed actions leave exactly two texts, so neither reports its failure twice. The first is
  // awaited before the second starts, which fixes their order.
  await vi.waitFor(() =>
    expect(errors).toEqual(['Не удалось восстановить клиента', 'Ошибка сервера']),
  )
  expect(succeeded).not.toHaveBeenCalled()
})

test('a failed deletion says so, also of the demo client', async () => {
  const { list } = await openActions()
  status = 500
  // A failed deletion resolves to `false` instead of rejecting, so the caller needs no `catch`.
  const refused = list.delete({ ...anna, isDemo: true })
  question.handleConfirm()
  await expect(refused).resolves.toBe(false)
  expect(errors).toEqual(['Не удалось удалить клиента'])
})

test('a deletion is confirmed by name, and nobody asks for the client again', async () => {
  const { list } = await openActions()
  const declined = list.delete(anna)
  expect(question.options.value.description).toContain('«Анна Ким»')
  question.handleCancel()
  await expect(declined).resolves.toBe(false)
  expect(requests).toEqual([])

  // A client who is gone already counts as deleted: the result is `true` and the success toast
  // appears.
  status = 404 // already deleted elsewhere
  const deleted = list.delete(anna)
  question.handleConfirm()
  await expect(deleted).resolves.toBe(true)
  expect(succeeded).toHaveBeenCalledExactlyOnceWith('Клиент удалён')
  // The card's query is still mounted, and a refetch of it would ask for a client who no longer
  // exists.
  expect(requests).toEqual(['DELETE clients/anna'])
})
