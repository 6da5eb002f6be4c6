/*
 * Holds the consent policy and the trainer's consent records for the current person. fetchStatus
 * reads the policy, then the records; the two flags for missing consents are computed from those
 * records, and updateAfterGrant enters a grant locally without asking the service. A change of
 * identity empties the store and raises a counter, by which reads still under way notice that
 * their answer has become outdated.
 */
import { defineStore } from 'pinia'
import { computed, ref } from 'vue'

import { registerIdentityBoundStore } from '@/core/identityChange'
import type { ConsentPolicy, ConsentRecord, ConsentType } from '@/domain/consent'

import { getConsentPolicy, getTrainerConsents } from './api'

/** What a trainer has agreed to; a status that could not be read counts as "nothing". */
export const useConsentStore = defineStore('consent', () => {
  const policy = ref<ConsentPolicy | null>(null)
  const trainerConsents = ref<ConsentRecord[]>([])
  const loaded = ref(false)
  let generation = 0

  // Until a status is loaded nothing counts as missing, so both flags start as false.
  const isMissing = (type: ConsentType): boolean =>
    loaded.value &&
    !trainerConsents.value.some((consent) => consent.consentType === type && consent.isGranted)

  async function fetchPolicy(): Promise<ConsentPolicy> {
    if (policy.value) return policy.value
    const started = generation
    const fetched = await getConsentPolicy()
    // After a reset the caller still gets the policy, but the store does not keep it.
    if (started === generation) policy.value = fetched
    return fetched
  }

  async function fetchStatus(): Promise<void> {
    const started = generation
    // Stays empty if either read fails; a failed policy read also skips the records.
    let consents: ConsentRecord[] = []
    try {
      await fetchPolicy()
      consents = await getTrainerConsents()
    } catch {
      // Asking once too often is right; working without a consent is not.
    }
    // Without this check, the previous person's records would land in the emptied store.
    if (started !== generation) return
    trainerConsents.value = consents
    loaded.value = true
  }

  function updateAfterGrant(consentType: ConsentType): void {
    const entry = consentType === 'health_data' ? 'trainerHealthData' : 'trainerGeneral'
    const version = policy.value?.[entry].version ?? '1.0'
    const previous = trainerConsents.value.find((consent) => consent.consentType === consentType)
    const granted: ConsentRecord = {
      consentType,
      isGranted: true,
      grantedPolicyVersion: version,
      currentPolicyVersion: previous?.currentPolicyVersion ?? version,
      requiresReconsent: false,
      grantedAt: new Date().toISOString(),
    }
    const others = trainerConsents.value.filter((consent) => consent !== previous)
    trainerConsents.value = [...others, granted]
  }

  registerIdentityBoundStore('consent', () => {
    generation += 1
    policy.value = null
    trainerConsents.value = []
    loaded.value = false
  })

  return {
    policy,
    trainerConsents,
    loaded,
    needsGeneralConsent: computed(() => isMissing('general_pd')),
    needsHealthConsent: computed(() => isMissing('health_data')),
    fetchPolicy,
    fetchStatus,
    updateAfterGrant,
  }
})
