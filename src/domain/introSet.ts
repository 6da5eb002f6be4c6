import type { IntroEntry, IntroSet } from './client'
import { ExerciseType } from './exercise'
import { findLimitFault, SET_LIMITS } from './figureLimits'
import { ClientFeedbackMode } from './program'

/** Sets of an intro workout and of other workouts have these fields in common. */
type RecordedSet = Omit<IntroSet, 'id' | 'setNumber'>

/** The figures that make a set count as recorded. Difficulty, RPE and RIR alone don't. */
const AMOUNTS = [
  ['weight', SET_LIMITS.weight],
  ['reps', SET_LIMITS.reps],
  ['durationSeconds', SET_LIMITS.time],
  ['distanceMeters', SET_LIMITS.distance],
  ['avgHr', SET_LIMITS.heartRate],
  ['maxHr', SET_LIMITS.heartRate],
  ['holdSeconds', SET_LIMITS.time],
] as const

const hasAmount = (set: IntroSet): boolean => AMOUNTS.some(([name]) => set[name])

export const hasValues = ({ sets }: Pick<IntroEntry, 'sets'>): boolean => sets.some(hasAmount)

/**
 * Leaves out the empty sets at the end. They aren't stored: two devices could fill the same one with
 * different sets.
 */
export const leaveOutPrepared = (sets: readonly IntroSet[]): IntroSet[] =>
  sets.slice(0, sets.findLastIndex((set) => hasAmount(set) || set.difficulty) + 1)

/** The service refuses all sets when a single figure is out of range, so such figures aren't sent. */
export function leaveOutSlips(set: IntroSet): IntroSet {
  const slips = AMOUNTS.filter(([name, limits]) => findLimitFault(limits, set[name]))
  return { ...set, ...Object.fromEntries(slips.map(([name]) => [name, null])) }
}

const show = (value: number | null, toText: (amount: number) => string): string | null =>
  value === null ? null : toText(Math.round(value * 10) / 10)

function listParts(exerciseTypeId: number, set: RecordedSet): (string | null)[] {
  const isSimple = set.feedbackModeId === ClientFeedbackMode.Simple
  const difficulty = show(isSimple ? set.difficulty : null, (level) => `тяжесть ${level}/5`)
  if (exerciseTypeId === ExerciseType.Cardio) {
    return [
      show(set.durationSeconds, (seconds) => `${seconds} сек`),
      show(set.distanceMeters, (meters) => `${meters} м`),
      show(set.avgHr, (rate) => `ср. ${rate}`),
      show(set.maxHr, (rate) => `макс. ${rate}`),
      difficulty,
    ]
  }
  const reps = show(set.reps, (count) => `${count} повт.`)
  if (exerciseTypeId === ExerciseType.Mobility) {
    return [show(set.holdSeconds, (seconds) => `${seconds} сек удерж.`), reps]
  }
  const weight = show(set.weight, (kilograms) => `${kilograms} кг`)
  if (difficulty) return [weight, reps, difficulty]
  return [weight, reps, show(set.rpe, (rpe) => `RPE ${rpe}`), show(set.rir, (rir) => `RIR ${rir}`)]
}

/** "60 кг · 10 повт. · тяжесть 3/5". */
export const formatIntroSetSummary = (exerciseTypeId: number, set: RecordedSet): string =>
  listParts(exerciseTypeId, set).filter(Boolean).join(' · ') || 'Без данных'
