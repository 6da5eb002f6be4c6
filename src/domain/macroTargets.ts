import { MACRO_BOUNDS } from './figureLimits'
import { roundToHundredths, type Macros } from './nutrition'

export type MacroField = keyof Macros

export const MACRO_FIELDS = ['calories', 'protein', 'fat', 'carbs'] as const

/** Targets while they are typed: null is an empty field, not 0. */
export type TypedMacros = Record<MacroField, number | null>

/** Empty fields count as 0: forms that need a figure check that before. */
export const toMacros = ({ calories, protein, fat, carbs }: TypedMacros): Macros => ({
  calories: calories ?? 0,
  protein: protein ?? 0,
  fat: fat ?? 0,
  carbs: carbs ?? 0,
})

type TypedValue = number | null | undefined

export function macroBoundError(field: MacroField, value: TypedValue): string | undefined {
  const { min, max } = MACRO_BOUNDS[field]
  if (typeof value !== 'number') return undefined
  if (value < min) return `Минимум ${min}`
  return value > max ? `Максимум ${max}` : undefined
}

export function macroBoundWarning(field: MacroField, value: TypedValue): string | undefined {
  const { warnLow = -Infinity, warnHigh = Infinity } = MACRO_BOUNDS[field]
  if (typeof value !== 'number' || macroBoundError(field, value)) return undefined
  if (value < warnLow) return `Нетипично низкое (< ${warnLow})`
  return value > warnHigh ? `Нетипично высокое (> ${warnHigh})` : undefined
}

/** How calories are split, in percent. */
export type MacroPreset = { label: string } & Omit<Macros, 'calories'>

export const MACRO_PRESETS: readonly MacroPreset[] = [
  { label: 'Сбалансированное', protein: 30, fat: 30, carbs: 40 },
  { label: 'Высокобелковое', protein: 40, fat: 25, carbs: 35 },
  { label: 'Низкоуглеводное', protein: 35, fat: 45, carbs: 20 },
  { label: 'Кето', protein: 25, fat: 70, carbs: 5 },
]

/** Rounds halves up despite binary fractions: 1350 × 1.15 is 1552.4999999999998 in JavaScript. */
export const roundWhole = (value: number): number => Math.round(value + 1e-6)
export const roundToTenths = (value: number): number => roundWhole(value * 10) / 10

/** The calories in protein, fat and carbs. */
export const findEnergy = ({ protein, fat, carbs }: TypedMacros) => ({
  protein: roundToHundredths(4 * (protein ?? 0)),
  fat: roundToHundredths(9 * (fat ?? 0)),
  carbs: roundToHundredths(4 * (carbs ?? 0)),
})

export function countCalories(macros: TypedMacros): number {
  const { protein, fat, carbs } = findEnergy(macros)
  return roundToHundredths(protein + fat + carbs)
}

/** The shares of the calories in whole percent, which add up to 100. */
export function splitEnergy(macros: TypedMacros): Omit<Macros, 'calories'> {
  const energy = findEnergy(macros)
  const calories = countCalories(macros)
  if (calories === 0) return { protein: 0, fat: 0, carbs: 0 }
  const protein = roundWhole((energy.protein / calories) * 100)
  const fat = roundWhole((energy.fat / calories) * 100)
  return { protein, fat, carbs: 100 - protein - fat }
}

/** The carbs that fill up the calories; negative when protein and fat exceed them already. */
export const findFittingCarbs = ({ calories, ...macros }: TypedMacros): number =>
  roundWhole(((calories ?? 0) - countCalories({ calories, ...macros, carbs: 0 })) / 4)

export const applyMacroPreset = (
  calories: number,
  { protein, fat, carbs }: MacroPreset,
): Omit<Macros, 'calories'> => ({
  protein: roundWhole((calories * protein) / 100 / 4),
  fat: roundWhole((calories * fat) / 100 / 9),
  carbs: roundWhole((calories * carbs) / 100 / 4),
})

/** Empty fields stay empty. */
export function scaleTargets({ calories, ...macros }: TypedMacros, ratio: number): TypedMacros {
  const scale = (grams: number | null) => grams && roundToTenths(grams * ratio)
  return {
    calories: calories && roundWhole(calories * ratio),
    protein: scale(macros.protein),
    fat: scale(macros.fat),
    carbs: scale(macros.carbs),
  }
}
