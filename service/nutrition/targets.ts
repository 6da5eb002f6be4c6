import { randomUUID } from 'node:crypto'

import type { MacroTargets, MacroTargetsUpdate } from '@/domain/nutrition'

import { table, type Row } from '../store'

/** A client's or trainer's targets, valid until those of their next row. */
export interface TargetRow extends Row, MacroTargetsUpdate {
  clientId: string
  /** The date in the client's time zone. */
  effectiveFrom: string
  changeReason: string | null
}

export const targets = table<TargetRow>('nutritionTargets')

/** The targets of a client or trainer, newest first. */
export const targetsOf = (clientId: string): TargetRow[] =>
  targets
    .filter((row) => row.clientId === clientId)
    .toReversed()
    .sort((a, b) => b.effectiveFrom.localeCompare(a.effectiveFrom))

const isSame = (a: MacroTargets | null, b: MacroTargets | null): boolean =>
  a === b ||
  (a !== null &&
    b !== null &&
    a.calories === b.calories &&
    a.protein === b.protein &&
    a.fat === b.fat &&
    a.carbs === b.carbs)

/** Adds the targets to the history, unless they equal the current ones. */
export function giveTargets(
  clientId: string,
  { calories, protein, fat, carbs, trainingDayMacros }: MacroTargetsUpdate,
  effectiveFrom: string,
  changeReason: string | null = null,
): void {
  const given = { calories, protein, fat, carbs, trainingDayMacros }
  const [current] = targetsOf(clientId)
  if (current && isSame(current, given) && isSame(current.trainingDayMacros, trainingDayMacros)) {
    return
  }
  targets.put({ id: randomUUID(), clientId, ...given, effectiveFrom, changeReason })
}
