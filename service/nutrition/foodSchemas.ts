/*
 * Checks food data from three sources: a person's own food, a trainer's correction and a label.
 * They share the same field rules, but the label schema turns an invalid field into null instead
 * of rejecting the whole answer.
 */
import * as z from 'zod'

import { FOOD_LIMITS } from '@/domain/figureLimits'

import { figure } from '../api/figure'

/**
 * Trimming comes first, so a name of spaces alone counts as empty.
 */
const name = z
  .string('Введите название')
  .trim()
  .min(1, 'Введите название')
  .max(200, 'Название — не больше 200 символов')

/**
 * An empty brand becomes null, so there is one way to say "no brand".
 */
const brand = z
  .string()
  .trim()
  .max(100, 'Бренд — не больше 100 символов')
  .nullable()
  .transform((brand) => brand || null)

const values = z.strictObject({
  calories: figure(FOOD_LIMITS.calories, 'Калории'),
  protein: figure(FOOD_LIMITS.nutrient, 'Белки'),
  fat: figure(FOOD_LIMITS.nutrient, 'Жиры'),
  carbs: figure(FOOD_LIMITS.nutrient, 'Углеводы'),
  fiber: figure(FOOD_LIMITS.nutrient, 'Клетчатка').nullable(),
})

/**
 * Allows 10 g above the weight: 40 + 35 + 35 = 110 passes, 111 fails. Fibre isn't counted.
 */
const fitsInto100 = ({ protein, fat, carbs }: z.output<typeof values>): boolean =>
  protein + fat + carbs <= 110

const tooMuch = 'Белков, жиров и углеводов больше, чем весит продукт'

/**
 * `customFood` extends the plain `values`, so it has to add this check again itself.
 */
const macrosPer100 = values.refine(fitsInto100, tooMuch)

const serving = figure(FOOD_LIMITS.serving).nullable()

const quantityUnit = z.enum(['g', 'ml'], 'Единица — граммы или миллилитры')

/** A person's own food. */
export const customFood = values
  .extend({ name, brand, servingGrams: serving, quantityUnit })
  .refine(fitsInto100, tooMuch)

/** A trainer's correction, which applies to everybody. */
export const correction = z.strictObject({
  name,
  brand,
  macrosPer100,
  quantityUnit,
  servingAmount: serving,
})

/** Values read from a label; any of them may be missing. */
export const labelContent = z.strictObject({
  name: name.nullable().catch(null),
  brand: brand.catch(null),
  macrosPer100: macrosPer100.nullable().catch(null),
  quantityUnit: quantityUnit.nullable().catch(null),
  servingAmount: serving.catch(null),
  netAmount: serving.catch(null),
})
