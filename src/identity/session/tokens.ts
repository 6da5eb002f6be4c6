import { runAsUnsafeWork } from '@/core/unsafeWork'

import { SessionEndedError, TokensUsedUpError } from '../errors'
import { PATIENCE, signInSilently, tokenEndpoint, type Adapter } from '../identityServer'
import { decodeJwtPayload, getRefreshTokenExpiryState, readClaims } from '../jwt'
import type { LeaseGuard } from '../lease'
import { wasSignedOut } from '../signedOutMark'
import { webTokenStorage, type StoredWebTokens, type WebTokens } from '../webTokenStorage'
import { areUsedUp, beginRefresh, noteRefusal, noteUsedUp } from './lostRefresh'
import { secondsUntilExpiry, type Session } from './state'

/** Seconds: a stored access token that expires sooner is renewed first. */
const MIN_VALIDITY = 30

/** Seconds by which this device's clock is ahead of the server's. */
function clockSkewOf(token: string, receivedAt: number): number {
  const issuedAt = readClaims(token)?.iat
  return typeof issuedAt === 'number' ? Math.floor(receivedAt / 1000) - issuedAt : 0
}

/** Doesn't check the owner: `readStoredWebTokens` did. */
export function isUsable(record: StoredWebTokens | null): record is StoredWebTokens {
  if (!record) return false
  const { token, refreshToken, storedAt } = record
  const clockSkew = Math.max(0, clockSkewOf(token, storedAt)) // a slow clock does no harm
  return getRefreshTokenExpiryState(refreshToken, { clockSkew }).state !== 'expired'
}

/** Another tab has signed out, or signed in another person. */
export function isOverElsewhere(session: Session, stored: StoredWebTokens | null): boolean {
  const identityId = session.identityId()
  return stored
    ? identityId !== null && identityId !== stored.ownerIdentityId
    : session.claim !== null // null: this tab couldn't store tokens, so missing ones mean nothing
}

/** Sets all fields that the adapter sets after its own token requests. */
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

/** Stores the tokens of a new sign-in, which replace those of other tabs. */
export function storeNewTokens(session: Session, { token, refreshToken, idToken }: Adapter): void {
  if (token && refreshToken) session.claim = webTokenStorage.write({ token, refreshToken, idToken })
}

/** Keeps newer tokens that another tab has stored; then the result is false. */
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

/** Gateways answer so when the identity server's own answer was lost. */
const LOST = [502, 504]

/** Null when the identity server refuses the refresh token. */
async function requestNewTokens(
  refreshToken: string,
  clientId: string,
  wasLost: boolean,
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
  if (!response.ok && !wasLost && !LOST.includes(response.status)) noteRefusal()
  if ([400, 401, 403].includes(response.status)) return null
  if (!response.ok) throw new Error(`Token refresh failed: HTTP ${response.status}`)
  return (await response.json()) as TokenResponse
}

/** Refresh tokens are for a single use: an answer without a new one, or for another person, is rejected. */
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
 * A refresh token works once, even if the answer was lost. So after a refusal, a silent sign-in finds out
 * whether the identity server still has the session.
 */
async function fetchNewTokens(
  { refreshToken = '', clientId, subject }: Adapter,
  generation: string | undefined,
) {
  if (areUsedUp(generation)) throw new TokensUsedUpError('Only a new sign-in helps')
  const wasLost = beginRefresh(generation)
  const answer = await requestNewTokens(refreshToken, clientId ?? '', wasLost)
  if (answer) return readRotatedTokens(answer, refreshToken)
  if (generation && wasLost) {
    noteUsedUp(generation)
    throw new TokensUsedUpError('The answer with the next tokens was lost')
  }
  const known = wasSignedOut() ? null : await signInSilently()
  if (!known?.token || !known.refreshToken || known.subject !== subject) {
    throw new SessionEndedError('The identity server has ended the session')
  }
  return { token: known.token, refreshToken: known.refreshToken, idToken: known.idToken }
}

/**
 * Gives the adapter valid tokens: those stored by another tab, or new ones. Call this within
 * `withWebSessionLock`. New tokens are stored even if the caller has given up, since the old ones no longer
 * work; but they never replace another tab's tokens, and nothing is stored after a sign-out.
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
  // Generations, not tokens: if the storage was full, it still holds old tokens that this tab has used up.
  const isOwn = stored?.generation === session.claim?.generation
  if (stored && !(adapter.authenticated && isOwn)) {
    installTokens(adapter, stored, stored.storedAt)
    session.claim = stored
    if (secondsUntilExpiry(adapter) > MIN_VALIDITY) return
  }

  // A reload during the request would lose the new tokens, and the old ones no longer work.
  await runAsUnsafeWork(async () => {
    const replaced = session.claim
    await guard.assertOwned()
    const tokens = await fetchNewTokens(adapter, replaced?.generation)
    installTokens(adapter, tokens, Date.now())
    await guard.assertOwned()
    if (session.isSigningOut.value) return
    const written = webTokenStorage.write(tokens, expectationOf(replaced))
    if (written && session.claim === replaced) session.claim = written
  })
}
