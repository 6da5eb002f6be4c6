/*
 * Tells signed-in accounts that deletion isn't enabled, while still naming 24 hours as the time it
 * takes.
 */
import type { AccountDeletionAvailability } from '@/identity/account-deletion/availability'

import { createRoutes } from './http'
import { signedInAccount } from './people'

export const routes = createRoutes()

routes.get('/account-deletions/availability', (context) => {
  signedInAccount(context)
  const availability: AccountDeletionAvailability = { enabled: false, completesWithinHours: 24 }
  return context.json(availability)
})
