import type { NutritionPlan } from '@/domain/nutrition'

import { table, type Row } from '../store'

/** By the id of whoever eats by it. */
export const nutritionPlans = table<NutritionPlan & Row>('nutritionPlans')
