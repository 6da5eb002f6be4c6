import type { NutritionPlan } from '@/domain/nutrition'

import { table, type Row } from '../store'

/** By the id of the client or trainer. */
export const nutritionPlans = table<NutritionPlan & Row>('nutritionPlans')
