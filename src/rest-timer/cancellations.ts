import { isRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

import type { RestTimerIdentity } from './types'

/** A scheduled push that the service must still be asked to cancel. */
export interface RestTimerCancellation extends RestTimerIdentity {
  /** The device's push registration; undefined if it had none. */
  pushRegistrationId?: string
  cancelledAt: number
}

const KEY = 'palvano-rest-timer-cancellations-authz-v2'
const MOST = 100
/** The longest rest: after it the push has been sent, and there is nothing left to cancel. */
const LIFE = 60 * 60 * 1000

const isCancellation = (value: unknown): value is RestTimerCancellation =>
  isRecord(value) &&
  typeof value.ownerId === 'string' &&
  typeof value.timerId === 'string' &&
  Number.isSafeInteger(value.revision) &&
  Number(value.cancelledAt) > Date.now() - LIFE

function readAll(): RestTimerCancellation[] {
  try {
    const list: unknown = JSON.parse(deviceValues.read(KEY) ?? '[]')
    return Array.isArray(list) ? list.filter(isCancellation) : []
  } catch {
    return []
  }
}

function keep(list: RestTimerCancellation[]): void {
  if (list.length > 0) deviceValues.write(KEY, JSON.stringify(list.slice(-MOST)))
  else deviceValues.remove(KEY)
}

/** Cancellations still to be sent, oldest first. */
export const pendingCancellations = (ownerId: string): RestTimerCancellation[] =>
  readAll().filter((cancellation) => cancellation.ownerId === ownerId)

export function addCancellation(added: RestTimerCancellation): void {
  const others = readAll().filter(
    ({ ownerId, timerId }) => ownerId !== added.ownerId || timerId !== added.timerId,
  )
  keep([...others, added])
}

export function removeCancellation({ ownerId, timerId, revision }: RestTimerIdentity): void {
  keep(
    readAll().filter(
      (kept) => kept.ownerId !== ownerId || kept.timerId !== timerId || kept.revision !== revision,
    ),
  )
}
