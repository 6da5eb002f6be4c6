import { ApiError } from '@/core/errors'
import { apiClient, readJson } from '@/core/http'
import { getIdentitySignal, RequestIdentityChangedError } from '@/core/identityChange'
import { buildRegistrationAttribution } from '@/core/marketing'
import { buildAuthorizationScopeId, type UserType } from '@/domain/authorizationScope'

import type { AuthStore } from './authStore'
import { InvalidBindingError } from './errors'

/** The trainer or client to whom the signed-in identity belongs, according to the service. */
export interface AuthorizationContext {
  userType: UserType
  userId: string
  /** The id of the trainer: a trainer's own, or that of the client's trainer. */
  tenantId: string
  clientId: string | null
  /** Must equal the result of `buildAuthorizationScopeId`. */
  authorizationScope: string
}

interface AuthorizationBootstrap {
  permissions: string[]
  /** Null for an identity that is neither trainer nor client yet. */
  authorizationContext: AuthorizationContext | null
}

/** Trainers may also have a client's permissions, so theirs are checked first. */
function detectUserType(permissions: string[]): UserType | null {
  if (permissions.some((name) => name.startsWith('trainers:'))) return 'Trainer'
  return permissions.some((name) => name.startsWith('my:')) ? 'Client' : null
}

/** Milliseconds. All other requests wait for this answer, so it has less time than they have. */
const LONGEST_WAIT = 10_000

async function fetchAuthorizationBootstrap(): Promise<AuthorizationBootstrap> {
  const answer = await readJson<Partial<AuthorizationBootstrap>>(
    apiClient.get('auth/permissions', { timeout: LONGEST_WAIT }),
  )
  const { permissions } = answer
  const isValid =
    Array.isArray(permissions) && permissions.every((name) => typeof name === 'string')
  if (!isValid) throw new Error('Invalid authorization bootstrap response')
  const isLeftOut = !('authorizationContext' in answer) && permissions.length > 0
  const authorizationContext = isLeftOut
    ? await readJson<AuthorizationContext>(apiClient.get('auth/me'))
    : (answer.authorizationContext ?? null)
  const known = detectUserType(permissions)
  if (authorizationContext && known && known !== authorizationContext.userType) {
    throw new InvalidBindingError('Authoritative identity type mismatch')
  }
  if (!authorizationContext && permissions.length > 0) {
    throw new InvalidBindingError('Permissions exist without an authoritative identity binding')
  }
  return { permissions, authorizationContext }
}

async function askWhoThisIs(store: AuthStore, identityId: string): Promise<boolean> {
  const { permissions, authorizationContext } = await fetchAuthorizationBootstrap()
  if (!authorizationContext) return false

  const { userType, userId: businessUserId, tenantId, authorizationScope } = authorizationContext
  const clientId = authorizationContext.clientId || null
  const binding = { userType, businessUserId, tenantId, clientId }
  if (buildAuthorizationScopeId({ identityId, ...binding }) !== authorizationScope) {
    throw new InvalidBindingError('Authoritative authorization scope mismatch')
  }
  const trainerId = userType === 'Trainer' ? businessUserId : null
  const profile = { ...binding, trainerId, permissions }
  // False when another person has signed in meanwhile or the session has gone offline.
  if (!store.applyAuthoritativeIdentityProfile(identityId, profile)) {
    throw new RequestIdentityChangedError()
  }
  return true
}

let question: { identity: AbortSignal; answer: Promise<boolean> } | null = null

/**
 * Asks the service who the identity is, and stores the answer in the session. False for an identity that is
 * neither trainer nor client. Calls during a running request share its answer.
 */
export function confirmBinding(store: AuthStore, identityId: string): Promise<boolean> {
  const identity = getIdentitySignal()
  if (question?.identity === identity) return question.answer
  const answer = askWhoThisIs(store, identityId).finally(() => {
    if (question?.answer === answer) question = null
  })
  question = { identity, answer }
  return answer
}

/** Resolves to the new trainer's id, which the service sends as a string or within an object. */
export async function registerSelfAsTrainer(): Promise<string> {
  const json = buildRegistrationAttribution()
  const answer = await readJson<string | { trainerId: string }>(
    apiClient.post('trainers/register-self', json && { json }),
  )
  return typeof answer === 'string' ? answer : answer.trainerId
}

export const isKnownAsClient = (error: unknown): boolean =>
  error instanceof ApiError &&
  error.isConflict &&
  error.problem?.error_code === 'Trainers.IdentityIsClient'
