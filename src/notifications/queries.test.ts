/*
 * Checks how the list's filters become a request address: the type ids 3 and 7 repeat one
 * parameter, and a status of 0 adds none.
 */
import { expect, test, vi } from 'vitest'

import { openScreen, startFakeService } from '@/testing/fakeService'

import { useNotifications } from './queries'

test('each kind of notification is a parameter of its own', async () => {
  const requests = await startFakeService()
  const filters = { page: 1, statusId: 0, notificationTypeIds: [3, 7], relatedClientId: '' }
  await openScreen(() => useNotifications(filters))
  await vi.waitFor(() =>
    expect(requests).toEqual([
      'GET notifications?page=1&notificationTypeIds=3&notificationTypeIds=7',
    ]),
  )
})
