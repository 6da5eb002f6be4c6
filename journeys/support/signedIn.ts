import type { APIRequestContext } from '@playwright/test'

import { test as base } from './journey'
import { Session } from './session'

interface Fixtures {
  /** Signs in as `name`@palvano.test; everybody has cookies of their own. */
  signIn: (name: string) => Promise<Session>
}

export const test = base.extend<Fixtures>({
  signIn: async ({ playwright, service }, use) => {
    // looking up "localhost" can take seconds where it has no IPv6 address
    const baseURL = service.origin.replace('localhost', '127.0.0.1')
    const contexts: APIRequestContext[] = []
    await use(async (name) => {
      const context = await playwright.request.newContext({ baseURL })
      contexts.push(context)
      return Session.start(context, `${name}@palvano.test`)
    })
    await Promise.all(contexts.map((context) => context.dispose()))
  },
})
