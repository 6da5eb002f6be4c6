import { QueryClient } from '@tanstack/vue-query'
import { afterEach, expect, test, vi } from 'vitest'
import { createMemoryHistory, createRouter } from 'vue-router'

import { trainerRouteGuard } from '@/identity/guards'
import { signInAsTrainer } from '@/testing/fakeSession'

import { installGuardReverification } from './guardReverification'

afterEach(() => void vi.unstubAllGlobals())

test('a session that came back online before anybody watched it is confirmed all the same', async () => {
  const { auth } = await signInAsTrainer((path) =>
    path === 'auth/permissions'
      ? Response.json({
          permissions: ['trainers:read'],
          authorizationContext: {
            userType: 'Trainer',
            userId: 'trainer',
            tenantId: 'trainer',
            clientId: null,
            authorizationScope: 'authz-v2:marina:Trainer:trainer:trainer:none',
          },
        })
      : undefined,
  )
  const page = { render: () => null }
  const router = createRouter({
    history: createMemoryHistory(),
    routes: [{ path: '/', component: page, beforeEnter: trainerRouteGuard }],
  })
  await router.push('/')
  auth.setTrainerId('trainer') // leaves the session online and unconfirmed
  installGuardReverification(router, new QueryClient())
  await expect.poll(() => auth.isAuthorizationScopeVerifiedOnline).toBe(true)
  auth.$dispose()
})
