export const MOST_KILOGRAMS = 500

/** The reason why a typed weight can't be recorded, else undefined. */
export const findWeightFault = (weight: number | null): string | undefined =>
  weight !== null && weight > 0 && weight <= MOST_KILOGRAMS
    ? undefined
    : 'Введите вес больше 0 и не больше 500 кг'
