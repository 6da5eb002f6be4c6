import { useQuery } from '@tanstack/vue-query'

import { apiClient, readJsonOrNull } from '@/core/http'
import { queryKeys } from '@/core/queryKeys'
import type { MacroTargets, NutritionPlan } from '@/domain/nutrition'

const TEN_MINUTES = 600_000

export type MyNutritionPlan = MacroTargets &
  Pick<NutritionPlan, 'recommendations' | 'waterIntake' | 'supplements'>

/** What the trainer has set for the client who is signed in; null as long as there is nothing. */
const getMyNutrition = (): Promise<MyNutritionPlan | null> =>
  readJsonOrNull(apiClient.get('my/nutrition'))

export const useMyNutrition = () =>
  useQuery({
    queryKey: queryKeys.my.nutrition(),
    queryFn: getMyNutrition,
    staleTime: TEN_MINUTES,
  })
