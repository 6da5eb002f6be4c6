import { withTimeout } from '@/core/timeout'

const ADDRESS = '/firebase-messaging-sw.js'
/** No page lies there: the worker only shows notifications. */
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

/** Gives the worker's registration once it can show something; asking again changes nothing. */
export async function startPushWorker(): Promise<ServiceWorkerRegistration> {
  const registration = await navigator.serviceWorker.register(ADDRESS, { scope: SCOPE })
  if (registration.active) return registration
  const worker = registration.waiting ?? registration.installing
  if (!worker) throw new Error('The push worker did not start')
  await withTimeout(whenActivated(worker), PATIENCE, 'The push worker does not get active')
  return registration
}

/** Nobody's after a sign-out: then there is none, and what still comes in finds nobody to show it. */
export const findPushWorker = async (): Promise<ServiceWorker | null> =>
  (await navigator.serviceWorker.getRegistration(SCOPE))?.active ?? null

async function stop(registration: ServiceWorkerRegistration): Promise<void> {
  for (const notification of await registration.getNotifications()) notification.close()
  try {
    await (await registration.pushManager.getSubscription())?.unsubscribe()
  } finally {
    await registration.unregister() // which ends the subscription too
  }
}

/** From now on this device shows no push, and none that is still on its way finds it. */
export async function stopPushWorker(): Promise<void> {
  if (!('serviceWorker' in navigator)) return
  const registrations = await navigator.serviceWorker.getRegistrations()
  const ours = registrations.filter(({ scope }) => new URL(scope).pathname.startsWith(SCOPE))
  for (const result of await Promise.allSettled(ours.map(stop))) {
    if (result.status === 'rejected') console.warn('[push] the worker did not end:', result.reason)
  }
}
