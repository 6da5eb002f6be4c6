import type { DailyStepsEntry, DailyTarget } from '@/domain/progress'

const DAYS = 7
const GOOD_PERCENT = 70

/** Compares the latest recorded days with the target, newest first; days without an entry are skipped. */
export function compareSteps({ targetSteps }: DailyTarget, history: readonly DailyStepsEntry[]) {
  const days = history
    .slice(-DAYS)
    .toReversed()
    .map((entry) => ({
      ...entry,
      isReached: entry.stepsCount >= targetSteps,
      percent: targetSteps ? Math.min(100, Math.round((entry.stepsCount / targetSteps) * 100)) : 0,
    }))
  const reached = days.filter(({ isReached }) => isReached).length
  const completion = days.length > 0 ? Math.round((reached / days.length) * 100) : null
  return { days, completion, isOnTrack: completion !== null && completion >= GOOD_PERCENT }
}
