/** Calories, protein, fat, carbohydrates and fibre in 100 g or ml. */
export type Values = readonly [
  calories: number,
  protein: number,
  fat: number,
  carbs: number,
  fiber?: number | null,
]

/** Name, values per 100 g or ml, and the usual serving if there is one. */
export type BaseFood = readonly [name: string, values: Values, serving?: number | null]
