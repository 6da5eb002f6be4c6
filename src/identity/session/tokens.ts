import { runAsUnsafeWork } from '@/core/unsafeWork'

import { SessionEndedError } from '../errors'
import { PATIENCE, signInSilently, tokenEndpoint, type Adapter } from '../identityServer'
import { decodeJwtPayload, getRefreshTokenExpiryState, readClaims } from '../jwt'
import type { LeaseGuard } from '../lease'
import { wasSignedOut } from '../signedOutMark'
import { webTokenStorage, type StoredWebTokens, type WebTokens } from '../webTokenStorage'
import { secondsUntilExpiry, type Session } from './state'

/** An access token that lives no longer than this is renewed before it is used. */
const MIN_VALIDITY = 30

/** Seconds by which this device's clock is ahead of the server's, by a token and when it came. */
function clockSkewOf(token: string, receivedAt: number): number {
  const issuedAt = readClaims(token)?.iat
  return typeof issuedAt === 'number' ? Math.floor(receivedAt / 1000) - issuedAt : 0
}

/** Whether the session may go on with these tokens; their owner was checked when they were read. */
export function isUsable(record: StoredWebTokens | null): record is StoredWebTokens {
  if (!record) return false
  const { token, refreshToken, storedAt } = record
  const clockSkew = Math.max(0, clockSkewOf(token, storedAt)) // a clock behind costs at most a refused refresh
  return getRefreshTokenExpiryState(refreshToken, { clockSkew }).state !== 'expired'
}

/** Another tab has signed out, or somebody else in. */
export function isOverElsewhere(session: Session, stored: StoredWebTokens | null): boolean {
  const identityId = session.identityId()
  return stored
    ? identityId !== null && identityId !== stored.ownerIdentityId
    : session.claim !== null // without one, this tab has never been able to store any
}

/** Puts tokens into the adapter as if it had fetched them itself. */
export function installTokens(
  adapter: Adapter,
  { token, refreshToken, idToken }: WebTokens,
  receivedAt: number,
): void {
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
    timeSkew: clockSkewOf(token, receivedAt),
  })
}

const expectationOf = (claim: StoredWebTokens | null) => ({
  expectedGeneration: claim?.generation ?? null,
  expectedIdentityId: claim?.ownerIdentityId ?? null,
})

/** After a sign-in: whatever another tab had stored is replaced. */
export function storeNewTokens(session: Session, { token, refreshToken, idToken }: Adapter): void {
  if (token && refreshToken) session.claim = webTokenStorage.write({ token, refreshToken, idToken })
}

/** Only those that this tab holds: nobody loses what another tab has stored since. */
export function clearStoredTokens(session: Session): boolean {
  const { claim } = session
  session.claim = null
  return claim !== null && webTokenStorage.clear(expectationOf(claim))
}

interface TokenResponse {
  access_token?: unknown
  refresh_token?: unknown
  id_token?: unknown
}

/** Gives nothing when the server refuses the token. */
async function requestNewTokens(
  refreshToken: string,
  clientId: string,
): Promise<TokenResponse | null> {
  const response = await fetch(tokenEndpoint(), {
    method: 'POST',
    credentials: 'include',
    headers: { Accept: 'application/json' },
    body: new URLSearchParams({
      grant_type: 'refresh_token',
      refresh_token: refreshToken,
      client_id: clientId,
    }),
    signal: AbortSignal.timeout(PATIENCE),
  })
  if ([400, 401, 403].includes(response.status)) return null
  if (!response.ok) throw new Error(`Token refresh failed: HTTP ${response.status}`)
  return (await response.json()) as TokenResponse
}

/** The answer must bring a new refresh token of the same person, or a stolen one would do. */
function readRotatedTokens(answer: TokenResponse, previous: string): WebTokens {
  const { access_token: token, refresh_token: refreshToken, id_token: idToken } = answer
  if (typeof token !== 'string') throw new Error('Token refresh response is missing access_token')
  if (typeof refreshToken !== 'string' || refreshToken === previous) {
    throw new Error('Token refresh response did not issue a new refresh_token')
  }
  const subject = readClaims(token)?.sub
  const isSamePerson =
    typeof subject === 'string' &&
    subject === readClaims(refreshToken)?.sub &&
    subject === readClaims(previous)?.sub
  if (!isSamePerson) throw new Error('Token refresh response identity mismatch')
  return { token, refreshToken, ...(typeof idToken === 'string' && { idToken }) }
}

/**
 * A refresh whose answer got lost has used its token up, so a refusal does not mean that the session
 * is over: the identity server may still know the person.
 */
async function fetchNewTokens({ refreshToken = '', clientId, subject }: Adapter) {
  const answer = await requestNewTokens(refreshToken, clientId ?? '')
  if (answer) return readRotatedTokens(answer, refreshToken)
  const known = wasSignedOut() ? null : await signInSilently()
  if (!known?.token || !known.refreshToken || known.subject !== subject) {
    throw new SessionEndedError('The identity server has ended the session')
  }
  return { token: known.token, refreshToken: known.refreshToken, idToken: known.idToken }
}

/**
 * Brings an adapter tokens that will serve for a while: those that another tab has stored, or new
 * ones. Runs under the session lock. New tokens are stored even when nobody waits for them any more,
 * for the old ones are worth nothing; but never over those of another tab, and not after a sign-out.
 */
export async function renewTokens(
  session: Session,
  adapter: Adapter,
  guard: LeaseGuard,
): Promise<void> {
  const stored = webTokenStorage.read()
  if (isOverElsewhere(session, stored) || !(stored || adapter.authenticated)) {
    throw new SessionEndedError('Another tab has signed out, or somebody else in')
  }
  // Not by the tokens: a full storage still holds those that this tab has used up since.
  const isOwn = stored?.generation === session.claim?.generation
  if (stored && !(adapter.authenticated && isOwn)) {
    installTokens(adapter, stored, stored.storedAt)
    session.claim = stored
    if (secondsUntilExpiry(adapter) > MIN_VALIDITY) return
  }

  // A reload in the middle would cost the tokens.
  await runAsUnsafeWork(async () => {
    const replaced = session.claim
    await guard.assertOwned()
    const tokens = await fetchNewTokens(adapter)
    installTokens(adapter, tokens, Date.now())
    await guard.assertOwned()
    if (session.isSigningOut.value) return
    const written = webTokenStorage.write(tokens, expectationOf(replaced))
    if (written && session.claim === replaced) session.claim = written
  })
}
