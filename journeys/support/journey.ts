import { test as base, type Page } from '@playwright/test'

import { startService, type OwnService } from './ownService'

export { expect } from '@playwright/test'

const REPORTS = /\/(frontend-errors|client-operational-events|marketing\/events)$/

/** Waits for redirects to the identity server: closing a window during one can hang the browser. */
async function waitUntilSettled(tab: Page): Promise<void> {
  if (new URL(tab.url()).pathname !== '/welcome') return
  await tab.getByText('Войти', { exact: true }).waitFor()
}

/** Each worker has its own service, and each test starts with fresh seeds. */
export const test = base.extend<{ freshData: void }, { service: OwnService }>({
  service: [
    async ({}, use) => {
      const service = await startService()
      await use(service)
      await service.stop()
    },
    { scope: 'worker', timeout: 60_000 },
  ],
  baseURL: ({ service }, use) => use(service.origin),
  freshData: [
    async ({ request }, use) => {
      await request.post('/_control/reset')
      await use()
    },
    { auto: true },
  ],
  page: async ({ page }, use) => {
    const complaints: string[] = []
    page.on('console', (message) => {
      // Browsers also log failed answers that the application expects and handles.
      const isExpected = message.text().startsWith('Failed to load resource')
      if (message.type() === 'error' && !isExpected) complaints.push(message.text())
    })
    page.on('pageerror', (error) => complaints.push(String(error)))
    // The application ignores what becomes of its reports, so nothing else would show that one is refused.
    page.on('response', (response) => {
      const isRefused = response.status() === 400 && REPORTS.test(response.url())
      if (isRefused) complaints.push(`${response.url()} ${response.request().postData()}`)
    })
    await use(page)
    for (const tab of page.context().pages()) await waitUntilSettled(tab)
    base.expect(complaints, 'errors in the console and refused reports').toEqual([])
  },
})
