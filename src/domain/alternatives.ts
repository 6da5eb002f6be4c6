import { defaultWorkForType } from './prescription'
import type { AllowedSubstitution, ProgramDayEntry } from './program'

/**
 * An alternative of another exercise type can't use the main exercise's targets: it gets the usual ones.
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
