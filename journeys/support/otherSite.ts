import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import type { Page } from '@playwright/test'

/**
 * Opens a page of another origin on this machine. Browsers don't let public sites frame local pages at all,
 * which would hide a missing policy.
 */
export async function openOtherSite(page: Page, html: string): Promise<void> {
  const server = createServer((_request, response) => {
    response.setHeader('Content-Type', 'text/html').end(html)
  })
  await once(server.listen(0, '127.0.0.1'), 'listening')
  const { port } = server.address() as AddressInfo
  await page.goto(`http://127.0.0.1:${port}/`)
  server.close()
  server.closeAllConnections()
}
