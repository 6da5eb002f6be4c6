const KEY = 'palvano.auth.signed-out'

/**
 * Set when somebody signed out here while the identity server could not be told: it would sign
 * them in again without asking.
 */
export function markSignedOut(): void {
  try {
    localStorage.setItem(KEY, '1')
  } catch {
    // Without a storage there is no session to come back to either.
  }
}

export function wasSignedOut(): boolean {
  try {
    return localStorage.getItem(KEY) !== null
  } catch {
    return false
  }
}

export function clearSignedOutMark(): void {
  try {
    localStorage.removeItem(KEY)
  } catch {
    // See above.
  }
}
