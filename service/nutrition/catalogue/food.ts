/** Calories, protein, fat, carbohydrates and fibre in 100 g or ml. */
export type Values = readonly [
  calories: number,
  protein: number,
  fat: number,
  carbs: number,
  fiber?: number | null,
]

/** One line of the base: a name, its values, and a serving where people think in servings. */
export type BaseFood = readonly [name: string, values: Values, serving?: number | null]
