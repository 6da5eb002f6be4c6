import { expect, test } from 'vitest'

import { resolveNotificationRoute } from './routes'

test.each([
  [{ notificationTypeId: 5, relatedEntityId: 'today' }, '/clients/anna/checkins/today'],
  [{ notificationTypeId: 5 }, '/clients/anna/checkins'],
  [{ notificationTypeId: 8, relatedEntityId: 'today' }, '/clients/anna/checkins'],
  [{ notificationTypeId: 14 }, '/clients/anna/program'],
  [{ notificationTypeId: 17 }, '/clients/anna'],
  [{ notificationTypeId: 4 }, null],
  [{ notificationTypeId: 99 }, null],
  [{ notificationTypeId: 41 }, '/clients/anna/nutrition'],
  [{ notificationTypeId: 41, relatedClientId: null }, null],
  [{ notificationTypeId: 14, relatedClientId: null }, null],
  [{ notificationTypeId: 40 }, '/clients/anna/nutrition'],
  [{ notificationTypeId: 42 }, '/clients/anna/nutrition'],
])('%j leads to %s', (notification, route) => {
  const about = { relatedClientId: 'anna', relatedEntityId: null }
  expect(resolveNotificationRoute({ ...about, ...notification })).toBe(route)
})
