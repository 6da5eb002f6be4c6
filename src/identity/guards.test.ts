/*
 * Runs the client and trainer route guards against the real auth store, with a fake identity
 * server for the tokens and canned answers for the API. Each test sets what the service replies,
 * calls `go` with a path and checks the guard's answer: true lets the person in, false stops them,
 * and a path or location sends them elsewhere. Many also check what the decision leaves behind in
 * the store or in the profile hint, by which the device remembers a person while the service gives
 * no usable answer.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'

import { loadAppConfig } from '@/core/config'
import { isConnectivityImpaired, markServerHealthy } from '@/core/connectivity'
import { setErrorToaster } from '@/core/errorToast'
import { setIdentitySource } from '@/core/http'
import { endIdentity } from '@/core/identityChange'
import { clearKeyValues } from '@/testing/clearKeyValues'
import { issueTokens, startFakeIdentityServer } from '@/testing/fakeIdentityServer'

import type { AuthorizationContext } from './authorizationBootstrap'
import { useAuthStore, type AuthStore } from './authStore'
import { clientRouteGuard, trainerRouteGuard } from './guards'
import { setRouteReplacer } from './navigation'
import { readProfileHint, writeProfileHint } from './profileHint'
import { webTokenStorage } from './webTokenStorage'

/**
 * The scope repeats the other fields: after the sign-in `u1` come type, user, tenant and client,
 * with `none` for no client. The tests with foreign contexts break this agreement.
 */
const asTrainer: AuthorizationContext = {
  userType: 'Trainer',
  userId: 't1',
  tenantId: 't1',
  clientId: null,
  authorizationScope: 'authz-v2:u1:Trainer:t1:t1:none',
}
const asClient: AuthorizationContext = {
  userType: 'Client',
  userId: 'c1',
  tenantId: 't1',
  clientId: 'c1',
  authorizationScope: 'authz-v2:u1:Client:c1:t1:c1',
}

/**
 * A null context stands for a signed-in identity that is neither trainer nor client yet, and has
 * no permissions.
 */
const permissionsOf = (context: AuthorizationContext | null): Response =>
  Response.json({
    permissions: context ? [context.userType === 'Trainer' ? 'trainers:read' : 'my:read'] : [],
    authorizationContext: context,
  })

let store: AuthStore
let server: ReturnType<typeof startFakeIdentityServer>
let api: Record<string, () => Response | Promise<Response>>
const toast = vi.fn()

const go = (path: string, query: Record<string, string> = {}) => {
  const fullPath = `${path}${Object.keys(query).length ? `?${new URLSearchParams(query)}` : ''}`
  // The exact match and the slash matter: `/clients` also begins with `/c`, but belongs to the
  // trainer guard.
  const guard = path === '/c' || path.startsWith('/c/') ? clientRouteGuard : trainerRouteGuard
  return guard({ path, fullPath, query })
}

beforeEach(async () => {
  endIdentity() // ends the session of the previous test
  toast.mockClear()
  localStorage.clear()
  await clearKeyValues()
  server = startFakeIdentityServer()
  // Taken before the stub below replaces it, so that requests outside the API still reach the fake
  // identity server.
  const identityFetch = fetch
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    const url = input instanceof Request ? input.url : String(input)
    const path = url.split('/api/v1.0/')[1]
    if (!path) return identityFetch(input, init)
    // Looked up at the time of the call, so a test can swap an answer while a guard is running. A
    // path without an entry gets an empty 204.
    return api[path]?.() ?? new Response(null, { status: 204 })
  })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  await loadAppConfig()
  setErrorToaster(toast)
  setActivePinia(createPinia())
  store = useAuthStore()
  setIdentitySource(() => store)
  webTokenStorage.write(issueTokens('u1'))
  api = { 'auth/permissions': () => permissionsOf(asTrainer) }
})

afterEach(() => {
  store.$dispose()
  vi.unstubAllGlobals()
  // The connectivity state lives outside the store, so failures in one test would otherwise carry
  // over to the next.
  markServerHealthy()
})

test.each<[string, AuthorizationContext, string, unknown]>([
  ['a trainer', asTrainer, '/clients', true],
  ['a trainer', asTrainer, '/c/training', '/'],
  ['a client', asClient, '/c/training', true],
  ['a client', asClient, '/clients', '/c'],
])('%s (%o) on %s', async (_, context, path, answer) => {
  api['auth/permissions'] = () => permissionsOf(context)
  expect(await go(path)).toEqual(answer)
  expect(store.durableAuthorizationScopeId).toBe(context.authorizationScope)
  // The second visit finds a session that is already bound, and must end the same way.
  expect(await go(path)).toEqual(answer)
})

test('a stranger comes back to where they wanted to go', async () => {
  // Removes the tokens that the setup has written, which turns the person into a stranger.
  localStorage.clear()
  const query = { redirect: '/clients?page=2' }
  expect(await go('/clients', { page: '2' })).toEqual({ path: '/welcome', query })
  // The start page is not kept as a redirect, while the `verified` flag is handed on to the
  // welcome page.
  expect(await go('/', { verified: '1' })).toEqual({ path: '/welcome', query: { verified: '1' } })
})

describe('a new identity', () => {
  test('becomes a trainer, with one registration', async () => {
    const register = vi.fn(() => {
      // From here on the permissions name the trainer, as they would after a real registration.
      api['auth/permissions'] = () => permissionsOf(asTrainer)
      return Response.json('t1')
    })
    api = { 'auth/permissions': () => permissionsOf(null), 'trainers/register-self': register }
    expect(await go('/')).toBe(true)
    expect(register).toHaveBeenCalledTimes(1)
  })

  test('that the server knows as a client is let into their area', async () => {
    api = {
      'auth/permissions': () => permissionsOf(null),
      'trainers/register-self': () => {
        // The refusal itself does not say which client this is; only a new look at the permissions
        // does.
        api['auth/permissions'] = () => permissionsOf(asClient)
        return Response.json({ error_code: 'Trainers.IdentityIsClient' }, { status: 409 })
      },
    }
    expect(await go('/')).toBe('/c')
  })

  test('whom their trainer has removed is not let in by what the device remembers', async () => {
    writeProfileHint('u1', { ...asClient, businessUserId: 'c1', trainerId: null })
    const refusal = { error_code: 'Trainers.IdentityIsClient' }
    // Unlike in the test before, the permissions stay empty after the refusal, so only the hint
    // still speaks for a client.
    api = {
      'auth/permissions': () => permissionsOf(null),
      'trainers/register-self': () => Response.json(refusal, { status: 409 }),
    }
    // The client guard merely sends the person to the start page; it is the trainer guard there
    // that tries to register them and learns of the refusal.
    expect(await go('/c/training')).toBe('/')
    expect(await go('/')).toBe('/no-trainer')
    expect(readProfileHint('u1')).toBeNull()
  })
})

// The first scope names the sign-in `u2`, though the tokens belong to `u1`. In the second, tenant
// `t2` contradicts the `t1` inside the scope.
test.each([
  ['a foreign scope', { ...asTrainer, authorizationScope: 'authz-v2:u2:Trainer:t1:t1:none' }],
  ['a foreign workspace', { ...asTrainer, tenantId: 't2' }],
])('%s never binds the session', async (_, context) => {
  api['auth/permissions'] = () => permissionsOf(context)
  expect(await go('/')).toBe(false)
  expect(store.authorizationScopeId).toBeNull()
  expect(console.error).toHaveBeenCalledTimes(1)
})

const hint = { ...asTrainer, businessUserId: 't1', trainerId: 't1' }

// None of these answers says anything about the person's rights. The third even has status 200,
// but its body is not the expected JSON.
test.each<[string, () => Response | Promise<Response>]>([
  ['a lost connection', () => Promise.reject(new TypeError('Failed to fetch'))],
  ['a fault of the service', () => new Response(null, { status: 500 })],
  ['the page of a foreign network', () => new Response('<html>')],
  ['a token that could not be renewed', () => new Response(null, { status: 401 })],
])('%s refuses nobody whom the device knows', async (_, answer) => {
  writeProfileHint('u1', hint)
  api['auth/permissions'] = answer
  // Matters for the 401: the renewal fails for want of a connection, not by a refusal, so the
  // session is not known to have ended.
  server.onRefresh = () => Promise.reject(new TypeError('Failed to fetch'))
  expect(await go('/clients')).toBe(true)
  expect(store).toMatchObject({ authMode: 'offline', isCutOff: true })
  expect(toast).not.toHaveBeenCalled()
})

test('whom neither the service nor the device can place waits for the service', async () => {
  api['auth/permissions'] = () => new Response(null, { status: 500 })
  const query = { redirect: '/c/training' }
  // With no hint to fall back on, the guard cannot choose an area. The wanted path goes along, so
  // that the person can return to it.
  expect(await go('/c/training')).toEqual({ path: '/connection', query })
  api['auth/permissions'] = () => permissionsOf(asClient)
  expect(await go('/c/training')).toBe(true)
})

test('who is refused is told, and the device opens no more either', async () => {
  writeProfileHint('u1', hint)
  // A 403 is a real answer, unlike the failures above, so the hint must neither open the area now
  // nor remain for later.
  api['auth/permissions'] = () => new Response(null, { status: 403 })
  expect(await go('/c')).toBe(false)
  expect(toast).toHaveBeenCalledTimes(1)
  expect(readProfileHint('u1')).toBeNull()
})

test('a slow service holds nobody up whom the device knows, and is not called away', async () => {
  writeProfileHint('u1', hint)
  // Lets the test hold the service's answer back until both guards have decided.
  let confirm = (): void => {}
  const ask = vi.fn(
    () => new Promise<Response>((resolve) => (confirm = () => resolve(permissionsOf(asTrainer)))),
  )
  api['auth/permissions'] = ask
  const startedAt = performance.now()
  expect(await go('/c')).toBe('/')
  expect(await go('/')).toBe(true)
  expect(performance.now() - startedAt).toBeLessThan(4000)
  const durableAuthorizationScopeId = asTrainer.authorizationScope
  // The scope can only come from the hint here, as the service has not answered yet.
  expect(store).toMatchObject({ authMode: 'online', isCutOff: false, durableAuthorizationScopeId })
  // A slow answer alone must not count as a lost connection.
  expect(isConnectivityImpaired()).toBe(false)
  confirm()
  await expect.poll(() => store.isAuthorizationScopeVerifiedOnline).toBe(true)
  // The question asked at the start is also the one that verifies the scope in the end; a second
  // call would mean that it had been given up and repeated.
  expect(ask).toHaveBeenCalledTimes(1)
})

test('a session that goes offline under the question opens all the same', async () => {
  writeProfileHint('u1', hint)
  await store.init()
  api['auth/permissions'] = async () => {
    // The mode changes while the question is open, so a valid answer meets a session that is no
    // longer online.
    await store.resumeOfflineSession()
    return permissionsOf(asTrainer)
  }
  expect(await go('/')).toBe(true)
  expect(store.authMode).toBe('offline')
})

test('a sign-out during the check ends it without a word', async () => {
  await store.init()
  setRouteReplacer(() => Promise.resolve())
  server.isDown = true // else the sign-out would navigate away from the test
  let leaving: Promise<void> | undefined
  api['auth/permissions'] = () => {
    // Not awaited here, so that the permissions arrive while the sign-out is under way. The test
    // waits for it at the end, or it could run on into later tests.
    leaving = store.logout()
    return permissionsOf(asTrainer)
  }
  expect(await go('/')).toBe(false)
  expect(toast).not.toHaveBeenCalled()
  await leaving
})
