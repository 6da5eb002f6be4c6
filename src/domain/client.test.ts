/*
 * Covers the actions offered for each client status and the conditions for showing the invitation
 * banner.
 */
import { expect, test } from 'vitest'

import { clientStatusActions, shouldShowInvitationBanner } from './client'

// toEqual compares the order as well, so rearranging a status's actions fails here.
test.each([
  [1, ['delete']],
  [2, ['activate', 'delete']],
  [3, ['pause', 'archive', 'delete']],
  [4, ['resume', 'archive', 'delete']],
  [5, ['restore', 'delete']],
])('a client of status %i offers %j', (statusId, actions) => {
  expect(clientStatusActions(statusId)).toEqual(actions)
})

// Each row after the first changes one field of a client who can be invited, so that field alone
// must hide the banner.
test.each([
  ['an invited client', {}, true],
  ['whoever has signed up', { hasClientAccount: true }, false],
  ['the demo client', { isDemo: true }, false],
  ['the archive', { statusId: 5 } as const, false],
])('an invitation is offered for %s: %s', (_, difference, isShown) => {
  const invited = { isDemo: false, hasClientAccount: false, statusId: 1 } as const
  expect(shouldShowInvitationBanner({ ...invited, ...difference })).toBe(isShown)
})
