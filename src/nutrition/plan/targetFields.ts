/*
 * Lists the macro targets with their labels and units; each `name` must be a key of
 * `MacroTargets`.
 */
import type { MacroTargets } from '@/domain/nutrition'

export const TARGET_FIELDS: { name: keyof MacroTargets; label: string; unit: 'ккал' | 'г' }[] = [
  { name: 'calories', label: 'Калории', unit: 'ккал' },
  { name: 'protein', label: 'Белки', unit: 'г' },
  { name: 'fat', label: 'Жиры', unit: 'г' },
  { name: 'carbs', label: 'Углеводы', unit: 'г' },
]
