import type { IntroEntry, IntroSet } from './client'
import { ExerciseType } from './exercise'
import { ClientFeedbackMode } from './program'

/** What was done in a set; those of workouts have the same shape. */
type RecordedSet = Omit<IntroSet, 'id' | 'setNumber'>

const AMOUNTS = [
  'weight',
  'reps',
  'durationSeconds',
  'distanceMeters',
  'holdSeconds',
  'avgHr',
  'maxHr',
] as const

/** Whether anything was measured or counted: difficulty and reserve only describe that. */
export const hasValues = ({ sets }: Pick<IntroEntry, 'sets'>): boolean =>
  sets.some((set) => AMOUNTS.some((name) => set[name]))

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
