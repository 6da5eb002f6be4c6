import { table, type Row, type Store } from '../store'
import { pushRegistrations } from './registrations'
import { isListening, sendPush } from './streams'

/**
 * The push at the end of a rest between sets. Its id is the timer's. Kept after it was sent or cancelled,
 * so that a late request can't bring it back.
 */
export interface RestTimerSignal extends Row {
  accountId: string
  revision: number
  order: { registrationId: string; endsOnUtc: string; returnPath: string } | null
}

export const restTimerSignals = table<RestTimerSignal>('restTimerSignals')

/** Signals that are late by more than these milliseconds are dropped. */
const LIFE = 60_000

/** Ignores older revisions, since requests may arrive in a different order. */
export function putSignal(signal: RestTimerSignal): void {
  const known = restTimerSignals.get(signal.id)
  if (known && known.revision > signal.revision) return
  if (known?.revision === signal.revision && known.order === null) return
  restTimerSignals.put(signal)
}

export const lastRevisionOf = (accountId: string): number =>
  Math.max(
    0,
    ...restTimerSignals
      .filter((signal) => signal.accountId === accountId)
      .map(({ revision }) => revision),
  )

/** Milliseconds since the signal's time; `NaN` for a cancelled one. */
const lateness = ({ order }: RestTimerSignal): number =>
  Date.now() - Date.parse(order?.endsOnUtc ?? '')

const deviceOf = ({ order }: RestTimerSignal): string =>
  pushRegistrations.get(order?.registrationId ?? '')?.token ?? ''

/** The rest is over and the device reachable, or the signal is so late that it can be dropped. */
const isDue = (signal: RestTimerSignal): boolean =>
  lateness(signal) >= LIFE || (lateness(signal) >= 0 && isListening(deviceOf(signal)))

async function sendSignal(signal: RestTimerSignal): Promise<void> {
  if (lateness(signal) >= LIFE) return
  const data = {
    kind: 'restTimerCompleted',
    timerId: signal.id,
    revision: String(signal.revision),
    actionUrl: signal.order?.returnPath ?? '/',
    title: 'Отдых закончен',
    body: 'Пора к следующему подходу',
  }
  await sendPush(deviceOf(signal), { data })
}

/** Sends signals in the background, also those from before a restart. */
export function sendDueSignals(store: Store): void {
  async function sendAll(): Promise<void> {
    if (!restTimerSignals.find(isDue)) return
    await store.transaction(async () => {
      for (const signal of restTimerSignals.filter(isDue)) {
        await sendSignal(signal)
        restTimerSignals.update(signal.id, { order: null })
      }
      return true
    })
  }

  const timer = setInterval(() => {
    sendAll().catch((error: unknown) => console.error('Rest timer signals', error))
  }, 100)
  timer.unref()
}
