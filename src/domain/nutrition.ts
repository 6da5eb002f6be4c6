/** Kilocalories and grams. */
export interface Macros {
  calories: number
  protein: number
  fat: number
  carbs: number
}

export type MacroTargets = Macros

/** Somebody's daily targets; `trainingDayMacros` replace them on training days. */
export interface NutritionPlan extends MacroTargets {
  trainingDayMacros: MacroTargets | null
  recommendations: string | null
  supplements: string[]
  /** Millilitres a day. */
  waterIntake: number | null
}

/** The service may leave out parts that nobody has filled in. */
export type PlanAnswer = MacroTargets & Partial<NutritionPlan>

export const toPlan = (answer: PlanAnswer): NutritionPlan => ({
  ...answer,
  trainingDayMacros: answer.trainingDayMacros ?? null,
  recommendations: answer.recommendations ?? null,
  supplements: answer.supplements ?? [],
  waterIntake: answer.waterIntake ?? null,
})

export interface NewNutritionPlan extends MacroTargets {
  recommendations?: string | null
}

export type MacroTargetsUpdate = MacroTargets & Pick<NutritionPlan, 'trainingDayMacros'>

export const roundToHundredths = (value: number): number => Math.round(value * 100) / 100

const mapMacros = (toValue: (name: keyof Macros) => number): Macros => ({
  calories: roundToHundredths(toValue('calories')),
  protein: roundToHundredths(toValue('protein')),
  fat: roundToHundredths(toValue('fat')),
  carbs: roundToHundredths(toValue('carbs')),
})

export const scaleMacros = (macros: Macros, ratio: number): Macros =>
  mapMacros((name) => macros[name] * ratio)

export const sumMacros = (parts: readonly Macros[]): Macros =>
  mapMacros((name) => parts.reduce((sum, macros) => sum + macros[name], 0))

/** Some amount of a food. */
export interface Eaten {
  amount: number
  /** The values of the whole amount. */
  macros: Macros
  /** From the food's card at the time of the entry. Old entries only have their rounded `macros`. */
  macrosPer100?: Macros
}

/** Uses the entry's own values: the food's card may have changed since. */
export const scaleEaten = ({ amount, macros, macrosPer100 }: Eaten, newAmount: number): Macros =>
  macrosPer100
    ? scaleMacros(macrosPer100, newAmount / 100)
    : scaleMacros(macros, newAmount / amount)
