import { useMutation, useQueryClient } from '@tanstack/vue-query'

import type { LocalDate } from '@/core/dates'
import { showApiErrorToast } from '@/core/errorToast'
import { apiClient, readVoid } from '@/core/http'
import { invalidate } from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { CurrentWeight } from '@/domain/clientHome'

const { my } = queryKeys
const STABLE_KG_PER_WEEK = 0.05

export interface NewBodyWeight {
  /** Kilograms. */
  weight: number
  recordedDate: LocalDate
}

export function useRecordBodyWeight() {
  const queryClient = useQueryClient()
  return useMutation({
    mutationFn: (weight: NewBodyWeight) =>
      readVoid(apiClient.post('my/body-weights', { json: weight })),
    onSuccess: () =>
      invalidate(queryClient, [
        my.weights(),
        my.weightTrend(),
        my.dashboard(),
        my.pendingCheckin(),
        my.notificationCenter(),
        my.checkinSchedules(),
      ]),
    onError: (error) => showApiErrorToast(error, 'Не удалось записать вес'),
  })
}

/** A change too small to be seen counts as none, whatever its direction. */
export function getShownTrend(weight: CurrentWeight | null): CurrentWeight['trend'] {
  if (!weight?.trend || weight.weeklyChange === null) return null
  return Math.abs(weight.weeklyChange) < STABLE_KG_PER_WEEK ? 'stable' : weight.trend
}
