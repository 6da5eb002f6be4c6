/*
 * Extends the base test with a fixture that starts API sessions. Each call creates its own request
 * context and collects it, so that all of them are disposed once the test has finished.
 */
import type { APIRequestContext } from '@playwright/test'

import { test as base } from './journey'
import { Session } from './session'

interface Fixtures {
  /** Signs in as `name`@palvano.test, with separate cookies for each person. */
  signIn: (name: string) => Promise<Session>
}

export const test = base.extend<Fixtures>({
  signIn: async ({ playwright, service }, use) => {
    const contexts: APIRequestContext[] = []
    await use(async (name) => {
      const context = await playwright.request.newContext({ baseURL: service.origin })
      contexts.push(context)
      return Session.start(context, `${name}@palvano.test`)
    })
    await Promise.all(contexts.map((context) => context.dispose()))
  },
})
