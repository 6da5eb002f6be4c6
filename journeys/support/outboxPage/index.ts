/*
 * Builds the application into a temporary folder with another entry script, and answers a browser
 * context's requests from there. Requests to the service's own paths pass through, so the page
 * talks to the real service under the same origin.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { extname, join } from 'node:path'

import type { BrowserContext } from '@playwright/test'
import { build } from 'vite'

export type { QueuedWrite } from './main'

const ENTRY = '/journeys/support/outboxPage/main.ts'
const SERVICE_PATH = /^\/(api|_auth|_storage|_control)\//

export interface OutboxPage {
  /** Serves the page in place of the application, also without a network. */
  serve: (context: BrowserContext, origin: string) => Promise<void>
  remove: () => Promise<void>
}

/** Builds the application with an entrance for tests, apart from the real one. */
export async function buildOutboxPage(): Promise<OutboxPage> {
  const folder = await mkdtemp(join(tmpdir(), 'palvano-page-'))
  await build({
    logLevel: 'warn',
    build: { outDir: folder, emptyOutDir: true, minify: false },
    plugins: [
      {
        name: 'entrance for tests',
        transformIndexHtml: {
          order: 'pre',
          // Runs before Vite reads the scripts from the HTML, so the bundle starts from the
          // replaced entry.
          handler: (html) => html.replace('/src/main.ts', ENTRY),
        },
      },
    ],
  })
  const page = await readFile(join(folder, 'index.html'), 'utf8')

  return {
    async serve(context, origin) {
      // Fetched once up front, so the service must be running now but may be down when the page
      // loads later.
      const configuration = await (await fetch(`${origin}/config.json`)).text()
      await context.route(
        ({ origin: requested, pathname }) => requested === origin && !SERVICE_PATH.test(pathname),
        (route) => {
          const { pathname } = new URL(route.request().url())
          if (pathname === '/config.json') return route.fulfill({ body: configuration })
          // Paths with an extension are built files; others, such as `/welcome`, are the
          // application's routes and get the index page.
          if (extname(pathname)) return route.fulfill({ path: join(folder, pathname) })
          return route.fulfill({ body: page, contentType: 'text/html' })
        },
      )
    },
    // Call this last, since the scripts are read from the folder on each request.
    remove: () => rm(folder, { recursive: true }),
  }
}
