import type { DiaryDayAnswer } from '@/domain/foodDiary'
import type { MacroTargets, MacroTargetsUpdate } from '@/domain/nutrition'

import { DayTypes } from './dayTypes'
import { diaryDay, diarySettings, eatenOn } from './diary'
import { targetOn, targetsOf } from './targets'

const pickMacros = ({ calories, protein, fat, carbs }: MacroTargets): MacroTargets => ({
  calories,
  protein,
  fat,
  carbs,
})

export const targetOfType = (
  targets: MacroTargetsUpdate | undefined,
  dayType: 'training' | 'rest',
): MacroTargets | null => {
  if (!targets) return null
  return (dayType === 'training' && targets.trainingDayMacros) || pickMacros(targets)
}

export function describeDay(clientId: string, date: string, today: string): DiaryDayAnswer {
  const day = diaryDay(clientId, date)
  const targets = targetOn(targetsOf(clientId), date)
  const decided = DayTypes.of(clientId, today, date).on(date, day.dayType)
  return {
    date,
    totals: eatenOn(day),
    target: targetOfType(targets, decided.dayType),
    ...decided,
    restTarget: targetOfType(targets, 'rest'),
    trainingTarget: targets?.trainingDayMacros ?? null,
    logMode: diarySettings.get(clientId)?.logMode ?? 'detailed',
    intakeSource: day.total ? 'total' : 'entries',
    dayTotal: day.total,
    entries: day.entries.toSorted((a, b) => a.consumedAt.localeCompare(b.consumedAt)),
  }
}
