import { isBodyweightEquipment } from '@/domain/exercise'
import { isCardioType, isMobilityType, planSets } from '@/domain/prescription'
import {
  formatDistance,
  formatDuration,
  formatHeartRateRange,
  formatRepsRange,
} from '@/domain/prescriptionFormats'
import type { ProgramDayEntry } from '@/domain/program'

function describeCardio({ prescription }: ProgramDayEntry): string {
  const { durationSeconds, distanceMeters, targetHrMin, targetHrMax } = prescription
  return [
    durationSeconds !== null && formatDuration(durationSeconds),
    distanceMeters !== null && formatDistance(distanceMeters),
    (targetHrMin ?? targetHrMax) !== null &&
      `ЧСС ${formatHeartRateRange(targetHrMin, targetHrMax)}`,
  ]
    .filter(Boolean)
    .join(' · ')
}

function describeMobility({ prescription }: ProgramDayEntry): string {
  const { holdSeconds, repsMin, repsMax } = prescription
  return holdSeconds === null
    ? formatRepsRange(repsMin, repsMax)
    : `удержание ${formatDuration(holdSeconds)}`
}

/** Nothing where no weight is planned. */
export function describeLoad(
  weight: number | null,
  { equipmentTypeId }: Pick<ProgramDayEntry, 'equipmentTypeId'>,
): string {
  if (weight) return `${weight}\u00A0кг`
  return isBodyweightEquipment(equipmentTypeId) ? 'Свой вес' : ''
}

/** Sets that differ are told one by one. */
function describeStrength(entry: ProgramDayEntry): string {
  const sets = planSets(entry).map(({ weight, repsMin, repsMax }) => ({
    weight,
    reps: formatRepsRange(repsMin, repsMax),
  }))
  const words = sets.map(({ weight, reps }) => (weight ? `${weight}×${reps}` : reps))
  if (new Set(words).size > 1) return words.join(' / ')
  const { weight, reps } = sets[0] ?? { weight: null, reps: '' }
  const load = describeLoad(weight, entry)
  return `${entry.prescription.sets} × ${reps}${load && ` @ ${load}`}`
}

/** "3 × 8-12 @ 80 кг": the targets in one line. */
export function describePlan(entry: ProgramDayEntry): string {
  const { sets } = entry.prescription
  if (isCardioType(entry.exerciseTypeId)) return `${sets} × ${describeCardio(entry)}`
  if (isMobilityType(entry.exerciseTypeId)) return `${sets} × ${describeMobility(entry)}`
  return describeStrength(entry)
}
