/*
 * Formats calories as whole numbers and nutrients to one decimal, for a line of text.
 */
import { formatNumber } from '@/core/format'
import type { Macros } from '@/domain/nutrition'

export const formatCalories = (calories: number): string =>
  `${formatNumber(Math.round(calories))} ккал`

/**
 * Rounds in tenths: 9.84 becomes 98.4, then 98, then 9.8.
 */
const formatTenth = (value: number): string => formatNumber(Math.round(value * 10) / 10)

/** "248 ккал · Б 9,8 · Ж 3,2 · У 41,5". */
export const formatMacroLine = ({ calories, protein, fat, carbs }: Macros): string =>
  `${formatCalories(calories)} · Б ${formatTenth(protein)} · Ж ${formatTenth(fat)} · У ${formatTenth(carbs)}`
