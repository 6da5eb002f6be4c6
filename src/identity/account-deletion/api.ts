import ky, { type Options } from 'ky'

import { getAppConfig } from '@/core/config'
import { apiClient, createBoundRequestContext, readJson } from '@/core/http'
import type {
  AccountDeletionAvailability,
  AccountDeletionStatus,
  DeletionReceipt,
  DeletionRequest,
} from '@/domain/accountDeletion'

import { useAuthStore } from '../authStore'

export type AccountRole = 'trainer' | 'client'

const REQUEST_PATHS: Readonly<Record<AccountRole, string>> = {
  trainer: 'trainers/me/deletion-requests',
  client: 'my/account/deletion-requests',
}

const ONCE: Options = { retry: 0, cache: 'no-store' }
const STATUS_TIMEOUT = 10_000

/** Who asks. Their requests end when somebody else signs in meanwhile. */
export interface DeletionOrigin {
  identityId: string | null
  authorizationScopeId: string | null
  requestOwnerKey: string
}

export function captureDeletionOrigin(): DeletionOrigin {
  const { user, authorizationScopeId, requestOwnerKey } = useAuthStore()
  return { identityId: user?.identityId ?? null, authorizationScopeId, requestOwnerKey }
}

/** A 401 speaks of the password here, so it must not refresh the sign-in. */
function boundTo(origin: DeletionOrigin, accessToken?: string): Options {
  const { identityId, authorizationScopeId, requestOwnerKey } = origin
  const context = createBoundRequestContext(
    identityId,
    authorizationScopeId,
    requestOwnerKey,
    accessToken,
  )
  return { ...ONCE, context }
}

/** Leaves out all that the application's own clients add: the code alone opens the status. */
function withStatusToken(path: string, method: 'get' | 'post', statusToken: string) {
  const url = `${getAppConfig().apiUrl.replace(/\/$/, '')}/account-deletions/${path}`
  const headers = { Authorization: `Bearer ${statusToken}` }
  return readJson<AccountDeletionStatus>(
    ky(url, { ...ONCE, method, headers, timeout: STATUS_TIMEOUT }),
  )
}

export const accountDeletionsApi = {
  availability: (): Promise<AccountDeletionAvailability> =>
    readJson(apiClient.get('account-deletions/availability', ONCE)),

  request: (
    role: AccountRole,
    idempotencyKey: string,
    json: DeletionRequest,
    origin = captureDeletionOrigin(),
  ): Promise<DeletionReceipt> =>
    readJson(
      apiClient.post(REQUEST_PATHS[role], {
        ...boundTo(origin),
        headers: { 'Idempotency-Key': idempotencyKey },
        json,
      }),
    ),

  mine: (origin = captureDeletionOrigin()): Promise<DeletionReceipt> =>
    readJson(apiClient.get('account-deletions/mine', boundTo(origin))),

  /** The secret is enough, so the sign-in, which may have ended, is not sent along. */
  recover: (recoverySecret: string, origin = captureDeletionOrigin()): Promise<DeletionReceipt> =>
    readJson(
      apiClient.post('account-deletions/recover', {
        ...boundTo(origin, ''),
        json: { recoverySecret },
      }),
    ),

  status: (statusToken: string) => withStatusToken('status', 'get', statusToken),
  retry: (statusToken: string) => withStatusToken('retry', 'post', statusToken),
}
