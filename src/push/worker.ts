import { withTimeout } from '@/core/timeout'

const ADDRESS = '/firebase-messaging-sw.js'
/** A scope without pages, since the worker only shows notifications. */
const SCOPE = '/firebase-cloud-messaging-push-scope/'
const PATIENCE = 10_000

function whenActivated(worker: ServiceWorker): Promise<void> {
  return new Promise((resolve, reject) => {
    worker.addEventListener('statechange', () => {
      if (worker.state === 'activated') resolve()
      if (worker.state === 'redundant') reject(new Error('The push worker could not be installed'))
    })
  })
}

async function start(): Promise<ServiceWorkerRegistration> {
  const registration = await navigator.serviceWorker.register(ADDRESS, { scope: SCOPE })
  if (registration.active) return registration
  const worker = registration.waiting ?? registration.installing
  if (!worker) throw new Error('The push worker did not start')
  await whenActivated(worker)
  return registration
}

/** Resolves to the registration once the worker is active. Repeated calls are harmless. */
export const startPushWorker = (): Promise<ServiceWorkerRegistration> =>
  withTimeout(start(), PATIENCE, 'The push worker does not get active')

/** Undefined after a sign-out, and where there are no service workers. */
export const findWorkerRegistration = async (): Promise<ServiceWorkerRegistration | undefined> =>
  navigator.serviceWorker?.getRegistration(SCOPE)

/** The active push worker; null after a sign-out, when late pushes must not be shown. */
export const findPushWorker = async (): Promise<ServiceWorker | null> =>
  (await findWorkerRegistration())?.active ?? null

async function stop(registration: ServiceWorkerRegistration): Promise<void> {
  for (const notification of await registration.getNotifications()) notification.close()
  try {
    await (await registration.pushManager.getSubscription())?.unsubscribe()
  } finally {
    await registration.unregister() // also ends the subscription
  }
}

/** Ends the subscription and removes the worker, so that no further push is shown. */
export async function stopPushWorker(): Promise<void> {
  if (!('serviceWorker' in navigator)) return
  const registrations = await navigator.serviceWorker.getRegistrations()
  const ours = registrations.filter(({ scope }) => new URL(scope).pathname.startsWith(SCOPE))
  for (const result of await Promise.allSettled(ours.map(stop))) {
    if (result.status === 'rejected') console.warn('[push] the worker did not end:', result.reason)
  }
}
