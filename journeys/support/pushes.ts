import { expect, type Page } from '@playwright/test'

const SCOPE = '/firebase-cloud-messaging-push-scope/'

interface Registration {
  registrationId: string
  scopeURL: string
}

/** Sends the push worker a message, as a push service would. */
export async function openPushService(page: Page): Promise<(message: object) => Promise<void>> {
  const browser = await page.context().newCDPSession(page)
  const registrations = new Map<string, string>()
  browser.on('ServiceWorker.workerRegistrationUpdated', ({ registrations: updated }) => {
    for (const { scopeURL, registrationId } of updated as Registration[]) {
      if (new URL(scopeURL).pathname === SCOPE) registrations.set(scopeURL, registrationId)
    }
  })
  await browser.send('ServiceWorker.enable')
  await expect.poll(() => registrations.size, 'the push worker').toBe(1)
  return async (message) => {
    for (const [scopeURL, registrationId] of registrations) {
      const { origin } = new URL(scopeURL)
      const data = JSON.stringify(message)
      await browser.send('ServiceWorker.deliverPushMessage', { origin, registrationId, data })
    }
  }
}
