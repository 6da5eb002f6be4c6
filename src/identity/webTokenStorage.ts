import { parseRecord } from '@/core/isRecord'
import { deviceValues, type KeptValues } from '@/core/webStorage'

import { getTokenPairOwner, type TokenPair } from './jwt'

const KEY = 'palvano.auth.kcTokens'

export interface WebTokens extends TokenPair {
  idToken?: string
}

export interface StoredWebTokens extends WebTokens {
  /** A new random value for each write, by which tabs notice each other's writes. */
  generation: string
  ownerIdentityId: string
  storedAt: number
}

/** Fields left out are not compared; null expects an empty storage. */
interface TokenWriteExpectation {
  expectedGeneration?: string | null
  expectedIdentityId?: string | null
}

let storage: Pick<KeptValues, 'read' | 'write' | 'remove'> = deviceValues

/** Native shells keep tokens in the phone's secure storage. */
export function keepTokensIn(place: typeof storage): void {
  storage = place
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')

function parseTokens(text: string | null): StoredWebTokens | null {
  const stored = parseRecord(text)
  const token = textOf(stored?.token)
  const refreshToken = textOf(stored?.refreshToken)
  const ownerIdentityId = getTokenPairOwner({ token, refreshToken })
  if (!stored || !ownerIdentityId) return null
  return {
    token,
    refreshToken,
    idToken: textOf(stored.idToken) || undefined,
    generation: textOf(stored.generation),
    ownerIdentityId,
    storedAt: Number(stored.storedAt) || 0,
  }
}

export const readStoredWebTokens = (): StoredWebTokens | null => parseTokens(storage.read(KEY))

/** Calls `onChange` whenever another tab has written or removed the tokens. */
export function watchStoredWebTokens(
  onChange: (stored: StoredWebTokens | null) => void,
  signal: AbortSignal,
): void {
  const tell = ({ key, newValue }: StorageEvent): void => {
    if (key === KEY || key === null) onChange(parseTokens(newValue))
  }
  window.addEventListener('storage', tell, { signal })
}

function isExpected({ expectedGeneration, expectedIdentityId }: TokenWriteExpectation): boolean {
  const current = readStoredWebTokens()
  const matches = (expected: string | null | undefined, value: string | undefined): boolean =>
    expected === undefined || expected === (value ?? null)
  return (
    matches(expectedGeneration, current?.generation) &&
    matches(expectedIdentityId, current?.ownerIdentityId)
  )
}

/** Writes only if the stored tokens are as expected: `write` returns null and `clear` false otherwise. */
export const webTokenStorage = {
  read: readStoredWebTokens,

  write(tokens: WebTokens, expectation: TokenWriteExpectation = {}): StoredWebTokens | null {
    const ownerIdentityId = getTokenPairOwner(tokens)
    if (!ownerIdentityId || !isExpected(expectation)) return null
    const { token, refreshToken, idToken } = tokens
    const generation = crypto.randomUUID()
    const storedAt = Date.now()
    const record = { token, refreshToken, idToken, generation, ownerIdentityId, storedAt }
    return storage.write(KEY, JSON.stringify(record)) ? record : null
  },

  clear(expectation: TokenWriteExpectation = {}): boolean {
    const mayClear = isExpected(expectation)
    if (mayClear) storage.remove(KEY)
    return mayClear
  },
}
