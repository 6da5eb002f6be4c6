const ADDRESS = '/firebase-messaging-sw.js'
/** No page lies there: the worker only shows notifications. */
const SCOPE = '/firebase-cloud-messaging-push-scope/'

/** Gives the worker once it can show something; asking again changes nothing. */
export async function startPushWorker(): Promise<ServiceWorker> {
  const registration = await navigator.serviceWorker.register(ADDRESS, { scope: SCOPE })
  const { active, waiting, installing } = registration
  if (active) return active
  const worker = waiting ?? installing
  if (!worker) throw new Error('The push worker did not start')
  await new Promise<void>((resolve, reject) => {
    worker.addEventListener('statechange', () => {
      if (worker.state === 'activated') resolve()
      if (worker.state === 'redundant') reject(new Error('The push worker could not be installed'))
    })
  })
  return worker
}
