import { useQuery } from '@tanstack/vue-query'

import { getConsentPolicy } from './api'

const HOUR = 3_600_000

/** The current policy is the same for everybody, and needs no sign-in. */
export const CONSENT_POLICY = {
  queryKey: ['consent-policy'],
  queryFn: getConsentPolicy,
  networkMode: 'always',
} as const

export const useConsentPolicy = () => useQuery({ ...CONSENT_POLICY, staleTime: HOUR })
