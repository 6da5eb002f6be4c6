import { expect, type BrowserContext, type Page, type Worker } from '@playwright/test'

const SCOPE = '/firebase-cloud-messaging-push-scope/'

interface Registration {
  registrationId: string
  scopeURL: string
}

export const findPushWorker = (context: BrowserContext): Worker | undefined =>
  context.serviceWorkers().find((worker) => worker.url().endsWith('/firebase-messaging-sw.js'))

/** Resolves to a function that delivers a push to the service worker. */
export async function openPushService(page: Page): Promise<(message: object) => Promise<void>> {
  const browser = await page.context().newCDPSession(page)
  const workers = new Map<string, string>()
  browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations }) => {
    for (const { scopeURL, registrationId } of registrations as Registration[]) {
      const { origin, pathname } = new URL(scopeURL)
      if (pathname === SCOPE) workers.set(origin, registrationId)
    }
  })
  await browser.send('ServiceWorker.enable')
  await expect.poll(() => workers.size, 'the push worker').toBe(1)
  return async (message) => {
    for (const [origin, registrationId] of workers) {
      const data = JSON.stringify(message)
      await browser.send('ServiceWorker.deliverPushMessage', { origin, registrationId, data })
    }
  }
}

/** The notifications shown by the service worker. */
export const readNotifications = (page: Page) =>
  page.evaluate(async () => {
    const registrations = await navigator.serviceWorker.getRegistrations()
    const lists = await Promise.all(registrations.map((found) => found.getNotifications()))
    return lists.flat().map(({ title, body }) => ({ title, body }))
  })

/** Simulates a hidden page, since headless browsers report all pages as visible. */
export const hide = (page: Page) =>
  page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })

/** Sends the event for a press on the notification to the service worker. */
export const tapNotification = (context: BrowserContext) =>
  findPushWorker(context)?.evaluate(`registration.getNotifications().then(([notification]) => {
    const tap = new NotificationEvent('notificationclick', { notification })
    tap.waitUntil = (work) => work.catch(() => undefined) // focusing a window fails without a real press
    dispatchEvent(tap)
  })`)
