/** What people may enter as a figure. The forms and the service use the same limits. */
export interface FigureLimits {
  min: number
  max: number
  /** A typed point or comma is refused: it may separate thousands or a fraction. */
  isWhole?: boolean
  /** The service also takes fractions, since the figure is calculated at times. */
  isCalculated?: boolean
  /** The message under the field. */
  text: string
}

/** Planned and recorded sets. */
export const SET_LIMITS = {
  weight: { min: 0, max: 1000, text: 'От 0 до 1000 кг' },
  reps: { min: 1, max: 1000, isWhole: true, text: 'От 1 до 1000' },
  rpe: { min: 1, max: 10, text: 'От 1 до 10' },
  rir: { min: 0, max: 5, text: 'От 0 до 5' },
  /** Seconds. */
  time: { min: 0, max: 86_400, isWhole: true, text: 'Не больше суток' },
  /** Metres. */
  distance: { min: 0, max: 1_000_000, isWhole: true, text: 'Не больше 1000 км' },
  heartRate: { min: 30, max: 250, isWhole: true, text: 'От 30 до 250' },
} as const satisfies Record<string, FigureLimits>

export const MOST_SETS = 20

/** Years, centimetres and kilograms of a client. */
export const CLIENT_LIMITS: Readonly<Record<'age' | 'height' | 'startWeight', FigureLimits>> = {
  age: { min: 10, max: 110, isWhole: true, text: 'Введите целое число от 10 до 110' },
  height: { min: 80, max: 250, text: 'Введите рост от 80 до 250 см' },
  startWeight: { min: 20, max: 500, text: 'Введите вес от 20 до 500 кг' },
}

/** Kilograms, centimetres and steps a day. */
export const PROGRESS_LIMITS = {
  weight: { min: 0.1, max: 500, text: 'Введите вес больше 0 и не больше 500 кг' },
  /** Entered by the trainer in a check-in. */
  reportedWeight: { min: 20, max: 300, text: 'Введите вес от 20 до 300 кг' },
  girth: { min: 0.1, max: 500, text: 'Введите число не больше 500' },
  steps: {
    min: 0,
    max: 200_000,
    isWhole: true,
    text: 'Введите корректное число шагов (0 – 200000)',
  },
  targetSteps: {
    min: 100,
    max: 100_000,
    isWhole: true,
    text: 'Цель должна быть от 100 до 100000 шагов',
  },
} as const satisfies Record<string, FigureLimits>

/** Daily targets: kilocalories, grams and millilitres. */
export const TARGET_LIMITS = {
  calories: { min: 0, max: 20_000, isWhole: true, isCalculated: true, text: 'От 0 до 20000 ккал' },
  nutrient: { min: 0, max: 2000, text: 'От 0 до 2000 г' },
  water: { min: 0, max: 20_000, isWhole: true, text: 'От 0 до 20000 мл' },
} as const satisfies Record<string, FigureLimits>

interface Bounds {
  min: number
  max: number
  warnLow?: number
  warnHigh?: number
}

/** Targets that trainers may set. Those beyond `warnLow` and `warnHigh` are allowed with a warning. */
export const MACRO_BOUNDS: Readonly<Record<'calories' | 'protein' | 'fat' | 'carbs', Bounds>> = {
  calories: { min: 1000, max: 6000, warnLow: 1200, warnHigh: 5000 },
  protein: { min: 0, max: 400, warnHigh: 300 },
  fat: { min: 0, max: 250, warnLow: 30, warnHigh: 200 },
  carbs: { min: 0, max: 800, warnHigh: 600 },
}

/** What somebody has eaten: kilocalories, and grams or millilitres. */
export const DIARY_LIMITS = {
  calories: { min: 1, max: 10_000, isWhole: true, text: 'От 1 до 10000 ккал' },
  nutrient: { min: 0, max: 2000, text: 'От 0 до 2000 г' },
  newAmount: { min: 1, max: 5000, text: 'Укажите количество от 1 до 5000' },
  amount: { min: 0.1, max: 5000, text: 'Количество — от 0,1 до 5000' },
} as const satisfies Record<string, FigureLimits>

/** A food's card: the values of 100 g or ml, and the size of a serving. */
export const FOOD_LIMITS = {
  calories: { min: 0, max: 900, text: 'От 0 до 900 ккал на 100 г/мл' },
  nutrient: { min: 0, max: 100, text: 'От 0 до 100 г на 100 г/мл' },
  serving: { min: 0.1, max: 5000, text: 'Порция — больше 0 и не больше 5000' },
} as const satisfies Record<string, FigureLimits>

/** Weeks of a program. */
export const WEEKS_LIMITS: FigureLimits = {
  min: 1,
  max: 52,
  isWhole: true,
  text: 'Целое число от 1 до 52',
}

/** How many clients may sign up with one link. */
export const LINK_USES_LIMITS: FigureLimits = {
  min: 1,
  max: 1_000_000,
  isWhole: true,
  text: 'Введите целое число от 1 до 1000000',
}

/** Seconds between two sets. */
export const REST_LIMITS: FigureLimits = {
  min: 5,
  max: 3600,
  isWhole: true,
  text: 'От 5 секунд до 60 минут',
}

/** Why the service would refuse a figure. Null is valid: the figure isn't given. */
export function findLimitFault(
  { min, max, isWhole, isCalculated, text }: FigureLimits,
  figure: number | null,
): string | undefined {
  if (figure === null) return undefined
  if (isWhole && !isCalculated && !Number.isInteger(figure)) return 'Введите целое число'
  return figure >= min && figure <= max ? undefined : text
}

/** `findLimitFault` for a figure that has to be given. */
export const findRequiredFault = (
  limits: FigureLimits,
  figure: number | null,
): string | undefined => (figure === null ? limits.text : findLimitFault(limits, figure))
