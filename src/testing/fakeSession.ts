import { createPinia, setActivePinia, type Pinia } from 'pinia'
import { vi } from 'vitest'

import { loadAppConfig } from '@/core/config'
import { markServerHealthy } from '@/core/connectivity'
import { setIdentitySource } from '@/core/http'
import { useAuthStore, type AuthStore } from '@/identity/authStore'
import { webTokenStorage } from '@/identity/webTokenStorage'

import { issueTokens, startFakeIdentityServer } from './fakeIdentityServer'

type Answer = (path: string, body: unknown) => Response | undefined

/** For tests: a trainer is signed in, and the API answers 204 where `answer` gives nothing. */
export async function signInAsTrainer(answer: Answer): Promise<{ auth: AuthStore; pinia: Pinia }> {
  localStorage.clear()
  startFakeIdentityServer()
  const identityFetch = fetch
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    const request = input instanceof Request ? input : new Request(input, init)
    const [, path] = request.url.split('/api/v1.0/')
    if (!path) return identityFetch(input, init)
    const text = await request.text()
    return answer(path, text && JSON.parse(text)) ?? new Response(null, { status: 204 })
  })
  await loadAppConfig()
  markServerHealthy()
  const pinia = createPinia()
  setActivePinia(pinia)
  const auth = useAuthStore()
  setIdentitySource(() => auth)
  webTokenStorage.write(issueTokens('marina'))
  await auth.init()
  await auth.applyAuthoritativeIdentityProfile('marina', {
    userType: 'Trainer',
    businessUserId: 'trainer',
    trainerId: 'trainer',
    clientId: null,
    tenantId: 'trainer',
    permissions: [],
  })
  return { auth, pinia }
}
