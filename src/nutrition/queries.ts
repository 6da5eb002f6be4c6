import { useMutation, useQueryClient, type QueryKey } from '@tanstack/vue-query'
import { toValue, type MaybeRefOrGetter } from 'vue'

import {
  invalidate,
  invalidateTwice,
  useQueryById,
  useWrite,
  type RecordId,
} from '@/core/queryHooks'
import { queryKeys } from '@/core/queryKeys'
import type { MacroTargetsUpdate, NewNutritionPlan } from '@/domain/nutrition'

import { nutritionPlansApi } from './api'

/** When the service has measured the diary against new targets. */
const DIARY_DELAY = 2000

export const useNutritionPlan = (clientId: RecordId) =>
  useQueryById(clientId, queryKeys.nutrition.plan, nutritionPlansApi.getPlan)

export const useCreateNutritionPlan = () =>
  useWrite(
    (plan: NewNutritionPlan) => nutritionPlansApi.createPlan(plan),
    ({ clientId }) => [queryKeys.nutrition.plan(clientId)],
  )

/** Everything in food diaries that is compared with the client's targets. */
const listDiaryViews = (clientId: string): QueryKey[] => [
  queryKeys.food.trainer.targetHistory(clientId),
  queryKeys.food.trainer.summary(clientId),
  ['food-diary', 'week-adherence', clientId],
  ['food-diary', 'trainer', 'day', clientId],
  queryKeys.food.diary.all(),
  queryKeys.food.self.all(),
]

/** Writes for the client who is on screen when it begins, and gives their id. */
function usePlanWrite<Value>(
  clientId: MaybeRefOrGetter<string>,
  write: (clientId: string, value: Value) => Promise<void>,
  refreshOthers: (clientId: string) => void = () => undefined,
) {
  const queryClient = useQueryClient()
  return useMutation({
    async mutationFn(value: Value) {
      const currentId = toValue(clientId)
      await write(currentId, value)
      return currentId
    },
    onSuccess(writtenId) {
      invalidate(queryClient, [queryKeys.nutrition.plan(writtenId)])
      refreshOthers(writtenId)
    },
  })
}

export function useUpdateMacros(clientId: MaybeRefOrGetter<string>) {
  const queryClient = useQueryClient()
  return usePlanWrite<MacroTargetsUpdate>(clientId, nutritionPlansApi.updateMacros, (writtenId) => {
    invalidate(queryClient, [queryKeys.nutrition.macrosHistory(writtenId)])
    invalidateTwice(queryClient, listDiaryViews(writtenId), DIARY_DELAY)
  })
}

export const useUpdateRecommendations = (clientId: MaybeRefOrGetter<string>) =>
  usePlanWrite(clientId, nutritionPlansApi.updateRecommendations)

export const useRecommendSupplements = (clientId: MaybeRefOrGetter<string>) =>
  usePlanWrite(clientId, nutritionPlansApi.recommendSupplements)

export const useSetWaterIntake = (clientId: MaybeRefOrGetter<string>) =>
  usePlanWrite(clientId, nutritionPlansApi.setWaterIntake)
