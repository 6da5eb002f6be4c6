import type { NutritionPlan } from '@/domain/nutrition'

import { table, type Row } from '../store'

/** A plan's id is that of its client or trainer. */
export const nutritionPlans = table<NutritionPlan & Row>('nutritionPlans')
