import { defaultWorkForType } from './prescription'
import type { AllowedSubstitution, ProgramDayEntry } from './program'

/**
 * The day's entry with an alternative in place of its exercise. An alternative of another exercise type
 * gets the usual targets of its type.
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
