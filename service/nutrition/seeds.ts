/*
 * Writes one sample nutrition plan per person, derived from their calories and starting weight,
 * with the optional parts drawn at random.
 */
import type { MacroTargets } from '@/domain/nutrition'

import { clientId, type Person } from '../seeds/person'
import { createRandom } from '../seeds/random'
import { recommendations } from '../seeds/words'
import { nutritionPlans } from './plans'

const SUPPLEMENTS = ['Креатин моногидрат 5 г', 'Витамин D3 2000 МЕ', 'Омега-3', 'Магний на ночь']

const toFive = (value: number): number => Math.round(value / 5) * 5

/** Protein and fat follow the weight, carbohydrates take the rest. */
function divide(calories: number, weight: number): MacroTargets {
  const protein = toFive(weight * 1.8)
  const fat = toFive(weight * 0.9)
  // For 2000 kcal and 70 kg: protein 126 becomes 125, fat 63 becomes 65, and (2000 - 500 - 585) /
  // 4 = 228.75 becomes 230.
  return { calories, protein, fat, carbs: toFive((calories - protein * 4 - fat * 9) / 4) }
}

export function seedNutritionPlan(person: Person): void {
  const { key, calories, startWeight = 70, hasTrainingDayMacros } = person
  if (!calories) return
  // All draws below share this generator, so adding or moving one changes those after it.
  const random = createRandom(`nutrition ${key}`)
  nutritionPlans.put({
    id: clientId(key),
    ...divide(calories, startWeight),
    trainingDayMacros: hasTrainingDayMacros ? divide(toFive(calories * 1.12), startWeight) : null,
    recommendations: random.chance(0.7) ? random.pick(recommendations) : null,
    supplements: SUPPLEMENTS.filter(() => random.chance(0.45)),
    waterIntake: random.chance(0.8) ? Math.round(startWeight * 0.3) * 100 : null,
  })
}
