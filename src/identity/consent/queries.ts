import { useQuery, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { getRetryDelay } from '@/core/connectivity'
import { useToday } from '@/core/dates'
import { apiClient, readJson } from '@/core/http'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { ConsentGrant, ConsentPolicy, ConsentRecord, ConsentType } from '@/domain/consent'

import {
  getClientConsents,
  getTrainerConsents,
  grantClientConsents,
  grantTrainerConsents,
  revokeTrainerConsents,
  toGrant,
} from './api'
import { CONSENT_POLICY } from './policy'

const TRAINER_CONSENTS = ['trainer-consents']
const CLIENT_CONSENTS = ['client-consents']
const MINUTE = 60_000
const NOT_SAVED = 'Не удалось сохранить согласие. Попробуйте ещё раз.'

const isGiven = (consents: ConsentRecord[], type: ConsentType): boolean =>
  consents.some(({ consentType, isGranted }) => consentType === type && isGranted)

export const needsTrainerConsent = (consents: ConsentRecord[]): boolean =>
  !isGiven(consents, 'general_pd')

/** The second question, once the first has been answered. */
export const needsTrainerHealthConsent = (consents: ConsentRecord[]): boolean =>
  !needsTrainerConsent(consents) && !isGiven(consents, 'health_data')

/** Clients give both consents at once: after a half-failed attempt the second is still due. */
export const needsClientConsent = (consents: ConsentRecord[]): boolean =>
  !isGiven(consents, 'general_pd') ||
  consents.some(({ consentType, isGranted }) => consentType === 'health_data' && !isGranted)

/** People may consent in another tab or on another device, so a missing consent is looked for. */
const useConsents = (
  queryKey: QueryKey,
  queryFn: () => Promise<ConsentRecord[]>,
  isMissing: (consents: ConsentRecord[]) => boolean,
  enabled: MaybeRefOrGetter<boolean>,
) =>
  useQuery({
    queryKey,
    queryFn,
    enabled: () => toValue(enabled),
    staleTime: ({ state: { data } }) => (data && !isMissing(data) ? MINUTE : 0),
    refetchInterval({ state: { data, error, errorUpdateCount } }) {
      if (error) return getRetryDelay(errorUpdateCount)
      return data && isMissing(data) ? MINUTE / 4 : false
    },
  })

export const useTrainerConsents = (
  enabled: MaybeRefOrGetter<boolean> = true,
  isMissing = needsTrainerConsent,
) => useConsents(TRAINER_CONSENTS, getTrainerConsents, isMissing, enabled)

export const useClientConsents = (enabled: MaybeRefOrGetter<boolean> = true) =>
  useConsents(CLIENT_CONSENTS, getClientConsents, needsClientConsent, enabled)

/** Grants what is picked from the policy of now, to the wording that people can read now. */
function useGrant(
  queryKey: QueryKey,
  pickGrants: (policy: ConsentPolicy) => ConsentGrant[],
  save: (grant: ConsentGrant) => Promise<void>,
  failure = NOT_SAVED,
) {
  const queryClient = useQueryClient()
  /** The service may still give the answer of before, so it is not asked. */
  async function count(grants: ConsentGrant[]): Promise<void> {
    await queryClient.cancelQueries({ queryKey })
    const grantedAt = new Date().toISOString()
    const given = grants.map(({ consentType, policyVersion: version }) => ({
      consentType,
      isGranted: true,
      grantedPolicyVersion: version,
      currentPolicyVersion: version,
      requiresReconsent: false,
      grantedAt,
    }))
    queryClient.setQueryData<ConsentRecord[]>(queryKey, (consents = []) => [
      ...consents.filter(({ consentType }) => !isGiven(given, consentType)),
      ...given,
    ])
  }
  return useWrite(
    async () => {
      // As a query, it ends with the person who was asked.
      const policy = await queryClient.fetchQuery({ ...CONSENT_POLICY, staleTime: 0 })
      const grants = pickGrants(policy)
      // eslint-disable-next-line no-await-in-loop -- the second counts only with the first
      for (const grant of grants) await save(grant)
      await count(grants)
    },
    () => [],
    failure,
  )
}

const TRAINER_ENTRIES = {
  general_pd: 'trainerGeneral',
  health_data: 'trainerHealthData',
} as const satisfies Record<ConsentType, keyof ConsentPolicy>

export const useGrantTrainerConsent = (type: ConsentType = 'general_pd', failure?: string) =>
  useGrant(
    TRAINER_CONSENTS,
    (policy) => [toGrant(type, policy[TRAINER_ENTRIES[type]])],
    grantTrainerConsents,
    failure,
  )

export const useGrantClientConsents = () =>
  useGrant(
    CLIENT_CONSENTS,
    ({ clientGeneral, clientHealthData }) => [
      toGrant('general_pd', clientGeneral),
      toGrant('health_data', clientHealthData),
    ],
    grantClientConsents,
  )

export const useRevokeTrainerConsent = () =>
  useWrite(revokeTrainerConsents, () => [TRAINER_CONSENTS])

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
