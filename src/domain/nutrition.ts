export interface MacroTargets {
  calories: number
  protein: number
  fat: number
  carbs: number
}

/** A client's daily targets; `trainingDayMacros` replace them on training days. */
export interface NutritionPlan extends MacroTargets {
  trainingDayMacros: MacroTargets | null
  recommendations: string | null
  supplements: string[]
  /** Millilitres a day. */
  waterIntake: number | null
}

export interface NewNutritionPlan extends MacroTargets {
  clientId: string
  recommendations?: string | null
}

export type MacroTargetsUpdate = MacroTargets & Pick<NutritionPlan, 'trainingDayMacros'>
