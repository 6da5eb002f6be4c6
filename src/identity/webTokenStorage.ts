import { getTokenPairOwner, type TokenPair } from './jwt'

const KEY = 'palvano.auth.kcTokens'

export interface WebTokens extends TokenPair {
  idToken?: string
}

export interface StoredWebTokens extends WebTokens {
  /** Drawn anew on every write, so that a tab notices what another one wrote. */
  generation: string
  ownerIdentityId: string
  storedAt: number
}

/** Fields left out are not compared; null expects an empty storage. */
export interface TokenWriteExpectation {
  expectedGeneration?: string | null
  expectedIdentityId?: string | null
}

export function readStoredWebTokens(): StoredWebTokens | null {
  try {
    const stored = JSON.parse(
      localStorage.getItem(KEY) ?? 'null',
    ) as Partial<StoredWebTokens> | null
    if (!stored?.token || !stored.refreshToken) return null
    const { token, refreshToken, idToken, storedAt = 0 } = stored
    const ownerIdentityId = getTokenPairOwner({ token, refreshToken })
    if (!ownerIdentityId) return null
    const generation = stored.generation || 'legacy-v0'
    return { token, refreshToken, idToken, generation, ownerIdentityId, storedAt }
  } catch {
    return null
  }
}

export function matchesTokenWriteExpectation(
  current: StoredWebTokens | null,
  { expectedGeneration, expectedIdentityId }: TokenWriteExpectation,
): boolean {
  const matches = (expected: string | null | undefined, value: string | undefined): boolean =>
    expected === undefined || expected === (value ?? null)
  return (
    matches(expectedGeneration, current?.generation) &&
    matches(expectedIdentityId, current?.ownerIdentityId)
  )
}

/** Compare-and-set: a refused or failed write gives null, a refused or failed clear false. */
export const webTokenStorage = {
  read: readStoredWebTokens,

  write(tokens: WebTokens, expectation: TokenWriteExpectation = {}): StoredWebTokens | null {
    const ownerIdentityId = getTokenPairOwner(tokens)
    if (!ownerIdentityId || !matchesTokenWriteExpectation(readStoredWebTokens(), expectation)) {
      return null
    }
    const { token, refreshToken, idToken } = tokens
    const generation = crypto.randomUUID()
    const storedAt = Date.now()
    const record = { token, refreshToken, idToken, generation, ownerIdentityId, storedAt }
    try {
      localStorage.setItem(KEY, JSON.stringify(record))
      return record
    } catch {
      return null
    }
  },

  clear(expectation: TokenWriteExpectation = {}): boolean {
    if (!matchesTokenWriteExpectation(readStoredWebTokens(), expectation)) return false
    try {
      localStorage.removeItem(KEY)
      return true
    } catch {
      return false
    }
  },
}
