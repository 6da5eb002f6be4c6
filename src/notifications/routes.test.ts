/*
 * Pins down the page that a notification leads to, depending on reader, type and related entity.
 * The rows share the client 'anna' and include the unknown type 99, which gives null for both
 * readers.
 */
import { expect, test } from 'vitest'

import { resolveNotificationRoute, type Reader } from './routes'

// Type 5 takes a trainer to the check-in 'today', or to the list without an entity, whereas type 8
// leads to the list even with one.
test.each<[Reader, number, string | null, string | null]>([
  ['trainer', 5, 'today', '/clients/anna/checkins/today'],
  ['trainer', 5, null, '/clients/anna/checkins'],
  ['trainer', 8, 'today', '/clients/anna/checkins'],
  ['trainer', 14, null, '/clients/anna/program'],
  ['trainer', 17, null, '/clients/anna'],
  ['trainer', 4, 'today', null],
  ['trainer', 99, null, null],
  ['trainer', 40, null, '/clients/anna/nutrition'],
  ['trainer', 41, null, '/clients/anna/nutrition'],
  ['trainer', 42, null, '/clients/anna/nutrition'],
  ['client', 1, 'strength', '/c/training'],
  ['client', 3, null, '/c/nutrition'],
  ['client', 4, 'today', '/c/checkin/today'],
  ['client', 12, 'today', '/c/checkin/today'],
  ['client', 12, null, null],
  ['client', 16, 'result', '/c/training/feedback'],
  ['client', 99, null, null],
])('a %s finds news of type %i about %s at %s', (reader, notificationTypeId, entity, route) => {
  const news = { notificationTypeId, relatedClientId: 'anna', relatedEntityId: entity }
  expect(resolveNotificationRoute(news, reader)).toBe(route)
})

// The reader is left out here, so this also covers the default of 'trainer'.
test.each([14, 41])('news of type %i about nobody leads a trainer nowhere', (type) => {
  expect(resolveNotificationRoute({ notificationTypeId: type, relatedClientId: null })).toBe(null)
})
