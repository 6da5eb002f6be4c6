/*
 * Builds the requests for a nutrition plan from the paths and the `eater` of a scope, so that the
 * same methods serve whichever plan the scope points to. Reading and creating use different paths,
 * and the updates go to parts below the plan's own path.
 */
import { apiClient, readJson, readJsonOrNull, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import {
  toPlan,
  type MacroTargetsUpdate,
  type NewNutritionPlan,
  type NutritionPlan,
  type PlanAnswer,
} from '@/domain/nutrition'

import type { PlanScope } from './planScope'

export const nutritionPlanApi = ({
  paths: { plan, newPlan },
  eater,
}: Pick<PlanScope, 'paths' | 'eater'>) => ({
  async getPlan(): Promise<NutritionPlan | null> {
    const answer = await readJsonOrNull<PlanAnswer>(apiClient.get(plan))
    // Null is passed on as "no plan"; only a real answer is converted.
    return answer && toPlan(answer)
  },

  // The fields of `eater` are sent along with what was entered; on equal names the entered value
  // wins, being spread last.
  createPlan: (entered: NewNutritionPlan): Promise<unknown> =>
    readJson(apiClient.post(newPlan, { json: { ...eater, ...entered } })),

  // Each of these requests replaces one part of the plan as a whole.
  updateMacros: (targets: MacroTargetsUpdate): Promise<void> =>
    readVoid(apiClient.put(pathTo`${plan}/macros`, { json: targets })),

  updateRecommendations: (notes: Pick<NutritionPlan, 'recommendations'>): Promise<void> =>
    readVoid(apiClient.put(pathTo`${plan}/recommendations`, { json: notes })),

  recommendSupplements: (list: Pick<NutritionPlan, 'supplements'>): Promise<void> =>
    readVoid(apiClient.put(pathTo`${plan}/supplements`, { json: list })),

  setWaterIntake: (norm: Pick<NutritionPlan, 'waterIntake'>): Promise<void> =>
    readVoid(apiClient.put(pathTo`${plan}/water-intake`, { json: norm })),
})
