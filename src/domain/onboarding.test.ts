/*
 * Checks a link's state and remaining days against a fixed time.
 */
import { expect, test } from 'vitest'

import { countLinkDaysLeft, getLinkState } from './onboarding'

const now = new Date('2026-04-20T12:00:00Z')

// With 5 uses so far, a limit of 5 is used up, but 0 means no limit. Expiry outranks used-up, and
// 36 hours count as 2 days.
test.each([
  ['Active', '2026-04-20T11:59:59Z', 5, 'expired', 0],
  ['Active', '2026-04-21T12:00:00Z', 0, 'active', 1],
  ['Active', '2026-04-22T00:00:00Z', 6, 'active', 2],
  ['Deactivated', '2026-04-20T11:00:00Z', 5, 'deactivated', 0],
  ['UsedUp', '2026-04-21T12:00:00Z', 5, 'usedUp', 1],
  ['Suspended', '2026-04-21T12:00:00Z', 6, 'expired', 1],
])('%s until %s, for %i people', (status, expiryDate, maxUses, state, daysLeft) => {
  expect(getLinkState({ status, expiryDate, usageCount: 5, maxUses }, now)).toBe(state)
  expect(countLinkDaysLeft(expiryDate, now)).toBe(daysLeft)
})
