/*
 * Holds the rules for a food being typed: it converts the values between a serving and 100 g,
 * finds faults that forbid saving, lists mere doubts, and builds the input for the service. Limits
 * and sums are checked on values per 100 g, whichever basis was typed, so the checks go through
 * `macrosPer100`. Where the serving's size is needed and missing, that conversion gives undefined
 * and the checks depending on it are skipped.
 */
import { formatNumber } from '@/core/format'
import { findLimitFault, FOOD_LIMITS } from '@/domain/figureLimits'
import { unitLabel, type CustomFoodInput, type FoodValues, type QuantityUnit } from '@/domain/food'
import { countCalories, toMacros } from '@/domain/macroTargets'
import { roundToHundredths, scaleMacros, type Macros } from '@/domain/nutrition'

/** Whether the typed values are per 100 g or ml, or per serving. */
export type Basis = 'per100' | 'perServing'

/**
 * Keeps the field names but lets each value be null, which stands for an empty field.
 */
type Typed<Values> = { [Name in keyof Values]: number | null }

/** The fields of a food while they are typed. Empty values count as 0. */
export interface FoodDraft extends Typed<FoodValues> {
  basis: Basis
  name: string
  brand: string
  serving: number | null
  unit: QuantityUnit
}

const NUTRIENTS = ['protein', 'fat', 'carbs'] as const

/** Undefined for an empty field and for 0. */
const findServing = ({ serving }: FoodDraft): number | undefined =>
  serving !== null && serving > 0 ? serving : undefined

/** Undefined while the values are per serving and the serving's size is missing. */
export function macrosPer100(draft: FoodDraft): Macros | undefined {
  if (draft.basis === 'per100') return toMacros(draft)
  const serving = findServing(draft)
  // For 200 kcal in a 50 g serving the factor is 100 / 50 = 2, which gives 400 kcal.
  return serving ? scaleMacros(toMacros(draft), 100 / serving) : undefined
}

/**
 * Undefined without a serving in either basis, even if the values were typed per serving.
 */
export function macrosPerServing(draft: FoodDraft): Macros | undefined {
  const serving = findServing(draft)
  if (!serving) return undefined
  const macros = toMacros(draft)
  return draft.basis === 'perServing' ? macros : scaleMacros(macros, serving / 100)
}

/**
 * Fibre is converted apart from the macros because null must survive as "unknown" instead of
 * turning into 0. Without a usable serving the typed number is returned unscaled.
 */
function fiberPer100(draft: FoodDraft): number | null {
  const serving = findServing(draft)
  if (draft.fiber === null || draft.basis === 'per100' || !serving) return draft.fiber
  return roundToHundredths((draft.fiber * 100) / serving)
}

const sumNutrients = ({ protein, fat, carbs }: Macros): number => protein + fat + carbs

export type FoodFaults = Partial<Record<keyof FoodDraft | 'macroSum', string>>

/**
 * The missing size is reported first for values per serving, since nothing can be converted
 * without it; the diary's need for a serving comes second.
 */
function findServingFault(draft: FoodDraft, isForDiary: boolean): string | undefined {
  const { serving, basis, unit } = draft
  if (serving === null && basis === 'perServing') {
    return `Укажите размер порции — без него не пересчитать на 100 ${unitLabel(unit)}`
  }
  if (serving === null) return isForDiary ? 'Укажите порцию — добавим в дневник' : undefined
  if (serving <= 0) return 'Должно быть больше 0'
  return serving > FOOD_LIMITS.serving.max ? 'Слишком большая порция' : undefined
}

function findNameFault(name: string): string | undefined {
  if (!name.trim()) return 'Введите название'
  return name.trim().length > 200 ? 'Максимум 200 символов' : undefined
}

/** Impossible values. A food for the diary also needs a serving, which becomes the eaten amount. */
export function findFoodFaults(draft: FoodDraft, isForDiary: boolean): FoodFaults {
  // `name` and `serving` are present as keys even when undefined, so look at the values, not the
  // keys, to learn whether a draft has faults.
  const faults: FoodFaults = {
    name: findNameFault(draft.name),
    serving: findServingFault(draft, isForDiary),
  }
  if (draft.brand.trim().length > 100) faults.brand = 'Максимум 100 символов'
  const fiber = fiberPer100(draft) ?? 0
  if (findLimitFault(FOOD_LIMITS.nutrient, fiber)) faults.fiber = 'От 0 до 100 г на 100 г/мл'

  const per100 = macrosPer100(draft)
  const unit = unitLabel(draft.unit)
  const suffix = draft.basis === 'perServing' ? ` (получается на 100 ${unit})` : ''
  for (const name of ['calories', ...NUTRIENTS] as const) {
    const isEnergy = name === 'calories'
    const { max: most } = isEnergy ? FOOD_LIMITS.calories : FOOD_LIMITS.nutrient
    const measure = isEnergy ? 'ккал' : 'г'
    // The sign is checked on the typed value, so it works before the serving is known. The upper
    // limit needs the value per 100 g.
    if ((draft[name] ?? 0) < 0) faults[name] = 'Не может быть отрицательным'
    else if (per100 && per100[name] > most) {
      faults[name] = `Максимум ${most} ${measure} на 100 ${unit}${suffix}`
    }
  }
  const sum = per100 ? sumNutrients(per100) : 0
  // Sums above 100 and up to 110 are left to `listDoubts`; the two bounds must change together.
  if (sum > 110) {
    faults.macroSum = `Сумма Б+Ж+У = ${sum.toFixed(1)} г на 100 ${unit}. Это физически невозможно — больше 100 г макросов в 100 ${unit} продукта.`
  }
  return faults
}

/** Warnings about unlikely values, with which the food can still be saved. */
export function listDoubts(draft: FoodDraft): string[] {
  const doubts: string[] = []
  const per100 = macrosPer100(draft)
  const sum = per100 ? sumNutrients(per100) : 0
  if (sum > 100 && sum <= 110) {
    doubts.push(
      `Сумма Б+Ж+У = ${sum.toFixed(1)} г на 100 ${unitLabel(draft.unit)}. Чуть выше 100 г — проверьте маркировку.`,
    )
  }
  // Typed values suffice here: calories and nutrients share one basis, so their ratio is the same
  // per serving.
  const macros = toMacros(draft)
  const { calories } = macros
  const expected = countCalories(macros) + 2 * (draft.fiber ?? 0)
  // Relative to the typed calories: 100 typed against 170 expected gives 70%. The lower bound of 1
  // avoids dividing by zero.
  const deviation = (Math.abs(calories - expected) / Math.max(calories, 1)) * 100
  if (calories > 0 && expected > 0 && deviation >= 20) {
    doubts.push(
      `По БЖУ должно быть ~${Math.round(expected)} ккал, а вы указали ${formatNumber(calories)}. Расхождение ${deviation.toFixed(0)}%.`,
    )
  }
  return doubts
}

/** Call this for drafts without faults only. */
export const toFoodInput = (draft: FoodDraft): CustomFoodInput => ({
  name: draft.name.trim(),
  brand: draft.brand.trim() || null,
  ...(macrosPer100(draft) ?? toMacros(draft)),
  fiber: fiberPer100(draft),
  servingGrams: draft.serving,
  quantityUnit: draft.unit,
})
