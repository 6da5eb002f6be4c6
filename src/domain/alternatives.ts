import { defaultWorkForType } from './prescription'
import type { AllowedSubstitution, ProgramDayEntry } from './program'

/**
 * The entry that an alternative stands for when it is done in place of the main exercise, whose
 * targets say nothing to an exercise of another type.
 */
export function toAlternativeEntry(
  entry: ProgramDayEntry,
  alternative: AllowedSubstitution,
): ProgramDayEntry {
  const { id, exerciseName, exerciseTypeId, exerciseTypeName, muscleGroups, equipmentTypeId } =
    alternative
  const isAlike = exerciseTypeId === entry.exerciseTypeId
  const usual = { ...defaultWorkForType(exerciseTypeId), intensityTechniqueName: 'None' }
  return {
    ...entry,
    id,
    exerciseName,
    exerciseTypeId,
    exerciseTypeName,
    muscleGroups,
    equipmentTypeId,
    ...(isAlike ? {} : usual),
    ...alternative.prescriptionOverride,
    allowedSubstitutions: [],
  }
}
