/*
 * Wraps the requests of `adherenceApi` as cached queries. The optional scope is only a part of the
 * cache key and is not sent to the server, so a changed scope leads to a new request with the same
 * parameters.
 */
import { useQuery } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import type { LocalDate } from '@/core/dates'
import { useQueryById, type RecordId } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'

import { adherenceApi } from './api'

const keys = queryKeys.food.trainer

/** The client's time zone and date, so that answers are read anew at the client's midnight. */
type QueryScope = MaybeRefOrGetter<string | null | undefined>

export const useClientWeekAdherence = (
  clientId: RecordId,
  startDate: MaybeRefOrGetter<LocalDate>,
  days = 7,
  queryScope?: QueryScope,
) =>
  useQuery(() => {
    // The empty id only fills the key while no client is known; `enabled` keeps it from being
    // requested.
    const id = toValue(clientId) ?? ''
    const from = toValue(startDate)
    // The refs are read inside the getter, so the query follows them when they change.
    return {
      queryKey: keys.weekAdherence(id, from, days, toValue(queryScope)),
      queryFn: () => adherenceApi.getClientWeekAdherence(id, from, days),
      enabled: id !== '',
    }
  })

export const useClientDiarySummary = (clientId: RecordId, queryScope?: QueryScope) =>
  useQueryById(
    clientId,
    (id) => keys.summary(id, toValue(queryScope)),
    adherenceApi.getClientDiarySummary,
  )

export const useClientTargetHistory = (clientId: RecordId) =>
  useQueryById(clientId, keys.targetHistory, adherenceApi.getClientTargetHistory)
