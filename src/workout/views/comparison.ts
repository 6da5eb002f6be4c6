import { isStrengthType } from '@/domain/prescription'

import { typeOf, volumeOf, type RecordedDay, type RecordedExercise } from './recordedDay'

/** An exercise on two dates; one of them may lack it. */
export interface ComparedExercise {
  key: string
  before?: RecordedExercise
  after?: RecordedExercise
}

/** A replacement is compared only with the same replacement. */
const keyOf = (exercise: RecordedExercise): string => {
  const { exerciseEntryId, performedExercise, originalExerciseId } = exercise
  return `${exerciseEntryId}:${performedExercise?.exerciseId || originalExerciseId || exerciseEntryId}`
}

/** Keeps the order of the earlier date; exercises done only on the later one come last. */
export function compareDays(before: RecordedDay, after: RecordedDay): ComparedExercise[] {
  const rows = new Map<string, ComparedExercise>()
  for (const exercise of before.exercises) {
    const key = keyOf(exercise)
    rows.set(key, { key, before: exercise })
  }
  for (const exercise of after.exercises) {
    const key = keyOf(exercise)
    rows.set(key, { ...rows.get(key), key, after: exercise })
  }
  return [...rows.values()]
}

export interface VolumeChange {
  text: string
  tone: 'better' | 'worse' | 'same'
}

const withSign = (value: number): string => (value > 0 ? `+${value}` : String(value))

/** "+32 кг (+5%)" */
export function describeChange(before: number, after: number): VolumeChange {
  const change = after - before
  const percent = before > 0 ? ` (${withSign(Math.round((change / before) * 100))}%)` : ''
  const tone = change === 0 ? 'same' : change > 0 ? 'better' : 'worse'
  return { text: `${withSign(change)}\u00a0кг${percent}`, tone }
}

/** Null for other types than strength, since only strength exercises have a volume. */
export function describeProgress({ before, after }: ComparedExercise): VolumeChange | null {
  const shown = after ?? before
  if (!shown || !isStrengthType(typeOf(shown))) return null
  const change = describeChange(before ? volumeOf(before) : 0, after ? volumeOf(after) : 0)
  if (change.tone !== 'same') return change
  if (before && after) return { ...change, text: 'без изменений' }
  return { ...change, text: after ? 'новая запись' : 'нет после' }
}
