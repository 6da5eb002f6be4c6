import type { RouteLocationRaw } from 'vue-router'

export type GuardVerificationResult = 'verified' | 'blocked' | 'redirected' | 'stale'

interface GuardVerification {
  runGuard: () => Promise<boolean | RouteLocationRaw>
  navigate: (target: RouteLocationRaw) => Promise<unknown>
  onVerified: (isCurrent: () => boolean) => Promise<void> | void
  isCurrent?: () => boolean
}

export async function runGuardVerification({
  runGuard,
  navigate,
  onVerified,
  isCurrent = () => true,
}: GuardVerification): Promise<GuardVerificationResult> {
  const answer = await runGuard()
  if (!isCurrent()) return 'stale'
  if (answer === false) return 'blocked'
  if (answer !== true) {
    await navigate(answer)
    return 'redirected'
  }
  await onVerified(isCurrent)
  return isCurrent() ? 'verified' : 'stale'
}

/** Where the person stands: the route, the session, and the guard of that route's area. */
export interface GuardSnapshot {
  routeKey: string
  ownerKey: string
  runGuard: GuardVerification['runGuard']
}

interface ReverifierOptions extends Pick<GuardVerification, 'navigate' | 'onVerified'> {
  /** Null on routes that nobody guards. */
  getSnapshot: () => GuardSnapshot | null
  onResult: (result: GuardVerificationResult, snapshot: GuardSnapshot) => Promise<void> | void
  onError: (error: unknown, snapshot: GuardSnapshot) => Promise<void> | void
}

/** Runs one guard at a time, always for the newest request and the newest place. */
export function createGuardReverifier(options: ReverifierOptions): {
  request: () => Promise<void>
} {
  const { getSnapshot, navigate, onVerified, onResult, onError } = options
  let requested = 0
  let completed = 0
  let running: Promise<void> | null = null

  async function runOnce(): Promise<void> {
    const number = requested
    const snapshot = getSnapshot()
    if (!snapshot) {
      completed = number
      return
    }
    const { routeKey, ownerKey, runGuard } = snapshot
    // A guard that verifies the binding moves the session on: then it runs once more, at no cost.
    const isCurrent = (): boolean => {
      const now = getSnapshot()
      return requested === number && now?.routeKey === routeKey && now.ownerKey === ownerKey
    }
    try {
      const result = await runGuardVerification({ runGuard, navigate, onVerified, isCurrent })
      if (result === 'stale' || (result !== 'redirected' && !isCurrent())) return
      completed = number
      await onResult(result, snapshot)
    } catch (error) {
      if (!isCurrent()) return
      completed = number
      await onError(error, snapshot)
    }
  }

  async function runAll(): Promise<void> {
    while (completed < requested) await runOnce()
  }

  /** Asks again after the loop has ended: a request may have come in that very moment. */
  async function waitFor(number: number): Promise<void> {
    if (completed >= number) return
    running ??= runAll().finally(() => {
      running = null
    })
    await running
    await waitFor(number)
  }

  return {
    request(): Promise<void> {
      requested += 1
      return waitFor(requested)
    },
  }
}
