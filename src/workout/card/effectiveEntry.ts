import { defaultWorkForType } from '@/domain/prescription'
import type { AllowedSubstitution, ProgramDayEntry } from '@/domain/program'
import type { PerformedExercise } from '@/domain/workout'

export function toPerformedExercise(alternative: AllowedSubstitution): PerformedExercise {
  const { id: _id, order: _order, prescriptionOverride: _plan, ...performed } = alternative
  return performed
}

export const findAlternative = (
  { allowedSubstitutions = [] }: ProgramDayEntry,
  { exerciseId }: PerformedExercise,
): AllowedSubstitution | undefined =>
  allowedSubstitutions.find((alternative) => alternative.exerciseId === exerciseId)

/**
 * The entry with its replacement. Without targets of its own, it takes over the original ones if both
 * exercises are of the same type.
 */
export function toEffectiveEntry(
  entry: ProgramDayEntry,
  performed: PerformedExercise | null | undefined,
): ProgramDayEntry {
  if (!performed) return entry
  const { exerciseId: _id, videoKey: _key, ...details } = performed
  const isSameType = details.exerciseTypeId === entry.exerciseTypeId
  const plan =
    findAlternative(entry, performed)?.prescriptionOverride ??
    (isSameType ? {} : defaultWorkForType(details.exerciseTypeId))
  return { ...entry, ...details, videoFileUrl: null, ...plan }
}
