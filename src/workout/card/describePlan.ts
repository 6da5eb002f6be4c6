/*
 * Turns the targets of a program entry into one line of Russian text. The exercise type picks a
 * formatter from a table: cardio and mobility read the prescription directly, while strength goes
 * through the planned sets, so that targets set for single sets are seen.
 */
import { ExerciseType, isBodyweightEquipment, rowOfType } from '@/domain/exercise'
import { planSets } from '@/domain/prescription'
import {
  formatDistance,
  formatDuration,
  formatHeartRateRange,
  formatRepsRange,
} from '@/domain/prescriptionFormats'
import type { ProgramDayEntry } from '@/domain/program'

function describeCardio({ prescription }: ProgramDayEntry): string {
  const { sets, durationSeconds, distanceMeters, targetHrMin, targetHrMax } = prescription
  // A missing target becomes `false` and is filtered out before joining. One bound of the heart
  // rate is enough to show it.
  const targets = [
    durationSeconds !== null && formatDuration(durationSeconds),
    distanceMeters !== null && formatDistance(distanceMeters),
    (targetHrMin ?? targetHrMax) !== null &&
      `ЧСС ${formatHeartRateRange(targetHrMin, targetHrMax)}`,
  ]
  return `${sets} × ${targets.filter(Boolean).join(' · ')}`
}

function describeMobility({ prescription }: ProgramDayEntry): string {
  const { sets, holdSeconds, repsMin, repsMax } = prescription
  // A planned hold wins over repetitions, which are then left out.
  return holdSeconds === null
    ? `${sets} × ${formatRepsRange(repsMin, repsMax)}`
    : `${sets} × удержание ${formatDuration(holdSeconds)}`
}

/** "80 кг"; without a planned weight "Свой вес" for bodyweight exercises, else empty. */
export function describeLoad(
  weight: number | null,
  { equipmentTypeId }: Pick<ProgramDayEntry, 'equipmentTypeId'>,
): string {
  // A weight of 0 counts as none, just like null.
  if (weight) return `${weight}\u00A0кг`
  return isBodyweightEquipment(equipmentTypeId) ? 'Свой вес' : ''
}

/** Lists sets one by one when they differ. */
function describeStrength(entry: ProgramDayEntry): string {
  const sets = planSets(entry).map(({ weight, repsMin, repsMax }) => ({
    weight,
    reps: formatRepsRange(repsMin, repsMax),
  }))
  // Sets are compared by their finished words: 45×10-12, 45×10-12 and 40×15 make two different
  // words, so all three are listed, while equal ones share the short form.
  const words = sets.map(({ weight, reps }) => (weight ? `${weight}×${reps}` : reps))
  if (new Set(words).size > 1) return words.join(' / ')
  // Without any planned set the line still needs a value to read.
  const { weight, reps } = sets[0] ?? { weight: null, reps: '' }
  const load = describeLoad(weight, entry)
  return `${entry.prescription.sets} × ${reps}${load && ` @ ${load}`}`
}

const DESCRIPTIONS: Readonly<Record<ExerciseType, (entry: ProgramDayEntry) => string>> = {
  [ExerciseType.Strength]: describeStrength,
  [ExerciseType.Cardio]: describeCardio,
  [ExerciseType.Mobility]: describeMobility,
}

/** "3 × 8-12 @ 80 кг": the targets in one line. */
export const describePlan = (entry: ProgramDayEntry): string =>
  rowOfType(DESCRIPTIONS, entry.exerciseTypeId)(entry)
