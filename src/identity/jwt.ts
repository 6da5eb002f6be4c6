/**
 * Reads the claims in a token's middle segment and derives from them who the token belongs to and
 * how long it lasts. Text passes through the decoder, which throws on malformed input, then
 * through a reader that turns such failures into null. The helpers that work on claims accept
 * null, so a missing or broken token ends as "no identity" or "no time left" rather than as an
 * exception.
 */
export type TokenClaims = Record<string, unknown>

/** Doesn't verify the signature: only servers do. */
export function decodeJwtPayload(token: string): TokenClaims {
  const payload = token.split('.')[1]
  if (!payload) throw new Error('invalid JWT: no payload segment')
  const base64 = payload.replaceAll('-', '+').replaceAll('_', '/')
  // `atob` knows only the standard alphabet, hence the replacements above. The length is rounded
  // up to a multiple of four: 6 characters become 8 with two "=".
  const binary = atob(base64.padEnd(Math.ceil(base64.length / 4) * 4, '='))
  return JSON.parse(readText(binary)) as TokenClaims
}

function readText(binary: string): string {
  // `atob` returns one character per byte, so letters of several bytes, such as Cyrillic ones,
  // must be put together again. Bytes that aren't valid UTF-8 make the decoder throw, and the text
  // is then used byte by byte.
  const bytes = Uint8Array.from(binary, (character) => character.charCodeAt(0))
  try {
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes)
  } catch {
    return binary
  }
}

export function readClaims(token: string | null | undefined): TokenClaims | null {
  if (!token) return null
  try {
    return decodeJwtPayload(token)
  } catch {
    return null
  }
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

export interface TokenIdentity {
  identityId: string
  email: string
  firstName: string
  lastName: string
}

export function identityOfClaims(claims: TokenClaims | null | undefined): TokenIdentity | null {
  if (typeof claims?.sub !== 'string') return null
  return {
    identityId: claims.sub,
    email: textOf(claims.email),
    firstName: textOf(claims.given_name),
    lastName: textOf(claims.family_name),
  }
}

export interface TokenPair {
  token: string
  refreshToken: string
}

/** The identity to which the tokens belong; null unless it is the same for both. */
export function getTokenPairOwner({ token, refreshToken }: TokenPair): string | null {
  const owner = readClaims(token)?.sub
  return typeof owner === 'string' && owner === readClaims(refreshToken)?.sub ? owner : null
}

export type RefreshTokenState = 'valid' | 'expired' | 'unknown'

export function getRefreshTokenExpiryState(
  refreshToken: string | null | undefined,
  { clockSkew = 0 } = {},
): { identityId: string | null; state: RefreshTokenState } {
  const claims = readClaims(refreshToken)
  const identityId = typeof claims?.sub === 'string' ? claims.sub : null
  if (typeof claims?.exp !== 'number') return { identityId, state: 'unknown' }
  // `exp` is in seconds and `Date.now()` in milliseconds. A positive skew prolongs the token: with
  // `exp` 1000 and a skew of 30, it expires at 1,030,000.
  const expiresAt = (claims.exp + clockSkew) * 1000
  return { identityId, state: expiresAt > Date.now() ? 'valid' : 'expired' }
}

/** Seconds until the token expires; a token without an expiry counts as expired. */
export function secondsLeft(claims: TokenClaims | null | undefined): number {
  return typeof claims?.exp === 'number' ? claims.exp - Date.now() / 1000 : 0
}
