/*
 * Answers the application's API requests in tests without a server, and mounts composables in a
 * component that renders nothing. `startFakeService` replaces the global `fetch`, loads the
 * configuration and then sets a session that is already online. The stub stays in place until the
 * test removes its global stubs.
 */
import { VueQueryPlugin, type QueryClient } from '@tanstack/vue-query'
import { vi } from 'vitest'
import { render } from 'vitest-browser-vue'
import { defineComponent } from 'vue'

import { loadAppConfig } from '@/core/config'
import { setIdentitySource } from '@/core/http'
import { createAppQueryClient } from '@/core/queryClient'

type Answer = (request: Request) => unknown

const session = {
  authorizationScopeId: 'scope',
  accessToken: 'token',
  authMode: 'online' as const,
  isAuthorizationScopeVerifiedOnline: true,
  whenReady: () => Promise.resolve(),
  whenConfirmed: () => Promise.resolve(),
  refreshToken: () => Promise.resolve(false),
  handleAuthorizationScopeMismatch: () => undefined,
}

/**
 * Answers all requests to the service, and resolves to the growing list of them, such as "GET
 * clients?page=2". `answer` returns a response or its body.
 */
export async function startFakeService(answer: Answer = () => ({})): Promise<string[]> {
  const requests: string[] = []
  vi.stubGlobal('fetch', async (input: RequestInfo, options?: RequestInit) => {
    const request = new Request(input, options)
    // Takes what follows the version: `/api/v1.0/clients?page=2` gives `clients?page=2`. Any other
    // address has no second part, gets a 404 and is not listed.
    const [, path] = request.url.split(/\/api\/v\d\.0\//)
    if (path === undefined) return new Response(null, { status: 404 })
    // Listed before the answer is awaited, so a test can see a request whose answer it still holds
    // back.
    requests.push(`${request.method} ${path}`)
    const answered = await answer(request)
    // Null is sent as JSON too, but `Response.json` throws on undefined, so `answer` has to return
    // something.
    return answered instanceof Response ? answered : Response.json(answered)
  })
  await loadAppConfig()
  setIdentitySource(() => session)
  return requests
}

/** Runs composables within a mounted component, with the application's query client. */
export async function openScreen<Result>(
  setup: () => Result,
): Promise<{ result: Result; queryClient: QueryClient }> {
  const queryClient = createAppQueryClient()
  const results: Result[] = []
  const screen = defineComponent({
    setup() {
      results.push(setup())
      return () => null
    },
  })
  await render(screen, { global: { plugins: [[VueQueryPlugin, { queryClient }]] } })
  const [result] = results
  // A `setup` that returns undefined also ends here, so the composable under test needs a result.
  if (result === undefined) throw new Error('The screen was not set up')
  return { result, queryClient }
}
