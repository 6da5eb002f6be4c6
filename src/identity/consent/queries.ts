import { useMutation, useQuery, useQueryClient } from '@tanstack/vue-query'
import type { MaybeRefOrGetter } from 'vue'

import { useToday } from '@/core/dates'
import { apiClient, readJson } from '@/core/http'
import { queryKeys } from '@/core/queryKeys'
import type { ConsentRecord } from '@/domain/consent'

import {
  getClientConsents,
  getConsentPolicy,
  getTrainerConsents,
  revokeTrainerConsents,
} from './api'

const TRAINER_CONSENTS = ['trainer-consents']
const CLIENT_CONSENTS = ['client-consents']
const MINUTE = 60_000

export const useConsentPolicy = () =>
  useQuery({ queryKey: ['consent-policy'], queryFn: getConsentPolicy, staleTime: 60 * MINUTE })

export const useTrainerConsents = (enabled: MaybeRefOrGetter<boolean> = true) =>
  useQuery({ queryKey: TRAINER_CONSENTS, queryFn: getTrainerConsents, enabled })

export function useRevokeTrainerConsent() {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: revokeTrainerConsents,
    onSuccess: () => queryClient.invalidateQueries({ queryKey: TRAINER_CONSENTS }),
  })
}

export const useClientConsents = (enabled: MaybeRefOrGetter<boolean> = true) =>
  useQuery({ queryKey: CLIENT_CONSENTS, queryFn: getClientConsents, enabled })

/** For screens that list consents while a dialog asks for them. */
export function useRefreshConsents(): () => void {
  const queryClient = useQueryClient()
  return () => {
    for (const queryKey of [TRAINER_CONSENTS, CLIENT_CONSENTS]) {
      void queryClient.invalidateQueries({ queryKey })
    }
  }
}

/** Clients give both consents at once: after a half-failed attempt the second is still due. */
export const needsClientConsent = (consents: ConsentRecord[]): boolean =>
  !consents.some(({ consentType, isGranted }) => consentType === 'general_pd' && isGranted) ||
  consents.some(({ consentType, isGranted }) => consentType === 'health_data' && !isGranted)

/** The client's dashboard names the trainer; under its key the answer serves both. */
export function useTrainerName(enabled: MaybeRefOrGetter<boolean>) {
  const { queryScope } = useToday()
  return useQuery({
    queryKey: () => queryKeys.my.dashboard(queryScope.value),
    queryFn: ({ signal }) =>
      readJson<{ trainerName: string }>(apiClient.get('my/dashboard', { signal })),
    enabled,
    select: ({ trainerName }) => trainerName,
    staleTime: 2 * MINUTE,
  })
}
