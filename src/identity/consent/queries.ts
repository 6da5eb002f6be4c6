/*
 * Reads, grants and withdraws consents through the Vue Query cache, with separate lists for
 * trainer and client. The queries poll while a consent is missing. A grant reads the policy, sends
 * its parts in order, writes the result into the cache and then signals it to the other tabs; a
 * withdrawal sends the same kind of signal, but names the list as stale instead of writing it.
 * followConsents receives these signals, updates a list this tab already holds and reports
 * withdrawn types to its caller.
 */
import { useQuery, useQueryClient, type QueryClient, type QueryKey } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import { getRetryDelay } from '@/core/connectivity'
import { useToday } from '@/core/dates'
import { apiClient, readJson } from '@/core/http'
import { sendSurely } from '@/core/lostAnswers'
import { useWrite } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import { readForPress } from '@/core/readForPress'
import { TabsSignal } from '@/core/tabsSignal'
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

/**
 * A record with isGranted false counts as not given, the same as no record.
 */
const findGiven = (consents: ConsentRecord[], type: ConsentType): ConsentRecord | undefined =>
  consents.find(({ consentType, isGranted }) => consentType === type && isGranted)

const isGiven = (consents: ConsentRecord[], type: ConsentType): boolean =>
  findGiven(consents, type) !== undefined

export const needsTrainerConsent = (consents: ConsentRecord[]): boolean =>
  !isGiven(consents, 'general_pd')

/** The trainer is asked for this consent only after giving the general one. */
export const needsTrainerHealthConsent = (consents: ConsentRecord[]): boolean =>
  !needsTrainerConsent(consents) && !isGiven(consents, 'health_data')

/**
 * Clients give both consents together. After a partly failed attempt, the missing one is asked for again.
 */
export const needsClientConsent = (consents: ConsentRecord[]): boolean =>
  !isGiven(consents, 'general_pd') ||
  consents.some(({ consentType, isGranted }) => consentType === 'health_data' && !isGranted)

/** Polls while a consent is missing: it may be given in another tab or on another device. */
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
    // Once nothing is missing, the data stays fresh for a minute. Otherwise it is stale at once,
    // so that a newly mounted screen asks again.
    staleTime: ({ state: { data } }) => (data && !isMissing(data) ? MINUTE : 0),
    // An error comes first, even if older data is still there: the pause then depends on the
    // number of errors so far. Without an error, a missing consent is looked for every 15 seconds
    // (60,000 / 4), and polling stops when none is missing.
    refetchInterval({ state: { data, error, errorUpdateCount } }) {
      if (error) return getRetryDelay(errorUpdateCount)
      return data && isMissing(data) ? MINUTE / 4 : false
    },
  })

/**
 * `isMissing` decides only how often the list is read again, not what it contains.
 */
export const useTrainerConsents = (
  enabled: MaybeRefOrGetter<boolean> = true,
  isMissing = needsTrainerConsent,
) => useConsents(TRAINER_CONSENTS, getTrainerConsents, isMissing, enabled)

export const useClientConsents = (enabled: MaybeRefOrGetter<boolean> = true) =>
  useConsents(CLIENT_CONSENTS, getClientConsents, needsClientConsent, enabled)

/**
 * One tab's message to the others: the list concerned, and the new records, which replace those of
 * the same type.
 */
interface ConsentChange {
  queryKey: QueryKey
  changed: ConsentRecord[]
}

const changeInTabs = new TabsSignal<ConsentChange>('palvano-consents')

const isOfType = (a: ConsentRecord, b: ConsentRecord): boolean => a.consentType === b.consentType

/**
 * Writes consents into the cache: right after a change, the service may still return the old state.
 */
async function takeOver(
  queryClient: QueryClient,
  { queryKey, changed }: ConsentChange,
): Promise<void> {
  // A read still under way could otherwise finish later and put the old state back.
  await queryClient.cancelQueries({ queryKey })
  // With general and health known and a changed health record, the result is general, then the new
  // health record. A type that is not in the list yet goes to the end.
  queryClient.setQueryData<ConsentRecord[]>(queryKey, (consents = []) => [
    // Keeps the order, so that no row moves under the finger that pressed it.
    ...consents.map((known) => changed.find((consent) => isOfType(known, consent)) ?? known),
    ...changed.filter((consent) => !consents.some((known) => isOfType(known, consent))),
  ])
}

/** Takes over consents that are given or withdrawn in other tabs. */
export function followConsents(
  queryClient: QueryClient,
  onWithdrawn: (type: ConsentType) => void,
): void {
  changeInTabs.listen((change, isFromHere) => {
    // The sending tab looks after its own cache.
    if (isFromHere) return
    // Only a list that was already read is updated. In an empty cache, the changed records alone
    // would pass for the whole list.
    if (queryClient.getQueryData(change.queryKey)) void takeOver(queryClient, change)
    // Withdrawals are reported even if this tab holds no list.
    for (const { consentType, isGranted } of change.changed) {
      if (!isGranted) onWithdrawn(consentType)
    }
  })
}

/**
 * Both calls must concern the same person's consents, because `read` is used to find out whether a
 * `grant` has arrived.
 */
interface ConsentCalls {
  read: () => Promise<ConsentRecord[]>
  grant: (grant: ConsentGrant) => Promise<void>
}

const OF_TRAINER: ConsentCalls = { read: getTrainerConsents, grant: grantTrainerConsents }
const OF_CLIENT: ConsentCalls = { read: getClientConsents, grant: grantClientConsents }

/** Reads the policy first, so that the consent is for the current wording. */
function useGrant<Choice = void>(
  queryKey: QueryKey,
  pickGrants: (policy: ConsentPolicy, choice: Choice) => ConsentGrant[],
  { read, grant: send }: ConsentCalls,
  failure = NOT_SAVED,
) {
  const queryClient = useQueryClient()
  async function count(grants: ConsentGrant[]): Promise<void> {
    // All grants of one press share this time, taken from the device's clock.
    const grantedAt = new Date().toISOString()
    const changed = grants.map(({ consentType, policyVersion: version }) => ({
      consentType,
      isGranted: true,
      grantedPolicyVersion: version,
      currentPolicyVersion: version,
      requiresReconsent: false,
      grantedAt,
    }))
    await takeOver(queryClient, { queryKey, changed })
    changeInTabs.send({ queryKey, changed })
  }
  return useWrite({
    write: async (choice: Choice) => {
      const policy = await readForPress(queryClient, CONSENT_POLICY)
      const grants = pickGrants(policy, choice)
      // If sending throws, the loop ends before `count`, and then neither the cache nor the other
      // tabs hear of this attempt.
      for (const grant of grants) {
        // The version is compared too, or an earlier consent would pass for this one: with a
        // record for 1.0 and a grant for 2.0, the grant has not arrived.
        const isCounted = async (): Promise<boolean> =>
          findGiven(await read(), grant.consentType)?.grantedPolicyVersion === grant.policyVersion
        // eslint-disable-next-line no-await-in-loop -- the service takes the general consent first
        await sendSurely(() => send(grant), isCounted)
      }
      await count(grants)
    },
    ifLost: 'looksItself',
    failure,
  })
}

/**
 * A single grant for the chosen type; health_data takes the health entry of the policy, anything
 * else the general one.
 */
export const useGrantTrainerConsent = (failure?: string) =>
  useGrant(
    TRAINER_CONSENTS,
    ({ trainerGeneral, trainerHealthData }, type: ConsentType) => [
      toGrant(type, type === 'health_data' ? trainerHealthData : trainerGeneral),
    ],
    OF_TRAINER,
    failure,
  )

/**
 * The order of this array is the order of sending, so the general consent has to stay first.
 */
export const useGrantClientConsents = () =>
  useGrant(
    CLIENT_CONSENTS,
    ({ clientGeneral, clientHealthData }) => [
      toGrant('general_pd', clientGeneral),
      toGrant('health_data', clientHealthData),
    ],
    OF_CLIENT,
  )

/** `onRevoked` runs before any screen shows the change. */
export function useRevokeTrainerConsent(onRevoked: (type: ConsentType) => Promise<void>) {
  const queryClient = useQueryClient()
  return useWrite({
    write: revokeTrainerConsents,
    // A type that is absent from the list counts as withdrawn, too.
    wasDone: async (type) => !isGiven(await getTrainerConsents(), type),
    async whenDone(type) {
      // Awaited before the signal: if the handler throws, the other tabs are not told.
      await onRevoked(type)
      const consents = queryClient.getQueryData<ConsentRecord[]>(TRAINER_CONSENTS) ?? []
      // Works on copies, so the records in the cache stay as they are until the list is read
      // again.
      const changed = consents
        .filter(({ consentType }) => consentType === type)
        .map((consent) => ({ ...consent, isGranted: false, grantedAt: null }))
      changeInTabs.send({ queryKey: TRAINER_CONSENTS, changed })
    },
    listStale: () => [TRAINER_CONSENTS],
    failure: 'Не удалось отозвать согласие',
  })
}

/** Uses the dashboard's query key, so that its answer is requested only once. */
export function useTrainerName(enabled: MaybeRefOrGetter<boolean>) {
  const { queryScope } = useToday()
  return useQuery({
    queryKey: () => queryKeys.my.dashboard(queryScope.value),
    queryFn: ({ signal }) =>
      readJson<{ trainerName: string }>(apiClient.get('my/dashboard', { signal })),
    enabled,
    // The cache keeps the whole answer for the dashboard, which shares the key; only this query's
    // result is narrowed to the name.
    select: ({ trainerName }) => trainerName,
    staleTime: 2 * MINUTE,
  })
}
