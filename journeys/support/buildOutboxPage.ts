import { existsSync } from 'node:fs'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'
import { fileURLToPath } from 'node:url'

import type { BrowserContext } from '@playwright/test'
import { build } from 'vite'

const SERVICE_PATH = /^\/(api|_auth|_storage|_control)\//

const root = fileURLToPath(new URL('../..', import.meta.url))

export interface OutboxPage {
  /**
   * Serves the page instead of the application, also offline. Sign in before: the redirect after a sign-in
   * can't be intercepted.
   */
  serve: (context: BrowserContext, origin: string) => Promise<void>
  remove: () => Promise<void>
}

/** Builds the application with a separate entry point for tests. */
export async function buildOutboxPage(): Promise<OutboxPage> {
  const folder = await mkdtemp(join(tmpdir(), 'palvano-page-'))
  await build({
    root,
    logLevel: 'warn',
    build: { outDir: folder, emptyOutDir: true },
    plugins: [
      {
        name: 'entrance for tests',
        transformIndexHtml: {
          order: 'pre',
          handler: (html) => html.replace('/src/main.ts', '/journeys/support/outboxPage.ts'),
        },
      },
    ],
  })
  const page = await readFile(join(folder, 'index.html'), 'utf8')

  return {
    async serve(context, origin) {
      // Intercepted pages need this permission for requests to the local machine.
      await context.grantPermissions(['local-network-access'])
      const configuration = await (await fetch(`${origin}/config.json`)).text()
      await context.route(
        (url) => url.origin === origin && !SERVICE_PATH.test(url.pathname),
        (route) => {
          const { pathname } = new URL(route.request().url())
          if (pathname === '/config.json') return route.fulfill({ body: configuration })
          if (!extname(pathname)) return route.fulfill({ body: page, contentType: 'text/html' })
          const path = join(folder, pathname)
          // The real application may still be open, and load more of its files.
          return existsSync(path) ? route.fulfill({ path }) : route.fallback()
        },
      )
    },
    remove: () => rm(folder, { recursive: true }),
  }
}
