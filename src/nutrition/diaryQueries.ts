import { useQuery, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { computed, toValue, type MaybeRefOrGetter } from 'vue'

import { useToday, type LocalDate } from '@/core/dates'
import { queryKeys } from '@/core/queryKeys'
import type { BarcodeLookupResult } from '@/domain/food'

import { foreseeDay } from './diaryWrites'
import { foodApi, foodDiaryApi, ownFoodsApi } from './foodDiaryApi'
import { useDiaryScope, useOwnDiaryScope, type OwnDiaryScope } from './scope'

const MINUTE = 60_000

export function useDiaryDay(date: MaybeRefOrGetter<LocalDate>) {
  const scope = useDiaryScope()
  const { timeZone } = useToday()
  const query = useQuery(() => {
    const { getDiaryDay } = foodDiaryApi(scope.value)
    const day = toValue(date)
    return {
      queryKey: scope.value.keys.day(day, timeZone.value),
      queryFn: () => getDiaryDay(day),
      shallow: true, // making a full day deeply reactive is slow
    }
  })
  return {
    ...query,
    data: computed(() => query.data.value && foreseeDay(scope.value, query.data.value)),
  }
}

type Enabled = MaybeRefOrGetter<boolean>

/** A list of foods that belong to the owner of the diary. */
function useFoodList<Food>(
  enabled: Enabled,
  toKey: (keys: OwnDiaryScope['keys']) => QueryKey,
  toRead: (api: ReturnType<typeof ownFoodsApi>) => () => Promise<Food[]>,
  options: { staleTime?: number } = {},
) {
  const scope = useOwnDiaryScope()
  return useQuery(() => ({
    queryKey: toKey(scope.value.keys),
    queryFn: toRead(ownFoodsApi(scope.value)),
    enabled: toValue(enabled),
    ...options,
  }))
}

export const useFavoriteFoods = (enabled: Enabled = true) =>
  useFoodList(
    enabled,
    (keys) => keys.favorites(),
    (api) => api.listFavoriteFoods,
  )

export const TOP_USED_LIMIT = 10

export const useTopUsedFoods = (enabled: Enabled = true) =>
  useFoodList(
    enabled,
    (keys) => keys.topUsed(TOP_USED_LIMIT),
    (api) => () => api.listTopUsedFoods(TOP_USED_LIMIT),
  )

export const useCustomFoods = (enabled: Enabled = true) =>
  useFoodList(
    enabled,
    (keys) => keys.custom(),
    (api) => api.listCustomFoods,
    { staleTime: 5 * MINUTE },
  )

/**
 * Looks up a barcode; null for an unknown one. Without a connection it fails at once, instead of waiting.
 * Answers are cached for a day; `isDoubted` ignores the cached one.
 */
export function useBarcodeLookup() {
  const queryClient = useQueryClient()
  return (code: string, isDoubted = false): Promise<BarcodeLookupResult | null> =>
    queryClient.fetchQuery({
      queryKey: queryKeys.food.barcode.byCode(code),
      queryFn: () => foodApi.getFoodByBarcode(code),
      staleTime: isDoubted ? 0 : 24 * 60 * MINUTE,
      networkMode: 'always',
    })
}
