import { isRecord } from '@/core/isRecord'
import { deviceValues } from '@/core/webStorage'

import type { RestTimerIdentity } from './types'

/** A signal that the service has yet to be told to drop. */
export interface RestTimerCancellation extends RestTimerIdentity {
  /** Left out when the device was not registered. */
  pushRegistrationId?: string
  cancelledAt: number
}

const KEY = 'palvano-rest-timer-cancellations-authz-v2'
const MOST = 100
/** No rest is longer: after that the signal has been sent or dropped. */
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

/** The oldest first. */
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
