/*
 * Tests the requests below the API's methods: `fetch` is replaced, so addresses, methods and
 * bodies are checked after the HTTP layer has built them. Responses are empty with status 204
 * unless a test sets another.
 */
import { beforeEach, expect, test, vi } from 'vitest'

import { loadAppConfig } from '@/core/config'
import { setIdentitySource } from '@/core/http'

import { programsApi } from './api'
import { templatesApi } from './templatesApi'

const sent = vi.fn<(request: Request) => Response>()

beforeEach(async () => {
  sent.mockImplementation(() => new Response(null, { status: 204 }))
  vi.spyOn(window, 'fetch').mockImplementation((input) => {
    return Promise.resolve(sent(new Request(input)))
  })
  setIdentitySource(() => ({
    authorizationScopeId: 'scope',
    accessToken: 'token',
    authMode: 'online',
    isAuthorizationScopeVerifiedOnline: true,
    whenReady: () => Promise.resolve(),
    whenConfirmed: () => Promise.resolve(),
    refreshToken: () => Promise.resolve(true),
    handleAuthorizationScopeMismatch: () => undefined,
  }))
  await loadAppConfig()
})

// Empty strings and null are left out of the address, but `false` is a real filter and stays.
test.each([
  [
    'an archive without filters',
    () => programsApi.getArchive({ clientId: '', from: '', to: null, page: 1, pageSize: 12 }),
    'GET programs/archive?page=1&pageSize=12',
  ],
  [
    'an archive of clients alone',
    () => programsApi.getArchive({ isPersonal: false }),
    'GET programs/archive?isPersonal=false',
  ],
  [
    'templates without filters',
    () => templatesApi.getTemplates({ searchTerm: '', splitId: null }),
    'GET templates',
  ],
  [
    'active programs',
    () => programsApi.getByStatus('active'),
    'GET programs/list?status=active&page=1&pageSize=20',
  ],
])('%s', async (_, call, expected) => {
  expect(await call()).toBeUndefined()
  // The last request is the one under test, even if the setup has sent others.
  const request = sent.mock.lastCall?.[0]
  const address = request?.url.replace(/^.*\/api\/v1.0\//, '')
  const body = await request?.text()
  // `trim` removes the space that an empty body leaves; a body sent by mistake would show up in
  // the comparison.
  expect(`${request?.method} ${address} ${body}`.trim()).toBe(expected)
})

// Removing is content with a 404, since the result is the same. Activating needs the program, so
// there the 404 must reach the caller.
test('a day or exercise that another device has removed already counts as removed', async () => {
  sent.mockImplementation(() => new Response(null, { status: 404 }))
  await programsApi.removeTrainingDay('program', 'day')
  await programsApi.removeExercise('program', 'day', 'entry')
  await expect(programsApi.activate('program')).rejects.toMatchObject({ status: 404 })
})
