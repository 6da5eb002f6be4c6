import { useQuery } from '@tanstack/vue-query'

import { apiClient, readJsonOrNull } from '@/core/http'
import { queryKeys } from '@/core/queryKeys'
import type { MacroTargets, NutritionPlan } from '@/domain/nutrition'

const TEN_MINUTES = 600_000

export type MyNutritionPlan = MacroTargets &
  Pick<NutritionPlan, 'recommendations' | 'waterIntake' | 'supplements'>

/** Null while the trainer hasn't made a plan. */
const getMyNutrition = (): Promise<MyNutritionPlan | null> =>
  readJsonOrNull(apiClient.get('my/nutrition'))

export const useMyNutrition = () =>
  useQuery({
    queryKey: queryKeys.my.nutrition(),
    queryFn: getMyNutrition,
    staleTime: TEN_MINUTES,
  })
