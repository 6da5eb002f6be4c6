/*
 * Talks to the account deletion endpoints of the service. A request goes to the path of the
 * person's role and yields a receipt; when that answer is lost, `mine` fetches the receipt for the
 * signed-in person and `recover` fetches it by the recovery secret. The status token from the
 * receipt then authorises `status` and `retry`, which work without a session.
 */
import ky, { type Options } from 'ky'

import { getApiUrl } from '@/core/config'
import { apiClient, asPersonOfNow, readJson } from '@/core/http'
import { pathTo, type Path } from '@/core/path'
import type {
  AccountDeletionAvailability,
  AccountDeletionStatus,
  DeletionReceipt,
  DeletionRequest,
} from '@/domain/accountDeletion'

export type AccountRole = 'trainer' | 'client'

const REQUEST_PATHS: Readonly<Record<AccountRole, Path>> = {
  trainer: pathTo`trainers/me/deletion-requests`,
  client: pathTo`my/account/deletion-requests`,
}

/**
 * With ky's own repeats switched off, the callers decide when to ask again:
 * `requestAccountDeletion` repeats with the same key, and `useDeletionStatus` spaces its polls.
 */
const ONCE: Options = { retry: 0, cache: 'no-store' }
const STATUS_TIMEOUT = 10_000

/** Plain `ky` instead of `apiClient`: the status token replaces the sign-in. */
function withStatusToken(path: string, method: 'get' | 'post', statusToken: string) {
  const url = `${getApiUrl()}/account-deletions/${path}`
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
    signal: AbortSignal,
  ): Promise<DeletionReceipt> =>
    readJson(
      apiClient.post(REQUEST_PATHS[role], {
        ...ONCE,
        ...asPersonOfNow(), // a 401 means a wrong password here, and must not refresh the access token
        headers: { 'Idempotency-Key': idempotencyKey },
        json,
        signal,
      }),
    ),

  // Sends neither key nor secret, so it depends on a session that still works; `recover` is the
  // fallback when it fails.
  mine: (signal: AbortSignal): Promise<DeletionReceipt> =>
    readJson(apiClient.get('account-deletions/mine', { ...ONCE, ...asPersonOfNow(), signal })),

  /** Sent without an access token: the account may be closed already. */
  recover: (recoverySecret: string, signal?: AbortSignal): Promise<DeletionReceipt> =>
    readJson(
      apiClient.post('account-deletions/recover', {
        ...ONCE,
        ...asPersonOfNow(''),
        json: { recoverySecret },
        signal,
      }),
    ),

  status: (statusToken: string) => withStatusToken('status', 'get', statusToken),
  retry: (statusToken: string) => withStatusToken('retry', 'post', statusToken),
}
