/*
 * Reads the plan at `my/nutrition` and keeps it fresh for ten minutes, so screens opened within
 * that time share one answer.
 */
import { useQuery } from '@tanstack/vue-query'

import { apiClient, readJsonOrNull } from '@/core/http'
import { queryKeys } from '@/core/queryKeys'
import { toPlan, type MacroTargets, type NutritionPlan, type PlanAnswer } from '@/domain/nutrition'

const TEN_MINUTES = 600_000

export type MyNutritionPlan = MacroTargets &
  Pick<NutritionPlan, 'recommendations' | 'waterIntake' | 'supplements'>

/** Null while the trainer hasn't made a plan. */
async function getMyNutrition(): Promise<MyNutritionPlan | null> {
  // A null answer skips the conversion, and the query then holds null as its data.
  const answer = await readJsonOrNull<PlanAnswer>(apiClient.get('my/nutrition'))
  return answer && toPlan(answer)
}

export const useMyNutrition = () =>
  useQuery({
    queryKey: queryKeys.my.nutrition(),
    queryFn: getMyNutrition,
    staleTime: TEN_MINUTES,
  })
