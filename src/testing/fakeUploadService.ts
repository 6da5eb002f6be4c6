import { createPinia, setActivePinia } from 'pinia'
import { vi } from 'vitest'

import { loadAppConfig } from '@/core/config'
import { setIdentitySource } from '@/core/http'
import type { UploadGrant } from '@/core/uploads'
import { useAuthStore } from '@/identity/authStore'
import { webTokenStorage } from '@/identity/webTokenStorage'

import { issueTokens, startFakeIdentityServer } from './fakeIdentityServer'

export interface GrantRequest {
  fileName: string
  contentType: string
  category: string
  targetClientId?: string
}

/** A signed-in trainer, and a service that gives out permissions to upload. */
export async function startFakeUploadService() {
  localStorage.clear()
  startFakeIdentityServer()
  const identityFetch = fetch
  const service = {
    requests: [] as GrantRequest[],
    grant: ({ contentType }: GrantRequest): Response | Promise<Response> => {
      const key = `files/${service.requests.length}`
      const fields = { key, 'content-type': contentType, policy: 'p', signature: 's' }
      const grant: UploadGrant = { uploadUrl: 'https://storage.test/', method: 'POST', fields, key }
      return Response.json(grant)
    },
  }
  vi.stubGlobal('fetch', async (input: RequestInfo | URL, init?: RequestInit) => {
    if (!(input instanceof Request) || !input.url.endsWith('/upload-grant')) {
      return identityFetch(input, init)
    }
    const request: GrantRequest = await input.json()
    service.requests.push(request)
    return service.grant(request)
  })
  await loadAppConfig()
  setActivePinia(createPinia())
  const auth = useAuthStore()
  setIdentitySource(() => auth)
  webTokenStorage.write(issueTokens('u1'))
  await auth.init()
  await auth.applyAuthoritativeIdentityProfile('u1', {
    userType: 'Trainer',
    businessUserId: 't1',
    trainerId: 't1',
    clientId: null,
    tenantId: 't1',
    permissions: ['trainers:read'],
  })
  return { service, auth }
}
