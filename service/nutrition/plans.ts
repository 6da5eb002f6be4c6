import type { NutritionPlan } from '@/domain/nutrition'

import { table, type Row } from '../store'

/** By the client's id. */
export const nutritionPlans = table<NutritionPlan & Row>('nutritionPlans')
