/*
 * Puts the results of a macro calculation into Russian sentences: the gap between calories and
 * macros, and hints about unusual targets. It computes no targets itself and only reads the values
 * it is given. `listMacroHints` gathers field warnings first, then the gap, then the shares.
 */
import { MACRO_FIELDS, roundToTenths, type MacroField } from '@/domain/macroTargets'

import type { MacroCalculation } from '../useMacroCalculation'

/**
 * The sign comes from `value` and the digits may be formatted separately, so these must be passed
 * without a sign. Zero gets a plus.
 */
const withSign = (value: number, digits = String(Math.abs(value))): string =>
  `${value < 0 ? '-' : '+'}${digits}`

/**
 * One decimal is kept even when it is zero: 5 gives "+5.0%", -38.5 gives "-38.5%".
 */
const formatPercentChange = (percent: number): string =>
  `${withSign(percent, roundToTenths(Math.abs(percent)).toFixed(1))}%`

export function describeDeviation(macro: MacroCalculation): string {
  const { calculatedCalories, calories, deviation } = macro
  const change = `${withSign(deviation.abs)} ккал, ${formatPercentChange(deviation.pct)}`
  return `БЖУ = ${calculatedCalories} ккал из ${calories} (${change})`
}

const NAMES: Record<MacroField, string> = {
  calories: 'Калории',
  protein: 'Белки',
  fat: 'Жиры',
  carbs: 'Углеводы',
}

/** Warnings that aren't shown beside their fields, so each names its field. */
export const listWarnings = (macro: MacroCalculation, fields: readonly MacroField[]): string[] =>
  fields.flatMap((field) => {
    // Lower case because the text follows the field's name and a colon; fields without a warning
    // add nothing.
    const warning = macro.warnings[field]
    return warning ? [`${NAMES[field]}: ${warning.toLowerCase()}`] : []
  })

/**
 * Several hints can apply at once: shares of 12, 9 and 79 give three. The limits themselves pass,
 * so 15% protein is not low.
 */
function* describeShares({ showPercents, pctProtein, pctFat, pctCarbs }: MacroCalculation) {
  if (!showPercents) return
  if (pctProtein < 15) yield `Доля белка низкая (${pctProtein}% < 15%)`
  if (pctProtein > 50) yield `Доля белка высокая (${pctProtein}% > 50%)`
  if (pctFat < 15) yield `Доля жиров низкая (${pctFat}% < 15%)`
  if (pctFat > 65) yield `Доля жиров высокая (${pctFat}% > 65%)`
  if (pctCarbs > 65) yield `Доля углеводов высокая (${pctCarbs}% > 65%)`
}

/** Hints about unlikely targets, which can still be saved. */
export function listMacroHints(macro: MacroCalculation): string[] {
  const { pct } = macro.deviation
  // Counts in both directions, and exactly 10% is still accepted.
  const isFar = Math.abs(pct) > 10
  return [
    ...listWarnings(macro, MACRO_FIELDS),
    ...(isFar ? [`Расхождение калорий и БЖУ больше 10% (${formatPercentChange(pct)})`] : []),
    ...describeShares(macro),
  ]
}
