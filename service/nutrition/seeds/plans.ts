/*
 * Seeds a person's nutrition plan together with the history of targets that led to it.
 * `seedNutritionPlan` walks through `changes` from the oldest to the newest, gives the targets of
 * each step that fits the time since joining, and then stores the plan with today's values.
 */
import type { MacroTargets, MacroTargetsUpdate } from '@/domain/nutrition'

import { addDays } from '../../dates'
import { personId, type Person } from '../../seeds/person'
import { createRandom } from '../../seeds/random'
import { recommendations } from '../../seeds/words'
import { nutritionPlans } from '../plans'
import { giveTargets } from '../targets'

const SUPPLEMENTS = ['Креатин моногидрат 5 г', 'Витамин D3 2000 МЕ', 'Омега-3', 'Магний на ночь']

const toFive = (value: number): number => Math.round(value / 5) * 5

/** Protein and fat by body weight, the remaining calories as carbohydrates. */
function divide(calories: number, weight: number): MacroTargets {
  const protein = toFive(weight * 1.8)
  const fat = toFive(weight * 0.9)
  return { calories, protein, fat, carbs: toFive((calories - protein * 4 - fat * 9) / 4) }
}

interface Change {
  daysAgo: number
  /** The difference between the calories then and today's target. */
  distance: number
  reason: string | null
}

/**
 * Must run from oldest to newest, as each step looks at the next. The last distance is 0, so the
 * history ends at the plan's own calories.
 */
const changes: Change[] = [
  { daysAgo: Infinity, distance: 250, reason: null },
  { daysAgo: 95, distance: 150, reason: 'Первый месяц позади, идём дальше' },
  { daysAgo: 41, distance: 60, reason: 'Вес стоит две недели' },
  { daysAgo: 17, distance: 0, reason: 'По итогам чек-ина' },
]

export function seedNutritionPlan(person: Person, today: string): void {
  const { key, calories, joined, startWeight = 70, hasTrainingDayMacros, weightChange = 0 } = person
  if (!calories) return
  const id = personId(person)
  const describe = (calories: number): MacroTargetsUpdate => ({
    ...divide(calories, startWeight),
    trainingDayMacros: hasTrainingDayMacros ? divide(toFive(calories * 1.12), startWeight) : null,
  })
  for (const [index, { daysAgo, distance, reason }] of changes.entries()) {
    const next = changes[index + 1]
    // Skips a step if its successor starts before the fifth day after joining. For someone who
    // joined 60 days ago the first is skipped, and the second starts on the joining day without a
    // reason.
    if (next && next.daysAgo > joined - 5) continue
    // With 1800 kcal and a negative weight change the steps are 2050, 1950, 1860 and 1800; with a
    // positive one they rise from 1550.
    const targets = describe(calories - Math.sign(weightChange) * distance)
    const isFirst = daysAgo > joined
    const date = addDays(today, -Math.min(daysAgo, joined))
    giveTargets(id, targets, date, isFirst ? null : reason)
  }
  const random = createRandom(`nutrition ${key}`)
  nutritionPlans.put({
    id,
    ...describe(calories),
    recommendations: random.chance(0.7) ? random.pick(recommendations) : null,
    supplements: SUPPLEMENTS.filter(() => random.chance(0.45)),
    waterIntake: random.chance(0.8) ? Math.round(startWeight * 0.3) * 100 : null,
  })
}
