import { useQuery, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { getRetryDelay } from '@/core/connectivity'
import { useToday } from '@/core/dates'
import { apiClient, readJson } from '@/core/http'
import { sendSurely } from '@/core/lostAnswers'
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

const findGiven = (consents: ConsentRecord[], type: ConsentType): ConsentRecord | undefined =>
  consents.find(({ consentType, isGranted }) => consentType === type && isGranted)

const isGiven = (consents: ConsentRecord[], type: ConsentType): boolean =>
  findGiven(consents, type) !== undefined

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

interface ConsentCalls {
  read: () => Promise<ConsentRecord[]>
  grant: (grant: ConsentGrant) => Promise<void>
}

const OF_TRAINER: ConsentCalls = { read: getTrainerConsents, grant: grantTrainerConsents }
const OF_CLIENT: ConsentCalls = { read: getClientConsents, grant: grantClientConsents }

/** Grants what is picked from the policy of now, to the wording that people can read now. */
function useGrant<Choice = void>(
  queryKey: QueryKey,
  pickGrants: (policy: ConsentPolicy, choice: Choice) => ConsentGrant[],
  { read, grant: send }: ConsentCalls,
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
      // Each stays in its place, under the finger that gave it.
      ...consents.map((consent) => findGiven(given, consent.consentType) ?? consent),
      ...given.filter((consent) => !consents.some((known) => isOfType(known, consent))),
    ])
  }
  return useWrite(
    async (choice: Choice) => {
      // As a query, it ends with the person who was asked.
      const policy = await queryClient.fetchQuery({ ...CONSENT_POLICY, staleTime: 0 })
      const grants = pickGrants(policy, choice)
      for (const grant of grants) {
        const isCounted = (consents: ConsentRecord[]): boolean =>
          findGiven(consents, grant.consentType)?.grantedPolicyVersion === grant.policyVersion
        // eslint-disable-next-line no-await-in-loop -- the second counts only with the first
        await sendSurely(() => send(grant), read, isCounted)
      }
      await count(grants)
    },
    () => [],
    failure,
  )
}

const isOfType = (a: ConsentRecord, b: ConsentRecord): boolean => a.consentType === b.consentType

/** Takes the type of the consent. */
export const useGrantTrainerConsent = (failure?: string) =>
  useGrant(
    TRAINER_CONSENTS,
    ({ trainerGeneral, trainerHealthData }, type: ConsentType) => [
      toGrant(type, type === 'health_data' ? trainerHealthData : trainerGeneral),
    ],
    OF_TRAINER,
    failure,
  )

export const useGrantClientConsents = () =>
  useGrant(
    CLIENT_CONSENTS,
    ({ clientGeneral, clientHealthData }) => [
      toGrant('general_pd', clientGeneral),
      toGrant('health_data', clientHealthData),
    ],
    OF_CLIENT,
  )

/** Takes the type of the consent, and tells `onRevoked` before any screen shows it. */
export const useRevokeTrainerConsent = (onRevoked: (type: ConsentType) => Promise<void>) =>
  useWrite(
    async (type: ConsentType) => {
      const isRevoked = (consents: ConsentRecord[]): boolean => !isGiven(consents, type)
      await sendSurely(() => revokeTrainerConsents(type), getTrainerConsents, isRevoked)
      await onRevoked(type)
    },
    () => [TRAINER_CONSENTS],
    'Не удалось отозвать согласие',
  )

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
