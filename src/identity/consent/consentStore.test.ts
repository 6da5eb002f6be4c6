/*
 * Checks the consent store with a fetch that rejects every request, so neither a policy nor a
 * record ever comes from the service.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'

import { loadAppConfig } from '@/core/config'
import { resetIdentityBoundStores } from '@/core/identityChange'

import { useConsentStore } from './consentStore'

beforeEach(() => {
  setActivePinia(createPinia())
  vi.stubGlobal('fetch', vi.fn<typeof fetch>().mockRejectedValue(new TypeError('Failed to fetch')))
  return () => vi.unstubAllGlobals()
})

test('a status that could not be read counts as missing, until the consent is given', async () => {
  await loadAppConfig()
  const store = useConsentStore()
  expect(store.needsGeneralConsent).toBe(false)
  await store.fetchStatus()
  expect(store.needsGeneralConsent).toBe(true)

  // No policy could be read, so the granted version falls back to '1.0'.
  store.updateAfterGrant('general_pd')
  expect(store.trainerConsents).toMatchObject([
    { consentType: 'general_pd', isGranted: true, grantedPolicyVersion: '1.0' },
  ])
  expect(store.needsGeneralConsent).toBe(false)
  expect(store.needsHealthConsent).toBe(true)
})

test('an answer for the person before is dropped', async () => {
  await loadAppConfig()
  const store = useConsentStore()
  // fetchStatus notes the generation before its first await, so the reset below falls between the
  // question and its answer.
  const loading = store.fetchStatus()
  resetIdentityBoundStores()
  await loading
  expect(store).toMatchObject({ loaded: false, policy: null, trainerConsents: [] })
})
