/*
 * Turns an offline period into a start event and, if it ends in recovery or an invalid session, a
 * closing event with its duration and attempts. One period is open at a time, and the closures
 * below share it.
 */
import { reportOperationalEvent } from '@/core/operationalEvents'

export type RecoveryReason =
  | 'offline_session'
  | 'bootstrap_failed'
  | 'bootstrap_timeout'
  | 'token_refresh_failed'

export type RecoveryTrigger =
  | 'bootstrap'
  | 'token_expired'
  | 'online'
  | 'visibility'
  | 'scheduled_retry'

interface OpenReport {
  reason: RecoveryReason
  startedAt: number
  attempts: number
}

/** Reports to operations how long sessions were offline, and how many attempts the recovery took. */
export function createRecoveryReport() {
  let open: OpenReport | null = null

  function finish(
    eventType: string,
    result: string,
    reason: RecoveryReason | 'session_invalid',
    trigger: RecoveryTrigger,
  ): void {
    // Three counted attempts within 45 seconds give 45000 and 3. Without an open period, the
    // values are 0 and 1.
    reportOperationalEvent({
      eventType,
      reason,
      trigger,
      result,
      durationMs: open ? Date.now() - open.startedAt : 0,
      attemptCount: Math.max(1, open?.attempts ?? 1),
    })
    open = null
  }

  return {
    start(reason: RecoveryReason, trigger: RecoveryTrigger): void {
      // Entering offline mode again within a period keeps the first reason and start time.
      if (open) return
      open = { reason, startedAt: Date.now(), attempts: 0 }
      const eventType = 'auth_recovery_started'
      reportOperationalEvent({
        eventType,
        reason,
        trigger,
        result: 'offline_mode',
        attemptCount: 1,
      })
    },
    countAttempt(): void {
      if (open) open.attempts += 1
    },
    succeed(trigger: RecoveryTrigger): void {
      // Online sessions are also published without an offline period before them, which reports
      // nothing.
      if (open) finish('auth_recovery_succeeded', 'recovered', open.reason, trigger)
    },
    sessionInvalid(trigger: RecoveryTrigger): void {
      finish('auth_recovery_session_invalid', 'session_invalid', 'session_invalid', trigger)
    },
    // Drops the period without an event, so an invalid session must be reported before this.
    close(): void {
      open = null
    },
  }
}
