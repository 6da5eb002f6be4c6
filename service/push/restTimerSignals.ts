import { table, type Row, type Store } from '../store'
import { pushRegistrations } from './registrations'
import { isListening, sendPush } from './streams'

/** By the id of the timer; it stays when it was sent or cancelled, so that no older one comes back. */
export interface RestTimerSignal extends Row {
  accountId: string
  revision: number
  order: { registrationId: string; endsOnUtc: string; returnPath: string } | null
}

export const restTimerSignals = table<RestTimerSignal>('restTimerSignals')

/** Later nobody rests any more. */
const LIFE = 60_000

/** What is new counts; requests may overtake each other. */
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

/** Nothing (not a number) without an order. */
const lateness = ({ order }: RestTimerSignal): number =>
  Date.now() - Date.parse(order?.endsOnUtc ?? '')

const deviceOf = ({ order }: RestTimerSignal): string =>
  pushRegistrations.get(order?.registrationId ?? '')?.token ?? ''

/** A device that can't be reached for a moment hears of it a little later. */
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

/** Also those that were ordered before a restart. */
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
