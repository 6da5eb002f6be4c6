import { once } from 'node:events'
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'

import type { Page } from '@playwright/test'

/**
 * Shows a page of another origin. It has to come from this machine: browsers keep sites of the
 * internet from framing anything on it, whatever that allows.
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
