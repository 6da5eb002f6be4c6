import { expect, test } from 'vitest'

import { countLinkDaysLeft, getLinkState } from './onboarding'

const now = new Date('2026-04-20T12:00:00Z')

test.each([
  ['Active', '2026-04-20T11:59:59Z', 'expired', 0],
  ['Active', '2026-04-21T12:00:00Z', 'active', 1],
  ['Active', '2026-04-22T00:00:00Z', 'active', 2],
  ['Deactivated', '2026-04-20T11:00:00Z', 'deactivated', 0],
  ['UsedUp', '2026-04-21T12:00:00Z', 'expired', 1],
])('%s until %s', (status, expiryDate, state, daysLeft) => {
  expect(getLinkState({ status, expiryDate }, now)).toBe(state)
  expect(countLinkDaysLeft(expiryDate, now)).toBe(daysLeft)
})
