import { isKept, release } from './release'
import { answerFile, completeRelease, dropEarlierReleases, storeRelease, takeOver } from './store'

declare const self: ServiceWorkerGlobalScope

type AddRoutes = (route: { condition: object; source: 'network' }) => Promise<void>

/** Paths always answered by the server, never by a stored file or the application's index.html. */
const SERVED_ONLY = /^\/(?:api|_\w+|releases|about)\/|^\/about$|\.\w+$/

function answerPage(event: FetchEvent, path: string): Promise<Response> {
  const isServed = SERVED_ONLY.test(path)
  const answer = isServed ? fetch(event.request) : answerFile(event, '/index.html')
  return answer.catch(() => answerFile(event, '/offline.html'))
}

self.addEventListener('fetch', (event) => {
  const { method, url, destination } = event.request
  const { origin, pathname, search } = new URL(url)
  if (method !== 'GET' || origin !== self.location.origin) return
  if (destination === 'document') event.respondWith(answerPage(event, pathname))
  else if (!search && isKept(pathname)) event.respondWith(answerFile(event, pathname))
})

/**
 * Lets all other requests bypass the worker in browsers with static routing: a response that a page hasn't
 * read to its end keeps the worker busy, and a busy worker can't be replaced.
 */
function passOthersBy(event: ExtendableEvent & { addRoutes?: AddRoutes }): void {
  const kept = ['/assets/*', '/brand/*', '/favicon.svg'].map((pathname) => ({
    urlPattern: { pathname },
  }))
  const condition = { not: { or: [{ requestMode: 'navigate' }, ...kept] } }
  event.addRoutes?.({ condition, source: 'network' }).catch(() => undefined)
}

self.addEventListener('install', (event) => {
  event.waitUntil(storeRelease()) // must come first: an exception below wouldn't stop the installation
  passOthersBy(event)
})

self.addEventListener('activate', (event) => {
  event.waitUntil(takeOver().then(() => self.clients.claim()))
})

self.addEventListener('message', (event) => {
  const [port] = event.ports
  if (event.data?.type === 'SKIP_WAITING') void self.skipWaiting()
  if (event.data?.type !== 'GET_BUILD_ID') return
  port?.postMessage({ buildId: release.buildId })
  // Pages send this message when they are idle.
  event.waitUntil(dropEarlierReleases())
  event.waitUntil(completeRelease())
})
