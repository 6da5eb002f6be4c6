/*
 * Combines a diary day with the targets that apply to it. `measureOf` is the shared step: it works
 * on rows and day types passed in, so callers with many days load them once. `describeDay` loads
 * them for a single date and merges the result with what was eaten.
 */
import type { DecidedDayType } from '@/domain/dayType'
import type { DiaryDayAnswer } from '@/domain/foodDiary'
import type { MacroTargets } from '@/domain/nutrition'

import { DayTypes } from './dayTypes'
import { diaryDay, diarySettings, eatenOn, type DayRow } from './diary'
import { targetsOf, type TargetRow } from './targets'

export const pickMacros = ({ calories, protein, fat, carbs }: MacroTargets): MacroTargets => ({
  calories,
  protein,
  fat,
  carbs,
})

interface Measure extends DecidedDayType {
  target: MacroTargets | null
  restTarget: MacroTargets | null
  trainingTarget: MacroTargets | null
}

/** A day's targets. Past days keep the targets that were valid then. */
export function measureOf(
  { date, dayType }: Pick<DayRow, 'date' | 'dayType'>,
  targets: readonly TargetRow[],
  dayTypes: DayTypes,
): Measure {
  // Relies on the newest target coming first, so the first one already in effect is the right one.
  // Dates before the first target find none, and every target is null.
  const valid = targets.find(({ effectiveFrom }) => effectiveFrom <= date)
  const decided = dayTypes.on(date, dayType)
  const restTarget = valid ? pickMacros(valid) : null
  const trainingTarget = valid?.trainingDayMacros ?? null
  const isTraining = decided.dayType === 'training'
  // A training day without its own macros falls back to the rest target.
  return {
    ...decided,
    target: (isTraining && trainingTarget) || restTarget,
    restTarget,
    trainingTarget,
  }
}

export function describeDay(clientId: string, date: string, today: string): DiaryDayAnswer {
  const day = diaryDay(clientId, date)
  return {
    date,
    totals: eatenOn(day),
    ...measureOf(day, targetsOf(clientId), DayTypes.of(clientId, today, date)),
    logMode: diarySettings.get(clientId)?.logMode ?? 'detailed',
    intakeSource: day.total ? 'total' : 'entries',
    dayTotal: day.total,
    entries: day.entries.toSorted((a, b) => a.consumedAt.localeCompare(b.consumedAt)),
  }
}
