/*
 * Checks that `toFoodItem` turns fields missing from an answer into explicit nulls.
 */
import { expect, test } from 'vitest'

import { toFoodItem, type CatalogItem } from './food'

test('what a food lacks is named, since corrections send it back', () => {
  const macrosPer100 = { calories: 230, protein: 15, fat: 9, carbs: 22 }
  const sent: Partial<Omit<CatalogItem, 'macrosPer100'>> = {
    catalogItemId: 'syrniki',
    names: { ru: 'Сырники', en: null, th: null },
    quantityUnit: 'g',
  }
  // The cast is needed because `sent` is partial: it deliberately lacks required fields.
  const item = toFoodItem({ ...sent, macrosPer100 } as CatalogItem)
  expect(item).toMatchObject({ brand: null, barcode: null, servingAmount: null, fiber: null })
})
