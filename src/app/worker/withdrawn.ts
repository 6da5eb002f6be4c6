import { STORE } from './storeName'

declare const self: ServiceWorkerGlobalScope

/**
 * Replaces the worker of a withdrawn release, then unregisters itself: pages come from the server again.
 */
async function withdraw(): Promise<void> {
  await caches.delete(STORE)
  await self.registration.unregister()
  for (const page of await self.clients.matchAll({ type: 'window' })) await page.navigate(page.url)
}

self.addEventListener('install', () => void self.skipWaiting())
self.addEventListener('activate', (event) => event.waitUntil(withdraw()))
