import { apiClient, readJson, readJsonOrNull, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { MacroTargetsUpdate, NewNutritionPlan, NutritionPlan } from '@/domain/nutrition'

import type { PlanScope } from './planScope'

export const nutritionPlanApi = ({
  paths: { plan, newPlan },
  eater,
}: Pick<PlanScope, 'paths' | 'eater'>) => ({
  getPlan: (): Promise<NutritionPlan | null> => readJsonOrNull(apiClient.get(plan)),

  createPlan: (entered: NewNutritionPlan): Promise<unknown> =>
    readJson(apiClient.post(newPlan, { json: { ...eater, ...entered } })),

  updateMacros: (targets: MacroTargetsUpdate): Promise<void> =>
    readVoid(apiClient.put(pathTo`${plan}/macros`, { json: targets })),

  updateRecommendations: (recommendations: string): Promise<void> =>
    readVoid(apiClient.put(pathTo`${plan}/recommendations`, { json: { recommendations } })),

  recommendSupplements: (supplements: readonly string[]): Promise<void> =>
    readVoid(apiClient.put(pathTo`${plan}/supplements`, { json: { supplements } })),

  /** Millilitres a day. */
  setWaterIntake: (waterIntake: number): Promise<void> =>
    readVoid(apiClient.put(pathTo`${plan}/water-intake`, { json: { waterIntake } })),
})
