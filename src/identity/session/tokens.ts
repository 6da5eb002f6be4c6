import {
  AuthOperationCancelledError,
  RefreshAttemptBudgetExhaustedError,
  WebTokenRefreshHttpError,
} from '../errors'
import { probeIdentityServer, tokenEndpoint, type Adapter } from '../identityServer'
import { decodeJwtPayload, getRefreshTokenExpiryState, readClaims } from '../jwt'
import type { LeaseGuard } from '../lease'
import { claimWebRefreshAttempt, resetWebRefreshAttemptBudget } from '../refreshBudget'
import { webTokenStorage, type StoredWebTokens, type WebTokens } from '../webTokenStorage'
import type { Session } from './state'

const REFRESH_TIMEOUT = 10_000

/** Seconds by which this device's clock is ahead of the server's: tokens are stored as they come. */
function clockSkewOf({ token, storedAt }: StoredWebTokens): number {
  const issuedAt = readClaims(token)?.iat
  return typeof issuedAt === 'number' ? Math.floor(storedAt / 1000) - issuedAt : 0
}

/** Whether the session may go on with these tokens; their owner was checked when they were read. */
export function isUsable(record: StoredWebTokens | null): record is StoredWebTokens {
  if (!record) return false
  const clockSkew = Math.max(0, clockSkewOf(record)) // a clock behind costs at most a refused refresh
  return getRefreshTokenExpiryState(record.refreshToken, { clockSkew }).state !== 'expired'
}

function tokensOf({ token, refreshToken, idToken }: Adapter): WebTokens | null {
  return token && refreshToken ? { token, refreshToken, idToken } : null
}

/** After a sign-in: whatever another tab had stored is replaced. */
export async function storeNewTokens(session: Session, adapter: Adapter): Promise<void> {
  const tokens = tokensOf(adapter)
  if (!tokens) return
  session.claim = webTokenStorage.write(tokens)
  await resetWebRefreshAttemptBudget(tokens.refreshToken)
}

const expectationOf = (claim: StoredWebTokens | null) => ({
  expectedGeneration: claim?.generation ?? null,
  expectedIdentityId: claim?.ownerIdentityId ?? null,
})

export function clearStoredTokens(session: Session, claim: StoredWebTokens | null): void {
  webTokenStorage.clear(expectationOf(claim))
  if (session.claim === claim) session.claim = null
}

/** Puts tokens into the adapter as if it had fetched them itself. */
function installTokens(adapter: Adapter, { token, refreshToken, idToken }: WebTokens): void {
  const claims = decodeJwtPayload(token) as NonNullable<Adapter['tokenParsed']>
  Object.assign(adapter, {
    token,
    tokenParsed: claims,
    refreshToken,
    refreshTokenParsed: decodeJwtPayload(refreshToken),
    idToken,
    idTokenParsed: idToken && decodeJwtPayload(idToken),
    authenticated: true,
    subject: claims.sub,
    sessionId: typeof claims.sid === 'string' ? claims.sid : undefined,
    realmAccess: claims.realm_access,
    resourceAccess: claims.resource_access,
  })
}

/** Takes over what this or another tab has stored; refused for another identity. */
export function adoptStoredTokens(
  session: Session,
  adapter: Adapter,
  record: StoredWebTokens,
  expectedSubject?: string | null,
): boolean {
  if (!isUsable(record)) return false
  if (expectedSubject && record.ownerIdentityId !== expectedSubject) return false
  installTokens(adapter, record)
  adapter.timeSkew = clockSkewOf(record)
  session.claim = record
  return true
}

interface TokenResponse {
  access_token?: unknown
  refresh_token?: unknown
  id_token?: unknown
}

async function requestNewTokens(refreshToken: string, clientId: string): Promise<TokenResponse> {
  const signal = AbortSignal.timeout(REFRESH_TIMEOUT)
  try {
    const response = await fetch(tokenEndpoint(), {
      method: 'POST',
      credentials: 'include',
      headers: { Accept: 'application/json' },
      body: new URLSearchParams({
        grant_type: 'refresh_token',
        refresh_token: refreshToken,
        client_id: clientId,
      }),
      signal,
    })
    if (!response.ok) throw new WebTokenRefreshHttpError(response)
    return (await response.json()) as TokenResponse
  } catch (error) {
    if (signal.aborted) throw new Error('Token refresh timeout', { cause: error })
    throw error
  }
}

/** The answer must bring a new refresh token of the same person, or a stolen one would do. */
function readRotatedTokens(answer: TokenResponse, previous: string): WebTokens {
  const { access_token: token, refresh_token: refreshToken, id_token: idToken } = answer
  if (typeof token !== 'string') throw new Error('Token refresh response is missing access_token')
  if (typeof refreshToken !== 'string') {
    throw new Error('Token rotation response is missing refresh_token')
  }
  if (refreshToken === previous) {
    throw new Error('Token rotation response did not issue a new refresh_token')
  }
  const subject = readClaims(token)?.sub
  const previousSubject = readClaims(previous)?.sub
  const isSamePerson =
    typeof subject === 'string' &&
    subject === readClaims(refreshToken)?.sub &&
    (typeof previousSubject !== 'string' || previousSubject === subject)
  if (!isSamePerson) throw new Error('Token rotation response identity mismatch')
  return { token, refreshToken, ...(typeof idToken === 'string' && { idToken }) }
}

export async function refreshWebTokensDirect(adapter: Adapter): Promise<void> {
  const { refreshToken, clientId } = adapter
  if (!refreshToken) throw new Error('Unable to refresh session: no refresh token available')
  const startedAt = Date.now()
  const answer = await requestNewTokens(refreshToken, clientId ?? '')
  installTokens(adapter, readRotatedTokens(answer, refreshToken))
  const issuedAt = adapter.tokenParsed?.iat
  if (typeof issuedAt === 'number') {
    adapter.timeSkew = Math.floor((startedAt + Date.now()) / 2000) - issuedAt
  }
}

const isServerFailure = (error: unknown): boolean =>
  error instanceof WebTokenRefreshHttpError && error.response.status >= 500

/**
 * One refresh under the session lock. Tries are counted before they are sent, since a lost answer
 * may have used the token up; a server that is away costs none. The new tokens are stored even when
 * nobody waits for them any more, for the old ones are worth nothing; but never over those that
 * another tab wrote, and not after a sign-out.
 */
export async function refreshAdapter(
  session: Session,
  adapter: Adapter,
  guard: LeaseGuard,
): Promise<void> {
  const { refreshToken } = adapter
  const replaced = session.claim
  if (!refreshToken) throw new Error('Unable to refresh session: no refresh token available')
  if (!(await probeIdentityServer())) throw new TypeError('Identity server network failure')
  await guard.assertOwned()
  if (!(await claimWebRefreshAttempt(refreshToken))) throw new RefreshAttemptBudgetExhaustedError()
  await guard.assertOwned()
  try {
    await refreshWebTokensDirect(adapter)
  } catch (error) {
    if (isServerFailure(error)) await resetWebRefreshAttemptBudget(refreshToken)
    throw error
  }
  await guard.assertOwned()
  const tokens = tokensOf(adapter)
  if (!tokens) return
  const written = webTokenStorage.write(tokens, expectationOf(replaced))
  if (written && session.claim === replaced) session.claim = written
  await resetWebRefreshAttemptBudget(tokens.refreshToken, refreshToken)
}

const REJECTION =
  /invalid_grant|invalid refresh|token.*(expired|inactive)|session.*invalid|HTTP (400|401|403)/i

/** The session is finished, not merely out of reach. */
export function isSessionRejected(error: unknown): boolean {
  if (error instanceof RefreshAttemptBudgetExhaustedError) return true
  if (error instanceof WebTokenRefreshHttpError)
    return [400, 401, 403].includes(error.response.status)
  return error instanceof Error && REJECTION.test(error.message)
}

export function isOutOfReach(error: unknown): boolean {
  if (error instanceof TypeError) return true
  return (
    error instanceof Error &&
    /failed to fetch|load failed|network|timeout|abort/i.test(error.message)
  )
}

/** Ends work that waited while the session moved on. */
export function assertEpoch(session: Session, epoch: number): void {
  if (session.epoch !== epoch) throw new AuthOperationCancelledError()
}
