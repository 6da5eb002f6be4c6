/*
 * Signs a trainer in for tests through the application's auth store. API requests go to the test's
 * `answer`, and all others fall through to the `fetch` that was in force before. `signInAsTrainer`
 * clears what an earlier test stored, writes new tokens and lets `openSession` restore the session
 * from them. A test can call `openSession` again to play a reload.
 */
import { createPinia, setActivePinia, type Pinia } from 'pinia'
import { vi } from 'vitest'

import { loadAppConfig } from '@/core/config'
import { markServerHealthy } from '@/core/connectivity'
import { setIdentitySource } from '@/core/http'
import { endIdentity } from '@/core/identityChange'
import { useAuthStore, type AuthStore, type IdentityProfile } from '@/identity/authStore'
import { webTokenStorage } from '@/identity/webTokenStorage'

import { clearKeyValues } from './clearKeyValues'
import { issueTokens, startFakeIdentityServer } from './fakeIdentityServer'

export type Answer = (
  path: string,
  body: unknown,
  headers: Headers,
) => Response | Promise<Response> | undefined

export const trainerProfile: IdentityProfile = {
  userType: 'Trainer',
  businessUserId: 'trainer',
  trainerId: 'trainer',
  clientId: null,
  tenantId: 'trainer',
  permissions: [],
}

/** Signs a trainer in. The API answers 204 unless `answer` returns something else. */
export async function signInAsTrainer(answer: Answer): Promise<{ auth: AuthStore; pinia: Pinia }> {
  endIdentity() // ends the session of the previous test
  localStorage.clear()
  await clearKeyValues()
  startFakeIdentityServer()
  // Taken after the identity server has started and before the stub below, so that requests
  // outside the API reach that server.
  const identityFetch = fetch
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    const request = input instanceof Request ? input : new Request(input, init)
    const [, path] = request.url.split('/api/v1.0/')
    // Decided before the body is read: a Request can be read only once, and the identity server
    // needs it whole.
    if (!path) return identityFetch(input, init)
    const text = await request.text()
    const answered = await answer(path, text && JSON.parse(text), request.headers)
    return answered ?? new Response(null, { status: 204 })
  })
  await loadAppConfig()
  markServerHealthy()
  // Has to come before `openSession`, which restores what it finds in the storage.
  webTokenStorage.write(issueTokens('marina'))
  return openSession()
}

/** Restores the stored session, as a reloaded page does. */
export async function openSession(): Promise<{ auth: AuthStore; pinia: Pinia }> {
  const pinia = createPinia()
  setActivePinia(pinia)
  const auth = useAuthStore()
  // Set before `init`, so that requests sent while the session is being restored already have
  // their identity.
  setIdentitySource(() => auth)
  await auth.init()
  auth.applyAuthoritativeIdentityProfile('marina', trainerProfile)
  return { auth, pinia }
}
