import { apiClient, readJson, readJsonOrNull, readVoid } from '@/core/http'
import { pathTo } from '@/core/path'
import type { MacroTargetsUpdate, NewNutritionPlan, NutritionPlan } from '@/domain/nutrition'

/** A plan is found by the id of its client. */
export const nutritionPlansApi = {
  getPlan: (clientId: string): Promise<NutritionPlan | null> =>
    readJsonOrNull(apiClient.get(pathTo`nutrition-plans/${clientId}`)),

  createPlan: (plan: NewNutritionPlan): Promise<unknown> =>
    readJson(apiClient.post('nutrition-plans', { json: plan })),

  updateMacros: (clientId: string, targets: MacroTargetsUpdate): Promise<void> =>
    readVoid(apiClient.put(pathTo`nutrition-plans/${clientId}/macros`, { json: targets })),

  updateRecommendations: (clientId: string, recommendations: string): Promise<void> =>
    readVoid(
      apiClient.put(pathTo`nutrition-plans/${clientId}/recommendations`, {
        json: { recommendations },
      }),
    ),

  recommendSupplements: (clientId: string, supplements: readonly string[]): Promise<void> =>
    readVoid(
      apiClient.put(pathTo`nutrition-plans/${clientId}/supplements`, { json: { supplements } }),
    ),

  /** Millilitres a day. */
  setWaterIntake: (clientId: string, waterIntake: number): Promise<void> =>
    readVoid(
      apiClient.put(pathTo`nutrition-plans/${clientId}/water-intake`, { json: { waterIntake } }),
    ),
}
