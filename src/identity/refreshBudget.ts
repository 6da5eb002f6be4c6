export const WEB_REFRESH_ATTEMPT_BUDGET_KEY = 'palvano.auth.refresh-attempt-budget.v1'
export const WEB_REFRESH_ATTEMPT_LIMIT = 2

interface RefreshAttemptBudget {
  /** Digest of the refresh token that the count belongs to. */
  fingerprint: string
  count: number
}

/** Stands in while the local storage can't be read. */
let remembered: RefreshAttemptBudget | null = null

async function fingerprintOf(token: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(token))
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
}

function read(): RefreshAttemptBudget | null {
  try {
    const stored = localStorage.getItem(WEB_REFRESH_ATTEMPT_BUDGET_KEY)
    if (stored === null) return (remembered = null)
    const { fingerprint, count } = JSON.parse(stored) as Partial<RefreshAttemptBudget>
    if (typeof fingerprint === 'string' && typeof count === 'number') {
      remembered = { fingerprint, count }
    }
  } catch {
    // Storage is closed or holds nonsense: what was last seen still counts.
  }
  return remembered
}

function write(budget: RefreshAttemptBudget): void {
  remembered = budget
  try {
    localStorage.setItem(WEB_REFRESH_ATTEMPT_BUDGET_KEY, JSON.stringify(budget))
  } catch {
    // The copy in memory counts for this tab.
  }
}

/** A refresh token gets two automatic tries; then its session counts as finished. */
export async function claimWebRefreshAttempt(token: string): Promise<boolean> {
  const fingerprint = await fingerprintOf(token)
  const budget = read()
  const count = budget?.fingerprint === fingerprint ? budget.count : 0
  if (count >= WEB_REFRESH_ATTEMPT_LIMIT) return false
  write({ fingerprint, count: count + 1 })
  return true
}

export async function resetWebRefreshAttemptBudget(
  token: string,
  previousToken?: string,
): Promise<boolean> {
  if (previousToken && read()?.fingerprint !== (await fingerprintOf(previousToken))) return false
  write({ fingerprint: await fingerprintOf(token), count: 0 })
  return true
}

export async function clearWebRefreshAttemptBudget(token: string | undefined): Promise<boolean> {
  if (!token || read()?.fingerprint !== (await fingerprintOf(token))) return false
  remembered = null
  try {
    localStorage.removeItem(WEB_REFRESH_ATTEMPT_BUDGET_KEY)
  } catch {
    // Nothing is read from a closed storage either.
  }
  return true
}
