export const MOST_KILOGRAMS = 500

/** What keeps a typed weight from being recorded. */
export const findWeightFault = (weight: number | null): string | undefined =>
  weight !== null && weight > 0 && weight <= MOST_KILOGRAMS
    ? undefined
    : 'Введите вес больше 0 и не больше 500 кг'
