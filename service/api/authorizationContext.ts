/*
 * Describes who an account acts as, and derives the authorization scope's id from that.
 * `authorizationScope` gives the id alone, or null for an account without a person.
 */
import { buildAuthorizationScopeId } from '@/domain/authorizationScope'

import type { Account } from '../accounts/accounts'
import { findPerson, type Person } from './people'

/** Describes the signed-in identity as trainer or client. */
export function authorizationContext(account: Account, person: Person) {
  // The tenant is a trainer either way: trainers are their own, clients have their trainer's id.
  // Someone who is both is described as a trainer, with `clientId` still set.
  const identity = person.trainer
    ? ({ userType: 'Trainer', userId: person.trainer.id, tenantId: person.trainer.id } as const)
    : ({ userType: 'Client', userId: person.client.id, tenantId: person.client.trainerId } as const)
  const clientId = person.client?.id ?? null
  const authorizationScope = buildAuthorizationScopeId({
    identityId: account.id,
    userType: identity.userType,
    businessUserId: identity.userId,
    tenantId: identity.tenantId,
    clientId,
  })
  return { ...identity, clientId, authorizationScope }
}

export function authorizationScope(account: Account): string | null {
  const person = findPerson(account)
  return person ? authorizationContext(account, person).authorizationScope : null
}
