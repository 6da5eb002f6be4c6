/*
 * Checks that installGuardReverification gets an identity confirmed again after its authorization
 * scope was refused. Each test signs in a trainer, opens a guarded page on a memory router and
 * triggers the refusal through the auth store. The answer mock plays the auth/permissions
 * endpoint, and the tests poll the store and the mock's call count, because the new check runs
 * asynchronously.
 */
import { QueryClient } from '@tanstack/vue-query'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { watch } from 'vue'
import { createMemoryHistory, createRouter } from 'vue-router'

import { beginUnsafeWork } from '@/core/unsafeWork'
import type { AuthStore } from '@/identity/authStore'
import { trainerRouteGuard } from '@/identity/guards'
import { signInAsTrainer } from '@/testing/fakeSession'

import { installGuardReverification } from './guardReverification'

const CONFIRMED = {
  permissions: ['trainers:read'],
  authorizationContext: {
    userType: 'Trainer',
    userId: 'trainer',
    tenantId: 'trainer',
    clientId: null,
    authorizationScope: 'authz-v2:marina:Trainer:trainer:trainer:none',
  },
}

let auth: AuthStore
const answer = vi.fn<() => Response>()
const queryClient = new QueryClient()

beforeEach(async () => {
  // A Response body can be read only once, so each call builds a new one.
  answer.mockImplementation(() => Response.json(CONFIRMED))
  const signedIn = await signInAsTrainer((path) =>
    path === 'auth/permissions' ? answer() : undefined,
  )
  auth = signedIn.auth
})

afterEach(() => {
  auth.$dispose()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

/**
 * whileLoading runs after the first navigation but before the watcher exists, so only the
 * watcher's immediate run can notice what it changed.
 */
async function openPage(whileLoading = () => {}): Promise<void> {
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: { render: () => null }, beforeEnter: trainerRouteGuard }],
  })
  await router.push('/')
  whileLoading()
  installGuardReverification(router, queryClient)
}

test('a session that came back online before anybody watched it is confirmed all the same', async () => {
  await openPage(() => auth.handleAuthorizationScopeMismatch())
  await expect.poll(() => auth.isAuthorizationScopeVerifiedOnline).toBe(true)
})

test('what is unsaved keeps its page: the server is asked again instead', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => undefined)
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true })
  const refresh = vi.spyOn(queryClient, 'refetchQueries')
  await openPage()
  const end = beginUnsafeWork() // prevents the reload
  // Only the next answer refuses. The loop in ask then goes round again after a pause of 1000 ms,
  // well within the 5000 advanced below, and gets CONFIRMED.
  answer.mockImplementationOnce(() => new Response(null, { status: 403 }))
  auth.handleAuthorizationScopeMismatch()
  await expect.poll(() => answer.mock.calls.length).toBe(1)
  await vi.advanceTimersByTimeAsync(5000)
  await expect.poll(() => auth.isAuthorizationScopeVerifiedOnline).toBe(true)
  // The refetch comes after the loop, so two rounds of asking still cause one.
  await expect.poll(() => refresh.mock.calls.length).toBe(1)
  end()
})

test('a service that confirms a person and then refuses them is not asked without end', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] })
  await openPage()
  const refuse = (): void => auth.handleAuthorizationScopeMismatch()
  // Refuses again after each confirmation; without pauses this would send requests endlessly.
  watch(
    () => auth.isAuthorizationScopeVerifiedOnline,
    (isVerified) => isVerified && queueMicrotask(refuse),
  )
  refuse()
  await expect.poll(() => answer.mock.calls.length).toBe(1)
  // The first question had no pause. The second follows at once and waits max(2 * 0, 1000) = 1000
  // ms: still pending at 500, sent at 1000.
  await vi.advanceTimersByTimeAsync(500)
  expect(answer).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(500)
  expect(answer).toHaveBeenCalledTimes(2)
})
