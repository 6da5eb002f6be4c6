import type { NutritionPlan } from '@/nutrition/types'

import { table, type Row } from '../store'

/** By the client's id. */
export const nutritionPlans = table<NutritionPlan & Row>('nutritionPlans')
